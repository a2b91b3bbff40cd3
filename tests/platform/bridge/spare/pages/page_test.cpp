#include <gtest/gtest.h>

#include "platform/bridge/spare/pages/page_text.h"
#include "platform/bridge/spare/pages/page_view.h"
#include "tests/platform/engine/loopback_server.h"
#include "tests/platform/uikit/device_test.h"

namespace uikit {

namespace {

std::string Rows(const std::string& html) {
    std::string all;
    for (const PageRow& row : ReadPage(html, "http://a.invalid/dir/page?x=1")) {
        all += (row.isHeading ? "#" : "") + row.text;
        if (!row.address.empty()) {
            all += "(" + row.address + " " + std::to_string(static_cast<int>(row.target)) + ")";
        }
        all += "|";
    }
    return all;
}

TEST(PageText, KeepsTheWordsAndTheLinks) {
    const struct {
        const char* html;
        const char* rows;
    } cases[] = {
        {"plain\n  text", "plain text|"},
        {"<!DOCTYPE html><title>T</title><h1>News</h1><p>One <b>big</b> day.<br>Two",
         "#News|One big day.|Two|"},
        {"<script>if (a</b) x('<p>')</script>a<style>p{}</style><!-- <p>no</p> -->b", "a|b|"},
        {"see <a href='next.html'>the next</a>, please",
         "see|the next,(http://a.invalid/dir/next.html 1)|please|"},
        {"<ul><li>x<li><a target=_blank href=/y>y</a></ul>", "• x|y(http://a.invalid/y 0)|"},
        {"<a class=\"q\" HREF=\"//b.invalid/?a=1&amp;b\" target='frame'>z</a>",
         "z(http://b.invalid/?a=1&b 2)|"},
        {"1 &lt; 2 < 3 &amp; &#x5bff;&#21496; &nope; &#0; &", "1 < 2 < 3 & 寿司 &nope; &#0; &|"},
        {"cut <a href=\"x", "cut|"},
        {"<script>never closed", ""},
    };
    for (const auto& known : cases) {
        EXPECT_EQ(Rows(known.html), known.rows);
    }
}

TEST(PageText, LinksLeanOnTheirPage) {
    const struct {
        const char* page;
        const char* link;
        const char* whole;
    } cases[] = {
        {"http://a/b/c", "https://d/e", "https://d/e"}, {"http://a/b/c", "d", "http://a/b/d"},
        {"http://a", "d?e:f", "http://a/d?e:f"},        {"http://a/b?x=/y/", "d", "http://a/d"},
        {"http://a/b#c", "?d", "http://a/b?d"},         {"about:blank", "d", "d"},
    };
    for (const auto& known : cases) {
        EXPECT_EQ(ResolveLink(known.page, known.link), known.whole);
    }
}

class PageViewTest : public DeviceTest {
  protected:
    // Shows a page over the whole screen and waits until it is there.
    static std::shared_ptr<PageView> Open(const std::string& address) {
        auto view = std::make_shared<PageView>();
        view->frame = RootView::Instance().frame;
        RootView::Instance().AddSubview(view);
        view->Load(address);
        Wait(*view);
        return view;
    }
    static void Wait(const PageView& view) {
        for (int frame = 0; frame < 100 && view.IsLoading(); ++frame) {
            Frame();
        }
    }
};

TEST_F(PageViewTest, FetchesAPageAndFollowsATappedLink) {
    UseProfile([](DeviceProfile& profile) { profile.webPages = true; });
    engine::LoopbackServer server;
    server.page = "<a href=/echo>on</a>";
    const auto view = Open(server.base + "/page");
    EXPECT_LT(view->ContentHeight(), 100);
    Tap(20, 56);  // the first row below the address
    EXPECT_EQ(view->Address(), server.base + "/echo");
    Wait(*view);
    Frame();  // draws it

    view->Load(server.base + "/missing");
    Wait(*view);
    const float height = view->ContentHeight();
    view->Load("about:blank");
    EXPECT_LT(view->ContentHeight(), height);
}

TEST_F(PageViewTest, AViewThatGoesAwayGivesUpItsPage) {
    UseProfile([](DeviceProfile& profile) { profile.webPages = true; });
    const engine::LoopbackServer server;
    const auto view = std::make_shared<PageView>();
    view->Load(server.base + "/hang");
    EXPECT_TRUE(view->IsLoading());
}

TEST_F(PageViewTest, WithoutWebPagesNothingIsFetched) {
    const auto view = Open("http://127.0.0.1:1/");
    EXPECT_FALSE(view->IsLoading());
    EXPECT_GT(view->ContentHeight(), 60);  // it says so
}

}  // namespace

}  // namespace uikit
