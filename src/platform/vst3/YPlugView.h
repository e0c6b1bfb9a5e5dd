#pragma once

#include <cstdint>

#include "platform/vst3/View.h"
#include "platform/vst3/YObjectWith.h"
#include "platform/vst3/YRef.h"
#include "platform/vst3/YRunLoopClient.h"

namespace Vst3 {

struct YViewSize {
    int width = 0;  // pixels
    int height = 0;
};

// Base of an editor in a window of the host. A view may be attached and removed several times, or released without
// being removed. It is served by the host's event loop; in a host without one it refuses to open.
class YPlugView : public YObjectWith<IPlugView> {
public:
    // Asks the host for another size. It answers through SetSize, normally before this returns; until then the
    // window keeps its size. Answers whether the host was asked and agreed.
    bool RequestSize(YViewSize size);

    tresult isPlatformTypeSupported(const char* type) final;
    tresult attached(void* parent, const char* type) final;
    tresult removed() final;
    tresult onWheel(float) final { return kResultFalse; }
    tresult onKeyDown(char16_t key, std::int16_t keyCode, std::int16_t modifiers) final;
    tresult onKeyUp(char16_t key, std::int16_t keyCode, std::int16_t modifiers) final;
    tresult getSize(ViewRect* size) final;
    tresult onSize(ViewRect* size) final;
    tresult onFocus(TBool) final { return kResultFalse; }
    tresult setFrame(IPlugFrame* frame) final;
    tresult canResize() final { return kResultTrue; }
    tresult checkSizeConstraint(ViewRect* size) final;

protected:
    // The parent is an X11 window number on the default display. The editor opens a display connection of its own.
    virtual bool Open(std::uintptr_t parentWindow) = 0;
    virtual void Close() = 0;

    // Serves events, repaints and timers without blocking.
    virtual void Idle() = 0;
    // Tells when the display connection has something to read; below 0 when nothing does. Known after Open.
    virtual int GetEventDescriptor() { return -1; }

    // The size is asked and set also while the editor is closed.
    virtual YViewSize GetSize() = 0;
    virtual YViewSize GetSmallestSize() = 0;
    virtual void SetSize(YViewSize size) = 0;

    // Key codes 1 to 57 are those of VST 2.4. A key that isn't used goes back to the host.
    virtual bool OnKey(bool, char16_t, int) { return false; }

    // Closes an editor that the host forgot to remove. The last derived class calls it in its destructor.
    void Detach();

private:
    YRef<IPlugFrame> frame_;
    YRunLoopClient client_;  // keeps the host's loop: some take the frame away before they remove the view
    bool open_ = false;
    bool resizing_ = false;
    bool hasSize_ = false;  // larger than tiny, since it was opened
    bool hasAskedForSize_ = false;
};

}  // namespace Vst3
