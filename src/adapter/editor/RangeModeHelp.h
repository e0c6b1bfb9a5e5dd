#pragma once

#include "core/YString.h"

// How the positions lie that a multiparameter or a MIDI controller can reach, in the library's mark-up.
inline constexpr char16_t kRangeModeHelp[] =
    u"<name>Range mode</name> defines where the range of the parameter lies. <p><value>Up and down</value> goes as "
    u"far above <reference>Value</reference> as below it. The range gets smaller where there is no room. <example>For "
    u"example, a value of 10% with a depth of 100% gives 0% to 20%.</example><p><value>Full range</value> keeps its "
    u"size, so the value may not be the center anymore. <example>For example, a value of 10% with a depth of 50% "
    u"gives 0% to 50%.</example><p><value>Up only</value> and <value>Down only</value> begin at the value. "
    u"<example>For example, a value of 10% with a depth of 50% gives 10% to 60% in up only "
    u"mode.</example><p><value>Interval</value> is the simplest: it goes from the value to the maximal value.";
