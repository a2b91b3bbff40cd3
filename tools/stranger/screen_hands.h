#pragma once

#include <initializer_list>

#include "tools/play/hands.h"
#include "tools/stranger/visit.h"

namespace heron {

// Does everything by touches and keys, through the menus of the game. The shop's state is only
// read. Whoever talks meanwhile is listened to.
class ScreenHands : public Hands {
  public:
    explicit ScreenHands(Visit& hisVisit) : visit(hisVisit) {}

    bool Place(int32_t type, int32_t frame, CellPos cell) override;
    bool LayLane(int32_t type, const IntRect& area) override;
    bool OpenLand(CellPos plot) override;
    bool Assign(Facility& station, CharacterId employee) override;

    bool Buy(ItemId item) override;
    bool UseOnDish(ItemId item, const DishPtr& dish) override;
    bool UseOnThing(ItemId item, int32_t type) override;
    bool StartCampaign(CampaignId campaign, CharacterId helper) override;
    bool Train(IngredientId ingredient) override;
    bool EnterContest(ContestId contest, const DishPtr& dish) override;

    bool PutInHousePlace(size_t place, const DishPtr& dish) override;
    bool StartDish(ContainerId container, IngredientId ingredient,
                   const std::vector<CharacterId>& developers) override;

    bool Hire(CharacterId applicant, CharacterId dismissed) override;
    bool Invest(int32_t points) override;
    bool AddIngredients(const std::vector<TestKitchen::Addition>& additions) override;
    bool KeepDish(const DishPtr& replaced) override;

    // Reads the menu on top, and closes it or goes on in it.
    void GoOn();
    // False when somebody wants an answer first.
    bool GoToShop();
    bool Save();
    void Quit();  // without saving

  private:
    using Key = engine::KeyCode;

    const World& Shop() const { return visit.World(); }

    // An operation ends; its result.
    bool Tell(bool isDone, const std::string& what);

    bool IsBusy() const;    // a talk or a result lies on top
    bool IsInShop() const;  // and free to open a menu
    void HearOut();         // whoever talks about what he has just done
    bool WaitFor(MenuMode mode);
    bool Comes(MenuMode mode, int frames);
    bool Touch(const char* text);
    bool TouchFor(const char* text, MenuMode mode);  // which it opens
    bool OpenMenu(std::initializer_list<const char*> commands, MenuMode mode);
    bool Answer(const char* choice);  // to a question that comes up
    // Touches a row of a list, and once more when that has only chosen it. `next` leads to further
    // rows.
    bool TakeRow(const std::string& name, Key next);
    bool TurnTo(const std::string& name);  // the page that is about it

    bool TakeTool(int tab, const std::string& card);
    bool TurnTool(int32_t frame);
    bool PointAt(CellPos cell);
    void TouchCell(CellPos cell);
    void Select(CellPos cell);
    void LeaveTool();
    bool OpenThing(const Facility& piece);

    Visit& visit;
    bool isInterrupted = false;  // a window has asked for something else
};

}  // namespace heron
