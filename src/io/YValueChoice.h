/*
 * The base class turns names, steps and positions into an index, while the subclasses supply the
 * names and the storage through GetChoice, SetChoice, GetStepCount and GetTextForIndex. Changes go
 * through Choose, so SetChoice receives an index limited to the names. Subclasses call Start in
 * their own constructors, once their members are ready.
 */
#pragma once

#include "core/YEnum.h"
#include "core/YStringList.h"
#include "io/YValue.h"
#include "io/YValueRef.h"

// One of several names. Classes below say which names there are and where the choice is kept.
class YValueChoice : public YValue {
public:
    bool ResetToDefault() override { return Choose(default_); }
    // Not checked here, since the list may still be unknown to the caller; ResetToDefault limits
    // it through Choose.
    void SetDefaultIndex(int index) { default_ = index; }
    void ReadSettingsXml(const YXMLItem& item) override;         // "default" and "value" are names, too
    YString GetStoredText() const override { return ToText(); }  // documents keep the name, whatever a hook shows
    void SetStoredText(const YString& text) override { ParseText(text); }
    YString ToText() const override { return GetTextForIndex(GetChoice()); }
    bool ParseText(const YString& text) override;
    double GetNormalized() const override;
    bool SetNormalized(double position) override { return Choose(IndexAt(position)); }
    YString GetTextForNormalized(double position) const override { return GetTextForIndex(IndexAt(position)); }
    bool SetIndex(int index) override { return Choose(index); }
    YString GetTextForIndex(int index) const override = 0;  // empty outside the names
    // Moves by one name whatever the exponent, and stops at the ends instead of wrapping around.
    bool Step(int direction, int) override { return Choose(GetChoice() + direction); }
    bool StepFine(int count) override { return Choose(GetChoice() + count); }
    // Looks idle but is not: Choose limits the index and writes it back if the bound variable had
    // left the names.
    void Clamp() override { Choose(GetChoice()); }

protected:
    virtual int GetChoice() const = 0;
    virtual void SetChoice(int index) = 0;
    virtual int IndexOf(std::u16string_view text) const;  // -1 leaves the choice alone
    // It calls virtual methods that have no body in this class, so the constructor of YValueChoice
    // could not do this itself.
    void Start();                                         // for constructors: the present choice is the default

private:
    bool Choose(int index);  // limited to the names
    int IndexAt(double position) const;

    int default_ = 0;
};

// The enum's values have to run from 0 without gaps, because an index is cast straight to E and
// back.
template <class E>
class YValueEnum : public YValueChoice {
public:
    explicit YValueEnum(YValueRef<E> value) : value_(std::move(value)) { Start(); }

    E Get() const { return value_.Get(); }
    bool Set(E value) { return SetIndex(static_cast<int>(value)); }

    int GetStepCount() const override { return YEnumCount<E>; }
    YString GetTextForIndex(int index) const override { return YEnumName(static_cast<E>(index)); }

protected:
    int GetChoice() const override { return static_cast<int>(value_.Get()); }
    void SetChoice(int index) override { value_.Set(static_cast<E>(index)); }
    int IndexOf(std::u16string_view text) const override {
        const int index = YValueChoice::IndexOf(text);
        // Unlike the base, this does not answer -1 for an unknown name: such a text selects the
        // fallback of the enum instead of leaving the choice alone.
        return index >= 0 ? index : static_cast<int>(YEnumTable<E>::fallback);
    }

private:
    YValueRef<E> value_;
};

// The position in a list of texts.
class YValueList : public YValueChoice {
public:
    YValueList(YValueRef<int> value, YStringList items) : value_(std::move(value)), items_(std::move(items)) {
        // Runs after items_ is filled, since limiting the choice needs their count; before that
        // each index would be cut to 0.
        Start();
    }

    int Get() const { return value_.Get(); }
    const YStringList& GetItems() const { return items_; }

    int GetStepCount() const override { return items_.GetCount(); }
    YString GetTextForIndex(int index) const override {
        // An empty list still has choice 0, so the check is needed even for an index that Choose
        // has limited.
        return index >= 0 && index < items_.GetCount() ? items_[index] : YString();
    }

protected:
    int GetChoice() const override { return value_.Get(); }
    void SetChoice(int index) override { value_.Set(index); }

private:
    YValueRef<int> value_;
    YStringList items_;
};
