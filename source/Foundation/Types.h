#pragma once

#include "Foundation/Value.h"

#include <atomic>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <typeinfo>
#include <vector>

namespace Foundation {

class FieldType;
class Type;
class TypeBuilder;
class TypeRegistry;
struct TypeSource;
// A class that is made, found or changed by name declares `static void Describe(TypeDescription<Itself> type);` and
// describes itself once, in its .cpp file: see Describe.h.
template <typename T>
class TypeDescription;

// Additional information on a described class or member, such as "inject the constructor" or "never write this field".
// Any type can serve as a mark.
class Marks {
public:
    template <typename Mark>
    void Add(Mark mark) {
        marks.push_back(Value::Box(std::move(mark)));
    }
    template <typename Mark>
    const Mark *Find() const {
        for (const Value &mark : marks) {
            if (const Mark *found = mark.Unbox<Mark>())
                return found;
        }
        return nullptr;
    }

private:
    std::vector<Value> marks;
};

struct Member {
    std::string name;
    const Type *declarer = nullptr;
    Marks marks;
};

struct Field : Member {
    const FieldType *type = nullptr;
    ptrdiff_t offset = 0;
    // Whether the field is state: reached by name like any field, but neither saved nor copied.
    bool isState = false;
    // Whether the field is named like its member, so that renaming the member changes the name.
    bool isNamedByMember = false;

    void *In(void *declaringObject) const { return static_cast<char *>(declaringObject) + offset; }
    const void *In(const void *declaringObject) const { return static_cast<const char *>(declaringObject) + offset; }
};

struct Property : Member {
    const FieldType *type = nullptr;
    std::function<Value(void *declaringObject)> get;
    // Null if the property can only be read.
    std::function<void(void *declaringObject, const Value &value)> set;
};

struct Method : Member {
    std::vector<const FieldType *> parameters;
    const FieldType *result = nullptr;
    // Arguments are converted to the declared types; too few or too many throw an ArgumentError.
    std::function<Value(void *declaringObject, std::span<const Value> arguments)> call;
};

struct Constant : Member {
    const FieldType *type = nullptr;
    Value value;
};

// Provides the arguments of a constructor, by type. The service container is one.
class ArgumentSource {
public:
    virtual ~ArgumentSource() = default;
    // The object of exactly this type, or null.
    virtual std::shared_ptr<void> Resolve(const Type &type) = 0;
};

struct Constructor {
    std::vector<const Type *> parameters;
    std::function<std::shared_ptr<void>(ArgumentSource &source)> create;
};

enum class TypeShape : uint8_t { Unknown, Concrete, Abstract, Interface };

// An interface is an abstract class without data.
template <typename T>
constexpr TypeShape ShapeOf() {
    if constexpr (std::is_abstract_v<T>)
        return sizeof(T) == sizeof(void *) ? TypeShape::Interface : TypeShape::Abstract;
    else
        return TypeShape::Concrete;
}

// The description of a class at run time. There is one Type for each class, so they compare by address. The Type of a
// class without a description still has an identity, its bases and a name for messages, but no members.
class Type {
public:
    // Finds a class by its full name, which may be followed by a comma and the module. Null if no class has it.
    static const Type *Find(std::string_view fullName);
    static const Type &Of(const std::type_info &info);
    template <typename T>
    static const Type &Of() {
        static constinit std::atomic<const Type *> known = nullptr;
        return Of(known, typeid(T), ShapeOf<T>());
    }
    // The class behind a pointer type, for code that sees only the class's declaration. Null if the program has not yet
    // used the Type of this class, or of one derived from it.
    static const Type *FindPointee(const std::type_info &pointer);
    // The class that the object was created as.
    template <typename T>
    static const Type &OfObject(const T &object) {
        return Of(typeid(object), TypeShape::Concrete);
    }
    // Every described class that derives from or implements the base, itself included, ordered by full name.
    static std::vector<const Type *> AllDerivedFrom(const Type &base);

    const std::string &FullName() const { return fullName; }
    std::string_view Name() const;
    // The directory under source/ that holds the class.
    std::string_view Module() const { return module; }
    const std::type_info &Info() const { return *info; }
    bool IsDescribed() const { return source.load(std::memory_order_acquire) != nullptr; }
    bool IsInterface() const;
    // True for interfaces, too.
    bool IsAbstract() const;
    // Whether Create and New can make an object of the class.
    bool CanCreate() const;

