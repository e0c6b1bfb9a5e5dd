#pragma once

#include "controls/YWindow.h"
#include "core/YCharFilter.h"

class YEdit;

// What a user is asked to write.
struct YTextRequest {
    YString caption;       // empty: a window without caption bar
    YContentDataRef info;  // above the edit
    YString text;          // what stands in it at first, selected
    const YCharFilter* filter = &YCharFilter::AllFilter;
    bool isMasked = false;  // shows a dot for every character
    bool isMultiLine = false;
    bool hasCancel = true;
};

// A window with one edit, a keyboard on the screen and Ok.
class YEditTextDialog : public YWindow {
public:
    YEditTextDialog(YControl* owner, const YTextRequest& request);

    YString GetText() const;
    YEvent<YOnStringParams> onText;  // posted after Ok, and after nothing else

    void OnClosed() override;

private:
    void AddButtons(bool hasCancel);
    void AddInfo(const YTextRequest& request);
    bool FitsScreen();  // with everything that is visible now

    YEdit& edit_;
};

// Comes back when the window has closed. Empty unless the user chose Ok. Not to be called under a window's lock.
std::optional<YString> YShowEditText(YControl* owner, const YTextRequest& request);
// Comes back at once. The caller keeps the window for as long as it may be open.
std::unique_ptr<YEditTextDialog> YShowEditTextWindow(YControl& owner, const YTextRequest& request,
                                                     std::function<void(const YString&)> onText);
