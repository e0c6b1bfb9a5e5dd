#pragma once

#include "plugin/YPlugin.h"

// What Quellform shows beside its parameters: the analyser with the drawn curves above, the processing shape below, and
// buttons in the headers of the panel's groups. The host's room hands it to the effect by YPlugin::SetEditorMaker.
std::unique_ptr<YObject> YMakeQuellformEditor(YPlugin& effect, YPluginParameters* panel, YControl& graphs);
