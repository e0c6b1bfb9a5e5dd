#pragma once

// What a meter shows of one channel: a level that rises at once and falls slowly, and its highest value for a while.
class YLevelFollower {
public:
    void SetSampleRate(double sampleRate);
    void Process(double value, int samples);  // the highest amplitude among so many samples
    void Reset() { power_ = held_ = elapsed_ = 0; }

    double GetLevel() const;
    double GetHeldLevel() const { return held_; }

private:
    double power_ = 0;
    double held_ = 0;
    double elapsed_ = 0;  // samples since held_ was set
    double fallSamples_ = 256;
    double holdSamples_ = 256;
};
