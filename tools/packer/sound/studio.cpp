#include "tools/packer/sound/studio.h"

#include <algorithm>
#include <array>
#include <cmath>

namespace heron {

namespace {

// One of the ways that sound goes from wall to wall. What comes back is duller than what left.
struct Way {
    std::vector<double> samples;
    size_t place = 0;
    double heard = 0;
};

constexpr std::array<size_t, 8> WayLengths = {433, 547, 661, 787, 911, 1049, 1187, 1319};
// The speaker that hears each of them louder, -1 for the left. With these no song leans to a side.
constexpr std::array<double, WayLengths.size()> WaySides = {1, 1, -1, -1, 1, 1, -1, -1};
constexpr double Kept = 0.8;  // of the sound, from wall to wall
constexpr double Brightness = 0.5;
constexpr double Lows = 0.05;     // the share of a sample by which the low tones follow it
constexpr size_t Memory = 40000;  // samples after which nothing is left in the room

constexpr double Crest = 3.5;  // how far the loudest moments may stand above the mean

// The volume moves evenly through pieces of so many samples, and by at most that much in each.
constexpr size_t Piece = 64;
constexpr double Fall = 0.25;
constexpr double Rise = 0.03;

class Room {
  public:
    Room() {
        for (size_t i = 0; i < ways.size(); i++) {
            ways[i].samples.resize(WayLengths[i]);
        }
    }

    // What the room answers to a frame. Low tones would only boom.
    Frame Answer(const Frame& frame, double width) {
        const double sample = (frame.left + frame.right) / 2;
        low += (sample - low) * Lows;
        double all = 0;
        double apart = 0;
        for (size_t i = 0; i < ways.size(); i++) {
            Way& way = ways[i];
            way.heard += (way.samples[way.place] - way.heard) * Brightness;
            all += way.heard;
            apart += way.heard * WaySides[i];
        }
        for (Way& way : ways) {
            way.samples[way.place] = sample - low + Kept * (way.heard - all * 2 / ways.size());
            way.place = (way.place + 1) % way.samples.size();
        }
        return {(all - width * apart) / 2, (all + width * apart) / 2};
    }

  private:
    std::array<Way, WayLengths.size()> ways;
    double low = 0;
};

}  // namespace

void AddEcho(Frames& frames, size_t delay, double volume) {
    for (size_t i = delay; delay > 0 && i < frames.size(); i++) {
        frames[i] += frames[i - delay] * volume;
    }
}

void AddRoom(Frames& frames, double volume, double width, bool loops) {
    Room room;
    for (size_t i = frames.size() - std::min(frames.size(), Memory); loops && i < frames.size();
         i++) {
        room.Answer(frames[i], width);
    }
    for (Frame& frame : frames) {
        frame += room.Answer(frame, width) * volume;
    }
}

void Master(Frames& frames, double peak, bool loops) {
    double power = 1e-9;
    for (const auto& [left, right] : frames) {
        power += (left * left + right * right) / 2 / static_cast<double>(frames.size());
    }
    const double drive = peak / Crest / std::sqrt(power);

    // A volume for the start of each piece, and one for the end of the last.
    const size_t pieces = frames.size() / Piece + 1;
    std::vector<double> volumes(pieces + 1, drive);
    for (size_t i = 0; i < frames.size(); i++) {
        const size_t piece = i * pieces / frames.size();
        const double most = peak / std::max(frames[i].Loudest(), 1e-9);
        volumes[piece] = std::min(volumes[piece], most);
        volumes[piece + 1] = std::min(volumes[piece + 1], most);
    }
    for (int round = 0; round < 2; round++) {  // the second one goes on where the first ended
        for (size_t i = 0; i < pieces; i++) {
            volumes[i + 1] = std::min(volumes[i + 1], volumes[i] + Rise * drive);
        }
        for (size_t i = pieces; i > 0; i--) {
            volumes[i - 1] = std::min(volumes[i - 1], volumes[i] + Fall * drive);
        }
        if (loops) {
            volumes.front() = volumes.back() = std::min(volumes.front(), volumes.back());
        }
    }

    double loudest = 1e-9;
    for (size_t i = 0; i < frames.size(); i++) {
        const size_t piece = i * pieces / frames.size();
        const double way =
            static_cast<double>(i * pieces % frames.size()) / static_cast<double>(frames.size());
        frames[i] = frames[i] * (volumes[piece] + (volumes[piece + 1] - volumes[piece]) * way);
        loudest = std::max(loudest, frames[i].Loudest());
    }
    for (Frame& frame : frames) {
        frame = frame * (peak / loudest);
    }
}

}  // namespace heron
