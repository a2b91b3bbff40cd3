#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "platform/ios/language_views.h"

namespace heron {

// Leads through the dialogs around languages: the list, what a language pack is, the address of
// one, or the language to make one for.
class LanguagePanel {
  public:
    static LanguagePanel& getInstance();

    // The names are one text with commas between them. Until the player enters an address,
    // `location` is proposed. Dialogs of an earlier call are closed.
    void show(const std::string& names, int32_t index, const std::string& location, int32_t mode,
              bool debugMode);

    // Asked once a frame: opens the next dialog where one follows, and answers true when the last
    // was closed. The results stay until the next call of show, address and language beyond it.
    bool buttonPressed();
    int32_t getResult() const { return result_; }
    const std::string& getURL() const { return url_; }
    const std::string& getWORK() const { return work_; }

  private:
    template <class ViewType>
    std::shared_ptr<ViewType> takeClosed(std::shared_ptr<ViewType>& view);
    template <class ViewType, class... Content>
    void open(std::shared_ptr<ViewType>& view, const Content&... content);

    std::shared_ptr<LanguageSelectView> selectView_;
    std::shared_ptr<LanguageMessageView> messageView_;
    std::shared_ptr<LanguageOpenView> openView_;
    std::shared_ptr<LanguageCreateView> createView_;
    bool debugMode_ = false;
    std::string url_;
    std::string work_ = "en";
    int32_t result_ = LanguageCancelled;
    bool buttonPressed_ = false;
};

}  // namespace heron
