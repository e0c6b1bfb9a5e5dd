#pragma once

#include "controls/YButton.h"

// Clicks when it is pressed and then again and again, faster and faster, while it is held.
class YRepeaterButton : public YButton {
public:
    YRepeaterButton(YControl* parent, YString name, YContentDataRef content)
        : YButton(parent, std::move(name), std::move(content)) {}

    void OnTimer() override;

protected:
    void OnMousePress(YPoint point) override { Begin(point); }
    void OnKeyPress(YPoint point) override { Begin(point); }
    void OnMouseRelease(YPoint) override { End(); }
    void OnKeyRelease(YPoint) override { End(); }

private:
    void Begin(YPoint point);
    void End();

    int intervalMs_ = 0;
};
