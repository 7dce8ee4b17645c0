#pragma once

#include "CommonSdk/Collections/StorageDictionary.h"
#include "CommonSdk/Utils/JsonExtensions.h"

#include <any>

namespace Kelvane::CommonSdk {

// A first-in, first-out queue. Dequeue and Peek return T() if it is empty.
template <typename T>
class IQueue {
public:
    virtual ~IQueue() = default;

    virtual void Enqueue(T data) = 0;
    virtual T Dequeue() = 0;
    virtual T Peek() = 0;
    virtual void Clear() = 0;
};

// A queue that is stored as one JSON array in a storage dictionary. Every call reads the whole array, so this is for
// short queues. If the stored text is no such array, calls throw a FormatError until the queue is cleared.
template <typename T>
class StorageQueue : public IQueue<T> {
public:
    StorageQueue(std::shared_ptr<IStorageDictionary> storage, std::string queueId)
        : storage(std::move(storage)), queueId(std::move(queueId)) {}

    void Enqueue(T data) override {
        std::vector<T> items = Load();
        items.push_back(std::move(data));
        storage->Set(queueId, ToJson(items));
    }
    T Dequeue() override {
        std::vector<T> items = Load();
        if (items.empty())
            return T();
        T first = std::move(items.front());
        items.erase(items.begin());
        storage->Set(queueId, ToJson(items));
        return first;
    }
    T Peek() override {
        std::vector<T> items = Load();
        return items.empty() ? T() : T(std::move(items.front()));
    }
    void Clear() override { storage->Remove(queueId); }

private:
    std::vector<T> Load() const { return FromJson<std::vector<T>>(storage->TryGetValue(queueId).value_or("[]")); }

    const std::shared_ptr<IStorageDictionary> storage;
    const std::string queueId;
};

// Hands out queues by their id.
class IQueueCache {
public:
    virtual ~IQueueCache() = default;

    // Returns the same queue at every call; null if the queue was first requested with another type.
    template <typename T>
    std::shared_ptr<IQueue<T>> Get(const std::string &queueId) {
        using Queue = std::shared_ptr<IQueue<T>>;
        std::any &known = cache[queueId];
        if (!known.has_value())
            known = Queue(std::make_shared<StorageQueue<T>>(Storage(), queueId));
        const Queue *queue = std::any_cast<Queue>(&known);
        return queue ? *queue : nullptr;
    }

private:
    virtual std::shared_ptr<IStorageDictionary> Storage() const = 0;

    std::map<std::string, std::any> cache;
};

// Keeps all its queues in one storage dictionary.
class StorageQueueCache : public IQueueCache {
public:
    explicit StorageQueueCache(IStorageDictionaryFactory &storageDictionaryFactory)
        : storage(storageDictionaryFactory.Create("Kelvane.CommonSdk.Collections.StorageQueueCache")) {}

private:
    std::shared_ptr<IStorageDictionary> Storage() const override { return storage; }

    const std::shared_ptr<IStorageDictionary> storage;
};

}
