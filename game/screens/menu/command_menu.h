#pragma once

#include <functional>
#include <string>
#include <vector>

#include "game/screens/menu/menu_screen.h"

namespace heron {

// A column of commands, which opens beside others and stays small.
class CommandMenu : public MenuScreen {
  public:
    enum class Size { Main = 78, Usual = 90 };

    // `itsPlace` is its left top corner on the canvas; it moves up where there is no room below.
    CommandMenu(const ScreenContext& itsContext, MenuMode itsMode, Size itsSize, IntPoint itsPlace);

    // With a parent, select is also right, and left closes it.
    std::shared_ptr<Window> ParentMenu() const override { return parentMenu; }
    std::shared_ptr<CommandMenu> parentMenu;

    int RowHeight() const;  // beside a parent the same as there

  protected:
    struct Command {
        const char* label;
        std::function<void()> choose;
        bool isPossible = true;                 // it is grey otherwise
        std::function<bool()> hasNews{};        // a mark tells of something new behind it
        std::function<std::string()> figure{};  // of what is behind it; may be empty
        int icon = -1;                          // frame of PanelsArt::CommandIcon, in the main menu
    };
    std::vector<Command> commands;  // SetUp fills them in
    int Count() const { return static_cast<int>(commands.size()); }

    void Act() override;
    void DrawContent(Graphics& g) const override;
    IntPoint Corner() const override;

    void DrawCommands(Graphics& g) const;

    int openStep = 0;  // 3: it has its full size

  private:
    void DrawCommand(Graphics& g, int row) const;

    const int width;
    const IntPoint place;
    float openPart = 0;  // of the next step
};

}  // namespace heron
