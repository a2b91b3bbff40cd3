// What the player is asked: texts, messages and languages.

#include <algorithm>
#include <charconv>
#include <mutex>
#include <stdexcept>

#include "framework/core/program/framework_config.h"
#include "framework/core/text/text_util.h"
#include "platform/bridge/editor_tool_bridge.h"
#include "platform/bridge/fixed_texts.h"
#include "platform/bridge/native_bridge.h"
#include "platform/bridge/on_main.h"
#include "platform/bridge/platform_service.h"
#include "platform/uikit/application.h"
#include "platform/uikit/automation.h"

namespace heron {

namespace {

constexpr int32_t FreeText = 2;       // the mode of a panel that takes any text
constexpr int MostSafeAnswers = 100;  // in one frame

// The last question for a text. Only the editor's tool reads it again.
struct LastPanel {
    std::mutex mutex;
    EditorToolBridge::Words words;
};

LastPanel& Last() {
    static LastPanel panel;
    return panel;
}

bool HasNativeViews() {
    return FrameworkConfig::platformCode == 3 && !FrameworkConfig::desktopMode;
}

int32_t AskWithTool(int32_t type, const std::string& title, const std::string& message,
                    const std::string& buttons) {
    EditorToolBridge::Words question{std::string(fixed_texts::DialogCommand), std::to_string(type),
                                     title, message, buttons};
    std::optional<EditorToolBridge::Words> words;
    try {
        words = EditorToolBridge::Run(question);
    } catch (const ToolStartError&) {
        question.pop_back();  // the type alone tells the buttons, too
        words = EditorToolBridge::Run(question);
    }
    if (!words || words->empty() || !words->front()) {
        return SafeAnswer(type);
    }
    const std::string& word = *words->front();
    int32_t answer = 0;
    const auto [stop, error] = std::from_chars(word.data(), word.data() + word.size(), answer);
    if (error != std::errc() || stop != word.data() + word.size()) {
        throw std::invalid_argument("the tool's answer is no number");
    }
    return answer;
}

}  // namespace

void PlatformService::ShowPanelRequest(const std::string& title, const std::string& defaultText,
                                       int32_t mode, const std::string& okLabel,
                                       const std::string& cancelLabel, int32_t maxLength) {
    {
        const std::lock_guard lock(Last().mutex);
        Last().words = {std::string(fixed_texts::PanelCommand), title, defaultText, okLabel,
                        cancelLabel};
    }
    OnMain([&] {
        if (HasNativeViews()) {
            NativeBridge::show_Panel(title, defaultText, mode, maxLength,
                                     uikit::Application::isJapanese());
        }
    });
}

bool PlatformService::IsPanelClosed() {
    return OnMain([] { return !HasNativeViews() || NativeBridge::buttonPressed_Panel(); });
}

std::array<AbsentFeatures::OptionalText, 2> PlatformService::GetPanelResult() {
    return OnMain([]() -> std::array<OptionalText, 2> {
        if (FrameworkConfig::desktopMode) {
            EditorToolBridge::Words request;
            {
                const std::lock_guard lock(Last().mutex);
                request = Last().words;
            }
            auto words = EditorToolBridge::Run(request).value_or(EditorToolBridge::Words());
            words.resize(2);
            return {words[0], words[1]};
        }
        if (!HasNativeViews()) {
            PlatformHooks::Get().messageBox(0, std::string(fixed_texts::WrongPlatformTitle),
                                            std::string(fixed_texts::WrongPlatformText));
            return {};
        }
        const OptionalText text = NativeBridge::getResult_Panel();
        return {text, text};
    });
}

void PlatformService::ShowTextPanel(const std::string& titleKey, const std::string& defaultText,
                                    int32_t maxLength) {
    NativeBridge::show_Panel(uikit::Application::translate(titleKey), defaultText, FreeText,
                             maxLength, uikit::Application::isJapanese());
}

bool PlatformService::IsTextPanelClosed() {
    return NativeBridge::buttonPressed_Panel();
}

AbsentFeatures::OptionalText PlatformService::GetTextPanelResult() {
    return NativeBridge::getResult_Panel();
}

std::vector<std::string> PlatformService::RunTextEntryBlocking(const std::string&) {
    return OnMain([]() -> std::vector<std::string> {
        PlatformHooks::Get().resetPendingInput();
        throw std::logic_error("this device cannot wait for a text");
    });
}

void PlatformService::OpenTextInput(const std::string&) {
    OnMain([] { PlatformHooks::Get().resetPendingInput(); });
}

int32_t PlatformService::ShowMessageBox(int32_t type, const std::string& title,
                                        const std::string& message, const std::string& buttons) {
    return OnMain([&] {
        PlatformHooks::Get().resetPendingInput();
        if (FrameworkConfig::desktopMode) {
            return AskWithTool(type, title, message, buttons);
        }
        if (uikit::Automation::DefaultsInFrame() >= MostSafeAnswers) {
            throw std::runtime_error("the game asks without end: " + title);
        }
        NativeBridge::show_Dialog(type, title, message);
        return NativeBridge::getResult_Dialog();
    });
}

void PlatformService::ShowLanguagePanel(const std::vector<std::string>& names, int32_t selected,
                                        const std::string& location, int32_t mode) {
    OnMain([&] {
        PlatformHooks::Get().resetPendingInput();
        if (!HasNativeViews()) {
            return;
        }
        std::vector<std::string> plain = names;
        for (std::string& name : plain) {  // a separator in a name would shift all that follow
            name = TextUtil::Replace(name, fixed_texts::LanguageSeparator, " ");
        }
        NativeBridge::show_LanguagePanel(TextUtil::Join(plain, fixed_texts::LanguageSeparator),
                                         selected, location, mode,
                                         FrameworkConfig::languageDialogDebug);
    });
}

bool PlatformService::IsLanguagePanelClosed() {
    return OnMain([] { return !HasNativeViews() || NativeBridge::buttonPressed_LanguagePanel(); });
}

std::array<AbsentFeatures::OptionalText, 2> PlatformService::GetLanguagePanelResult() {
    return OnMain([]() -> std::array<OptionalText, 2> {
        if (FrameworkConfig::desktopMode) {
            return {};
        }
        const int32_t code = NativeBridge::getResult_LanguagePanel();
        switch (code) {
            case -2:
                return {std::string(fixed_texts::AddressEntered),
                        NativeBridge::getURL_LanguagePanel()};
            case -3:
                return {std::string(fixed_texts::PackWanted),
                        NativeBridge::getWORK_LanguagePanel()};
            case -4:
                return {std::string(fixed_texts::HelpWanted), std::nullopt};
            default:
                return {code >= 0 ? OptionalText(std::to_string(code)) : std::nullopt,
                        std::nullopt};
        }
    });
}

bool PlatformService::GetLanguagePanelFlag() {
    return OnMain([] { return false; });
}

std::optional<Bytes> PlatformService::GetLanguagePanelData(int32_t) {
    return OnMain([] { return std::optional<Bytes>(); });
}

}  // namespace heron
