#pragma once

#include <atomic>

class YControl;

// Lets any thread ask for the repaint of a control: marks it, and the next pass of the GUI thread repaints it once,
// however often it was marked. It is made and ended on the GUI thread, and must end before the control does.
class YControlInvalidator {
public:
    explicit YControlInvalidator(YControl* control);  // null: it does nothing
    ~YControlInvalidator();
    YControlInvalidator(const YControlInvalidator&) = delete;
    YControlInvalidator& operator=(const YControlInvalidator&) = delete;

    void InvalidateAll();   // any thread; never waits
    bool IsActive() const;  // somebody looks; worth asking before computing what to show

    static bool IsAnyMarked();    // any thread
    static void RepaintMarked();  // GUI thread

private:
    YControl* control_;
    std::atomic<bool> isMarked_ = false;
};
