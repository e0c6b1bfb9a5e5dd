#pragma once

#include "controls/YEditText.h"
#include "controls/YScrollBar.h"

class YButton;

// A field for a text of one or several lines. Whatever the user changes is told by onNotify, after every key.
class YEdit : public YControl {
public:
    // With a keyboard it has a button that opens keys on the screen.
    explicit YEdit(YControl* parent, YString name = {}, YString text = {}, bool hasKeyboard = true);

    YString GetText() const;
    void SetText(YString text);  // notifies nobody

    // The Enter key in a single line; posted. Without a handler the key goes on, to the default button of a dialog.
    YEvent<YOnNotifyParams> onEnter;

    bool allowsClipboard = true;
    bool IsReadOnly() const { return isReadOnly_; }
    void SetReadOnly(bool isReadOnly);
    bool IsMultiLine() const { return text_.isMultiLine; }
    void SetMultiLine(bool isMultiLine);
    void SetWrapping(bool wraps);  // several lines; on at first
    void SetCentred(bool isCentred);
    const YCharFilter& GetFilter() const { return *text_.filter; }
    void SetFilter(const YCharFilter& filter);  // of what is typed and pasted
    void SetMaximalLength(int length);          // in UTF-16 units; cuts the text
    void SetMask(char16_t character);           // shown in place of every character, for secrets; 0: none
    void SetPlaceholder(YString text);          // shown while the edit is empty and without focus
    void SetTextLines(int count);               // that it wants to be high
    void CopySettingsTo(YEdit& other) const;    // with the text, but without IsReadOnly

    int GetCursor() const;  // characters before it
    void SetCursor(int position);
    void SetSelection(int first, int end);  // end lies behind the last character
    void SelectAll();
    YEditText::Range GetSelection() const;
    bool BeginsSentence() const;  // what is entered next does

    bool Copy();  // false when that failed; the user has been told, and the edit may be gone
    void Paste();
    void Cut();

    YSize MeasureContent() override;
    YAxes GetAdaptFlags() const override { return {true, IsMultiLine()}; }
    void UpdateVisibleRect() override;
    void Paint(YDrawer& drawer) override;
    bool ProcessSystemEvent(const YSystemEvent& event) override;
    YPointerShape GetCursorAt(YPoint) const override { return {YStdCursor::IBeam}; }
    void OnTimer() override;
    bool SaveState(YXMLItem& item) const override;
    void RestoreState(const YXMLItem& item) override;
    void LoadFromXml(const YXMLItem& item) override;
    bool HasBuiltInHelp() const override { return true; }
    void WriteHelpInfo(YXMLItem& item) const override;

protected:
    void AddEdgeButton(YButton& button);  // at the right of the text

private:
    YFont& GetTextFont() const;
    int GetLineLeft(YFont& font, int line) const;
    int GetLineTop(YFont& font, int line) const;
    int GetPositionAt(YPoint point) const;
    void LayoutLines();
    void ShowScrollBars();
    void ScrollToCursor();
    void PaintLine(YDrawer& drawer, YFont& font, int line);

    // YEditInput.cpp
    YString GetSelectedText() const;
    void Move(int position, bool selects);
    void MoveByLines(int count, bool selects);
    bool ProcessMouse(const YSystemEvent& event);
    bool ProcessKey(const YSystemEvent& event);
    bool TakesKey(const YSystemEvent& event) const;
    void ShowContextMenu();
    void ActByMenu(int id);
    void ShowKeyboard();
    void ShowCursor();
    void FinishChange();  // by the user

    YEditText text_;
    YString placeholder_;
    int textLines_ = 1;
    bool isReadOnly_ = false;
    bool wraps_ = true;
    bool isCentred_ = false;

    int firstLine_ = 0;  // in view
    int scrollX_ = 0;    // pixels that are hidden at the left
    bool isCaretShown_ = false;
    bool isSelecting_ = false;  // while the mouse is pressed

    YScrollBar& vertical_;
    YScrollBar& horizontal_;
    YButton* key_ = nullptr;
    std::unique_ptr<YControl> menu_;      // the last one, also when it is closed
    std::unique_ptr<YControl> keyboard_;  // the same
};
