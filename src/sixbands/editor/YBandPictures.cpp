/*
 * Loads one picture for each filter type when it is built and scales it once for the owner's
 * style.
 */
#include "sixbands/editor/YBandPictures.h"

#include "controls/YControl.h"
#include "io/YModule.h"

YBandPictures::YBandPictures(const YControl& owner) {
    // Get uses the number of the type as the index, so the names must keep the order of
    // FilterType. The assertion below checks only how many there are.
    static constexpr std::u16string_view kNames[] = {u"Eqpeak",     u"Eqlowshelf", u"Eqhighshelf",
                                                     u"Eqlowpass",  u"Eqhighpass", u"Eqlowpass",
                                                     u"Eqhighpass", u"Eqbandpass", u"Eqnotch"};
    static_assert(std::size(kNames) == YEnumCount<YAudioFilters::FilterType>);
    for (size_t i = 0; i < pictures_.size(); i++) {
        auto picture = std::make_shared<YBitmap>();
        if (YHasModuleInstance() && YGetModuleInstance().GetResources().HasResource(kNames[i])) {
            YMemoryStream stream = YGetModuleInstance().GetResources().GetResource(kNames[i]).GetMemoryStream();
            picture->LoadTGA(stream);
            picture->Resize(owner.ScaleX(picture->GetWidth()), owner.ScaleY(picture->GetHeight()));
        }
        // Stored even when nothing was loaded, so Get gives an empty bitmap and not a null
        // pointer.
        pictures_[i] = std::move(picture);
    }
}
