/*
 * Converts a Value of one kind to a C++ number, a text or an enumeration number. Conversions to
 * numbers and texts are lenient and share WithNumber, which picks the stored type and passes the
 * number to a generic action. The conversion to an enumeration is strict and accepts only a member
 * of that very type, or else reports the mismatch through ThrowNotA.
 */
#include "Foundation/Conversion.h"

#include "Foundation/Numbers.h"
#include "Foundation/Types.h"

namespace Foundation::Detail {

namespace {

// Calls the action with the value's number: that of an integer, float, double, boolean or enumeration member. For other
// kinds it returns the result of the alternative.
template <typename Action, typename Alternative>
auto WithNumber(const Value &value, Action action, Alternative alternative) {
    // The return type is deduced, so the action must return the same type for every kind of
    // number, and the alternative must return it too. A new numeric kind needs a case here, or it
    // falls to the alternative.
    switch (value.Kind()) {
    case ValueKind::Bool:
        return action(value.Get<bool>());
    case ValueKind::Int8:
        return action(value.Get<int8_t>());
    case ValueKind::UInt8:
        return action(value.Get<uint8_t>());
    case ValueKind::Int16:
        return action(value.Get<int16_t>());
    case ValueKind::UInt16:
        return action(value.Get<uint16_t>());
    case ValueKind::Int32:
        return action(value.Get<int32_t>());
    case ValueKind::UInt32:
        return action(value.Get<uint32_t>());
    case ValueKind::Int64:
        return action(value.Get<int64_t>());
    case ValueKind::UInt64:
        return action(value.Get<uint64_t>());
    case ValueKind::Float:
        return action(value.Get<float>());
    case ValueKind::Double:
        return action(value.Get<double>());
    case ValueKind::Enum:
        return action(value.EnumNumber());
    default:
        return alternative();
    }
}

}

template <PlainValue T>
T ConvertToPlain(const Value &value) {
    // Text holds no number for WithNumber, so it is parsed before the kinds are told apart.
    if (value.IsText())
        return Parse<T>(value.AsText());
    return WithNumber(
        value,
        []<typename From>(From number) -> T {
            // For a boolean target, every number but zero is true: 0.5 gives true instead of being
            // converted to an integer first. A boolean source becomes 1 or 0, and other pairs go
            // through Checked.
            if constexpr (std::is_same_v<T, bool>)
                return number != From(0);
            else if constexpr (std::is_same_v<From, bool>)
                return number ? T(1) : T(0);
            else
                return Checked<T>(number);
        },
        [&] { return value.Get<T>(); });
}

// The template's body is only in this file, so other files can link only to the types listed here.
// A further type needs its own line.
template bool ConvertToPlain(const Value &value);
template int8_t ConvertToPlain(const Value &value);
template uint8_t ConvertToPlain(const Value &value);
template int16_t ConvertToPlain(const Value &value);
template uint16_t ConvertToPlain(const Value &value);
template int32_t ConvertToPlain(const Value &value);
template uint32_t ConvertToPlain(const Value &value);
template int64_t ConvertToPlain(const Value &value);
template uint64_t ConvertToPlain(const Value &value);
// Where int64_t is long, long long is a distinct type of the same size and needs its own
// instantiation.
template long long ConvertToPlain(const Value &value);
template unsigned long long ConvertToPlain(const Value &value);
template float ConvertToPlain(const Value &value);
template double ConvertToPlain(const Value &value);

std::string ConvertToText(const Value &value) {
    // Must come before WithNumber, which would turn a member into the digits of its number instead
    // of its name.
    if (value.Kind() == ValueKind::Enum)
        return value.Enum().NameOf(int32_t(value.EnumNumber()));
    return WithNumber(value, [](auto number) { return ToText(number); }, [&] { return std::string(value.AsText()); });
}

int32_t ConvertToEnum(const Value &value, const std::type_info &type) {
    // The kind is tested first, so that Enum() is asked only of an enumeration value. Since
    // ThrowNotA doesn't return, the number below always belongs to the requested type.
    if (value.Kind() != ValueKind::Enum || value.Enum().Info() != type)
        ThrowNotA(type, value);
    return int32_t(value.EnumNumber());
}

void ThrowNotA(const std::type_info &type, const Value &value) {
    // Names what was found as exactly as possible: an object by its boxed type, a member by its
    // enumeration, and anything else by its kind.
    std::string found(value.IsObject()                  ? Type::Of(value.BoxedType()).FullName()
                      : value.Kind() == ValueKind::Enum ? value.Enum().FullName()
                                                        : KindName(value.Kind()));
    throw CastError("Expected " + Type::Of(type).FullName() + ", found " + found);
}

}
