#pragma once

#include <deque>
#include <functional>
#include <memory>

namespace Norvex {

// Objects that a pool resets when they are returned.
class IPoolable {
public:
    virtual ~IPoolable() = default;
    virtual void Reset() = 0;
};

// Keeps unused objects for reuse, since creating them is expensive. The pool has no size limit.
template <typename T>
class SimplePool {
public:
    using Allocator = std::function<std::unique_ptr<T>()>;

    explicit SimplePool(Allocator allocator = [] { return std::make_unique<T>(); }) : allocator(std::move(allocator)) {}

    // Returns the object that has been unused for longest, or creates one.
    std::unique_ptr<T> Rent() {
        if (idle.empty())
            return allocator();
        std::unique_ptr<T> object = std::move(idle.front());
        idle.pop_front();
        return object;
    }
    // Resets the object if it is an IPoolable or has a function Reset().
    void Return(std::unique_ptr<T> object) {
        if constexpr (requires { object->Reset(); })
            object->Reset();
        else if constexpr (std::is_polymorphic_v<T>)
            if (auto *poolable = dynamic_cast<IPoolable *>(object.get()))
                poolable->Reset();
        idle.push_back(std::move(object));
    }

    // Creates objects in advance, up to this number.
    void WarmCache(size_t count) {
        while (idle.size() < count)
            idle.push_back(allocator());
    }
    // Destroys the oldest unused objects until only this number is left.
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
