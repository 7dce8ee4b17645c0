#pragma once

#include "Foundation/Errors.h"

#include <atomic>
#include <functional>
#include <mutex>
#include <optional>
#include <utility>

namespace Kelvane::CommonSdk {

// A value that is made when it is first read, once for all threads. If making it throws, the next read tries again.
template <typename T>
class Lazy {
public:
    explicit Lazy(std::function<T()> createValue) : createValue(std::move(createValue)) {
        if (!this->createValue)
            throw ArgumentMissingError("createValue");
    }

    const T &Value() const {
        if (!isValueCreated.load(std::memory_order_acquire)) {
            const std::lock_guard lock(mutex);
            if (!value) {
                value.emplace(createValue());
                isValueCreated.store(true, std::memory_order_release);
            }
        }
        return *value;
    }
    bool IsValueCreated() const { return isValueCreated.load(std::memory_order_acquire); }

private:
    std::function<T()> createValue;
    mutable std::mutex mutex;
    mutable std::atomic<bool> isValueCreated = false;
    mutable std::optional<T> value;
};

}
