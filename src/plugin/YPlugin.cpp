/*
 * Translates the host's opcodes into calls on the effect and carries parameters between documents,
 * presets and processing. Loading and morphing write all values first and then call
 * UpdateProcessing once, so that processing takes them over together. Modulators only raise a
 * flag, which RunPendingUpdate turns into one update. Messages to the host go through the callback
 * that Connect stores.
 */
#include "plugin/YPlugin.h"

#include "core/YRandom.h"
#include "modulators/YSignalGenerator.h"
#include "plugin/YPresetManagerPluginGroupBase.h"

intptr_t YPlugin::Dispatch(YPluginOpcode opcode, const YPluginNotifyParams& block) {
    switch (opcode) {
        case YPluginOpcode::Connect:
            host_ = {block.Pointer<void>(0), reinterpret_cast<YPluginCallback::Function>(block.arguments[1].value)};
            return reinterpret_cast<intptr_t>(this);
        // The inner braces release the lock before the object goes: it may be the object's own
        // member, which must not be destroyed while held. The host's pointer is dead afterwards.
        case YPluginOpcode::Close: {
            {
                YLockGuard wait(GetLock());
            }  // a block that still runs ends first
            delete this;
            return 0;
        }
        case YPluginOpcode::GetDescription:
            return reinterpret_cast<intptr_t>(&description_);
        case YPluginOpcode::Start:
        case YPluginOpcode::Unused13:
            return 0;
        case YPluginOpcode::ParameterChanged: {
            const intptr_t index = block.arguments[0].value;
            const auto count = static_cast<intptr_t>(description_.parameters.size());
            OnParameterChange(static_cast<int>(index));
            // An index outside the list belongs to no record that could rule out an update, so it
            // gets one. The range is tested first because the last condition reads the list.
            if (index < 0 || index >= count || description_.parameters[index].needsUpdate)
                UpdateProcessing();
            return 0;
        }
        case YPluginOpcode::CreateEditor:
            CreateEditor(block.Pointer<YControl>(0), block.Pointer<YPluginParameters>(1));
            return 0;
        case YPluginOpcode::DestroyEditor:
            DestroyEditor();
            return 0;
        case YPluginOpcode::GetInstance:
            return reinterpret_cast<intptr_t>(this);
        case YPluginOpcode::StoreSettings:
            StoreSettings(*block.Pointer<YXMLItem>(0));
            return 0;
        case YPluginOpcode::LoadSettings:
            LoadSettings(*block.Pointer<const YXMLItem>(0));
            return 0;
        case YPluginOpcode::Morph:
            Morph(*block.Pointer<const double>(0));
            return 0;
        default:
            return -1;
    }
}

void YPlugin::CreateEditor(YControl* graphs, YPluginParameters* panel) {
    // The old editor goes before the new one is made, so the two never share the control. Without
    // graphs or a maker there is no editor, and the state says closed.
    SetEditor({});
    if (graphs && makeEditor_)
        SetEditor(makeEditor_(*this, panel, *graphs));
}

void YPlugin::DestroyEditor() {
    SetEditor({});
    // Only the windows close; the groups keep their presets.
    for (const auto& [group, presets] : groupPresets_)
        presets->window.reset();
}

void YPlugin::SetEditor(std::unique_ptr<YObject> editor) {
    editor_ = std::move(editor);
    description_.ownState.editorOpen = editor_ != nullptr;  // a plug-in object has a state of its own and knows better
}

void YPlugin::CommitValues() {
    // Makes the present values the start of the next ramp. After loading, this keeps a parameter
    // from gliding there from its old value.
    for (YParameterInfo& parameter : description_.parameters)
        parameter.committedValue = parameter.value;
}

void YPlugin::StoreSettings(YXMLItem& item) {
    for (const YParameterInfo& parameter : description_.parameters)
        parameter.Store(item, false);
}

std::function<void()> YPlugin::ReadSettings(const YXMLItem& item) {
    // Here the reading, too, waits until the answer is called. The answer refers to both the
    // effect and the item, so both have to live until then.
    return [this, &item] {
        for (YParameterInfo& parameter : description_.parameters)
            parameter.Load(item, false);
        UpdateProcessing();
        CommitValues();
    };
}

static int FindGroupEnd(const std::vector<YParameterInfo>& parameters, int start) {
    // The search begins behind the header, which would otherwise end its own group. The end is
    // exclusive: with headers at 0 and 3, the group at 0 covers 0 to 2.
    int end = start + 1;
    while (end < static_cast<int>(parameters.size()) && parameters[end].kind != YParameterInfo::Kind::Group &&
           !parameters[end].endsGroup)
        end++;
    return end;
}

void YPlugin::StoreGroup(int start, YXMLItem& item) const {
    const int end = FindGroupEnd(description_.parameters, start);
    for (int i = start; i < end; i++)
        description_.parameters[i].Store(item, true);
}

void YPlugin::LoadGroup(int start, const YXMLItem& item) {
    const int end = FindGroupEnd(description_.parameters, start);
    for (int i = start; i < end; i++)
        description_.parameters[i].Load(item, true);
    UpdateProcessing();
    CommitValues();
    // The host hears of it last, when values and processing already agree.
    NotifyHost(YPluginNotification::ParametersChanged);
}

void YPlugin::Morph(double amount) {
    // Not forced, so records that aren't randomisable keep their values.
    for (YParameterInfo& parameter : description_.parameters)
        parameter.Randomize(false, amount);
    // Modulators can't move a little, only get another preset, so they change just when everything
    // is drawn anew.
    if (amount == 1)
        RandomizeModulators();
    UpdateProcessing();
}

void YPlugin::RandomizeModulators() {
    using Type = YSpecialParameterInfo::Type;
    for (const YSpecialParameterInfo& special : description_.specialParameters) {
        // A divisor of 4 picks the modulator about one time in four, 1 each time and 0 never.
        // Testing for 0 first also avoids a division by it.
        const bool isChosen = special.randomDivisor > 0 && YRandom::Draw() % special.randomDivisor == 0;
        if (!isChosen || (special.type != Type::SignalGenerator && special.type != Type::SignalGeneratorWithHarmonics))
            continue;
        // The cast holds only for the two types let through above; another type added there has to
        // be a YSignalGenerator as well.
        static_cast<YSignalGenerator&>(*special.object).presets.GenerateRandomPreset();
        RequestUpdate();
    }
}

void YPlugin::AddGroupPresets(int group, YString prefix) {
    // A second call for the same group replaces its manager, and pointers from FindGroupPresets to
    // the earlier one become invalid.
    groupPresets_[group] = std::make_unique<YPresetManagerPluginGroupBase>(*this, group, std::move(prefix));
}

YPresetManagerBase* YPlugin::FindGroupPresets(int group) const {
    const auto found = groupPresets_.find(group);
    return found == groupPresets_.end() ? nullptr : found->second.get();
}

void YPlugin::RandomizeGroups() {
    for (const auto& [group, presets] : groupPresets_)
        presets->GenerateRandomPreset();
}

void YPlugin::RunPendingUpdate() {
    // The flag is cleared before the update, not after it, so a request that arrives meanwhile
    // stays for the next call.
    if (updatePending_.Exchange(false))
        UpdateProcessing();
}

void YPlugin::NotifyHost(YPluginNotification notification, int value) const {
    host_.Invoke(static_cast<int32_t>(notification), YPluginNotifyParams(value));
}
