#pragma once

#include "GameServices/msgpack/Packer.h"
#include "GameServices/msgpack/Unpacker.h"
#include "GameServices/msgpack/templates/Slot.h"

namespace gs::msgpack {

template <typename T = void>
class Template;

// Writes and reads values of one type as MessagePack. Has no state, so threads may share it.
//
// A missing value, such as a null pointer or an empty std::optional, is nil. If `required`, it is an error instead. A
// Slot of a type that the template isn't for causes a CastError.
template <>
class Template<void> {
public:
    virtual ~Template() = default;

    void writeUntyped(Packer &packer, const Slot &value, bool required) const;
    void readUntyped(Unpacker &unpacker, const Slot &to, bool required) const;
    void fromObjectUntyped(const Value &source, const Slot &to, bool required) const;

    // Creates an empty value of this type. Returns null if the template cannot make one.
    virtual std::shared_ptr<void> makeValue(const DataType &type) const { return nullptr; }

protected:
    // Whether the template handles a holder itself, such as a std::optional, instead of the holder's content.
    virtual bool takesHolder(const DataType &type) const { return false; }
    virtual void writeSlot(Packer &packer, const Slot &value, bool required) const = 0;
    virtual void readSlot(Unpacker &unpacker, const Slot &to, bool required) const = 0;
    virtual void convertSlot(const Value &source, const Slot &to, bool required) const = 0;

    static std::shared_ptr<void> makeObject(const DataType &type, const Type &own);
    static void writeMissing(Packer &packer, bool required, const char *failure = "Attempted to write null");
    // Returns the source as this type, or throws a MessagePackException.
    static List listOf(const Value &source);
    static Dictionary dictionaryOf(const Value &source);
    // How many elements to reserve for an announced count, which may promise far more than follows.
    static size_t roomFor(int32_t count) { return size_t(std::min(count, 1024)); }
};

// Writes and reads values of type T. Reading may fill and return the value `to` instead of a new one.
template <typename T>
class Template : public Template<void> {
public:
    virtual void write(Packer &packer, const T &value, bool required = false) const = 0;
    virtual T read(Unpacker &unpacker, T to, bool required = false) const = 0;
    virtual T fromObject(const Value &source, T to, bool required = false) const = 0;
};

// The value that stands for a missing T.
template <typename T>
T EmptyValue() {
    if constexpr (Foundation::Detail::OneOf<T, List, Dictionary>)
        return nullptr;
    else
        return T();
}

// Implements a template's untyped operations by its typed ones. In place of a T, they also accept a Value that holds
// one; in place of a number, an enumerator.
template <typename T>
class AbstractTemplate : public Template<T> {
public:
    std::shared_ptr<void> makeValue(const DataType &type) const override {
        return type.Is<T>() ? std::make_shared<T>(EmptyValue<T>()) : nullptr;
    }

protected:
    bool takesHolder(const DataType &type) const override { return type.Is<T>(); }
    void writeSlot(Packer &packer, const Slot &value, bool required) const override {
        if (const T *exact = exactIn(value))
            this->write(packer, *exact, required);
        else if (value.address || Foundation::Detail::OneOf<T, Value, List, Dictionary>)
            this->write(packer, fromTree(value.ToValue()), required);
        else
            this->writeMissing(packer, required);
    }
    void readSlot(Unpacker &unpacker, const Slot &to, bool required) const override {
        fill(to, [&](T before) { return this->read(unpacker, std::move(before), required); });
    }
    void convertSlot(const Value &source, const Slot &to, bool required) const override {
        fill(to, [&](T before) { return this->fromObject(source, std::move(before), required); });
    }

private:
    static constexpr bool fitsTree =
        PlainValue<T> || Foundation::Detail::OneOf<T, std::string, Value, List, Dictionary>;

    static T *exactIn(const Slot &slot) {
        if constexpr (std::is_class_v<T> && !fitsTree)
            return static_cast<T *>(slot.type.Class().Cast(slot.address, Type::Of(typeid(T))));
        else
            return slot.type.Is<T>() ? static_cast<T *>(slot.address) : nullptr;
    }
    static T fromTree(const Value &tree) {
        if (tree.IsNull())
            return EmptyValue<T>();
        if constexpr (PlainValue<T>)
            return (tree.Kind() == ValueKind::Enum ? Value(int32_t(tree.EnumNumber())) : tree).Get<T>();
        else if constexpr (std::same_as<T, std::string>)
            return T(tree.AsText());
        else if constexpr (fitsTree)
            return Convert<T>(tree);
        else
            Foundation::Detail::ThrowNotA(typeid(T), tree);
    }
    static void fill(const Slot &to, const auto &make) {
        if (T *exact = exactIn(to))
            *exact = make(*exact);
        else if constexpr (fitsTree)
            to.Assign(make(fromTree(to.ToValue())));
        else
            Foundation::Detail::ThrowNotA(typeid(T), to.ToValue());
    }
};

}
