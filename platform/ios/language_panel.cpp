#include "platform/ios/language_panel.h"

#include <utility>

#include "framework/core/text/text_util.h"
#include "platform/ios/c_text.h"
#include "platform/ios/plugin_api.h"

namespace heron {

LanguagePanel& LanguagePanel::getInstance() {
    static LanguagePanel panel;
    return panel;
}

template <class ViewType, class... Content>
void LanguagePanel::open(std::shared_ptr<ViewType>& view, const Content&... content) {
    view = std::make_shared<ViewType>();
    view->init(content...);
    view->show();
    buttonPressed_ = false;
}

void LanguagePanel::show(const std::string& names, int32_t index, const std::string& location,
                         int32_t mode, bool debugMode) {
    for (const std::shared_ptr<LanguageCommonView>& view :
         {std::shared_ptr<LanguageCommonView>(selectView_),
          std::shared_ptr<LanguageCommonView>(messageView_),
          std::shared_ptr<LanguageCommonView>(openView_),
          std::shared_ptr<LanguageCommonView>(createView_)}) {
        if (view) {
            view->close();
        }
    }
    selectView_.reset();
    messageView_.reset();
    openView_.reset();
    createView_.reset();

    result_ = LanguageCancelled;
    debugMode_ = debugMode;
    if (url_.empty()) {
        url_ = location.empty() ? "http://～～～.csv" : location;
    }
    if (mode == 1) {
        open(openView_, url_);
    } else {
        open(selectView_, TextUtil::SplitPlain(names, ","), index, mode);
    }
}

// Moves a dialog that has ended out of its place and takes its result; null while it is open.
template <class ViewType>
std::shared_ptr<ViewType> LanguagePanel::takeClosed(std::shared_ptr<ViewType>& view) {
    if (!view) {
        return nullptr;
    }
    buttonPressed_ = view->isClose();
    if (!buttonPressed_) {
        return nullptr;
    }
    result_ = view->getResult();
    return std::exchange(view, nullptr);
}

bool LanguagePanel::buttonPressed() {
    if (takeClosed(selectView_) && result_ == AddTag) {
        open(messageView_);
    }
    if (takeClosed(messageView_)) {
        if (result_ == InstallTag) {
            open(openView_, url_);
        } else if (result_ == CreateTag && debugMode_) {
            open(createView_);
        } else if (result_ == CreateTag) {
            result_ = LanguagePackWanted;
            work_ = "en";
        }
    }
    if (const auto entered = takeClosed(openView_); entered && result_ == LanguageAddressEntered) {
        url_ = entered->getURL();
    }
    if (const auto chosen = takeClosed(createView_); chosen && result_ == LanguagePackWanted) {
        work_ = chosen->getWORK();
    }
    return buttonPressed_;
}

}  // namespace heron

using heron::LanguagePanel;

void show_LanguagePanel(const char* names, int32_t index, const char* location, int32_t mode,
                        int32_t debugMode) {
    LanguagePanel::getInstance().show(heron::FromC(names), index, heron::FromC(location), mode,
                                      debugMode != 0);
}

int32_t buttonPressed_LanguagePanel() {
    return LanguagePanel::getInstance().buttonPressed() ? 1 : 0;
}

int32_t getResult_LanguagePanel() {
    return LanguagePanel::getInstance().getResult();
}

char* getURL_LanguagePanel() {
    return heron::ToC(LanguagePanel::getInstance().getURL());
}

char* getWORK_LanguagePanel() {
    return heron::ToC(LanguagePanel::getInstance().getWORK());
}
