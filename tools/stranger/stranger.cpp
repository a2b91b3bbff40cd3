/*
 * Plays the game through its own windows and brings home the score, the yearly reports and the
 * faults met on the way. A Session ties one Visit to the ScreenHands that work in it and, once
 * Play begins, to a Manager that decides what to do. Play and Leave move the game on through Live,
 * by a menu, a frame or an hourly look at a time. PlayByTouch ends its first Session before it
 * makes a second on the same home, which has to show the moment that Leave returned. SeeScene goes
 * another way, without a Manager.
 */
#include "tools/stranger/stranger.h"

#include <algorithm>
#include <optional>
#include <stdexcept>
#include <tuple>

#include "framework/core/bytes/whole_file.h"
#include "framework/data/text/text_service.h"
#include "game/data/notices.h"
#include "game/data/state_words.h"
#include "game/simulation/final_score.h"
#include "tools/stranger/screen_hands.h"

namespace heron {

namespace {

using engine::KeyCode;

class Session {
  public:
    // By which he knows his shop: its name, its age in months, the hour, and its own dishes.
    using Moment = std::tuple<std::string, int32_t, int32_t, size_t>;

    explicit Session(const Stranger& player)
        : stranger(player),
          visit(stranger.data, stranger.home, stranger.seed, stranger.window),
          hands(visit) {}

    void ChooseLanguage() {
        if (stranger.isJapanese == TextService::IsJapanese()) {
            return;
        }
        uikit::Automation::Add(stranger.isJapanese ? "\t\t1\tClose" : "\t\t0\tClose");
        visit.Press(KeyCode::Hash);
        visit.Frames(3);
        visit.WaitForTitle();
    }

    void OpenShop() {
        const std::string name = stranger.isJapanese ? "みなとのすし屋" : "Harbour Roll";
        uikit::Automation::Add("\t" + name + "\t\t#1");
        Expect(visit.Touch("Play") && visit.Touch("New game"), "no shop can be opened");
        // The title gets up to 100 frames to make way. If it stays, the loop just ends and the
        // check below decides.
        for (int i = 0; i < Patience && visit.TopWindow() == WindowId::Title; ++i) {
            visit.Frames(1);
        }
        Expect(World().HasGame() && TextService::Lookup(World().words.shopName) == name,
               "the shop has not got its name");
    }

    TouchedGame Play() {
        TouchedGame game;
        Reporter reporter(World());
        manager.emplace(World(), hands, stranger.strategy.ambition);
        // Refers to the locals `game` and `reporter`, so it has to be taken off before they go.
        // The manager belongs to the Session instead, since Leave still runs Live after this
        // method has returned.
        visit.watch = [&] {
            reporter.Watch();
            ++game.frames;
        };
        while (World().words[StateWord::MonthsPlayed] < stranger.months &&
               World().words[StateWord::Finished] == 0) {
            Live();
        }
        game.years = reporter.Years();
        game.score = FinalScore::Compute(World().shop).scores[FinalScore::Total];
        visit.watch = nullptr;
        return game;
    }

    // No manager exists on this way, so menus are passed with GoOn alone; Live and AnswerMenu
    // would need one.
    void SeeScene(int32_t event, const std::filesystem::path& pictures) {
        while (!visit.TopMenu()) {  // each new shop begins with a good morning
            visit.Frames(1);
        }
        while (!hands.GoToShop()) {
            hands.GoOn();
        }
        World().events.SetFeature(MessagesFeature);  // notes wait for it
        World().events.PostEvent(event);
        int number = 0;
        const auto next = [&] { return pictures / (std::to_string(++number) + ".png"); };
        // Each menu sets the count back, so the scene counts as over only after some 100 rounds in
        // a row without one.
        for (int quiet = 0; quiet < Patience; ++quiet) {
            if (visit.TopMenu()) {
                constexpr int WholeText = 60;
                visit.Frames(WholeText);
                // Only a look has its frame drawn, so it must come before the picture is taken.
                visit.Look();
                WholeFile::Write(next(), engine::Application::ShownPicture()->EncodePng());
                quiet = 0;
            }
            hands.GoOn();
        }
        // If this scene gave 3 pictures and the folder still holds 1 to 5, then 4 and 5 are
        // removed and the missing 6 ends the loop.
        while (std::filesystem::remove(next())) {  // those of a longer scene, seen before
        }
    }

    // An hour after the last save, for the shop is saved when he goes.
    Moment Leave() {
        for (const int32_t now = Hour(); Hour() == now;) {
            Live();
        }
        GoToShop();
        // Taken before Quit, while there is still a shop to read. ComeBack compares all four
        // parts, so a save from an earlier hour does not pass for this one.
        const Moment now = Now();
        hands.Quit();
        Expect(visit.IsOver(), "the program does not end");
        return now;
    }

