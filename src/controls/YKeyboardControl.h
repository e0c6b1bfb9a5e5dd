#pragma once

#include "controls/YCheckBoxGroup.h"
#include "controls/YEdit.h"

class YContainer;

// Keys on the screen that type into an edit: those that it accepts.
class YKeyboardControl : public YControl {
public:
    YKeyboardControl(YControl* parent, YString name, const YCharFilter& filter, bool isMultiLine);

    YEdit* target = nullptr;                  // outlives the keyboard; null: nothing is typed
    YLayout& GetTop() const { return top_; }  // for what stands above the keys
    YLayout& GetBottom() const { return bottom_; }

private:
    YLayout& AddColumn(const YString& name, int share);
    void AddLetters();
    void AddKeyRow(YLayout& column, std::u16string_view characters, int left = 0, int right = 0);
    void AddCharacter(YControl& row, YLayout& layout, char16_t character);
    void AddSpecialKey(YLayout& column, const YString& text, int key, std::shared_ptr<const YAlphaMask> picture = {});
    void Type(char16_t character);
    void Press(int key);

    const YCharFilter& filter_;
    bool hasAutoCaps_ = true;
    bool hasCapsLock_ = false;
    YCheckBoxGroup caps_;
    YLayout& top_;
    YLayout& bottom_;
    YLayout& columns_;
};
