#pragma once

#include <cmath>
#include <type_traits>

#include "core/YEnum.h"
#include "core/YRelaxed.h"
#include "io/YXMLItem.h"

// One routine for saving and loading. What equals its default is not written, and what is missing, unreadable or not
// finite takes its default.
class YXMLArchive {
public:
    enum class Mode { Save, Load };

    YXMLArchive(YXMLItem& item, Mode mode) : item_(item), saving_(mode == Mode::Save) {}
    // Loads. Nothing below changes an item that it loads.
    explicit YXMLArchive(const YXMLItem& item) : item_(const_cast<YXMLItem&>(item)), saving_(false) {}

    bool IsSaving() const { return saving_; }
    YXMLItem& GetItem() const { return item_; }

    template <class T>
    void Value(std::u16string_view name, T& value, const std::type_identity_t<T>& fallback) {
        if (!saving_)
            value = ReadValue<T>(item_.FindAttribute(name), fallback);
        else if (value == fallback)
            item_.RemoveAttribute(name);
        else
            WriteValue(name, value);
    }

    // Other threads may change the value at any time, so saving only reads it.
    template <class T>
    void Value(std::u16string_view name, YRelaxed<T>& value, const std::type_identity_t<T>& fallback) {
        T plain = value;
        Value(name, plain, fallback);
        if (!saving_)
            value = plain;
    }

    // The same, but always written: for keys whose absence has a meaning of its own.
    template <class T>
    void ValueAlways(std::u16string_view name, T& value, const std::type_identity_t<T>& missing) {
        if (saving_)
            WriteValue(name, value);
        else
            value = ReadValue<T>(item_.FindAttribute(name), missing);
    }
    template <class T>
    void ValueAlways(std::u16string_view name, YRelaxed<T>& value, const std::type_identity_t<T>& missing) {
        T plain = value;
        ValueAlways(name, plain, missing);
        if (!saving_)
            value = plain;
    }

    // Attributes name0, name1 … Older documents hold each one as a sub-item with an attribute "value".
    template <class T, size_t N>
    void Values(std::u16string_view name, std::span<T, N> values, const std::type_identity_t<T>& fallback,
                int first = 0) {
        for (T& value : values) {
            const YString key = YString(name) + YString::FromInteger(first++);
            const YXMLItem* old = saving_ ? nullptr : item_.FindSubItem(key);
            if (old)
                value = ReadValue<T>(old->FindAttribute(u"value"), fallback);
            else
                Value(key, value, fallback);
        }
    }

    // A list of objects, one sub-item of that name each. Loading replaces the list, saving the sub-items.
    // The function saves or loads one object: void(YXMLArchive&, T&).
    template <class List, class Serialize>
    void Items(std::u16string_view name, List& list, Serialize serialize) {
        if (saving_) {
            item_.RemoveSubItemsNamed(name);
            for (auto& object : list) {
                YXMLArchive archive(item_.AddSubItem(YString(name)), Mode::Save);
                serialize(archive, object);
            }
            return;
        }
        List loaded;
        for (const auto& subItem : item_.GetSubItems()) {
            if (!YSameName(subItem->GetName(), name))
                continue;
            typename std::remove_cvref_t<decltype(*loaded.begin())> object{};
            YXMLArchive archive(*subItem, Mode::Load);
            serialize(archive, object);
            if constexpr (requires { loaded.Add(std::move(object)); })
                loaded.Add(std::move(object));
            else
                loaded.push_back(std::move(object));
        }
        list = std::move(loaded);
    }

    // A sub-item of its own; when loading, the function is not called if it is missing, and the answer is false.
    template <class Serialize>
    bool Sub(std::u16string_view name, Serialize serialize) {
        YXMLItem* subItem = saving_ ? &item_.GetOrAddSubItem(name) : item_.FindSubItem(name);
        if (!subItem)
            return false;
        YXMLArchive archive(*subItem, saving_ ? Mode::Save : Mode::Load);
        serialize(archive);
        return true;
    }

    // The same, but a missing one is loaded as an empty one.
    template <class Serialize>
    void SubOrEmpty(std::u16string_view name, Serialize serialize) {
        if (Sub(name, serialize))
            return;
        YXMLItem empty;
        YXMLArchive archive(empty, Mode::Load);
        serialize(archive);
    }

private:
    template <class T>
    static T ReadValue(const YString* text, const T& fallback) {
        if (!text)
            return fallback;
        if constexpr (std::is_same_v<T, YString>) {
            return *text;
        } else if constexpr (std::is_same_v<T, bool>) {
            return text->ToInt64() != 0;
        } else if constexpr (std::is_enum_v<T>) {
            return text->IsEmpty() ? fallback : YEnumParse<T>(*text);
        } else if constexpr (std::is_floating_point_v<T>) {
            const T value = static_cast<T>(text->ToDouble());
            return std::isfinite(value) ? value : fallback;
        } else {
            return static_cast<T>(text->ToInt64());
        }
    }

    template <class T>
    void WriteValue(std::u16string_view name, const T& value) {
        if constexpr (std::is_same_v<T, YString>)
            item_.SetAttribute(name, value);
        else if constexpr (std::is_enum_v<T>)
            item_.SetAttribute(name, YEnumName(value));
        else if constexpr (std::is_same_v<T, float>)
            item_.SetAttributeFloat(name, value);
        else if constexpr (std::is_same_v<T, double>)
            item_.SetAttributeDouble(name, value);
        else
            item_.SetAttributeInt(name, value);
    }

    YXMLItem& item_;
    bool saving_;
};
