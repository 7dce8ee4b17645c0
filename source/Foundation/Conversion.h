#pragma once

#include "Foundation/Value.h"

#include <concepts>
#include <optional>
#include <string>

namespace Foundation {

// The one general conversion between kinds. A value that is already a T stays as it is. Otherwise
// - numbers, booleans (1 or 0) and enumeration members (their number) become numbers or booleans;
// - all of these become texts, too;
// - texts are parsed as numbers or booleans, or throw a FormatError;
// - null becomes a null list, dictionary or reference, or an empty std::optional.
// Everything else throws a CastError. For an integer, 2.5 is rounded to 2 (half to even), "2.5" throws a FormatError,
// and what doesn't fit throws an OverflowError.
template <typename T>
T Convert(const Value &value);

// Like Convert, but returns nullopt if the value doesn't convert.
template <typename T>
std::optional<T> TryConvert(const Value &value) {
    try {
        return Convert<T>(value);
    } catch (const Error &) {
        return std::nullopt;
    }
}

namespace Detail {

template <PlainValue T>
T ConvertToPlain(const Value &value);
std::string ConvertToText(const Value &value);
int32_t ConvertToEnum(const Value &value, const std::type_info &type);
[[noreturn]] void ThrowNotA(const std::type_info &type, const Value &value);

// How a T is read from a value. This general form is for types that a Value holds in a box.
template <typename T>
struct Converter {
    static T From(const Value &value) {
        if (const T *object = value.Unbox<T>())
            return *object;
        if constexpr (CanBeNone<T> && std::constructible_from<T, std::nullptr_t>)
            if (value.IsNull())
                return T(nullptr);
        ThrowNotA(typeid(T), value);
    }
};

template <PlainValue T>
struct Converter<T> {
    static T From(const Value &value) { return value.Is<T>() ? value.Get<T>() : ConvertToPlain<T>(value); }
};

template <Enumeration E>
struct Converter<E> {
    static E From(const Value &value) { return static_cast<E>(ConvertToEnum(value, typeid(E))); }
};

template <>
struct Converter<std::string> {
    static std::string From(const Value &value) { return ConvertToText(value); }
};
template <>
struct Converter<Value> {
    static Value From(const Value &value) { return value; }
};
template <>
struct Converter<List> {
    static List From(const Value &value) { return value.AsList(); }
};
template <>
struct Converter<Dictionary> {
    static Dictionary From(const Value &value) { return value.AsDictionary(); }
};

template <typename T>
struct Converter<std::shared_ptr<T>> {
    static std::shared_ptr<T> From(const Value &value) {
        std::shared_ptr<T> object = value.UnboxShared<T>();
        if (!object && !value.IsNull())
            ThrowNotA(typeid(T), value);
        return object;
    }
};

template <typename T>
struct Converter<std::optional<T>> {
    static std::optional<T> From(const Value &value) {
        return value.IsNull() ? std::nullopt : std::optional<T>(Converter<T>::From(value));
    }
};

}

template <typename T>
T Convert(const Value &value) {
    return Detail::Converter<T>::From(value);
}

}
