// Plain pages: what the info key tells, and what has changed.

#include <algorithm>

#include "framework/graphics/text_box.h"
#include "game/screens/menu/menus.h"

namespace heron {

namespace {

class Info : public MenuScreen {
  public:
    Info(const ScreenContext& itsContext, MenuInfo itsInfo)
        : MenuScreen(itsContext, MenuMode::Info), info(std::move(itsInfo)) {}

  protected:
    std::string Title() const override { return info.title; }
    void Act() override {
        if (IsSelected()) {
            Close();
        } else {
            GoBack();
        }
    }
    void DrawContent(Graphics& g) const override {
        const WindowBody body = DrawFrame(g, {218, 166, 8, 24, 8});
        if (info.draw) {
            info.draw(g, body.left + 30, body.top + 92);
        }
        TextBox::Draw(g, body.left + 60, body.top, 130, 100, info.text, ShopColor::Text, 4,
                      Anchor::TopLeft);
        TapAnywhere();
    }

  private:
    const MenuInfo info;
};

class Changes : public MenuScreen {
  public:
    Changes(const ScreenContext& itsContext, std::vector<ChangeBlock> itsBlocks)
        : MenuScreen(itsContext, MenuMode::Changes), blocks(std::move(itsBlocks)) {
        for (const ChangeBlock& block : blocks) {
            height += HeadingHeight + LineHeight * static_cast<int>(block.changes.size());
        }
    }

  protected:
    void Act() override {
        scrollTop = std::clamp(scrollTop + Step(Keys::Up, Keys::Down) * LineHeight, 0,
                               std::max(height - Shown, 0));
        openStep = std::min(openStep + 1, ReadFrames);
        if (IsSelected() && openStep == ReadFrames) {
            Close();
        }
    }

    void DrawContent(Graphics& g) const override {
        const WindowBody body = DrawFrame(g, {218, 186, 8, 8, 21});
        DrawScrollBar(g, body, height, Shown, false);
        const int top = body.top + 4;
        int y = top - scrollTop;
        const auto hasRoom = [&](int lineHeight) {  // for all of a line
            return y >= top && y + lineHeight <= top + Shown;
        };
        for (const ChangeBlock& block : blocks) {
            if (hasRoom(HeadingHeight)) {
                g.Fill(ShopColor::Sky, body.left, y, body.right - body.left, HeadingHeight);
                g.SetColor(ShopColor::Text);
                g.DrawString(block.heading, body.left + 6, y + 2);
            }
            y += HeadingHeight;
            for (const ChangeBlock::Change& change : block.changes) {
                if (hasRoom(LineHeight)) {
                    DrawChange(g, change, body.left, y + 4);
                }
                y += LineHeight;
            }
        }
        if (openStep == ReadFrames) {
            Pictures().Draw(g, InterfaceArt::NextArrow, 116, body.bottom + 6);
        }
        TapAnywhere();
    }

  private:
    static constexpr int Shown = 114, HeadingHeight = 16, LineHeight = 19;
    static constexpr int ReadFrames = 7;  // so long nobody closes it by mistake

    void DrawChange(Graphics& g, const ChangeBlock::Change& change, int left, int y) const {
        DrawText(g, change.name, Anchor::TopLeft, left + 14, y);
        if (!change.after.empty()) {
            DrawText(g, change.before, Anchor::TopRight, left + 130, y);
            DrawText(g, ">", Anchor::TopCentre, left + 142, y);
            g.SetColor(change.isWorse ? ShopColor::Bad : ShopColor::Good);
            g.DrawString(change.after, Anchor::TopRight, left + 186, y);
        }
    }

    const std::vector<ChangeBlock> blocks;
    int height = 0;
    int openStep = 0;
};

}  // namespace

MenuPtr MakeInfo(const ScreenContext& context, const MenuInfo& info) {
    return std::make_shared<Info>(context, info);
}

MenuPtr MakeChanges(const ScreenContext& context, std::vector<ChangeBlock> blocks) {
    return std::make_shared<Changes>(context, std::move(blocks));
}

}  // namespace heron
