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

// The item whose priority orders first is next; among equals, the one that came first.
template <typename T, typename U, typename Comparator = std::less<U>>
class PriorityQueue {
public:
    using ItemMap = std::multimap<U, T, Comparator>;

    explicit PriorityQueue(Comparator comparator = {}) : items(std::move(comparator)) {}

    void Enqueue(T item, U priority) { items.emplace(std::move(priority), std::move(item)); }
    // An InvalidOperationError while the queue is empty, as for Peek.
    T Dequeue() { return std::move(items.extract(First()).mapped()); }
    const T &Peek() const { return First()->second; }

    bool Contains(const T &item, const U &priority) const {
        return std::ranges::any_of(items,
                                   [&](const auto &pair) { return pair.first == priority && pair.second == item; });
    }
    int Count() const { return int(items.size()); }
    void Clear() { items.clear(); }
    // The next one first.
    const ItemMap &Items() const { return items; }

private:
    typename ItemMap::const_iterator First() const {
        if (items.empty())
            throw InvalidOperationError("The queue is empty");
        return items.begin();
    }

    ItemMap items;
};

// The last members that came, and no more than a limit of them.
template <typename T>
class LimitedQueue {
public:
    explicit LimitedQueue(size_t memberCountLimit) : memberCountLimit(memberCountLimit) {}

    void Enqueue(T member) {
        queue.push_back(std::move(member));
        if (queue.size() > memberCountLimit)
            queue.pop_front();
    }
    // The oldest one; an empty queue gives an empty one.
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

// Slots for records that are filled in place. One that is given up keeps its content for the next use, and with it the
// memory that it holds.
template <typename T>
class StructVector {
public:
    explicit StructVector(int32_t capacity = 0) : slots(size_t(capacity)) {}

    // All there are; the first Count() are in use.
    std::vector<T> &Items() { return slots; }
    int32_t Capacity() const { return int32_t(slots.size()); }
    int32_t Count() const { return size; }

    // The index of the slot that is now in use too.
    int32_t Add() {
        if (size == Capacity())
            slots.resize(std::max<size_t>(2, 2 * slots.size()));
        return size++;
    }
    // Gives up the last one. How many were in use before, so 0 when there was none.
    int32_t Remove() { return size > 0 ? size-- : 0; }
    int32_t Push() { return Add(); }
    int32_t Pop() { return Remove(); }
    void Clear() { size = 0; }
    // Frees the slots that are not in use.
    void Trim() { slots.resize(size_t(size)); }

private:
    std::vector<T> slots;
    int32_t size = 0;
};

}
