#include "platform/ios/time_zone_file.h"

#include <algorithm>
#include <array>
#include <chrono>
#include <stdexcept>
#include <vector>

#include "framework/core/bytes/big_endian_reader.h"
#include "framework/core/bytes/byte_reader.h"
#include "framework/core/bytes/stream_exception.h"
#include "framework/core/bytes/whole_file.h"

namespace heron {

namespace {

constexpr int32_t Hour = 3600;

bool IsZoneName(std::string_view name) {
    return !name.empty() && name[0] != '/' && name.find("..") == name.npos &&
           std::all_of(name.begin(), name.end(), [](char c) {
               return (c >= '0' && c <= '9') || (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z') ||
                      c == '_' || c == '+' || c == '-' || c == '/';
           });
}

// Reads a rule from its front.
class RuleReader {
  public:
    explicit RuleReader(std::string_view rule) : rest(rule) {}

    bool IsDone() const { return rest.empty(); }
    bool IsAt(char wanted) const { return rest.starts_with(wanted); }

    bool Take(char wanted) {
        const bool isThere = IsAt(wanted);
        rest.remove_prefix(isThere ? 1 : 0);
        return isThere;
    }

    int Number() {
        size_t digits = 0;
        int number = 0;
        for (; digits < rest.size() && rest[digits] >= '0' && rest[digits] <= '9'; ++digits) {
            number = std::min(number * 10 + (rest[digits] - '0'), 100000);
        }
        Expect(digits > 0);
        rest.remove_prefix(digits);
        return number;
    }

    // [+-]hh[:mm[:ss]] as seconds.
    int32_t Time() {
        const bool isNegative = Take('-');
        if (!isNegative) {
            Take('+');
        }
        int32_t seconds = Number() * Hour;
        for (int32_t unit = 60; unit > 0 && Take(':'); unit /= 60) {
            seconds += Number() * unit;
        }
        return isNegative ? -seconds : seconds;
    }

    // The letters of a zone, or any characters in < >.
    void SkipName() {
        const auto isLetter = [](char c) {
            return (c >= 'A' && c <= 'Z') || (c >= 'a' && c <= 'z');
        };
        const auto letters = std::ranges::find_if_not(rest, isLetter) - rest.begin();
        const size_t end =
            rest.starts_with('<') ? rest.find('>') + 1 : static_cast<size_t>(letters);
        Expect(end >= 3);
        rest.remove_prefix(end);
    }

    // A day of the year and the time on it, as seconds from 1970 on the clocks of the zone.
    int64_t Moment(std::chrono::year year) {
        using namespace std::chrono;
        sys_days day;
        if (Take('M')) {
            const int inMonth = Number();
            Expect(Take('.') && inMonth >= 1 && inMonth <= 12);
            const int week = Number();
            Expect(Take('.') && week >= 1 && week <= 5);
            const weekday onDay(static_cast<unsigned>(Number()) % 7);
            const auto ofMonth = year / month(static_cast<unsigned>(inMonth));
            day = week == 5 ? sys_days(ofMonth / onDay[last])
                            : sys_days(ofMonth / onDay[static_cast<unsigned>(week)]);
        } else {
            const bool skipsLeapDay = Take('J');
            int number = Number() - (skipsLeapDay ? 1 : 0);
            Expect(number >= 0 && number <= 365);
            number += skipsLeapDay && year.is_leap() && number >= 59 ? 1 : 0;
            day = sys_days(year / January / 1) + days(number);
        }
        const int32_t time = Take('/') ? Time() : 2 * Hour;
        return int64_t{day.time_since_epoch().count()} * 24 * Hour + time;
    }

    void Expect(bool isSound) const {
        if (!isSound) {
            throw std::invalid_argument("this rule of a time zone is damaged");
        }
    }

  private:
    std::string_view rest;
};

// One of the two tables of a zone's file: when the clocks changed, and to what.
struct ZoneTable {
    std::vector<int64_t> moments;
    std::vector<uint8_t> kinds;    // of each moment
    std::vector<int32_t> offsets;  // of each kind, seconds

    // Times take 4 bytes in the first table and 8 in the second.
    ZoneTable(BigEndianReader& reader, int timeSize) {
        std::array<uint8_t, 4> magic{};
        for (uint8_t& byte : magic) {
            byte = reader.ReadUnsignedByte();
        }
        if (AsText(magic) != "TZif" || reader.ReadUnsignedByte() < '2') {
            throw std::invalid_argument("this is no time zone's file");
        }
        reader.Skip(15);
        std::array<int64_t, 6> counts{};
        for (int64_t& count : counts) {
            count = static_cast<uint32_t>(reader.ReadInt());
        }
        const auto [universal, standard, leaps, changes, types, letters] = counts;
        if (changes > reader.Available() || types > reader.Available() || types == 0) {
            throw std::invalid_argument("a time zone's file is damaged");
        }
        for (int64_t i = 0; i < changes; ++i) {
            moments.push_back(timeSize == 8 ? reader.ReadLong() : reader.ReadInt());
        }
        for (int64_t i = 0; i < changes; ++i) {
            kinds.push_back(reader.ReadUnsignedByte());
        }
        for (int64_t i = 0; i < types; ++i) {
            offsets.push_back(reader.ReadInt());
            reader.Skip(2);
        }
        const int64_t rest = letters + leaps * (timeSize + 4) + standard + universal;
        if (reader.Skip(rest) != rest) {
            throw std::invalid_argument("a time zone's file is cut off");
        }
    }
};

}  // namespace

int32_t ReadRuleOffset(std::string_view rule, int64_t moment) {
    RuleReader reader(rule);
    reader.SkipName();
    const int32_t standard = -reader.Time();
    if (reader.IsDone()) {
        return standard;
    }
    reader.SkipName();
    int32_t summer = standard + Hour;
    if (!reader.IsDone() && !reader.IsAt(',')) {
        summer = -reader.Time();
    }
    if (reader.IsDone()) {
        reader = RuleReader(",M3.2.0,M11.1.0");  // without dates those of America count
    }
    reader.Expect(reader.Take(','));
    using namespace std::chrono;
    const auto today = floor<days>(sys_seconds(seconds(moment + standard)));
    const year thisYear = year_month_day(today).year();
    const int64_t start = reader.Moment(thisYear) - standard;
    reader.Expect(reader.Take(','));
    const int64_t end = reader.Moment(thisYear) - summer;
    const bool isSummer = start < end ? moment >= start && moment < end  // the north
                                      : moment >= start || moment < end;
    return isSummer ? summer : standard;
}

int32_t ReadZoneOffset(ByteView file, int64_t moment) {
    try {
        ByteReader bytes(file);
        BigEndianReader reader(bytes);
        ZoneTable(reader, 4);
        const ZoneTable table(reader, 8);
        const auto next = std::upper_bound(table.moments.begin(), table.moments.end(), moment);
        std::string_view rule = AsText(file.subspan(static_cast<size_t>(bytes.GetPosition())));
        if (next == table.moments.end() && rule.size() > 2) {
            return ReadRuleOffset(rule.substr(1, rule.size() - 2), moment);
        }
        const auto change = next - table.moments.begin();
        return table.offsets.at(change == 0 ? 0 : table.kinds[static_cast<size_t>(change - 1)]);
    } catch (const StreamException&) {
        throw std::invalid_argument("a time zone's file is cut off");
    } catch (const std::out_of_range&) {
        throw std::invalid_argument("a time zone's file is damaged");
    }
}

std::optional<int32_t> FindZoneOffset(const std::string& name, int64_t moment) {
    if (name == "UTC") {
        return 0;
    }
    if (name == "Asia/Tokyo") {
        return 9 * Hour;
    }
    try {
        const std::optional<Bytes> file =
            IsZoneName(name) ? WholeFile::Read("/usr/share/zoneinfo/" + name) : std::nullopt;
        return file ? ReadZoneOffset(*file, moment) : ReadRuleOffset(name, moment);
    } catch (const StreamException&) {
        return std::nullopt;  // a folder
    } catch (const std::invalid_argument&) {
        return std::nullopt;
    }
}

}  // namespace heron