    const Type *BaseType() const;
    // The class's own interfaces in declaration order, then those of its bases.
    std::vector<const Type *> Interfaces() const;
    bool DerivesFrom(const Type &other) const;
    // The same object seen as one of its bases or interfaces; null if its class has no such base.
    void *Cast(void *object, const Type &to) const;
    // Like Cast, for a class that is known only by the type of a pointer to it.
    void *CastToPointee(void *object, const std::type_info &pointer) const;
    const void *Cast(const void *object, const Type &to) const { return Cast(const_cast<void *>(object), to); }

    // Makes a new object with the first constructor, which must take no parameters here.
    std::shared_ptr<void> Create() const;
    template <typename T>
    std::shared_ptr<T> Create() const {
        return CastShared<T>(Create());
    }
    // The object as a T; another class throws a CastError.
    template <typename T>
    std::shared_ptr<T> CastShared(std::shared_ptr<void> object) const {
        void *cast = Cast(object.get(), Of<T>());
        if (!cast)
            ThrowCast(Of<T>());
        return std::shared_ptr<T>(std::move(object), static_cast<T *>(cast));
    }
    // Makes an object on the heap, for owners in the engine layer. It must be deleted as a T.
    template <typename T>
    T *New() const {
        return static_cast<T *>(NewFor(Of<T>()));
    }
    const std::vector<Constructor> &Constructors() const;

    // The class's own members in declaration order. The Find functions look in the bases, too, nearest first.
    const std::vector<Field> &Fields() const;
    const std::vector<Property> &Properties() const;
    const std::vector<Method> &Methods() const;
    const std::vector<Constant> &Constants() const;
    const Field *FindField(std::string_view name) const;
    const Property *FindProperty(std::string_view name) const;
    const Method *FindMethod(std::string_view name) const;
    // Every field of the object, those of the bases first.
    void ForEachField(const std::function<void(const Field &field)> &action) const;

    // The mark of the class itself, or of the nearest base that has one; null if there is none.
    template <typename Mark>
    const Mark *FindMark() const {
        for (const Type *type = this; type; type = type->BaseType()) {
            if (const Mark *mark = type->OwnMarks().Find<Mark>())
                return mark;
        }
        return nullptr;
    }
    const Marks &OwnMarks() const;

private:
    friend class TypeBuilder;
    friend class TypeRegistry;
    struct Details;

    Type() = default;
    static const Type &Of(const std::type_info &info, TypeShape shape);
    // Finds the type and stores it in `known` for the next call. The code is in the .cpp file, so that it isn't
    // compiled again for every class.
    static const Type &Of(std::atomic<const Type *> &known, const std::type_info &info, TypeShape shape);
    const Details &Described() const;
    template <typename M>
    const M *FindMember(std::vector<M> Details::*members, std::string_view name) const;
    void *NewFor(const Type &wanted) const;
    [[noreturn]] void ThrowCast(const Type &wanted) const;

    std::string fullName;
    std::string_view module;
    const std::type_info *info = nullptr;
    std::atomic<const TypeSource *> source = nullptr;
    std::atomic<TypeShape> shape = TypeShape::Unknown;
    mutable std::atomic<const Details *> details = nullptr;
};

// The members of an enumeration by name and number.
class EnumType {
public:
    struct Item {
        std::string name;
        int32_t number;
    };

    static const EnumType *Find(std::string_view fullName);
    static const EnumType *Find(const std::type_info &info);
    // An enumeration that nobody described throws an ArgumentError.
    static const EnumType &Of(const std::type_info &info);
    template <typename E>
    static const EnumType &Of() {
        static const EnumType &type = Of(typeid(E));
        return type;
    }

    const std::string &FullName() const { return fullName; }
    std::string_view Name() const;
    const std::type_info &Info() const { return *info; }
    const std::vector<Item> &Items() const { return items; }
    // The member's name, or the number as text when no member has it.
    std::string NameOf(int32_t number) const;
    std::optional<int32_t> NumberOf(std::string_view name) const;

private:
    friend class TypeRegistry;

    std::string fullName;
    const std::type_info *info = nullptr;
    std::vector<Item> items;
};

template <typename E>
    requires std::is_enum_v<E>
std::string NameOf(E member) {
    return EnumType::Of<E>().NameOf(static_cast<int32_t>(member));
}

template <typename E>
    requires std::is_enum_v<E>
std::optional<E> ParseEnum(std::string_view name) {
    if (std::optional<int32_t> number = EnumType::Of<E>().NumberOf(name))
        return static_cast<E>(*number);
    return std::nullopt;
}

}

using namespace Foundation;
