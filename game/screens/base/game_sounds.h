#pragma once

#include "framework/animation/animation_set.h"

namespace heron {

// All sounds of the game by their slots: the songs, those of the screens' own keys, and behind them
// the effects that Notices::Sound names.
class GameSounds {
  public:
    enum Song : int { TitleSong, ShopSong, ProudSong, ShowSong, SongCount };
    enum KeySound : int { Click = SongCount, Back };

    void Load();  // any thread

    // Null for a slot without a sound, and before they were loaded.
    std::shared_ptr<Sound> Get(int slot) const;

  private:
    AnimationSet set;
};

}  // namespace heron
