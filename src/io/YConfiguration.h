#pragma once

#include <functional>

#include "io/YXMLItem.h"

// Settings that outlive a project. The global ones belong to this product, the plug-in ones to all products of the
// maker. Nothing is kept in memory, so every instance sees the latest values.

YString YGetGlobalConfigurationPath();
YString YGetPluginConfigurationPath();

// What can be read of the file, so a missing one gives an empty document.
YXMLItem YLoadGlobalConfiguration();
YXMLItem YLoadPluginConfiguration();

// Reads the file, lets the function change the document and writes it back; other instances and processes wait.
// A damaged file is kept with ".bak" behind its name. Raises when the file can't be read or written, and leaves it.
using YConfigurationChange = std::function<void(YXMLItem&)>;
void YSaveGlobalConfiguration(const YConfigurationChange& change);
void YSavePluginConfiguration(const YConfigurationChange& change);
