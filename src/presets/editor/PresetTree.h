#pragma once

#include "lists/YTreeItem.h"
#include "presets/YPresetManagerBase.h"

// A folder of a preset document, in the tree beside its presets.
class YPresetManagerBase::PresetTree : public YTreeItem {
public:
    explicit PresetTree(const YXMLItem& folder);  // with all folders in it

    const YXMLItem& folder;

    PresetTree* Find(const YXMLItem& wanted);  // that folder here or below; null when there is none

    YString GetText() const override;
    YContentDataRef GetContent(const YControl& tree) const override;
};
