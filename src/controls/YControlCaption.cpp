/*
 * Holds what a control's caption shows (text or richer content, buttons, help) and answers the
 * caption's standard buttons. Changes are made under the window's writer lock, and those that
 * alter the look of the caption go on to RequestLayout. OnCloseButton, OnMaximizeButton and
 * OnMinimizeButton act on the window. AddOkCancelRow and AddLabeledRow build dialog rows by adding
 * children and handing them to the control's layouts.
 */
#include "controls/YButton.h"
#include "controls/YCaptionButton.h"
#include "controls/YLayoutGrid.h"
#include "controls/YLayoutSide.h"
#include "controls/YStatic.h"
#include "controls/YWindowRecord.h"
#include "windows/YWindows.h"

// Captions with their buttons, and the rows of which dialogs are made.

YString YControl::GetCaption() const {
    const YWindowReader lock(*this);
    return caption_;
}

void YControl::SetCaption(const YString& text, YCaptionType type) {
    const YWindowWriter lock(*this);
    const bool hadContent = !captionContent_->IsEmpty();
    // Plain text replaces a caption content even if the text itself stays the same. That is why
    // the early return also asks whether there was content: without that, the old content would
    // stay on the screen.
    captionContent_ = {};
    if (text == caption_ && type == captionType_ && !hadContent)
        return;
    caption_ = text;
    captionType_ = type;
    if (window_ && window_->isNative)
        YWindows::Get()->GetSystem().SetTitle(*this);
    RequestLayout();
}

void YControl::SetCaptionType(YCaptionType type) {
    const YWindowWriter lock(*this);
    captionType_ = type;
    RequestLayout();
}

void YControl::SetCaptionButtons(YCaptionButtons buttons) {
    const YWindowWriter lock(*this);
    if (buttons == captionButtons_)
        return;
    captionButtons_ = buttons;
    RequestLayout();
}

// This content goes before the text in GetCaptionContent until SetCaption clears it. An empty one
// brings the text back.
void YControl::SetCaptionContent(const YContentDataRef& content) {
    const YWindowWriter lock(*this);
    captionContent_ = content;
}

YContentDataRef YControl::GetCaptionContent() const {
    const YWindowReader lock(*this);
    return captionContent_->IsEmpty() ? YContentDataRef::FromText(caption_) : captionContent_;
}

// The control owns the button. The reference holds until ClearCaptionButtons, as more buttons move
// just the pointers.
YCaptionButton& YControl::AddCaptionButton(std::unique_ptr<YCaptionButton> button) {
    const YWindowWriter lock(*this);
    return *extraCaptionButtons_.emplace_back(std::move(button));
}

void YControl::ClearCaptionButtons() {
    const YWindowWriter lock(*this);
    ReleaseStyleData();  // the style shows a button for each
    extraCaptionButtons_.clear();
    RequestLayout();
}

void YControl::SetHelp(YString help) {
    const YWindowWriter lock(*this);
    // Going from one help text to another needs no layout; going from none to some, or back, does.
    // The parent is included because its HasHelp looks at its children.
    const bool isShownByButton = help.IsEmpty() != help_.IsEmpty();
    help_ = std::move(help);
    for (YControl* captioned : {this, parent_})
        if (isShownByButton && captioned && captioned->captionType_ != YCaptionType::None)
            captioned->RequestLayout();
}

bool YControl::HasHelp() const {
    const YWindowReader lock(*this);
    const auto isHelpful = [](const auto& button) { return button->isVisible && !button->help.IsEmpty(); };
    // Looks one level down. A child that is a help section counts even without a text of its own.
    const auto hasHelp = [](const auto& child) {
        return child->isVisible_ && (child->options.isHelpSection || !child->help_.IsEmpty());
    };
    return !help_.IsEmpty() || HasBuiltInHelp() ||
           (!options.isHelpSection &&
            (std::ranges::any_of(extraCaptionButtons_, isHelpful) || std::ranges::any_of(children_, hasHelp)));
}

void YControl::OnCloseButton() {
    if (QueryClose())
        topLevel_->CloseAll();
}

void YControl::OnMaximizeButton() {
    if (IsMaximized())
        topLevel_->Restore();
    else
        topLevel_->Maximize();
}

void YControl::OnMinimizeButton() { Minimize(); }
void YControl::OnCollapseButton() { SetCollapsed(!isCollapsed_); }

void YControl::AddOkCancelRow(bool noDefault) {
    const YWindowWriter lock(*this);
    auto& row = AddLayout<YLayoutBottom>();
    // Layouts are arranged in order, each in what the former left, so the row must take its strip
    // at the bottom first.
    MoveLayoutToFront(row);
    const auto add = [&](const YString& name, YStdIcon icon, YModalValue value) {
        auto& button = AddChild<YButton>(name, YContentDataRef::FromPicture(icon));
        button.modalValue = value;
        if (!noDefault)
            button.MakeDefault();
        row.Add(button);
    };
    add(u"buttonok", YStdIcon::Ok, YModalValue::Ok);
    add(u"buttoncancel", YStdIcon::Cancel, YModalValue::Cancel);
}

// Both controls go to the last layout, so the one meant for the rows must be last when there are
// several.
YControl& YControl::AddLabeledRow(const YContentDataRef& label, YControl& child) {
    const YWindowWriter lock(*this);
    if (layouts_.empty())
        AddLayout<YLayoutGrid>(2);
    YLayout& rows = *layouts_.back();
    auto& title = AddChild<YStatic>(YString(child.GetName()).Append(u"Label"), label);
    title.placing.ratio = {0, 0};
    rows.Add(title);
    // The title, with ratio 0, keeps its own size, while the child stretches over its cell.
    child.placing.ratio.width = 100;
    child.SetTwin(&title);
    rows.Add(child);
    return title;
}
