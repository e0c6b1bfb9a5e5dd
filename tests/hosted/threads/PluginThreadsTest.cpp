/*
 * Plays each tested plug-in on the main thread while other threads change parameters, load states
 * or create more instances. The tests themselves check only that the sound stays clean; data races
 * are for a thread sanitizer to find.
 */
#include <atomic>
#include <thread>

#include "hosted/TestedPlugins.h"
#include "hosted/YTestSound.h"
#include "tools/host/YHostedVst2Plugin.h"
#include "tools/host/YHostedVst3Plugin.h"

namespace {

class PluginThreads : public testing::TestWithParam<std::string> {};

INSTANTIATE_TEST_SUITE_P(Plugins, PluginThreads, testing::ValuesIn(TestedPlugins()), PluginName);

// Runs on a second thread until it is destroyed.
class Meanwhile {
public:
    template <class Work>
    explicit Meanwhile(Work work)
        : thread_([this, work] {
              while (!done_)
                  work();
          }) {}
    ~Meanwhile() {
        // The thread finishes the work that it is doing before join returns, so nothing captured
        // by reference may go away before this object does.
        done_ = true;
        thread_.join();
    }

private:
    // Declared before the thread, because members are initialized in this order and the thread
    // reads the flag at once.
    std::atomic<bool> done_{false};
    std::thread thread_;
};

void PlayFor(YHostedPlugin& plugin, int blocks) {
    YTestSound sound(plugin, 256);
    for (int i = 0; i < blocks; i++)
        sound.Play(256);
    EXPECT_TRUE(sound.IsClean());
}

}  // namespace

TEST_P(PluginThreads, ParametersAndStateChangeWhileVst2Plays) {
    YHostedVst2Plugin plugin(GetParam());
    plugin.Start(48000, 256);
    {
        // Each pass flips the value, such as 0.75 to 0.25 and back. The inner scope ends both
        // threads before the plug-in is stopped.
        const Meanwhile automation([&] { plugin.SetParameter(0, 1 - plugin.GetParameter(0)); });
        const Meanwhile saving([&] { plugin.LoadState(plugin.SaveState()); });
        PlayFor(plugin, 300);
    }
    plugin.Stop();
}

TEST_P(PluginThreads, ParametersAndStateChangeWhileVst3Plays) {
    YHostedVst3Plugin plugin(GetParam());
    const auto controller = Vst3::Query<Vst3::IEditController>(plugin.Component());
    plugin.Start(48000, 256);
    {
        // One thread does both jobs here, as a VST 3 host makes its controller calls from one user
        // interface thread.
        const Meanwhile gui([&] {
            controller->setParamNormalized(0, 1 - controller->getParamNormalized(0));
            plugin.LoadState(plugin.SaveState());
        });
        PlayFor(plugin, 300);
    }
    plugin.Stop();
}

TEST_P(PluginThreads, InstancesLiveAndDieAtTheSameTime) {
    const YPluginLibrary loaded(GetParam());  // the sanitizer doesn't see the locks with which libraries unload
    const auto live = [path = GetParam()](YPluginFormat format) {
        const auto plugin = YHostedPlugin::Load(path, format);
        plugin->Start(44100, 256);
        PlayFor(*plugin, 2);
        plugin->Stop();
    };
    // Keeps loading and destroying VST 3 instances while this thread goes through 30 VST 2 ones.
    const Meanwhile others([&] { live(YPluginFormat::Vst3); });
    for (int i = 0; i < 30; i++)
        live(YPluginFormat::Vst2);
}
