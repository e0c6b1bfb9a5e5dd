/*
 * Drives each plug-in that TestedPlugins() names through its VST 3 interfaces as a host would. The
 * fixture makes one component and asks that same object for its processor and controller, so a
 * change sent through process can be read back from the controller. Tests that process with a
 * set-up call Start first, build a YVst3Block for the bus layout then in force, and hand its Data
 * to process. The component has to be inactive again before its layout or set-up changes.
 */
#include <algorithm>
#include <bit>
#include <cmath>
#include <cstring>
#include <random>
#include <set>
#include <thread>

#include "hosted/TestedPlugins.h"
#include "hosted/YVst3Block.h"
#include "platform/vst3/Controller.h"
#include "platform/vst3/View.h"
#include "tools/host/YHostStream.h"
#include "tools/host/YVst3Module.h"

// What the public conformance tests of VST 3 ask of a plug-in, and what hosts rely on besides.

using namespace Vst3;

namespace {

constexpr BusDirection kDirections[] = {BusDirection::Input, BusDirection::Output};
constexpr MediaType kMediaTypes[] = {MediaType::Audio, MediaType::Event};
// Offsets from 0 to 63 fit into a block of this size, and the ramp in TakesTheLastOfManyPoints
// divides by 63 to end at exactly 1.
constexpr int kBlock = 64;

// GoogleTest builds a new fixture for each test and plug-in, so no parameter value or layout
// carries over from one test to the next.
class Vst3Conformance : public testing::TestWithParam<std::string> {
protected:
    // The plug-in gets no host context and must do without one. A fatal failure here keeps the
    // test body from running, so the tests use processor_ and controller_ without asking whether
    // they are null.
    void SetUp() override {
        ASSERT_EQ(component_->initialize(nullptr), kResultOk);
        ASSERT_TRUE(processor_);
        ASSERT_TRUE(controller_) << "The component is not its own controller";
    }
    // A destructor's body runs before the members go, so the component is terminated while its
    // interfaces are still held and its module is still there.
    ~Vst3Conformance() override { component_->terminate(); }

    // Set-up comes before activation, and a refused set-up leaves the component inactive. After
    // success the component stays active, so a caller that wants to start again has to call
    // setActive(false) first.
    bool Start(double sampleRate = 44100, int largestBlock = kBlock) {
        ProcessSetup setup{ProcessMode::Realtime, SampleSize::Bits32, largestBlock, sampleRate};
        return processor_->setupProcessing(setup) == kResultOk && component_->setActive(true) == kResultOk;
    }

    // What becomes of a value: the first parameter may have steps.
    double SetFirstParameter(double value) {
        // Here 0 is the parameter's id, not its index. A parameter with steps may turn 0.625 into
        // another value, so tests compare with what this returns and not with what they sent.
        controller_->setParamNormalized(0, value);
        return controller_->getParamNormalized(0);
    }

    std::vector<ParameterInfo> GetParameters() {
        std::vector<ParameterInfo> parameters(controller_->getParameterCount());
        for (std::size_t i = 0; i < parameters.size(); i++)
            EXPECT_EQ(controller_->getParameterInfo(static_cast<int>(i), parameters[i]), kResultOk);
        return parameters;
    }

    // Gives one entry per audio bus, in bus order, so that two results can be compared with == to
    // see whether a layout changed.
    std::vector<SpeakerArrangement> GetArrangements(BusDirection direction) {
        std::vector<SpeakerArrangement> arrangements(component_->getBusCount(MediaType::Audio, direction));
        for (std::size_t i = 0; i < arrangements.size(); i++)
            EXPECT_EQ(processor_->getBusArrangement(direction, static_cast<int>(i), arrangements[i]), kResultOk);
        return arrangements;
    }

    // An arrangement is a mask with one bit per speaker, so its set bits must add up to the
    // channel count: two bits for stereo, none for the empty arrangement.
    void ExpectChannelsMatchArrangements() {
        for (BusDirection direction : kDirections) {
            const std::vector<SpeakerArrangement> arrangements = GetArrangements(direction);
            for (std::size_t i = 0; i < arrangements.size(); i++) {
                BusInfo info{};
                component_->getBusInfo(MediaType::Audio, direction, static_cast<int>(i), info);
                EXPECT_EQ(info.channelCount, std::popcount(arrangements[i]));
            }
        }
    }

