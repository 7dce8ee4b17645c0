#include "Foundation/Value.h"

#include "Foundation/Types.h"
#include "Foundation/ValueMemory.h"

#include <algorithm>
#include <limits>
#include <new>
#include <vector>

namespace Foundation {

namespace Detail {

namespace {

constexpr size_t MaxCount = std::numeric_limits<uint32_t>::max() / 2;
constexpr size_t MaxWithoutBuckets = 8;

template <typename T, typename... Arguments>
T *NewNode(size_t extra, Arguments &&...arguments) {
    return new (AllocateBlock(sizeof(T) + extra)) T(std::forward<Arguments>(arguments)...);
}

uint32_t CheckedCapacity(size_t wanted) {
    if (wanted > MaxCount)
        throw OutOfRangeError("A container cannot hold " + std::to_string(wanted) + " items");
    return uint32_t(wanted);
}

}

// Functions for whole trees. They do without recursion: the containers that wait for their turn are linked through
// their own nodes.
struct Trees {
    class Waiting {
    public:
        void Push(ContainerNode *node) {
            node->nextWaiting = first;
            first = node;
        }
        ContainerNode *Pop() {
            ContainerNode *node = first;
            if (node)
                first = node->nextWaiting;
            return node;
        }

    private:
        ContainerNode *first = nullptr;
    };

    static void Free(Node *node) {
        if (!node->IsContainer()) {
            FreeLeaf(node);
            return;
        }
        Waiting waiting;
        waiting.Push(static_cast<ContainerNode *>(node));
        while (ContainerNode *container = waiting.Pop()) {
            if (container->kind == ValueKind::List)
                FreeList(static_cast<ListNode *>(container), waiting);
            else
                FreeDictionary(static_cast<DictionaryNode *>(container), waiting);
        }
    }

    static void FreeLeaf(Node *node) {
        if (node->kind == ValueKind::Text)
            ReleaseBlock(node, sizeof(TextNode) + static_cast<TextNode *>(node)->length);
        else
            static_cast<BoxNode *>(node)->type.destroy(static_cast<BoxNode *>(node));
    }

    static void Drop(const Value &value, Waiting &waiting) {
        if (!value.HasNode())
            return;
        Node *node = value.NodeOf();
        if (!ReleaseIsLast(node))
            return;
        if (node->IsContainer())
            waiting.Push(static_cast<ContainerNode *>(node));
        else
            FreeLeaf(node);
    }

    static void FreeList(ListNode *list, Waiting &waiting) {
        for (const Value &item : std::span(list->items, list->size))
            Drop(item, waiting);
        ReleaseBlock(list->items, list->capacity * sizeof(Value));
        ReleaseBlock(list, sizeof *list);
    }

    static void FreeDictionary(DictionaryNode *dictionary, Waiting &waiting) {
        for (const DictionaryEntry &entry : std::span(dictionary->entries, dictionary->used)) {
            Drop(entry.key, waiting);
            Drop(entry.value, waiting);
        }
        ReleaseBlock(dictionary->entries, dictionary->BlockSize());
        ReleaseBlock(dictionary, sizeof *dictionary);
    }

    // A container's memory is copied first. Then every leaf in it is shared with the original, and every container in
    // it is copied in the same way, later.
    static Value Clone(const Value &root) noexcept {
        Value clone;
        std::memcpy(static_cast<void *>(&clone), &root, sizeof root);
        Waiting waiting;
        Adopt(clone, waiting);
        while (ContainerNode *container = waiting.Pop()) {
            container->version = 0;
            if (container->kind == ValueKind::List) {
                auto *list = static_cast<ListNode *>(container);
                for (Value &item : std::span(list->items, list->size))
                    Adopt(item, waiting);
            } else {
                auto *dictionary = static_cast<DictionaryNode *>(container);
                for (DictionaryEntry &entry : std::span(dictionary->entries, dictionary->used)) {
                    Adopt(entry.key, waiting);
                    Adopt(entry.value, waiting);
                }
            }
        }
        return clone;
    }

    static void Adopt(Value &copied, Waiting &waiting) {
        if (!copied.HasNode())
            return;
        Node *node = copied.NodeOf();
        if (!node->IsContainer()) {
            Retain(node);
            return;
        }
        ContainerNode *copy = node->kind == ValueKind::List ? CopyOf(*static_cast<ListNode *>(node))
                                                            : CopyOf(*static_cast<DictionaryNode *>(node));
        copied.SetNode(node->kind, copy);
        waiting.Push(copy);
    }

