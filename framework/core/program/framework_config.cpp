#include "framework/core/program/framework_config.h"

#include <charconv>
#include <stdexcept>
#include <variant>

namespace heron {

namespace {

struct Field {
    std::string_view name;
    std::variant<bool*, int*, std::string*> value;
};

const Field Fields[] = {
    {"platformCode", &FrameworkConfig::platformCode},
    {"desktopMode", &FrameworkConfig::desktopMode},
    {"landscape", &FrameworkConfig::landscape},
    {"fixedScreenMode", &FrameworkConfig::fixedScreenMode},
    {"fitHeight", &FrameworkConfig::fitHeight},
    {"usePersistentFolder", &FrameworkConfig::usePersistentFolder},
    {"memoryStorage", &FrameworkConfig::memoryStorage},
    {"prefsNamespaceFlag", &FrameworkConfig::prefsNamespaceFlag},
    {"dataPrefix", &FrameworkConfig::dataPrefix},
    {"exportPrefix", &FrameworkConfig::exportPrefix},
    {"appId", &FrameworkConfig::appId},
    {"useModules", &FrameworkConfig::useModules},
    {"moduleFlag", &FrameworkConfig::moduleFlag},
    {"resetStatics", &FrameworkConfig::resetStatics},
    {"showOwnApp", &FrameworkConfig::showOwnApp},
    {"externalLinks", &FrameworkConfig::externalLinks},
    {"gameNumber", &FrameworkConfig::gameNumber},
    {"storeLink", &FrameworkConfig::storeLink},
    {"languageSetting", &FrameworkConfig::languageSetting},
    {"autoShrinkText", &FrameworkConfig::autoShrinkText},
    {"smallNativeText", &FrameworkConfig::smallNativeText},
    {"saveTextTable", &FrameworkConfig::saveTextTable},
    {"languageDialogDebug", &FrameworkConfig::languageDialogDebug},
    {"highFrameRate", &FrameworkConfig::highFrameRate},
    {"uncappedFrameRate", &FrameworkConfig::uncappedFrameRate},
    {"lowFrameRate", &FrameworkConfig::lowFrameRate},
    {"drawFromBackdrop", &FrameworkConfig::drawFromBackdrop},
    {"antiAliasing", &FrameworkConfig::antiAliasing},
    {"showOverlay", &FrameworkConfig::showOverlay},
    {"softKeyOverride", &FrameworkConfig::softKeyOverride},
    {"networkEnabled", &FrameworkConfig::networkEnabled},
    {"serviceBaseUrl", &FrameworkConfig::serviceBaseUrl},
    {"allowPlainHttp", &FrameworkConfig::allowPlainHttp},
    {"requestLimit", &FrameworkConfig::requestLimit},
    {"requestDelay", &FrameworkConfig::requestDelay},
    {"versionCheck", &FrameworkConfig::versionCheck},
    {"checkConnectivity", &FrameworkConfig::checkConnectivity},
    {"signRequestBody", &FrameworkConfig::signRequestBody},
    {"saveTransfer", &FrameworkConfig::saveTransfer},
    {"storageKey", &FrameworkConfig::storageKey},
    {"envelopeKey", &FrameworkConfig::envelopeKey},
    {"queryKey", &FrameworkConfig::queryKey},
    {"editorTool", &FrameworkConfig::editorTool},
    {"debugDialogs", &FrameworkConfig::debugDialogs},
    {"logExceptions", &FrameworkConfig::logExceptions},
    {"logNetwork", &FrameworkConfig::logNetwork},
    {"logRequestUrls", &FrameworkConfig::logRequestUrls},
    {"logTimings", &FrameworkConfig::logTimings},
    {"slowKeyDebug", &FrameworkConfig::slowKeyDebug},
    {"showTouchAreas", &FrameworkConfig::showTouchAreas},
    {"debugResetCounters", &FrameworkConfig::debugResetCounters},
    {"strictParams", &FrameworkConfig::strictParams},
    {"shortDebugList", &FrameworkConfig::shortDebugList},
    {"loadingKeyDebug", &FrameworkConfig::loadingKeyDebug},
    {"debugToggle", &FrameworkConfig::debugToggle},
    {"platformTextReset", &FrameworkConfig::platformTextReset},
};

void Assign(bool* field, std::string_view value) {
    if (value == "true" || value == "1") {
        *field = true;
    } else if (value == "false" || value == "0") {
        *field = false;
    } else {
        throw std::invalid_argument("neither true nor false");
    }
}

void Assign(int* field, std::string_view value) {
    int number = 0;
    const char* end = value.data() + value.size();
    const auto [stop, error] = std::from_chars(value.data(), end, number);
    if (error != std::errc() || stop != end) {
        throw std::invalid_argument("not a whole number");
    }
    *field = number;
}

void Assign(std::string* field, std::string_view value) {
    *field = value;
}

}  // namespace

bool FrameworkConfig::Set(std::string_view name, std::string_view value) {
    for (const Field& field : Fields) {
        if (field.name == name) {
            std::visit([&](auto* target) { Assign(target, value); }, field.value);
            return true;
        }
    }
    return false;
}

}  // namespace heron