    // The order of these members matters: the module has to exist before it can create the effect,
    // and since members are destroyed in reverse, the interfaces go before the module.
    YVst3Module module_{GetParam()};
    YRef<IComponent> component_ = module_.CreateEffect();
    // Both queries go to the component itself. A plug-in with a separate controller ends up with a
    // null reference here, which SetUp reports.
    YRef<IAudioProcessor> processor_ = Query<IAudioProcessor>(component_.Get());
    YRef<IEditController> controller_ = Query<IEditController>(component_.Get());
};

INSTANTIATE_TEST_SUITE_P(Plugins, Vst3Conformance, testing::ValuesIn(TestedPlugins()), PluginName);

}  // namespace

TEST_P(Vst3Conformance, DescribesItsClassAlikeInEachForm) {
    const auto factory = Query<IPluginFactory3>(module_.Factory());
    ASSERT_TRUE(factory);
    PClassInfo plain{};
    PClassInfo2 longer{};
    PClassInfoW unicode{};
    ASSERT_EQ(factory->getClassInfo(0, &plain), kResultOk);
    ASSERT_EQ(factory->getClassInfo2(0, &longer), kResultOk);
    ASSERT_EQ(factory->getClassInfoUnicode(0, &unicode), kResultOk);
    EXPECT_STREQ(plain.category, "Audio Module Class");
    EXPECT_STRNE(plain.name, "");
    EXPECT_STREQ(plain.name, longer.name);
    // Compares all 64 characters, so what follows the terminator has to match too, not just the
    // visible name.
    EXPECT_TRUE(std::equal(plain.name, plain.name + 64, unicode.name));
    EXPECT_EQ(std::memcmp(plain.cid, longer.cid, 16), 0);
    EXPECT_EQ(std::memcmp(plain.cid, unicode.cid, 16), 0);
    // Bit 0 would let a host run the two halves apart, which can't work when one object is both.
    EXPECT_EQ(longer.classFlags & 1, 0u) << "Component and controller can't run in different processes";
    // Valid indexes end at countClasses() - 1, so this is the first one that must be refused.
    EXPECT_NE(factory->getClassInfo(factory->countClasses(), &plain), kResultOk);

    // Starts as a valid address, so the check for null below shows that the failed call itself
    // cleared it.
    void* object = &plain;
    EXPECT_EQ(factory->createInstance("no class of this", IComponent::iid.bytes, &object), kNoInterface);
    EXPECT_EQ(object, nullptr);
}

TEST_P(Vst3Conformance, OffersContextRequirementsFromVersion37On) {
    PClassInfo2 info{};
    const auto factory = Query<IPluginFactory2>(module_.Factory());
    ASSERT_EQ(factory->getClassInfo2(0, &info), kResultOk);
    int major = 0, minor = 0;
    // Only the first two numbers count: "VST 3.7.1" becomes 307 and "VST 3.6.14" becomes 306, so
    // the second may lack the interface and the first may not.
    ASSERT_EQ(std::sscanf(info.sdkVersion, "VST %d.%d", &major, &minor), 2);
    constexpr YUid kContextRequirements{0x2A654303, 0xEF764E3D, 0x95B5FE83, 0x730EF6D0};
    void* requirements = nullptr;
    // The query hands over a reference, which is given back at once. Afterwards the pointer serves
    // only as a yes or no and is not followed.
    if (component_->queryInterface(kContextRequirements.bytes, &requirements) == kResultOk)
        static_cast<FUnknown*>(requirements)->release();
    EXPECT_TRUE(requirements || major * 100 + minor < 307);
}

TEST_P(Vst3Conformance, HasOneIdentityBehindAllInterfaces) {
    // As in COM, asking any interface for FUnknown must give the same address, since hosts compare
    // these to tell objects apart. component_ keeps the object alive, so the bare pointer stays
    // good for comparing.
    const FUnknown* identity = Query<FUnknown>(component_.Get()).Get();
    EXPECT_EQ(Query<FUnknown>(processor_.Get()).Get(), identity);
    EXPECT_EQ(Query<FUnknown>(controller_.Get()).Get(), identity);
    void* object = this;
    EXPECT_EQ(component_->queryInterface(IPlugView::iid.bytes, &object), kNoInterface);
    EXPECT_EQ(object, nullptr);
}

