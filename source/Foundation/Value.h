#pragma once

#include "Foundation/Errors.h"

#include <cstddef>
#include <cstdint>
#include <cstring>
#include <initializer_list>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeinfo>
#include <utility>

namespace Foundation {

class Value;
class List;
class Dictionary;
class EnumType;

namespace Detail {
struct Node;
struct TextNode;
struct ListNode;
struct DictionaryNode;
struct BoxNode;
struct Key;
struct Trees;

void Retain(Node *node) noexcept;
void Release(Node *node) noexcept;

// A counted pointer to a container. The counts are not atomic: a tree belongs to one thread at a time.
template <typename T>
class Handle {
public:
    Handle() = default;
    explicit Handle(T *taken) : node(taken) {}
    Handle(const Handle &other) : node(other.node) {
        if (node)
            Retain(reinterpret_cast<Node *>(node));
    }
    Handle(Handle &&other) noexcept : node(std::exchange(other.node, nullptr)) {}
    Handle &operator=(Handle other) noexcept {
        std::swap(node, other.node);
        return *this;
    }
    ~Handle() {
        if (node)
            Release(reinterpret_cast<Node *>(node));
    }

    T *node = nullptr;
};
}

enum class ValueKind : uint8_t {
    Null,
    Bool,
    Int8,
    UInt8,
    Int16,
    UInt16,
    Int32,
    UInt32,
    Int64,
    UInt64,
    Float,
    Double,
    Enum,
    Text,
    List,
    Dictionary,
    Object
};

namespace Detail {
template <typename T>
constexpr ValueKind KindOfPlain() {
    if constexpr (std::is_same_v<T, bool>)
        return ValueKind::Bool;
    else if constexpr (std::is_same_v<T, float>)
        return ValueKind::Float;
    else if constexpr (std::is_same_v<T, double>)
        return ValueKind::Double;
    else if constexpr (std::is_integral_v<T> && !std::is_same_v<T, char>) {
        constexpr bool isSigned = std::is_signed_v<T>;
        switch (sizeof(T)) {
        case 1:
            return isSigned ? ValueKind::Int8 : ValueKind::UInt8;
        case 2:
            return isSigned ? ValueKind::Int16 : ValueKind::UInt16;
        case 4:
            return isSigned ? ValueKind::Int32 : ValueKind::UInt32;
        default:
            return isSigned ? ValueKind::Int64 : ValueKind::UInt64;
        }
    } else
        return ValueKind::Null;
}
}

// Booleans and numbers: what a value holds in place.
template <typename T>
concept PlainValue = std::is_arithmetic_v<T> && (Detail::KindOfPlain<T>() != ValueKind::Null);

template <typename E>
concept Enumeration = std::is_enum_v<E>;

// The one dynamic value: configuration, player state, backend payloads and asset files are trees of it. Numbers keep
// their exact kind. Copies share their lists and dictionaries, and so all changes to them; only Clone() makes new ones.
// No container may hold itself.
class Value {
public:
    Value() noexcept : bytes{}, length(0), kind(ValueKind::Null) {}
    Value(std::nullptr_t) noexcept : Value() {}
    template <PlainValue T>
    Value(T plain) noexcept : bytes{}, length(0), kind(Detail::KindOfPlain<T>()) {
        std::memcpy(bytes, &plain, sizeof plain);
    }
    Value(std::string_view text);
    Value(const std::string &text) : Value(std::string_view(text)) {}
    Value(const char *text) : Value(std::string_view(text)) {}
    Value(const List &list) noexcept;
    Value(List &&list) noexcept;
    Value(const Dictionary &dictionary) noexcept;
    Value(Dictionary &&dictionary) noexcept;
    // A member of a described enumeration: it reads back as that enumeration, as its number or as its name.
    template <Enumeration E>
    Value(E member);
    // Deleted, since any other pointer would silently become a bool.
    template <typename T>
    Value(T *) = delete;

