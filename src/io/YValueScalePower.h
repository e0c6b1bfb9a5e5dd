/*
 * Wraps a value that it owns and bends only the normalized position; text, storage, settings and
 * Step go straight to the wrapped value. A position is raised to the power on the way in, and the
 * root is taken on the way out, so both directions agree. With power 2, position 0.5 sets 0.25 of
 * the range, which reads back as 0.5.
 */
#pragma once

#include <algorithm>
#include <cmath>

#include "io/YValue.h"

// Shows another value on a scale that is finer near its minimum: the position is raised to the power.
template <int power>
class YValueScalePower : public YValue {
public:
    // The pointer must not be null, as the methods use it unchecked.
    explicit YValueScalePower(std::unique_ptr<YValue> value) : value_(std::move(value)) {}

    YValue& GetValue() const { return *value_; }

    double GetNormalized() const override { return std::pow(value_->GetNormalized(), 1.0 / power); }
    bool SetNormalized(double position) override { return value_->SetNormalized(Scaled(position)); }
    YString GetTextForNormalized(double position) const override {
        return value_->GetTextForNormalized(Scaled(position));
    }
    // Moves along the bent scale: from 0, one count reaches 0.001, which power 2 turns into
    // 0.000001 of the range.
    bool StepFine(int count) override { return SetNormalized(GetNormalized() + count * GetFineShare()); }
    double GetFineShare() const override { return 0.001; }

    YString GetStoredText() const override { return value_->GetStoredText(); }
    void SetStoredText(const YString& text) override { value_->SetStoredText(text); }
    bool ResetToDefault() override { return value_->ResetToDefault(); }
    void SaveXml(YXMLItem& item) const override { value_->SaveXml(item); }
    void LoadXml(const YXMLItem& item) override { value_->LoadXml(item); }
    void ReadSettingsXml(const YXMLItem& item) override { value_->ReadSettingsXml(item); }
    const YCharFilter& GetCharFilter() const override { return value_->GetCharFilter(); }
    YString ToText() const override { return value_->GetText(); }
    bool ParseText(const YString& text) override { return value_->SetText(text); }
    int GetStepCount() const override { return value_->GetStepCount(); }
    bool SetIndex(int index) override { return value_->SetIndex(index); }
    YString GetTextForIndex(int index) const override { return value_->GetTextForIndex(index); }
    bool Step(int direction, int exponent) override { return value_->Step(direction, exponent); }
    void Clamp() override { value_->Clamp(); }

private:
    // Clamped first, since an even power would turn -0.5 into 0.25.
    static double Scaled(double position) { return std::pow(std::clamp(position, 0.0, 1.0), power); }

    std::unique_ptr<YValue> value_;
};

using YValueScaleSqr = YValueScalePower<2>;
