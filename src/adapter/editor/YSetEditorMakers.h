#pragma once

class YArvenlabAudioEffectPlugin;

// Gives a plug-in object with Quellform's effect the editor that musicians see. Before a host asks for it.
void YSetEditorMakers(YArvenlabAudioEffectPlugin& plugin);
