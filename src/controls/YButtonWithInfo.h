#pragma once

#include "controls/YButton.h"

// A button with a bold title, an explanation below it and an icon at the left. Both texts are mark-up.
class YButtonWithInfo : public YButton {
public:
    YButtonWithInfo(YControl* parent, YString name, const YString& title, const YString& info,
                    std::optional<YStdIcon> icon = {}, std::function<void(const YOnClickParams&)> onClicked = {});
};
