/*
 * Makes a wave file for each row of sounds.tsv, from its score or, where there is none, from a
 * short fixed one. Kind and Level set how loud it is, and only music is played as a loop. Beside
 * the files grows a list of slots and paths, which goes into an archive as sounds.dat once all
 * rows are done.
 */
#include "tools/packer/sound_packer.h"

#include <stdexcept>

#include "framework/core/bytes/whole_file.h"
#include "tools/packer/archive_file.h"
#include "tools/packer/sound/synthesizer.h"
#include "tools/packer/text_table.h"

namespace heron {

namespace {

// The loudest samples at level 100.
constexpr double MusicPeak = 0.35;  // -9 dB
constexpr double EffectPeak = 0.5;  // -6 dB

constexpr std::string_view MissingEffect = "tempo 60\nvoice sine 100 0 0\na5 0.1\n";
constexpr std::string_view MissingMusic = "tempo 60\nvoice sine 0 0 0\na5 2\n";

}  // namespace

PackedSounds PackSounds(const std::filesystem::path& sounds) {
    const TextTable table = TextTable::Read(sounds / "sounds.tsv");
    PackedSounds packed;
    std::string slots;
    for (size_t row = 0; row < table.rows.size(); row++) {
        const std::string& name = table.Text(row, "Name");
        const bool isMusic = table.Text(row, "Kind") == "music";
        const auto score = WholeFile::Read(sounds / (name + ".score"));
        if (!score) {
            packed.missing.push_back("sounds " + name);
        }
        // ReadScore tells only the line, so the name of the score is put before it on the way out.
        try {
            const Score read = ReadScore(score     ? AsText(*score)
                                         : isMusic ? MissingMusic
                                                   : MissingEffect);
            // An effect at Level 50 has its loudest sample at 0.5 * 50 / 100 = 0.25.
            const double peak =
                (isMusic ? MusicPeak : EffectPeak) * table.Number(row, "Level") / 100;
            packed.files.emplace_back("sound/" + name + ".wav",
                                      WriteWave(PlayScore(read, peak, isMusic)));
        } catch (const std::invalid_argument& error) {
            throw std::invalid_argument(name + ".score, " + error.what());
        }
        slots += (row > 0 ? "\n" : "") + table.Text(row, "Slot") + "\tsound/" + name + ".wav";
    }
    const ByteView lines = AsBytes(slots);
    packed.files.emplace_back("sounds.dat",
                              WriteArchive({{"assets", Bytes(lines.begin(), lines.end())}}));
    return packed;
}

}  // namespace heron
