#pragma once

#include "controls/YWindow.h"
#include "graphs/editor/YEnvelopeEditorControl.h"

// Edits a drawn curve, which changes at once; every answer but Ok puts back what was there before. Shown by
// ShowModeless. Changes are told by onNotify.
class YEnvelopeEditor : public YWindow {
public:
    YEnvelopeEditor(YControl* owner, YString name, const YString& caption, YEnvelope& envelope,
                    YLock* dataLock = nullptr);

    void OnClosed() override;

private:
    YEnvelopeEditorControl& editor_;
    const YEnvelope before_;
};
