#pragma once

#include "controls/YWindow.h"
#include "core/YMaker.h"

class YEdit;
struct YSubmission;

// A form for the maker. It stays open, with what the user has written, until that has arrived.
class YSubmissionWindow : public YWindow {
protected:
    YSubmissionWindow(YControl& owner, const YString& name, const YString& caption, const YMaker& maker);

    void AddInfo(const YString& text);
    void AddButtons();  // OK submits
    // Adds the address and what keeps robots out. False when the user has cancelled or the window has gone.
    bool Post(YSubmission submission, const YString& action);
    void Finish(const YString& thanks);

private:
    virtual void Submit() = 0;

    const YMaker& maker_;
};

// Lets the user write to the maker.
class NoteWindow : public YSubmissionWindow {
public:
    NoteWindow(YControl& owner, const YMaker& maker);

private:
    void Submit() override;

    YEdit& email_;
    YEdit& text_;
};
