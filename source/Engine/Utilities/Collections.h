#pragma once

#include "Foundation/Errors.h"

#include <algorithm>
#include <cstdint>
#include <deque>
#include <functional>
#include <map>
#include <utility>
#include <vector>

namespace Norvex {

// Returns items by ascending priority value, and those with the same value in the order in which they were added.
template <typename T, typename U, typename Comparator = std::less<U>>
class PriorityQueue {
public:
    using ItemMap = std::multimap<U, T, Comparator>;

    explicit PriorityQueue(Comparator comparator = {}) : items(std::move(comparator)) {}

    void Enqueue(T item, U priority) { items.emplace(std::move(priority), std::move(item)); }
    // Dequeue and Peek throw an InvalidOperationError if the queue is empty.
    T Dequeue() { return std::move(items.extract(First()).mapped()); }
    const T &Peek() const { return First()->second; }

    bool Contains(const T &item, const U &priority) const {
        return std::ranges::any_of(items,
                                   [&](const auto &pair) { return pair.first == priority && pair.second == item; });
    }
    int Count() const { return int(items.size()); }
    void Clear() { items.clear(); }
    // In the order in which they will be dequeued.
    const ItemMap &Items() const { return items; }

private:
    typename ItemMap::const_iterator First() const {
        if (items.empty())
            throw InvalidOperationError("The queue is empty");
        return items.begin();
    }

    ItemMap items;
};

// A queue of limited size: when it is full, adding a member removes the oldest.
template <typename T>
class LimitedQueue {
public:
    explicit LimitedQueue(size_t memberCountLimit) : memberCountLimit(memberCountLimit) {}

    void Enqueue(T member) {
        queue.push_back(std::move(member));
        if (queue.size() > memberCountLimit)
            queue.pop_front();
    }
    // Removes and returns the oldest member; an empty value if there is none.
    T Dequeue() {
        if (queue.empty())
            return T();
        T oldest = std::move(queue.front());
        queue.pop_front();
        return oldest;
    }
    const std::deque<T> &GetQueue() const { return queue; }
    void Clear() { queue.clear(); }

private:
    size_t memberCountLimit;
    std::deque<T> queue;
};

// A list of reusable records. Removed records keep their content, and so their allocated memory, for the next use.
template <typename T>
class StructVector {
public:
    explicit StructVector(int32_t capacity = 0) : slots(size_t(capacity)) {}

    // All records; only the first Count() are in use.
    std::vector<T> &Items() { return slots; }
    int32_t Capacity() const { return int32_t(slots.size()); }
    int32_t Count() const { return size; }

    // Returns the index of the added record.
    int32_t Add() {
        if (size == Capacity())
            slots.resize(std::max<size_t>(2, 2 * slots.size()));
        return size++;
    }
    // Removes the last record, if there is one. Returns the count from before the removal.
    int32_t Remove() { return size > 0 ? size-- : 0; }
    int32_t Push() { return Add(); }
    int32_t Pop() { return Remove(); }
    void Clear() { size = 0; }
    // Frees the records that are not in use.
    void Trim() { slots.resize(size_t(size)); }

private:
    std::vector<T> slots;
    int32_t size = 0;
};

}
