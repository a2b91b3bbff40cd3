#include "platform/ios/language_views.h"

#include "platform/uikit/device_profile.h"
#include "platform/uikit/root_view.h"

namespace heron {

namespace {

using uikit::Font;
using uikit::Rect;
using uikit::RootView;

constexpr uikit::Color Blue{51, 181, 229, 255};
constexpr float Width = 318;
constexpr float ButtonHeight = 50;

std::string Explanation() {
    return "Install language files created by users. " + uikit::DeviceProfile::Get().makerName +
           " provides no customer support for language packs.\n\n"
           "◆Installing Packs\n"
           "Tap Install and enter the URL of the language pack CSV file to use.\n"
           "Only text and not graphics can be translated.\n\n"
           "◆Creating Packs\n"
           "Tap Create to make your own language pack.\n\n"
           "◆Note\n"
           "Updates may delete language pack data.";
}

std::string JapaneseExplanation() {
    return "ほかの人がつくった、ことばのファイルを入れられます。" +
           uikit::DeviceProfile::Get().makerName +
           "は、ファイルについてのお問い合わせにはお答えできません。\n\n"
           "◆入れるには\n"
           "「入れる」をえらび、CSVファイルのアドレスを書いてください。\n"
           "かわるのは文字だけで、絵はそのままです。\n\n"
           "◆つくるには\n"
           "「つくる」をえらぶと、ほんやくするためのファイルができます。\n\n"
           "◆ごちゅうい\n"
           "アップデートで消えることがあります。";
}

void RemoveFromScreen(int number) {
    const std::vector<std::shared_ptr<uikit::View>> views = RootView::Instance().Subviews();
    for (const std::shared_ptr<uikit::View>& view : views) {
        if (view->ViewWithTag(number)) {
            view->RemoveFromSuperview();
        }
    }
}

}  // namespace

void LanguageCommonView::initCommon(const std::string& heading, const std::string& inJapanese,
                                    int number, Rect size) {
    tag = number;
    title = heading;
    frame = size;
    const Rect& screen = RootView::Instance().frame;
    SetCenter({screen.width / 2, screen.height / 2});
    backgroundColor = uikit::Paper;
    borderWidth = 2;
    cornerRadius = 10;
    clipsToBounds = true;
    makeLabel({10, 0, frame.width - 20, ButtonHeight}, japanese_ ? inJapanese : heading, Blue,
              Font::BoldSystem(20), 1);
    makeBorder({1, 50, frame.width - 2, 2}, Blue);
}

std::shared_ptr<uikit::Label> LanguageCommonView::makeLabel(Rect place, const std::string& text,
                                                            uikit::Color color, Font font,
                                                            int line) {
    auto label = std::make_shared<uikit::Label>();
    label->frame = place;
    label->text = text;
    label->color = color;
    label->font = font;
    label->lines = std::max(line, 0);
    AddSubview(label);
    return label;
}

std::shared_ptr<uikit::Button> LanguageCommonView::makeButton(Rect place, const std::string& text,
                                                              const std::string& inJapanese,
                                                              int number) {
    auto button = std::make_shared<uikit::Button>();
    button->frame = place;
    button->title = text;
    button->caption = japanese_ ? inJapanese : "";
    button->tag = number;
    button->backgroundColor = uikit::PaleWood;
    button->borderWidth = 1;
    button->action = [this, number] {
        const std::shared_ptr<View> self = shared_from_this();
        clickButton(number);
    };
    AddSubview(button);
    return button;
}

void LanguageCommonView::makeBorder(Rect place, uikit::Color color) {
    auto border = std::make_shared<View>();
    border->frame = place;
    border->backgroundColor = color;
    AddSubview(border);
}

void LanguageCommonView::finish(int32_t result) {
    result_ = result;
    closeWindow_ = true;
    close();
}

void LanguageCommonView::close() {
    RemoveFromScreen(tag);
}

void LanguageCommonView::show() {
    Buttons().back()->backgroundColor = uikit::Sun;  // Return's
    RootView::Instance().AddSubview(shared_from_this());
}

void LanguageSelectView::init(const std::vector<std::string>& languages, int32_t index,
                              int32_t mode) {
    initCommon("Select Language", "ことば / Select Language", SelectViewTag, {0, 0, Width, 280});
    safeTag = CloseTag;
    const float y = frame.height - ButtonHeight;
    if (mode == 2) {
        makeButton({0, y, Width, ButtonHeight}, "Close", "とじる / Close", CloseTag);
    } else {
        makeButton({0, y, 106, ButtonHeight}, "Read First", "説明 / Read First", ReadFirstTag);
        makeButton({106, y, 106, ButtonHeight}, "Add", "追加 / Add", AddTag);
        makeButton({212, y, 106, ButtonHeight}, "Close", "とじる / Close", CloseTag);
    }
    picker_->tag = PickerTag;
    picker_->frame = {0, 0, Width, 180};
    picker_->SetCenter({frame.x + Width / 2, frame.y + frame.height / 2});
    picker_->rows = languages;
    picker_->SelectRow(index);
    shownIndex_ = index;
}

void LanguageSelectView::show() {
    LanguageCommonView::show();
    RootView::Instance().AddSubview(picker_);
}

void LanguageSelectView::close() {
    LanguageCommonView::close();
    RemoveFromScreen(PickerTag);
}

// "Close" takes the language at the mark, so the one of now has to come back there.
void LanguageSelectView::PressSafe() {
    picker_->SelectRow(shownIndex_);
    LanguageCommonView::PressSafe();
}

void LanguageSelectView::clickButton(int number) {
    finish(number == CloseTag       ? picker_->SelectedRow()
           : number == ReadFirstTag ? LanguageHelpWanted
                                    : number);
}

void LanguageMessageView::init() {
    initCommon("Language Pack Service", "ことばのファイル", MessageViewTag, {0, 0, Width, 394});
    safeTag = CancelTag;
    message = japanese_ ? JapaneseExplanation() : Explanation();
    makeLabel({7, 50, Width - 14, 294}, message, uikit::Ink, Font::System(16), 0);
    const float y = frame.height - ButtonHeight;
    makeButton({0, y, 106, ButtonHeight}, "Cancel", "キャンセル", CancelTag);
    makeButton({106, y, 106, ButtonHeight}, "Create", "つくる", CreateTag);
    makeButton({212, y, 106, ButtonHeight}, "Install", "入れる", InstallTag);
}

void LanguageMessageView::clickButton(int number) {
    finish(number == CancelTag ? LanguageCancelled : number);
}

void LanguageOpenView::init(const std::string& url) {
    url_ = url;
    constexpr float Keyboard = 216, TabletKeyboard = 264;  // the phone's own, in points
    constexpr float LeastTop = 10;                         // on a low screen
    initCommon("Language Pack", "ことばのファイル", OpenViewTag, {0, 0, Width, 232});
    safeTag = CancelTag;
    const Rect& screen = RootView::Instance().frame;
    const bool isTablet = uikit::DeviceProfile::Get().tablet;
    SetCenter({screen.width / 2, (screen.height - (isTablet ? TabletKeyboard : Keyboard)) / 2});
    frame.y = std::max(frame.y, LeastTop);

    makeLabel({7, 60, Width - 10, 46},
              japanese_ ? "ファイルのアドレスを書いてください。" : "Enter language pack URL.",
              uikit::Ink, Font::System(16), 1);
    textField_->frame = {10, 116, Width - 20, 28};
    textField_->keyboard = uikit::TextField::Keyboard::Address;
    textField_->backgroundColor = {0, 0, 0, 255};
    textField_->textColor = uikit::White;
    textField_->selectionColor = uikit::Teal;
    textField_->font = Font::BoldSystem(16);
    textField_->SetText(url);
    textField_->SelectAll();  // a pasted address takes its place
    textField_->onReturn = [this] { clickButton(DownloadTag); };
    textField_->Focus();
    AddSubview(textField_);
    const float y = frame.height - ButtonHeight;
    makeButton({0, y, 159, ButtonHeight}, "Cancel", "キャンセル", CancelTag);
    makeButton({159, y, 159, ButtonHeight}, "Download", "ダウンロード", DownloadTag);
}

void LanguageOpenView::clickButton(int number) {
    if (number == DownloadTag) {
        url_ = textField_->GetText();
    }
    finish(number == DownloadTag ? LanguageAddressEntered : LanguageCancelled);
}

void LanguageCreateView::init() {
    japanese_ = false;  // it has only these words
    initCommon("言語パックサービス(Debug)", "", CreateViewTag, {0, 0, Width, 166});
    safeTag = CancelTag;
    makeLabel({7, 60, Width - 10, 46}, "どの言語パックを作成しますか？", uikit::Ink,
              Font::System(16), 1);
    const float y = frame.height - ButtonHeight;
    makeButton({0, y, 106, ButtonHeight}, "英語", "", EnglishTag);
    makeButton({106, y, 106, ButtonHeight}, "キャンセル", "", CancelTag);
    makeButton({212, y, 106, ButtonHeight}, "日本語", "", JapaneseTag);
}

void LanguageCreateView::clickButton(int number) {
    if (number == CancelTag) {
        finish(LanguageCancelled);
        return;
    }
    work_ = number == EnglishTag ? "en" : "ja";
    finish(LanguagePackWanted);
}

}  // namespace heron
