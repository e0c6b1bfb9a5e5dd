/*
 * Lets two threads work on one equalizer at once: a host thread writes parameters and resets the
 * bands, while the test's own thread clicks, drags, turns the wheel and redraws. The points are
 * read after join(), so no lock is needed for them, and nothing may return from the test before
 * join().
 */
#include <thread>

#include "sixbands_editor/EqualizerFixture.h"

// The host moves all bands and loads states while the user drags one of them.
TEST(EqualizerEditorThreads, BandsMoveUnderTheHand) {
    EqualizerFixture fixture;
    std::atomic<bool> isOver = false;
    std::thread host([&] {
        for (int round = 0; !isOver; round++) {
            // The remainder is taken before the division, so values go from 0 to 1 in ninths:
            // round 3 and place 8 give 1 / 9.0.
            for (int place = 0; place < fixture.automation.GetCount(); place++)
                fixture.automation.SetParameter(place, (round + place) % 10 / 9.0);
            if (round % 8 == 0) {
                const YLockGuard guard(fixture.lock);
                fixture.equalizer.ResetBands();
                fixture.equalizer.UpdateFilters();
            }
            std::this_thread::sleep_for(std::chrono::microseconds(200));  // the hand wants the lock, too
        }
    });
    for (int round = 0; round < 20; round++) {
        // The first number doubles from 20 to 10240 and starts again at round 10; the second
        // climbs from -20 to -1.
        const YPoint place = fixture.At(20 * std::pow(2, round % 10), round % 40 - 20);
        if (round % 2)
            fixture.DoubleClick(place);
        fixture.Press(place);
        for (int i = 0; i < 5; i++)
            fixture.Move(place + YPoint{8 * i, 3 * i});
        fixture.Release();
        fixture.user.Turn(120);
        fixture.editor->Actualise();
        fixture.Pump();
    }
    isOver = true;
    host.join();
    ASSERT_EQ(fixture.equalizer.bands.points.size(), 6u);
    for (const YBandPoint& band : fixture.equalizer.bands.points)
        EXPECT_TRUE(std::abs(band.y) <= 24 && band.width >= 0 && band.width <= 1);
}
