#pragma once

#include "Foundation/Types.h"

#include <algorithm>
#include <concepts>
#include <deque>
#include <functional>
#include <map>
#include <memory>

namespace Norvex {

// Keeps unused items for reuse, in a queue for each key. The pool has no size limit, and doesn't track items in use. An
// item is any kind of pointer to an object.
template <typename KeyType, typename Item>
class BaseObjectPool {
public:
    using Allocator = std::function<Item(const KeyType &key)>;

    // Without an allocator, new items are created by DefaultAllocator.
    explicit BaseObjectPool(Allocator defaultAllocator = {}) : defaultAllocator(std::move(defaultAllocator)) {}
    virtual ~BaseObjectPool() = default;

    // Returns the item that has been unused for longest, or creates one with the given allocator or the pool's own.
    Item Get(const KeyType &key, const Allocator &allocator = {}) {
        const auto queue = items.find(key);
        if (queue == items.end() || queue->second.empty())
            return Make(key, allocator);
        Item item = std::move(queue->second.front());
        queue->second.pop_front();
        return item;
    }
    // Returns an item to the pool. Overrides call ReturnToPool with the item's key.
    virtual void Release(Item item) = 0;

    // Creates items until the pool holds this number of unused ones.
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
    // Ignores an item that is already in the pool.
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

// Keeps unused objects of T and its subclasses. Each is reused only if exactly its class is requested. A class
// requested by Type must be described, unless there is an allocator.
template <typename T>
class ObjectPool final : public BaseObjectPool<const Type *, std::unique_ptr<T>> {
    using Base = BaseObjectPool<const Type *, std::unique_ptr<T>>;

public:
    using Base::Allocate;
    using Base::Base;
    using Base::Count;
    using Base::Get;
    using typename Base::Allocator;

    // Throws a CastError if the allocator creates an object of another class.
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
