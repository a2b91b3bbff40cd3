#pragma once

#include <array>
#include <string>
#include <string_view>
#include <vector>

namespace uikit {

// What the program may know of the machine it runs on. It is filled at start, before other threads
// run, and does not change after that. Each field is a setting with `device.` in front of its name.
struct DeviceProfile {
    std::string bundleIdentifier = "org.example.shop";
    std::string bundleVersion = "1.0";  // both are the program's, which tells them at start
    std::string appVersion = "1.0";
    std::string osVersion = "11.4";
    std::string deviceName = "desktop";  // as its owner calls it
    std::string deviceModel = "desktop";
    int generation = 0;  // 39: a phone with a notch
    bool tablet = false;

    float scale = 0;                            // pixels to a point; 0: as it fits the window
    float statusBar = 0;                        // points
    std::array<float, 4> safeArea{0, 0, 0, 0};  // points kept free: left, top, right, bottom

    int batteryState = 1;    // 0 unknown, 1 unplugged, 2 charging, 3 full
    float batteryLevel = 1;  // 0 to 1; -1 unknown
    bool otherAudio = false;
    bool notifications = false;
    bool photoAccess = true;
    bool mailAccount = false;

    std::string language = "en-US";
    std::string country = "US";
    std::string timeZone = "UTC";

    std::vector<std::string>
        schemes;                // of addresses that other programs here open, beside the web's
    bool openAddresses = true;  // off: they are only recorded
    bool webPages = true;       // off: the web view shows none
    std::string storeHost = "store.invalid";
    std::string makerName = "Orvanta";
    std::string makerPage = "OrvantaCoLtd";

    static const DeviceProfile& Get();
    static void Use(DeviceProfile profile);  // from now on

    // For the start of a run: with a window, language and time zone are the person's own; a
    // headless run is the same everywhere and reaches nothing outside.
    static DeviceProfile ForRun(bool headless);

    // Sets a field from a setting: numbers with a point, lists with commas. False when there is
    // none of this name; throws std::invalid_argument for a value that is none of that field.
    bool Set(std::string_view field, std::string_view value);
};

}  // namespace uikit
