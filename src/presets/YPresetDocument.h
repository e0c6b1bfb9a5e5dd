#pragma once

#include "io/YXMLItem.h"

// A document of presets holds "preset" items with a "name" and "Directory" items with a "Name", nested to any depth.
// A compressed preset keeps its whole item in its text. Targets whose presets are shown as pictures give them no name.

constexpr size_t kMaxPresetSize = 16 << 20;  // of its text

// All presets below a folder: its own ones first, then those of each folder in it.
std::vector<YXMLItem*> YCollectPresets(const YXMLItem& folder);

// The preset as its target stored it, compressed or not. Raises when it is damaged or too large.
YXMLItem YGetPresetContent(const YXMLItem& preset);
YString YGetPresetCaption(const YXMLItem& preset);  // empty when it has no name

// Answers how many it compressed. At the first preset without a name it stops and answers 0.
int YCompressPresets(YXMLItem& document);

// Adds what the target doesn't have yet by its name, folder by folder, and marks it with the online exchange that
// brought it. Presets without names are always new. Answers the number of new presets. Raises when it meets a folder
// without a name.
int YMergePresets(YXMLItem& target, const YXMLItem& source, int exchangeIndex);
// Marks all presets of a folder, or only those that have no mark; answers how many.
int YMarkExchangeIndex(YXMLItem& folder, bool overwrite, int exchangeIndex);

// The same preset or folder in a newer reading of the document. Null when it has been removed or renamed, or when
// several could be meant.
YXMLItem* YFindPresetItem(YXMLItem& document, const YXMLItem& item);
// A document with this preset alone, in which the folders around it stand so that YFindPresetItem knows them.
YXMLItem YOutlinePreset(const YXMLItem& preset);

// Reads an exported folder as one without a name, whose presets don't count as the user's own. Raises when the file is
// damaged or holds no presets.
YXMLItem YLoadPresetFolder(const YString& path);
