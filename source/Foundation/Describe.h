#pragma once

// How a class describes itself. It declares `static void Describe(TypeDescription<Itself> type);`, and its .cpp file
// says:
//
//     void SpawnerMechanic::Describe(TypeDescription<SpawnerMechanic> type) {
//         type.Base<Mechanic>().Interface<IBreakObserver>()
//             .Constructor<TypedLogger *>()
//             .Fields<&SpawnerMechanic::delay, &SpawnerMechanic::targets>()
//             .Field<&SpawnerMechanic::kind>("type")
//             .State<&SpawnerMechanic::pending>("pending")
//             .Methods<&SpawnerMechanic::Reset, &SpawnerMechanic::Spawn>();
//     }
//     DESCRIBED_TYPE(SpawnerMechanic, "MatchGame.SpawnerMechanic")
//
//     DESCRIBED_ENUM(Direction, "MatchGame.Direction", {"Up", Direction::Up}, {"Down", Direction::Down})
//
// A record that is only a part of others needs no DESCRIBED_TYPE. Fields may be private. A field that names a class is
// a `const Type *`: files give the class's name, and an unknown one is reported with its place.

#include "Foundation/FieldKinds.h"
#include "Foundation/FieldType.h"

#include <tuple>

namespace Foundation {

namespace Detail {

// A new object. If it is a Target, `target` points to it, too, so that it can be deleted without knowing its class.
struct Made {
    void *object;
    Target *target = nullptr;
};

// Puts an object that was made by name into a std::shared_ptr.
struct Sharing {
    std::shared_ptr<void> operator()(Made made) const;

    // Only set for classes that don't derive from Target.
    void (*destroy)(void *object) = nullptr;
    // Only set for classes with std::enable_shared_from_this.
    std::shared_ptr<void> (*share)(void *object) = nullptr;
};

struct PlainConstructor {
    Made (*make)() = nullptr;
    Sharing share;
};

// A field that is named after its C++ member. `signature` comes from SignatureOver, and NameIn finds the name in it.
struct FieldBySignature {
    const char *signature;
    AnyFieldType type;
    ptrdiff_t offset;
};

}

struct TypeSource;

// Collects what the description of a class says. Nothing here depends on the class, so it is compiled only once.
class TypeBuilder {
public:
    // Adds the description from the source. The source is null for a class that doesn't describe itself.
    TypeBuilder(const Type &type, const TypeSource *source);
    ~TypeBuilder();

    void SetBase(const Type &base);
    void AddInterface(const Type &type);
    void SetAbstract();
    void AddConstructor(std::span<const Detail::AnyType> parameters,
                        std::shared_ptr<void> (*create)(ArgumentSource &source));
    Marks &AddField(std::string_view name, const FieldType &type, ptrdiff_t offset, bool isState);
    void AddFields(std::span<const Detail::FieldBySignature> fields);
    Marks &AddProperty(std::string_view name, const FieldType &type, Value (*get)(void *object),
                       void (*set)(void *object, const Value &value));
    // The result's type is null for a method that returns nothing.
    Marks &AddMethod(std::string_view name, std::span<const Detail::AnyFieldType> parameters,
                     Detail::AnyFieldType result, Value (*call)(void *object, std::span<const Value> arguments));
    Marks &AddConstant(std::string_view name, const FieldType &type, Value value);
    Marks &ClassMarks();

