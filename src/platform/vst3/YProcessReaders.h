#pragma once

#include "platform/vst3/Component.h"

namespace Vst3 {

// Calls visit(id, value) with the last point of each changed parameter. The list may be null.
template <class Visit>
void VisitLastPoints(IParameterChanges* changes, Visit visit) {
    const int count = changes ? changes->getParameterCount() : 0;
    for (int i = 0; i < count; i++) {
        IParamValueQueue* queue = changes->getParameterData(i);
        const int points = queue ? queue->getPointCount() : 0;
        std::int32_t offset = 0;
        double value = 0;
        if (points > 0 && queue->getPoint(points - 1, offset, value) == kResultOk)
            visit(queue->getParameterId(), value);
    }
}

// Calls visit(event) with each event in the host's order. The list may be null.
template <class Visit>
void VisitEvents(IEventList* events, Visit visit) {
    const int count = events ? events->getEventCount() : 0;
    for (int i = 0; i < count; i++) {
        Event event{};
        if (events->getEvent(i, event) == kResultOk)
            visit(event);
    }
}

}  // namespace Vst3
