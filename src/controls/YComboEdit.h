#pragma once

#include "controls/YEdit.h"

// An edit with a list of texts to pick from. What is picked replaces the text and is not notified.
class YComboEdit : public YEdit {
public:
    explicit YComboEdit(YControl* parent, YString name = {}, YString text = {});

    void SetItems(std::vector<YString> texts);
    void ShowMenu();

    bool ProcessSystemEvent(const YSystemEvent& event) override;
    void LoadFromXml(const YXMLItem& item) override;
    void WriteHelpInfo(YXMLItem& item) const override;

private:
    std::vector<YString> items_;
    std::unique_ptr<YControl> list_;  // the last one, also when it is closed
};
