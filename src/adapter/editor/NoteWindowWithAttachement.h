#pragma once

#include "adapter/editor/NoteWindow.h"

class YAudioEffectPluginToAudioPluginAdapter;

// Sends the present settings to the maker as a preset, with what the user tells about himself.
class NoteWindowWithAttachement : public YSubmissionWindow {
public:
    NoteWindowWithAttachement(YControl& owner, YAudioEffectPluginToAudioPluginAdapter& plugin);

private:
    void Submit() override;
    YXMLItem MakeDocument() const;
    YString MakeText() const;

    YAudioEffectPluginToAudioPluginAdapter& plugin_;
    YEdit& name_;
    YEdit& email_;
    YEdit& page_;
    YEdit& notes_;
};
