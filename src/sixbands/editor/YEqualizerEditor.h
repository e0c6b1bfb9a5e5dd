#pragma once

#include "graphs/editor/YAreasGraphT.h"
#include "graphs/editor/YAxisRendererList.h"
#include "graphs/editor/YFunctionGraphT.h"
#include "graphs/editor/YLineGraphVertical.h"
#include "io/YUnitValues.h"
#include "sixbands/YEqualizerAutomation.h"
#include "sixbands/editor/BandGraphType.h"
#include "sixbands/editor/EqShapeGraph.h"
#include "sixbands/editor/YAutoListenGraph.h"

// Shows and edits an equalizer of six bands: its points, its cuts, and the response of all together. Whoever changes
// it beside the editor calls Actualise, or the equalizer's onMoved.
class YEqualizerEditor : public YGraphEditor {
public:
    // The lock guards the equalizer. With an automation the host hears of what the user changes.
    YEqualizerEditor(YControl* parent, YString name, YEqualizerProcessor& equalizer, YLock& lock,
                     YEqualizerAutomation* automation = nullptr);
    ~YEqualizerEditor() override;

    void OpenBandWindow(int band);  // in place of the one that is open
    void FollowLoad();              // the equalizer was loaded: nothing of a gesture that has begun before changes it

    void Actualise() override;
    bool ProcessSystemEvent(const YSystemEvent& event) override;

private:
    void AddCut(YLineGraphVertical& line, std::optional<double> YEqualizerBase::*cut);
    void EndDrags();

    YSharedEqualizer equalizer_;
    YEqualizerAutomation* automation_;
    const YBandPictures pictures_;
    const YAxisRendererFrequencyLog frequencies_;
    const YAxisRendererVolumedBValues gains_;

    // The first one is the uppermost.
    YEqualizerBase::BandGraphType bands_{equalizer_, pictures_};
    YLineGraphVerticalLogFrequency lowCut_;
    YLineGraphVerticalLogFrequency highCut_;
    YEqualizerBase::YAutoListenGraph listening_{equalizer_};
    YFunctionGraphT<YEqualizerBase::EqShapeGraph> response_{equalizer_};
    YAreasGraphT<YValueFrequencyLog> areas_;

    std::unique_ptr<YEqualizerBase::YBandWindow> bandWindow_;  // the last one, also when it is closed
};
