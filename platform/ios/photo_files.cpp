// Pictures that the player keeps, pictures on their way to be shared, and blocks of bytes that
// older versions left.

#include <cstdlib>
#include <cstring>
#include <filesystem>
#include <memory>

#include "framework/core/bytes/stream_exception.h"
#include "framework/core/bytes/whole_file.h"
#include "platform/ios/c_text.h"
#include "platform/ios/plugin_api.h"
#include "platform/uikit/alert_view.h"
#include "platform/uikit/application.h"
#include "platform/uikit/device_files.h"
#include "platform/uikit/storage.h"

namespace {

namespace fs = std::filesystem;
using heron::ByteView;
using heron::FromC;
using heron::StreamException;
using heron::WholeFile;
using uikit::Application;

fs::path CaptureFolder() {
    return uikit::DeviceFiles::Cache() / "capture";
}

ByteView ToView(const uint8_t* bytes, int32_t length) {
    return bytes && length > 0 ? ByteView(bytes, static_cast<size_t>(length)) : ByteView();
}

void ShowPhotosClosed() {
    const auto alert = std::make_shared<uikit::AlertView>();
    alert->title = "エラー";
    alert->message =
        "写真へのアクセスが許可されていません。\n設定 > 一般 > 機能制限で許可してください。";
    alert->AddButton("OK");
    alert->Show();
}

}  // namespace

int32_t saveToPhotoData(const char* name, const uint8_t* bytes, int32_t length) {
    Application::Log("saveToPhotoData[" + FromC(name) + "]");
    const bool isSaved = uikit::PhotoLibrary::Save(FromC(name), ToView(bytes, length));
    if (isSaved) {
        Application::Log("\tURL:photos/" + FromC(name));
        Application::Log("\tsaveToPhotoData[OK]");
    } else {
        Application::Log("\terror:not saved");
    }
    if (!uikit::PhotoLibrary::IsAllowed()) {
        ShowPhotosClosed();
    }
    return isSaved ? 1 : 0;
}

char* getCaptureDirectoryPath() {
    return heron::ToC(CaptureFolder().string());
}

int32_t writeCaptureFile(const char* name, const uint8_t* bytes, int32_t length) {
    if (!uikit::DeviceFiles::IsPlainName(FromC(name))) {
        return 0;
    }
    try {
        WholeFile::Write(CaptureFolder() / FromC(name), ToView(bytes, length));
        return 1;
    } catch (const StreamException& error) {
        Application::Log(error.what());
        return 0;
    }
}

void clearCaptureDirectory() {
    std::error_code ignored;
    if (fs::is_symlink(CaptureFolder(), ignored)) {
        return;  // what lies behind it is not ours
    }
    for (const fs::directory_entry& entry : fs::directory_iterator(CaptureFolder(), ignored)) {
        if (entry.symlink_status(ignored).type() == fs::file_type::regular) {
            fs::remove(entry.path(), ignored);
        }
    }
    fs::remove(CaptureFolder(), ignored);  // it stays when something else lies in it
}

void loadUserDefaultsData(const char* key, uint8_t** buffer, int32_t* length) {
    const std::optional<heron::Bytes> data = uikit::UserDefaults::Data(FromC(key));
    if (!data || data->empty() || data->size() > INT32_MAX) {
        return;
    }
    auto* copy = static_cast<uint8_t*>(std::malloc(data->size()));
    if (!copy) {
        throw std::bad_alloc();
    }
    std::memcpy(copy, data->data(), data->size());
    *buffer = copy;
    *length = static_cast<int32_t>(data->size());
}

void freeUserDefaultsData(uint8_t** buffer) {
    std::free(*buffer);
    *buffer = nullptr;
}
