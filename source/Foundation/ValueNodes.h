#pragma once

// The inline half of Value.h: how values lie in memory, and the operations that have to be fast.

#include "Foundation/Value.h"

#include <atomic>
#include <bit>
#include <concepts>
#include <iterator>

namespace Foundation {

namespace Detail {

static_assert(std::endian::native == std::endian::little, "short texts are packed into words");

// The content of a value that doesn't fit in place.
struct Node {
    explicit Node(ValueKind kind) : kind(kind) {}
    bool IsContainer() const { return kind == ValueKind::List || kind == ValueKind::Dictionary; }

    uint32_t count = 1;
    const ValueKind kind;
};

// The characters follow the node.
struct TextNode : Node {
    explicit TextNode(size_t length) : Node(ValueKind::Text), length(length) {}
    char *Characters() { return reinterpret_cast<char *>(this + 1); }

    const size_t length;
};

inline size_t GrownCapacity(size_t capacity) { return capacity == 0 ? 4 : capacity * 2; }

struct ContainerNode : Node {
    using Node::Node;

    union {
        // Counts the changes that make iterators invalid.
        uint64_t version = 0;
        // Links the containers that wait to be freed or filled, so that deep trees need neither recursion nor memory.
        ContainerNode *nextWaiting;
    };
};

struct ListNode : ContainerNode {
    ListNode() : ContainerNode(ValueKind::List) {}

    void Reserve(size_t wanted);

    uint32_t size = 0;
    uint32_t capacity = 0;
    Value *items = nullptr;
};

// A text prepared for look-ups. For up to 14 bytes, `low` and `high` hold the same 16 bytes as a Value with this text,
// so comparing them compares the texts. For a longer text, `high` only tells that it is long, and `low` is 0.
struct Key {
    explicit Key(std::string_view text);
    bool IsLong() const { return text.size() > Value::MaxShortText; }

    const std::string_view text;
    uint64_t low = 0;
    uint64_t high;
    uint32_t hash;
};

struct DictionaryEntry {
    bool Has(const Key &wanted) const;

    // Null while the slot is free.
    Value key;
    Value value;
    uint32_t hash;
    // The position of the next entry in the same bucket, or of the next free slot; 0 for none.
    uint32_t next;
};

// The memory of a dictionary: its entries in the order of their slots, followed by its buckets in the same block. A
// small dictionary has no buckets: its entries are found by comparing hashes one by one. Positions count from 1, so
// that 0 is none.
struct DictionaryNode : ContainerNode {
    DictionaryNode() : ContainerNode(ValueKind::Dictionary) {}

    uint32_t *Buckets() const { return reinterpret_cast<uint32_t *>(entries + capacity); }
    uint32_t Count() const { return used - freeCount; }
    DictionaryEntry *Find(const Key &key) const;
    // The key must be new.
    Value &Insert(const Key &key);
    void Remove(DictionaryEntry &entry);
    void Reserve(size_t wanted);
    // Allocates the block for this many entries.
    void Allocate(size_t wanted);
    // Needed after Allocate, once the entries are in place.
    void FillBuckets();
    size_t BlockSize() const {
        return capacity * sizeof(DictionaryEntry) + (bucketMask ? (bucketMask + size_t(1)) * sizeof(uint32_t) : 0);
    }

    // The number of slots that were ever taken, including those that are free again.
    uint32_t used = 0;
    uint32_t freeCount = 0;
    uint32_t firstFree = 0;
    uint32_t capacity = 0;
    uint32_t bucketMask = 0;
    DictionaryEntry *entries = nullptr;
};

// An object held by shared_ptr. `object` and `type` are those of the whole object, even if the pointer named a base
// class.
struct SharedObject {
    std::shared_ptr<void> holder;
    void *object;
    const std::type_info *type;
    bool isReadOnly;
};

// How Value handles boxed objects of one type.
struct BoxType {
    const std::type_info *type;
    void (*destroy)(BoxNode *box);
    bool (*isSame)(const BoxNode *a, const BoxNode *b);
    // Returns the object that a boxed shared_ptr holds. Null for boxes of other types.
    SharedObject (*share)(const BoxNode *box);
};

struct BoxNode : Node {
    explicit BoxNode(const BoxType &type) : Node(ValueKind::Object), type(type) {}
    const BoxType &type;
};

template <typename T>
concept CanBeNone = requires(const T &object) {
    { object == nullptr } -> std::convertible_to<bool>;
};

template <typename T>
struct Boxed : BoxNode {
    template <typename From>
    explicit Boxed(From &&object) : BoxNode(Type), object(std::forward<From>(object)) {}

