#pragma once

#include <string>
#include <string_view>

namespace heron {

// The settings of a run. `main` fills them from the settings file and the command line before
// anything else starts; after that, what other threads read no longer changes. Each switch of the
// program is one field here, and whoever adds one adds it to the list in framework_config.cpp too.
class FrameworkConfig {
  public:
    // Sets the field called `name`; false when there is none. Switches take true, false, 1 and 0.
    // Throws std::invalid_argument for a value that is no value of that field.
    static bool Set(std::string_view name, std::string_view value);

    // The machine
    inline static int platformCode = 3;  // 1 Android, 2 and 3 the phone
    inline static bool desktopMode = false;
    inline static bool landscape = false;            // the device lies on its side
    inline static bool fixedScreenMode = true;       // pictures are taken in the window as it is
    inline static bool fitHeight = false;            // layouts keep their height, not their width
    inline static bool usePersistentFolder = false;  // saved games lie among the documents
    inline static bool memoryStorage = false;        // allows storage that is gone with the process
    inline static bool prefsNamespaceFlag = false;
    inline static std::string dataPrefix;  // in front of the names of stored things
    inline static std::string exportPrefix = "heron-";

    // The title
    inline static int appId = 25;
    inline static bool useModules = false;  // others may take the game's place; see ModuleHost
    inline static bool moduleFlag = false;
    inline static bool resetStatics = false;
    inline static bool showOwnApp = false;     // the list of other apps may name this one
    inline static bool externalLinks = false;  // the title leads to a web page, not to the help
    inline static int gameNumber = 58;    // by which the forms of the web service know the game
    inline static std::string storeLink;  // the game's page in a store, if it has one

    // Language and text
    inline static int languageSetting = -1;    // 0 Japanese, 1 English, -1 as the system
    inline static bool autoShrinkText = true;  // English text is drawn a size smaller
    inline static bool smallNativeText = false;
    inline static bool saveTextTable = false;
    inline static bool languageDialogDebug = false;

    // Frames and drawing
    inline static bool highFrameRate = false;      // 120 frames a second
    inline static bool uncappedFrameRate = false;  // 400 while key 4 is held
    inline static bool lowFrameRate = false;       // 2 while key 10 is held
    inline static bool drawFromBackdrop = false;   // nothing is drawn below a window that fills all
    inline static int antiAliasing = 0;  // samples a pixel of drawn pictures; 4 smooth their edges
    inline static bool showOverlay = false;      // time and window count in a corner
    inline static bool softKeyOverride = false;  // small menus have "Select" on the left key

    // The network
    inline static bool networkEnabled = true;
    inline static std::string serviceBaseUrl;  // empty: the online part is off
    inline static bool allowPlainHttp = false;
    inline static int requestLimit = 60000;  // ms until an answer must be there
    inline static int requestDelay = 0;      // ms of the game's clock that every request lasts
    inline static bool versionCheck = true;  // the server is asked for a newer game
    inline static bool checkConnectivity = false;  // the network is looked for, not taken as given
    inline static bool signRequestBody = false;
    inline static bool saveTransfer = true;  // saved games can be received

    // Keys that scramble stored data, two hexadecimal digits a byte. They hide nothing; data
    // written with one key cannot be read with another.
    inline static std::string storageKey =
        "0102030405060708090a0b0c0d0e0f101112131415161718191a"
        "1b1c1d1e1f202122232425262728292a2b2c2d2e2f3031323334";
    inline static std::string envelopeKey =  // of texts that carry data out of the program
        "0102030405060708090a0b0c0d0e0f101112131415161718191a"
        "1b1c1d1e1f202122232425262728292a2b2c";

    inline static std::string queryKey = "5a216c";  // of what is asked of the game's server

    // For developers
    inline static std::string editorTool;  // a program that shows the dialogs in desktopMode
    inline static bool debugDialogs = false;
    inline static bool logExceptions = false;  // DebugLog writes
    inline static bool logNetwork = false;
    inline static bool logRequestUrls = false;
    inline static bool logTimings = false;
    inline static bool slowKeyDebug = false;        // a frame a second while key 10 is held
    inline static bool showTouchAreas = false;      // in boxes over the game
    inline static bool debugResetCounters = false;  // each frame tells what it has drawn and loaded
    inline static bool strictParams = false;        // an unknown screen parameter is an error
    inline static bool shortDebugList = false;
    inline static bool loadingKeyDebug = false;    // logs each step of loading; key 1 turns it over
    inline static bool debugToggle = false;        // turned over by a row of the debug screen
    inline static bool platformTextReset = false;  // on a known device a new game has no effects

    // Only spare modules read these, so Set does not know them. A program that uses one adds them
    // to the list.
    inline static bool cultureSuffix = false;      // reports tell Japanese players from the others
    inline static bool reinstallPackages = false;  // throws away what was downloaded before
    inline static std::string hiddenTextKey = "3c5a17e9";
};

}  // namespace heron
