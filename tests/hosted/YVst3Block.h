/*
 * Asks a component for its audio buses, gives each channel memory of its own and hands out process
 * data that points into that memory. The component's buses must be arranged before the block is
 * built, since channel counts are read only once. The process data holds plain pointers to the bus
 * lists, parameter changes and events, so it is usable only while the block lives.
 */
#pragma once

#include <random>
#include <vector>

#include "platform/vst3/Component.h"
#include "tools/host/YHostEventList.h"
#include "tools/host/YHostParameterChanges.h"

// One block for a VST 3 plug-in, with noise at all of its inputs.
class YVst3Block {
public:
    YVst3Block(Vst3::IComponent& component, int frames) : frames_(frames) {
        inputs_ = MakeBuses(component, Vst3::BusDirection::Input);
        outputs_ = MakeBuses(component, Vst3::BusDirection::Output);
        // The seed is the block length, so a component with the same buses gets the same noise in
        // each run. The loop covers the channels of both directions, so the outputs start with
        // noise too.
        std::mt19937 random(frames);
        std::uniform_real_distribution<float> noise(-0.5f, 0.5f);
        for (std::vector<float>& channel : samples_)
            for (float& sample : channel)
                sample = noise(random);
    }
    // A copied bus would still point to the rows and samples of the original.
    YVst3Block(const YVst3Block&) = delete;
    YVst3Block& operator=(const YVst3Block&) = delete;

    // A shorter block than the constructor's is fine. A longer one isn't, as each channel has just
    // frames_ samples.
    Vst3::ProcessData Data(int frames) {
        return {.symbolicSampleSize = Vst3::SampleSize::Bits32,
                .numSamples = frames,
                .numInputs = static_cast<std::int32_t>(inputs_.size()),
                .numOutputs = static_cast<std::int32_t>(outputs_.size()),
                .inputs = inputs_.data(),
                .outputs = outputs_.data(),
                .inputParameterChanges = &changes,
                .inputEvents = &events};
    }
    Vst3::ProcessData Data() { return Data(frames_); }

    std::vector<Vst3::AudioBusBuffers>& Inputs() { return inputs_; }
    std::vector<Vst3::AudioBusBuffers>& Outputs() { return outputs_; }

    YHostParameterChanges changes;
    YHostEventList events;

private:
    std::vector<Vst3::AudioBusBuffers> MakeBuses(Vst3::IComponent& component, Vst3::BusDirection direction) {
        std::vector<Vst3::AudioBusBuffers> buses;
        for (int i = 0; i < component.getBusCount(Vst3::MediaType::Audio, direction); i++) {
            Vst3::BusInfo info{};
            component.getBusInfo(Vst3::MediaType::Audio, direction, i, info);
            // Growing rows_ or samples_ moves the inner vectors but not their heap memory, so
            // pointers taken for earlier buses stay valid.
            std::vector<float*>& rows = rows_.emplace_back();
            for (int channel = 0; channel < info.channelCount; channel++)
                rows.push_back(samples_.emplace_back(frames_).data());
            buses.push_back({.numChannels = info.channelCount, .channelBuffers32 = rows.data()});
        }
        return buses;
    }

    int frames_;
    std::vector<std::vector<float>> samples_;
    std::vector<std::vector<float*>> rows_;
    std::vector<Vst3::AudioBusBuffers> inputs_;
    std::vector<Vst3::AudioBusBuffers> outputs_;
};
