/*
 * Keeps a signal's handlers in a list that they may change while they are being called. The first
 * Add makes the state; each raise then opens a Walk on it, and the end of the last walk sweeps out
 * what was removed meanwhile. The state is deleted by the signal's destructor or, during a raise,
 * by the last walk to end. No lock guards any of this.
 */
#pragma once

#include "Foundation/Signal.h"

#include <vector>

namespace Foundation {

template <typename Owner, typename... Args>
struct Signal<Owner, Args...>::Entry {
    Handler handler;
    // Counts from 1, so that a default Connection, with 0, matches no entry.
    uint32_t number;
    // The removal's turn in the order of removals; 0 while the handler is subscribed.
    uint32_t removedAt = 0;
};

// While any walk goes on, entries neither move nor vanish: a removal only marks its entry, and a list that outgrows its
// memory leaves the old block, in which handlers are running, to be freed after the last walk.
template <typename Owner, typename... Args>
struct Signal<Owner, Args...>::State {
    std::vector<Entry> entries;
    std::vector<std::vector<Entry>> outgrown;
    uint32_t lastNumber = 0;
    uint32_t removals = 0;
    int walks = 0;
    // Whether there is something to tidy up once no walk goes on.
    bool needsSweep = false;
    bool hasOwner = true;

    void Add(Entry entry) {
        if (walks > 0 && entries.size() == entries.capacity()) {
            std::vector<Entry> larger;
            // The entries are copied rather than moved, since handlers in the old block may be
            // running. The reserved space survives the assignment: a full list of 4 gets room for
            // 9.
            larger.reserve(entries.size() * 2 + 1);
            larger = entries;
            outgrown.push_back(std::exchange(entries, std::move(larger)));
            needsSweep = true;
        }
        entries.push_back(std::move(entry));
    }
    void Remove(Entry &entry) {
        entry.removedAt = ++removals;
        needsSweep = true;
        SweepIfIdle();
    }
    // This may delete the state, so neither the callers nor the methods above may touch it
    // afterwards.
    void SweepIfIdle() {
        if (walks > 0 || !needsSweep)
            return;
        if (!hasOwner) {
            delete this;
            return;
        }
        needsSweep = false;
        // What the handlers hold may itself use this signal while it is being freed.
        const std::vector<std::vector<Entry>> replaced = std::move(outgrown);
        // Destroyed when the function ends, after the erase, so by then the list is whole again.
        std::vector<Entry> removed;
        auto kept = entries.begin();
        // With A, a removed B and C, A stays in place, B goes to the removed list, and C moves
        // into B's slot, which kept has just passed.
        for (Entry &entry : entries) {
            if (entry.removedAt || !entry.handler.IsLive())
                removed.push_back(std::move(entry));
            else if (&*kept++ != &entry)
                kept[-1] = std::move(entry);
        }
        entries.erase(kept, entries.end());
    }
};

template <typename Owner, typename... Args>
struct Signal<Owner, Args...>::Walk {
    explicit Walk(State &state) : state(state), start(state.removals) { ++state.walks; }
    ~Walk() {
        --state.walks;
        state.SweepIfIdle();
    }

    template <bool callsRemoved = false>
    void Call(size_t index, Args &...args) {
        if (!state.hasOwner)
            return;
        // Looked up anew for each call, since an earlier handler may have moved the list to a
        // larger block.
        const Entry &entry = state.entries[index];
        // If start is 5, an entry with removal number 6 was still subscribed when this raise
        // began, so Raise calls it; number 5 was already gone.
        if (entry.removedAt == 0 || (callsRemoved && entry.removedAt > start))
            state.needsSweep |= !entry.handler.TryCall(args...);
    }

    State &state;
    uint32_t start;
};

template <typename Owner, typename... Args>
Signal<Owner, Args...>::~Signal() {
    if (!state)
        return;
    state->hasOwner = false;
    state->needsSweep = true;
    state->SweepIfIdle();
}

template <typename Owner, typename... Args>
Connection Signal<Owner, Args...>::Add(Handler handler) {
    if (!state)
        state = new State;
    state->Add({std::move(handler), ++state->lastNumber});
    return {state->lastNumber};
}

template <typename Owner, typename... Args>
bool Signal<Owner, Args...>::Remove(const Handler &handler) {
    for (size_t i = state ? state->entries.size() : 0; i-- > 0;) {
        if (Entry &entry = state->entries[i]; entry.removedAt == 0 && entry.handler == handler) {
            state->Remove(entry);
            return true;
        }
    }
    return false;
}

template <typename Owner, typename... Args>
bool Signal<Owner, Args...>::Remove(Connection connection) {
    for (size_t i = state ? state->entries.size() : 0; i-- > 0;) {
        if (Entry &entry = state->entries[i]; entry.removedAt == 0 && entry.number == connection.number) {
            state->Remove(entry);
            return true;
        }
    }
    return false;
}

template <typename Owner, typename... Args>
void Signal<Owner, Args...>::Clear() {
    if (!state)
        return;
    // Marks everything first and sweeps once, so that no handler is freed while the loop still
    // goes through the list.
    for (Entry &entry : state->entries) {
        if (entry.removedAt == 0)
            entry.removedAt = ++state->removals;
    }
    state->needsSweep = true;
    state->SweepIfIdle();
}

template <typename Owner, typename... Args>
bool Signal<Owner, Args...>::Has(const Handler &handler) const {
    for (size_t i = state ? state->entries.size() : 0; i-- > 0;) {
        // A handler whose target was destroyed is still found here until a sweep drops it, whereas
        // Count leaves it out.
        if (const Entry &entry = state->entries[i]; entry.removedAt == 0 && entry.handler == handler)
            return true;
    }
    return false;
}

template <typename Owner, typename... Args>
int Signal<Owner, Args...>::Count() const {
    int count = 0;
    for (size_t i = state ? state->entries.size() : 0; i-- > 0;)
        count += state->entries[i].removedAt == 0 && state->entries[i].handler.IsLive();
    return count;
}

template <typename Owner, typename... Args>
void Signal<Owner, Args...>::Raise(Args... args) const {
    if (!state)
        return;
    Walk walk(*state);
    // The count is fixed at the start, so handlers added during this raise wait for the next one.
    for (size_t i = 0, count = walk.state.entries.size(); i < count; ++i)
        walk.template Call<true>(i, args...);
}

template <typename Owner, typename... Args>
void Signal<Owner, Args...>::RaisePresent(Args... args) const {
    if (!state)
        return;
    Walk walk(*state);
    for (size_t i = 0, count = walk.state.entries.size(); i < count; ++i)
        walk.Call(i, args...);
}

template <typename Owner, typename... Args>
void Signal<Owner, Args...>::RaiseNewestFirst(Args... args) const {
    if (!state)
        return;
    Walk walk(*state);
    // Additions go to the end, behind the starting index, so this order doesn't reach them either.
    for (size_t i = walk.state.entries.size(); i-- > 0;)
        walk.Call(i, args...);
}

}
