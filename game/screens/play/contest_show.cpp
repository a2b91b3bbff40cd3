#include "game/screens/play/contest_show.h"

#include <algorithm>
#include <ranges>

#include "framework/data/text/text_service.h"
#include "framework/graphics/draw_system.h"
#include "game/data/item_record.h"
#include "game/data/notices.h"
#include "game/data/shop_text.h"

namespace heron {

namespace {

constexpr int Forever = -1;

constexpr IntPoint Middle{120, -3};  // where a dish is presented
constexpr int Aside = 10;            // from there, when it stands before the judges
constexpr int Distance = 22;         // between people who wait

// A text in the player's language, with values in its places.
std::string InWords(std::string_view text, std::initializer_list<std::string_view> values = {}) {
    return FillText(PackText(text, values),
                    [](std::string_view part) { return TextService::Lookup(part); });
}

}  // namespace

ContestShow::ContestShow(World& itsWorld, const GamePictures& itsPictures)
    : world(itsWorld),
      pictures(itsPictures),
      contestId(ContestId::Of(world.words[StateWord::Contest])),
      stage(world.contests.Stage().value()),
      judges(stage.Own().verdicts.size()),
      winner(static_cast<size_t>(&stage.Winner() - stage.entrants.data())) {
    constexpr int LastX = 8;
    const auto count = static_cast<int>(stage.entrants.size());
    for (int i = 0; i < count; ++i) {
        actors.push_back({{LastX + Distance * (count - 1 - i), Middle.y}});
    }
}

void ContestShow::Update(bool isSelectHeld) {
    ticks++;
    const bool isSelected = isSelectHeld && !wasSelectHeld;
    wasSelectHeld = isSelectHeld;
    if (isSelected) {
        GoOn();
    } else {
        for (int i = 0; i < (isSelectHeld ? 2 : 1) && !isOver; ++i) {
            Step();
        }
    }
    StepConfetti();
}

void ContestShow::GoOn() {
    if (!words || letters == words->letterCount) {
        const int before = sentences;
        while (!isOver && sentences == before) {
            Step();
        }
    }
    letters = words ? words->letterCount : 0;
}

void ContestShow::Step() {
    constexpr int LongSilence = 64;
    if (words && letters < words->letterCount) {
        letters++;
    } else if (++silence > LongSilence) {
        Hush();
    }
    sceneSteps++;
    for (Actor& actor : actors) {
        actor.Step();
    }
    (this->*scene)();
}

void ContestShow::Begin(Scene next) {
    scene = next;
    sceneSteps = 0;
}

void ContestShow::Actor::Step() {
    if (acts.empty()) {
        return;
    }
    Act& act = acts.front();
    act.done++;
    if (act.kind != Act::Walk) {
        if (act.done == act.steps) {
            acts.pop_front();
        }
        return;
    }
    const int down = std::clamp(act.target.y - place.y, -1, 1);
    const int fastest = down == 0 ? 2 : 1;
    const int right = std::clamp(act.target.x - place.x, -fastest, fastest);
    place = {place.x + right, place.y + down};
    if (place == act.target) {
        acts.pop_front();
    }
}

// --- Words ---

void ContestShow::Say(const std::string& text, int itsSpeaker) {
    constexpr int LineGap = 1, Smallest = 8;
    // Long names make the letters smaller, so that all of them are seen.
    for (int size = Font().Shown().GetPixelSize(); size >= Smallest; size -= 2) {
        words = DrawSystem::Layout(text, Font().WithExactSize(size), WordsField.width, LineGap);
        if (words->height <= WordsField.height) {
            break;
        }
    }
    speaker = itsSpeaker;
    sentences++;
    letters = 0;
    silence = 0;
}

bool ContestShow::HasPaused(int readingSteps) {
    constexpr int Breath = 4;
    if (silence == readingSteps) {
        Hush();
    }
    return silence > readingSteps + Breath;
}

// --- The scenes ---

void ContestShow::Greet() {
    Say(InWords(Contest().name));
    Begin(&ContestShow::Open);
}

void ContestShow::Open() {
    constexpr int Reading = 20, Beginning = 60;
    if (silence == Reading) {
        Hush();
    }
    if (silence == Beginning) {
        Say(InWords("Let us begin!"));
        Begin(&ContestShow::CallNext);
    }
}

void ContestShow::CallNext() {
    constexpr int Breath = 4, ActSteps = 20;
    if (silence > Breath) {
        actors[current].acts = {{Act::Walk, 0, Middle},
                                {Act::Offer, ActSteps},
                                {Act::Serve, ActSteps},
                                {Act::Walk, 0, {Middle.x + Aside, Middle.y}}};
        Begin(&ContestShow::Present);
    }
}

void ContestShow::Present() {
    const Actor& actor = actors[current];
    if (sceneSteps == IntroductionStep) {
        Say(InWords("Number {0}: {1} with {2}.",
                    {NumberOf(current), NameOf(current), stage.entrants[current].dish->name}));
    }
    isServed = isServed || (actor.Does(Act::Serve) && actor.acts.front().done == Act::ServedStep);
    if (actor.acts.empty()) {
        Begin(&ContestShow::Taste);
    }
}

// About the shop's dish they speak one by one. What they think of the others is only seen.
int ContestShow::VerdictStep(size_t judge) const {
    return 3 + (IsOwnTurn() ? 10 * static_cast<int>(judge) : 0);
}

void ContestShow::Taste() {
    constexpr int Reading = 20;
    const int eatingSteps = IsOwnTurn() ? 105 : 55;
    if (sceneSteps <= eatingSteps || silence < Reading) {
        return;
    }
    verdictSteps++;
    for (size_t judge = 0; judge < judges; ++judge) {
        const std::string comment = stage.entrants[current].verdicts[judge].comment;
        if (verdictSteps == VerdictStep(judge) && !comment.empty()) {
            Say(InWords(comment), static_cast<int>(judge));
        }
    }
    if (verdictSteps > VerdictStep(judges - 1) + 2) {
        Begin(&ContestShow::Score);
    }
}

void ContestShow::Score() {
    constexpr int Announcement = 10, Reading = 20, Leaving = 25, Next = 35;
    struct Remark {
        int below;
        const char* text;
    };
    constexpr std::array<Remark, 5> Remarks{{{16, "{0} points. Oh dear."},
                                             {21, "{0} points. Not bad."},
                                             {26, "{0} points. Good!"},
                                             {30, "{0} points. Very good!"},
                                             {INT32_MAX, "{0} points. Wonderful!"}}};
    Actor& actor = actors[current];
    if (sceneSteps == Announcement) {
        const int32_t total = stage.entrants[current].total;
        // Nobody pities who leads so far; who wins is not known yet.
        const bool leads =
            std::ranges::none_of(stage.entrants | std::views::take(current),
                                 [total](const auto& before) { return before.total > total; });
        const auto remark = std::find_if(Remarks.begin() + (leads ? 1 : 0), Remarks.end(),
                                         [total](const Remark& one) { return total < one.below; });
        Say(InWords(total == 1 ? "One point. Oh dear." : remark->text, {std::to_string(total)}));
        scored++;
        constexpr int SulkSteps = 40, JumpSteps = 16;  // two leaps
        if (remark == Remarks.begin()) {
            actor.acts = {{Act::Sulk, SulkSteps}};
        } else if (total >= Remarks[1].below) {
            actor.acts = {{Act::Jump, JumpSteps}};
        }
    }
    if (sceneSteps <= Announcement) {
        return;
    }
    if (silence == Reading) {
        Hush();
    } else if (silence == Leaving && IsOwnTurn()) {
        LineUp();
        Say(InWords("And the winner is ..."));
        Begin(IsTied() ? &ContestShow::BreakTie : &ContestShow::NameWinner);
    } else if (silence == Leaving) {  // he makes room for the next one
        const int behind = static_cast<int>(actors.size() - current) - 1;
        const IntPoint target{actor.place.x + Distance * behind, actor.place.y};
        actor.acts.push_back({Act::Walk, 0, target});
    } else if (silence == Next) {
        current++;
        isServed = false;
        verdictSteps = 0;
        Begin(&ContestShow::CallNext);
    }
}

void ContestShow::LineUp() {
    constexpr int Forward = 4;
    for (Actor& actor : actors) {
        actor.acts = {{Act::Walk, 0, {actor.place.x, actor.place.y + Forward}}};
    }
    current = actors.size();
    isServed = false;
    verdictSteps = 0;
}

bool ContestShow::IsTied() const {
    return std::ranges::count(stage.entrants, stage.entrants[winner].total,
                              &ContestStage::Entrant::total) > 1;
}

void ContestShow::BreakTie() {
    if (HasPaused(20)) {
        Say(InWords("A tie! Then the emptier plate wins."));
        Begin(&ContestShow::NameWinner);
    }
}

void ContestShow::NameWinner() {
    if (!HasPaused(20)) {
        return;
    }
    Say(InWords("Number {0}, {1}!", {NumberOf(winner), NameOf(winner)}));
    for (Actor& actor : actors) {
        actor.acts = {{&actor == &actors[winner] ? Act::Jump : Act::Hope, Forever}};
    }
    isWinnerKnown = true;
    if (IsOwnVictory()) {
        DropConfetti();
        world.notices.PlaySound(Notices::Fanfare, true);
    }
    Begin(&ContestShow::TellPrize);
}

// The first victory brings more than the prize.
std::string ContestShow::PrizeText() const {
    const ContestRecord& contest = Contest();
    if (!IsOwnVictory()) {
        return InWords("The prize: {0}!", {world.accounts.FormatMoney(contest.prizeMoney)});
    }
    const std::string prize = InWords("The prize: {0}!", {world.contests.PrizeMoney(contest)});
    const char* comma = TextService::IsJapanese() ? "、" : ", ";
    std::string more;
    for (const ContestRecord::Reward& reward : contest.rewards) {
        if (reward.kind != ContestRecord::Reward::Money && !contest.prizeTaken) {
            const std::string& name = reward.kind == ContestRecord::Reward::Points
                                          ? "Points"
                                          : world.records.items[ItemId::Of(reward.kind)].name;
            more += (more.empty() ? "\n" : comma) +
                    InWords("{0}: {1}", {name, std::to_string(reward.value)});
        }
    }
    return prize + more;
}

void ContestShow::TellPrize() {
    if (HasPaused(35)) {
        Say(PrizeText());
        Begin(IsOwnVictory() ? &ContestShow::SayFarewell : &ContestShow::End);
    }
}

void ContestShow::SayFarewell() {
    if (HasPaused(35)) {
        Say(InWords("That was the {0}.", {Contest().name}));
        Begin(&ContestShow::End);
    }
}

void ContestShow::End() {
    if (HasPaused(35)) {
        world.contests.FinishShow();
        isOver = true;
    }
}

// --- Confetti ---

void ContestShow::DropConfetti() {
    constexpr int Count = 120, Width = 240, Height = 300, Colours = 4;
    for (int i = 0; i < Count; ++i) {
        confetti.push_back({chance.NextInt(Width), -chance.NextInt(Height), chance.NextInt(Colours),
                            chance.NextInt(60)});
    }
}

void ContestShow::StepConfetti() {
    constexpr int Ground = 152;
    for (Confetto& one : confetti) {
        one.y += 1 + chance.NextInt(2);
        one.sway = (one.sway + 1 + chance.NextInt(5)) % 60;
    }
    std::erase_if(confetti, [](const Confetto& one) { return one.y > Ground; });
}

}  // namespace heron
