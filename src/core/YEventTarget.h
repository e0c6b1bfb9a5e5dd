#pragma once

#include <memory>
#include <vector>

#include "core/YObject.h"

class YEventTarget;

// The part of an event that lives as long as one of its calls runs, even when the event itself is gone.
class YEventState {
public:
    virtual ~YEventState() = default;
    virtual void RemoveHandlersOf(const YEventTarget* target) = 0;
};

// Whatever can hear events. Its end removes its handlers everywhere, so no event ever calls what is gone. It must
// end on the thread that drains the event processor. A copy hears nothing until it is connected itself.
class YEventTarget : public YObject {
public:
    YEventTarget() = default;
    YEventTarget(const YEventTarget&) : YObject() {}
    YEventTarget& operator=(const YEventTarget&) { return *this; }
    ~YEventTarget() override;

    void AttachEvent(const std::shared_ptr<YEventState>& event);  // called by events

private:
    std::vector<std::weak_ptr<YEventState>> events_;
};
