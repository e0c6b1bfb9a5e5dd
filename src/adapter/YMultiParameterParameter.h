#pragma once

#include <array>

#include "adapter/YParameterRange.h"
#include "graphs/YEnvelopeComputer.h"

class YAudioPlugin;

// A parameter that a multiparameter moves.
class YMultiParameterParameter {
public:
    static constexpr int kMaxBanks = 32;
    static constexpr float kEmptyBank = -1;

    YMultiParameterParameter() {
        ClearBanks();
        shape.SetLine(0, 1);
    }

    void Init(const YAudioPlugin& plugin, int newIndex);  // chooses the parameter
    void ClearBanks() { banks.fill(kEmptyBank); }
    void Serialize(YXMLArchive& archive, int bankCount);  // 0: the banks don't belong to the document
    void Prepare();                                       // after changes, before the next two
    double GetShaped(double source) const;                // both from 0 to 1
    double GetBankPosition(double bank) const;            // also between two banks

    // The next position while a switch moves the parameter: this step leads from `from` to `next`, the last one to
    // `end`. A parameter that stands elsewhere catches up, or waits until the switch comes by.
    double CatchUp(double position, double from, double next, double end, double largestStep);
    void EndStep(double position) { reached_ = position; }
    void ResetCatchUp() { reached_ = -1; }  // the way is another one now

    // While the multiparameter learns, the range follows what the user does with the parameter.
    void StartLearning(double position, bool mustMove);  // where the parameter stands now
    void Learn(double position);
    bool HasLearned() const;  // otherwise the target isn't wanted

    int index = 0;  // in the host's list
    YString name;   // the parameter's ID, by which documents find it again
    bool enabled = true;
    bool moves = false;  // enabled, and no later target has the same parameter; set by YMultiParameterSettings
    YParameterRange range;
    bool usesFirstRange = false;  // that of the multiparameter's first target
    bool inverts = false;
    bool hasShape = false;
    YEnvelope shape;
    bool interpolates = true;            // between banks
    std::array<float, kMaxBanks> banks;  // positions; while there are banks, none of them is empty

private:
    mutable YEnvelopeComputer computer_;  // remembers where it was read last
    double reached_ = -1;                 // by the last step of a switch
    double offset_ = 0;                   // from its way
    double start_ = 0;                    // where the parameter stood before
    double lowest_ = 1;                   // above the highest while nothing was seen
    double highest_ = 0;
    bool hasMoved_ = false;
    bool mustMove_ = false;
};