TEST_P(Vst3Conformance, DescribesAndSwitchesEachBus) {
    int count = 0;
    for (MediaType type : kMediaTypes) {
        for (BusDirection direction : kDirections) {
            const int buses = component_->getBusCount(type, direction);
            count += buses;
            for (int i = 0; i < buses; i++) {
                // The same bytes each time, whatever stood in the record.
                BusInfo first, second;
                // Different fillings expose what getBusInfo leaves unwritten: such a byte would
                // stay 1 in one record and 2 in the other, and memcmp would see it, even in
                // padding or behind the end of the name.
                std::memset(static_cast<void*>(&first), 1, sizeof first);
                std::memset(static_cast<void*>(&second), 2, sizeof second);
                ASSERT_EQ(component_->getBusInfo(type, direction, i, first), kResultOk);
                ASSERT_EQ(component_->getBusInfo(type, direction, i, second), kResultOk);
                EXPECT_EQ(std::memcmp(&first, &second, sizeof first), 0);
                EXPECT_NE(first.name[0], 0);
                EXPECT_EQ(component_->activateBus(type, direction, i, true), kResultOk);
                EXPECT_EQ(component_->activateBus(type, direction, i, false), kResultOk);
            }
            BusInfo info{};
            // The index equal to the count is the first invalid one. For a kind without buses that
            // is index 0, so empty kinds are tested as well.
            EXPECT_NE(component_->getBusInfo(type, direction, buses, info), kResultOk);
            EXPECT_NE(component_->activateBus(type, direction, -1, true), kResultOk);
        }
    }
    // A single kind may have no buses, but not all four combinations of type and direction.
    EXPECT_GT(count, 0);
    ExpectChannelsMatchArrangements();
}

TEST_P(Vst3Conformance, DescribesItsParameters) {
    std::set<std::uint32_t> ids;
    int bypasses = 0;
    for (const ParameterInfo& info : GetParameters()) {
        SCOPED_TRACE(info.id);
        // Ids have to leave the top bit clear, so 0x7FFFFFFF is the largest one allowed.
        EXPECT_LE(info.id, 0x7FFFFFFFu);
        // insert reports false for an id that is already in the set, which makes a duplicate fail.
        EXPECT_TRUE(ids.insert(info.id).second);
        EXPECT_NE(info.title[0], 0);
        EXPECT_GE(info.stepCount, 0);
        EXPECT_TRUE(info.defaultNormalizedValue >= 0 && info.defaultNormalizedValue <= 1);
        EXPECT_EQ(info.unitId, kRootUnit);
        // Either flag alone or neither passes; only both together fail, because a host can't
        // automate what it may only read.
        EXPECT_NE(info.flags & (kCanAutomate | kIsReadOnly), kCanAutomate | kIsReadOnly);
        if (info.flags & kIsBypass) {
            bypasses++;
            // Masks out kCanAutomate, the one flag that may accompany a bypass. Any other flag
            // beside it leaves a bit over and fails.
            EXPECT_EQ(info.flags & ~kCanAutomate, kIsBypass);
        }
    }
    EXPECT_LE(bypasses, 1);
}

TEST_P(Vst3Conformance, MapsMidiControllersToItsParameters) {
    const auto mapping = Query<IMidiMapping>(component_.Get());
    if (!mapping)
        GTEST_SKIP() << "offers no mapping";
    std::set<std::uint32_t> ids;
    for (const ParameterInfo& info : GetParameters())
        ids.insert(info.id);
    const int buses = component_->getBusCount(MediaType::Event, BusDirection::Input);
    std::uint32_t id = 0;
    int mapped = 0;
    // Tries each controller on all 16 channels of each event input. An assignment that is refused
    // is fine, but one that is given must name an existing parameter.
    for (int bus = 0; bus < buses; bus++)
        for (std::int16_t channel = 0; channel < 16; channel++)
            for (std::int16_t controller = 0; controller < kMidiControllerCount; controller++)
                if (mapping->getMidiControllerAssignment(bus, channel, controller, id) == kResultOk) {
                    EXPECT_TRUE(ids.contains(id)) << controller;
                    mapped++;
                }
    // Whoever offers the interface must map something. Without an event input the loop never runs,
    // so that fails here too.
    EXPECT_GT(mapped, 0);
    EXPECT_NE(mapping->getMidiControllerAssignment(0, 0, kMidiControllerCount, id), kResultOk);
    EXPECT_NE(mapping->getMidiControllerAssignment(buses + 1, 0, 7, id), kResultOk);
}

