#pragma once

#include <array>

#include "controls/YControlContent.h"
#include "io/YValueRef.h"

class YCheckBoxGroup;

// A mark that is set and removed by a click, with a text beside it. One with three states goes on to "grayed".
class YCheckBox : public YControlContent {
public:
    YCheckBox(YControl* parent, YString name, YContentDataRef content, const YValueRef<YCheckBoxState>& state = {});
    ~YCheckBox() override;

    YCheckBoxState GetState() const { return state_.Get(); }
    bool IsOn() const { return GetState() == YCheckBoxState::On; }
    void SetState(const YValueRef<YCheckBoxState>& state);  // also where it is kept; see YValueRef::Take
    void Toggle();                                          // as the user does: it notifies

    bool hasThreeStates = false;
    YCheckBoxState defaultState = YCheckBoxState::Off;  // when a saved state doesn't tell

    // In place of the style's mark; null: the style's. Whoever sets it keeps the picture.
    struct Picture {
        const YBitmap* bitmap = nullptr;
        uint8_t opacity = 255;
        bool operator==(const Picture&) const = default;
    };
    void SetPicture(YCheckBoxState state, Picture picture) { Change(pictures_[static_cast<int>(state)], picture); }

    YControlLook GetLook() const override;
    YSize MeasureContent() override;
    void AddDecorationSize(YRect& content, YRect& client) override;
    bool ProcessSystemEvent(const YSystemEvent& event) override;
    YPointerShape GetCursorAt(YPoint) const override { return {YStdCursor::Link}; }
    bool SaveState(YXMLItem& item) const override;
    void RestoreState(const YXMLItem& item) override;
    void LoadFromXml(const YXMLItem& item) override;

private:
    friend class YCheckBoxGroup;
    bool Store(YCheckBoxState state);

    YValueRef<YCheckBoxState> state_;
    YCheckBoxGroup* group_ = nullptr;
    std::array<Picture, YEnumCount<YCheckBoxState>> pictures_;
    bool isEnterDown_ = false;
};

// The state of a check box that is kept as a yes or no.
YValueRef<YCheckBoxState> YCheckedWhen(YValueRef<bool> value);
