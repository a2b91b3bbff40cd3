#pragma once

#include <cstdint>

// The plugin: everything that the game asks of the device, as plain C functions.
//
// Texts are UTF-8 and end with a NUL. One that is passed in stays the caller's, and NULL counts as
// the empty text. One that is returned is a copy which the caller frees with free(); NULL stands
// for none. An int32_t that says yes or no is 1 or 0.
//
// What opens a view returns at once, except show_Dialog: the caller then asks its buttonPressed_
// function, once a frame, until the view was closed, and only then for the result. Views belong to
// the main thread; the log, language, country, time zone and stored blocks may be asked for
// anywhere.

extern "C" {

// One line of text from the player. Mode 0 takes digits only. The length counts half-width letters.
void show_Panel(const char* title, const char* defaultText, int32_t mode, int32_t maxLength,
                int32_t japanese);
int32_t buttonPressed_Panel();
char* getResult_Panel();  // ends in U+0008, the mark of a typed text; NULL: the player went back

// A message box; returns when it was answered. Types 0 to 2 have OK, 3 has NO and YES, 4 has NO,
// CANCEL and YES.
void show_Dialog(int32_t type, const char* title, const char* message);
int32_t getResult_Dialog();  // 1 OK, 2 CANCEL, 4 YES, 8 NO; -1 before the first answer

// The dialogs around languages. The names are one text with commas. The location is proposed as an
// address until the player enters one. Mode 0 is the list, 1 starts where an address is entered, 2
// is the list without its extra buttons.
void show_LanguagePanel(const char* names, int32_t index, const char* location, int32_t mode,
                        int32_t debugMode);
int32_t buttonPressed_LanguagePanel();  // also opens the next dialog
int32_t getResult_LanguagePanel();  // 0 and up: a language's place; -1 cancelled, -2 an address,
                                    // -3 a language to make a pack for, -4 "Read First"
char* getURL_LanguagePanel();
char* getWORK_LanguagePanel();

// A web page over the game, with a picture (PNG) on its close button. Lengths are pixels.
void create_WebView(const uint8_t* bytes, int32_t length);
void setRect_WebView(int32_t x, int32_t y, int32_t width, int32_t height);
void loadUrl_WebView(const char* url);
void dispose_WebView();
int32_t isVisible_WebView();
void setVisible_WebView(int32_t visible);
int32_t openURLInApp(const char* url);  // 0: not opened

void shareText(const char* first, const char* second);
void shareWithLine(const char* text, const char* url, const char* imagePath);

// Pictures (PNG) and files. 1 when it was written.
int32_t saveToPhotoData(const char* name, const uint8_t* bytes, int32_t length);
int32_t writeCaptureFile(const char* name, const uint8_t* bytes, int32_t length);
char* getCaptureDirectoryPath();
void clearCaptureDirectory();

// A stored block of bytes. Without one neither output is written.
void loadUserDefaultsData(const char* key, uint8_t** buffer, int32_t* length);
void freeUserDefaultsData(uint8_t** buffer);

// The device
char* getBundleVersion();
char* getBundleIdentifier();
float getOSVersion();
char* getOSVersionString();
int32_t getBatteryState();  // 1 unknown, 2 charging, 3 unplugged, 5 full
int32_t getBatteryLevel();  // 0 to 100
int32_t getFixedZero();
int32_t getScreenWidth();  // points
int32_t getContentWidth();
int32_t getScreenHeight();
int32_t getContentHeight();
int32_t getStatusBarHeight();                // pixels
int32_t getSafeAreaInsets(int32_t oneSide);  // points, a byte each: left, top, right, bottom
int32_t isLandscapeLeft();
int32_t isLandscapeRight();
char* getPreferredLanguage();
char* getCountryCode();
char* getTimeZoneName();
int32_t getTimeZoneOffset(const char* name);  // ms east of UTC at present; 0 for an unknown zone
void logMessage(const char* text);
int32_t prepareAudio(int32_t value);
int32_t isOtherAudioPlaying();

void openStorePage(const char* appId);
void openMakerStorePage();
void openAppSettings();

// What this device does not have
void enableBatteryMonitoring(int32_t setting, int32_t option, const char* info);
void registerNotifications(int32_t types);
int32_t isNotificationEnabled();
void scheduleLocalNotification(int64_t due, const char* title, const char* body);
void cancelAllLocalNotifications(int32_t first, int32_t second);
char* getStoredText();
void clearStoredText();

void create_AdMobView(int32_t position, const char* unit);
void remove_AdMobView();
void start_AdMobView();
int32_t getFlagA_AdMobView();
int32_t getFlagB_AdMobView();
int32_t getHeight_AdMobView();
void create_InterstitialAd(const char* unit);
void remove_InterstitialAd();
void start_InterstitialAd();
int32_t getState_InterstitialAd();
}
