/*
 * Gives each C++ field type one constant FieldType object, through which untyped code can get,
 * set, read, write and copy a field by its address alone. FieldKind<T> picks the object at compile
 * time, and FieldType::Of hands it out. Apart from two small templates, the kinds are ordinary
 * classes that do the typed work through a table of function pointers, filled in by the templates
 * in the second half. Containers, owners and records refer to the types inside them by function,
 * so these are looked up on use and a class may contain itself through a pointer or list. A
 * `place` is untyped and must hold exactly the C++ type that its FieldType was made for.
 */
#pragma once

// The subclasses of FieldType. Their code is compiled once, in FieldKinds.cpp; each C++ type only adds a few plain
// functions. This keeps described classes cheap to compile.

#include "Foundation/Conversion.h"
#include "Foundation/FieldType.h"
#include "Foundation/Target.h"

#include <array>
#include <concepts>
#include <functional>

namespace Foundation {

struct Vector2;
struct Vector3;
struct Vector4;
struct Vector2Int;
struct Vector3Int;
struct Color;
struct Color32;
struct Quaternion;
struct Bounds;
template <typename V>
struct BasicRect;
class AnimationCurve;
class Gradient;

namespace Detail {

// Compares for the exact type, so const or a reference makes a difference. With no Others, the
// result is false.
template <typename T, typename... Others>
concept OneOf = (std::same_as<T, Others> || ...);

// Comparing types needs only their declarations, so the math and animation classes declared above
// needn't be complete here.
template <typename T>
concept BuiltInField =
    PlainValue<T> || std::same_as<T, const Type *> ||
    OneOf<T, std::string, Value, List, Dictionary, std::vector<bool>, Vector2, Vector3, Vector4, Vector2Int, Vector3Int,
          Color, Color32, Quaternion, Bounds, BasicRect<Vector2>, BasicRect<Vector2Int>, AnimationCurve, Gradient>;
// FieldKind keeps the returned reference in a static variable, so the object must stay valid for
// the rest of the run.
const FieldType &BuiltInFieldType(const std::type_info &info);

// A class that defines its own form in files and configuration, by FromValue and ToValue.
template <typename T>
concept HasValueForm = requires(const T &object, const Value &value) {
    { T::FromValue(value) } -> std::same_as<T>;
    { object.ToValue() } -> std::convertible_to<Value>;
};

// The compiler fixes the answer for a T at the first use, so T and its Describe must be complete
// by then.
template <typename T>
concept DescribesItself = requires(TypeDescription<T> description) { T::Describe(description); };

// The Type of a class that describes itself, whether or not it can be found by name.
template <typename T>
const Type &DescribedType();

// Handles every enum as an int32_t, whatever its underlying type, so that one class serves them
// all. The numbers of the enum must therefore fit into 32 bits.
class EnumField final : public FieldType {
public:
    struct Operations {
        int32_t (*get)(const void *place);
        void (*set)(void *place, int32_t number);
        // Builds the Value from the enum constant instead of the bare number, so the Value's
        // constructor sees the enum's C++ type.
        Value (*box)(int32_t number);
    };

    constexpr EnumField(const std::type_info &info, Operations operations) : FieldType(info), operations(operations) {}

    Value Get(const void *place) const override;
    void Set(void *place, const Value &value) const override;
    Value Write(const void *place, WriteContext &context) const override;
    void Copy(void *to, const void *from, CopyContext &context) const override;

    int32_t NumberIn(const void *place) const { return operations.get(place); }
    // The number is cast to the enum without looking for a constant that has it, so a caller that
    // accepts only named constants must check this first.
    void SetNumber(void *place, int32_t number) const { operations.set(place, number); }

private:
    Operations operations;
};

// A field without a form in files, such as a callback. Only running code can read and set it.
template <typename T>
class OpaqueField final : public FieldType {
public:
    constexpr OpaqueField() : FieldType(typeid(T)) {}

