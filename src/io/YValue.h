#pragma once

#include <functional>

#include "core/YCharFilter.h"
#include "io/YStorable.h"

// What a knob, a slider, a list or a plug-in parameter sets: a number or a choice, with its text, its position from
// 0 to 1 and its steps. It never leaves its range. Operations that answer a bool tell whether the value changed.
// One thread at a time uses a value; its owner sees to that.
class YValue : public YStorable {
public:
    // Shows the value when the text is empty and reads it otherwise.
    using TextHook = std::function<YString(const YString& text)>;
    void SetTextHook(TextHook hook) { textHook_ = std::move(hook); }

    // The text that people see and type; the hook comes first.
    YString GetText() const { return textHook_ ? textHook_({}) : ToText(); }
    bool SetText(const YString& text);  // the text that is shown changes nothing: it may be a rounded one
    virtual const YCharFilter& GetCharFilter() const { return YCharFilter::AllFilter; }  // what may be typed

    // The same without the hook.
    virtual YString ToText() const = 0;
    virtual bool ParseText(const YString& text) = 0;

    virtual double GetNormalized() const = 0;
    virtual bool SetNormalized(double position) = 0;
    virtual YString GetTextForNormalized(double position) const = 0;  // what that position would show

    // Steps of a value that has only some; 0 for a continuous one.
    virtual int GetStepCount() const = 0;
    int GetIndex() const;
    virtual bool SetIndex(int index) { return SetNormalized(PositionOf(index)); }
    virtual YString GetTextForIndex(int index) const { return GetTextForNormalized(PositionOf(index)); }

    virtual bool Step(int direction, int exponent) = 0;  // arrow keys; a higher exponent doubles the step
    virtual bool StepFine(int count) = 0;                // notches of the mouse wheel
    virtual double GetFineShare() const { return 0; }    // how much of the range one notch moves; 0: it varies

    virtual void Clamp() = 0;                            // after somebody changed a bound variable
    virtual void ReadSettingsXml(const YXMLItem& item);  // range, default and format from a layout

    // The stored form is the text unless a class says otherwise.
    YString GetStoredText() const override { return GetText(); }
    void SetStoredText(const YString& text) override { ReadText(text); }
    void LoadXml(const YXMLItem& item) override;

private:
    bool ReadText(const YString& text);
    double PositionOf(int index) const;

    TextHook textHook_;
};
