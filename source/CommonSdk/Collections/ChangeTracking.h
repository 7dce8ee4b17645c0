#pragma once

#include "CommonSdk/Collections/CollectionConverter.h"
#include "CommonSdk/Collections/CopyItems.h"
#include "CommonSdk/Utils/SharedSignal.h"

#include <map>
#include <ranges>

// Collections that raise Changed after every call that may have changed them, and whenever an item held by a
// std::shared_ptr raises its own, so a change deep in a tree reaches its root. An item that was stored twice raises it
// twice. Removed items no longer raise it; those that Set replaced still do.
namespace Kelvane::CommonSdk {

class IChangedEvent {
public:
    virtual ~IChangedEvent() = default;

    // Raised with this object as the sender, even if the change lies deeper in the tree.
    SharedSignal<IChangedEvent, IChangedEvent &> Changed;

protected:
    void RaiseChangedEvent() { Changed.Raise(*this); }
};

// Wraps a standard collection of the type Container, which other code may share.
template <typename Container>
class AbstractChangeTrackingCollection : public IChangedEvent, public Target {
public:
    const Container &Wrapped() const { return *wrapped; }
    size_t Count() const { return wrapped->size(); }
    auto begin() const { return wrapped->cbegin(); }
    auto end() const { return wrapped->cend(); }
    bool Contains(const typename Container::value_type &item) const { return std::find(begin(), end(), item) != end(); }
    template <typename Item>
    void CopyTo(std::span<Item> array, size_t index) const {
        CopyItems(*wrapped, Count(), array, index);
    }
    static constexpr bool IsReadOnly() { return false; }

    void Clear() {
        for (const auto &item : Items())
            RemoveEventPropagation(item);
        wrapped->clear();
        RaiseChangedEvent();
    }

protected:
    explicit AbstractChangeTrackingCollection(std::shared_ptr<Container> container) : wrapped(std::move(container)) {
        for (const auto &item : Items())
            AddEventPropagation(item);
    }

    void AddEventPropagation(const auto &item) {
        if (IChangedEvent *source = AsChangedEvent(item))
            source->Changed.Add(Delegate(this, &AbstractChangeTrackingCollection::OnChangedEvent));
    }
    void RemoveEventPropagation(const auto &item) {
        if (IChangedEvent *source = AsChangedEvent(item))
            source->Changed.Remove(Delegate(this, &AbstractChangeTrackingCollection::OnChangedEvent));
    }
    void OnStored(const auto &item) {
        AddEventPropagation(item);
        RaiseChangedEvent();
    }
    void OnRemoved(const auto &item) {
        RemoveEventPropagation(item);
        RaiseChangedEvent();
    }

    const std::shared_ptr<Container> wrapped;

private:
    auto Items() const {
        if constexpr (requires { typename Container::mapped_type; })
            return std::views::values(*wrapped);
        else
            return std::views::all(*wrapped);
    }
    static IChangedEvent *AsChangedEvent(const auto &item) {
        if constexpr (requires { dynamic_cast<IChangedEvent *>(item.get()); })
            return dynamic_cast<IChangedEvent *>(item.get());
        else
            return nullptr;
    }
    void OnChangedEvent(IChangedEvent &) { RaiseChangedEvent(); }
};

// A list that raises Changed. An index outside the list throws an OutOfRangeError, and nothing changes.
template <typename T>
class ChangeTrackingList : public AbstractChangeTrackingCollection<std::vector<T>> {
public:
    using Plain = std::vector<T>;

    explicit ChangeTrackingList(std::shared_ptr<Plain> list = std::make_shared<Plain>())
        : AbstractChangeTrackingCollection<Plain>(std::move(list)) {}

    const T &operator[](size_t index) const { return *At(index, this->Count()); }
    // Returns -1 if the item is missing.
    int32_t IndexOf(const T &item) const {
        const auto found = std::ranges::find(*this, item);
        return found == this->end() ? -1 : int32_t(found - this->begin());
    }