    Value Get(const void *place) const override { return Value::Box(*static_cast<const T *>(place)); }
    void Set(void *place, const Value &value) const override { *static_cast<T *>(place) = Convert<T>(value); }
    // Copies nothing, so the target keeps the callback it already had. A copied object therefore
    // doesn't end up with a callback that was set up for the original.
    void Copy(void *, const void *, CopyContext &) const override {}
};

// Running code gets the boxed object itself, while files get the result of ToValue. Reading needs
// no override: the base class's Read calls Set, which accepts both.
template <typename T>
class ValueFormField final : public FieldType {
public:
    constexpr ValueFormField() : FieldType(typeid(T)) {}

    Value Get(const void *place) const override { return Value::Box(*static_cast<const T *>(place)); }
    void Set(void *place, const Value &value) const override {
        // Looks for a boxed T first, so a value that came from Get is assigned back directly.
        // Anything else, such as the form that ToValue wrote, goes through FromValue.
        const T *boxed = value.Unbox<T>();
        *static_cast<T *>(place) = boxed ? *boxed : T::FromValue(value);
    }
    Value Write(const void *place, WriteContext &) const override { return static_cast<const T *>(place)->ToValue(); }
    void Copy(void *to, const void *from, CopyContext &) const override {
        *static_cast<T *>(to) = *static_cast<const T *>(from);
    }
};

// A described record that is held by value.
class RecordField final : public FieldType {
public:
    // Both functions exist for every record, but they throw for a class that can't be copied. Such
    // a record can still be a field, as long as nobody gets or sets it as a whole.
    struct Operations {
        Value (*box)(const void *place);
        void (*unbox)(void *place, const Value &value);
    };

    constexpr RecordField(const std::type_info &info, AnyType type, Operations operations)
        : FieldType(info), type(type), operations(operations) {}

    Value Get(const void *place) const override { return operations.box(place); }
    void Set(void *place, const Value &value) const override { operations.unbox(place, value); }
    bool Read(void *place, const Value &value, ReadContext &context) const override;
    Value Write(const void *place, WriteContext &context) const override;
    void Copy(void *to, const void *from, CopyContext &context) const override;
    // A record held by value has exactly the declared class, so no lookup by object is needed,
    // unlike in OwnerField.
    Instance ObjectIn(void *place) const override { return {place, type()}; }

private:
    // A function that returns the Type, not the Type itself. This lets the RecordField be a
    // compile-time constant, although the description is only available at run time.
    AnyType type;
    Operations operations;
};

// std::unique_ptr and std::shared_ptr to a record. A file names the record's class where it isn't the declared one.
class OwnerField final : public FieldType {
public:
    // `take` and `share` are null for the pointers that don't support them, so test them before a
    // call. The other functions are set for both kinds of pointer.
    struct Operations {
        // Returns an empty Instance if the pointer is null.
        Instance (*get)(const void *place);
        Value (*box)(const void *place);
        void (*unbox)(void *place, const Value &value);
        // Creates an object of the class, or sets the pointer to null if the class is null.
        void (*make)(void *place, const Type *type);
        // Makes the pointer share the object, whose class is `type`. Only set for std::shared_ptr.
        void (*take)(void *place, const std::shared_ptr<void> &object, const Type &type);
        // Copies the pointer instead of its record, which never changes. Only set for std::shared_ptr to const.
        void (*share)(void *to, const void *from);
    };

    constexpr OwnerField(const std::type_info &info, AnyType declared, Operations operations)
        : FieldType(info), declared(declared), operations(operations) {}

    Value Get(const void *place) const override { return operations.box(place); }
    void Set(void *place, const Value &value) const override { operations.unbox(place, value); }
    bool Read(void *place, const Value &value, ReadContext &context) const override;
    Value Write(const void *place, WriteContext &context) const override;
    void Copy(void *to, const void *from, CopyContext &context) const override;
    Instance ObjectIn(void *place) const override { return operations.get(place); }

    const Type &Declared() const { return declared(); }
    // The record that the pointer held before is released, as with any assignment to a smart
    // pointer. For a std::unique_ptr this destroys it, so addresses into the old record are
    // invalid afterwards.
    void Make(void *place, const Type *type) const { operations.make(place, type); }

private:
    AnyType declared;
    Operations operations;
};

// Ref<T>, where T may be known only by its declaration.
class ReferenceField final : public FieldType {
public:
    constexpr ReferenceField(const std::type_info &info, const std::type_info &pointer)
        : FieldType(info), pointer(pointer) {}

