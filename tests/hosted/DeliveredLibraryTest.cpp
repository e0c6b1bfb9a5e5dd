/*
 * Loads the built editions of the plug-in as shared libraries and checks them from outside,
 * through what they export: the VST 2 entries, the VST 3 factory and the functions for hosts of
 * the maker. The tests on DeliveredLibrary run once for each row of kEditions, which holds the
 * names and identifiers to expect. ForeignHost drives the maker's interface through one function
 * pointer: Connect yields the instance that the later calls hand back, and Close ends it. Two
 * further tests load libraries themselves, as they deal with several libraries side by side and
 * with the moment one is unloaded.
 */
#include <dlfcn.h>
#include <gtest/gtest.h>
#include <unistd.h>

#include <cstring>
#include <set>
#include <vector>

#include "io/YLibraryHostRecord.h"
#include "platform/vst2/Interface.h"
#include "platform/vst3/Controller.h"
#include "plugin/YPluginCallback.h"
#include "plugin/YPluginDescription.h"
#include "support/TestHome.h"
#include "tools/host/YHostedPlugin.h"
#include "tools/host/YVst3Module.h"

// What only our own libraries have: their names, their identifiers and the functions for programs of the maker.

namespace {

// The class identifier is compared as 16 raw bytes, so classId must have exactly that many
// characters. The name also becomes part of a test's name and must therefore do without spaces.
struct YEditionCase {
    const char* name;
    const char* classId;
    int uniqueId;
    const char* path;
};
constexpr YEditionCase kEditions[] = {{"Quellform", "ArvenkitQF$9QF$9", 0x51462439, QUELLFORM_LIBRARY},
                                      {"QuellformLite", "ArvenkitQF$qQF$q", 0x51462471, QUELLFORM_LITE_LIBRARY}};

class DeliveredLibrary : public testing::TestWithParam<YEditionCase> {
protected:
    // Stands before library_, so that it exists when the library is loaded and goes after it.
    TestHome home_;
    YPluginLibrary library_{GetParam().path};
};

INSTANTIATE_TEST_SUITE_P(Editions, DeliveredLibrary, testing::ValuesIn(kEditions),
                         [](const auto& edition) { return std::string(edition.param.name); });

// Answers the question for the version and says 0 to the rest. The version matters: an entry
// function gives no effect to a host that answers 0 there.
std::intptr_t ModernHost(Vst2::AEffect*, std::int32_t opcode, std::int32_t, std::intptr_t, void*, float) {
    return opcode == static_cast<int>(Vst2::HostOpcode::Version) ? Vst2::kVersion : 0;
}

// A program that knows the effect only by its exported function.
class ForeignHost {
public:
    // Keeps a bare function pointer into the library, so the library must outlive this object.
    explicit ForeignHost(const YPluginLibrary& library)
        : interface_(library.Find<YPluginInterface>("QuellformAudioEffectPluginInterface")) {}

    template <class... Values>
    intptr_t Call(YPluginOpcode opcode, Values... values) {
        // Each value becomes an intptr_t, so pointers and whole numbers share one block. A double
        // would lose its fraction here, which is why the sample rate travels by its address.
        YPluginNotifyParams block((intptr_t)values...);
        return interface_(instance, static_cast<int32_t>(opcode), &block);
    }
    intptr_t Call(YPluginOpcode opcode) { return interface_(instance, static_cast<int32_t>(opcode), nullptr); }
    // The context is the first value given to Connect, here the ForeignHost itself.
    static intptr_t Listen(void* context, int32_t code, YPluginNotifyParams*) {
        static_cast<ForeignHost*>(context)->notifications.push_back(code);
        return 0;
    }

    // Null until the caller has stored what Connect returned, so Connect itself is called without
    // an instance.
    void* instance = nullptr;
    std::vector<int> notifications;

private:
    YPluginInterface interface_;
};

}  // namespace

