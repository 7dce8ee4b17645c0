#include "Foundation/Signal.h"

#include <vector>

namespace Foundation {

// --- Delegates ---

bool AnyDelegate::IsSame(const AnyDelegate &other) const {
    return held.function == other.held.function && held.closure == other.held.closure && held.mark == other.held.mark &&
           std::memcmp(held.storage, other.held.storage, sizeof held.storage) == 0;
}

void AnyDelegate::BindTo(const Target *target) noexcept {
    if (target)
        held.mark = LifeMark(*target);
    held.isBound = true;
}

void AnyDelegate::Release() noexcept {
    if (held.closure->holders.fetch_sub(1, std::memory_order_acq_rel) == 1)
        held.closure->free(held.closure);
}

// --- Signals ---

// While a Walk goes on, entries neither move nor vanish: a removal only marks its entry. If the list outgrows its
// memory, the old block is freed after the last walk, since handlers in it may be running.
struct AnySignal::State {
    struct Entry {
        AnyDelegate handler;
        uint32_t number;
        // The number of this removal among all removals, from 1; 0 while the handler is subscribed.
        uint32_t removedAt = 0;
    };

    std::vector<Entry> entries;
    std::vector<std::vector<Entry>> outgrown;
    uint32_t lastNumber = 0;
    uint32_t removals = 0;
    int walks = 0;
    // Whether there is something to free, such as removed entries. That waits until no handlers are being called.
    bool needsSweep = false;
    bool hasOwner = true;

    void Add(Entry entry) {
        if (walks > 0 && entries.size() == entries.capacity()) {
            std::vector<Entry> larger;
            larger.reserve(entries.size() * 2 + 1);
            larger = entries;
            outgrown.push_back(std::exchange(entries, std::move(larger)));
            needsSweep = true;
        }
        entries.push_back(std::move(entry));
    }
    // The subscribed handler that was added last and meets the condition, or null.
    template <typename Condition>
    Entry *FindLast(Condition condition) {
        for (size_t i = entries.size(); i-- > 0;)
            if (entries[i].removedAt == 0 && condition(entries[i]))
                return &entries[i];
        return nullptr;
    }
    bool Remove(Entry *entry) {
        if (!entry)
            return false;
        entry->removedAt = ++removals;
        needsSweep = true;
        SweepIfIdle();
        return true;
    }
    void SweepIfIdle() {
        if (walks > 0 || !needsSweep)
            return;
        if (!hasOwner) {
            delete this;
            return;
        }
        needsSweep = false;
        // These lists are destroyed only at the end, since objects that the handlers hold may use this signal while
        // they are being freed.
        const std::vector<std::vector<Entry>> replaced = std::move(outgrown);
        std::vector<Entry> removed;
        auto kept = entries.begin();
        for (Entry &entry : entries) {
            if (entry.removedAt || !entry.handler.IsLive())
                removed.push_back(std::move(entry));
            else if (&*kept++ != &entry)
                kept[-1] = std::move(entry);
        }
        entries.erase(kept, entries.end());
    }
};

AnySignal::Walk::Walk(State &state, Order order)
    : state(state), order(order), start(state.removals), count(state.entries.size()) {
    ++state.walks;
}

AnySignal::Walk::~Walk() {
    --state.walks;
    state.SweepIfIdle();
}

const AnyDelegate *AnySignal::Walk::Next() {
    while (called < count && state.hasOwner) {
        const size_t next = called++;
        const State::Entry &entry = state.entries[order == Order::NewestFirst ? count - 1 - next : next];
        if (entry.removedAt != 0 && (order != Order::OldestFirst || entry.removedAt <= start))
            continue;
        if (entry.handler.IsLive())
            return &entry.handler;
        state.needsSweep = true;
    }
    return nullptr;
}

void AnySignal::End() {
    state->hasOwner = false;
    state->needsSweep = true;
    state->SweepIfIdle();
}

Connection AnySignal::AddHandler(const AnyDelegate &handler) {
    if (!state)
        state = new State;
    state->Add({handler, ++state->lastNumber});
    return {state->lastNumber};
}

void AnySignal::AddHandlersOf(const AnySignal &other) {
    if (other.state)
        for (const State::Entry &entry : other.state->entries)
            if (entry.removedAt == 0)
                AddHandler(entry.handler);
}

bool AnySignal::RemoveHandler(const AnyDelegate &handler) {
    return state &&
           state->Remove(state->FindLast([&](const State::Entry &each) { return each.handler.IsSame(handler); }));
}

bool AnySignal::Remove(Connection connection) {
    return state &&
           state->Remove(state->FindLast([&](const State::Entry &each) { return each.number == connection.number; }));
}

bool AnySignal::HasHandler(const AnyDelegate &handler) const {
    return state && state->FindLast([&](const State::Entry &each) { return each.handler.IsSame(handler); });
}

void AnySignal::Clear() {
    if (!state)
        return;
    for (State::Entry &entry : state->entries)
        if (entry.removedAt == 0)
            entry.removedAt = ++state->removals;
    state->needsSweep = true;
    state->SweepIfIdle();
}

int AnySignal::Count() const {
    int count = 0;
    if (state)
        for (const State::Entry &entry : state->entries)
            count += entry.removedAt == 0 && entry.handler.IsLive();
    return count;
}

}