    Value Get(const void *place) const override;
    void Set(void *place, const Value &value) const override;
    bool Read(void *place, const Value &value, ReadContext &context) const override;
    Value Write(const void *place, WriteContext &context) const override;
    void Copy(void *to, const void *from, CopyContext &context) const override;
    Instance ObjectIn(void *place) const override;

private:
    // Makes the reference at `place` refer to the object. Returns false if the object isn't of the declared class.
    bool Refer(void *place, Object *object) const;

    // Describes a pointer to T instead of T, because typeid needs a complete class but accepts a
    // pointer to one that is only declared.
    const std::type_info &pointer;
};

// std::vector and std::array.
class ListField final : public FieldType {
public:
    // `at` checks no bounds: the index must be less than `count`. `reset` also serves as the mark
    // of an array, so a new kind of list must set it only if its length is fixed.
    struct Operations {
        size_t (*count)(const void *place);
        void *(*at)(void *place, size_t index);
        // Changes the number of elements. An array keeps its length.
        void (*resize)(void *place, size_t count);
        // Only set for an array: replaces every element by a new one.
        void (*reset)(void *place);
    };

    constexpr ListField(const std::type_info &info, AnyFieldType element, Operations operations)
        : FieldType(info), element(element), operations(operations) {}

    Value Get(const void *place) const override;
    void Set(void *place, const Value &value) const override;
    bool Read(void *place, const Value &value, ReadContext &context) const override;
    Value Write(const void *place, WriteContext &context) const override;
    void Copy(void *to, const void *from, CopyContext &context) const override;
    std::optional<size_t> Count(const void *place) const override { return operations.count(place); }
    Place ElementAt(void *place, size_t index) const override;

    const FieldType &ElementType() const { return element(); }
    bool IsArray() const { return operations.reset != nullptr; }
    void Resize(void *place, size_t count) const;
    // Leaves a vector empty but an array at full length. For example, a std::vector<int> of 1, 2,
    // 3 ends with no elements, while a std::array<int, 3> of the same numbers ends as 0, 0, 0.
    void Clear(void *place) const { IsArray() ? operations.reset(place) : operations.resize(place, 0); }

private:
    // Casts const away only because `operations.at` serves reading and writing alike. The result
    // is const again, so the element stays protected.
    const void *At(const void *place, size_t index) const { return operations.at(const_cast<void *>(place), index); }

    AnyFieldType element;
    Operations operations;
};

// std::map and std::unordered_map. In trees the keys are texts: names, numbers, or references to assets.
class MapField final : public FieldType {
public:
    struct Operations {
        size_t (*count)(const void *place);
        void (*clear)(void *place);
        // Passes the key as const because changing it in place would break the order or hashing of
        // the map. The value may be changed, though only if the caller has the right to change the
        // map.
        void (*walk)(const void *place, const std::function<void(const void *key, void *value)> &action);
        // Returns the value under the key that fillKey fills in. If there is none, creates it if `adds` is true, and
        // otherwise returns null. Also returns null if fillKey fails.
        void *(*find)(void *place, const std::function<bool(void *key)> &fillKey, bool adds);
    };

    constexpr MapField(const std::type_info &info, AnyFieldType key, AnyFieldType value, bool isSorted,
                       Operations operations)
        : FieldType(info), key(key), value(value), isSorted(isSorted), operations(operations) {}

    Value Get(const void *place) const override;
    void Set(void *place, const Value &value) const override;
    bool Read(void *place, const Value &value, ReadContext &context) const override;
    Value Write(const void *place, WriteContext &context) const override;
    void Copy(void *to, const void *from, CopyContext &context) const override;
    std::optional<size_t> Count(const void *place) const override { return operations.count(place); }
    Place ElementAt(void *place, size_t index) const override;
    Place ElementUnder(void *place, const Value &key) const override;