    Value(const Value &other) noexcept { CopyFrom(other); }
    Value(Value &&other) noexcept {
        std::memcpy(static_cast<void *>(this), &other, sizeof(Value));
        other.length = 0;
        other.kind = ValueKind::Null;
    }
    Value &operator=(const Value &other) noexcept {
        Value copy(other);
        Swap(copy);
        return *this;
    }
    Value &operator=(Value &&other) noexcept {
        Value taken(std::move(other));
        Swap(taken);
        return *this;
    }
    ~Value() {
        if (HasNode())
            Detail::Release(NodeOf());
    }

    // Puts an object, callback or record into a value; a null reference becomes a null value. The value reads back as
    // the same type. An object held by shared_ptr also reads back as a shared_ptr to its class or one of its bases.
    template <typename T>
    static Value Box(T &&object);

    ValueKind Kind() const { return kind; }
    bool IsNull() const { return kind == ValueKind::Null; }
    bool IsText() const { return kind == ValueKind::Text; }
    bool IsList() const { return kind == ValueKind::List; }
    bool IsDictionary() const { return kind == ValueKind::Dictionary; }
    bool IsObject() const { return kind == ValueKind::Object; }
    // Integers, floats and doubles; neither booleans nor enumeration members.
    bool IsNumber() const { return kind >= ValueKind::Int8 && kind <= ValueKind::Double; }
    bool IsInteger() const { return kind >= ValueKind::Int8 && kind <= ValueKind::UInt64; }
    template <PlainValue T>
    bool Is() const {
        return kind == Detail::KindOfPlain<T>();
    }

    // Exact reads: another kind throws a CastError. Converting reads are Convert<T>() of Conversion.h.
    template <PlainValue T>
    T Get() const {
        if (!Is<T>())
            ThrowCast(Detail::KindOfPlain<T>());
        return Plain<T>();
    }
    // The text lives as long as this value.
    std::string_view AsText() const &;
    std::string_view AsText() && = delete;
    // The handle keeps the container alive, so a loop over a temporary is safe. A null value gives a null handle.
    List AsList() const;
    Dictionary AsDictionary() const;
    // The boxed T; null if the value holds no T.
    template <typename T>
    const T *Unbox() const;
    template <typename T>
    std::shared_ptr<T> UnboxShared() const;
    // For an object held by shared_ptr, the class that it was created as; otherwise the type that was boxed.
    const std::type_info &BoxedType() const;

    const EnumType &Enum() const;
    int64_t EnumNumber() const;

    // Makes a deep copy: new containers at every level. Leaves are shared, which is safe even when the clone goes to
    // another thread.
    Value Clone() const;
    // Two values are equal if they have the same kind and content. Containers are compared member by member
    // (dictionaries in any order), objects by identity.
    friend bool operator==(const Value &a, const Value &b);

    void Swap(Value &other) noexcept {
        unsigned char held[sizeof(Value)];
        std::memcpy(held, this, sizeof held);
        std::memcpy(static_cast<void *>(this), &other, sizeof held);
        std::memcpy(static_cast<void *>(&other), held, sizeof held);
    }

private:
    friend class List;
    friend class Dictionary;
    friend struct Detail::Key;
    friend struct Detail::Trees;

    static constexpr size_t MaxShortText = 14;
    // The `length` of a value whose content is stored behind a pointer.
    static constexpr uint8_t Outside = 0xff;

    // Call this only for a value that is null.
    void SetNode(ValueKind nodeKind, Detail::Node *node) noexcept {
        std::memcpy(bytes, &node, sizeof node);
        length = Outside;
        kind = nodeKind;
    }
    void SetLongText(std::string_view text);
    template <typename T>
    T Plain() const {
        T plain;
        std::memcpy(&plain, bytes, sizeof plain);
        return plain;
    }
    Detail::Node *NodeOf() const { return Plain<Detail::Node *>(); }
    bool HasNode() const { return length == Outside; }
    void CopyFrom(const Value &other) noexcept {
        std::memcpy(static_cast<void *>(this), &other, sizeof(Value));
        if (HasNode())
            Detail::Retain(NodeOf());
    }
    [[noreturn]] void ThrowCast(ValueKind wanted) const;
    void SetEnum(const EnumType &type, int32_t number) noexcept;
    const Detail::BoxNode *BoxOf() const;
    void *ShareAs(const std::type_info &type, bool isReadOnly, std::shared_ptr<void> &holder) const;

