/*
 * Runs three threads against one plugin: a host that moves and saves parameters, a user who adds
 * and removes them, and the player of the audio. At the end the multiparameter must still be tied
 * to its target by name.
 */
#include <atomic>
#include <thread>

#include "adapter/ChangingEffect.h"
#include "adapter/Player.h"

TEST(ChangingParameters, ComeAndGoWhileOthersMoveThem) {
    TestLibrary library;
    PluginAround<ChangingEffect> plugin;
    ChangingEffect& effect = plugin.GetOwnEffect();
    effect.MakeControls({u"Drive", u"Width"});
    plugin.multiParameters[0].Edit([&](YMultiParameterSettings& settings) {
        settings.targets[0].Init(plugin, plugin.FindParameterIndex(u"Width"));
        settings.targets[0].enabled = true;
    });
    plugin.controllers.Attach(u"Width");
    std::atomic<bool> plays = true;
    std::thread host([&] {
        const int knob = plugin.FindParameterIndex(u"MultiParameter 1");
        for (int i = 0; plays; i++) {
            plugin.SetParameter(knob, i % 100 * 0.01);
            plugin.ProcessMIDIController(0, 0, 0, 1, i % 100 * 0.01);
            // Looked up in each pass, because the index of Width can change when Drive comes or
            // goes.
            const int width = plugin.FindParameterIndex(u"Width");
            plugin.ParseParameterValueName(width, plugin.GetParameterValueName(width));
            YMemoryStream project;
            plugin.SaveState(project);
        }
    });
    std::thread user([&] {
        for (int i = 0; plays; i++)
            i % 2 ? effect.MakeControls({u"Drive", u"Width"}) : effect.MakeControls({u"Width"});
    });
    Player player(plugin);
    player.PlayTone(300);
    // Must precede the joins, as both loops run until it is false.
    plays = false;
    host.join();
    user.join();
    EXPECT_EQ(plugin.multiParameters[0].GetSettings().targets[0].name, u"Width");
}
