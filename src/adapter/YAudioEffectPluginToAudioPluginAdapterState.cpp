/*
 * Saves and loads the plug-in's state as XML: the whole document for the host, a smaller part for
 * presets, the effect's settings alone for blends. A load first lets the effect read its settings
 * into a function, then hands ReplaceState a closure that applies them along with the controls.
 * ReplaceState runs that closure under the state lock and prepares processing anew. The editor
 * lock comes before the state lock, and nested calls take it again, so it has to be recursive.
 */
#include "adapter/YAudioEffectPluginToAudioPluginAdapter.h"

#include <algorithm>

#include "adapter/YRehearsal.h"
#include "io/YMemoryStream.h"
#include "plugin/YUserSettings.h"

namespace {

// Gives 0x050300, or 328448. SerializeFrame uses it as the default when a document has no Version.
constexpr int kVersionWithoutNumber = 5 << 16 | 3 << 8;  // of documents from before versions were stored
// The default for a document without MaxLFOBlockSize, whereas a new object starts with 32.
constexpr int kOldMotionPieceLength = 256;

// Rehearse compares two settings by this text. The same effect writes both, so equal text means
// that nothing changed.
YMemoryStream ToText(const YXMLItem& item) {
    YMemoryStream text;
    item.Save(text, YXMLLayout::Compact);
    return text;
}

}  // namespace

void YAudioEffectPluginToAudioPluginAdapter::ReplaceState(const std::function<void()>& replace,
                                                          const YXMLItem* settings, LoadedBy loader) {
    const auto takeOver = [&] {
        replace();
        // Where memory is short, the settings are there all the same, but silent until the next set-up.
        YGuard("YAudioEffectPluginToAudioPluginAdapter::ReplaceState", [this] { PrepareProcessing(); });
        // Stands outside the guard, so the automations hear of the load even when processing
        // couldn't be prepared.
        VisitAllAutomations([](AutomationAdapter& automation) { automation.OnStateLoaded(); });
    };
    {
        YLockGuard editor(locks.editor);
        const auto load = [=](YAudioEffectPluginToAudioPluginAdapter& plugin) {
            plugin.GetEffect().LoadSettings(*settings);
        };
        // Rehearsing happens before the state lock is taken, so playing doesn't wait for it.
        // Without settings there is no rehearsal, and AGC is told nothing.
        const std::unique_ptr<YRehearsal> rehearsal = settings ? Rehearse(load) : nullptr;
        PrepareHistory();
        YLockGuard state(locks.state);
        // A host that loads the state itself gets no changes sent back; for the user and for
        // blends the takeover runs inside SendChangesToHost.
        loader == LoadedBy::Host ? takeOver() : SendChangesToHost(takeOver);
        if (rehearsal)
            TakeOverLoudness(*rehearsal, loader != LoadedBy::Blend);
    }
    UpdateLatency();
    stateLoads.Raise();
}

// AGC would need a while to hear how loud other settings are. Without any change it needs to hear nothing.
std::unique_ptr<YRehearsal> YAudioEffectPluginToAudioPluginAdapter::Rehearse(
    const std::function<void(YAudioEffectPluginToAudioPluginAdapter&)>& change) {
    if (!IsAGCHeard())
        return {};
    return YGuard("YAudioEffectPluginToAudioPluginAdapter::Rehearse", std::unique_ptr<YRehearsal>(), [&] {
        auto rehearsal = std::make_unique<YRehearsal>(*this, YAGCProcessor::kWindowSeconds);
        YXMLItem before(u"settings"), after(u"settings");
        // Both texts come from the rehearsal's own effect, before and after the change. Comparing
        // with the loaded document instead could find differences that are only a matter of how it
        // was written.
        rehearsal->GetEffect().StoreSettings(before);
        change(*rehearsal);
        rehearsal->GetEffect().StoreSettings(after);
        if (!rehearsal->HasSound() || std::ranges::equal(ToText(before).Span(), ToText(after).Span()))
            rehearsal.reset();
        else
            rehearsal->Play();
        return rehearsal;
    });
}

double YAudioEffectPluginToAudioPluginAdapter::MeasureOutputGain(bool waitsForMusic) {
    constexpr double kSeconds = 2;  // some beats
    std::unique_ptr<YRehearsal> rehearsal;
    {
        const YLockGuard guard(locks.editor);  // a host may load a project meanwhile
        rehearsal = std::make_unique<YRehearsal>(*this, kSeconds);
    }
    // Runs without the editor lock, so saving and loading needn't wait until the gain is found.
    return rehearsal->FindGain(waitsForMusic);
}

