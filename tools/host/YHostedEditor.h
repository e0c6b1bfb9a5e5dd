#pragma once

#include <cstdint>
#include <functional>

// A plug-in's editor in the hands of its host. All calls come on one thread.
class YHostedEditor {
public:
    struct YSize {
        int width = 0;
        int height = 0;
        bool operator==(const YSize&) const = default;
    };

    virtual ~YHostedEditor() = default;

    virtual YSize GetSize() = 0;                                      // 0 x 0 when there can be none
    virtual bool Open(std::uintptr_t window) = 0;                     // in an X11 window of the default display
    virtual void Close() = 0;                                         // before that window ends
    virtual void Serve() = 0;                                         // every 20 ms or so, while it is open
    virtual YSize Resize(YSize wish) = 0;                             // answers what it has become
    std::function<bool(YSize)> onWish = [](YSize) { return false; };  // it wants another size: true when it gets it
};
