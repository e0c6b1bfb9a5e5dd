/*
 * Lets four threads at a time take and release the one module instance, then add entries to one
 * stored configuration, and checks that no second instance appears and no entry gets lost.
 */
#include <gtest/gtest.h>

#include <atomic>
#include <thread>

#include "io/YConfiguration.h"
#include "io/YModule.h"
#include "support/TestHome.h"

TEST(ModuleThreads, PluginsComeAndGoAtTheSameTime) {
    const TestHome home;
    static std::atomic<int> alive;
    class CountedModule : public YModule {
    public:
        // The count must go from 0 to 1: a module built while another one still lives makes it 2
        // and fails here.
        CountedModule() { EXPECT_EQ(++alive, 1); }
        ~CountedModule() override { alive--; }
    };
    std::vector<std::thread> hosts;
    for (int number = 0; number < 4; number++) {
        hosts.emplace_back([] {
            for (int i = 0; i < 200; i++) {
                YModule& module = YEnsureModuleInstance([] { return std::make_unique<CountedModule>(); });
                EXPECT_EQ(&module, &YGetModuleInstance());
                YReleaseModuleInstance();
            }
        });
    }
    for (std::thread& host : hosts)
        host.join();
    EXPECT_EQ(alive, 0);
}

TEST(ConfigurationThreads, NoChangeIsLost) {
    const TestHome home;
    std::vector<std::thread> editors;
    for (int number = 0; number < 4; number++) {
        editors.emplace_back([] {
            for (int i = 0; i < 25; i++)
                YSavePluginConfiguration([](YXMLItem& settings) { settings.AddSubItem(u"entry"); });
        });
    }
    for (std::thread& editor : editors)
        editor.join();
    // 4 threads with 25 changes each make 100 entries; a load and save that overlapped another one
    // would drop some.
    EXPECT_EQ(YLoadPluginConfiguration().GetSubItems().size(), 100u);
}
