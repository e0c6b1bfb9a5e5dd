#pragma once

#include <span>
#include <vector>

// Hides the click where a sound goes on as another one: what was heard last is held and fades into it. Audio thread.
class YDeclicker {
public:
    void Prepare(double sampleRate, int channels);  // allocates
    void Forget();                                  // nothing was heard before
    void ExpectClick();                             // at the next sample

    void Process(int channel, std::span<float> sound);

private:
    struct Channel {
        float last = 0;  // what was heard
        float held = 0;
        int left = 0;  // samples until that is gone
    };

    std::vector<Channel> channels_;
    int length_ = 1;
};
