/*
 * Shows the named multiparameters as controls, one panel for each group. Actualise collects what
 * should be seen and compares it with shown_: if nothing differs, the existing controls just
 * refresh, otherwise Build deletes them and makes new ones. controls_ points to children that the
 * control tree owns, so a pointer from GetControl must not be kept across a call of Actualise.
 */
#include "adapter/editor/YUserControls.h"

#include <cmath>

#include "adapter/editor/YMultiParameterControl.h"
#include "controls/YAnyWidth.h"
#include "controls/YLayoutGrid.h"
#include "controls/YLayoutSide.h"
#include "controls/YStaticMultiLine.h"
#include "controls/YWindowLock.h"

YUserControls::YUserControls(YControl* parent, YAudioEffectPluginToAudioPluginAdapter& plugin)
    : YContainer(parent, u"Editors"), plugin_(plugin) {
    options.savesChildren = false;  // the values are the project's
}

std::vector<YUserControls::Face> YUserControls::GetNamed() const {
    std::vector<Face> named;
    for (int i = 0; i < YMultiParameters::kCount; i++) {
        const YMultiParameterSettings settings = plugin_.multiParameters[i].GetSettings();
        // The test for an empty name has to come first, as name[0] needs a character.
        if (!settings.name.IsEmpty() && settings.name[0] != u'*')
            named.push_back({i, settings.name, settings.group, settings.info, settings.HasSwitch()});
    }
    // Build opens a new panel whenever the group changes, so members of a group must be
    // neighbours. Being stable, the sort keeps them in index order: groups B, A, B at 0, 1, 2
    // become 1, 0, 2.
    std::ranges::stable_sort(named, YNameLess(), &Face::group);
    return named;
}

void YUserControls::Actualise() {
    std::vector<Face> named = GetNamed();
    // Before the first call shown_ has no value and so differs even from an empty list; that is
    // how the hint of ShowNothing gets built.
    if (shown_ == named) {
        for (const auto& [index, control] : controls_)
            control->Actualise();
        return;
    }
    shown_ = std::move(named);
    Build();
}

void YUserControls::Build() {
    const YWindowWriter lock(*this);
    // The pointers go before the children they point to, so none is left dangling.
    controls_.clear();
    DeleteChildren();
    if (shown_->empty())
        return ShowNothing();
    // Counted over all groups, so that each grid has the same number of columns: 10 controls give
    // a root of 3.16 and thus 4 columns.
    const int columns = static_cast<int>(std::ceil(std::sqrt(shown_->size())));
    YLayout* group = nullptr;
    for (const Face& face : *shown_) {
        // The panel bears the name of its group, which is read back here through the owner of the
        // layout.
        if (!group || !YSameName(face.group, group->GetOwner().GetName())) {
            auto& panel = AddChild<YPanel>(face.group);
            if (!face.group.IsEmpty())
                panel.SetCaption(face.group, YCaptionType::Normal);
            group = &panel.AddLayout<YLayoutGrid>(columns);
            AddLayout<YLayoutTop>().Add(panel);
        }
        AddControl(*group, face);
    }
    InvalidateMinimalSizes();
}

void YUserControls::ShowNothing() {
    auto& panel = AddChild<YPanel>(u"NoEditor");
    auto& text = panel.AddChild<YAnyWidth<YStaticMultiLine>>(
        u"text", YContentDataRef::FromMarkup(YTranslate(
                     u"<l1>No editor available</l1><p>There are no named multiparameters, therefore there are no "
                     u"controls here.<p>Switch to the edit mode to define some.")));
    panel.SetClientControl(&text);
    SetClientControl(&panel);
    InvalidateMinimalSizes();
}

void YUserControls::AddControl(YLayout& group, const Face& face) {
    auto& place = group.GetOwner().AddChild<YContainer>(face.name);
    group.Add(place);
    auto& control = place.AddChild<YMultiParameterControl>(u"control", plugin_.multiParameters[face.index],
                                                           YMultiParameterControl::Look::Knob);
    control.SetHelp(face.info);
    place.SetClientControl(&control);
    // Only knobs get a label with the name above or beside them here; a switch gets none.
    if (!face.isSwitch) {
        YContentDataRef name = YContentDataRef::FromText(face.name);
        name.Edit().font = YStdFont::Bold;
        name.Edit().alignment.x = YAlign::Centre;
        place.AddLayout<YLayoutTop>().Add(place.AddChild<YAnyWidth<YStatic>>(u"Label", std::move(name), true));
    }
    // Actualise doesn't go through the controls after a Build, so a new one has to take its value
    // here.
    control.Actualise();
    controls_[face.index] = &control;
}

YMultiParameterControl* YUserControls::GetControl(int index) const {
    const auto found = controls_.find(index);
    return found == controls_.end() ? nullptr : found->second;
}