    std::unique_ptr<Type::Details> Finish();

private:
    const Type &type;
    std::unique_ptr<Type::Details> details;
};

// A class as it is known at compile time, and the function that describes it.
struct TypeSource {
    const std::type_info &info;
    TypeShape shape;
    // Only set for classes with a default constructor.
    Detail::PlainConstructor constructor;
    void (*describe)(TypeBuilder &builder);
};

namespace Detail {

// Returns the type that the source describes, and stores it in `known` for the next call.
const Type &ProvideType(std::atomic<const Type *> &known, const TypeSource &source);
[[noreturn]] void ThrowMissingArgument(const Type &type);

// How a constructor's parameter is requested and passed. Specialise it for further kinds of references to services.
template <typename T>
struct ConstructorParameter;
template <typename T>
struct ConstructorParameter<T *> {
    using Object = std::remove_const_t<T>;
    static T *Pass(const std::shared_ptr<void> &object) { return static_cast<T *>(object.get()); }
};
template <typename T>
struct ConstructorParameter<T &> {
    using Object = std::remove_const_t<T>;
    static T &Pass(const std::shared_ptr<void> &object) {
        if (!object)
            ThrowMissingArgument(Type::Of<Object>());
        return *static_cast<T *>(object.get());
    }
};
template <typename T>
struct ConstructorParameter<std::shared_ptr<T>> {
    using Object = std::remove_const_t<T>;
    static std::shared_ptr<T> Pass(const std::shared_ptr<void> &object) { return std::static_pointer_cast<T>(object); }
};
template <typename T>
struct ConstructorParameter<const std::shared_ptr<T> &> : ConstructorParameter<std::shared_ptr<T>> {};

template <typename T, typename... Arguments>
Made Make(Arguments &&...arguments) {
    T *object = new T(std::forward<Arguments>(arguments)...);
    if constexpr (std::is_convertible_v<T *, Target *>)
        return {object, object};
    else
        return {object};
}
template <typename T>
void Destroy(void *object) {
    delete static_cast<T *>(object);
}
template <typename T>
std::shared_ptr<void> Share(void *object) {
    return std::shared_ptr<T>(static_cast<T *>(object));
}

template <typename T>
constexpr Sharing SharingOf() {
    if constexpr (requires(T &object) { object.weak_from_this(); })
        return {nullptr, Share<T>};
    else if constexpr (std::is_convertible_v<T *, Target *>)
        return {};
    else
        return {Destroy<T>};
}

template <typename T>
constexpr PlainConstructor PlainConstructorOf() {
    if constexpr (std::is_default_constructible_v<T>)
        return {Make<T>, SharingOf<T>()};
    else
        return {};
}

template <typename T, typename... Parameters>
std::shared_ptr<void> Construct(ArgumentSource &source) {
    // Braces make sure that the arguments are resolved in the order of the parameters.
    const std::array<std::shared_ptr<void>, sizeof...(Parameters)> arguments{
        source.Resolve(Type::Of<typename ConstructorParameter<Parameters>::Object>())...};
    return [&]<size_t... indices>(std::index_sequence<indices...>) {
        return SharingOf<T>()(Make<T>(ConstructorParameter<Parameters>::Pass(arguments[indices])...));
    }(std::index_sequence_for<Parameters...>());
}

// The type that holds an argument or a result of a method during its conversion.
template <typename T>
struct Stored {
    using Type = std::remove_cvref_t<T>;
};
template <>
struct Stored<std::string_view> {
    using Type = std::string;
};
template <>
struct Stored<const char *> {
    using Type = std::string;
};
template <typename T>
    requires(std::is_class_v<T>)
struct Stored<T *> {
    using Type = std::conditional_t<std::is_base_of_v<Target, T> || std::is_abstract_v<T>, Ref<T>, T *>;
};
template <typename T>
    requires(std::is_base_of_v<Target, T>)
struct Stored<T &> {
    using Type = Ref<T>;
};
template <typename T>
using StoredType = typename Stored<T>::Type;

template <typename T>
T Pass(StoredType<T> &stored) {
    if constexpr (std::is_same_v<std::remove_cvref_t<T>, StoredType<T>>)
        return static_cast<T &&>(stored);
    else if constexpr (std::is_same_v<T, const char *>)
        return stored.c_str();
    else if constexpr (std::is_pointer_v<T>)
        return stored.Get();
    else if constexpr (std::is_reference_v<T>)
        return *stored;
    else
        return stored;
}

// Returns this function's own signature, in which the compiler writes the member's name.
template <auto member>
constexpr const char *SignatureOver() {
    return __PRETTY_FUNCTION__;
}
// Finds the member's name in a text from SignatureOver.
std::string_view NameIn(std::string_view signature);

template <typename T>
struct ClassMember;
template <typename Class, typename T>
struct ClassMember<T Class::*> {
    using Type = T;
};
template <typename T>
struct ClassMethod;
template <typename Class, typename R, typename... Parameters>
struct ClassMethod<R (Class::*)(Parameters...)> {
    using Result = R;
    using Arguments = std::tuple<StoredType<Parameters>...>;

    static constexpr std::array<AnyFieldType, sizeof...(Parameters)> types{&FieldKind<StoredType<Parameters>>::Get...};