    static ContainerNode *CopyOf(const ListNode &source) {
        auto *copy = NewNode<ListNode>(0);
        if (source.size == 0)
            return copy;
        copy->size = copy->capacity = source.size;
        copy->items = static_cast<Value *>(AllocateBlock(source.size * sizeof(Value)));
        std::memcpy(static_cast<void *>(copy->items), source.items, source.size * sizeof(Value));
        return copy;
    }

    // Copies the entries without the free slots.
    static ContainerNode *CopyOf(const DictionaryNode &source) {
        auto *copy = NewNode<DictionaryNode>(0);
        if (source.Count() == 0)
            return copy;
        copy->Allocate(source.Count());
        copy->used = source.Count();
        if (source.freeCount == 0)
            std::memcpy(static_cast<void *>(copy->entries), source.entries, source.used * sizeof(DictionaryEntry));
        else {
            DictionaryEntry *to = copy->entries;
            for (const DictionaryEntry &entry : std::span(source.entries, source.used))
                if (!entry.key.IsNull())
                    std::memcpy(static_cast<void *>(to++), &entry, sizeof entry);
        }
        copy->FillBuckets();
        return copy;
    }

    // Whether two leaves are equal. Containers count as equal here, and are added to `waiting` to be compared later.
    using Pairs = std::vector<std::pair<const Value *, const Value *>>;
    static bool AreEqual(const Value &a, const Value &b, Pairs &waiting) {
        if (a.kind != b.kind)
            return false;
        switch (a.kind) {
        case ValueKind::Null:
            return true;
        case ValueKind::Float:
            return a.Plain<float>() == b.Plain<float>();
        case ValueKind::Double:
            return a.Plain<double>() == b.Plain<double>();
        case ValueKind::Text:
            return a.AsText() == b.AsText();
        case ValueKind::List:
        case ValueKind::Dictionary:
            if (a.NodeOf() != b.NodeOf())
                waiting.emplace_back(&a, &b);
            return true;
        case ValueKind::Object:
            return IsSameObject(a.BoxOf(), b.BoxOf());
        default:
            return std::memcmp(a.bytes, b.bytes, sizeof a.bytes) == 0;
        }
    }

    static bool IsSameObject(const BoxNode *a, const BoxNode *b) {
        if (&a->type == &b->type)
            return a->type.isSame(a, b);
        return a->type.share && b->type.share && a->type.share(a).object == b->type.share(b).object;
    }

    static bool AreEqual(const ListNode &a, const ListNode &b, Pairs &waiting) {
        if (a.size != b.size)
            return false;
        for (uint32_t index = 0; index < a.size; ++index)
            if (!AreEqual(a.items[index], b.items[index], waiting))
                return false;
        return true;
    }

    static bool AreEqual(const DictionaryNode &a, const DictionaryNode &b, Pairs &waiting) {
        if (a.Count() != b.Count())
            return false;
        for (const DictionaryEntry &entry : std::span(a.entries, a.used)) {
            if (entry.key.IsNull())
                continue;
            const DictionaryEntry *other = b.Find(Key(entry.key.AsText()));
            if (!other || !AreEqual(entry.value, other->value, waiting))
                return false;
        }
        return true;
    }

