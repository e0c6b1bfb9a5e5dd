/*
 * Edits a borrowed curve in place through a child graph and, when closed with any answer but Ok,
 * writes back the copy taken while the window was made.
 */
#include "modulators/editor/YEnvelopeEditor.h"

#include "controls/YDialogButtons.h"
#include "controls/YWindowRecord.h"

YEnvelopeEditor::YEnvelopeEditor(YControl* owner, YString name, const YString& caption, YEnvelope& envelope,
                                 YLock* dataLock)
    : YWindow(owner, std::move(name), caption),
      editor_(AddChild<YEnvelopeEditorControl>(u"Editor", &envelope, dataLock)),
      before_(editor_.GetGraph().CopyEnvelope()) {
    options.savesChildren = false;  // the curve is its owner's
    SetHelp(
        YTranslate(u"<name>Envelope editor</name> lets you draw a curve. It takes effect while you draw; "
                   u"<value>Cancel</value> brings back the old one."));
    SetCaptionButtons({.maximise = false, .minimise = false});
    const YOkCancelButtons buttons(*this);
    SetClientControl(&editor_);
    editor_.onNotify.Forward(onNotify);
    editor_.AddPresetButtons(*this);
}

void YEnvelopeEditor::OnClosed() {
    YEnvelopeGraph& graph = editor_.GetGraph();
    // Goes through the graph's Edit, as the curve isn't this window's own and may have a lock.
    if (GetWindowRecord().modalResult != static_cast<int>(YModalValue::Ok))
        graph.Edit(*graph.GetEditor(), [this](YEnvelope& envelope) {
            // Compared before the assignment, which makes both equal, so that an untouched curve
            // counts as unchanged.
            const bool isChanged = envelope != before_;
            envelope = before_;
            return isChanged;
        });
    YWindow::OnClosed();
}
