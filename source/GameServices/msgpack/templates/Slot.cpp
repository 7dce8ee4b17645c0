/*
 * Works on a value known only by its address and run-time type. Content and MakeContent look
 * through optionals and owners to the value inside, the latter creating what is absent; IsMissing
 * and RunTimeType build on Content. Clear, ToValue and Assign act on the slot's own type without
 * unwrapping it. A null address stands for a value that does not exist, while the type remains
 * known.
 */
#include "GameServices/msgpack/templates/Slot.h"

#include "Foundation/Format.h"

namespace gs::msgpack {

using Foundation::Detail::As;
using Foundation::Detail::EnumField;
using Foundation::Detail::ListField;
using Foundation::Detail::MapField;
using Foundation::Detail::OptionalField;
using Foundation::Detail::OwnerField;

static bool IsTree(const DataType &type) { return type.Is<Value>() || type.Is<List>() || type.Is<Dictionary>(); }

[[noreturn]] static void ThrowMismatch(const DataType &type) {
    throw CastError(Format("The template is not one for {0}", type.Name()));
}

// Removes one layer only, and gives nullopt for a type that wraps nothing.
std::optional<DataType> DataType::Content() const {
    if (const auto *optional = As<OptionalField>())
        return optional->ContentType();
    if (const auto *owner = As<OwnerField>())
        return owner->Declared();
    return std::nullopt;
}

// An optional string can be where Content stops, so its emptiness is checked here. A plain empty
// string is not missing, but a tree value that is null is.
bool Slot::IsMissing() const {
    const Slot content = Content();
    if (content.address && content.type.Is<std::optional<std::string>>())
        return !As<std::optional<std::string>>(content.address);
    return !content.address || (IsTree(content.type) && content.ToValue().IsNull());
}

// Optionals are unwrapped recursively, even when empty, so that the innermost type is still found.
// An owner ends the walk: it gives the object it holds, or a null address with the declared type.
Slot Slot::Content() const {
    if (const auto *optional = type.As<OptionalField>())
        return Slot(address ? optional->ContentOf(address) : nullptr, optional->ContentType()).Content();
    if (const auto *owner = type.As<OwnerField>()) {
        const Instance object = address ? owner->ObjectIn(address) : Instance();
        return object ? Slot(object) : Slot(nullptr, owner->Declared());
    }
    return *this;
}

// Keeps content that exists and makes the rest from the outside in, because an inner layer needs
// the address of the outer one. If the declared class of an empty owner cannot be created, the
// result has a null address, which callers must check.
Slot Slot::MakeContent() const {
    if (const auto *optional = type.As<OptionalField>(); optional && address) {
        void *content = optional->ContentOf(address);
        return Slot(content ? content : optional->Make(address), optional->ContentType()).MakeContent();
    }
    const auto *owner = type.As<OwnerField>();
    if (owner && address && !owner->ObjectIn(address) && owner->Declared().CanCreate())
        owner->Make(address, &owner->Declared());
    return Content();
}

DataType Slot::RunTimeType() const {
    // Indexed by the number of the Value's kind, so the entries must stay in the order of that
    // enumeration.
    static const std::type_info *const ofKind[]{
        &typeid(Value),      &typeid(bool),    &typeid(int8_t),   &typeid(uint8_t),     &typeid(int16_t),
        &typeid(uint16_t),   &typeid(int32_t), &typeid(uint32_t), &typeid(int64_t),     &typeid(uint64_t),
        &typeid(float),      &typeid(double),  &typeid(int32_t),  &typeid(std::string), &typeid(List),
        &typeid(Dictionary), &typeid(Value)};
    const Slot content = Content();
    if (content.address && content.type.Is<Value>())
        return DataType(*ofKind[size_t(As<Value>(content.address).Kind())]);
    return content.type;
}

// Tests the slot against each type and against a vector of it. A type that matches none is left
// unchanged, without an error.
template <typename... Types>
static void ClearIfOneOf(const Slot &slot) {
    ((slot.type.Is<Types>() ? void(As<Types>(slot.address) = Types()) : void()), ...);
    ((slot.type.Is<std::vector<Types>>() ? As<std::vector<Types>>(slot.address).clear() : void()), ...);
}

void Slot::Clear() const {
    if (!address)
        return;
    // The wrappers are emptied themselves; their content is not reset in place. An enumeration
    // gets the number 0.
    if (const auto *optional = type.As<OptionalField>())
        optional->Reset(address);
    else if (const auto *owner = type.As<OwnerField>())
        owner->Make(address, nullptr);
    else if (const auto *list = type.As<ListField>())
        list->Clear(address);
    else if (const auto *map = type.As<MapField>())
        map->Clear(address);
    else if (IsTree(type) || type.As<EnumField>())
        Assign(IsTree(type) ? Value() : Value(0));
    else
        ClearIfOneOf<bool, int8_t, uint8_t, int16_t, uint16_t, int32_t, uint32_t, int64_t, uint64_t, float, double,
                     char16_t, std::string, std::optional<std::string>, DateTime>(*this);
}

// Only trees and enumerations can be turned into a Value here, the latter as their number; any
// other type throws a CastError. A null address gives null before the type is looked at.
Value Slot::ToValue() const {
    if (!address)
        return nullptr;
    if (const auto *enumeration = type.As<EnumField>())
        return enumeration->NumberIn(address);
    if (!IsTree(type))
        ThrowMismatch(type);
    return type.Is<List>() ? As<List>(address) : type.Is<Dictionary>() ? As<Dictionary>(address) : As<Value>(address);
}

void Slot::Assign(const Value &value) const {
    if (!address)
        throw ArgumentMissingError("to");
    // Enumerations take their number as an int32_t, the reverse of ToValue.
    if (const auto *enumeration = type.As<EnumField>())
        enumeration->SetNumber(address, value.Get<int32_t>());
    else if (type.Is<List>())
        As<List>(address) = value.AsList();
    else if (type.Is<Dictionary>())
        As<Dictionary>(address) = value.AsDictionary();
    else if (type.Is<Value>())
        As<Value>(address) = value;
    else
        ThrowMismatch(type);
}

// The result is never null, since a failed cast throws. Callers must use it instead of `address`,
// as a base class may lie at another place in the object.
void *Slot::Cast(const Type &to) const {
    void *cast = type.Class().Cast(address, to);
    if (!cast)
        ThrowMismatch(type);
    return cast;
}

}