    static bool AreEqual(const Value &a, const Value &b) {
        Pairs waiting;
        if (!AreEqual(a, b, waiting))
            return false;
        while (!waiting.empty()) {
            Node *left = waiting.back().first->NodeOf();
            Node *right = waiting.back().second->NodeOf();
            waiting.pop_back();
            bool areEqual =
                left->kind == ValueKind::List
                    ? AreEqual(*static_cast<ListNode *>(left), *static_cast<ListNode *>(right), waiting)
                    : AreEqual(*static_cast<DictionaryNode *>(left), *static_cast<DictionaryNode *>(right), waiting);
            if (!areEqual)
                return false;
        }
        return true;
    }
};

void Free(Node *node) noexcept { Trees::Free(node); }

void ListNode::Reserve(size_t wanted) {
    uint32_t reserved = CheckedCapacity(wanted);
    auto *moved = static_cast<Value *>(AllocateBlock(reserved * sizeof(Value)));
    if (items) {
        std::memcpy(static_cast<void *>(moved), items, size * sizeof(Value));
        ReleaseBlock(items, capacity * sizeof(Value));
    }
    items = moved;
    capacity = reserved;
}

void DictionaryNode::Allocate(size_t wanted) {
    capacity = CheckedCapacity(wanted);
    bucketMask = wanted > MaxWithoutBuckets ? uint32_t(std::bit_ceil(wanted) - 1) : 0;
    entries = static_cast<DictionaryEntry *>(AllocateBlock(BlockSize()));
}

void DictionaryNode::FillBuckets() {
    if (bucketMask == 0)
        return;
    uint32_t *buckets = Buckets();
    std::fill_n(buckets, bucketMask + size_t(1), 0);
    for (uint32_t index = 0; index < used; ++index) {
        if (entries[index].key.IsNull())
            continue;
        uint32_t &bucket = buckets[entries[index].hash & bucketMask];
        entries[index].next = std::exchange(bucket, index + 1);
    }
}

void DictionaryNode::Reserve(size_t wanted) {
    DictionaryEntry *old = entries;
    size_t oldSize = BlockSize();
    Allocate(wanted);
    if (old) {
        std::memcpy(static_cast<void *>(entries), old, used * sizeof(DictionaryEntry));
        ReleaseBlock(old, oldSize);
    }
    FillBuckets();
}

Value &DictionaryNode::Insert(const Key &key) {
    Value longText = key.IsLong() ? Value(key.text) : Value();
    uint32_t place = firstFree;
    if (place != 0) {
        firstFree = entries[place - 1].next;
        --freeCount;
    } else {
        if (used == capacity)
            Reserve(GrownCapacity(capacity));
        place = ++used;
    }
    auto *entry = new (&entries[place - 1]) DictionaryEntry{Value(), Value(), key.hash, 0};
    if (key.IsLong()) {
        entry->key.Swap(longText);
    } else {
        // Word by word: moving a value as a whole would stall the processor, as it has just been put together from two
        // words.
        auto *words = reinterpret_cast<unsigned char *>(&entry->key);
        std::memcpy(words, &key.low, sizeof key.low);
        std::memcpy(words + sizeof key.low, &key.high, sizeof key.high);
    }
    if (bucketMask != 0)
        entry->next = std::exchange(Buckets()[key.hash & bucketMask], place);
    ++version;
    return entry->value;
}

void DictionaryNode::Remove(DictionaryEntry &entry) {
    uint32_t place = uint32_t(&entry - entries) + 1;
    if (bucketMask != 0) {
        uint32_t *link = &Buckets()[entry.hash & bucketMask];
        while (*link != place)
            link = &entries[*link - 1].next;
        *link = entry.next;
    }
    entry.next = std::exchange(firstFree, place);
    ++freeCount;
    ++version;
    // Key and value are destroyed last, when this function ends, because destroying them may use this dictionary again.
    Value key = std::move(entry.key);
    Value value = std::move(entry.value);
}

std::string_view KindName(ValueKind kind) {
    static constexpr std::string_view names[] = {"null",
                                                 "a boolean",
                                                 "an 8-bit integer",
                                                 "an unsigned 8-bit integer",
                                                 "a 16-bit integer",
                                                 "an unsigned 16-bit integer",
                                                 "a 32-bit integer",
                                                 "an unsigned 32-bit integer",
                                                 "a 64-bit integer",
                                                 "an unsigned 64-bit integer",
                                                 "a float",
                                                 "a double",
                                                 "an enumeration member",
                                                 "a text",
                                                 "a list",
                                                 "a dictionary",
                                                 "an object"};
    return names[size_t(kind)];
}

const EnumType &EnumTypeOf(const std::type_info &type) { return EnumType::Of(type); }

void ThrowNone(ValueKind kind) {
    throw MissingReferenceError(kind == ValueKind::List ? "The list is null" : "The dictionary is null");
}

void ThrowOutside(size_t index, size_t count) {
    throw OutOfRangeError("Index " + std::to_string(index) + " is outside a list of " + std::to_string(count));
}

void ThrowMissing(std::string_view key) { throw MissingKeyError("Missing key: " + std::string(key)); }

void ThrowChanged() { throw InvalidOperationError("The container was changed while it was walked"); }

}

void Value::SetLongText(std::string_view text) {
    auto *node = Detail::NewNode<Detail::TextNode>(text.size(), text.size());
    std::memcpy(node->Characters(), text.data(), text.size());
    std::memset(bytes, 0, sizeof bytes);
    SetNode(ValueKind::Text, node);
}

void Value::SetEnum(const EnumType &type, int32_t number) noexcept {
    const EnumType *address = &type;
    std::memcpy(bytes, &address, sizeof address);
    std::memcpy(bytes + sizeof address, &number, sizeof number);
    kind = ValueKind::Enum;
}

const EnumType &Value::Enum() const {
    if (kind != ValueKind::Enum)
        ThrowCast(ValueKind::Enum);
    return *Plain<const EnumType *>();
}

int64_t Value::EnumNumber() const {
    if (kind != ValueKind::Enum)
        ThrowCast(ValueKind::Enum);
    int32_t number;
    std::memcpy(&number, bytes + sizeof(const EnumType *), sizeof number);
    return number;
}

const std::type_info &Value::BoxedType() const {
    const Detail::BoxNode *box = BoxOf();
    if (!box)
        ThrowCast(ValueKind::Object);
    return box->type.share ? *box->type.share(box).type : *box->type.type;
}

void *Value::ShareAs(const std::type_info &type, bool isReadOnly, std::shared_ptr<void> &holder) const {
    const Detail::BoxNode *box = BoxOf();
    if (!box || !box->type.share)
        return nullptr;
    Detail::SharedObject shared = box->type.share(box);
    if (shared.isReadOnly && !isReadOnly)
        return nullptr;
    // Checks what a catch clause would check: whether the object has this type as its class or a base, and where in the
    // object that base lies.
    void *object = shared.object;
    if (!type.__do_catch(shared.type, &object, 1))
        return nullptr;
    holder = std::move(shared.holder);
    return object;
}

Value Value::Clone() const { return Detail::Trees::Clone(*this); }

bool operator==(const Value &a, const Value &b) { return Detail::Trees::AreEqual(a, b); }

void Value::ThrowCast(ValueKind wanted) const {
    throw CastError("Expected " + std::string(Detail::KindName(wanted)) + ", found " +
                    std::string(Detail::KindName(kind)));
}

List::List() : handle(Detail::NewNode<Detail::ListNode>(0)) {}

List::List(std::initializer_list<Value> items) : List() {
    Reserve(items.size());
    for (const Value &item : items)
        Add(item);
}

void List::Insert(size_t index, Value item) const {
    Detail::ListNode &node = Node();
    if (index > node.size)
        Detail::ThrowOutside(index, node.size);
    Add(std::move(item));
    std::rotate(node.items + index, node.items + node.size - 1, node.items + node.size);
}

void List::RemoveAt(size_t index) const {
    Detail::ListNode &node = Node();
    Value removed = std::move((*this)[index]);
    --node.size;
    std::memmove(static_cast<void *>(node.items + index), node.items + index + 1, (node.size - index) * sizeof(Value));
    ++node.version;
}

void List::Resize(size_t count) const {
    Detail::ListNode &node = Node();
    if (count == node.size)
        return;
    ++node.version;
    if (count > node.capacity)
        node.Reserve(count);
    while (node.size < count)
        new (&node.items[node.size++]) Value();
    // One by one, because destroying an item may use this list again.
    while (node.size > count)
        Value removed = std::move(node.items[--node.size]);
}

void List::Reserve(size_t count) const {
    Detail::ListNode &node = Node();
    if (count > node.capacity)
        node.Reserve(count);
}

Dictionary::Dictionary() : handle(Detail::NewNode<Detail::DictionaryNode>(0)) {}

Dictionary::Dictionary(std::initializer_list<std::pair<std::string_view, Value>> entries) : Dictionary() {
    Reserve(entries.size());
    for (const auto &[key, value] : entries)
        Add(key, value);
}

[[gnu::flatten]] Value &Dictionary::Slot(std::string_view key) const {
    Detail::DictionaryNode &node = Node();
    Detail::Key wanted(key);
    Detail::DictionaryEntry *entry = node.Find(wanted);
    return entry ? entry->value : node.Insert(wanted);
}

void Dictionary::Add(std::string_view key, Value value) const {
    Detail::DictionaryNode &node = Node();
    Detail::Key wanted(key);
    if (node.Find(wanted))
        throw DuplicateKeyError("Duplicate key: " + std::string(key));
    node.Insert(wanted) = std::move(value);
}

bool Dictionary::Remove(std::string_view key) const {
    Detail::DictionaryNode &node = Node();
    Detail::DictionaryEntry *entry = node.Find(Detail::Key(key));
    if (entry)
        node.Remove(*entry);
    return entry != nullptr;
}

void Dictionary::Clear() const {
    Detail::DictionaryNode &node = Node();
    if (node.Count() == 0)
        return;
    Dictionary emptied;
    Detail::DictionaryNode &old = emptied.Node();
    std::swap(old.used, node.used);
    std::swap(old.freeCount, node.freeCount);
    std::swap(old.firstFree, node.firstFree);
    std::swap(old.capacity, node.capacity);
    std::swap(old.bucketMask, node.bucketMask);
    std::swap(old.entries, node.entries);
    ++node.version;
}

void Dictionary::Reserve(size_t count) const {
    Detail::DictionaryNode &node = Node();
    if (count > node.capacity)
        node.Reserve(count);
}

}
