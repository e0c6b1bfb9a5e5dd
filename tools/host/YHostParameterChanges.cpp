/*
 * Sorts a block's parameter changes into one queue for each parameter id. The first count_ queues
 * are in use; those after them are left from earlier blocks and get reset before they serve again.
 */
#include "tools/host/YHostParameterChanges.h"

using namespace Vst3;

void YHostParameterQueue::Reset(std::uint32_t id) {
    id_ = id;
    points_.clear();
}

tresult YHostParameterQueue::getPoint(std::int32_t index, std::int32_t& offset, double& value) {
    if (index < 0 || index >= getPointCount())
        return kInvalidArgument;
    offset = points_[index].offset;
    value = points_[index].value;
    return kResultOk;
}

tresult YHostParameterQueue::addPoint(std::int32_t offset, double value, std::int32_t& index) {
    index = getPointCount();
    points_.push_back({offset, value});
    return kResultOk;
}

void YHostParameterChanges::Add(std::uint32_t id, int offset, double value) {
    std::int32_t index = 0;
    addParameterData(id, index)->addPoint(offset, value, index);
}

IParamValueQueue* YHostParameterChanges::getParameterData(std::int32_t index) {
    return index >= 0 && index < count_ ? queues_[index].get() : nullptr;
}

// Answers the queue that has this id already, or else takes the next one. After a Clear with three
// queues stored, the first new id reuses queues_[0]. Handed-out pointers survive growth of the
// vector, because each queue has its own allocation.
IParamValueQueue* YHostParameterChanges::addParameterData(const std::uint32_t& id, std::int32_t& index) {
    for (index = 0; index < count_; index++)
        if (queues_[index]->getParameterId() == id)
            return queues_[index].get();
    if (count_ == static_cast<int>(queues_.size()))
        queues_.push_back(std::make_unique<YHostParameterQueue>());
    queues_[count_]->Reset(id);
    return queues_[count_++].get();
}
