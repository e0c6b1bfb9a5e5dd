/*
 * Puts a value and a switch in the same place and shows the one that suits the multiparameter's
 * settings. Dragging writes the number into the value's record through Value, and the notification
 * that follows calls Move, which sets the parameter and sends the automation. A click on the
 * switch goes to Toggle, which flips it, sends the automation and refreshes the control. The
 * constructor doesn't call Actualise, so the owner has to do that before the control is first
 * shown and whenever the settings change.
 */
#include "adapter/editor/YMultiParameterControl.h"

#include "controls/YAnyWidth.h"
#include "controls/YButton.h"
#include "controls/YLayoutSwitch.h"
#include "controls/YRotator.h"
#include "controls/YTracker.h"
#include "io/YValueNumber.h"

namespace {

// The value of a multiparameter, which makes its own texts.
class Value : public YValueNumber<double> {
public:
    explicit Value(const YMultiParameter& owner) : YValueNumber(Bind(owner), 0, 1, &YUnit::Percent), owner_(owner) {}

    YString ToText() const override { return owner_.GetPresentText(); }
    YString GetTextForNormalized(double position) const override { return owner_.GetValueText(position); }
    // Text that the multiparameter can't read gives false and leaves the value as it was.
    bool ParseText(const YString& text) override {
        const std::optional<double> value = owner_.ParseValueText(text);
        return value && Set(*value);
    }

private:
    // The value is only written down here: whoever hears of the change leads the targets there, with no window locked.
    static YValueRef<double> Bind(const YMultiParameter& owner) {
        // The method is static because it runs for the base class, before owner_ is set. The
        // lambdas refer to the record itself, so the multiparameter has to outlive the control.
        YParameterInfo& record = owner.GetValueParameter().GetRecord();
        return {[&record] { return record.value.Get(); }, [&record](double value) { record.SetValue(value); }};
    }

    const YMultiParameter& owner_;
};

YControlValue& AddValue(YControl& parent, const YMultiParameter& multiParameter, YMultiParameterControl::Look look) {
    auto value = std::make_unique<Value>(multiParameter);
    if (look == YMultiParameterControl::Look::Knob)
        return parent.AddChild<YRotator>(u"value", std::move(value));
    return parent.AddChild<YTracker>(u"value", std::move(value));
}

YContentDataRef GetSwitchContent(const YMultiParameter& multiParameter, YMultiParameterControl::Look look) {
    return look == YMultiParameterControl::Look::Knob ? YContentDataRef::FromText(multiParameter.GetSettings().name)
                                                      : YContentDataRef::FromPicture(YStdIcon::Enable);
}

}  // namespace

YMultiParameterControl::YMultiParameterControl(YControl* parent, YString name, YMultiParameter& multiParameter,
                                               Look look)
    : YPanel(parent, std::move(name), false),
      multiParameter_(multiParameter),
      value_(AddValue(*this, multiParameter, look)),
      switch_(AddChild<YAnyWidth<YButton>>(u"switch", GetSwitchContent(multiParameter, look))) {
    if (look == Look::Knob) {
        value_.placing.ratio = {100, 0};  // in the middle of its column
        switch_.placing.minimalClientSize = {120, 80};
    }
    auto& places = AddLayout<YLayoutSwitch>();
    places.Add(value_);
    places.Add(switch_);
    value_.onNotify.AddHandler(this, &YMultiParameterControl::Move);
    for (YControl* control : {static_cast<YControl*>(&value_), static_cast<YControl*>(&switch_)})
        control->options.usesParentHelp = true;
    switch_.switchable = true;
    // The setter does nothing, because Toggle handles the click; the button only reads its state
    // from the multiparameter.
    switch_.SetSwitchedValue({[this] { return multiParameter_.IsSwitchOn(); }, [](bool) {}});
    switch_.onClick.AddHandler(this, &YMultiParameterControl::Toggle);
}

void YMultiParameterControl::Actualise() {
    const YMultiParameterSettings settings = multiParameter_.GetSettings();
    // The cast holds because AddValue puts a Value into either kind of control.
    static_cast<Value*>(value_.GetValue())->SetDefault(settings.defaultValue);
    const bool isSwitch = settings.HasSwitch();
    // Both are tested, since both can be visible before the first call: for a switch the first
    // test is then false, and only the second gets the value hidden. Without a change no layout is
    // requested.
    if (switch_.IsVisible() != isSwitch || value_.IsVisible() == isSwitch) {
        value_.SetVisible(!isSwitch);
        switch_.SetVisible(isSwitch);
        RequestLayout();
    }
    value_.SetEnabled(settings.IsUsed());  // else it would look as if it did something
    value_.Actualise();
    switch_.Actualise();
}

void YMultiParameterControl::Move() {
    ParameterBaseCustom& parameter = multiParameter_.GetValueParameter();
    // The record already holds the new value. Setting it once more through the parameter is what
    // leads the targets there, and it comes before the automation is sent.
    parameter.SetParameter(0, parameter.GetParameter(0));
    parameter.SendAllAutomation();
}

void YMultiParameterControl::Toggle() {
    multiParameter_.ToggleSwitch();
    multiParameter_.GetValueParameter().SendAllAutomation();
    Actualise();
}
