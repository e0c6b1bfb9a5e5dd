#pragma once

#include "io/YUnit.h"
#include "io/YValue.h"
#include "io/YValueRef.h"

// A number within a range. It is shown by its unit, or by a message template such as "{0;.1} dB" when it has none.
// T is double, float, int, int64_t or short.
template <class T>
class YValueNumber : public YValue {
public:
    YValueNumber() : YValueNumber(T(0), 0, 100) {}
    // The default is the value as given; the fine step is a thousandth of the range, the coarse one ten times that.
    YValueNumber(YValueRef<T> value, T minimum, T maximum, const YUnit* unit = nullptr);

    T Get() const { return value_.Get(); }
    bool Set(T value);  // limited to the range
    T GetMinimum() const { return minimum_; }
    T GetMaximum() const { return maximum_; }
    T GetDefault() const { return default_; }
    void SetDefault(T value) { default_ = value; }
    T GetFineStep() const { return fineStep_; }
    T GetCoarseStep() const { return coarseStep_; }
    void SetSteps(T fine, T coarse);
    void SetTemplate(const YString& format);  // keeps the present one when numbers can't be put into this one

    YString GetStoredText() const override;
    void SetStoredText(const YString& text) override;  // the default when it is no number
    bool ResetToDefault() override { return Set(default_); }
    void SaveXml(YXMLItem& item) const override;
    void ReadSettingsXml(const YXMLItem& item) override;
    const YCharFilter& GetCharFilter() const override;
    YString ToText() const override { return Show(Get()); }
    bool ParseText(const YString& text) override;
    double GetNormalized() const override;
    bool SetNormalized(double position) override;
    YString GetTextForNormalized(double position) const override { return Show(AtNormalized(position)); }
    int GetStepCount() const override;
    bool Step(int direction, int exponent) override;
    bool StepFine(int count) override;
    double GetFineShare() const override;
    void Clamp() override { Set(Get()); }

protected:
    virtual T AtNormalized(double position) const;
    virtual T Limit(T value) const;  // the nearest valid value

private:
    YString Show(T value) const;
    bool MoveBy(T step, int count);

    YValueRef<T> value_;
    T minimum_;
    T maximum_;
    T fineStep_;
    T coarseStep_;
    T default_;
    YString template_ = u"{0}";
    const YUnit* unit_;
};
