#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "platform/uikit/application.h"
#include "platform/uikit/button.h"
#include "platform/uikit/label.h"
#include "platform/uikit/modal_view.h"
#include "platform/uikit/picker_view.h"
#include "platform/uikit/text_field.h"

namespace heron {

// How a language dialog ended, beside the place of a language in the list.
enum LanguageResult : int32_t {
    LanguageCancelled = -1,
    LanguageAddressEntered = -2,
    LanguagePackWanted = -3,
    LanguageHelpWanted = -4,
};

// The buttons of the language dialogs. Some of their numbers are results too: they lead to the next
// dialog.
enum LanguageTag : int {
    SelectViewTag = 100,
    PickerTag = 101,
    MessageViewTag = 102,
    OpenViewTag = 103,
    CreateViewTag = 104,
    CancelTag = 200,
    CloseTag = 201,
    AddTag = 202,
    ReadFirstTag = 203,
    InstallTag = 204,
    CreateTag = 205,
    DownloadTag = 206,
    EnglishTag = 207,
    JapaneseTag = 208,
};

// What the dialogs around languages have in common: a titled panel with a row of buttons along its
// lower edge. Each has to be made, then filled by its `init`, then shown.
//
// Prepared answers know the dialogs and their buttons by the English words, whatever is shown.
class LanguageCommonView : public uikit::ModalView {
  public:
    int32_t getResult() const { return result_; }
    bool isClose() const { return closeWindow_; }
    virtual void close();
    virtual void show();

  protected:
    void initCommon(const std::string& heading, const std::string& inJapanese, int number,
                    uikit::Rect size);
    std::shared_ptr<uikit::Label> makeLabel(uikit::Rect place, const std::string& text,
                                            uikit::Color color, uikit::Font font, int line);
    std::shared_ptr<uikit::Button> makeButton(uikit::Rect place, const std::string& text,
                                              const std::string& inJapanese, int number);
    void makeBorder(uikit::Rect place, uikit::Color color);

    // Ends the dialog with a result.
    void finish(int32_t result);
    virtual void clickButton(int number) = 0;

    bool japanese_ = uikit::Application::isJapanese();
    int32_t result_ = LanguageCancelled;
    bool closeWindow_ = false;
};

// The list of languages. Its Japanese words have the English ones beside them, for the list is also
// there for those who can't read what is shown.
class LanguageSelectView : public LanguageCommonView {
  public:
    void init(const std::vector<std::string>& languages, int32_t index, int32_t mode);
    void show() override;
    void close() override;
    void PressSafe() override;

  private:
    void clickButton(int number) override;

    int32_t shownIndex_ = -1;  // the language of now
    // Lies over this view, not in it.
    const std::shared_ptr<uikit::PickerView> picker_ = std::make_shared<uikit::PickerView>();
};

// What a language pack is.
class LanguageMessageView : public LanguageCommonView {
  public:
    void init();

  private:
    void clickButton(int number) override;
};

// Where a pack comes from.
class LanguageOpenView : public LanguageCommonView {
  public:
    void init(const std::string& url);
    const std::string& getURL() const { return url_; }

  private:
    void clickButton(int number) override;

    std::string url_;
    const std::shared_ptr<uikit::TextField> textField_ = std::make_shared<uikit::TextField>();
};

// For developers: the language to make a pack for.
class LanguageCreateView : public LanguageCommonView {
  public:
    void init();
    const std::string& getWORK() const { return work_; }

  private:
    void clickButton(int number) override;

    std::string work_;
};

}  // namespace heron
