/*
 * Lays a panel over the caption of a control and fills it with the caption's buttons. The bar is
 * an attachment of the control, while its panel is a child of it, so Delete has to take away both.
 * Update does the main work: it fits the panel into the caption, drops the old layouts and places
 * the wanted buttons again, from the ends inwards. Buttons are made when first needed and later
 * hidden rather than deleted, so the bar can keep plain pointers to them.
 */
#include "windows/YCaptionBar.h"

#include "controls/YButton.h"
#include "controls/YCaptionButton.h"
#include "controls/YHelpPage.h"
#include "controls/YManual.h"
#include "controls/YWindowRecord.h"
#include "style/YStyle.h"
#include "windows/YMessageBox.h"
#include "windows/YWindows.h"

namespace {

constexpr uint32_t kCaptionBar = YTag("CCDE");

YButton& AddButton(YPanel& panel, const YString& name, std::function<void(const YOnClickParams&)> onClicked) {
    auto& button = panel.AddChild<YButton>(name, YContentDataRef(), std::move(onClicked));
    button.SetControlType(YControlType::CaptionButton);
    button.ApplyStyleDefaultSize();
    button.options.tabStop = false;
    button.options.collectsHelp = false;
    // ShowExtraButton sets this anew for a button that brings its own help.
    button.options.usesParentHelp = true;
    button.placing.ratio = {0, 100};  // as high as the bar
    return button;
}

// Texts stand apart, or several of them read as one sentence.
void SetContent(YButton& button, YContentDataRef content) {
    constexpr int kBesideText = 6;
    content.Edit().borderX = content->HasText() ? button.ScaleX(kBesideText) : 0;
    content.Edit().borderY = 0;
    button.SetContent(std::move(content));
    // The size depends on the content, so it is worked out again after the new content is in, not
    // before.
    button.ApplyStyleDefaultSize();
    button.ComputeMinimalSizes();
}

// Three keys make the question mark a hidden tool for those who write about windows.
bool IsForWriters() {
    // The keys are read at the moment of the click, and all three must be down; otherwise the help
    // button does its ordinary work.
    const YModifiers keys = YWindows::Get()->GetSystem().GetModifierState();
    return keys.Control() && keys.Alt() && keys.Shift();
}

}  // namespace

YCaptionBar::YCaptionBar(YControl& captioned)
    : captioned_(captioned), panel_(&captioned.AddChild<YPanel>(u"CaptionPanel", false)) {
    panel_->placing.isOverlay = true;
    panel_->options.staysWithParent = true;
    panel_->options.ignoresParentEnabled = true;
    panel_->options.letsPressesThrough = true;
    panel_->options.savesState = false;
    panel_->options.inHelp = false;
    panel_->options.usesParentHelp = true;  // a caption names what it stands above
    panel_->OnMouseClick(YMouseClick::LeftDouble).AddHandler(panel_, [this](const YOnClickParams&) {
        OnDoubleClick();
    });
}

YCaptionBar* YCaptionBar::Find(const YControl& captioned) {
    return captioned.attachments.Get<YCaptionBar>(kCaptionBar);
}

YCaptionBar& YCaptionBar::Get(YControl& captioned) {
    if (!Find(captioned))
        captioned.attachments.SetOwned(kCaptionBar, std::make_unique<YCaptionBar>(captioned));
    return *Find(captioned);
}

void YCaptionBar::Delete(YControl& captioned) {
    if (const YCaptionBar* bar = Find(captioned)) {
        // The panel goes first: the bar holds the only pointer to it here, and the handlers of the
        // panel and its buttons point back to the bar.
        captioned.DeleteChild(*bar->panel_);
        captioned.attachments.Remove(kCaptionBar);
    }
}

void YCaptionBar::Update(const YStyleCaption* caption) {
    if (!caption)
        return panel_->SetVisible(false);
    const YRect& border = caption->contentBorder;
    panel_->SetPosition({border.left, border.top});
    // Place adds a layout for each button shown, so without this they would pile up with every
    // update.
    panel_->ClearLayouts();
    // A control 300 wide with borders of 4 at both sides gets a panel 292 wide. One narrower than
    // its borders gets 0 instead of a negative size.
    panel_->SetSize({std::max(0, captioned_.GetSize().width - border.left - border.right),
                     std::max(0, caption->imageHeight - border.top - border.bottom)});

    const YCaptionButtons shown = captioned_.GetCaptionButtons();
    const bool isWindow = captioned_.IsTopLevel();
    const YWindowRecord& window = captioned_.GetWindowRecord();
    const bool canMaximize = window.resizable.Both() && !window.background && !captioned_.IsCollapsed();
    // The order of these calls is the order on the bar: close stands outermost at the right, and
    // each later button that is shown comes further in. A hidden one takes no room, because it
    // gets no layout.
    ShowButton(close_, shown.close && isWindow, YStdIcon::Close, [this] { captioned_.OnCloseButton(); });
    ShowButton(maximize_, shown.maximise && isWindow && canMaximize,
               isWindow && captioned_.IsMaximized() ? YStdIcon::Unmaximize : YStdIcon::Maximize,
               [this] { captioned_.OnMaximizeButton(); });
    ShowButton(minimize_, shown.minimise && isWindow && captioned_.CanMinimize(), YStdIcon::Minimize,
               [this] { captioned_.OnMinimizeButton(); });
    ShowButton(collapse_, captioned_.IsCollapsable(), YStdIcon::Collapse, [this] { captioned_.OnCollapseButton(); });
    ShowButton(help_, shown.help && !captioned_.options.usesParentHelp && captioned_.HasHelp(), YStdIcon::Help,
               [this] { OnHelpButtonClick(); });
    // Update runs again and again on the same button, so the handler is added just once; otherwise
    // one right click would act several times. The pointer is null as long as help was never
    // shown.
    if (help_ && !help_->OnMouseClick(YMouseClick::Right).HasHandlers())
        help_->OnMouseClick(YMouseClick::Right).AddHandler(panel_, [this](const YOnClickParams&) {
            OnHelpButtonRightClick();
        });

    const size_t count = captioned_.GetExtraCaptionButtons().size();
    // The right side fills from its end inwards, so going backwards makes the buttons there read
    // in the control's own order: of three, number 2 is placed first and number 0 ends up
    // leftmost.
    for (size_t i = count; i-- > 0;)
        ShowExtraButton(i);
    // The control may have fewer buttons than at an earlier update. The surplus ones stay in their
    // slots, hidden, until they are needed again.
    for (size_t i = count; i < extra_.size(); i++)
        if (extra_[i])
            extra_[i]->SetVisible(false);
    panel_->SetVisible(true);
}

