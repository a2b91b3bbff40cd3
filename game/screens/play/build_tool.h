#pragma once

#include <memory>
#include <optional>
#include <string>

#include "game/data/play_mode.h"
#include "game/screens/play/map_marks.h"
#include "game/simulation/shop_outlook.h"
#include "game/simulation/world.h"

namespace heron {

// What the player changes his shop with, while its clock stands still. He points at a cell and sees
// what would become of it, what it costs and what it does to the shop; then he decides. What it
// does is found out by doing it, in a copy of the shop.
class BuildTool {
  public:
    // Puts down things of a type one by one, or lays a floor or a lane from corner to corner.
    static std::unique_ptr<BuildTool> ForType(World& world, int32_t type);
    static std::unique_ptr<BuildTool> ForMoving(World& world);
    static std::unique_ptr<BuildTool> ForClearing(World& world);

    virtual ~BuildTool() = default;

    const PlayMode mode;

    // Points at a good place, near this cell, where it does no harm, if there is one. What is for
    // things that stand already begins right here.
    void Begin(CellPos wish);

    // Once a frame: the cursor is on this cell.
    void PointAt(CellPos cell);
    CellPos Pointed() const { return pointed; }

    // Does it, or the first half of it. What is refused is told in words for the player; nullptr:
    // nothing was. What he would lose by it he has to select twice.
    const char* Select();

    bool CanTurn() const { return Sides() > 1; }
    void Turn();
    // Of the first corner, or of a thing, which then still stands where it was.
    virtual bool HasHold() const { return false; }
    void LetGo();
    virtual bool IsOver() const { return false; }             // there is nothing left to put down
    virtual Facility* ChosenLand() const { return nullptr; }  // is to become a part of the shop

    // It is for something that stands already, not for a place.
    virtual bool WantsThing() const { return false; }
    // A touch on one takes it, maybe in place of another.
    virtual bool TakesThings() const { return WantsThing(); }

    // The cells of the thing that would stand here, or of the one that is to go.
    virtual IntRect Area() const { return {pointed.column, pointed.row, 1, 1}; }
    // All that is marked; between the corners of a lane that is more.
    virtual IntRect Plan() const { return Area(); }
    bool HasBothCorners() const { return !(Plan() == Area()); }
    // Where a touch selects. Whoever touches a lane that is no good as planned means a smaller one.
    IntRect SelectArea() const { return Refusal() || !Doubt().empty() ? Area() : Plan(); }

    // Points at a cell, and takes what costs nothing yet: the first corner, or a thing that is to
    // move. False: there is nothing to take.
    virtual bool Take(CellPos /*cell*/) { return false; }

    // What select would do now, for the player to read; where there is nothing, what the tool is
    // for.
    struct Offer {
        std::string name;
        std::optional<int64_t> price{};
        const char* refusal = nullptr;   // why it is not possible here, as Select would tell
        bool isDoubtful = false;         // `name` warns of it, and Select wants to hear it twice
        bool isHeard = false;            // he has selected once in spite of that
        const char* question = nullptr;  // which another touch answers
    };
    // `isTouched`: he has said by a touch that he means this place, and may wait for something.
    Offer GetOffer(bool isTouched = false) const;

    void Mark(MapMarks& marks) const;

  protected:
    BuildTool(World& itsWorld, PlayMode itsMode) : mode(itsMode), world(itsWorld) {}

    virtual void OnMark(MapMarks& marks) const = 0;
    // Where to begin, the best ones first. Not all of them are possible.
    virtual std::vector<CellPos> Places(CellPos wish) const;
    // Here is no good place, which is found out much sooner than all that would change.
    virtual bool IsHopeless(const TrialShop& /*shop*/) const { return false; }
    virtual void OnMoved() {}                   // the cursor has come to another cell
    virtual size_t Sides() const { return 0; }  // to which the thing can look
    virtual void TurnToNextSide() {}
    virtual void OnLetGo() {}
    virtual Offer Describe() const = 0;        // name and price of what he is about to do
    virtual const char* Obstacle() const = 0;  // on the map; nullptr: there is none

    // Select has a first half: it takes hold of a corner or of a thing, and changes nothing yet.
    virtual bool TakesHold() const { return false; }
    virtual void TakeHold() {}

    // The change itself, in the shop or in a copy of it. False: the rules refuse it.
    virtual bool Change(World& shop) const = 0;
    // Undoes it in a copy, for the next try. False: that is more work than another copy.
    virtual bool TakeBack(World& /*shop*/) const { return false; }
    virtual void OnChanged() {}

    // What it does to the shop, in words of a notice. Something bad he has to hear twice.
    struct News {
        std::string text{};
        bool isBad = false;
    };
    virtual News Judge(const News& news) const { return news; }  // which may leave something out
    // The shown text may have to say of what it tells.
    virtual std::string WithSubject(const std::string& news) const { return news; }
    virtual bool LosesPrice() const { return false; }  // of what stands here
    virtual bool EarnsLater() const { return false; }  // most of its fame, once in use

    // He has come to this cell or selected it, and not built here yet. Until then it was only under
    // the cursor.
    bool IsChosen() const { return isChosen; }
    bool MeansLand() const;    // that would become a part of the shop
    bool EndsService() const;  // afterwards no guest would get anything to eat
    const char* TextOf(PlacementCheck::Problem problem) const;
    const char* WhyItStays() const;  // what the cursor is on; nullptr: there is nothing to say

    // The plan and the cells below it are seen in turns.
    bool ShowsPlan() const { return blink < MapMarks::Pulse::Steps / 2; }
    void ShowPlan() { blink = -5; }
    void MarkCursor(MapMarks& marks, MapMarks::Diamond diamond) const;
    void Pulse(MapMarks& marks, MapMarks::Diamond diamond) const;

    World& world;
    CellPos pointed;
    int32_t frame = 0;                // of the thing, and so the side to which it looks
    std::optional<int32_t> turnedTo;  // by the player; it turns further only where that is useless

  private:
    const char* Refusal() const;
    bool IsTooDear() const;
    void GoTo(CellPos cell);
    void FindSide();
    void LookAhead();
    bool IsUselessHere() const;
    News Foretell() const;  // the worst, or else the best
    News FindHarm() const;
    News FindGain() const;
    std::string Tell(const News& news) const;
    std::string Doubt() const;  // what he has to hear twice, or nothing

    std::unique_ptr<TrialShop> trial;
    std::optional<ShopChange> outlook;  // none while there is nothing to change
    std::string heardDoubt;             // he has selected once in spite of it
    bool isChosen = false;
    int blink = 0;
    int pulse = 0;
};

}  // namespace heron
