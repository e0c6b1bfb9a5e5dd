#pragma once

#include "plugin/YPlugin.h"

// What Quellform shows beside its parameters: the analyser with the drawn curves above, the processing shape below, and
// buttons in the headers of the panel's groups. Whoever creates the effect hands it over by YPlugin::SetEditorMaker.
std::unique_ptr<YObject> YMakeQuellformEditor(YPlugin& effect, YPluginParameters* panel, YControl& graphs);