// The editor lock keeps saving and loading apart, so each document is whole. What plays doesn't notice that anybody
// saves, and waits only while what was loaded is taken over.
void YAudioEffectPluginToAudioPluginAdapter::Store(YXMLArchive& archive) {
    YLockGuard guard(locks.editor);
    SerializeStates(archive);
    if (!archive.IsSaving()) {
        // Reading the document happens here, before the state lock; the returned function only has
        // to apply the result.
        const std::function<void()> loadEffect = GetEffect().ReadSettings(archive.GetItem());
        const auto replace = [&] {
            SerializeFrame(archive);
            loadEffect();
            multiParameters.ForgetUnused();
            SerializeControls(archive);
            // Comes last, because the switches and controls loaded before decide which parameters
            // are idle.
            SerializeIdleParameters(archive);
        };
        return ReplaceState(replace, &archive.GetItem(), LoadedBy::Host);
    }
    GetEffect().RunPendingUpdate();  // curves follow parameters, and in bypass no block has led them on
    SerializeFrame(archive);
    GetEffect().StoreSettings(archive.GetItem());
    SerializeControls(archive);
    SerializeIdleParameters(archive);
}

// Leaves the frame and the idle parameters alone, so version, channel mode, bypass and piece
// length stay as they are when a preset is loaded.
void YAudioEffectPluginToAudioPluginAdapter::RestoreSettings(YXMLItem settings) {
    YXMLArchive archive(settings, YXMLArchive::Mode::Load);
    YLockGuard guard(locks.editor);
    const std::function<void()> loadEffect = GetEffect().ReadSettings(settings);
    const auto replace = [&] {
        loadEffect();
        SerializeControls(archive);
    };
    ReplaceState(replace, &settings);
}

void YAudioEffectPluginToAudioPluginAdapter::LoadEffectSettings(const YXMLItem& settings) {
    const YLockGuard guard(locks.editor);
    ReplaceState(GetEffect().ReadSettings(settings), &settings, LoadedBy::Blend);
}

void YAudioEffectPluginToAudioPluginAdapter::SerializeFrame(YXMLArchive& archive) {
    archive.ValueAlways(u"Version", version_, kVersionWithoutNumber);
    SerializeChannelMode(archive);
    controllers.SerializeSwitches(archive);
    presetStepper.Serialize(archive);
    archive.Value(u"Bypass", bypass, false);
    archive.Value(u"MaxLFOBlockSize", motionPieceLength, kOldMotionPieceLength);
    if (archive.IsSaving())  // anybody may change these meanwhile
        return;
    processingState_.version = version_;
    // A piece needs at least one sample: a stored 0 becomes 1, while 32 stays 32.
    motionPieceLength = std::max<int>(motionPieceLength, 1);
}

void YAudioEffectPluginToAudioPluginAdapter::SerializeChannelMode(YXMLArchive& archive) {
    YChannelMode mode = channelMode;
    // The present mode is also the default, so a document without the attribute changes nothing
    // here.
    archive.ValueAlways(u"ChannelMode", mode, mode);
    if (archive.IsSaving()) {
        if (mode == YChannelMode::Surround)
            SerializeSurround(archive);
        return;
    }
    // Where this attribute exists it overrules ChannelMode: "1" gives Surround and "0" gives
    // LeftRight.
    if (const YString* surround = archive.GetItem().FindAttribute(u"EnableSurroundProcessing"))
        mode = surround->ToInt64() != 0 ? YChannelMode::Surround : YChannelMode::LeftRight;
    if (mode == YChannelMode::Surround)
        SerializeSurround(archive);
    // Surround needs more than two channels per bus. With 2 it falls back to LeftRight, with 6 it
    // stays, and the channel switches are loaded either way.
    channelMode = mode == YChannelMode::Surround && channelsPerBus <= 2 ? YChannelMode::LeftRight : mode;
}

// One digit for each channel.
void YAudioEffectPluginToAudioPluginAdapter::SerializeSurround(YXMLArchive& archive) {
    YString digits;
    for (const bool isOn : surroundChannels)
        digits.AppendChar(isOn ? u'1' : u'0');
    archive.ValueAlways(u"SurroundChannelsEnable", digits, digits);
    // A short string sets only the first channels: "101" turns the second off, the first and third
    // on, and leaves the rest. Digits beyond kBusStride are ignored.
    if (!archive.IsSaving())
        for (int i = 0; i < std::min(digits.GetLength(), kBusStride); i++)
            surroundChannels[i] = digits[i] != u'0';
}

