#pragma once

#include <functional>

#include "core/YString.h"

class YControl;
class YPresetManagerBase;
class YXMLItem;

// The user has asked for new presets from that address. He is told what came of it.
void YExchangePresets(YControl& owner, const YPresetManagerBase& manager, const YString& endpoint);
// Looks for new presets unasked when the manager has an endpoint and its document tells that the last exchange is long
// ago. The user goes on meanwhile; the function is called when there are new presets, unless the control has gone.
void YExchangePresetsWhenDue(YControl& owner, const YPresetManagerBase& manager, const YXMLItem& document,
                             std::function<void()> onNewPresets);
