#pragma once

#include "Foundation/FieldType.h"

template <typename T>
const Field &FindFieldOf(const T &object, std::string_view name) {
    // Abstract classes are known from the first described class on that derives from them.
    Type::OfObject(object).Fields();
    return *Type::Of<T>().FindField(name);
}

// Sets what a designer would, also where it is private. The field's class must be T, or the first of its bases.
template <typename T>
void SetField(T *object, std::string_view name, const Value &value) {
    const Field &field = FindFieldOf(*object, name);
    field.type->Set(field.In(object), value);
}

// For records, which values cannot carry. F is exactly the field's type.
template <typename F, typename T>
F &FieldOf(T *object, std::string_view name) {
    return *static_cast<F *>(FindFieldOf(*object, name).In(object));
}
