#pragma once

#include "core/YString.h"

// How the positions lie that a multiparameter or a MIDI controller can reach, in the library's mark-up.
inline constexpr char16_t kRangeModeHelp[] =
    u"<name>Range mode</name> defines how the parameter range is deduced. <p><value>Up and down</value> mode makes the "
    u"values go above and below the selected <reference>Value</reference>, which is considered the center. The "
    u"interval is compressed if necessary. For example, when value is 10% and range 100%, possible outputs go from 0% "
    u"to 20%, thus maximal interval around 10%.<p><value>Full range mode</value> is similar, except the interval is "
    u"never compressed, so the selected value may not be the center anymore. For example, when value is 10% and range "
    u"50%, possible outputs go from 0% to 50%. But if value is 50%, then the interval is from 25% to "
    u"75%.<p><value>Up/down only modes</value> go from the selected value up/down only. For example, when value is 10% "
    u"and range 50%, possible outputs go from 10% to 60% in up only mode.<p><value>Interval mode</value> is the "
    u"simplest and goes between specified value and maximal value.";
