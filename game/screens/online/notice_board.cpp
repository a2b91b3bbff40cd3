// Other titles of the same maker, one at a time on a dark board.

#include <algorithm>
#include <memory>
#include <string>

#include "framework/animation/animation_set.h"
#include "framework/graphics/text_layout.h"
#include "game/data/notices.h"
#include "game/screens/online/boxes.h"
#include "game/screens/online/online_menu.h"
#include "game/screens/online/online_screens.h"

namespace heron {

namespace {

class NoticeBoard : public OnlineMenu {
  public:
    explicit NoticeBoard(const ScreenContext& itsContext) : OnlineMenu(itsContext, "Other games") {}

    bool HandleBack() override {
        Close();
        return true;
    }

  protected:
    SoftKeys GetKeys() const override { return {SoftLabel::None, SoftLabel::None}; }

    void SetUp() override {
        pictures.LoadFromArchiveEntry("notices.dat");
        cursor = Count();  // whoever is in a hurry goes on at once
    }

    void HandleKeys() override {
        if (Count() == 0) {
            Close();
            return;
        }
        if (++frames < AllShown) {
            return;
        }
        MoveUpAndDown(cursor, Count() + 1);
        if (!IsSelected()) {
            return;
        }
        if (cursor < Count()) {
            OpenPage(Context(), Notices()[static_cast<size_t>(cursor)].link);
        } else {
            Close();
        }
    }

    void OnMenuClose() override {
        pictures.Release();
        OnlineDataManager::Get().RaiseRequestLevel(false);  // they count as seen
    }

    IntPoint Corner() const override { return {0, 0}; }  // the board is as wide as the canvas

    void DrawAnswer(Graphics& g) const override {
        if (Count() == 0) {
            return;
        }
        constexpr int BoardHeight = 80, Square = 240;
        const int x = (Width() - Square) / 2;
        const int y = (Height() - 30 - BoardHeight) / 2;
        const int captionWidth = g.StringWidth(Title()) + 24;
        DrawFramedBox(g, {x + 120 - captionWidth / 2, y - 34, captionWidth, 20},
                      {GetColorOfRGB(168, 95, 80)}, GetColorOfRGB(79, 79, 79));
        g.SetColor(White);
        g.DrawStringOutlined(Title(), Anchor::TopCentre, Black, x + 120, y - 31);
        Animation& strip = pictures.GetAnimation(static_cast<int>(NoticesArt::Strip));
        for (int left = x % Square - Square; left < Width(); left += Square) {
            strip.DrawLayers(g, 0, left, y);
        }

        const int shown = std::min(cursor, Count() - 1);
        const CatalogEntry& notice = Notices()[static_cast<size_t>(shown)];
        DrawPicture(g, notice.icon.get(), x + 5, y + 9);
        const bool isAllShown = frames >= AllShown;
        if (isAllShown && cursor < Count()) {
            g.Fill(GetColorOfRGB(255, 187, 76), x + 73, y + 8, 160, 61);
        }
        const auto text = LayOut("<ed=1,6B4430>" + notice.title + "</ed>", g.GetFont());
        const int step = std::min(frames / StepFrames, Steps);
        Graphics::TextBlock block;
        block.area = {x + 73.0f, y + 10.0f, TextSize.x, TextSize.y};
        block.anchor = Anchor::MiddleCentre;
        block.color = GetColorOfRGB(255, 255, 254);
        block.letters = LettersOf(*text, (text->LineCount() * step + Steps - 1) / Steps);
        g.DrawLayout(*text, block);
        if (isAllShown) {
            Panel().RegisterElement(g, TouchKind::Button, {0, y, Width(), 77},
                                    ParamId::Make(ParamId::Cursor, shown));
            DrawButton(g, "Close", x + 120, y + 86, Count());
        }
    }

  private:
    static constexpr int StepFrames = 10;
    static constexpr int Steps = 3;  // in which the lines appear
    static constexpr int AllShown = (Steps + 1) * StepFrames;
    static constexpr FloatPoint TextSize{160, 58};

    static const std::vector<CatalogEntry>& Notices() {
        return OnlineDataManager::Get().catalog.GetChosen();
    }
    static int Count() { return static_cast<int>(Notices().size()); }

    // Long texts have their lines closer together, and then smaller letters.
    static std::shared_ptr<const TextLayout> LayOut(const std::string& text, const Font& font) {
        int gap = 8;
        int size = font.Shown().GetPixelSize();
        while (true) {
            auto layout = DrawSystem::Layout(text, font.WithExactSize(size), TextSize.x, gap);
            if (static_cast<float>(layout->height) <= TextSize.y || size == 1) {
                return layout;
            }
            --(gap > 1 ? gap : size);
        }
    }

    static int LettersOf(const TextLayout& text, int lines) {
        const auto next = std::ranges::find(text.runs, lines, &TextLayout::Run::line);
        return next == text.runs.end() ? text.letterCount : next->firstLetter;
    }

    static void DrawPicture(Graphics& g, Image* picture, int x, int y) {
        constexpr int Side = 60;
        if (picture && picture->GetTexture()) {
            const int width = picture->GetWidth(), height = picture->GetHeight();
            const int larger = std::max(width, height);
            const int w = width * Side / larger, h = height * Side / larger;
            g.DrawImageScaled(picture, 0, 0, width, height, x + (Side - w) / 2, y + (Side - h) / 2,
                              w, h);
        }
    }

    AnimationSet pictures;
    int frames = 0;
};

}  // namespace

MenuPtr MakeNoticeBoard(const ScreenContext& context) {
    return std::make_shared<NoticeBoard>(context);
}

}  // namespace heron
