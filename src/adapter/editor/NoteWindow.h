#pragma once

#include "controls/YWindow.h"
#include "core/YMaker.h"

class YEdit;

// Lets the user write to the maker. It stays open, with the text, until that has arrived.
class NoteWindow : public YWindow {
public:
    NoteWindow(YControl& owner, const YMaker& maker);

private:
    void Submit();

    const YMaker& maker_;
    YEdit& email_;
    YEdit& text_;
};