TEST_P(Vst3Conformance, HasOneRootUnit) {
    const auto units = Query<IUnitInfo>(controller_.Get());
    if (!units)
        GTEST_SKIP() << "offers no units";
    std::set<std::int32_t> ids, parents;
    int roots = 0;
    for (int i = 0; i < units->getUnitCount(); i++) {
        UnitInfo info{};
        ASSERT_EQ(units->getUnitInfo(i, info), kResultOk);
        EXPECT_GE(info.id, 0);
        EXPECT_TRUE(ids.insert(info.id).second);
        EXPECT_NE(info.name[0], 0);
        EXPECT_NE(info.parentUnitId, info.id);
        // A root adds 1 and any other unit without a parent adds 100, so the sum is 1 only for a
        // single, proper root. A root and one stray unit would give 101.
        if (info.parentUnitId == kNoParentUnit)
            roots += info.id == kRootUnit ? 1 : 100;
        else
            parents.insert(info.parentUnitId);
    }
    EXPECT_EQ(roots, 1);
    // Each parent that a unit names must be a unit itself. includes needs sorted ranges, which
    // std::set provides.
    EXPECT_TRUE(std::ranges::includes(ids, parents));
}

TEST_P(Vst3Conformance, StartsAgainAfterItsEnd) {
    const std::size_t parameters = GetParameters().size();
    const std::vector<SpeakerArrangement> inputs = GetArrangements(BusDirection::Input);
    // Component and controller are one object, so this initialises it a second time without a
    // terminate in between.
    EXPECT_EQ(controller_->initialize(nullptr), kResultOk) << "Some hosts initialise both sides";
    for (int round = 0; round < 2; round++) {
        EXPECT_EQ(GetParameters().size(), parameters);
        EXPECT_EQ(GetArrangements(BusDirection::Input), inputs);
        // The object is ended through both interfaces, as a host that initialised both would do.
        // The second result is not checked, as the object has already ended by then. One
        // initialize then has to bring back the same parameters and buses for the next round.
        EXPECT_EQ(component_->terminate(), kResultOk);
        controller_->terminate();
        EXPECT_EQ(component_->initialize(nullptr), kResultOk);
    }
}

TEST_P(Vst3Conformance, GoesThroughItsStatesAgainAndAgain) {
    for (int round = 0; round < 4; round++) {
        // Restarts within one lifetime are nested in whole lifetimes, so leftovers from either
        // kind of cycle have three or four chances to show.
        for (int restart = 0; restart < 3; restart++) {
            ASSERT_TRUE(Start());
            EXPECT_EQ(component_->setActive(false), kResultOk);
        }
        EXPECT_EQ(component_->terminate(), kResultOk);
        EXPECT_EQ(component_->initialize(nullptr), kResultOk);
    }
    // The initialize just before began a new lifetime, so no setupProcessing has been seen in it.
    // The component stays active, and the fixture terminates it in that state.
    EXPECT_EQ(component_->setActive(true), kResultOk) << "Scanners switch on without a set-up";
}

