#pragma once

#include <concepts>
#include <deque>
#include <map>
#include <memory>
#include <typeindex>

namespace Norvex {

// Keeps objects of several classes with one base for their next use. Who asks for a class gets exactly that one.
template <typename T>
class ObjectPool {
public:
    // The one that has been idle for longest, or a new one.
    template <std::derived_from<T> U = T>
    std::unique_ptr<U> Get() {
        std::deque<std::unique_ptr<T>> &queue = idle[typeid(U)];
        if (queue.empty())
            return std::make_unique<U>();
        std::unique_ptr<U> object(static_cast<U *>(queue.front().release()));
        queue.pop_front();
        return object;
    }
    void Release(std::unique_ptr<T> object) {
        const T &released = *object;
        idle[typeid(released)].push_back(std::move(object));
    }

    // Makes new ones until so many are idle.
    template <std::derived_from<T> U = T>
    void Allocate(size_t count) {
        while (Count<U>() < count)
            Release(std::make_unique<U>());
    }
    template <std::derived_from<T> U = T>
    size_t Count() const {
        const auto queue = idle.find(typeid(U));
        return queue == idle.end() ? 0 : queue->second.size();
    }
    void Clear() { idle.clear(); }

private:
    std::map<std::type_index, std::deque<std::unique_ptr<T>>> idle;
};

}
