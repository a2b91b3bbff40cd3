#pragma once

#include <string>

namespace heron {

// Points that belong to the player and to none of his games. They lie among the preferences, and
// each change is written at once.
class PointsWallet {
  public:
    struct Labels {
        std::string owner;
        std::string label{};  // the log names the wallet so
        std::string extraA{}, extraB{};
    };
    explicit PointsWallet(Labels itsLabels, bool isItVerbose = false);

    int Balance();           // read from the preferences the first time
    void Add(int amount);    // up to the largest int
    void Spend(int amount);  // never below 0

  private:
    void Set(int amount);
    void Log(const std::string& text) const;

    const Labels labels;
    const bool isVerbose;
    bool isLoaded = false;
    int balance = 0;
};

}  // namespace heron
