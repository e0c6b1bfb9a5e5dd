#pragma once

#include "core/YMaker.h"

class YControl;

// Asks the maker's server for a newer version and offers to open its page.
void YCheckForUpdates(YControl& owner, const YMaker& maker);
