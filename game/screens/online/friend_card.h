#pragma once

#include <cstdint>
#include <string>

#include "framework/animation/animation_set.h"
#include "framework/graphics/graphics.h"

namespace heron {

class ContactService;

// How long somebody has played: 754 minutes as 12:34.
std::string PlayTimeText(int32_t minutes);

// What friends see of the player: his name and how long he has played. Below stands the code that
// leads them to him.
class FriendCard {
  public:
    FriendCard() { art.LoadFromArchiveEntry("contacts.dat"); }

    // (x, y) is the middle of its upper edge. The answer is its place, for a finger.
    IntRect Draw(Graphics& g, const ContactService& player, const std::string& code, int x,
                 int y) const;

  private:
    AnimationSet art;
};

}  // namespace heron
