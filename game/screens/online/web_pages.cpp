// On the way to pages in the player's browser.

#include "framework/core/program/debug_log.h"
#include "framework/core/text/url_encoder.h"
#include "framework/core/threads/dispatcher.h"
#include "framework/core/time/server_clock.h"
#include "framework/data/text/text_service.h"
#include "framework/input/online/link_opener.h"
#include "game/screens/menu/menus.h"
#include "game/screens/online/online_menu.h"
#include "game/screens/online/online_screens.h"
#include "game/screens/online/touch_icon.h"
#include "game/screens/online/web_account.h"

namespace heron {

namespace {

constexpr const char* Failed = "It did not work.";

// Opens the page that the server names, and closes.
class WebPage : public OnlineMenu {
  public:
    WebPage(const ScreenContext& itsContext, std::function<std::string()> itsFetch)
        : OnlineMenu(itsContext, "Web account"), fetch(std::move(itsFetch)) {}

  protected:
    void SetUp() override { Fetch(); }
    virtual void OnPageOpened() {}

    void Fetch() {
        Request(fetch, [this](const std::string& page) {
            if (!page.empty() && !LinkOpener::Open(page)) {
                throw std::runtime_error("the browser was not opened");
            }
            Close();
            OnPageOpened();
        });
    }

    void HandleKeys() override {}
    void DrawAnswer(Graphics&) const override {}

    std::string TextOf(const std::exception& error) const override {
        const auto* const step = dynamic_cast<const StepFailed*>(&error);
        return step ? TextService::Lookup(Failed) + " (" + std::to_string(step->number) + ")"
                    : Failed;
    }

  private:
    const std::function<std::string()> fetch;
};

// ---- The account ----

class AccountPage : public WebPage {
  public:
    using WebPage::WebPage;

  private:
    // Once a day, beside the game. Nobody waits for it.
    void OnPageOpened() override {
        OnlineDataManager& online = OnlineDataManager::Get();
        const int64_t now = ServerClock::Now();
        if (!WebAccount::IsLinked() || !online.progress.IsExpired(now)) {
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
};

// ---- Finds that count at an event ----

class FindPage : public WebPage {
  public:
    using WebPage::WebPage;

  protected:
    void SetUp() override {
        OpenChild<MenuScreen>(
            MakeMessage(Context(), "Send this find to the event on the web?", {"Yes", "No"}),
            [this](MenuScreen& asked) { asked.result == 0 ? Fetch() : Close(); });
    }
};

// ---- A newer version ----

class UpdateNotice : public OnlineMenu {
  public:
    explicit UpdateNotice(const ScreenContext& itsContext) : OnlineMenu(itsContext, "Notice") {}

  protected:
    void HandleKeys() override {
        OpenChild<MenuScreen>(
            MakeMessage(Context(), "There is a new version of the game."), [this](MenuScreen&) {
                const std::string bundle =
                    UrlEncoder::Encode(OnlineDataManager::Get().GetBundleIdentifier());
                Close();
                OpenPage(Context(), LinkOpener::Page("update?a=") + bundle + "&b=" + bundle);
            });
    }
    void DrawAnswer(Graphics&) const override {}
};

}  // namespace

void OpenPage(const ScreenContext& context, const std::string& address) {
    if (!LinkOpener::Open(address)) {
        context.stack.Open(MakeMessage(context, Failed));
    }
}

void OpenInfoPage(const ScreenContext& context) {
    OpenPage(context, LinkOpener::Page("info"));
}

MenuPtr MakeAccountLink(const ScreenContext& context, bool forgetsOld) {
    if (forgetsOld) {
        WebAccount::Unlink();
    }
    return std::make_shared<AccountPage>(
        context, forgetsOld ? WebAccount::FetchNewPage : WebAccount::FetchLinkPage);
}

MenuPtr MakeWebAccount(const ScreenContext& context) {
    return WebAccount::IsLinked() ? std::make_shared<AccountPage>(context, WebAccount::FetchOwnPage)
                                  : MakeAccountLink(context, false);
}

void DrawEventSign(Graphics& g, InputPanel& panel, int x, int y, int number) {
    DrawTouchIcon(g, panel, CommonArt::EventIcon, TouchKind::Button,
                  ParamId::Make(ParamId::Cursor, number), x, y);
}

MenuPtr MakeFindPage(const ScreenContext& context, WebEvent::Command command,
                     const WebEvent::Find& find) {
    return std::make_shared<FindPage>(context, [=] { return WebEvent::Run(command, find); });
}

MenuPtr MakeUpdateNotice(const ScreenContext& context) {
    return std::make_shared<UpdateNotice>(context);
}

}  // namespace heron
