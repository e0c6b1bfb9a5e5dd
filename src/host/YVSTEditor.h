#pragma once

#include "host/YHostMessenger.h"
#include "platform/vst2/YEffectEditor.h"
#include "platform/window/MainLoopTimer.h"

// The plug-in object's editor as VST 2.4 hosts call it.
class YVSTEditor final : public Vst2::YEffectEditor {
public:
    YVSTEditor(YAudioPlugin& plugin, YHostMessenger& messenger) : plugin_(plugin), messenger_(messenger) {}

    Vst2::YEditorSize GetSize() override;
    bool Open(std::uintptr_t parentWindow) override;
    void Close() override;
    void Idle() override;
    bool OnKeyDown(const Vst2::VstKeyCode& key) override { return OnKey(true, key); }
    bool OnKeyUp(const Vst2::VstKeyCode& key) override { return OnKey(false, key); }

    // The editor wishes this size. Where the host hasn't made room for it, this resizes the host's windows, too.
    void Resize(YAudioPluginEditor::Size size, bool hasRoom);

private:
    void RunTurn();
    void RunTurnForHost();
    bool OnKey(bool isDown, const Vst2::VstKeyCode& key);

    YAudioPlugin& plugin_;
    YHostMessenger& messenger_;
    std::uintptr_t parentWindow_ = 0;
    YAudioPluginEditor::Size room_;  // that the host's windows leave to the editor

    // OBS Studio opens the editor and never calls Idle: then this takes its place.
    native::MainLoopTimer timer_{[this] { RunTurnForHost(); }};
    int ticksToWait_ = 0;    // before the timer acts, as the host may yet call Idle
    bool isServed_ = false;  // the host has called Idle, and will again when the editor opens
};
