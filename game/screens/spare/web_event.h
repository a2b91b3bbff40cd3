#pragma once

#include <exception>
#include <string>

namespace heron {

// An event on the web in which finds in the game count: the server hears of a find, and the player
// comes to a page about it. There is none at present. For jobs; throws RequestFailed.
class WebEvent {
  public:
    struct Find {
        std::string code;    // what the player has found
        std::string target;  // for whom it counts; "game" and nothing mean nobody
    };
    enum Command { ShowGame = 10, Submit = 20, SubmitAndShowCode = 21, SubmitAndShowGame = 22 };

    // Each gives the page to open, which may be none. Only a linked account can submit anything.
    // The code of a find that was submitted before can be shown later, once.
    // Who only wants to see the game sees it all the same when the server does not take his find;
    // `refusal` is then why.
    static std::string FetchEventPage();
    static std::string Run(Command command, const Find& find, std::exception_ptr& refusal);

  private:
    static std::string FetchGamePage(const Find& find);
    static std::string FetchCodePage(const Find& find);
    static void SubmitFind(const Find& find);
};

}  // namespace heron
