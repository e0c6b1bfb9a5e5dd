/*
 * Translates the editor's calls into VST 2 opcodes for the plug-in's dispatcher.
 */
#include "tools/host/YHostedVst2Editor.h"

#include "tools/host/YHostedVst2Plugin.h"

using Vst2::EffectOpcode;

YHostedEditor::YSize YHostedVst2Editor::GetSize() {
    Vst2::ERect* rect = nullptr;
    // The plug-in puts the address of its own rectangle here; if it leaves null, the size is 0 x
    // 0.
    plugin_.Call(EffectOpcode::EditGetRect, 0, 0, &rect);
    return rect ? YSize{rect->right - rect->left, rect->bottom - rect->top} : YSize();
}

bool YHostedVst2Editor::Open(std::uintptr_t window) {
    return plugin_.Call(EffectOpcode::EditOpen, 0, 0, reinterpret_cast<void*>(window)) != 0;
}

void YHostedVst2Editor::Close() { plugin_.Call(EffectOpcode::EditClose); }
void YHostedVst2Editor::Serve() { plugin_.Call(EffectOpcode::EditIdle); }
