#pragma once

#include "Foundation/FieldType.h"

// Sets what a designer would, also where it is private. The field's class must be T, or the first of its bases.
template <typename T>
void SetField(T *object, std::string_view name, const Value &value) {
    const Field &field = *Type::Of<T>().FindField(name);
    field.type->Set(field.In(object), value);
}

// For records, which values cannot carry. F is exactly the field's type.
template <typename F, typename T>
F &FieldOf(T *object, std::string_view name) {
    return *static_cast<F *>(Type::Of<T>().FindField(name)->In(object));
}
