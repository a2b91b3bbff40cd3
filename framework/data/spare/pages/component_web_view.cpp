#include "framework/data/spare/pages/component_web_view.h"

#include <utility>

#include "platform/engine/screen.h"

namespace heron {

ComponentWebView::ComponentWebView(std::unique_ptr<WebPageComponent> itsComponent, Events itsEvents)
    : component(std::move(itsComponent)), events(std::move(itsEvents)) {}

ComponentWebView::~ComponentWebView() {
    component->SetVisibility(false);
}

bool ComponentWebView::Load(const std::string& url) {
    component->Init(events.message, events.failed, events.loaded);
    component->LoadUrl(url);
    return true;
}

void ComponentWebView::Place(const IntRect& pixels) {
    component->SetMargins(pixels.x, pixels.y, engine::Screen::Width() - pixels.Right(),
                          engine::Screen::Height() - pixels.Bottom());
}

}  // namespace heron
