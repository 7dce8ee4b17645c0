#pragma once

#include "Foundation/FieldType.h"

template <typename T>
const Field &FindFieldOf(const T &object, std::string_view name) {
    // Fields() describes the object's class and its bases. Without this call, an abstract T may have no description
    // yet.
    Type::OfObject(object).Fields();
    return *Type::Of<T>().FindField(name);
}

// Sets a field as a designer would, even a private one. The field's class must be T, or the first of its bases.
template <typename T>
void SetField(T *object, std::string_view name, const Value &value) {
    const Field &field = FindFieldOf(*object, name);
    field.type->Set(field.In(object), value);
}

// Returns the field itself, for fields that hold records, which a Value cannot carry. F must be exactly the field's
// type.
template <typename F, typename T>
F &FieldOf(T *object, std::string_view name) {
    return *static_cast<F *>(FindFieldOf(*object, name).In(object));
}