// Projects name the plug-in by these for ever.
TEST_P(DeliveredLibrary, KeepsItsIdentifiers) {
    const YVst3Module module(GetParam().path);
    const Vst3::PClassInfo info = module.GetClassInfo();
    // The identifier has no terminating zero, so a string comparison would read past its end.
    EXPECT_EQ(std::memcmp(info.cid, GetParam().classId, 16), 0);
    EXPECT_STREQ(info.name, GetParam().name);

    Vst2::AEffect* effect = library_.Find<Vst2::EntryFunction>("VSTPluginMain")(ModernHost);
    ASSERT_TRUE(effect);
    EXPECT_EQ(effect->uniqueID, GetParam().uniqueId);
    EXPECT_EQ(effect->numInputs, 4);
    EXPECT_EQ(effect->numOutputs, 2);
    EXPECT_EQ(effect->initialDelay, 8192);
    // Ends the effect through its own dispatcher. The pointer must not be used afterwards.
    effect->dispatcher(effect, static_cast<int>(Vst2::EffectOpcode::Close), 0, 0, nullptr, 0);
}

// As hosts that give their plug-ins one name space.
TEST(DeliveredLibraries, StayThemselvesSideBySide) {
    const TestHome home;
    std::vector<void*> libraries;
    for (const YEditionCase& edition : kEditions) {
        // RTLD_GLOBAL offers the symbols of the first library to the second one as it loads. A
        // name that both export could then lead the second edition into the code of the first,
        // which would show as a wrong uniqueID. The handles stay open until both have been tried.
        libraries.push_back(dlopen(edition.path, RTLD_NOW | RTLD_GLOBAL));
        ASSERT_TRUE(libraries.back()) << dlerror();
        Vst2::AEffect* effect = reinterpret_cast<Vst2::EntryFunction>(dlsym(libraries.back(), "main"))(ModernHost);
        ASSERT_TRUE(effect);
        EXPECT_EQ(effect->uniqueID, edition.uniqueId);
        effect->dispatcher(effect, static_cast<int>(Vst2::EffectOpcode::Close), 0, 0, nullptr, 0);
    }
    for (void* library : libraries)
        dlclose(library);
}

TEST_P(DeliveredLibrary, GivesAWorkingFactoryAfterTheLastOneWasReleased) {
    const auto getFactory = library_.Find<Vst3::GetPluginFactoryFunction>("GetPluginFactory");
    Vst3::IPluginFactory* factory = getFactory();
    // Both calls give the same object, but each adds a reference, hence the two releases that
    // follow.
    EXPECT_EQ(getFactory(), factory);
    factory->release();
    factory->release();
    EXPECT_EQ(getFactory()->countClasses(), 1);
    // Gives back the reference taken one line above, though through the old pointer. This counts
    // on the factory keeping its address after its last release.
    factory->release();
    EXPECT_EQ(YHostedPlugin::Load(GetParam().path, YPluginFormat::Vst3)->GetName(), GetParam().name);
}

TEST_P(DeliveredLibrary, NamesItsBusesAndControllers) {
    const YVst3Module module(GetParam().path);
    const auto component = module.CreateEffect();
    ASSERT_EQ(component->initialize(nullptr), Vst3::kResultOk);
    // A set, so neither the order of the buses nor a repeated name matters.
    std::set<std::u16string> names;
    for (auto direction : {Vst3::BusDirection::Input, Vst3::BusDirection::Output})
        for (int i = 0; i < component->getBusCount(Vst3::MediaType::Audio, direction); i++) {
            Vst3::BusInfo bus{};
            component->getBusInfo(Vst3::MediaType::Audio, direction, i, bus);
            names.insert(bus.name);
        }
    EXPECT_EQ(names, (std::set<std::u16string>{u"Stereo In", u"Sidechain", u"Stereo Out"}));

    const auto controller = Vst3::Query<Vst3::IEditController>(component.Get());
    // One bypass and 130 controllers make 131. With a count of 200, say, last[0] is parameter 69
    // and last[130] is parameter 199; the identifiers 10000 to 10129 then fill last[1] to
    // last[130].
    std::vector<Vst3::ParameterInfo> last(131);  // behind the plug-in's own
    const int count = controller->getParameterCount();
    for (int i = 0; i < 131; i++)
        controller->getParameterInfo(count - 131 + i, last[i]);
    EXPECT_EQ(last[0].id, 0x7FFFu);
    EXPECT_TRUE(last[0].flags & Vst3::kIsBypass);
    EXPECT_EQ(last[1].id, 10000u);
    EXPECT_EQ(std::u16string(last[1].title), u"Controller 1");
    EXPECT_EQ(last[130].id, 10129u);
    component->terminate();
}

