#pragma once

#include <map>

#include "core/YStringList.h"

// Finds things by name; names match without regard to accents and ASCII case.
template <class T>
class YStringMap {
public:
    T* Find(std::u16string_view name) {
        const auto found = items_.find(name);
        return found == items_.end() ? nullptr : &found->second;
    }
    const T* Find(std::u16string_view name) const { return const_cast<YStringMap*>(this)->Find(name); }
    void Set(YString name, T value) { items_.insert_or_assign(std::move(name), std::move(value)); }
    bool Remove(std::u16string_view name) {
        const auto found = items_.find(name);
        if (found == items_.end())
            return false;
        items_.erase(found);
        return true;
    }
    void Clear() { items_.clear(); }
    int GetCount() const { return static_cast<int>(items_.size()); }
    auto begin() const { return items_.begin(); }  // pairs of name and value, in the order of the names
    auto end() const { return items_.end(); }

private:
    struct Less : YNameLess {
        using is_transparent = void;
    };
    std::map<YString, T, Less> items_;
};
