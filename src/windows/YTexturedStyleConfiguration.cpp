/*
 * Builds a modal dialog for the style's name, two scale factors and the colours, and asks for a
 * change whenever the user alters one of them. The constructor makes the controls and then fills
 * them from what the style stores. User input lands in chosenStyle_, sizeX_ and sizeY_;
 * WriteChoice carries these into a configuration, and ShowPresent goes the other way.
 * YShowStyleConfiguration runs the dialog and finishes the change afterwards.
 */
#include "windows/YTexturedStyleConfiguration.h"

#include "controls/YLayoutClient.h"
#include "controls/YLayoutSide.h"
#include "controls/YPanel.h"
#include "controls/YStaticMultiLine.h"
#include "controls/YTracker.h"
#include "io/YUnitValues.h"
#include "style/YTexturedStyle.h"
#include "windows/YPointerGuard.h"

YTexturedStyleConfiguration::YTexturedStyleConfiguration(YControl* owner, YTexturedStyle& style)
    : YBaseStyleConfiguration(owner, style, Empty()) {
    SetHelp(
        YTranslate(u"<name>Style configuration</name> defines the size and the colors of all windows. You see each "
                   u"change at once."));
    AddOkAndCancel(AddLayout<YLayoutBottom>());
    YLayout& column = AddLayout<YLayoutVertical>();
    AddStyles(column, style.GetStyleNames());
    const auto addPanel = [&](const YString& name, const YString& caption, const YString& help) -> YPanel& {
        auto& panel = AddChild<YPanel>(name);
        panel.SetCaption(YTranslate(caption), YCaptionType::Normal);
        panel.SetHelp(YTranslate(help));
        panel.placing.ratio.height = 0;
        column.Add(panel);
        return panel;
    };
    AddSizes(addPanel(
        u"size", u"Size",
        u"<name>Size panel</name> makes everything larger or smaller: X the widths, Y the heights. Texts follow the "
        u"smaller one."));
    AddColors(addPanel(u"colors", u"Color settings",
                       u"<name>Color settings</name> contain the four main colors of the style."));

    // This must stay last: ShowPresent uses styles_ and trackers_, which AddStyles and AddSizes
    // fill.
    YXMLItem present;
    style.StoreConfiguration(present);
    ShowPresent(present);
}

// Without any file there is only the style of the library, and nothing to choose.
void YTexturedStyleConfiguration::AddStyles(YLayout& column, const YStringList& names) {
    constexpr int kRows = 5, kTextWidth = 400;
    auto& warning = AddChild<YStaticMultiLine>(
        u"warning",
        YContentDataRef::FromMarkup(YTranslate(
            u"When you select different style, size of most controls will change. However some of the properties "
            u"cannot be adjusted correctly, so the style will be fully updated after you restart the application.")));
    warning.placing.isPlastic = true;
    warning.placing.ratio.height = 0;
    warning.placing.minimalClientSize.width = kTextWidth;
    styles_ = &AddChild<YListBoxT<YStringListBoxItem>>(u"styles");
    styles_->SetCaption(YTranslate(u"Available styles"), YCaptionType::Normal);
    styles_->SetMinVisibleRows(kRows);
    for (const YString& name : names)
        styles_->Add(name);
    // The name is stored before the request, because WriteChoice reads the member and not the
    // list.
    styles_->onSelectionChanged.AddHandler(this, [this](const YOnNotifyParams&) {
        chosenStyle_ = styles_->GetCurrentItemText();
        RequestChange();
    });
    // Without names both controls are hidden but still made, so ShowPresent can use styles_
    // without a check for null.
    for (YControl* control : std::initializer_list<YControl*>{&warning, styles_}) {
        control->SetVisible(names.GetCount() > 0);
        column.Add(*control);
    }
}

void YTexturedStyleConfiguration::AddSizes(YPanel& panel) {
    constexpr double kStep = 0.1, kSmallest = 0.8, kLargest = 2;
    // The size comes by reference because the tracker works on its address: moving it changes
    // sizeX_ or sizeY_ directly, and the handler has nothing to copy. Steps of 0.1 from 0.8 to 2
    // give 13 positions.
    const auto add = [&](const YString& label, const YString& name, double& size) {
        auto& tracker =
            panel.AddChild<YTracker>(name, std::make_unique<YValueStepPercents>(&size, kStep, kSmallest, kLargest));
        tracker.options.usesParentHelp = true;
        tracker.onNotify.AddHandler(this, [this](const YOnNotifyParams&) { RequestChange(); });
        panel.AddLabeledRow(YContentDataRef::FromText(label), tracker);
        trackers_.push_back(&tracker);
    };
    add(u"X", u"resizex", sizeX_);
    add(u"Y", u"resizey", sizeY_);
}

// True while the user holds one of the size trackers; the list of styles plays no part.
bool YTexturedStyleConfiguration::IsHeld() const {
    return std::ranges::any_of(trackers_, [](const YTracker* tracker) { return tracker->IsPressed(); });
}

// An empty choice leaves the Style attribute out, while both sizes are written even if they are
// unchanged.
void YTexturedStyleConfiguration::WriteChoice(YXMLItem& configuration) const {
    YBaseStyleConfiguration::WriteChoice(configuration);
    if (!chosenStyle_.IsEmpty())
        configuration.SetAttribute(u"Style", chosenStyle_);
    configuration.SetAttributeDouble(u"ResizeX", sizeX_);
    configuration.SetAttributeDouble(u"ResizeY", sizeY_);
}

void YTexturedStyleConfiguration::ShowPresent(const YXMLItem& configuration) {
    YBaseStyleConfiguration::ShowPresent(configuration);
    chosenStyle_ = YString();
    styles_->SetSelected(styles_->FindItemByText(configuration.GetAttribute(u"Style")));
    sizeX_ = configuration.GetAttributeDouble(u"ResizeX", 1);
    sizeY_ = configuration.GetAttributeDouble(u"ResizeY", 1);
    // The trackers look at the members, so they are refreshed after both sizes have been set.
    for (YTracker* tracker : trackers_)
        tracker->Actualise();
}

// Another kind of style gets no window, and the answer is false.
bool YShowStyleConfiguration(YStyle& style, YControl& owner) {
    auto* textured = dynamic_cast<YTexturedStyle*>(&style);
    if (!textured)
        return false;
    // Declared before the window, so the guard lasts through the modal loop and ends after the
    // window has been destroyed.
    const YPointerGuard pointer;
    YTexturedStyleConfiguration window(&owner, *textured);
    window.ShowModal();
    if (YWindows::Get() && YWindows::Get()->IsRegisteredWindow(&window))  // else the style may be gone, too
        window.FinishChange(owner);
    return window.IsChanged();
}
