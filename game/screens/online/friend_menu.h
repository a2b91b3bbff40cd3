#pragma once

#include <functional>
#include <string>

#include "framework/animation/animation_set.h"
#include "game/screens/online/online_menu.h"

namespace heron {

// A page about friends, with the pictures and the small windows that these pages share.
class FriendMenu : public OnlineMenu {
  public:
    explicit FriendMenu(const ScreenContext& itsContext, std::string itsTitle = "Friends")
        : OnlineMenu(itsContext, std::move(itsTitle)) {
        art.LoadFromArchiveEntry("contacts.dat");
    }

  protected:
    static constexpr const char* ListIsFull = "Your list is full. Remove a friend to make room.";

    struct Question {
        std::string text;
        std::string news{};  // what has just happened; stands above
        Risk risk = Risk::None;
    };
    // Who leaves it with the back key has said neither.
    void AskHere(
        const Question& question, std::function<void()> yes, std::function<void()> no = [] {});
    void TellNews(const std::string& news, std::function<void()> then);

    void DrawPointer(Graphics& g, int x, int y) const override;

    // What friends see of the player: his name and how long he has played. Below stands the code
    // that leads them to him. (x, y) is the middle of its upper edge; the answer is its place, for
    // a finger.
    IntRect DrawOwnCard(Graphics& g, int x, int y) const;

    // How long somebody has played: 754 minutes as 12:34.
    static std::string PlayTimeText(int32_t minutes);
    void DrawPlayTime(Graphics& g, int32_t minutes, int right, int y) const;

  private:
    AnimationSet art;
};

}  // namespace heron