TEST_P(Vst3Conformance, TellsTruthfullyWhichArrangementsItTook) {
    const std::vector<SpeakerArrangement> inputs = GetArrangements(BusDirection::Input);
    const std::vector<SpeakerArrangement> outputs = GetArrangements(BusDirection::Output);
    for (SpeakerArrangement input : {kStereo, kMono, k51, k80Music, kEmptyArrangement}) {
        for (SpeakerArrangement output : {kStereo, kMono, k51, k80Music}) {
            // Only the main bus at index 0 changes. The call always gets as many entries as there
            // are buses, because it describes the whole layout.
            std::vector<SpeakerArrangement> wantedInputs = inputs, wantedOutputs = outputs;  // side chains stay
            if (!inputs.empty())
                wantedInputs[0] = input;
            wantedOutputs[0] = output;
            const tresult result =
                processor_->setBusArrangements(wantedInputs.data(), static_cast<int>(wantedInputs.size()),
                                               wantedOutputs.data(), static_cast<int>(wantedOutputs.size()));
            // A plug-in may refuse a layout or settle on another one, but it may report kResultOk
            // only when reading the buses back gives exactly what was asked for, and must report
            // it then.
            const bool taken = GetArrangements(BusDirection::Input) == wantedInputs &&
                               GetArrangements(BusDirection::Output) == wantedOutputs;
            EXPECT_EQ(result == kResultOk, taken) << std::hex << input << " to " << output;
            ExpectChannelsMatchArrangements();
            // Runs after a refusal as well: whatever layout is in force then must still process.
            // The block is built anew each time, as the channel counts may have changed.
            ASSERT_TRUE(Start());
            YVst3Block block(*component_.Get(), kBlock);
            ProcessData data = block.Data();
            EXPECT_EQ(processor_->process(data), kResultOk);
            component_->setActive(false);
        }
    }
    // Copies, because the call takes pointers to entries that aren't const.
    std::vector<SpeakerArrangement> again = inputs, outAgain = outputs;
    EXPECT_EQ(processor_->setBusArrangements(again.data(), static_cast<int>(again.size()), outAgain.data(),
                                             static_cast<int>(outAgain.size())),
              kResultOk)
        << "The first layout is refused after others";
}

TEST_P(Vst3Conformance, ProcessesOnAnotherThreadInBlocksOfAnySize) {
    ASSERT_TRUE(Start(44100, 8192));
    YVst3Block block(*component_.Get(), 8192);
    int failures = 0;
    // The thread is joined at once, so block and failures are never used by two threads at a time
    // and need no lock. Failures are counted there and checked here.
    std::thread([&] {
        std::mt19937 random(1);
        for (int i = 0; i < 500; i++) {
            // Every tenth block has 0 to 8192 frames, the others 0 to 64, so empty blocks occur
            // too. The fixed seed repeats the same sizes on each run.
            ProcessData data = block.Data(static_cast<int>(random() % (i % 10 == 0 ? 8193 : 65)));
            failures += processor_->process(data) != kResultOk;
        }
    }).join();
    EXPECT_EQ(failures, 0);
}

TEST_P(Vst3Conformance, TakesAndGivesSilenceFlags) {
    ASSERT_TRUE(Start());
    YVst3Block block(*component_.Get(), kBlock);
    // With all inputs at zero, any combination of silence flags set below is true, and so is
    // leaving them out.
    for (AudioBusBuffers& bus : block.Inputs())
        for (int channel = 0; channel < bus.numChannels; channel++)
            std::fill_n(bus.channelBuffers32[channel], kBlock, 0.0f);
    for (int i = 0; i < 2000; i++) {
        // One bit per channel, counting through all combinations: a stereo bus gets 0, 1, 2, 3 and
        // then 0 again.
        for (AudioBusBuffers& bus : block.Inputs())
            bus.silenceFlags = i % (1 << bus.numChannels);
        // The outputs come in with all flags set. A plug-in that writes sound but leaves the flags
        // alone thus claims silence and is caught below.
        for (AudioBusBuffers& bus : block.Outputs())
            bus.silenceFlags = ~0ull;
        ProcessData data = block.Data();
        ASSERT_EQ(processor_->process(data), kResultOk);
        for (const AudioBusBuffers& bus : block.Outputs())
            for (int channel = 0; channel < bus.numChannels; channel++)
                if (bus.silenceFlags >> channel & 1) {
                    ASSERT_TRUE(std::all_of(bus.channelBuffers32[channel], bus.channelBuffers32[channel] + kBlock,
                                            [](float sample) { return sample == 0; }));
                }
    }
}

