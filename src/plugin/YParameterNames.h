#pragma once

#include "core/YStringMap.h"

// Finds parameters by the texts under which settings store them, so that these survive changes of the list.
class YParameterNames {
public:
    void Build(const YStringList& ids);  // in the order of the list

    // Both answer 0 for an empty text and -1 when nothing fits.
    int FindExact(const YString& id) const;  // letter case doesn't matter
    int Find(const YString& id) const;       // also by older spellings, and at last by the most words in common

private:
    YStringList ids_;
    YStringMap<int> exact_;
    YStringMap<int> older_;
};
