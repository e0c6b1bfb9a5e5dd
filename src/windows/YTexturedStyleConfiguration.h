#pragma once

#include "core/YStringList.h"
#include "lists/YListBox.h"
#include "lists/YStringListBoxItem.h"
#include "windows/YBaseStyleConfiguration.h"

class YPanel;
class YTracker;

// Chooses a style, the size of everything and the main colours.
class YTexturedStyleConfiguration : public YBaseStyleConfiguration {
public:
    YTexturedStyleConfiguration(YControl* owner, YTexturedStyle& style);

protected:
    bool IsHeld() const override;
    void WriteChoice(YXMLItem& configuration) const override;
    void ShowPresent(const YXMLItem& configuration) override;

private:
    void AddStyles(YLayout& column, const YStringList& names);
    void AddSizes(YPanel& panel);

    YListBoxT<YStringListBoxItem>* styles_ = nullptr;
    YString chosenStyle_;  // empty: the present one
    double sizeX_ = 1;
    double sizeY_ = 1;
    std::vector<YTracker*> trackers_;
};

// Lets the user change a style. Comes back when the window has closed, and answers whether anything was changed. Not to
// be called under a window's lock.
bool YShowStyleConfiguration(YStyle& style, YControl& owner);
