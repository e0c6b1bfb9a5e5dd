/*
 * Looks up the texts shown for a channel mode and tells which modes work on mid and side. Both are
 * plain functions of the mode and keep no state.
 */
#include "plugin/YChannelMode.h"

const YChannelModeInfo& YGetChannelModeInfo(YChannelMode mode) {
    // Rows stand in the order of the enumerators, since the mode's number picks the row: Mid is 3
    // and gets the fourth.
    static constexpr YChannelModeInfo kInfos[] = {
        {u"Left + Right", u"L+R", u"Default setting for stereo (or mono) processing."},
        {u"Left", u"L", u"Processes the left channel only."},
        {u"Right", u"R", u"Processes the right channel only."},
        {u"Mid", u"M", u"Processes mono content."},
        {u"Side", u"S", u"Processes stereo content."},
        {u"Mid + Side", u"M+S", u"Processes mono & stereo contents separately."},
        {u"Left + Right (neg)", u"L+R-", u"Processes both channels, but inverts the right one."},
        {u"Surround", u"7.1", u"Surround processing of up to 8 channels."},
    };
    return kInfos[static_cast<int>(mode)];
}

bool YUsesMidAndSide(YChannelMode mode) {
    return mode == YChannelMode::Mid || mode == YChannelMode::Side || mode == YChannelMode::MidSide;
}
