#pragma once

namespace heron {

class SaveIndex;

// Asks the game's server for a newer version of the game, at every thirtieth start. Without a
// server it asks nobody.
class VersionCheck {
  public:
    // In the job that loads the game, before anybody else reads the save index: true when there is
    // a newer version. Any failure counts as none.
    bool Run();

    // Afterwards, on the main thread.
    void CountStart(SaveIndex& index) const;

  private:
    bool wasMade = false;
};

}  // namespace heron
