#pragma once

#include "windows/YColorButton.h"

class YColorEditor;

// A colour that the user changes in a window of its own. The button follows the editor, notifies at every change, and
// gets the old colour back unless the user chooses Ok.
class YColorSelectButton : public YColorButton {
public:
    explicit YColorSelectButton(YControl* parent, YString name = {}, const YValueRef<YColor>& color = {});
    ~YColorSelectButton() override;

    void Click(YPoint point) override;

private:
    void TakeColor(YColor color);

    std::unique_ptr<YColorEditor> editor_;  // the last one, also when it is closed
};
