#pragma once

#include "game/data/growth_record.h"
#include "game/screens/menu/menu_screen.h"

namespace heron {

// A list of dishes or ingredients, in pages. It has several sets of columns and shows one of them;
// the soft key "More" leads to the next. Places of columns are their right ends, counted from the
// right edge of the list.
class FoodList : public MenuScreen {
  protected:
    using MenuScreen::MenuScreen;

    static constexpr WindowShape LongShape{226, 186, 8, 24, 21};  // seven rows
    static constexpr int LongPage = 7;
    static constexpr WindowShape ShortShape{218, 170, 8, 24, 21};  // six rows
    static constexpr int ShortPage = 6;

    bool NextColumns(int count);  // when the player wants it
    int columns = 0;              // the set that is seen

    // The window with the number of the page.
    WindowBody DrawListFrame(Graphics& g, const WindowShape& shape, int count, int perPage) const;

    void DrawColumn(Graphics& g, const WindowBody& body, std::string_view heading, int place) const;
    void DrawNumberIn(Graphics& g, const IntRect& row, int64_t number, int place,
                      bool isTooHigh = false) const;
    void DrawPriceIn(Graphics& g, const IntRect& row, int64_t price, int place) const;

    // Taste, looks, smell and filling; `place` is that of the last.
    void DrawValueColumns(Graphics& g, const WindowBody& body, int place, int pitch) const;
    void DrawValuesIn(Graphics& g, const IntRect& row, const DishValues& values, int place,
                      int pitch) const;

    // Picture and name, in the row's colour.
    void DrawDishIn(Graphics& g, const IntRect& row, const Dish& dish) const;
    void DrawIngredientIn(Graphics& g, const IntRect& row, const GrowthRecord& ingredient,
                          ContainerId container) const;
};

}  // namespace heron