    // Texts of up to 14 bytes are stored here. Longer texts, containers and boxes are stored in a counted node, and a
    // pointer to the node stands here.
    alignas(8) unsigned char bytes[14];
    uint8_t length;
    ValueKind kind;
};
static_assert(sizeof(Value) == 16);

// A growing sequence of values, shared by reference. A new List() is empty; List(nullptr) is null.
class List {
public:
    List();
    List(std::nullptr_t) noexcept {}
    List(std::initializer_list<Value> items);

    explicit operator bool() const { return handle.node != nullptr; }
    size_t Count() const;
    bool IsEmpty() const { return Count() == 0; }
    // An index outside the list throws an OutOfRangeError.
    Value &operator[](size_t index) const;

    void Add(Value item) const;
    void Insert(size_t index, Value item) const;
    void RemoveAt(size_t index) const;
    // A list that grows is filled up with nulls. One that shrinks loses its last items.
    void Resize(size_t count) const;
    void Reserve(size_t count) const;
    void Clear() const { Resize(0); }
    // All items, for sorting and tight loops. The span is valid until an item is added or removed.
    std::span<Value> Items() const;

    // Adding or removing while walking makes the next step throw an InvalidOperationError.
    class Iterator;
    Iterator begin() const;
    Iterator end() const;

    // Whether both are the same list; equal items are not enough.
    friend bool operator==(const List &a, const List &b) { return a.handle.node == b.handle.node; }

private:
    friend class Value;
    explicit List(Detail::ListNode *taken) : handle(taken) {}
    Detail::ListNode &Node() const;

    Detail::Handle<Detail::ListNode> handle;
};

// Maps text keys to values, shared by reference, in the order in which the keys came; after a removal the next new key
// takes the slot that was freed last. File texts, overlays and random draws depend on this order.
// A new Dictionary() is empty; Dictionary(nullptr) is null.
class Dictionary {
public:
    Dictionary();
    Dictionary(std::nullptr_t) noexcept {}
    // A key given twice throws a DuplicateKeyError.
    Dictionary(std::initializer_list<std::pair<std::string_view, Value>> entries);

    explicit operator bool() const { return handle.node != nullptr; }
    size_t Count() const;
    bool IsEmpty() const { return Count() == 0; }

    // The value under the key, or null. It stays in place until a key is added or removed.
    Value *Find(std::string_view key) const;
    bool Has(std::string_view key) const { return Find(key) != nullptr; }
    // A missing key throws a MissingKeyError.
    Value &operator[](std::string_view key) const;
    // The value under the key, added as null if the key is new. That may move the other values, so copy one by Set("a",
    // d["b"]), not by Slot("a") = d["b"].
    Value &Slot(std::string_view key) const;
    void Set(std::string_view key, Value value) const { Slot(key) = std::move(value); }
    // A key that is there already throws a DuplicateKeyError.
    void Add(std::string_view key, Value value) const;
    bool Remove(std::string_view key) const;
    void Clear() const;
    void Reserve(size_t count) const;

    struct Entry {
        std::string_view key;
        Value &value;
    };
    // Replacing values while walking is fine; adding or removing makes the next step throw an InvalidOperationError.
    class Iterator;
    Iterator begin() const;
    Iterator end() const;

    // Whether both are the same dictionary; equal entries are not enough.
    friend bool operator==(const Dictionary &a, const Dictionary &b) { return a.handle.node == b.handle.node; }

private:
    friend class Value;
    explicit Dictionary(Detail::DictionaryNode *taken) : handle(taken) {}
    Detail::DictionaryNode &Node() const;

    Detail::Handle<Detail::DictionaryNode> handle;
};

}

#include "Foundation/ValueNodes.h"

using namespace Foundation;