    template <typename T, auto method>
    static Value Call(void *object, std::span<const Value> values) {
        Arguments arguments;
        return [&]<size_t... indices>(std::index_sequence<indices...>) -> Value {
            (FieldType::Of<StoredType<Parameters>>().Set(&std::get<indices>(arguments), values[indices]), ...);
            auto call = [&]() -> R {
                return (static_cast<T *>(object)->*method)(Pass<Parameters>(std::get<indices>(arguments))...);
            };
            if constexpr (std::is_void_v<R>) {
                call();
                return {};
            } else {
                const StoredType<R> result = call();
                return FieldType::Of<StoredType<R>>().Get(&result);
            }
        }(std::index_sequence_for<Parameters...>());
    }
};
template <typename Class, typename R, typename... Parameters>
struct ClassMethod<R (Class::*)(Parameters...) const> : ClassMethod<R (Class::*)(Parameters...)> {};
template <typename Class, typename R, typename... Parameters>
struct ClassMethod<R (Class::*)(Parameters...) noexcept> : ClassMethod<R (Class::*)(Parameters...)> {};
template <typename Class, typename R, typename... Parameters>
struct ClassMethod<R (Class::*)(Parameters...) const noexcept> : ClassMethod<R (Class::*)(Parameters...)> {};

}

template <typename T>
class TypeDescription {
public:
    explicit TypeDescription(TypeBuilder &builder) : builder(builder) {}

    // Names a base class from which marks and members are inherited.
    template <typename B>
    TypeDescription &Base() {
        static_assert(std::is_base_of_v<B, T>);
        builder.SetBase(Detail::DescribedType<B>());
        return *this;
    }
    template <typename I>
    TypeDescription &Interface() {
        static_assert(std::is_base_of_v<I, T>);
        builder.AddInterface(Detail::DescribedType<I>());
        return *this;
    }
    // Marks a class that only serves as a base, though C++ could create an object of it.
    TypeDescription &Abstract() {
        builder.SetAbstract();
        return *this;
    }

    // Names the constructor's parameters: T *, T & or std::shared_ptr<T>. The objects for them are found by type. A
    // default constructor needs no mention.
    template <typename... Parameters>
    TypeDescription &Constructor() {
        static constexpr std::array<Detail::AnyType, sizeof...(Parameters)> types{
            &Type::Of<typename Detail::ConstructorParameter<Parameters>::Object>...};
        builder.AddConstructor(types, &Detail::Construct<T, Parameters...>);
        return *this;
    }

    // Fields that are loaded, saved and copied, each named like its member.
    //
    // Only for data in files below content/, where tests notice a renamed member at once. In data that the game stores
    // or exchanges with others, a renamed member would silently lose its value: use Field and a fixed name there.
    // CommonSdk::ToJson, Populate, MessagePack and the like refuse these fields.
    template <auto... fields>
    TypeDescription &Fields() {
        const Detail::FieldBySignature all[] = {BySignature<fields>()...};
        builder.AddFields(all);
        return *this;
    }
    template <auto field, typename... Mark>
    TypeDescription &Field(std::string_view name, Mark... marks) {
        using Type = typename Detail::ClassMember<decltype(field)>::Type;
        static_assert(!Detail::FieldKind<Type>::isOpaque,
                      "Nothing says how to write this type: describe it, or name the member as State");
        return Add(builder.AddField(name, FieldType::Of<Type>(), OffsetOf(field), false), std::move(marks)...);
    }
    // A field that can be reached by name, but is neither saved nor copied.
    template <auto field, typename... Mark>
    TypeDescription &State(std::string_view name, Mark... marks) {
        using Type = typename Detail::ClassMember<decltype(field)>::Type;
        return Add(builder.AddField(name, FieldType::Of<Type>(), OffsetOf(field), true), std::move(marks)...);
    }
    // Without a setter the property is read-only.
    template <auto getter, auto setter = nullptr, typename... Mark>
    TypeDescription &Property(std::string_view name, Mark... marks) {
        using Type = Detail::StoredType<typename Detail::ClassMethod<decltype(getter)>::Result>;
        return Add(builder.AddProperty(name, FieldType::Of<Type>(), &GetProperty<getter>, SetterOf<setter>()),
                   std::move(marks)...);
    }
    // Methods that can be called by name, each named like its member.
    template <auto... methods>
    TypeDescription &Methods() {
        (Method<methods>(Detail::NameIn(Detail::SignatureOver<methods>())), ...);
        return *this;
    }
    template <auto method, typename... Mark>
    TypeDescription &Method(std::string_view name, Mark... marks) {
        using Method = Detail::ClassMethod<decltype(method)>;
        Detail::AnyFieldType result = nullptr;
        if constexpr (!std::is_void_v<typename Method::Result>)
            result = &Detail::FieldKind<Detail::StoredType<typename Method::Result>>::Get;
        return Add(builder.AddMethod(name, Method::types, result, &Method::template Call<T, method>),
                   std::move(marks)...);
    }
    template <typename Content, typename... Mark>
    TypeDescription &Constant(std::string_view name, Content content, Mark... marks) {
        using Type = Detail::StoredType<Content>;
        const Type stored(std::move(content));
        return Add(builder.AddConstant(name, FieldType::Of<Type>(), FieldType::Of<Type>().Get(&stored)),
                   std::move(marks)...);
    }
    template <typename M>
    TypeDescription &Mark(M mark) {
        return Add(builder.ClassMarks(), std::move(mark));
    }

private:
    template <auto field>
    static Detail::FieldBySignature BySignature() {
        using Type = typename Detail::ClassMember<decltype(field)>::Type;
        static_assert(!Detail::FieldKind<Type>::isOpaque,
                      "Nothing says how to write this type: describe it, or name the member as State");
        return {Detail::SignatureOver<field>(), &Detail::FieldKind<Type>::Get, OffsetOf(field)};
    }