    const FieldType &KeyType() const { return key(); }
    const FieldType &ElementType() const { return value(); }
    void *Find(void *place, const Value &wanted, bool adds) const;
    // The action runs inside a loop over the map, so it must not add or remove entries. Collect
    // such changes and make them after the walk.
    void Walk(const void *place, const std::function<void(const void *key, void *value)> &action) const {
        operations.walk(place, action);
    }
    void Clear(void *place) const { operations.clear(place); }

private:
    AnyFieldType key;
    AnyFieldType value;
    // True if the map type has a key_compare, as std::map does. A std::unordered_map has none, and
    // its walk order is unspecified, so output that must be stable can't rely on that order.
    bool isSorted;
    Operations operations;
};

class OptionalField final : public FieldType {
public:
    // An empty optional shows as a null pointer from `get`. The pointers lead into the optional
    // itself, so they are valid only until its content is reset or made anew.
    struct Operations {
        void *(*get)(const void *place);
        void *(*make)(void *place);
        void (*reset)(void *place);
    };

    constexpr OptionalField(const std::type_info &info, AnyFieldType content, Operations operations)
        : FieldType(info), content(content), operations(operations) {}

    Value Get(const void *place) const override;
    void Set(void *place, const Value &value) const override;
    bool Read(void *place, const Value &value, ReadContext &context) const override;
    Value Write(const void *place, WriteContext &context) const override;
    void Copy(void *to, const void *from, CopyContext &context) const override;
    Instance ObjectIn(void *place) const override;

    const FieldType &ContentType() const { return content(); }
    void *ContentOf(const void *place) const { return operations.get(place); }
    // Starts with new content even if there already was some, which is destroyed. To keep and
    // change existing content, use ContentOf and call this only if that returns null.
    void *Make(void *place) const { return operations.make(place); }
    void Reset(void *place) const { operations.reset(place); }

private:
    AnyFieldType content;
    Operations operations;
};

// Always inlined, even in development builds, since these functions only cast.
template <typename T>
[[gnu::always_inline]] inline const T &As(const void *place) {
    // Nothing checks the cast. An address of a derived object isn't enough, since its base may
    // begin elsewhere: cast through the Type first, as Instance::At does.
    return *static_cast<const T *>(place);
}
template <typename T>
[[gnu::always_inline]] inline T &As(void *place) {
    return *static_cast<T *>(place);
}

// Provides the FieldType object that all fields of a C++ type share.
template <typename T>
struct FieldKind {
    // Must list the same cases as Get below. A case that is added to only one of them would make a
    // field count as opaque and yet have a form, or the reverse.
    static constexpr bool isOpaque = !BuiltInField<T> && !std::is_enum_v<T> && !HasValueForm<T> && !DescribesItself<T>;

    // The first case that fits wins. A class with FromValue and ToValue as well as Describe is
    // thus handled by its value form, not field by field.
    static const FieldType &Get() {
        if constexpr (BuiltInField<T>) {
            // Looked up once at run time. The other cases are constexpr objects, which need no
            // such initialization on the first call.
            static const FieldType &type = BuiltInFieldType(typeid(T));
            return type;
        } else if constexpr (std::is_enum_v<T>) {
            static constexpr EnumField type(typeid(T), {NumberIn, SetNumber, BoxNumber});
            return type;
        } else if constexpr (HasValueForm<T>) {
            static constexpr ValueFormField<T> type;
            return type;
        } else if constexpr (DescribesItself<T>) {
            static constexpr RecordField type(typeid(T), &DescribedType<T>, {Box, Unbox});
            return type;
        } else {
            static constexpr OpaqueField<T> type;
            return type;
        }
    }

private:
    static int32_t NumberIn(const void *place) { return static_cast<int32_t>(As<T>(place)); }
    static void SetNumber(void *place, int32_t number) { As<T>(place) = T(number); }
    static Value BoxNumber(int32_t number) { return T(number); }

