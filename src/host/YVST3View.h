#pragma once

#include "host/YAudioPluginVST3Adapter.h"

// The plug-in object's editor as VST 3 hosts call it. Nothing is made before a host wants to see it or to know its
// size.
class YVST3View final : public Vst3::YPlugView {
public:
    explicit YVST3View(YAudioPluginVST3Adapter& adapter) : adapter_(&adapter) {}

private:
    ~YVST3View() override;

    bool Open(std::uintptr_t parentWindow) override;
    void Close() override;
    void Idle() override;
    int GetEventDescriptor() override;
    Vst3::YViewSize GetSize() override;
    Vst3::YViewSize GetSmallestSize() override;
    void SetSize(Vst3::YViewSize size) override;
    bool OnKey(bool isDown, char16_t character, int keyCode) override;

    YAudioPluginEditor* GetEditor() const { return adapter_->GetPlugin().GetEditor(); }

    Vst3::YRef<YAudioPluginVST3Adapter> adapter_;  // hosts may release it before the view
};
