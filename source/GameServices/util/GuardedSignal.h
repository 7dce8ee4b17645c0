#pragma once

#include "Foundation/Signal.h"

#include <algorithm>
#include <vector>

namespace gs::util {

// An event whose handlers cannot disturb each other: what one throws goes to the owner, and the next is still called.
template <typename Owner, typename... Args>
class GuardedSignal {
public:
    using Handler = Delegate<void(Args...)>;

    void Add(Handler handler) {
        std::erase_if(handlers, [](const Handler &present) { return !present.IsLive(); });
        handlers.push_back(std::move(handler));
    }
    bool Remove(const Handler &handler) {
        const auto found = std::ranges::find(handlers, handler);
        if (found == handlers.end())
            return false;
        handlers.erase(found);
        return true;
    }

private:
    friend Owner;

    void Raise(const Delegate<void(const std::exception_ptr &)> &onError, Args... args) const {
        for (const Handler &handler : std::vector(handlers)) {
            try {
                handler(args...);
            } catch (...) {
                onError(std::current_exception());
            }
        }
    }

    std::vector<Handler> handlers;
};

}
