#pragma once

#include <type_traits>
#include <utility>

namespace Kelvane::CommonSdk {

// Holds a reference, or a default while that is null. Despite the name of this class, all threads share the reference.
template <typename T>
class ThreadLocal {
    static_assert(!std::is_arithmetic_v<T>, "Type of ThreadLocal must be nullable.");

public:
    explicit ThreadLocal(T defaultValue = T()) : DefaultValue(std::move(defaultValue)) {}

    const T &Get() const { return value ? value : DefaultValue; }
    void Set(T newValue) { value = std::move(newValue); }
    void Remove() { value = T(); }

    T DefaultValue;

private:
    T value{};
};

}
