/*
 * Holds the multiparameters by place and carries their settings to and from documents. Settings
 * come out as copies by GetSettings and go back by Load, which doesn't tell the host, so Move
 * sends them afterwards. Saving leaves out the unused ones, and loading therefore keeps an unused
 * one whose item is missing. ForgetUnused, GetUnused and AddMissing serve callers that need
 * another outcome: they clear these, hand them out, or write them into a document after all.
 */
#include "adapter/YMultiParameters.h"

#include <algorithm>

namespace {

constexpr std::u16string_view kList = u"MultiParameters";

// The place is part of the name, so an item that is left out doesn't shift the others.
YString GetItemName(int place) { return u"MultiParameter" + YString::FromInteger(place); }

}  // namespace

void YMultiParameters::Move(int from, int to) {
    std::vector<YMultiParameterSettings> settings;
    for (const YMultiParameter& parameter : parameters_)
        settings.push_back(parameter.GetSettings());
    const auto first = settings.begin();
    // Both rotations shift the ones between by a single place: from 0 to 2 turns A B C D into B C
    // A D, from 3 to 1 into A D B C.
    if (from < to)
        std::rotate(first + from, first + from + 1, first + to + 1);
    else
        std::rotate(first + to, first + from, first + from + 1);
    for (int i = 0; i < kCount; i++)
        parameters_[i].Load(std::move(settings[i]));
    // Only after the last Load, so that the host hears of the finished order.
    for (const YMultiParameter& parameter : parameters_)
        parameter.SendToHost();
}

// An empty result can mean that no multiparameter has this parameter, or that the one found has no
// name.
YString YMultiParameters::FindName(int parameter) const {
    for (const YMultiParameter& multiParameter : parameters_)
        if (multiParameter.GetValueParameter().GetFirstIndex() == parameter)
            return multiParameter.GetSettings().name;
    return {};
}

void YMultiParameters::AddParameters() {
    for (YMultiParameter& parameter : parameters_)
        parameter.AddParameters();
}

void YMultiParameters::FindTargets() {
    for (YMultiParameter& parameter : parameters_)
        parameter.FindTargets();
}

void YMultiParameters::SetSampleRate(double rate) {
    for (YMultiParameter& parameter : parameters_)
        parameter.SetSampleRate(rate);
}

void YMultiParameters::Serialize(YXMLArchive& archive) {
    // Loading also creates a list that isn't there; each place then counts as missing and Read
    // decides about it.
    YXMLItem& list = archive.GetItem().GetOrAddSubItem(kList);
    for (int i = 0; i < kCount; i++) {
        const YString name = GetItemName(i);
        if (archive.IsSaving())
            Save(list, name, parameters_[i].GetSettings());
        else
            parameters_[i].Load(Read(list.FindSubItem(name), parameters_[i].GetSettings()));
    }
}

void YMultiParameters::Save(YXMLItem& list, const YString& name, YMultiParameterSettings settings) {
    // Removed before the check for use, or one that has been switched off would come back from its
    // old item.
    list.RemoveSubItemsNamed(name);
    if (!settings.IsUsed())
        return;
    YXMLArchive archive(list.AddSubItem(name), YXMLArchive::Mode::Save);
    settings.Serialize(archive);
}

// What is missing or damaged becomes an unused one. No document holds those that are off, so they stay for the user.
YMultiParameterSettings YMultiParameters::Read(YXMLItem* item, const YMultiParameterSettings& present) {
    if (!item && !present.IsUsed())
        return present;
    YMultiParameterSettings settings;
    settings.value = present.value;  // older documents have none
    // A failed read may leave the settings half filled, so they are dropped for new ones. The same
    // happens when the item is missing but the present one is in use.
    const bool isRead = item && YGuard("YMultiParameters::Read", false, [&] {
                            YXMLArchive archive(*item, YXMLArchive::Mode::Load);
                            settings.Serialize(archive);
                            return true;
                        });
    return isRead ? settings : YMultiParameterSettings();
}

void YMultiParameters::ForgetUnused() {
    // An unused one can still hold a chosen parameter, a name or banks, which Read would carry
    // over into the next project.
    for (YMultiParameter& parameter : parameters_)
        if (!parameter.GetSettings().IsUsed())
            parameter.Load({});
}

std::map<int, YMultiParameterSettings> YMultiParameters::GetUnused() const {
    std::map<int, YMultiParameterSettings> unused;
    for (int i = 0; i < kCount; i++)
        if (const YMultiParameterSettings settings = parameters_[i].GetSettings(); !settings.IsUsed())
            unused[i] = settings;
    return unused;
}

void YMultiParameters::AddMissing(YXMLItem& settings, int place, YMultiParameterSettings parameter) {
    YXMLItem& list = settings.GetOrAddSubItem(kList);
    const YString name = GetItemName(place);
    // What the document already has for this place wins.
    if (list.HasSubItem(name))
        return;
    YXMLArchive archive(list.AddSubItem(name), YXMLArchive::Mode::Save);
    parameter.Serialize(archive);
}

void YMultiParameters::Randomize(double amount) {
    // The qualified call takes the base class's Randomize itself, past any override.
    for (YMultiParameter& parameter : parameters_)
        if (!parameter.GetSettings().name.IsEmpty())
            parameter.GetValueParameter().YAudioPluginAutomation::Randomize(amount);
}

void YMultiParameters::RecordParameterChange(int index, double position) {
    for (YMultiParameter& parameter : parameters_)
        parameter.RecordParameterChange(index, position);
}

void YMultiParameters::StopSwitches() { std::ranges::for_each(parameters_, &YMultiParameter::StopSwitch); }

bool YMultiParameters::IsAnyInMotion() const { return std::ranges::any_of(parameters_, &YMultiParameter::IsInMotion); }

void YMultiParameters::ProcessMotion(int samples) {
    for (YMultiParameter& parameter : parameters_)
        parameter.ProcessMotion(samples);
}