// A host program of the maker brings its own lock and memory. The library then stays ready until the process ends.
TEST_P(DeliveredLibrary, ServesAHostOfItsMaker) {
    const auto isServed = [this] {
        const auto initialize = library_.Find<YModule* (*)(const YLibraryHostRecord*)>("YLibraryDLLInitialize");
        // A lock without a context, whose two functions do nothing.
        const YLibraryLock lock{nullptr, [](void*) {}, [](void*) {}};
        const YLibraryHostRecord record{&YGetAllocationFunctions(), &lock, u"", 0};
        const YModule* module = initialize(&record);
        // A null record must yield null, and the same record given again must yield the same
        // module as before.
        return !initialize(nullptr) && module && initialize(&record) == module;
    };
    // Runs in a child process, so the library that stays ready doesn't disturb later tests. _exit
    // skips the exit handlers, which would otherwise run when the lock and the record, both locals
    // of isServed, are gone.
    EXPECT_EXIT(_exit(isServed() ? 0 : 1), testing::ExitedWithCode(0), "");
}

TEST_P(DeliveredLibrary, OffersTheEffectAlone) {
    using enum YPluginOpcode;
    ForeignHost host(library_);
    host.instance = reinterpret_cast<void*>(host.Call(Connect, &host, &ForeignHost::Listen));
    ASSERT_NE(host.instance, nullptr);
    EXPECT_EQ(host.Call(GetInstance), reinterpret_cast<intptr_t>(host.instance));
    // Refers to the plug-in's own description, not to a copy: the value written to it further down
    // is what the plug-in reads.
    auto& description = *reinterpret_cast<YPluginDescription*>(host.Call(GetDescription));
    EXPECT_EQ(description.parameters.size(), 37u);
    EXPECT_EQ(host.Call(Start), 0);

    const double sampleRate = 48000;
    EXPECT_EQ(host.Call(InitProcessing, 2, &sampleRate), 0);
    std::vector<float> input(20000);
    std::vector<float> output(input.size());
    // A single impulse. It comes out later by the latency, at 10000 + 8192 = 18192, which still
    // lies within the 20000 samples.
    input[10000] = 0.5f;
    const float* inputs[] = {input.data(), input.data()};
    // Both channels share one buffer, so it is enough to look at one.
    float* outputs[] = {output.data(), output.data()};
    EXPECT_EQ(host.Call(Process, 0, inputs, outputs, input.size()), 0);
    EXPECT_EQ(host.Call(GetLatency), 8192);
    EXPECT_GT(output[18192], 0.1f);

    // Automatic release offers a parameter that was of no use before.
    description.parameters[16].value = 1;
    // The host writes the value first and then reports its index.
    EXPECT_EQ(host.Call(ParameterChanged, 16), 0);
    EXPECT_TRUE(description.parameters[17].enabled);
    host.Call(ProcessUpdate);
    // Compares the whole list: exactly one notification may have come since Connect.
    EXPECT_EQ(host.notifications, std::vector{static_cast<int>(YPluginNotification::ParametersChanged)});
    EXPECT_EQ(host.Call(YPluginOpcode{99}), -1);
    EXPECT_EQ(host.Call(Close), 0);
}

// Some scanners unload the library and never close what they have made. Its threads need the code.
TEST(UnclosedEffect, KeepsItsLibraryLoaded) {
    const TestHome home;
    const auto isLoaded = [] {
        // RTLD_NOLOAD gives a handle only if the library is already there. That handle counts as a
        // use too, so it is closed at once.
        void* library = dlopen(QUELLFORM_LIBRARY, RTLD_NOW | RTLD_NOLOAD);
        return library && dlclose(library) == 0;
    };
    const auto load = [] { return std::make_unique<YPluginLibrary>(QUELLFORM_LIBRARY); };
    auto library = load();
    Vst2::AEffect* effect = library->Find<Vst2::EntryFunction>("VSTPluginMain")(ModernHost);
    // Gives back the one handle of the test while the effect is still open.
    library.reset();
    ASSERT_TRUE(isLoaded());
    // Holds the code while Close runs in it. Once the effect is closed and this handle is gone as
    // well, nothing may keep the library.
    library = load();
    effect->dispatcher(effect, static_cast<int>(Vst2::EffectOpcode::Close), 0, 0, nullptr, 0);
    library.reset();
    EXPECT_FALSE(isLoaded());
}
