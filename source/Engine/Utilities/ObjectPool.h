#pragma once

#include "Foundation/Types.h"

#include <algorithm>
#include <concepts>
#include <deque>
#include <functional>
#include <map>
#include <memory>

namespace Norvex {

// Keeps items for their next use, in a queue for each key. It has no limit, and doesn't know what it has handed out. An
// item is what holds an object: a pointer of any kind.
template <typename KeyType, typename Item>
class BaseObjectPool {
public:
    using Allocator = std::function<Item(const KeyType &key)>;

    // Without one, DefaultAllocator makes what is missing.
    explicit BaseObjectPool(Allocator defaultAllocator = {}) : defaultAllocator(std::move(defaultAllocator)) {}
    virtual ~BaseObjectPool() = default;

    // The one that has been idle for longest, or a new one, which an allocator given here makes in place of the pool's.
    Item Get(const KeyType &key, const Allocator &allocator = {}) {
        const auto queue = items.find(key);
        if (queue == items.end() || queue->second.empty())
            return Make(key, allocator);
        Item item = std::move(queue->second.front());
        queue->second.pop_front();
        return item;
    }
    // The derived class knows its key.
    virtual void Release(Item item) = 0;

    // Makes new ones until so many are idle.
    void Allocate(const KeyType &key, size_t count, const Allocator &allocator = {}) {
        for (size_t i = Count(key); i < count; ++i)
            Release(Make(key, allocator));
    }
    size_t Count(const KeyType &key) const {
        const auto queue = items.find(key);
        return queue == items.end() ? 0 : queue->second.size();
    }
    virtual void Clear() { items.clear(); }

protected:
    virtual Item DefaultAllocator(const KeyType &key) = 0;
    bool HasOwnAllocator() const { return bool(defaultAllocator); }
    // One that is idle already stays where it is.
    void ReturnToPool(const KeyType &key, Item item) {
        std::deque<Item> &queue = items[key];
        if (std::ranges::find(queue, item) == queue.end())
            queue.push_back(std::move(item));
    }

private:
    Item Make(const KeyType &key, const Allocator &allocator) {
        if (allocator)
            return allocator(key);
        return defaultAllocator ? defaultAllocator(key) : DefaultAllocator(key);
    }

    Allocator defaultAllocator;
    std::map<KeyType, std::deque<Item>> items;
};

// Keeps objects of several classes with one base. Who asks for a class gets exactly that one. A class that is asked for
// by its Type must be described, unless an allocator makes it.
template <typename T>
class ObjectPool final : public BaseObjectPool<const Type *, std::unique_ptr<T>> {
    using Base = BaseObjectPool<const Type *, std::unique_ptr<T>>;

public:
    using Base::Allocate;
    using Base::Base;
    using Base::Count;
    using Base::Get;
    using typename Base::Allocator;

    // An allocator that makes another class is a CastError.
    template <std::derived_from<T> U = T>
    std::unique_ptr<U> Get(const Allocator &allocator = {}) {
        std::unique_ptr<T> object = Get(&Type::Of<U>(), AllocatorFor<U>(allocator));
        if constexpr (std::is_polymorphic_v<T>)
            if (!dynamic_cast<U *>(object.get()))
                throw CastError("The pool has made no " + Type::Of<U>().FullName());
        return std::unique_ptr<U>(static_cast<U *>(object.release()));
    }
    void Release(std::unique_ptr<T> object) override {
        const Type *type = &Type::OfObject(*object);
        this->ReturnToPool(type, std::move(object));
    }

    template <std::derived_from<T> U = T>
    void Allocate(size_t count, const Allocator &allocator = {}) {
        Allocate(&Type::Of<U>(), count, AllocatorFor<U>(allocator));
    }
    template <std::derived_from<T> U = T>
    size_t Count() const {
        return Count(&Type::Of<U>());
    }

private:
    std::unique_ptr<T> DefaultAllocator(const Type *const &type) override { return std::unique_ptr<T>(type->New<T>()); }
    template <typename U>
    Allocator AllocatorFor(const Allocator &given) const {
        if constexpr (std::default_initializable<U>)
            if (!given && !this->HasOwnAllocator())
                return [](const Type *) { return std::make_unique<U>(); };
        return given;
    }
};

}
