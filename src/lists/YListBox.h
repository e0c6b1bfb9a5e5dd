#pragma once

#include "lists/YListBoxBase.h"

// A list box whose rows are all of one class.
template <class Row>
class YListBoxT : public YListBoxBase {
public:
    using YListBoxBase::YListBoxBase;

    // The list keeps it. For many rows at once AddItems is faster in an open window.
    Row& AddItem(std::unique_ptr<Row> row) {
        Row& added = *row;
        AddRow(std::move(row));
        return added;
    }
    template <class... Arguments>
    Row& Add(Arguments&&... arguments) {
        return AddItem(std::make_unique<Row>(std::forward<Arguments>(arguments)...));
    }
    void AddItems(std::vector<std::unique_ptr<Row>> rows) {
        Rows added;
        added.Reserve(static_cast<int>(rows.size()));
        for (auto& row : rows)
            added.Add(std::move(row));
        AddRows(std::move(added));
    }
    Row& GetItemAt(int index) const { return static_cast<Row&>(GetRow(index)); }
    Row* GetCurrentItem() const {  // null when the list is empty
        return IsValidIndex(GetSelected()) ? &GetItemAt(GetSelected()) : nullptr;
    }
};

// A row that shows any content, and is found by the text of it.
class YListBoxItem : public YListRow {
public:
    explicit YListBoxItem(YContentDataRef content = {}) : content(std::move(content)) {}

    YContentDataRef content;

    YContentDataRef GetContent(const YControl&, bool) const override { return content; }
    YString GetText() const override { return content->GetText(); }
    void LoadFromXml(const YXMLItem& item);
};

// The list box of layout documents.
class YListBox : public YListBoxT<YListBoxItem> {
public:
    explicit YListBox(YControl* parent, YString name = {}) : YListBoxT(parent, std::move(name)) {}
    void LoadFromXml(const YXMLItem& item) override;  // with the rows that stand in its element
};
