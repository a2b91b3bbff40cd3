#pragma once

#include <cstdint>
#include <exception>
#include <functional>
#include <map>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace heron {

// The log for developers and the little profiler of the drawing layer. Nothing leaves the machine,
// but never pass a code, key, token or whole query: logs get sent around. All of it may be called
// from any thread.
class DebugLog {
  public:
    // Writes a line while FrameworkConfig::logExceptions is set. `source` names who speaks. Returns
    // the line, written or not.
    static std::string Log(std::string_view text, std::string_view source = {});
    static std::string Log(const std::exception& error);
    // A line of several parts, with commas between them. With the program's id in front, lines from
    // the logs of several games can be told apart.
    static std::string LogParts(const std::vector<std::string>& parts, std::string_view source = {},
                                bool withAppId = false);
    static void SetAppId(std::string id);

    // The same, and hands the line to the listener whatever the setting.
    static std::string LogAndNotify(std::string_view text, std::string_view source = {});
    using Listener = std::function<void(const std::string& line)>;
    static void SetListener(Listener listener);

    // Writes always.
    static void WriteNative(std::string_view text);

    // Counts of draw calls by name. From ResetCounters to TakeCounters somebody waits for them; who
    // would count in each call asks for that first.
    static void ResetCounters();
    static bool IsCounting();
    static void Count(std::string_view key, int n = 1);
    static void CountImage(std::optional<std::string_view> image, int n = 1);
    static void CountMaterial(int number, std::string_view material,
                              std::optional<std::string_view> image, int n = 1);
    static std::map<std::string, int> TakeCounters();

    // The pixels that pictures hold in memory, whoever counts: what they take, and give back.
    static void AddTexturePixels(int64_t pixels);
    static int64_t GetTexturePixels();

    // Three numbers for each image that was loaded, kept from ResetSamples to TakeSamples: width,
    // height, and the milliseconds that it took.
    struct Sample {
        std::string name;
        float a, b, c;
    };
    static void ResetSamples();
    static bool IsSampling();
    static void AddSample(std::optional<std::string_view> image, float a, float b, float c);
    static std::vector<Sample> TakeSamples();

    // At the end of a frame: takes what has been counted and sampled, and writes it, a line each.
    static void WriteReports();
};

}  // namespace heron