    void Add(T item) { Insert(this->Count(), std::move(item)); }
    void Insert(size_t index, T item) {
        this->OnStored(*this->wrapped->insert(At(index, this->Count() + 1), std::move(item)));
    }
    void Set(size_t index, T item) { this->OnStored(*At(index, this->Count()) = std::move(item)); }
    void RemoveAt(size_t index) {
        const auto place = At(index, this->Count());
        const T item = std::move(*place);
        this->wrapped->erase(place);
        this->OnRemoved(item);
    }
    // Raises Changed even if the item is missing.
    bool Remove(const T &item) {
        const int32_t index = IndexOf(item);
        if (index < 0)
            this->OnRemoved(item);
        else
            RemoveAt(size_t(index));
        return index >= 0;
    }

private:
    auto At(size_t index, size_t limit) const {
        if (index >= limit)
            throw OutOfRangeError("The index lies outside the list");
        return this->wrapped->begin() + ptrdiff_t(index);
    }
};

template <typename K, typename V>
class ChangeTrackingDictionary : public AbstractChangeTrackingCollection<std::map<K, V>> {
public:
    using Plain = std::map<K, V>;
    using Pair = typename Plain::value_type;

    explicit ChangeTrackingDictionary(std::shared_ptr<Plain> dictionary = std::make_shared<Plain>())
        : AbstractChangeTrackingCollection<Plain>(std::move(dictionary)) {}

    // Throws a MissingKeyError if the key is missing.
    const V &operator[](const K &key) const {
        if (const V *value = TryGetValue(key))
            return *value;
        throw MissingKeyError("The key is not in the dictionary");
    }
    // Returns null if the key is missing.
    const V *TryGetValue(const K &key) const {
        const auto found = this->wrapped->find(key);
        return found == this->wrapped->end() ? nullptr : &found->second;
    }
    bool ContainsKey(const K &key) const { return this->wrapped->contains(key); }
    auto Keys() const { return std::views::keys(this->Wrapped()); }
    auto Values() const { return std::views::values(this->Wrapped()); }

    // Throws a DuplicateKeyError if there is such a key already.
    void Add(K key, V value) { this->OnStored(Insert({std::move(key), std::move(value)})); }
    void Set(K key, V value) {
        this->OnStored(this->wrapped->insert_or_assign(std::move(key), std::move(value)).first->second);
    }
    // Raises Changed only if the key was there.
    bool Remove(const K &key) {
        const auto removed = this->wrapped->extract(key);
        if (removed)
            this->OnRemoved(removed.mapped());
        return !removed.empty();
    }

    // These two always raise Changed. Unlike the overloads above, they don't connect or disconnect the value's own
    // Changed signal.
    void Add(Pair pair) {
        Insert(std::move(pair));
        this->RaiseChangedEvent();
    }
    bool Remove(const Pair &pair) {
        const bool isPresent = this->Contains(pair);
        if (isPresent)
            this->wrapped->erase(this->wrapped->find(pair.first));
        this->RaiseChangedEvent();
        return isPresent;
    }

private:
    const V &Insert(Pair pair) {
        const auto [entry, isNew] = this->wrapped->insert(std::move(pair));
        if (!isNew)
            throw DuplicateKeyError("The key is in the dictionary already");
        return entry->second;
    }
};

// Lets CollectionConverter read and write a change-tracking collection as the plain list or dictionary within.
template <typename Collection>
struct ChangeTrackingConverter {
    using Field = std::shared_ptr<Collection>;
    using Plain = typename Collection::Plain;

    static const Plain *Unwrap(const Field &collection) { return collection ? &collection->Wrapped() : nullptr; }
    static Field Wrap(Plain plain) { return std::make_shared<Collection>(std::make_shared<Plain>(std::move(plain))); }
};
template <typename K, typename V>
struct ChangeTrackingDictionaryConverter : ChangeTrackingConverter<ChangeTrackingDictionary<K, V>> {};
template <typename T>
struct ChangeTrackingListConverter : ChangeTrackingConverter<ChangeTrackingList<T>> {
    // Reads a single text as a list of that text.
    static Value Tolerate(const Value &json)
        requires std::same_as<T, std::string>
    {
        return json.IsText() ? Value(List{json}) : json;
    }
};

}

template <typename T>
struct Foundation::Detail::FieldKind<std::shared_ptr<Kelvane::CommonSdk::ChangeTrackingList<T>>>
    : Kelvane::CommonSdk::CollectionConverter<Kelvane::CommonSdk::ChangeTrackingListConverter<T>>::Kind {};
template <typename K, typename V>
struct Foundation::Detail::FieldKind<std::shared_ptr<Kelvane::CommonSdk::ChangeTrackingDictionary<K, V>>>
    : Kelvane::CommonSdk::CollectionConverter<Kelvane::CommonSdk::ChangeTrackingDictionaryConverter<K, V>>::Kind {};
