/*
 * Hands the storing and loading of a preset on to the plug-in, which does both for this group
 * alone.
 */
#include "plugin/YPresetManagerPluginGroupBase.h"

#include "plugin/YPlugin.h"

void YPresetManagerPluginGroupBase::StoreSettings(YXMLItem& preset) { plugin_.StoreGroup(group_, preset); }
void YPresetManagerPluginGroupBase::LoadSettings(const YXMLItem& preset) { plugin_.LoadGroup(group_, preset); }
