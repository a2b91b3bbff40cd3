#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <functional>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "game/data/save_index.h"
#include "game/data/saved_section.h"
#include "game/data/screen_request.h"

namespace heron {

// Everything that the rules want shown or heard. They never draw and never open a window: they
// leave word here, and the screens take it. Where nobody looks, each request counts as closed
// without a choice.
class Notices {
  public:
    explicit Notices(SaveIndex& saveIndex);

    void Reset();

    // News: one entry at a time comes up while no notice is shown. Its command runs first, then its
    // text becomes a notice; either may be missing.
    enum Kind : int32_t { General = 0, Campaign = 2, Record = 6, Market = 7 };
    struct News {
        std::vector<int32_t> command;
        int32_t kind = General;
        std::string text{};

        bool operator==(const News&) const = default;
    };
    void PostNews(std::vector<int32_t> command, int32_t kind, const std::string& text);
    std::optional<News> TakeNews();     // none while a notice is shown
    void RemoveEntriesFor(int32_t id);  // news whose command has it as its third argument

    // Notices: strips with a line of text. Only the first few are shown; the others wait, and their
    // time with them. One text is not shown twice at once.
    static constexpr size_t MostShown = 3;
    struct Notice {
        std::string text{};
        int32_t kind = General;
        int32_t ticksLeft = 0;
    };
    void ShowFloatingText(int32_t kind, const std::string& text);
    void TickFloatingTexts();
    const std::vector<Notice>& FloatingTexts() const { return floatingTexts; }

    // Requests to the screens, in order. While one waits the shop stands still. Until its window
    // has closed it stays in the list, so that a save knows what its script still has to do.
    void OpenNotice(ScreenRequest request);
    // The script that asked for a window waits with the last request.
    void HoldScript(std::optional<ScheduledContinuation> rest,
                    std::optional<ScheduledContinuation> saved);
    bool HasRequest() const;                     // one that waits
    std::optional<ScreenRequest> OpenRequest();  // the oldest that waits; it is open from now on
    // Takes it off the list and gives the rest of its script; see Scripts::CloseRequest.
    std::optional<ScheduledContinuation> CloseRequest(int32_t number);
    const std::vector<ScreenRequest>& Requests() const { return requests; }

    // Sounds by their slot. The screens play the one that was asked for last.
    enum Sound {
        Paid = 6,
        Lift,
        OpenBell,
        CloseBell,
        DoorSound,
        Fanfare,
        Success,
        Failure,
        SoundCount
    };
    struct SoundRequest {
        int32_t priority = 0;  // 0 = none
        bool duckMusic = false;
    };
    void PlaySound(Sound slot, bool duckMusic = false);
    std::array<SoundRequest, SoundCount> soundRequests{};

    // The shop has done something to be proud of, and has a song for it.
    void Celebrate() { hasTriumph = true; }
    bool TakeTriumph() { return std::exchange(hasTriumph, false); }

    // The picture of the map or its light has changed.
    void RequestMapRedraw() { redrawMap = true; }
    bool TakeMapRedraw() { return std::exchange(redrawMap, false); }

    // Numbers and marks that rise over heads.
    struct FloatingEffect {
        enum Type : int32_t { Money, DishGain, LoyaltyUp, PointsUp, SpendingUp };

        int32_t type = Money;
        int32_t x = 0;  // pixels of the map
        int32_t y = 0;
        int32_t age = 0;
        int32_t value = 0;  // an amount, a dish value, or a person's id
        int32_t extra = 0;
    };
    void QueueEffect(const FloatingEffect& effect) { floatingEffects.push_back(effect); }
    void AgeNotices();
    const std::vector<FloatingEffect>& FloatingEffects() const { return floatingEffects; }

    // Stars, dust and puffs. Positions and speeds in hundredths of a pixel of the map, z upwards.
    struct Effect {
        enum Type : int32_t { Rising = 2, Star, Puff, Sparkle, Dust };

        int32_t type = Star;
        int32_t x = 0;
        int32_t y = 0;
        int32_t z = 0;
        int32_t frame = 0;
        int32_t speedX = 0;
        int32_t speedY = 0;
        int32_t speedZ = 0;
    };
    void AddEffect(const Effect& effect) { effects.push_back(effect); }
    // A star; position in pixels, speed in pixels a tick.
    void AddFallingEffect(int x, int y, int z, float speedX, float speedY, float speedZ);
    void UpdateEffects();
    const std::vector<Effect>& Effects() const { return effects; }

    void AppendLog(const std::string& text) { index.AppendLog(text); }

    std::vector<SavedSection> Sections();

  private:
    SaveIndex& index;
    std::deque<News> news;
    std::vector<Notice> floatingTexts;
    std::vector<ScreenRequest> requests;
    int32_t lastRequest = 0;
    int32_t soundPriority = 0;
    bool hasTriumph = false;
    bool redrawMap = false;
    std::vector<FloatingEffect> floatingEffects;
    std::vector<Effect> effects;
};

}  // namespace heron
