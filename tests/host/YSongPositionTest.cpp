/*
 * Applies what a host tells of its song to a YMIDIState and checks which values are adjusted,
 * delayed or kept. The state is carried from one call to the next where the outcome depends on
 * what came before.
 */
#include "host/YSongPosition.h"

#include <gtest/gtest.h>

#include <cmath>

TEST(SongPosition, PutsBarsOnTheBeatsOfTheTimeSignature) {
    struct {
        int numerator, denominator;
        // Bar starts go to the nearest step: halves for a denominator of 8, so 4.4 becomes 4.5,
        // and whole numbers for 4 and also for 2, so 3.4 becomes 3. A tie such as 4.5 goes up to
        // 5.
        double told, barStart;
    } const cases[] = {{6, 8, 4.4, 4.5}, {6, 8, 4.2, 4}, {3, 4, 4.5, 5}, {2, 2, 3.4, 3}, {4, 4, -0.6, -1}};
    for (const auto& [numerator, denominator, told, barStart] : cases) {
        YMIDIState transport;
        const YSongPosition song{.barStart = told, .numerator = numerator, .denominator = denominator};
        song.ApplyTo(transport);
        EXPECT_EQ(transport.barStart, barStart) << told << " in " << numerator << "/" << denominator;
    }
}

TEST(SongPosition, ASongThatLeapsPlaysFromTheNextBlockOn) {
    YMIDIState transport;
    const struct {
        double position;
        std::optional<bool> told;
        bool isPlaying;
    } blocks[] = {{8, true, false},   {8.1, true, true}, {11, true, true},   {11.1, {}, true},
                  {11, false, false}, {12, true, true},  {12, false, false}, {15, true, false}};
    // A leap matters at a start: from 12, stopped, to 15 waits a block, while 11 to 12 plays at
    // once. From 8.1 to 11 the song was already playing and goes on. An empty told keeps the last
    // answer.
    for (const auto& [position, told, isPlaying] : blocks) {
        YSongPosition{.position = position, .isPlaying = told}.ApplyTo(transport);
        EXPECT_EQ(transport.isPlaying, isPlaying) << position;
    }
}

TEST(SongPosition, KeepsWhatTheHostDoesntKnow) {
    YMIDIState transport;
    // Tempo 0 is ignored, and a denominator of 0 discards the numerator 3 with it.
    const YSongPosition song{
        .position = 8, .tempo = 0, .numerator = 3, .denominator = 0, .loop = YSongPosition::YLoop::Between(4, 12)};
    song.ApplyTo(transport);
    EXPECT_TRUE(transport.hasPosition);
    YSongPosition{.position = NAN}.ApplyTo(transport);
    EXPECT_EQ(transport.position, 8);
    EXPECT_FALSE(transport.hasPosition);
    EXPECT_EQ(transport.tempo, 120);
    EXPECT_EQ(transport.numerator, 4);
    EXPECT_EQ(transport.loopEnd, 12);
    // An empty loop clears the old one to -1, whereas leaving the loop out, as in the call before,
    // kept it.
    YSongPosition{.loop = YSongPosition::YLoop::Between(4, 4)}.ApplyTo(transport);
    EXPECT_EQ(transport.loopStart, -1);
    EXPECT_EQ(transport.loopEnd, -1);
}
