#pragma once

#include <array>
#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "framework/core/bytes/bytes.h"
#include "platform/bridge/absent_features.h"
#include "platform/bridge/platform_hooks.h"

namespace heron {

// A picture of the editor's, as it comes: ARGB words, rows from the top.
struct ArgbImage {
    int width = 0;
    int height = 0;
    std::vector<uint32_t> pixels;
};

// The one door from the game to the device: screen, dialogs, photos, sharing, what the machine can
// tell of itself.
//
// An operation may be called from any thread, unless it says "main thread". Its work runs on the
// main thread, and the caller waits for it and gets its errors. Before Init all of them throw
// std::logic_error. What cannot change while the game runs is told at once. Without the device
// (`desktopMode`) most answers are empty.
class PlatformService : public AbsentFeatures {
  public:
    // The three values mean nothing to this device. Also gives the calendar and the languages their
    // view of it.
    static void Init(int32_t setting, bool option, const std::string& info);

    // The screen, in pixels. The sizes are kept until somebody asks to look anew.
    static int32_t GetScreenWidth();
    static int32_t GetScreenHeight();
    static int32_t GetScreenWidthNow();
    static int32_t GetScreenHeightNow();
    static void RefreshScreenSize();
    static void InvalidateScreenCache();
    static void
    MatchScreenOrientation();  // main thread: swaps the sizes when the screen has turned

    // Percent by which a picture of this size fits the screen. While a dialog is open, only another
    // size of the screen changes it.
    static float GetLayoutScale(int32_t designWidth, int32_t designHeight);
    static float FitScale(int32_t designWidth, int32_t designHeight);
    static int32_t GetStatusBarHeight();
    static int32_t GetOtherBarHeight() { return 0; }
    static bool IsFullScreen();
    static void SetFullScreen(bool fullScreen);

    // Main thread: the shape of the device.
    static bool IsIPhoneX();                                                       // it has a notch
    static std::optional<std::array<int32_t, 4>> GetSafeAreaInsets(int32_t flag);  // with a notch
    static int32_t GetNotchSide();              // 0 none, 2 above, 1 and 3 the sides
    static inline int32_t editorNotchSide = 1;  // of a screen that lies, without the device
    static bool IsListedDeviceModel();
    static std::shared_ptr<NativeDialogRequest> GetActiveNativeDialog();

    // Asks the player for a line of text. Ask once a frame whether the panel was closed, then for
    // the result: whether it was confirmed, and the text, twice the same; both none when it was
    // not. Mode 0 takes digits only.
    static void ShowPanelRequest(const std::string& title, const std::string& defaultText,
                                 int32_t mode, const std::string& okLabel,
                                 const std::string& cancelLabel, int32_t maxLength);
    static bool IsPanelClosed();
    static std::array<OptionalText, 2> GetPanelResult();

    // The same for screens on the main thread; the title is a key of the text tables.
    static void ShowTextPanel(const std::string& titleKey, const std::string& defaultText,
                              int32_t maxLength);
    static bool IsTextPanelClosed();
    static OptionalText GetTextPanelResult();

    // This device cannot wait for a text: always throws std::logic_error.
    static std::vector<std::string> RunTextEntryBlocking(const std::string& request);
    static void OpenTextInput(const std::string& text);

    // Returns when the player has answered: 1 OK, 2 CANCEL, 4 YES, 8 NO. Types 0 to 2 have OK, 3
    // has NO and YES, 4 all three; the buttons are for the editor only. Throws std::runtime_error
    // when the game asks without end and nobody is there.
    static int32_t ShowMessageBox(int32_t type, const std::string& title,
                                  const std::string& message, const std::string& buttons);

    // The dialogs around languages. The result is a language's place in the list, or a tag of
    // fixed_texts.h with what belongs to it; none when the player cancelled.
    static void ShowLanguagePanel(const std::vector<std::string>& names, int32_t selected,
                                  const std::string& location, int32_t mode);
    static bool IsLanguagePanelClosed();
    static std::array<OptionalText, 2> GetLanguagePanelResult();
    static bool GetLanguagePanelFlag();
    static std::optional<Bytes> GetLanguagePanelData(int32_t value);

    // Pictures (PNG) that the player keeps or shares. A name without an underscore gets the time in
    // front, and {time} in it becomes the time. The answer is the new name, or the file's path;
    // none when it was not written.
    static OptionalText SaveToPhotoAlbum(const std::string& fileName, ByteView data);
    static OptionalText WriteCaptureFile(const std::string& fileName, ByteView data);
    static void ClearCaptureDirectory();
    static void ShareWithLine(const std::string& text, const std::string& url,
                              const std::string& imagePath);

    // A stream of width, height and pixels. None when it is empty; throws std::invalid_argument for
    // a side outside 1 to 8192 and StreamEndException when it is cut off.
    static std::optional<ArgbImage> DecodeArgbImage(ByteView stream);

    // Texts as pictures, in the editor only.
    static std::optional<ArgbImage> RenderTextImage(const std::string& text, uint32_t color,
                                                    int32_t size);
    static std::optional<ArgbImage> RenderTextImageEx(const std::string& text, uint32_t color,
                                                      int32_t size, int32_t outline,
                                                      int32_t passes);
    static std::pair<float, float> MeasureTextImage(const std::string& text, int32_t size);

    // The device and the program
    // Both device.name and device.model are the name: phones of this kind tell nothing else.
    static OptionalText GetSystemProperty(std::string_view key);
    static std::string GetBundleIdentifier();
    static std::string GetAppVersionText();
    static std::string GetAppVersionNumberText();  // its digits and points at the front
    static int32_t GetEngineVersionNumber();
    static float GetOSVersion();            // main thread
    static std::string GetOSVersionText();  // main thread
    static std::array<int32_t, 2>
    GetBatteryInfo();               // 1 unknown, 2 charging, 3 not, 5 full; percent
    static int64_t GetTimeStamp();  // ms since 1970 UTC
    static bool IsEditorMode();
    static bool IsNonMobilePlatform();
    static std::string GetModeText();
    static void LogOnMainThread(const std::string& text);

    // Ways out of the game. The first one opens a page in the device's browser, and is false when
    // that did not happen; the others belong to the main thread.
    static bool OpenUrlInApp(const std::string& url);
    static void OpenStorePage(const std::string& appId);
    static void OpenMakerStorePage();
    static void OpenAppSettings();

    // Notifications, which this device does not show
    static bool IsNotificationEnabled();  // main thread
    static void RegisterNotifications();
    static void ScheduleLocalNotification(int64_t delay, const std::string& title,
                                          const std::string& body);
    static void CancelNotifications(bool first, bool second);
    static std::vector<std::string> GetStoredTexts();  // left for the game by the system; once
    static void ClearStoredText();
};

}  // namespace heron
