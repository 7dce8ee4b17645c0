#pragma once

#include <deque>
#include <functional>
#include <memory>

namespace Norvex {

// What a pool resets when it comes back.
class IPoolable {
public:
    virtual ~IPoolable() = default;
    virtual void Reset() = 0;
};

// Keeps objects for their next use, where making them anew would cost too much. It has no limit.
template <typename T>
class SimplePool {
public:
    using Allocator = std::function<std::unique_ptr<T>()>;

    explicit SimplePool(Allocator allocator = [] { return std::make_unique<T>(); }) : allocator(std::move(allocator)) {}

    // The one that has been idle for longest, or a new one.
    std::unique_ptr<T> Rent() {
        if (idle.empty())
            return allocator();
        std::unique_ptr<T> object = std::move(idle.front());
        idle.pop_front();
        return object;
    }
    // It is reset if it is an IPoolable, or T has a function Reset().
    void Return(std::unique_ptr<T> object) {
        if constexpr (requires { object->Reset(); })
            object->Reset();
        else if constexpr (std::is_polymorphic_v<T>)
            if (auto *poolable = dynamic_cast<IPoolable *>(object.get()))
                poolable->Reset();
        idle.push_back(std::move(object));
    }

    // Makes so many ready in advance.
    void WarmCache(size_t count) {
        while (idle.size() < count)
            idle.push_back(allocator());
    }
    // Lets go of the oldest until no more than so many are idle.
    void TrimCache(size_t count) {
        while (idle.size() > count)
            idle.pop_front();
    }
    size_t PooledObjectsCount() const { return idle.size(); }

private:
    Allocator allocator;
    std::deque<std::unique_ptr<T>> idle;
};

}
