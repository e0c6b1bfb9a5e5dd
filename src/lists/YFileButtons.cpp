/*
 * Fills a row at the bottom edge of a control, or one that the caller hands over, with buttons
 * that each run a plain function when clicked.
 */
#include "lists/YFileButtons.h"

#include "controls/YButton.h"
#include "controls/YLayoutSide.h"

YFileButtons::YFileButtons(YControl& owner, YLayout* row, bool areCompact)
    : owner_(owner), row_(row ? *row : owner.AddLayout<YLayoutBottom>()), areCompact_(areCompact) {
    // Only a row made here is moved; one from the caller keeps its place.
    if (!row)
        owner.MoveLayoutToFront(row_);
}

void YFileButtons::Add(const YString& name, const YString& text, std::function<void()> act) {
    auto& button = owner_.AddChild<YButton>(name, YContentDataRef::FromText(YTranslate(text)),
                                            [act = std::move(act)](const YOnClickParams&) { act(); });
    if (areCompact_)
        button.SetControlType(YControlType::NoBackground);
    button.options.tabStop = false;
    button.options.usesParentHelp = true;
    row_.Add(button);
}
