/*
 * Creates an editing control for a value inside a parent and places it with its label. A knob
 * carries its label itself and goes into the panel's last layout, while a tracker or value button
 * is handed to the parent together with the label as a row.
 */
#include "controls/YPanel.h"

#include "controls/YKnob.h"
#include "controls/YLayoutGrid.h"
#include "controls/YTracker.h"
#include "controls/YValueButton.h"

namespace {

YKnob& AddLabeledKnob(YControl& panel, YContentDataRef label, YString name, YHeldValue value) {
    YKnob& knob = panel.AddChild<YKnob>(std::move(name), std::move(value));
    knob.SetLabel(std::move(label));
    // Without a layout there is no last one to take below, so a grid of two columns comes first.
    if (panel.GetLayouts().empty())
        panel.AddLayout<YLayoutGrid>(2);
    YLayout& rows = *panel.GetLayouts().back();
    // In a grid the knob spans two columns, since no separate label stands beside it.
    if (auto* grid = dynamic_cast<YLayoutGrid*>(&rows))
        grid->Add(knob, 2);
    else
        rows.Add(knob);
    return knob;
}

}  // namespace

YPanel::YPanel(YControl* parent, YString name, bool isFramed) : YControl(parent, std::move(name)) {
    SetControlType(isFramed ? YControlType::Panel : YControlType::Empty);
    options.tabStop = false;
    options.leavesFeedbackToParent = true;
    ApplyStyleDefaultSize();
}

YControlValue& YAddLabeledValue(YControl& parent, YLabeledValueKind kind, YContentDataRef label, YString name,
                                YHeldValue value) {
    // The arguments are moved only when this branch is taken, so a knob wanted outside a panel
    // falls through with them intact and becomes a tracker.
    if (kind == YLabeledValueKind::Knob && dynamic_cast<YPanel*>(&parent))
        return AddLabeledKnob(parent, std::move(label), std::move(name), std::move(value));
    const auto addRow = [&](YControlValue& control) -> YControlValue& {
        parent.AddLabeledRow(label, control);
        return control;
    };
    return kind == YLabeledValueKind::Button ? addRow(parent.AddChild<YValueButton>(std::move(name), std::move(value)))
                                             : addRow(parent.AddChild<YTracker>(std::move(name), std::move(value)));
}
