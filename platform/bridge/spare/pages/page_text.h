#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace uikit {

// What a tapped link wants to open its page in.
enum class LinkTarget { None, Main, Other };

// One paragraph of a web page. A link is always a row of its own.
struct PageRow {
    std::string text;
    std::string address;  // of a link: whole; else empty
    LinkTarget target = LinkTarget::Main;
    bool isHeading = false;
};

// The words of an HTML page without its tags, scripts and styles. `address` is the page's own, for
// links that lean on it. Any text is a page: what is damaged is read as far as it makes sense.
std::vector<PageRow> ReadPage(std::string_view html, const std::string& address);

// The whole address of a link on a page.
std::string ResolveLink(const std::string& page, const std::string& link);

}  // namespace uikit