TEST_P(Vst3Conformance, TakesParameterChangesWithoutSamples) {
    ASSERT_TRUE(Start());
    YVst3Block block(*component_.Get(), kBlock);
    double value = 0.25;
    // Without buses, with buses that have no channels, and with nothing at all.
    for (int form = 0; form < 3; form++, value += 0.25) {
        // These buses are value-initialised: no channels and no buffers. Only form 1 hands them
        // over.
        std::vector<AudioBusBuffers> inputs(block.Inputs().size()), outputs(block.Outputs().size());
        // Zeroed, so numSamples is 0 in each form. A host sends such calls to pass on parameter
        // changes while no sound runs.
        ProcessData data{};
        if (form == 1) {
            data.numInputs = static_cast<int>(inputs.size());
            data.numOutputs = static_cast<int>(outputs.size());
            data.inputs = inputs.data();
            data.outputs = outputs.data();
        }
        // Learns what the value becomes, then goes back to 0, so that only process can bring the
        // expected value back. The three forms use 0.25, 0.5 and 0.75.
        const double expected = SetFirstParameter(value);
        SetFirstParameter(0);
        if (form < 2) {
            block.changes.Clear();
            block.changes.Add(0, 0, value);
            data.inputParameterChanges = &block.changes;
        }
        EXPECT_EQ(processor_->process(data), kResultOk);
        if (form < 2) {
            EXPECT_EQ(controller_->getParamNormalized(0), expected);
        }
    }
}

TEST_P(Vst3Conformance, ProcessesAtEverySampleRateThatItTakes) {
    for (double rate : {1234.5678, 8000.0, 22050.0, 32000.0, 44100.0, 48000.0, 88200.0, 96000.0, 192000.0, 384000.0,
                        777777.77, 1234567.8}) {
        ProcessSetup setup{ProcessMode::Realtime, SampleSize::Bits32, kBlock, rate};
        // A plug-in may refuse a rate. Once it takes one, it must also activate and process at it.
        if (processor_->setupProcessing(setup) != kResultOk)
            continue;
        SCOPED_TRACE(rate);
        ASSERT_EQ(component_->setActive(true), kResultOk);
        YVst3Block block(*component_.Get(), kBlock);
        for (int i = 0; i < 20; i++) {
            ProcessData data = block.Data();
            ASSERT_EQ(processor_->process(data), kResultOk);
        }
        component_->setActive(false);
    }
}

TEST_P(Vst3Conformance, KeepsItsBypassInItsState) {
    const std::vector<ParameterInfo> parameters = GetParameters();
    const auto bypass =
        std::ranges::find_if(parameters, [](const ParameterInfo& info) { return info.flags & kIsBypass; });
    if (bypass == parameters.end())
        GTEST_SKIP() << "has no bypass";
    ASSERT_TRUE(Start());
    YVst3Block block(*component_.Get(), kBlock);
    // Tells both sides, as a host does: the controller directly and the processor through a change
    // in a call without samples.
    const auto change = [&](double value) {
        controller_->setParamNormalized(bypass->id, value);
        block.changes.Clear();
        block.changes.Add(bypass->id, 0, value);
        ProcessData data{.inputParameterChanges = &block.changes};
        processor_->process(data);
    };
    change(1);
    YHostStream saved;
    ASSERT_EQ(component_->getState(&saved), kResultOk);
    // Moves the bypass away from the saved value, so the 1 at the end can only come from the
    // state.
    change(0);
    EXPECT_EQ(controller_->getParamNormalized(bypass->id), 0);
    YHostStream loaded(saved.Bytes(), 7);  // a stream may come in small pieces
    ASSERT_EQ(component_->setState(&loaded), kResultOk);
    EXPECT_EQ(controller_->getParamNormalized(bypass->id), 1);
}

TEST_P(Vst3Conformance, KeepsItsStateWhenThereIsNothingToLoad) {
    // 0.625 is 1/2 + 1/8, so storing it as a float loses nothing.
    const double saved = SetFirstParameter(0.625);
    YHostStream both;
    ASSERT_EQ(component_->getState(&both), kResultOk);
    ASSERT_EQ(controller_->getState(&both), kResultOk);  // some hosts write both sides into one stream
    controller_->setParamNormalized(0, 0);
    YHostStream loaded(both.Bytes());
    // The component reads first and the controller goes on from where it stopped, in the order
    // they were written. The component must therefore cope with bytes behind its own state.
    ASSERT_EQ(component_->setState(&loaded), kResultOk);
    controller_->setState(&loaded);
    YHostStream empty;
    // An empty stream has to be refused without a reset to defaults, which the next line checks.
    EXPECT_NE(component_->setState(&empty), kResultOk);
    EXPECT_EQ(controller_->getParamNormalized(0), saved);
    EXPECT_NE(component_->getState(nullptr), kResultOk);
}

