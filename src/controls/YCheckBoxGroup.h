#pragma once

#include <vector>

class YCheckBox;

// Check boxes that are radio buttons: one at most is on. Group and boxes may end in any order.
class YCheckBoxGroup {
public:
    YCheckBoxGroup() = default;
    ~YCheckBoxGroup();
    YCheckBoxGroup(const YCheckBoxGroup&) = delete;
    YCheckBoxGroup& operator=(const YCheckBoxGroup&) = delete;

    void Add(YCheckBox& box);  // off, when one is on already
    void Remove(YCheckBox& box);
    void Select(YCheckBox& box);     // switches all others off
    YCheckBox* GetSelected() const;  // null: all are off

private:
    std::vector<YCheckBox*> boxes_;
};
