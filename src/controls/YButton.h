#pragma once

#include "controls/YControlContent.h"
#include "io/YValueRef.h"

// How a click on a button ends the dialog that it stands in.
enum class YModalValue { None, Ok, Cancel, Yes, No };

template <>
struct YEnumTable<YModalValue> {
    static constexpr std::u16string_view names[] = {u"none", u"ok", u"cancel", u"yes", u"no"};
    static constexpr YModalValue fallback = YModalValue::None;
};

class YButton;

// Buttons of which one at most is on: the one whose value the group has.
class YRadioGroup {
public:
    explicit YRadioGroup(YValueRef<int> value = -1) : value_(std::move(value)) {}
    int GetValue() const { return value_.Get(); }
    void SetValue(int value);  // repaints the buttons that change

private:
    friend class YButton;  // enters and leaves the list
    YValueRef<int> value_;
    std::vector<YButton*> buttons_;
};

// Clicks when it is pressed and released, by the mouse or by Enter. It may stay pressed (switchable), alone or as one
// of a radio group.
class YButton : public YControlContent {
public:
    enum class Kind { Ok, Cancel, Close, Yes, No, Process };

    YButton(YControl* parent, YString name, YContentDataRef content,
            std::function<void(const YOnClickParams&)> onClicked = {});
    YButton(YControl* parent, YString name, Kind kind);
    ~YButton() override;

    YEvent<YOnClickParams> onClick;  // posted
    YModalValue modalValue = YModalValue::None;
    bool switchable = false;
    bool unswitchable = false;                        // in a radio group: a click on the one that is on switches it off
    YStdColor highlightColor = YStdColor::Highlight;  // of a button without background while it is on

    bool IsSwitched() const;
    void SetSwitched(bool on);
    void SetSwitchedValue(const YValueRef<bool>& value);  // where the state is kept; see YValueRef::Take
    void SetSwitchedContent(YContentDataRef content);     // shown while it is switched
    void ClearSwitchedContent();

    // The group takes the first value when this button is switched on, and the second when it is switched off.
    void SetRadioGroup(std::shared_ptr<YRadioGroup> group, int valueWhenOn, int valueWhenOff = -1);
    void SetSwitchedGroupValue(int value);
    void SetUnswitchedGroupValue(int value);

    void ShowBackground(bool show) { SetControlType(show ? YControlType::Button : YControlType::NoBackground); }
    virtual void Click(YPoint point);

    YContentDataRef GetContent() const override;
    YDrawState GetDrawState() const override;
    void PaintBackground(YDrawer& drawer) override;
    bool ProcessSystemEvent(const YSystemEvent& event) override;
    bool ProcessUnhandledEvent(const YSystemEvent& event) override;
    YPointerShape GetCursorAt(YPoint point) const override;
    bool SaveState(YXMLItem& item) const override;
    void RestoreState(const YXMLItem& item) override;
    void LoadFromXml(const YXMLItem& item) override;

protected:
    void OnContentChanged(YContentDataRef& content) override;
    virtual void OnMousePress(YPoint) {}
    virtual void OnMouseRelease(YPoint point);
    virtual void OnKeyPress(YPoint) {}
    virtual void OnKeyRelease(YPoint point) { Click(point); }
    bool IsPressedByMouse() const { return isPressedByMouse_; }
    bool IsPressedByKey() const { return isPressedByKey_; }

private:
    friend class YRadioGroup;
    bool ProcessEnter(const YSystemEvent& event);
    void ShowPressed(bool& state, bool isPressed);

    YValueRef<bool> switched_;
    std::optional<YContentDataRef> switchedContent_;
    std::shared_ptr<YRadioGroup> radioGroup_;
    int valueWhenOn_ = 0;
    int valueWhenOff_ = -1;
    bool isPressedByMouse_ = false;
    bool isPressedByKey_ = false;
};
