#pragma once

#include <array>
#include <span>
#include <vector>

// Hides places where a sound goes on as another one: what was heard last is held and fades into it. Audio thread.
class YLeapCover {
public:
    void Prepare(double sampleRate, int channels);                            // allocates
    void Forget();                                                            // nothing was heard before
    void ExpectLeap() { leaps_[0] = 0; }                                      // at the next sample
    void ExpectGap(int start, int end) { leaps_ = {leaps_[0], start, end}; }  // in samples from now on

    void Cover(int channel, std::span<float> sound);  // each channel
    void Advance(int samples);                        // then once

private:
    static constexpr int kNone = -1;

    struct Channel {
        float last = 0;  // what was heard
        float held = 0;
        int left = 0;  // samples until that is gone
    };

    std::vector<Channel> channels_;
    std::array<int, 3> leaps_{kNone, kNone, kNone};  // when they come
    int length_ = 1;
};
