#pragma once

#include <functional>
#include <memory>
#include <string>

#include "framework/data/spare/pages/web_back_end.h"

namespace heron {

// A web view from outside the framework. Whoever has one sets the factory at start.
class WebPageComponent {
  public:
    using Handler = std::function<void(const std::string& text)>;
    virtual ~WebPageComponent() = default;

    // The handlers want to be called on the main thread.
    virtual void Init(Handler message, Handler failed, Handler loaded) = 0;
    virtual void LoadUrl(const std::string& url) = 0;
    virtual void SetMargins(int left, int top, int right, int bottom) = 0;  // pixels
    virtual void SetVisibility(bool isShown) = 0;
    virtual bool GetVisibility() const = 0;

    static inline std::function<std::unique_ptr<WebPageComponent>()>
        create;  // empty: there is none
};

// Shows a page with such a component.
class ComponentWebView : public WebBackEnd {
  public:
    ComponentWebView(std::unique_ptr<WebPageComponent> itsComponent, Events itsEvents);
    ~ComponentWebView() override;

    bool Load(const std::string& url) override;
    void Place(const IntRect& pixels) override;
    void SetVisible(bool isShown) override { component->SetVisibility(isShown); }
    bool IsVisible() const override { return component->GetVisibility(); }

  private:
    const std::unique_ptr<WebPageComponent> component;
    const Events events;
};

}  // namespace heron