    template <typename... Mark>
    TypeDescription &Add(Marks &list, Mark... marks) {
        (list.Add(std::move(marks)), ...);
        return *this;
    }

    template <typename Content, typename Class>
    static ptrdiff_t OffsetOf(Content Class::*field) {
        // Only addresses are computed, so no object has to exist at this one.
        T *object = reinterpret_cast<T *>(alignof(T) * 4096);
        return reinterpret_cast<char *>(&(object->*field)) - reinterpret_cast<char *>(object);
    }

    template <auto getter>
    static Value GetProperty(void *object) {
        const Detail::StoredType<typename Detail::ClassMethod<decltype(getter)>::Result> value =
            (static_cast<T *>(object)->*getter)();
        return FieldType::Of<std::remove_const_t<decltype(value)>>().Get(&value);
    }
    using Setter = void (*)(void *object, const Value &value);
    template <auto setter>
    static constexpr Setter SetterOf() {
        if constexpr (std::is_null_pointer_v<decltype(setter)>)
            return nullptr;
        else
            return [](void *object, const Value &value) {
                Detail::ClassMethod<decltype(setter)>::template Call<T, setter>(object, {&value, 1});
            };
    }

    TypeBuilder &builder;
};

namespace Detail {

template <typename T>
void DescribeWith(TypeBuilder &builder) {
    T::Describe(TypeDescription<T>(builder));
}

template <typename T>
inline constexpr TypeSource sourceOf{typeid(T), ShapeOf<T>(), PlainConstructorOf<T>(), &DescribeWith<T>};

template <typename T>
const Type &DescribedType() {
    if constexpr (DescribesItself<T>) {
        static constinit std::atomic<const Type *> known = nullptr;
        return ProvideType(known, sourceOf<T>);
    } else
        return Type::Of<T>();
}

}

// Links a class into the list of those that can be found by name.
struct TypeRegistration {
    TypeRegistration(const TypeSource &source, std::string_view fullName, std::string_view file);

    const TypeSource &source;
    const std::string_view fullName;
    const std::string_view module;
    const TypeRegistration *const next;
};

struct EnumMember {
    template <typename E>
    constexpr EnumMember(std::string_view name, E member) : name(name), number(static_cast<int32_t>(member)) {}

    std::string_view name;
    int32_t number;
};

struct EnumRegistration {
    EnumRegistration(const std::type_info &info, std::string_view fullName, std::span<const EnumMember> members);

    const std::type_info &info;
    const std::string_view fullName;
    const std::span<const EnumMember> members;
    const EnumRegistration *const next;
};

}

#define FOUNDATION_JOIN_NOW(a, b) a##b
#define FOUNDATION_JOIN(a, b) FOUNDATION_JOIN_NOW(a, b)

#define DESCRIBED_TYPE(Class, fullName)                                                                                \
    static const ::Foundation::TypeRegistration FOUNDATION_JOIN(typeRegistration, __COUNTER__)(                        \
        ::Foundation::Detail::sourceOf<Class>, fullName, __FILE__);

#define DESCRIBED_ENUM(Enum, fullName, ...) DESCRIBED_ENUM_AS(Enum, fullName, __COUNTER__, __VA_ARGS__)
#define DESCRIBED_ENUM_AS(Enum, fullName, number, ...)                                                                 \
    static constexpr ::Foundation::EnumMember FOUNDATION_JOIN(enumMembers, number)[] = {__VA_ARGS__};                  \
    static const ::Foundation::EnumRegistration FOUNDATION_JOIN(enumRegistration, number)(                             \
        typeid(Enum), fullName, FOUNDATION_JOIN(enumMembers, number));

using namespace Foundation;
