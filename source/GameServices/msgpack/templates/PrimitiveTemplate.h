#pragma once

#include "GameServices/msgpack/templates/Template.h"

namespace gs::msgpack {

// Writes, reads and converts the types that are a single value. A character is written as its code, a date and time as
// ISO 8601 text, which tells UTC from local time. Any other type throws a MessagePackException.
class PrimitiveAdapter {
public:
    template <typename T>
    static void write(Packer &packer, const T &value) {
        if constexpr (std::same_as<T, char16_t>)
            packer.write(uint16_t(value));
        else if constexpr (std::same_as<T, DateTime>)
            packer.write(Foundation::ToText(value, "O"));
        else if constexpr (Primitive<T>)
            packer.write(value);
        else
            refuse("write", typeid(T));
    }
    template <typename T>
    static T read(Unpacker &unpacker) {
        if constexpr (Primitive<T>)
            return readPrimitive<T>(unpacker);
        else
            refuse("read", typeid(T));
    }
    // Converts the source to T; null gives the empty value.
    template <typename T>
    static T fromObject(const Value &source) {
        if constexpr (Primitive<T>)
            return convertPrimitive<T>(source);
        else
            refuse("fromObject", typeid(T));
    }

private:
    template <Primitive T>
    static T readPrimitive(Unpacker &unpacker);
    template <Primitive T>
    static T convertPrimitive(const Value &source);
    [[noreturn]] static void refuse(const char *operation, const std::type_info &type);
};

template <typename T>
class PrimitiveTemplate final : public AbstractTemplate<T> {
public:
    static const PrimitiveTemplate &instance() {
        static const PrimitiveTemplate shared;
        return shared;
    }

    void write(Packer &packer, const T &value, bool required = false) const override {
        PrimitiveAdapter::write(packer, value);
    }
    T read(Unpacker &unpacker, T to, bool required = false) const override {
        return !required && unpacker.trySkipNil() ? T() : PrimitiveAdapter::read<T>(unpacker);
    }
    T fromObject(const Value &source, T to, bool required = false) const override {
        return !required && source.IsNull() ? T() : PrimitiveAdapter::fromObject<T>(source);
    }
};

// Writes a vector as an array of its elements. Even a vector of bytes becomes an array of numbers, not one binary
// value.
template <typename T>
class PrimitiveArrayTemplate final : public AbstractTemplate<std::vector<T>> {
public:
    static const PrimitiveArrayTemplate &instance() {
        static const PrimitiveArrayTemplate shared;
        return shared;
    }

    void write(Packer &packer, const std::vector<T> &array, bool required = false) const override {
        packer.writeArrayBegin(int32_t(array.size()));
        for (const T &element : array)
            PrimitiveAdapter::write(packer, element);
        packer.writeArrayEnd();
    }
    std::vector<T> read(Unpacker &unpacker, std::vector<T> to, bool required = false) const override {
        to.clear();
        if (!required && unpacker.trySkipNil())
            return to;
        for (int32_t count = unpacker.readArrayBegin(); count > 0; --count)
            to.push_back(PrimitiveAdapter::read<T>(unpacker));
        unpacker.readArrayEnd(true);
        return to;
    }
    std::vector<T> fromObject(const Value &source, std::vector<T> to, bool required = false) const override {
        to.clear();
        if (required || !source.IsNull())
            for (const Value &element : this->listOf(source))
                to.push_back(PrimitiveAdapter::fromObject<T>(element));
        return to;
    }
};

// The shared templates of all primitive types, then those of their arrays.
std::span<const std::pair<DataType, const Template<> *>> PrimitiveTemplates();

}
