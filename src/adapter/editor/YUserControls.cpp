#include "adapter/editor/YUserControls.h"

#include <cmath>

#include "adapter/editor/YMultiParameterControl.h"
#include "controls/YLayoutGrid.h"
#include "controls/YLayoutSide.h"
#include "controls/YStatic.h"
#include "controls/YWindowLock.h"

YUserControls::YUserControls(YControl* parent, YAudioEffectPluginToAudioPluginAdapter& plugin)
    : YContainer(parent, u"Editors"), plugin_(plugin) {
    options.savesChildren = false;  // the values are the project's
}

std::vector<YUserControls::Entry> YUserControls::GetNamed() const {
    std::vector<Entry> named;
    for (int i = 0; i < YMultiParameters::kCount; i++) {
        YMultiParameterSettings settings = plugin_.multiParameters[i].GetSettings();
        if (!settings.name.IsEmpty() && settings.name[0] != u'*')
            named.push_back({i, std::move(settings)});
    }
    std::ranges::stable_sort(named, YNameLess(), [](const Entry& entry) { return entry.settings.group; });
    return named;
}

void YUserControls::Build() {
    const YWindowWriter lock(*this);
    controls_.clear();
    DeleteChildren();
    const std::vector<Entry> named = GetNamed();
    if (named.empty())
        return ShowNothing();
    const int columns = static_cast<int>(std::ceil(std::sqrt(named.size())));
    YControl* group = nullptr;
    for (size_t i = 0; i < named.size(); i++) {
        const YString& name = named[i].settings.group;
        if (i == 0 || !YSameName(name, named[i - 1].settings.group)) {
            group = &AddChild<YPanel>(name);
            if (!name.IsEmpty())
                group->SetCaption(name, YCaptionType::Normal);
            group->AddLayout<YLayoutGrid>(columns);
            AddLayout<YLayoutTop>().Add(*group);
        }
        AddControl(*group, named[i]);
    }
    InvalidateMinimalSizes();
}

void YUserControls::ShowNothing() {
    auto& panel = AddChild<YPanel>(u"NoEditor");
    auto& text = panel.AddChild<YStatic>(
        u"text", YContentDataRef::FromMarkup(YTranslate(
                     u"<l1>No editor available</l1><p>There are no named multiparameters, therefore there are no "
                     u"controls here.<p>Switch to the edit mode to define some.")));
    panel.SetClientControl(&text);
    SetClientControl(&panel);
    InvalidateMinimalSizes();
}

void YUserControls::AddControl(YControl& group, const Entry& entry) {
    auto& place = group.AddChild<YContainer>(entry.settings.name);
    group.GetLayouts().back()->Add(place);
    auto& control = place.AddChild<YMultiParameterControl>(u"control", plugin_.multiParameters[entry.index],
                                                           YMultiParameterControl::Look::Knob);
    control.SetHelp(entry.settings.info);
    place.SetClientControl(&control);
    if (!entry.settings.HasSwitch()) {
        YContentDataRef name = YContentDataRef::FromText(entry.settings.name);
        name.Edit().font = YStdFont::Bold;
        name.Edit().alignment.x = YAlign::Centre;
        place.AddLayout<YLayoutTop>().Add(place.AddChild<YStatic>(u"Label", std::move(name), true));
    }
    control.Actualise();
    controls_[entry.index] = &control;
}

YMultiParameterControl* YUserControls::GetControl(int index) const {
    const auto found = controls_.find(index);
    return found == controls_.end() ? nullptr : found->second;
}
