#pragma once

#include "Foundation/Signal.h"

#include <algorithm>
#include <memory>
#include <mutex>
#include <vector>

namespace Kelvane::CommonSdk {

// An event that any thread may subscribe to; only its owner raises it. Only handlers that were subscribed when it was
// raised are called. Where one thread is enough, use the cheaper Foundation::Signal.
template <typename Owner, typename... Args>
class SharedSignal {
public:
    using Handler = Delegate<void(Args...)>;

    void Add(Handler handler) {
        std::lock_guard lock(mutex);
        std::vector<Handler> changed;
        for (const Handler &present : *handlers) {
            if (present.IsLive())
                changed.push_back(present);
        }
        changed.push_back(std::move(handler));
        handlers = std::make_shared<const std::vector<Handler>>(std::move(changed));
    }
    // Removes the handler. If it was added several times, only the last addition is removed. Returns false if there is
    // none.
    bool Remove(const Handler &handler) {
        std::lock_guard lock(mutex);
        const auto found = std::find(handlers->rbegin(), handlers->rend(), handler);
        if (found == handlers->rend())
            return false;
        std::vector<Handler> changed = *handlers;
        changed.erase(changed.begin() + (handlers->rend() - found - 1));
        handlers = std::make_shared<const std::vector<Handler>>(std::move(changed));
        return true;
    }

private:
    friend Owner;

    void Raise(Args... args) const {
        std::unique_lock lock(mutex);
        const std::shared_ptr<const std::vector<Handler>> present = handlers;
        lock.unlock();
        for (const Handler &handler : *present)
            handler(args...);
    }

    mutable std::mutex mutex;
    std::shared_ptr<const std::vector<Handler>> handlers = std::make_shared<const std::vector<Handler>>();
};

}
