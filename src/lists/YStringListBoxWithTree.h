#pragma once

#include <optional>

#include "controls/YPanel.h"
#include "lists/YListBox.h"
#include "lists/YStringListBoxItem.h"
#include "lists/YTreeControl.h"

class YSplitter;

// Lets the user pick one of many texts. They stand in groups: a tree shows the groups, and a list beside it the texts
// of one of them. When there are no groups, there is only the list.
class YStringListBoxWithTree : public YContainer {
public:
    YStringListBoxWithTree(YControl* parent, YString name, const YString& rootCaption);

    // The last text of the path is the one to pick, those before it are its groups, the outermost first. All texts are
    // added before the control is shown.
    void AddString(std::span<const YString> path, int value);

    std::optional<int> GetValue() const;  // of the text that is picked
    void SetValue(int value);             // picks the first text that has it; throws when there is none

    using List = YListBoxT<YStringListBoxItem>;
    List& GetList() const;  // the one that shows the texts

protected:
    YSplitter& splitter_;
    YTreeControl& tree_;
    List& list_;
    List& singleList_;

private:
    struct Entry {
        YTreeItem* group;
        YString text;
        int value;
    };
    YTreeItem& GetGroup(std::span<const YString> path);
    void ShowGroup();

    std::vector<Entry> entries_;
};

// The same as a dialog. A double click takes the text, too; ShowModal answers 1 when one was taken.
class YStringListBoxWithTreeWindow : public YStringListBoxWithTree {
public:
    YStringListBoxWithTreeWindow(YControl* owner, YString name, const YString& title, const YString& rootCaption);

    int ShowModal() override;

private:
    void Accept();
};
