#include "platform/bridge/spare/pages/page_view.h"

#include <algorithm>

#include "framework/core/program/framework_config.h"
#include "framework/core/text/text_util.h"
#include "framework/core/threads/dispatcher.h"
#include "framework/core/threads/worker_thread.h"
#include "platform/engine/web_request.h"
#include "platform/uikit/device_profile.h"
#include "platform/uikit/text_lines.h"

namespace uikit {

namespace {

constexpr size_t LongestPage = 1 << 20;  // bytes
constexpr int MostRedirects = 3;

constexpr float Margin = 12;
constexpr float RowGap = 6;
constexpr float AddressHeight = 44;  // as high as the button that lies beside it
constexpr float AddressEnd = 52;     // points left free for that button

Font FontOf(const PageRow& row) {
    return row.isHeading ? Font::BoldSystem(17) : Font::System(14);
}

std::vector<PageRow> NoPage() {
    return {{"This page cannot be shown.", "", LinkTarget::Main, false}};
}

}  // namespace

PageView::PageView() {
    backgroundColor = White;
    borderWidth = 2;
    borderColor = Ink;
}

PageView::~PageView() = default;

void PageView::Show(std::vector<PageRow> shown) {
    lines.clear();
    linesWidth = -1;
    rows = std::move(shown);
    offset = 0;
}

void PageView::Load(const std::string& wanted) {
    redirects = 0;
    GoTo(wanted);
}

void PageView::GoTo(const std::string& wanted) {
    if (!DecidePolicy({wanted, false, LinkTarget::Main})) {
        return;
    }
    loader.reset();
    ++loads;
    address = wanted;
    Show({});
    if (address == "about:blank") {
        return;
    }
    using heron::FrameworkConfig;
    if (DeviceProfile::Get().webPages && FrameworkConfig::networkEnabled &&
        engine::MayFetch(address, FrameworkConfig::allowPlainHttp)) {
        Fetch();
    } else {
        Show(NoPage());
    }
}

void PageView::Fetch() {
    engine::WebRequest request;
    request.address = address;
    request.sizeLimit = LongestPage;
    request.allowPlainHttp = heron::FrameworkConfig::allowPlainHttp;
    request.isStopped = [] { return heron::WorkerThread::IsStopped(); };

    const std::weak_ptr<View> self = weak_from_this();
    loader = std::make_unique<heron::WorkerThread>([self, number = loads, request] {
        const engine::WebAnswer answer = engine::Fetch(request);
        std::vector<PageRow> read = NoPage();
        if (answer.error.empty() && answer.status == 200) {
            read =
                ReadPage(heron::TextUtil::DecodeText(heron::AsBytes(answer.body)), answer.address);
        }
        const auto show = [self, number, next = answer.next, read = std::move(read)] {
            const auto view = std::static_pointer_cast<PageView>(self.lock());
            if (!view || view->loads != number) {
                return;
            }
            view->loader.reset();
            if (next.empty() || ++view->redirects > MostRedirects) {
                view->Show(read);
            } else {
                view->GoTo(next);
            }
        };
        heron::Dispatcher::Invoke(show, false);
    });
    loader->Start();
}

void PageView::TapLink(const std::string& link, LinkTarget target) {
    if (DecidePolicy({link, true, target})) {
        Load(link);
    }
}

const std::vector<PageView::Line>& PageView::Lines() const {
    if (linesWidth == frame.width) {
        return lines;
    }
    lines.clear();
    linesWidth = frame.width;
    float top = AddressHeight;
    for (const PageRow& row : rows) {
        const Font font = FontOf(row);
        for (const std::string_view line : BreakLines(row.text, font, frame.width - 2 * Margin)) {
            lines.push_back({line, &row, top});
            top += Painter::LineHeight(font);
        }
        top += RowGap;
    }
    return lines;
}

float PageView::ContentHeight() const {
    const std::vector<Line>& all = Lines();
    return all.empty() ? AddressHeight
                       : all.back().top + Painter::LineHeight(FontOf(*all.back().row)) + Margin;
}

void PageView::DrawContent(Painter& painter) const {
    const Font small = Font::System(12);
    const float room = frame.width - Margin - AddressEnd;
    painter.PushClip({Margin, 0, room, AddressHeight});
    painter.Text({Margin, (AddressHeight - Painter::LineHeight(small)) / 2, room, 0}, address,
                 small, Grey, Align::Left, 1);
    painter.PopClip();

    const std::vector<Line>& all = Lines();
    const auto first = std::partition_point(all.begin(), all.end(), [&](const Line& line) {
        return line.top < offset - 2 * RowGap - 17;
    });
    for (auto line = first; line != all.end() && line->top < offset + frame.height; ++line) {
        const Font font = FontOf(*line->row);
        const bool isLink = !line->row->address.empty();
        painter.Text({Margin, line->top, frame.width, 0}, line->text, font, isLink ? Teal : Ink,
                     Align::Left, 1);
        if (isLink) {
            painter.Fill({Margin, line->top + Painter::LineHeight(font) - 1.5f,
                          font.TextWidth(line->text), 1},
                         Teal);
        }
    }
}

void PageView::Tap(Point at) {
    const std::vector<Line>& all = Lines();
    const auto found = std::find_if(all.begin(), all.end(), [&](const Line& line) {
        return !line.row->address.empty() && at.y >= line.top - RowGap / 2 &&
               at.y < line.top + Painter::LineHeight(FontOf(*line.row)) + RowGap / 2;
    });
    if (found != all.end()) {
        const PageRow link = *found->row;  // the page may go
        TapLink(link.address, link.target);
    }
}

}  // namespace uikit