    // The check happens at compile time but the failure at run time. Without it, a record with a
    // std::unique_ptr member wouldn't compile as a field, even if nobody ever boxes it.
    static Value Box(const void *place) {
        if constexpr (std::copy_constructible<T>)
            return Value::Box(As<T>(place));
        else
            throw InvalidOperationError(Type::Of<T>().FullName() + " cannot be copied into a value");
    }
    static void Unbox(void *place, const Value &value) {
        if constexpr (std::is_copy_assignable_v<T>) {
            // Accepts only a boxed T and never fills in single fields. ThrowNotA has to leave by
            // an exception, since the pointer is dereferenced right after it.
            const T *record = value.Unbox<T>();
            if (!record)
                ThrowNotA(typeid(T), value);
            As<T>(place) = *record;
        } else
            throw InvalidOperationError(Type::Of<T>().FullName() + " cannot be copied from a value");
    }
};

// T may be const, as in std::shared_ptr<const T>. Record is the same class without const, which is
// what descriptions and newly created objects use.
template <typename T, typename Pointer>
struct OwnerKind {
    using Record = std::remove_const_t<T>;
    // Set without looking at T, so asking about a pointer doesn't require its class to be
    // complete.
    static constexpr bool isOpaque = false;
    // Tells the two pointers apart by whether they can be copied: a std::shared_ptr can, a
    // std::unique_ptr can't.
    static constexpr bool isShared = std::copy_constructible<Pointer>;

    static const FieldType &Get() {
        static constexpr OwnerField type(typeid(Pointer), &DescribedType<Record>, Operations());
        return type;
    }

private:
    static constexpr OwnerField::Operations Operations() {
        // The braces set every function to null, so `take` and `share` stay null where the code
        // below doesn't assign them.
        OwnerField::Operations operations{};
        operations.get = [](const void *place) {
            auto *object = const_cast<Record *>(As<Pointer>(place).get());
            return object ? Instance::Of(*object) : Instance();
        };
        // The branches differ in who makes the pointer: Create already returns a shared one, while
        // New returns a bare object that the std::unique_ptr takes over at once.
        operations.make = [](void *place, const Type *type) {
            if (!type)
                As<Pointer>(place) = nullptr;
            else if constexpr (isShared)
                As<Pointer>(place) = type->Create<Record>();
            else
                As<Pointer>(place) = Pointer(type->New<Record>());
        };
        if constexpr (isShared) {
            operations.box = [](const void *place) { return Value::Box(As<Pointer>(place)); };
            operations.unbox = [](void *place, const Value &value) { As<Pointer>(place) = Convert<Pointer>(value); };
            // A std::shared_ptr<void> no longer knows its class, so `type` says where the Record
            // lies in the object. With several base classes this can be a different address.
            operations.take = [](void *place, const std::shared_ptr<void> &object, const Type &type) {
                As<Pointer>(place) = type.CastShared<Record>(object);
            };
            if constexpr (std::is_const_v<T>)
                operations.share = [](void *to, const void *from) { As<Pointer>(to) = As<Pointer>(from); };
        } else {
            // Boxes a std::shared_ptr that owns nothing: it's made from an empty one and only
            // carries the address. The record keeps its single owner and isn't deleted with the
            // Value, but the Value must not be used after the owner lets go of the record.
            operations.box = [](const void *place) {
                return Value::Box(std::shared_ptr<T>(std::shared_ptr<void>(), As<Pointer>(place).get()));
            };
            // Accepts only null, which destroys the record. Anything else would need a second
            // owner, as the Value can't give up its own share.
            operations.unbox = [](void *place, const Value &value) {
                if (!value.IsNull())
                    throw InvalidOperationError("A value cannot take the place of a record with one owner");
                As<Pointer>(place) = nullptr;
            };
        }
        return operations;
    }
};
template <typename T>
struct FieldKind<std::unique_ptr<T>> : OwnerKind<T, std::unique_ptr<T>> {};
template <typename T>
struct FieldKind<std::shared_ptr<T>> : OwnerKind<T, std::shared_ptr<T>> {};

template <typename T>
struct FieldKind<Ref<T>> {
    static constexpr bool isOpaque = false;

    static const FieldType &Get() {
        // Without const, Ref<T> and Ref<const T> compare against the same pointer type.
        static constexpr ReferenceField type(typeid(Ref<T>), typeid(std::remove_const_t<T> *));
        return type;
    }
};

template <typename T, typename Element>
struct ListKind {
    // A list is only as readable as its elements: a vector of callbacks is opaque like a single
    // callback, and so is a vector of such vectors.
    static constexpr bool isOpaque = FieldKind<Element>::isOpaque;

