#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <span>
#include <vector>

#include "core/YException.h"

// An ordered list. Access by [] is unchecked; what changes the list by index checks it.
template <class T>
class YList {
public:
    using value_type = T;
    using iterator = typename std::vector<T>::iterator;
    using const_iterator = typename std::vector<T>::const_iterator;

    YList() = default;
    YList(std::initializer_list<T> items) : items_(items) {}

    int GetCount() const { return static_cast<int>(items_.size()); }
    bool IsEmpty() const { return items_.empty(); }
    T& operator[](int index) { return items_[index]; }
    const T& operator[](int index) const { return items_[index]; }
    auto begin() { return items_.begin(); }
    auto end() { return items_.end(); }
    auto begin() const { return items_.begin(); }
    auto end() const { return items_.end(); }
    std::span<T> Span() { return items_; }
    std::span<const T> Span() const { return items_; }
    bool operator==(const YList&) const = default;

    void Reserve(int count) { items_.reserve(count); }
    void Clear() { items_.clear(); }
    T& Add(T item) { return items_.emplace_back(std::move(item)); }

    int Insert(int index, T item) {  // the index is limited to 0..count
        index = std::clamp(index, 0, GetCount());
        items_.insert(items_.begin() + index, std::move(item));
        return index;
    }

    T RemoveAt(int index) {  // answers what it took out
        CheckIndex(index);
        T item = std::move(items_[index]);
        items_.erase(items_.begin() + index);
        return item;
    }

    void Move(int from, int to) {  // both are limited to the list
        if (!IsEmpty())
            Insert(to, RemoveAt(std::clamp(from, 0, GetCount() - 1)));
    }

    void Truncate(int count) {
        if (count < GetCount())
            items_.erase(items_.begin() + std::max(count, 0), items_.end());
    }

    // The searches below need a list that is sorted by the same order.
    template <class Less = std::less<>>
    int AddSorted(T item, Less less = {}) {  // stands in front of equal ones
        const auto place = std::lower_bound(items_.begin(), items_.end(), item, less);
        return Insert(static_cast<int>(place - items_.begin()), std::move(item));
    }

    template <class Key, class KeyOf = std::identity, class Less = std::less<>>
    int FindSorted(const Key& key, KeyOf keyOf = {}, Less less = {}) const {  // -1 when there is none
        const auto place = std::ranges::lower_bound(items_, key, less, keyOf);
        const bool found = place != items_.end() && !less(key, std::invoke(keyOf, *place));
        return found ? static_cast<int>(place - items_.begin()) : -1;
    }

    template <class Less = std::less<>>
    void Sort(Less less = {}) {
        std::stable_sort(items_.begin(), items_.end(), less);
    }

private:
    void CheckIndex(int index) const {
        if (index < 0 || index >= GetCount())
            throw YException(u"Index out of range.");
    }

    std::vector<T> items_;
};

// A list that owns its objects.
template <class T>
using YOwnList = YList<std::unique_ptr<T>>;
