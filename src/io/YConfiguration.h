#pragma once

#include <functional>

#include "io/YXMLItem.h"

// Settings that outlive a project. The global ones belong to this product, the plug-in ones to all products of the
// maker. Nothing is kept in memory, so every instance sees the latest values.

YString YGetGlobalConfigurationPath();
YString YGetPluginConfigurationPath();

// A file that is missing or unreadable gives an empty document.
YXMLItem YLoadGlobalConfiguration();
YXMLItem YLoadPluginConfiguration();

// Reads the file, lets the function change the document and writes it back; other instances and processes wait.
// An unreadable file is kept with ".bak" behind its name. Raises when the new one can't be written.
using YConfigurationChange = std::function<void(YXMLItem&)>;
void YSaveGlobalConfiguration(const YConfigurationChange& change);
void YSavePluginConfiguration(const YConfigurationChange& change);
