#pragma once

#include "core/YStringList.h"

// One kind of file that a dialog offers: its name for the user and its extensions, without a dot.
struct YFileFilter {
    YString name;
    YStringList extensions;  // none stands for every file
};

bool YMatchesFilters(const YString& fileName, std::span<const YFileFilter> filters);  // no filter lets all pass