    static const T &Of(const BoxNode *box) { return static_cast<const Boxed *>(box)->object; }
    static void Destroy(BoxNode *box) { delete static_cast<Boxed *>(box); }
    // Boxed references are the same if they lead to the same object. A boxed record is only the same as itself.
    static bool IsSame(const BoxNode *a, const BoxNode *b) {
        if constexpr (CanBeNone<T> && requires { Of(a) == Of(b); })
            return Of(a) == Of(b);
        else
            return a == b;
    }

    static const BoxType Type;
    T object;
};

template <typename T>
inline constexpr SharedObject (*ShareOf)(const BoxNode *) = nullptr;
template <typename T>
inline constexpr SharedObject (*ShareOf<std::shared_ptr<T>>)(const BoxNode *) = [](const BoxNode *box) {
    auto shared = std::const_pointer_cast<std::remove_const_t<T>>(Boxed<std::shared_ptr<T>>::Of(box));
    void *object = shared.get();
    const std::type_info *type = &typeid(T);
    if constexpr (std::is_polymorphic_v<T>) {
        object = dynamic_cast<void *>(shared.get());
        type = &typeid(*shared.get());
    }
    return SharedObject{std::move(shared), object, type, std::is_const_v<T>};
};

template <typename T>
const BoxType Boxed<T>::Type{&typeid(T), &Destroy, &IsSame, ShareOf<T>};

void Free(Node *node) noexcept;

// Only texts and boxes are counted atomically: a tree and its clone share them, perhaps on two threads. Containers
// belong to one thread.
inline void Retain(Node *node) noexcept {
    if (node->IsContainer())
        ++node->count;
    else
        std::atomic_ref(node->count).fetch_add(1, std::memory_order_relaxed);
}

inline bool ReleaseIsLast(Node *node) noexcept {
    if (node->IsContainer())
        return --node->count == 0;
    std::atomic_ref count(node->count);
    // With a count of 1, only the caller holds the node. So no other thread can raise the count, and reading it is
    // enough.
    return count.load(std::memory_order_acquire) == 1 || count.fetch_sub(1, std::memory_order_acq_rel) == 1;
}

inline void Release(Node *node) noexcept {
    if (ReleaseIsLast(node))
        Free(node);
}

template <typename Word>
uint64_t Load(const char *from) {
    Word word;
    std::memcpy(&word, from, sizeof word);
    return word;
}

// Packs up to 14 bytes and their count into the two words of a text value. Overlapping reads are faster than a copy of
// unknown length.
inline void PackShortText(std::string_view text, uint64_t &low, uint64_t &high) {
    const char *from = text.data();
    size_t size = text.size();
    high = uint64_t(size) << 48 | uint64_t(ValueKind::Text) << 56;
    if (size >= 8) {
        low = Load<uint64_t>(from);
        high |= Load<uint64_t>(from + size - 8) >> (8 * (15 - size) + 7) >> 1;
    } else if (size >= 4)
        low = Load<uint32_t>(from) | Load<uint32_t>(from + size - 4) << (8 * (size - 4));
    else if (size > 0)
        low = Load<uint8_t>(from) | Load<uint8_t>(from + size / 2) << (8 * (size / 2)) |
              Load<uint8_t>(from + size - 1) << (8 * (size - 1));
    else
        low = 0;
}

inline uint64_t Mix(uint64_t a, uint64_t b) {
    __extension__ using Product = unsigned __int128;
    Product product = Product(a ^ 0x9e3779b97f4a7c15) * (b ^ 0xd6e8feb86659fd93);
    return uint64_t(product) ^ uint64_t(product >> 64);
}

inline uint32_t HashLongText(std::string_view text) {
    const char *from = text.data();
    const char *end = from + text.size();
    uint64_t hash = text.size();
    for (; end - from > 16; from += 16)
        hash = Mix(Load<uint64_t>(from) ^ hash, Load<uint64_t>(from + 8));
    const char *last = text.size() < 16 ? from : end - 16;
    return uint32_t(Mix(Load<uint64_t>(last) ^ hash, Load<uint64_t>(end - 8)));
}

inline Key::Key(std::string_view text) : text(text) {
    if (IsLong()) {
        high = uint64_t(Value::Outside) << 48 | uint64_t(ValueKind::Text) << 56;
        hash = HashLongText(text);
    } else {
        PackShortText(text, low, high);
        hash = uint32_t(Mix(low, high));
    }
}

inline bool DictionaryEntry::Has(const Key &wanted) const {
    uint64_t words[2];
    std::memcpy(words, &key, sizeof words);
    if (hash != wanted.hash || words[1] != wanted.high)
        return false;
    return words[0] == wanted.low || (wanted.IsLong() && key.AsText() == wanted.text);
}

inline DictionaryEntry *DictionaryNode::Find(const Key &key) const {
    if (bucketMask == 0) {
        for (DictionaryEntry *entry = entries, *end = entries + used; entry != end; ++entry)
            if (entry->Has(key))
                return entry;
        return nullptr;
    }
    for (uint32_t place = Buckets()[key.hash & bucketMask]; place != 0; place = entries[place - 1].next)
        if (entries[place - 1].Has(key))
            return &entries[place - 1];
    return nullptr;
}

// Returns the kind's name for messages, such as "a list".
std::string_view KindName(ValueKind kind);
const EnumType &EnumTypeOf(const std::type_info &type);
[[noreturn]] void ThrowNone(ValueKind kind);
[[noreturn]] void ThrowOutside(size_t index, size_t count);
[[noreturn]] void ThrowMissing(std::string_view key);
[[noreturn]] void ThrowChanged();

}

inline Value::Value(std::string_view text) {
    if (text.size() > MaxShortText) {
        SetLongText(text);
        return;
    }
    uint64_t words[2];
    Detail::PackShortText(text, words[0], words[1]);
    std::memcpy(static_cast<void *>(this), words, sizeof words);
}

inline Value::Value(const List &list) noexcept : Value(List(list)) {}
inline Value::Value(List &&list) noexcept : Value() {
    if (list)
        SetNode(ValueKind::List, std::exchange(list.handle.node, nullptr));
}
inline Value::Value(const Dictionary &dictionary) noexcept : Value(Dictionary(dictionary)) {}
inline Value::Value(Dictionary &&dictionary) noexcept : Value() {
    if (dictionary)
        SetNode(ValueKind::Dictionary, std::exchange(dictionary.handle.node, nullptr));
}

template <Enumeration E>
Value::Value(E member) : Value() {
    static const EnumType &type = Detail::EnumTypeOf(typeid(E));
    SetEnum(type, static_cast<int32_t>(member));
}

inline std::string_view Value::AsText() const & {
    if (kind != ValueKind::Text)
        ThrowCast(ValueKind::Text);
    if (length != Outside)
        return {reinterpret_cast<const char *>(bytes), length};
    auto *text = static_cast<Detail::TextNode *>(NodeOf());
    return {text->Characters(), text->length};
}

inline List Value::AsList() const {
    if (kind != ValueKind::List) {
        if (kind != ValueKind::Null)
            ThrowCast(ValueKind::List);
        return nullptr;
    }
    Detail::Retain(NodeOf());
    return List(static_cast<Detail::ListNode *>(NodeOf()));
}

inline Dictionary Value::AsDictionary() const {
    if (kind != ValueKind::Dictionary) {
        if (kind != ValueKind::Null)
            ThrowCast(ValueKind::Dictionary);
        return nullptr;
    }
    Detail::Retain(NodeOf());
    return Dictionary(static_cast<Detail::DictionaryNode *>(NodeOf()));
}

template <typename T>
Value Value::Box(T &&object) {
    using Object = std::decay_t<T>;
    if constexpr (Detail::CanBeNone<Object>)
        if (object == nullptr)
            return {};
    Value boxed;
    boxed.SetNode(ValueKind::Object, new Detail::Boxed<Object>(std::forward<T>(object)));
    return boxed;
}

inline const Detail::BoxNode *Value::BoxOf() const {
    return kind == ValueKind::Object ? static_cast<Detail::BoxNode *>(NodeOf()) : nullptr;
}

template <typename T>
const T *Value::Unbox() const {
    const Detail::BoxNode *box = BoxOf();
    return box && &box->type == &Detail::Boxed<T>::Type ? &Detail::Boxed<T>::Of(box) : nullptr;
}

template <typename T>
std::shared_ptr<T> Value::UnboxShared() const {
    if (const std::shared_ptr<T> *exact = Unbox<std::shared_ptr<T>>())
        return *exact;
    std::shared_ptr<void> holder;
    void *object = ShareAs(typeid(T), std::is_const_v<T>, holder);
    return object ? std::shared_ptr<T>(std::move(holder), static_cast<T *>(object)) : nullptr;
}

inline Detail::ListNode &List::Node() const {
    if (!handle.node)
        Detail::ThrowNone(ValueKind::List);
    return *handle.node;
}

inline size_t List::Count() const { return Node().size; }

inline Value &List::operator[](size_t index) const {
    Detail::ListNode &node = Node();
    if (index >= node.size)
        Detail::ThrowOutside(index, node.size);
    return node.items[index];
}

inline std::span<Value> List::Items() const { return {Node().items, Node().size}; }

inline void List::Add(Value item) const {
    Detail::ListNode &node = Node();
    if (node.size == node.capacity)
        node.Reserve(Detail::GrownCapacity(node.capacity));
    new (&node.items[node.size++]) Value(std::move(item));
    ++node.version;
}

// Keeps the list alive, even if its last other holder lets go of it during the walk.
class List::Iterator {
public:
    using iterator_category = std::forward_iterator_tag;
    using value_type = Value;
    using difference_type = std::ptrdiff_t;
    using pointer = Value *;
    using reference = Value &;