    // The newest save is offered first.
    void ComeBack(const Moment& before) {
        visit.Touch("Play");
        visit.Frames(3);
        visit.Press(KeyCode::Return);
        visit.Frames(5);
        Expect(Now() == before, "the shop is not found again");
    }

    const std::set<std::string>& Faults() const { return visit.Faults(); }

  private:
    static constexpr int Patience = 100;

    heron::World& World() const { return visit.World(); }
    Moment Now() const {
        return {World().words.shopName, World().words[StateWord::MonthsPlayed], Hour(),
                World().dishes.Own().size()};
    }
    // Whole hours: 35999 gives 9 and 36000 gives 10. What passes within an hour changes neither a
    // Moment nor the turn for a look.
    int32_t Hour() const { return World().calendar.GetClockTime() / 3600; }
    bool IsActive() const {  // who no longer is only looks on
        return World().words[StateWord::MonthsPlayed] < stranger.strategy.activeYears * 12;
    }

    // Answers whoever asks, and each hour looks at his shop.
    void Live() {
        if (visit.TopMenu()) {
            AnswerMenu();
            return;
        }
        // With no menu open, time has to pass here, or the loops in Play and Leave would wait
        // forever for a new month or hour.
        const bool isFree =
            visit.TopWindow() == WindowId::ShopFloor && visit.Floor()->Mode() == PlayMode::Browse;
        if (!isFree || lastHour == Hour()) {
            visit.Frames(1);
            return;
        }
        lastHour = Hour();
        if (IsActive()) {
            manager->LookAtShop();
        }
        visit.Look();
        // As `savedIn` starts at 0, the first look saves too, unless the year is 0; later ones
        // save when the year has changed.
        if (const int32_t year = World().words[StateWord::Year]; year != savedIn) {
            savedIn = year;
            GoToShop();
            Expect(hands.Save(), "the game cannot be saved");
        }
    }

    // Whoever asks for something gets his answer first.
    void GoToShop() {
        while (!hands.GoToShop()) {
            AnswerMenu();
        }
    }

    // A failed check joins the other faults and the run goes on.
    void Expect(bool holds, const char* otherwise) {
        if (!holds) {
            visit.Note(otherwise);
        }
    }

    void AnswerMenu() {
        const MenuPtr menu = visit.TopMenu();
        // Counts how often the same menu comes back: 0 at the first call, so the 102nd in a row
        // throws. The weak pointer does not keep a closed menu alive, and a new menu is never
        // taken for it.
        tries = menu == last.lock() ? tries + 1 : 0;
        last = menu;
        if (tries > Patience) {
            throw std::runtime_error("There is no way on from menu " +
                                     std::to_string(static_cast<int>(menu->mode)) + ".");
        }
        const auto& requests = World().notices.Requests();
        const auto asked = std::ranges::find(requests, menu->requestNumber, &ScreenRequest::number);
        // Who only looks on still finishes the dish in the pot.
        const bool mayAnswer = IsActive() || menu->mode != MenuMode::Applicants;
        // The manager is asked only when the menu belongs to a known request and he may answer it;
        // if it declines, the menu is passed like any other. It gets a copy, which stays whole
        // even if the list changes meanwhile.
        if (asked == requests.end() || !mayAnswer || !manager->Answer(ScreenRequest(*asked))) {
            hands.GoOn();
        }
    }

    // Order matters: `visit` is built from `stranger`, and `hands` keeps a reference to `visit`.
    // They go in reverse, so the visit outlasts both manager and hands. The Stranger itself must
    // outlive the Session.
    const Stranger& stranger;
    Visit visit;
    ScreenHands hands;
    std::optional<Manager> manager;
    int32_t lastHour = -1;           // in which he looked at his shop
    int32_t savedIn = 0;             // year
    std::weak_ptr<MenuScreen> last;  // that was answered
    int tries = 0;
};

}  // namespace

TouchedGame PlayByTouch(const Stranger& stranger) {
    TouchedGame game;
    Session::Moment left;
    {
        // The block ends the first run before the second starts, as both use the one ScreenStack.
        // The faults are copied inside it, after Leave, so that those found on leaving count too.
        Session session(stranger);
        session.ChooseLanguage();
        session.OpenShop();
        game = session.Play();
        left = session.Leave();
        game.faults = session.Faults();
    }
    Session session(stranger);
    session.ComeBack(left);
    game.faults.insert(session.Faults().begin(), session.Faults().end());
    return game;
}

std::set<std::string> SeeScene(const Stranger& stranger, int32_t event,
                               const std::filesystem::path& pictures) {
    Session session(stranger);
    session.ChooseLanguage();
    session.OpenShop();
    session.SeeScene(event, pictures);
    return session.Faults();
}

}  // namespace heron
