#pragma once

#include <utility>

#include "game/data/growth_record.h"
#include "game/screens/menu/menu_screen.h"

namespace heron {

// A page about one dish or one ingredient of a list. Left and right lead to the next one, up and
// down turn to what else there is to know about it.
class FoodPage : public MenuScreen {
  protected:
    enum Kind { Values, WhoLikesIt, Ingredients };  // of page; `scrollTop` is the one that is seen

    FoodPage(const ScreenContext& itsContext, MenuMode itsMode, int itsKinds, int first = 0);

    virtual int Count() const = 0;       // of the list; `listIndex` is the one that is seen
    std::string Title() const override;  // with its number

    void TurnPages();
    bool IsOnValues() const { return scrollTop == Values; }

    // Select decides on the page of values only, where its prompt stands; from the others it leads
    // back there.
    bool IsChosen() { return IsSelected() && std::exchange(scrollTop, Values) == Values; }

    static constexpr WindowShape UsualShape{218, 166, 8, 24, 21};

    // The window with the entry's name; beside it whether it is in season, and what it takes to
    // make it, with how much of that when there is a number.
    WindowBody DrawHead(Graphics& g, const WindowShape& shape, const std::string& name,
                        bool isInSeason, int needIcon, std::optional<int> need = {}) const;

    // On the page of values: the large picture to the left, and rows beside it. A row with the
    // number of a value, 0 to 3, has its picture before the label.
    void DrawPanel(Graphics& g, const WindowBody& body, const Dish& dish) const;
    void DrawPanel(Graphics& g, const WindowBody& body, const GrowthRecord& ingredient,
                   ContainerId container) const;
    static IntRect RowAt(const WindowBody& body, int row);
    void DrawLabel(Graphics& g, const IntRect& row, std::string_view label, int value = -1) const;
    void DrawValues(Graphics& g, const WindowBody& body, int firstRow,
                    const DishValues& values) const;

    // The other pages.
    void DrawLikings(Graphics& g, const WindowBody& body, const Likings& likings) const;
    void DrawIngredients(Graphics& g, const WindowBody& body, const Dish& dish) const;

    // All of a dish's pages.
    WindowBody DrawDish(Graphics& g, const WindowShape& shape, const Dish& dish) const;

    // Lets the player type a name. Nothing happens when he goes back.
    void AskName(const std::string& before, std::function<void(const std::string&)> then);

    // What the info key tells.
    MenuInfo InfoOf(const DishPtr& dish) const;
    MenuInfo InfoOf(const GrowthRecord& ingredient) const;
    // Any text; `draw` draws a large picture, which gets smaller.
    MenuInfo InfoWith(const std::string& title, const std::string& text,
                      std::function<void(Graphics&, int x, int y)> draw) const;

  private:
    void DrawDishValues(Graphics& g, const WindowBody& body, const Dish& dish) const;

    const int kinds;
};

}  // namespace heron