TEST_P(Vst3Conformance, TakesTheLastOfManyPoints) {
    const double highest = SetFirstParameter(1);
    SetFirstParameter(0);
    ASSERT_TRUE(Start());
    YVst3Block block(*component_.Get(), kBlock);
    // A ramp over the whole block: offset 0 gives 0, 62 gives about 0.98 and 63 gives exactly 1.
    // Taking the first or a middle point would miss the value expected below.
    for (int offset = 0; offset < kBlock; offset++)
        block.changes.Add(0, offset, offset / 63.0);
    ProcessData data = block.Data();
    EXPECT_EQ(processor_->process(data), kResultOk);
    EXPECT_EQ(controller_->getParamNormalized(0), highest);
}

TEST_P(Vst3Conformance, SurvivesWhatABrokenHostSends) {
    // NAN is false in every comparison, so it slips through a clamp that only asks for too small
    // or too large.
    const double badValues[] = {-1, 2, 1e300, NAN, INFINITY};
    String128 text{};
    double value = 0;
    for (std::uint32_t id : {0u, 0x7FFFu, 10000u, 0x7FFFFFFFu, 0xFFFFFFFFu}) {
        for (double bad : badValues) {
            controller_->setParamNormalized(id, bad);
            controller_->getParamStringByValue(id, bad, text);
            controller_->plainParamToNormalized(id, bad);
        }
        controller_->getParamStringByValue(id, 0.5, nullptr);
        controller_->getParamValueByString(id, nullptr, value);
        // Fills all 128 places, so the reader has to stop at the size of String128 by itself.
        std::fill_n(text, 128, u'9');  // without a terminator
        controller_->getParamValueByString(id, text, value);
        const double now = controller_->getParamNormalized(id);
        // Written as two comparisons that must hold, so a stored NaN fails as well.
        EXPECT_TRUE(now >= 0 && now <= 1) << id;
    }
    for (int index : {-1, 1 << 30}) {
        BusInfo bus{};
        ParameterInfo parameter{};
        SpeakerArrangement arrangement = 0;
        for (auto type : {MediaType::Audio, MediaType(-1), MediaType(1000)})
            for (auto direction : {BusDirection::Input, BusDirection(-1), BusDirection(1000)}) {
                EXPECT_NE(component_->getBusInfo(type, direction, index, bus), kResultOk);
                EXPECT_EQ(component_->getBusCount(MediaType(7), direction), 0);
            }
        EXPECT_NE(controller_->getParameterInfo(index, parameter), kResultOk);
        EXPECT_NE(processor_->getBusArrangement(BusDirection::Input, index, arrangement), kResultOk);
        // Null arrays with a count of -1 or 1 << 30: the call must refuse them before it reads an
        // entry.
        EXPECT_NE(processor_->setBusArrangements(nullptr, index, nullptr, index), kResultOk);
    }
    EXPECT_EQ(controller_->createView(nullptr), nullptr);
    // The name of the view is matched exactly; the standard one is "editor" in lower case.
    EXPECT_EQ(controller_->createView("Editor"), nullptr);
    component_->setState(nullptr);
    controller_->setComponentHandler(nullptr);

    ASSERT_TRUE(Start());
    YVst3Block block(*component_.Get(), kBlock);
    // Offsets far behind and before the block, a NaN and an id out of range. None of this may make
    // process fail.
    block.changes.Add(0, 1 << 30, NAN);
    block.changes.Add(0xFFFFFFFF, -5, 1e300);
    Event event{.busIndex = -1, .sampleOffset = 1 << 30, .ppqPosition = NAN, .type = EventType::NoteOn};
    event.noteOn = {.channel = -300, .pitch = 30000, .velocity = NAN};
    block.events.addEvent(event);
    // Reuses the record, so the bad bus index, offset and position go along with the empty data.
    event.type = EventType::Data;
    event.data = {.size = 0, .bytes = nullptr};
    block.events.addEvent(event);
    // Round 0 sends the block as it is, 1 only the first input bus, 2 no inputs at all, and 3 a
    // last input bus without channels. Round 3 changes the block itself, so it has to come last.
    for (int missing = 0; missing < 4; missing++) {
        ProcessData data = block.Data();
        if (missing == 1)
            data.numInputs = 1;  // hosts leave the side chain out
        if (missing == 2) {
            data.numInputs = 0;
            data.inputs = nullptr;
        }
        if (missing == 3 && !block.Inputs().empty())
            block.Inputs().back() = {};
        EXPECT_EQ(processor_->process(data), kResultOk) << missing;
    }
}

