#pragma once

#include <algorithm>
#include <functional>
#include <string>
#include <type_traits>
#include <utility>

#include "game/screens/menu/menu_screen.h"
#include "game/screens/online/online_data_manager.h"

namespace heron {

// A menu that asks the game's server. Meanwhile the player sees that he has to wait, and may leave:
// then the request comes to its end by itself, and nothing opens afterwards. When it fails he reads
// that it did not work, and most menus close.
class OnlineMenu : public MenuScreen {
  public:
    OnlineMenu(const ScreenContext& itsContext, std::string itsTitle)
        : MenuScreen(itsContext, MenuMode::Online), title(std::move(itsTitle)) {}

  protected:
    // As Act and DrawContent, but not while a request runs.
    virtual void HandleKeys() = 0;
    virtual void DrawAnswer(Graphics& g) const = 0;
    virtual SoftKeys GetKeys() const { return {SoftLabel::None, SoftLabel::Back}; }
    virtual bool StaysAfterFailure() const { return false; }

    // `work` runs in a job and owns its data. `then` gets what it brought, on the main thread.
    template <class Work, class Then>
    void Request(Work work, Then then) {
        const auto job = OnlineDataManager::Get().StartJob(std::move(work));
        request = {[job] { return job->IsDone(); },
                   [job, then = std::move(then)] {
                       if constexpr (std::is_void_v<std::invoke_result_t<Work&>>) {
                           job->Take();
                           then();
                       } else {
                           then(job->Take());
                       }
                   }};
    }

    std::string Title() const override { return title; }
    static ContactService& Friends() { return OnlineDataManager::Get().contacts; }
    bool IsOverTitle() const { return Bottom()->id != WindowId::ShopFloor; }

    static void ShareOwnCode();  // through the device's own sheet

    // Up and down through rows and a last one with buttons, left and right between these.
    void MoveThrough(int& index, int rows, int buttons);

    // A text about somebody, in the player's language; names stay as they are.
    static std::string About(const char* text, const std::string& name);

    // --- Drawing ---

    static constexpr int StatusBar = 24;  // its height

    // The same corner of the square, or one so far down that what begins at `top` is seen.
    static IntPoint BelowStatusBar(IntPoint corner, int top) {
        return {corner.x, std::max(corner.y, StatusBar - top)};
    }

    // Light letters, readable on the blue of these screens.
    static void DrawOnBlue(Graphics& g, std::string_view text, int x, int y);
    // (x, y) is the middle of its text's top; `number` is the `cursor` that chooses it. `options`
    // are for its touch area.
    void DrawButton(Graphics& g, std::string_view text, int x, int y, int number,
                    std::shared_ptr<TouchAreaOptions> options = nullptr) const;
    virtual void DrawPointer(Graphics& g, int x, int y) const;  // at what is chosen

  private:
    void Act() final;
    void DrawContent(Graphics& g) const final;
    SoftKeys GetSoftKeys() const final {
        return request.isDone ? SoftKeys{SoftLabel::None, SoftLabel::Cancel} : GetKeys();
    }
    std::shared_ptr<Window> Bottom() const { return ScreenStack::GetInstance().Bottom(); }

    const std::string title;
    int lastButton = 0;  // of the last row, where the cursor comes back to
    struct {
        std::function<bool()> isDone;  // empty: there is none
        std::function<void()> finish;
    } request;
};

}  // namespace heron
