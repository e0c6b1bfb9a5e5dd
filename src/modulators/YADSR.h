#pragma once

#include "core/YLock.h"
#include "core/YObject.h"
#include "graphs/YEnvelopeComputer.h"

// The envelope of a note: delay, attack, hold, decay, sustain and release, or an attack and a release that somebody
// has drawn. Whoever changes settings calls Rebuild; the curve stays as it was until then.
class YADSR : public YObject {
public:
    YADSR();

    // Audio thread, too: it allocates only for drawn curves with more points than ever before.
    void Rebuild();
    // Over x = seconds * timeScale. Read it under the lock when settings may change meanwhile.
    YEnvelopeComputer& GetCurve() { return computer_; }
    const YEnvelope& GetEnvelope() const { return envelope_; }

    double delay = 0;  // seconds, 0 to 10, as the next ones
    double attack = 0.01;
    double hold = 0;
    double decay = 0.1;
    double release = 0.1;
    double sustain = 0.5;    // level, 0 to 1
    double smoothing = 0;    // of the corners, 0 to 1
    double attackShape = 0;  // -1 to 1
    double decayShape = 0;
    double releaseShape = 0;
    double timeScale = 1;

    bool isCustom = false;    // only attack, release and timeScale count, and the two drawn curves:
    YEnvelope customAttack;   // 1 is the end of the attack
    YEnvelope customRelease;  // 1 is the end of the release
    YLock* lock = nullptr;    // taken inside the effect's lock; without one nothing is guarded

    // Where each stretch ends on the curve's x axis.
    struct Ends {
        double delay = 0;
        double attack = 0;
        double hold = 0;
        double decay = 0;
        double sustain = 0;
        double release = 0;
    };
    const Ends& GetEnds() const { return ends_; }

private:
    void FindEnds();
    void MakePoints();
    void JoinCustomCurves();

    Ends ends_;
    YEnvelope envelope_;
    YEnvelope drawnRelease_;  // the custom release as it is stretched
    YEnvelopeComputer computer_;
};
