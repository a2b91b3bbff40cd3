#include "game/characters/action.h"

#include <array>
#include <limits>

#include "framework/data/codec/data_format_exception.h"
#include "framework/data/codec/field_stream.h"
#include "game/characters/agent.h"
#include "game/data/character_record.h"
#include "game/data/dish_values.h"
#include "game/data/pose.h"

namespace heron {

namespace {

using Range = FieldStream::Range;

constexpr Range Any{std::numeric_limits<int32_t>::min(), std::numeric_limits<int32_t>::max()};
constexpr Range Pixels{-100000, 100000};

[[noreturn]] void Refuse() {
    throw DataFormatException("a person with an action that nobody can do");
}

// What an action keeps, as a list of numbers behind its code. Written down once for saving and
// loading; an action that is missing here does not compile.
class Numbers {
  public:
    Numbers(std::vector<int32_t>& list, bool loads) : numbers(list), isLoading(loads) {}

    template <class Act>
    requires std::is_empty_v<Act>
    void operator()(Act&) {}

    void operator()(act::Walk& walk) { List(walk.to, walk.speed); }
    void operator()(act::WalkRoundCorner& walk) { List(walk.to, walk.speed, walk.first); }
    void operator()(act::WalkPath& walk) {
        List(walk.to, walk.speed);
        Number(walk.snap, {-15, 15});
    }

    void operator()(act::JoinLine& line) { List(line.patience, line.delay); }
    void operator()(act::TakePlace& place) { Number(place.place, {-1, 127}); }

    void operator()(act::SetActivity& change) {
        Number(change.activity, {0, Agent::Removed - 1});
        List(change.begins);
    }
    void operator()(act::Wait& wait) { List(wait.ticks, wait.resetsPose); }
    void operator()(act::Say& say) {
        Number(say.balloon, {0, BalloonCount - 1});
        List(say.ticks);
        MayLack(say.delay);
    }
    void operator()(act::AddFlags& change) { List(change.flags); }

    void operator()(act::AskForSeat& ask) { List(ask.ticks, ask.waited); }
    void operator()(act::Settle& settle) { List(settle.ticks); }
    void operator()(act::SetPace& change) { Number(change.pace, {0, 2}); }
    void operator()(act::TakePlate& take) { List(take.hand); }
    void operator()(act::AwaitOrder& order) { List(order.ticks, order.isKnown, order.hand); }
    void operator()(act::EatQuickly& meal) { List(meal.ticks); }
    void operator()(act::EatSlowly& meal) { List(meal.ticks); }
    void operator()(act::EatBowl& meal) { List(meal.ticks); }
    void operator()(act::Pay& pay) {
        List(pay.ticks);
        Number(pay.plates, {act::Pay::Many, act::Pay::Few});
    }
    void operator()(act::Stay& stay) {
        List(stay.ticks, stay.end, stay.pays, stay.reacts);
        MayLack(stay.singsWell);
    }

    void operator()(act::Rise& rise) { List(rise.ticks); }
    void operator()(act::Sink& sink) { List(sink.ticks); }
    void operator()(act::Cook& cook) { List(cook.ticks, cook.isOrder); }
    void operator()(act::Serve& serve) { List(serve.ticks, serve.waited); }
    void operator()(act::ClearPlates& clear) { List(clear.ticks); }
    void operator()(act::EndRest& rest) { List(rest.ticks, unused); }
    void operator()(act::Sparkle& sparkle) {
        List(sparkle.ticks);
        Number(sparkle.value, {0, DishValueCount - 1});
        Number(sparkle.amount, {0, 1000000});
        List(unused);
    }

    void operator()(act::Turn& turn) {
        Number(turn.facing, {0, Direction::Left});
        List(turn.delay);
    }
    void operator()(act::GoToCell& way) {
        Number(way.mode, {Agent::ToUse, Agent::ToAskForSeat});
        List(way.cell, unused, way.patience, way.from);
    }
    void operator()(act::EnterPlaceLine& line) { List(line.place); }
    void operator()(act::AdvancePlaceLine& line) { List(line.place); }
    void operator()(act::SetTargetFromCell& target) { List(target.cell, target.type); }
    void operator()(act::SetTargetItem& item) { List(item.place, item.number, item.value); }
    void operator()(act::ShowPicture& show) {
        Number(show.animation, {-1, Pose::Count - 1});
        List(show.pose, show.ticks);
    }
    void operator()(act::SetFlags& change) { List(change.flags); }
    void operator()(act::RemoveFlags& change) { List(change.flags); }
    void operator()(act::SetTag& change) { List(change.tag); }
    void operator()(act::SetRecordState& change) { Number(change.state, {0, 2}); }
    void operator()(act::PostEvent& post) { List(post.event); }
    void operator()(act::RunCommand& run) {
        run.command.resize(isLoading ? numbers.size() - next : run.command.size());
        for (int32_t& word : run.command) {
            List(word);
        }
    }
    void operator()(act::Store& store) { List(store.ticks); }
    void operator()(act::FinishShift& finish) { List(finish.atOnce); }

  private:
    template <class... T>
    void List(T&... fields) {
        (Number(fields), ...);
    }
    void Number(IntPoint& point) {
        Number(point.x, Pixels);
        Number(point.y, Pixels);
    }
    void Number(CellPos& cell) { List(cell.column, cell.row); }

    template <class T>
    void Number(T& field, Range range = Any) {
        if (!isLoading) {
            numbers.push_back(static_cast<int32_t>(field));
        } else if (next == numbers.size()) {
            Refuse();
        }
        const int32_t number = numbers[next++];
        if (number < range.lowest || number > range.highest) {
            Refuse();
        }
        field = static_cast<T>(number);
    }

    // Old saved games end before it.
    template <class T>
    void MayLack(T& field) {
        if (!isLoading || next < numbers.size()) {
            Number(field);
        }
    }

    std::vector<int32_t>& numbers;
    const bool isLoading;
    size_t next = 1;  // behind the code
    int32_t unused = 0;
};

template <size_t... Codes>
constexpr auto MakersOf(std::index_sequence<Codes...>) {
    return std::array{+[] { return Action(std::in_place_index<Codes>); }...};
}
constexpr auto Makers = MakersOf(std::make_index_sequence<std::variant_size_v<Action::variant>>());

}  // namespace

void Action::Fields(FieldStream& fields) {
    constexpr Range Count{-1000000, 1000000, true};  // more than anything here ever counts
    std::vector<int32_t> numbers;
    if (!fields.IsLoading()) {
        numbers.push_back(Code());
        std::visit(Numbers(numbers, false), *this);
    }
    fields.List(numbers, [&](int32_t& number) { fields.Int32(number, Count); });
    if (fields.IsLoading()) {
        const int32_t code = numbers.empty() ? -1 : numbers.front();
        if (code < 0 || code >= std::ssize(Makers)) {
            Refuse();
        }
        *this = Makers[static_cast<size_t>(code)]();
        std::visit(Numbers(numbers, true), *this);
    }
}

}  // namespace heron
