#pragma once

#include "Foundation/AddOnce.h"
#include "Foundation/Signal.h"

#include <algorithm>
#include <vector>

namespace PuzzleGame {

// An event of a block. Unlike a Signal, anybody may raise it. Clear() keeps the list's memory for the next block.
// Handlers can be added and removed during a raise; a new one is called from the next raise on.
template <typename... Args>
class Callbacks {
public:
    using Handler = Delegate<void(Args...)>;

    void Add(Handler handler) { entries.push_back({std::move(handler), false}); }
    // Adds a handler that is called only once.
    void AddOnce(Handler handler) { entries.push_back({std::move(handler), true}); }
    bool Remove(const Handler &handler) {
        const auto found = std::ranges::find(entries, handler, &Entry::handler);
        if (found == entries.end())
            return false;
        found->handler = nullptr;
        Sweep();
        return true;
    }
    bool Has(const Handler &handler) const { return std::ranges::count(entries, handler, &Entry::handler) > 0; }
    bool IsEmpty() const { return entries.empty(); }
    void Clear() {
        for (Entry &entry : entries)
            entry.handler = nullptr;
        Sweep();
    }

    void Raise(Args... args) {
        if (!entries.empty())
            RaiseAll(args...);
    }

private:
    struct Entry {
        Handler handler;
        bool isOnce;
    };

    void RaiseAll(Args... args) {
        ++depth;
        const struct Ending {
            Callbacks &callbacks;
            ~Ending() {
                --callbacks.depth;
                callbacks.Sweep();
            }
        } ending{*this};
        for (size_t i = 0, count = entries.size(); i < count; ++i) {
            // A copy, since a handler that is added during the call may move the list.
            const Handler handler = entries[i].handler;
            if (entries[i].isOnce)
                entries[i].handler = nullptr;
            handler.TryCall(args...);
        }
    }

    void Sweep() {
        if (depth == 0)
            std::erase_if(entries, [](const Entry &entry) { return !entry.handler.IsLive(); });
    }

    std::vector<Entry> entries;
    int depth = 0;
};

}
