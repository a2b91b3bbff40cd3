// On the way to a page in the player's browser.

#include "framework/core/program/debug_log.h"
#include "framework/core/text/url_encoder.h"
#include "framework/core/threads/dispatcher.h"
#include "framework/core/time/server_clock.h"
#include "framework/input/online/link_opener.h"
#include "game/screens/menu/menus.h"
#include "game/screens/online/online_menu.h"
#include "game/screens/online/online_screens.h"
#include "game/screens/online/web_account.h"

namespace heron {

namespace {

class WebPage : public OnlineMenu {
  public:
    WebPage(const ScreenContext& itsContext, std::string (*itsFetch)())
        : OnlineMenu(itsContext, "Web account"), fetch(itsFetch) {}

  protected:
    void SetUp() override {
        Request(fetch, [this](const std::string& page) {
            if (!LinkOpener::Open(page)) {
                throw std::runtime_error("the browser was not opened");
            }
            Close();
            if (WebAccount::IsLinked()) {
                TellProgress();
            }
        });
    }
    void HandleKeys() override {}
    void DrawAnswer(Graphics&) const override {}

  private:
    // Once a day, beside the game. Nobody waits for it.
    void TellProgress() {
        OnlineDataManager& online = OnlineDataManager::Get();
        const int64_t now = ServerClock::Now();
        if (!online.progress.IsExpired(now)) {
            return;
        }
        const Bytes payload =
            online.progress.BuildPayload({.name = online.contacts.Name(),
                                          .shopName = GetWorld().words.shopName,
                                          .bundleId = online.GetBundleIdentifier(),
                                          .isKnown = !online.GetUserNumber().empty(),
                                          .launchCount = online.GetLaunchCount()},
                                         now);
        online.StartJob([&online, payload, now] {
            try {
                const std::string reply = WebAccount::Sync(payload);
                Dispatcher::Invoke([&] { online.progress.TakeAnswer(reply, now); }, true);
                online.RaiseRequestLevel(false);
            } catch (const std::exception& error) {
                DebugLog::Log(error);
            }
        });
    }

    std::string (*const fetch)();
};

class UpdateNotice : public OnlineMenu {
  public:
    explicit UpdateNotice(const ScreenContext& itsContext) : OnlineMenu(itsContext, "Notice") {}

  protected:
    void HandleKeys() override {
        OpenChild<MenuScreen>(
            MakeMessage(Context(), "There is a new version of the game."), [this](MenuScreen&) {
                const std::string bundle =
                    UrlEncoder::Encode(OnlineDataManager::Get().GetBundleIdentifier());
                LinkOpener::Open(LinkOpener::Page("update?a=") + bundle + "&b=" + bundle);
                Close();
            });
    }
    void DrawAnswer(Graphics&) const override {}
};

}  // namespace

MenuPtr MakeAccountLink(const ScreenContext& context, bool forgetsOld) {
    if (forgetsOld) {
        WebAccount::Unlink();
    }
    return std::make_shared<WebPage>(
        context, forgetsOld ? WebAccount::FetchNewPage : WebAccount::FetchLinkPage);
}

MenuPtr MakeWebAccount(const ScreenContext& context) {
    return WebAccount::IsLinked() ? std::make_shared<WebPage>(context, WebAccount::FetchOwnPage)
                                  : MakeAccountLink(context, false);
}

MenuPtr MakeUpdateNotice(const ScreenContext& context) {
    return std::make_shared<UpdateNotice>(context);
}

}  // namespace heron
