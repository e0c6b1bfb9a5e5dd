#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "platform/vst3/Component.h"
#include "platform/vst3/YObjectWith.h"

struct YParameterPoint {
    std::int32_t offset;  // samples from the start of the block
    double value;
};

// The changes of one parameter during a block.
class YHostParameterQueue final : public Vst3::YObjectWith<Vst3::IParamValueQueue> {
public:
    YHostParameterQueue() { points_.reserve(16); }
    void Reset(std::uint32_t id);

    std::uint32_t getParameterId() override { return id_; }
    std::int32_t getPointCount() override { return static_cast<std::int32_t>(points_.size()); }
    Vst3::tresult getPoint(std::int32_t index, std::int32_t& offset, double& value) override;
    Vst3::tresult addPoint(std::int32_t offset, double value, std::int32_t& index) override;

private:
    std::uint32_t id_ = 0;
    std::vector<YParameterPoint> points_;
};

// The parameter changes that go with a block. Queues are kept for the next blocks.
class YHostParameterChanges final : public Vst3::YObjectWith<Vst3::IParameterChanges> {
public:
    void Add(std::uint32_t id, int offset, double value);
    void Clear() { count_ = 0; }

    std::int32_t getParameterCount() override { return count_; }
    Vst3::IParamValueQueue* getParameterData(std::int32_t index) override;
    Vst3::IParamValueQueue* addParameterData(const std::uint32_t& id, std::int32_t& index) override;

private:
    int count_ = 0;
    std::vector<std::unique_ptr<YHostParameterQueue>> queues_;
};