// Only what a sound host may send, so the order of its states is kept.
TEST_P(Vst3Conformance, SurvivesTenThousandCallsInAnyOrder) {
    constexpr int kLargest = 512;
    const std::vector<ParameterInfo> parameters = GetParameters();
    // The fixed seed makes a failing order of calls come back on the next run.
    std::mt19937 random(3);
    std::uniform_real_distribution<> anyValue(0, 1);
    ASSERT_TRUE(Start(44100, kLargest));
    auto block = std::make_unique<YVst3Block>(*component_.Get(), kLargest);
    // Keeps the order that a host must keep: switch off, change the layout, set up and switch on.
    // The layout may be refused, so its result is ignored, and the new block follows whichever
    // layout is in force.
    const auto restart = [&] {
        component_->setActive(false);
        SpeakerArrangement arrangement = random() % 2 ? kMono : kStereo;
        processor_->setBusArrangements(&arrangement, 1, &arrangement, 1);
        EXPECT_TRUE(Start(random() % 2 ? 44100 : 96000, kLargest));
        block = std::make_unique<YVst3Block>(*component_.Get(), kLargest);
    };
    // Saves and loads while the component is active, as a host may do during playback.
    const auto reload = [&] {
        YHostStream saved;
        EXPECT_EQ(component_->getState(&saved), kResultOk);
        YHostStream loaded(saved.Bytes());
        EXPECT_EQ(component_->setState(&loaded), kResultOk);
    };
    // On and off are equally likely, so a note may end that never began. The offset goes up to 511
    // while the next block may be shorter, so an event can lie behind its end.
    const auto playNote = [&] {
        const auto pitch = static_cast<std::int16_t>(random() % 128);
        Event event{.sampleOffset = static_cast<int>(random() % kLargest), .type = EventType::NoteOn};
        event.noteOn = {.pitch = pitch, .velocity = 0.5f, .noteId = -1};
        if (random() % 2) {
            event.type = EventType::NoteOff;
            event.noteOff = {.pitch = pitch, .noteId = -1};
        }
        block->events.addEvent(event);
    };
    for (int i = 0; i < 10000; i++) {
        // Needs at least one parameter, as the size is the divisor.
        const std::uint32_t id = parameters[random() % parameters.size()].id;
        String128 text;
        switch (random() % 10) {
            case 0:
                controller_->setParamNormalized(id, anyValue(random));
                break;
            case 1:
                controller_->getParamStringByValue(id, anyValue(random), text);
                break;
            case 2:
            case 3:
                block->changes.Add(id, 0, anyValue(random));
                break;
            case 4:
                playNote();
                break;
            // One call in ten lands here, and i then decides: multiples of 20 restart, the other
            // multiples of 10 reload, the rest do nothing. That makes about 50 of each in 10000
            // calls.
            case 5:
                if (i % 20 == 0)
                    restart();
                else if (i % 10 == 0)
                    reload();
                break;
            // The four remaining numbers process, so changes and notes pile up over a few calls
            // and arrive together. They are cleared afterwards so that each is sent once.
            default:
                ProcessData data = block->Data(static_cast<int>(random() % (kLargest + 1)));
                EXPECT_EQ(processor_->process(data), kResultOk);
                block->changes.Clear();
                block->events.Clear();
        }
    }
    // Looks only at the end, at the whole length of the buffers: the last block may have been
    // shorter, and what earlier ones left behind must be finite too.
    for (const AudioBusBuffers& bus : block->Outputs())
        for (int channel = 0; channel < bus.numChannels; channel++)
            for (int k = 0; k < kLargest; k++)
                ASSERT_TRUE(std::isfinite(bus.channelBuffers32[channel][k]));
}
