#pragma once

#include <string>
#include <string_view>

namespace heron {

// Small settings that outlive the program, by key: whole numbers, fractions and texts. They are
// kept in memory and lie in the file `prefs` of the configuration folder; a run without such a
// folder forgets them at its end. All operations may be called from any thread.
//
// FrameworkConfig::dataPrefix, or else its prefsNamespaceFlag, sets every key apart.
class PrefsStore {
  public:
    // The default for a missing key and for a value of another type.
    static int GetInt(std::string_view key, int missing = 0);
    static float GetFloat(std::string_view key, float missing = 0);
    static std::string GetString(std::string_view key, std::string_view missing = {});

    static void SetInt(std::string_view key, int value);
    static void SetFloat(std::string_view key, float value);
    static void SetString(std::string_view key, std::string_view value);

    static bool HasKey(std::string_view key);
    static void DeleteKey(std::string_view key);
    static void DeleteAll();  // std::logic_error while prefsNamespaceFlag is on

    // Writes the file when something has changed; call it after a group of changes. When it throws
    // StreamException, the old file is whole and the next call tries again. A file with lines that
    // make no sense is kept as `prefs.damaged`.
    static void Save();
};

}  // namespace heron
