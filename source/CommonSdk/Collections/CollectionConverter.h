#pragma once

#include "Foundation/Describe.h"

namespace Kelvane::CommonSdk {

// Writes and reads a field that wraps a collection as if it were the plain collection. Form says how to unwrap and
// wrap:
//
//     using Field = …;  using Plain = …;
//     static const Plain *Unwrap(const Field &field);    // null is written as null
//     static Field Wrap(Plain plain);
//     static Value Tolerate(const Value &json);          // optional: other forms that are read too
template <typename Form>
class CollectionConverter final : public FieldType {
    using Field = typename Form::Field;
    using Plain = typename Form::Plain;

public:
    // The base class for FieldKind<Field>. It makes fields of the type Field use this converter.
    struct Kind {
        static constexpr bool isOpaque = false;
        static const FieldType &Get() {
            static const CollectionConverter converter;
            return converter;
        }
    };

    Value Get(const void *place) const override { return Value::Box(*static_cast<const Field *>(place)); }
    void Set(void *place, const Value &value) const override {
        *static_cast<Field *>(place) = value.IsNull() ? Field() : Convert<Field>(value);
    }

    bool Read(void *place, const Value &value, ReadContext &context) const override {
        Value json = value;
        if constexpr (requires { Form::Tolerate(value); })
            json = Form::Tolerate(value);
        Plain plain{};
        if (!json.IsNull() && !Of<Plain>().Read(&plain, json, context))
            return false;
        *static_cast<Field *>(place) = json.IsNull() ? Field() : Form::Wrap(std::move(plain));
        return true;
    }
    Value Write(const void *place, WriteContext &context) const override {
        const Plain *plain = Form::Unwrap(*static_cast<const Field *>(place));
        return plain ? Of<Plain>().Write(plain, context) : Value();
    }
    void Copy(void *to, const void *from, CopyContext &context) const override {
        const Plain *original = Form::Unwrap(*static_cast<const Field *>(from));
        Plain plain{};
        if (original)
            Of<Plain>().Copy(&plain, original, context);
        *static_cast<Field *>(to) = original ? Form::Wrap(std::move(plain)) : Field();
    }

private:
    CollectionConverter() : FieldType(typeid(Field)) {}
};

}
