#pragma once

#include <algorithm>
#include <bit>
#include <span>
#include <vector>

#include "core/YException.h"
#include "core/YObject.h"

// A first-in, first-out queue of plain values. It allocates only when it has to hold more than it was ever reserved
// for.
template <class T>
class YArrayQueue : public YObject {
public:
    int GetCount() const { return static_cast<int>(count_); }
    void Reserve(int count);

    void Append(std::span<const T> values);
    void AppendCopies(T value, int count);

    void Take(std::span<T> destination);                   // moves the oldest values out; raises when there are fewer
    void Read(int place, std::span<T> destination) const;  // copies values from that place on; raises, too
    void Drop(int count);                                  // forgets the oldest values, at most all
    void Clear() { Drop(GetCount()); }
    void Fill(T value);  // gives every queued value this one

private:
    size_t GetPlace(size_t index) const { return (start_ + index) & (ring_.size() - 1); }
    void MakeRoom(size_t count);

    std::vector<T> ring_;  // its size is a power of two, or 0
    size_t start_ = 0;     // of the oldest value
    size_t count_ = 0;
};

template <class T>
void YArrayQueue<T>::MakeRoom(size_t count) {
    if (count <= ring_.size())
        return;
    std::vector<T> ring(std::bit_ceil(count));
    for (size_t i = 0; i < count_; i++)
        ring[i] = ring_[GetPlace(i)];
    ring_.swap(ring);
    start_ = 0;
}

template <class T>
void YArrayQueue<T>::Reserve(int count) {
    MakeRoom(std::max(count, 0));
}

template <class T>
void YArrayQueue<T>::Append(std::span<const T> values) {
    if (values.empty())
        return;
    MakeRoom(count_ + values.size());
    const size_t end = GetPlace(count_);
    const size_t beforeWrap = std::min(values.size(), ring_.size() - end);
    std::copy_n(values.begin(), beforeWrap, ring_.begin() + end);
    std::copy(values.begin() + beforeWrap, values.end(), ring_.begin());
    count_ += values.size();
}

template <class T>
void YArrayQueue<T>::AppendCopies(T value, int count) {
    if (count <= 0)
        return;
    MakeRoom(count_ + count);
    for (int i = 0; i < count; i++)
        ring_[GetPlace(count_++)] = value;
}

template <class T>
void YArrayQueue<T>::Take(std::span<T> destination) {
    Read(0, destination);
    Drop(static_cast<int>(destination.size()));
}

template <class T>
void YArrayQueue<T>::Read(int place, std::span<T> destination) const {
    if (place < 0 || place + destination.size() > count_)
        YRaise(u"Not enough data in the queue.");
    if (destination.empty())
        return;
    const size_t first = GetPlace(place);
    const size_t beforeWrap = std::min(destination.size(), ring_.size() - first);
    std::copy_n(ring_.begin() + first, beforeWrap, destination.begin());
    std::copy_n(ring_.begin(), destination.size() - beforeWrap, destination.begin() + beforeWrap);
}

template <class T>
void YArrayQueue<T>::Drop(int count) {
    const size_t dropped = std::min<size_t>(std::max(count, 0), count_);
    count_ -= dropped;
    start_ = count_ ? GetPlace(dropped) : 0;
}

template <class T>
void YArrayQueue<T>::Fill(T value) {
    for (size_t i = 0; i < count_; i++)
        ring_[GetPlace(i)] = value;
}
