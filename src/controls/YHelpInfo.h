#pragma once

#include <initializer_list>

#include "io/YXMLItem.h"

// A line of rich text about the use of a control.
struct YHelpLine {
    YString text;
    bool applies = true;
};

// What a kind of control tells in its WriteHelpInfo, behind what its base has told.
void YWriteHelpInfo(YXMLItem& item, const YString& name, const YString& description,
                    std::initializer_list<YHelpLine> usage = {});