    static const FieldType &Get() {
        static constexpr ListField type(typeid(T), &FieldKind<Element>::Get, {Count, At, Resize, Reset()});
        return type;
    }

private:
    static size_t Count(const void *place) { return As<T>(place).size(); }
    static void *At(void *place, size_t index) { return &As<T>(place)[index]; }
    // Growing a vector can move its elements, so fetch addresses from At again afterwards. A
    // std::array has no resize, and for it this does nothing.
    static void Resize(void *place, size_t count) {
        if constexpr (requires(T &list) { list.resize(count); })
            As<T>(place).resize(count);
    }
    // Returns null for a type that has clear, which is how ListField tells a vector from an array.
    static constexpr auto Reset() -> void (*)(void *place) {
        if constexpr (requires(T &list) { list.clear(); })
            return nullptr;
        else
            return [](void *place) {
                // Rebuilds the array where it stands instead of assigning a new one, so the
                // elements needn't be assignable. The empty parentheses of the construction set
                // plain numbers to zero.
                std::destroy_at(static_cast<T *>(place));
                std::construct_at(static_cast<T *>(place));
            };
    }
};
// Leaves out std::vector<bool>, which packs its elements into bits that have no address for At to
// return. It falls back to the general FieldKind, where it's a built-in type.
template <typename Element>
    requires(!std::same_as<Element, bool>)
struct FieldKind<std::vector<Element>> : ListKind<std::vector<Element>, Element> {};
template <typename Element, size_t count>
struct FieldKind<std::array<Element, count>> : ListKind<std::array<Element, count>, Element> {};

// Recognizes a map by what it can do. A std::vector fails for lack of a key_type and a std::set
// for lack of a mapped_type, so neither is mistaken for one.
template <typename T>
concept MapType = requires(T &map, typename T::key_type key) {
    { map[key] } -> std::same_as<typename T::mapped_type &>;
    map.find(key);
    map.clear();
};

template <MapType T>
struct FieldKind<T> {
    using Key = typename T::key_type;
    using Mapped = typename T::mapped_type;
    // One opaque side is enough, because an entry can't be written without both its key and its
    // value.
    static constexpr bool isOpaque = FieldKind<Key>::isOpaque || FieldKind<Mapped>::isOpaque;

    static const FieldType &Get() {
        static constexpr MapField type(
            typeid(T), &FieldKind<Key>::Get, &FieldKind<Mapped>::Get, requires { typename T::key_compare; },
            {[](const void *place) { return As<T>(place).size(); }, [](void *place) { As<T>(place).clear(); },
             [](const void *place, const std::function<void(const void *, void *)> &action) {
                 for (const auto &[key, value] : As<T>(place))
                     action(&key, const_cast<Mapped *>(&value));
             },
             [](void *place, const std::function<bool(void *)> &fillKey, bool adds) -> void * {
                 // The key is built outside the map and filled in by the caller, who knows its
                 // FieldType. If that fails, the map hasn't been touched, even when `adds` is
                 // true.
                 Key key{};
                 if (!fillKey(&key))
                     return nullptr;
                 // The brackets create a missing entry with an empty value. If the map holds only
                 // "a", asking for "b" returns a new value and leaves two entries. Without `adds`,
                 // the same request returns null and leaves one.
                 if (adds)
                     return &As<T>(place)[std::move(key)];
                 auto found = As<T>(place).find(key);
                 return found == As<T>(place).end() ? nullptr : &found->second;
             }});
        return type;
    }
};

template <typename T>
struct FieldKind<std::optional<T>> {
    static constexpr bool isOpaque = FieldKind<T>::isOpaque;

    static const FieldType &Get() {
        static constexpr OptionalField type(
            typeid(std::optional<T>), &FieldKind<T>::Get,
            {[](const void *place) -> void * {
                 const std::optional<T> &optional = As<std::optional<T>>(place);
                 return optional ? const_cast<T *>(&*optional) : nullptr;
             },
             [](void *place) -> void * { return &As<std::optional<T>>(place).emplace(); },
             [](void *place) { As<std::optional<T>>(place).reset(); }});
        return type;
    }
};

}

// Every call for the same T returns the same object, which lives until the program ends. A
// description can therefore keep its address.
template <typename T>
const FieldType &FieldType::Of() {
    return Detail::FieldKind<T>::Get();
}

}
