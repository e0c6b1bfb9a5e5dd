/*
 * Checks meters at three levels: the bar that lights cells for a range of shares, the follower
 * that turns blocks of samples into a falling level and a held peak, and the peak meter that shows
 * such levels in strips with readouts. Bars are judged by pixels, the others by numbers and texts.
 * Levels reach the texts only through an explicit display update after processing.
 */
#include <cmath>

#include "controls/YButton.h"
#include "controls/YLayoutSide.h"
#include "graphs/editor/YPeakMeter.h"
#include "gui/TestTree.h"
#include "lists/YMenu.h"

namespace {

// The cells of a vertical meter that fills a window, from the bottom.
std::string LitCells(const TestTree& tree) {
    std::string cells;
    // Cells repeat every 2 pixels. A height of 100 is read at rows 99, 97 and so on to 1, which
    // gives 50 characters with the lowest cell first.
    for (int y = tree.size.height - 1; y >= 0; y -= 2)
        cells += tree.At(2, y).Largest() > 200 ? 'x' : '.';
    return cells;
}

}  // namespace

TEST(BarMeter, LightsTheCellsOfItsRanges) {
    const struct {
        double from, to;
        int first, count;
    } cases[] = {{0, 0.5, 0, 26}, {0.5, 0.5, 25, 1}, {0, 1, 0, 50}, {1.1, 2, 0, 0}, {-2, -1, 0, 0}, {0.9, 9, 44, 6}};
    for (const auto& test : cases) {
        TestTree tree({10, 100});
        auto& meter = tree.root.AddChild<YBarMeter>(u"meter");
        tree.root.SetClientControl(&meter);
        tree.Show();
        // The range has to exist before it can be set by its index.
        meter.AddRange({});
        meter.SetRange(0, test.from, test.to);
        tree.Repaint();
        std::string expected(50, '.');
        expected.replace(test.first, test.count, std::string(test.count, 'x'));
        EXPECT_EQ(LitCells(tree), expected) << test.from << " to " << test.to;
    }
}

TEST(BarMeter, HasItsOwnColoursOnBothSidesOfASplit) {
    TestTree tree({10, 100});
    auto& meter = tree.root.AddChild<YBarMeter>(u"meter");
    tree.root.SetClientControl(&meter);
    tree.Show();
    const YColor below(10, 200, 30), above(40, 50, 220);
    meter.AddRange({.ownColor = below, .split = 0.5, .ownColorAbove = above});
    meter.SetRange(0, 0, 1);
    tree.Repaint();
    EXPECT_EQ(tree.At(2, 99), below);
    EXPECT_EQ(tree.At(2, 1), above);
}

TEST(BarMeter, TellsAClickOnTheTextBesideItsCells) {
    const struct {
        YSide side;
        YRect cells, text;
    } cases[] = {{YSide::Right, {0, 0, 65, 39}, {70, 0, 99, 39}}, {YSide::Bottom, {0, 0, 99, 5}, {0, 10, 99, 39}}};
    for (const auto& [side, cells, text] : cases) {
        TestTree tree({100, 40});
        auto& meter = tree.root.AddChild<YBarMeter>(u"meter");
        tree.root.SetClientControl(&meter);
        YButton& button = meter.AddText(side, YStdFont::Small, 30);
        int clicks = 0;
        // The click lands on the inner button, but counts only if the meter itself is named as the
        // sender.
        meter.onClick.AddHandler(&tree.root, [&](const YOnNotifyParams& params) { clicks += params.sender == &meter; });
        tree.Show();
        EXPECT_EQ(meter.GetClientRect(), cells);
        EXPECT_EQ(button.GetRectInParent(), text);
        tree.Click(cells.TopLeft());
        EXPECT_EQ(clicks, 0);
        tree.Click(text.TopLeft() + YPoint{5, 5});
        EXPECT_EQ(clicks, 1);
    }
}

TEST(PeakMeter, RisesAtOnceFallsSlowlyAndHoldsThePeak) {
    YLevelFollower follower;
    follower.SetSampleRate(44100);
    follower.Process(1, 441);
    EXPECT_EQ(follower.GetLevel(), 1);
    // Power falls with a time constant of 0.3 seconds, so it halves after 0.3 * ln 2 seconds,
    // which is 9170 samples. The level is its square root, hence sqrt(0.5).
    const int halfPower = static_cast<int>(44100 * 0.3 * std::log(2));
    follower.Process(0, halfPower);
    EXPECT_NEAR(follower.GetLevel(), std::sqrt(0.5), 1e-4);
    // Brings the silence to 88199 samples, one short of two seconds at 44100. The peak is still
    // held, and the next sample drops it to 0 at one go.
    follower.Process(0, 88199 - halfPower);
    EXPECT_EQ(follower.GetHeldLevel(), 1);
    follower.Process(0, 1);
    EXPECT_EQ(follower.GetHeldLevel(), 0);
}

TEST(PeakMeter, TellsTheHighestLevelUntilItIsClicked) {
    TestTree tree({300, 200});
    YPeakMeter meter;
    meter.AddStrip(tree.root, true, true);
    tree.Show();
    // Looks for the child with the given name and returns the text of the first button in it, or
    // an empty string if there is none.
    const auto readout = [&](const YString& column) {
        for (const auto& child : tree.root.GetChildren())
            if (child->GetName() == column)
                for (const auto& part : child->GetChildren())
                    if (const auto* button = dynamic_cast<YButton*>(part.get()))
                        return button->GetContent()->GetText();
        return YString();
    };
    meter.Process(YPeakMeter::kOutput, 1, 1, 512);
    // Lower than the level before it, so the readout has to keep the 1, which is 0.00 dB. The 0.5
    // below reads 20 * log10(0.5) = -6.02.
    meter.Process(YPeakMeter::kOutput, 1, 0.1, 512);
    meter.Process(YPeakMeter::kGainReduction, 0, 0.5, 512);
    meter.UpdateDisplay();
    EXPECT_EQ(readout(u"Out"), u"0.00");
    EXPECT_EQ(readout(u"R"), u"-6.02");
    EXPECT_EQ(readout(u"Side"), u"silence");
    meter.ClearPeaks();
    meter.UpdateDisplay();
    EXPECT_EQ(readout(u"Out"), u"silence");
}

TEST(PeakMeter, OffersWhichOfManyChannelsItShows) {
    const struct {
        int channels, first, entries, shownFirst;
    } cases[] = {{2, 0, 0, 0}, {8, 5, 0, 0}, {10, 2, 3, 2}, {10, 9, 3, 2}};
    for (const auto& test : cases) {
        YPeakMeter meter;
        meter.SetChannelCount(test.channels);
        meter.SetFirstChannel(test.first);
        YMenu menu;
        meter.FillChannelMenu(menu);
        EXPECT_EQ(menu.GetItemCount(), test.entries) << test.channels;
        EXPECT_EQ(meter.GetFirstChannel(), test.shownFirst) << test.channels;
    }
}