void YCaptionBar::ShowButton(YButton*& button, bool isShown, YStdIcon icon, std::function<void()> action) {
    if (!isShown) {
        if (button)
            button->SetVisible(false);
        return;
    }
    // The action is bound only when the button is made, and those of later updates are dropped. An
    // action must therefore look up the state of the control when it runs and not capture it. The
    // picture, in contrast, is set each time, which is how maximize turns into unmaximize.
    if (!button)
        button =
            &AddButton(*panel_, YEnumName(icon), [action = std::move(action)](const YOnClickParams&) { action(); });
    SetContent(*button, YContentDataRef::FromPicture(icon));
    Place(*button);
}

void YCaptionBar::OnHelpButtonClick() {
    if (IsForWriters())
        YSaveHelpPage(captioned_);
    else
        captioned_.ShowHelp(YHelpRequest::Button);
}

void YCaptionBar::OnHelpButtonRightClick() {
    if (IsForWriters())
        YShowFailure(captioned_, [this] { YSaveWindowPicture(captioned_); });
}

void YCaptionBar::ShowExtraButton(size_t index) {
    // A slot belongs to an index, not to a certain caption button. The handler below keeps the
    // index instead of the reference, because the vector may move its slots when it grows, and
    // checks it again at the click, when the control may have fewer buttons.
    extra_.resize(std::max(extra_.size(), index + 1));
    YButton*& button = extra_[index];
    if (!button)
        button = &AddButton(*panel_, YFormat(u"Button{0}", index), [this, index](const YOnClickParams&) {
            const auto buttons = captioned_.GetExtraCaptionButtons();
            if (index < buttons.size())
                buttons[index]->OnStyleButtonClick(captioned_, extra_[index]->IsSwitched());
        });
    const YCaptionButton& shown = *captioned_.GetExtraCaptionButtons()[index];
    SetContent(*button, shown.content);
    button->SetHelp(shown.help);
    button->options.usesParentHelp = shown.help.IsEmpty();
    button->SetEnabled(shown.isEnabled);
    button->switchable = shown.switchable;
    button->unswitchable = shown.unswitchable;
    // The button may have shown another caption button before, so each setting needs its opposite
    // branch too, or old switched content would stay.
    if (shown.switchedContent)
        button->SetSwitchedContent(*shown.switchedContent);
    else
        button->ClearSwitchedContent();
    // A bound value is handed over as a reference, so that the button works on it; an unbound one
    // only gives its present state.
    if (shown.switched.IsBound())
        button->SetSwitchedValue(shown.switched);
    else
        button->SetSwitched(shown.switched.Get());
    if (shown.isVisible)
        Place(*button, shown.isBeforeText ? YSide::Left : YSide::Right);
    else
        button->SetVisible(false);
}

// The first button stands at the end of the bar, the next ones further in.
void YCaptionBar::Place(YButton& button, YSide side) {
    auto& layout = panel_->AddLayout<YLayoutSide>(side);
    // The negative space draws the buttons together: a style with a layout space of 6 gives -3.
    layout.extraSpace = -panel_->GetStyle().GetMetric(YStdMetric::LayoutSpace) / 2;
    layout.Add(button);
    button.SetVisible(true);
}

void YCaptionBar::OnDoubleClick() {
    // Collapsing goes first, so a control that can collapse is never maximized by a double click.
    if (captioned_.IsCollapsable())
        captioned_.SetCollapsed(!captioned_.IsCollapsed());
    else if (captioned_.IsTopLevel() && captioned_.GetCaptionButtons().maximise)
        captioned_.IsMaximized() ? captioned_.Restore() : captioned_.Maximize();
}

// The panel counts from its own corner, so its position is added to reach the coordinates of the
// control.
YRect YCaptionBar::GetTextRect() const { return panel_->GetClientRect().MovedBy(panel_->GetPosition()); }
YRect YCaptionBar::GetWholeRect() const { return panel_->GetFullClientRect().MovedBy(panel_->GetPosition()); }
