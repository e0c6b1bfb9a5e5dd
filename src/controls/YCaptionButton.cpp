/*
 * Stores the switched state of a caption button and passes its clicks on to onClick.
 */
#include "controls/YCaptionButton.h"

#include "controls/YControl.h"

void YCaptionButton::OnStyleButtonClick(YControl& captioned, bool isSwitched) {
    // Set first, so that the handlers already read the new state.
    switched.Set(isSwitched);
    onClick.CallHandlers({{.sender = &captioned}, this});
}

void YCaptionButton::RestoreState(const YXMLItem& item) {
    switched.Set(item.GetAttributeInt(name, switched.Get()) != 0);
}
