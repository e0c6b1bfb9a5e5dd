/*
 * Runs three threads on one generator: a host that changes the settings and recomputes the cycle,
 * a sound thread that reads values from it, and the test's own thread, which moves the editor's
 * controls and sends it mouse events. The host and the sound thread take the generator's lock
 * around their direct access. There is little to compare at the end; the test mainly shows that
 * the three get through together.
 */
#include <atomic>
#include <thread>

#include "controls/YTracker.h"
#include "gui/TestTree.h"
#include "modulators/editor/YSignalGeneratorEditor.h"

using Kind = YSystemEvent::Kind;

namespace {

// Goes through the whole tree, so trackers nested in other controls are moved as well.
void MoveValues(YControl& control, double position) {
    if (auto* tracker = dynamic_cast<YTracker*>(&control))
        tracker->SetNormalized(position);
    for (const auto& child : control.GetChildren())
        MoveValues(*child, position);
}

}  // namespace

// A host moves the settings and the sound reads the cycle while the user edits it.
TEST(SignalGeneratorThreads, TheGeneratorChangesUnderTheHand) {
    YSignalGenerator generator;
    TestTree tree({600, 400});
    auto& editor = tree.root.AddChild<YSignalGeneratorEditor>(u"editor", &generator);
    tree.root.SetClientControl(&editor);
    tree.Show();

    std::atomic<bool> isOver = false;
    std::thread host([&] {
        for (int round = 0; !isOver; round++) {
            {
                // Covers the changes as one step, so that no reader sees half of them. The block
                // ends before ComputeWaveform, which is called without holding the lock here. The
                // values stay in range: shape 0 to 15, count 1 to 256, and the mode changes every
                // 20 rounds.
                const YLockGuard lock(generator.GetLock());
                YSignalSettings& settings = generator.settings;
                settings.shape = round % 16;
                settings.operations.phase = round % 5 * 0.2;
                settings.harmonics.count = 1 + round % 256;
                settings.harmonics.samplePosition = round % 7 * 0.1;
                settings.harmonics.magnitudes[round % 256] = 0.5f;
                settings.mode = round % 40 < 20 ? YSignalGeneratorMode::Normal : YSignalGeneratorMode::Harmonics;
            }
            generator.ComputeWaveform();
            std::this_thread::sleep_for(std::chrono::microseconds(500));  // or nobody else would get the lock
        }
    });
    std::thread sound([&] {
        float sum = 0;
        while (!isOver) {
            // Sleeps before taking the lock, not while holding it, so that the other threads get
            // their turn.
            std::this_thread::sleep_for(std::chrono::microseconds(100));
            const YLockGuard lock(generator.GetLock());
            for (int i = 0; i < 100; i++)
                sum += std::abs(generator.GetValue(i * 0.01));
        }
        EXPECT_GT(sum, 0);
    });
    for (int round = 0; round < 40; round++) {
        MoveValues(editor, round % 10 * 0.1);
        generator.AnalyseSample();
        editor.Actualise();
        // A press, a move by one pixel and a release, 4 pixels farther to the right in each round.
        for (const Kind kind : {Kind::LeftDown, Kind::MouseMove, Kind::LeftUp})
            tree.Send(kind, {150 + round * 4 + (kind == Kind::MouseMove), 300});
        YGlobalEventProcessor().ProcessPending();
        tree.Repaint();
    }
    // Has to be set before the joins, since both loops run until they see it.
    isOver = true;
    host.join();
    sound.join();
}
