/*
 * Keeps news, strips of text, window requests, sounds and moving pictures until the screens take
 * them or their time is up. News becomes available once no strip is left. A window request passes
 * through OpenNotice, OpenRequest and CloseRequest in this order and is found again by its number.
 * Sections saves just the news and the strips.
 */
#include "game/data/notices.h"

#include <algorithm>

#include "framework/core/maths/math_util.h"
#include "game/data/shop_text.h"

namespace heron {

namespace {

constexpr int32_t NoticeTicks = 44;
constexpr int32_t RecordNoticeTicks = 100;

// How long the pictures of effects run, in ticks, by type.
constexpr std::array<int32_t, 7> EffectTicks = {0, 0, 8, 12, 8, 8, 18};

// And the numbers over heads.
constexpr std::array<int32_t, 5> FloatingTicks = {21, 31, 20, 20, 26};

template <class List, class Test>
void EraseIf(List& list, Test test) {
    list.erase(std::remove_if(list.begin(), list.end(), test), list.end());
}

}  // namespace

Notices::Notices(SaveIndex& saveIndex) : index(saveIndex) {}

// lastRequest counts on, so the number of a window from before cannot match a new request.
void Notices::Reset() {
    news.clear();
    floatingTexts.clear();
    requests.clear();
    soundRequests = {};
    hasTriumph = false;
    floatingEffects.clear();
    effects.clear();
    redrawMap = true;
}

void Notices::PostNews(std::vector<int32_t> command, int32_t kind, const std::string& text) {
    news.push_back({std::move(command), kind, text});
}

std::optional<Notices::News> Notices::TakeNews() {
    // Strips that still wait for their turn hold the news back too.
    if (news.empty() || !floatingTexts.empty()) {
        return std::nullopt;
    }
    News first = std::move(news.front());
    news.pop_front();
    return first;
}

void Notices::RemoveEntriesFor(int32_t id) {
    constexpr size_t ThirdArgument = 3;
    std::erase_if(news, [id](const News& entry) {
        // The command itself is at index 0, so its third argument is at 3. Shorter commands stay
        // in the list.
        return entry.command.size() > ThirdArgument && entry.command[ThirdArgument] == id;
    });
}

void Notices::ShowFloatingText(int32_t kind, const std::string& text) {
    // Compares the text alone, also with waiting strips. A repeat under another kind is dropped
    // and does not renew the time of the first.
    if (std::ranges::find(floatingTexts, text, &Notice::text) == floatingTexts.end()) {
        floatingTexts.push_back({text, kind, kind == Record ? RecordNoticeTicks : NoticeTicks});
    }
}

void Notices::TickFloatingTexts() {
    // Goes backwards so that erasing one does not shift those still to be counted. A waiting strip
    // that moves up in this call loses no tick yet.
    for (size_t i = std::min(floatingTexts.size(), MostShown); i-- > 0;) {
        if (--floatingTexts[i].ticksLeft < 1) {
            floatingTexts.erase(floatingTexts.begin() + static_cast<ptrdiff_t>(i));
        }
    }
}

void Notices::OpenNotice(ScreenRequest request) {
    request.number = ++lastRequest;
    requests.push_back(std::move(request));
}

void Notices::HoldScript(std::optional<ScheduledContinuation> rest,
                         std::optional<ScheduledContinuation> saved) {
    // There must be a request in the list, so this belongs right after OpenNotice.
    requests.back().rest = std::move(rest);
    requests.back().saved = std::move(saved);
}

bool Notices::HasRequest() const {
    // An empty list gives false, since all_of is true for it.
    return !std::ranges::all_of(requests, &ScreenRequest::isOpen);
}

std::optional<ScreenRequest> Notices::OpenRequest() {
    const auto oldest = std::ranges::find(requests, false, &ScreenRequest::isOpen);
    if (oldest == requests.end()) {
        return std::nullopt;
    }
    // Marked in the list before the copy is made, so the copy is open as well and the next call
    // finds the next request.
    oldest->isOpen = true;
    return *oldest;
}

std::optional<ScheduledContinuation> Notices::CloseRequest(int32_t number) {
    const auto closed = std::ranges::find(requests, number, &ScreenRequest::number);
    if (closed == requests.end()) {
        return std::nullopt;
    }
    // Has to be moved out before the erase destroys the request. An unknown number gives the same
    // answer as a request without a script.
    std::optional<ScheduledContinuation> rest = std::move(closed->rest);
    requests.erase(closed);
    return rest;
}

void Notices::PlaySound(Sound slot, bool duckMusic) {
    // The counter is shared by all slots, so the highest priority is the latest wish.
    soundRequests[slot] = {++soundPriority, duckMusic};
}

void Notices::AgeNotices() {
    EraseIf(floatingEffects, [](FloatingEffect& effect) {
        // Money has 21 ticks, so it is there with ages 0 to 20 and goes when it reaches 21.
        return ++effect.age >= FloatingTicks[static_cast<size_t>(effect.type)];
    });
}

void Notices::AddFallingEffect(int x, int y, int z, float speedX, float speedY, float speedZ) {
    // Pixels become hundredths: x 12 is stored as 1200, a speed of 0.25 as 25.
    AddEffect({Effect::Star, x * 100, y * 100, z * 100, 0, Truncate(speedX * 100),
               Truncate(speedY * 100), Truncate(speedZ * 100)});
}

void Notices::UpdateEffects() {
    EraseIf(effects, [](Effect& effect) {
        effect.x += effect.speedX;
        effect.y += effect.speedY;
        effect.z += effect.speedZ;
        // The types begin at 2, which is why the table starts with two zeros. A star goes at its
        // twelfth tick.
        return ++effect.frame >= EffectTicks[static_cast<size_t>(effect.type)];
    });
}

std::vector<SavedSection> Notices::Sections() {
    return {{6,
             [this](FieldStream& fields) {
                 // The list passes through a vector and is put back afterwards, so that entries
                 // read from a save reach the queue.
                 std::vector<News> list(news.begin(), news.end());
                 fields.List(list, [&](News& entry) {
                     fields.List<uint8_t>(entry.command,
                                          [&](int32_t& value) { fields.Count(value); });
                     fields.Int32(entry.kind);
                     fields.Text(entry.text, LongestSavedText);
                 });
                 news.assign(list.begin(), list.end());
             }},
            {SavedSection::Passing, [this](FieldStream& fields) {
                 // A save without this part leaves the strips as they are.
                 if (fields.AtEnd()) {
                     return;
                 }
                 fields.List(floatingTexts, [&](Notice& notice) {
                     fields.Text(notice.text, LongestSavedText);
                     fields.Int32(notice.kind);
                     // At least 1, because TickFloatingTexts removes a strip as soon as it falls
                     // below that.
                     fields.Int32(notice.ticksLeft, {1, RecordNoticeTicks});
                 });
             }}};
}

}  // namespace heron