// Hosts expect back what they set, also where it moves nothing: at controllers that are off, at targets that aren't
// there. The settings leave these out, and so do older documents.
void YAudioEffectPluginToAudioPluginAdapter::SerializeIdleParameters(YXMLArchive& archive) {
    constexpr std::u16string_view kList = u"IdleParameters";
    // Saving and loading share this walk, which passes over automations whose values are stored
    // elsewhere.
    const auto visit = [this](const auto& call) {
        VisitAllAutomations([&](AutomationAdapter& automation) {
            for (int place = 0; place < automation.GetCount() && !automation.IsStored(); place++)
                call(automation, place);
        });
    };
    if (archive.IsSaving()) {
        YXMLItem& list = archive.GetItem().GetOrAddSubItem(kList);
        // Saving into the same item again must leave no stale entries. The list stays even when
        // empty, as it tells a load to set defaults.
        list.RemoveAllSubItems();
        return visit([&](const AutomationAdapter& automation, int place) {
            const double position = automation.GetParameter(place);
            if (position == automation.GetParameterDefaultValue(place))
                return;
            YXMLItem& item = list.AddSubItem(u"Parameter");
            item.SetAttribute(u"Name", automation.GetParameterID(place));
            item.SetAttributeDouble(u"Value", position);
        });
    }
    // Without a list the idle parameters keep their positions; with one, those it doesn't name go
    // to their defaults.
    const YXMLItem* list = archive.GetItem().FindSubItem(kList);
    if (!list)
        return;
    YStringMap<double> positions;
    for (const auto& item : list->GetSubItems())
        positions.Set(item->GetAttribute(u"Name"), std::clamp(item->GetAttributeDouble(u"Value"), 0.0, 1.0));
    visit([&](AutomationAdapter& automation, int place) {
        const double* position = positions.Find(automation.GetParameterID(place));
        automation.SetParameter(place, position ? *position : automation.GetParameterDefaultValue(place));
    });
    // Setting positions may have triggered the stepper, and a load mustn't be followed by a step
    // to another preset.
    presetStepper.ForgetTriggers();
}

void YAudioEffectPluginToAudioPluginAdapter::SerializeControls(YXMLArchive& archive) {
    controllers.Serialize(archive);
    multiParameters.Serialize(archive);
    activePresets.Serialize(archive);
    presetManager.SerializeCurrentPresetIndex(archive);
}

void YAudioEffectPluginToAudioPluginAdapter::StorePresetSettings(YXMLItem& preset) {
    YXMLArchive archive(preset, YXMLArchive::Mode::Save);
    YLockGuard guard(locks.editor);
    GetEffect().StoreSettings(preset);
    SerializeControls(archive);
}

// A preset that tells nothing of controllers or multiparameters leaves them as the user has taught them, and one that
// tells nothing of the simple view leaves it open or closed. One without a quality keeps the delay: somebody may play
// live.
void YAudioEffectPluginToAudioPluginAdapter::KeepControls(YXMLItem& preset) {
    // The present controls go into an item of their own first, so that single lists can be moved
    // from it into the preset.
    YXMLItem present;
    YXMLArchive archive(present, YXMLArchive::Mode::Save);
    {
        YLockGuard guard(locks.editor);
        controllers.Serialize(archive);
        multiParameters.Serialize(archive);
        activePresets.Serialize(archive);
    }
    const auto keep = [&](std::u16string_view name) {
        // An empty list may be there already; removing it leaves just one of that name.
        preset.RemoveSubItemsNamed(name);
        preset.AddSubItem(present.Detach(present.GetRequiredSubItem(name)));
    };
    // An empty list counts like a missing one, whereas ActivePreset below is kept only when it is
    // missing.
    for (const std::u16string_view name : {u"Controllers", u"NoteControllers", u"MultiParameters"})
        if (const YXMLItem* list = preset.FindSubItem(name); !list || list->GetSubItems().empty())
            keep(name);
    if (!preset.HasSubItem(u"ActivePreset"))
        keep(u"ActivePreset");
    // Either attribute counts as a quality. Without both, the effect's current value is written
    // into the preset.
    const bool hasQuality = preset.HasAttribute(u"parameterquality") || preset.HasAttribute(u"parameterqualityEnum");
    for (const YParameterInfo& parameter : GetEffect().GetDescription().parameters)
        if (!hasQuality && parameter.identifier == u"quality")
            parameter.Store(preset, false);
}

void YAudioEffectPluginToAudioPluginAdapter::FollowExchangeSwitch() {
    presetManager.exchangeEndpoint = YUserSettings::GetOnlinePresetExchange() ? GetPresetExchangeEndpoint() : YString();
}

void YAudioEffectPluginToAudioPluginAdapter::LoadPresetSettings(const YXMLItem& preset) {
    // RestoreSettings takes settings exactly as they stand, so the gaps are filled first, in a
    // copy that leaves the caller's preset unchanged.
    YXMLItem copy = preset;
    KeepControls(copy);
    controllers.TakeOver([&] { RestoreSettings(std::move(copy)); });
}

void YAudioEffectPluginToAudioPluginAdapter::StoreOutputGain(YXMLItem& preset) const {
    if (const YParameterInfo* gain = FindOutputGain())
        gain->Store(preset, false);
}