    Iterator() = default;
    Iterator(const Detail::Handle<Detail::ListNode> &list, size_t index)
        : list(list), index(index), version(list.node->version) {}

    Value &operator*() const { return list.node->items[index]; }
    Value *operator->() const { return &**this; }
    Iterator &operator++() {
        if (list.node->version != version)
            Detail::ThrowChanged();
        ++index;
        return *this;
    }
    Iterator operator++(int) {
        Iterator before = *this;
        ++*this;
        return before;
    }
    friend bool operator==(const Iterator &a, const Iterator &b) { return a.index == b.index; }

private:
    Detail::Handle<Detail::ListNode> list;
    size_t index = 0;
    uint64_t version = 0;
};

inline List::Iterator List::begin() const { return Node(), Iterator(handle, 0); }
inline List::Iterator List::end() const { return Iterator(handle, Node().size); }

inline Detail::DictionaryNode &Dictionary::Node() const {
    if (!handle.node)
        Detail::ThrowNone(ValueKind::Dictionary);
    return *handle.node;
}

inline size_t Dictionary::Count() const { return Node().Count(); }

inline Value *Dictionary::Find(std::string_view key) const {
    Detail::DictionaryEntry *entry = Node().Find(Detail::Key(key));
    return entry ? &entry->value : nullptr;
}

inline Value &Dictionary::operator[](std::string_view key) const {
    if (Value *value = Find(key))
        return *value;
    Detail::ThrowMissing(key);
}

// Keeps the dictionary alive, even if its last other holder lets go of it during the walk.
class Dictionary::Iterator {
public:
    using iterator_category = std::input_iterator_tag;
    using value_type = Entry;
    using difference_type = std::ptrdiff_t;
    using pointer = void;
    using reference = Entry;

    Iterator() = default;
    Iterator(const Detail::Handle<Detail::DictionaryNode> &dictionary, uint32_t index)
        : dictionary(dictionary), index(index), version(dictionary.node->version) {
        SkipFree();
    }

    Entry operator*() const {
        Detail::DictionaryEntry &entry = dictionary.node->entries[index];
        return {entry.key.AsText(), entry.value};
    }
    Iterator &operator++() {
        if (dictionary.node->version != version)
            Detail::ThrowChanged();
        ++index;
        SkipFree();
        return *this;
    }
    Iterator operator++(int) {
        Iterator before = *this;
        ++*this;
        return before;
    }
    friend bool operator==(const Iterator &a, const Iterator &b) { return a.index == b.index; }

private:
    void SkipFree() {
        while (index < dictionary.node->used && dictionary.node->entries[index].key.IsNull())
            ++index;
    }

    Detail::Handle<Detail::DictionaryNode> dictionary;
    uint32_t index = 0;
    uint64_t version = 0;
};

inline Dictionary::Iterator Dictionary::begin() const { return Node(), Iterator(handle, 0); }
inline Dictionary::Iterator Dictionary::end() const { return Iterator(handle, Node().used); }

}
