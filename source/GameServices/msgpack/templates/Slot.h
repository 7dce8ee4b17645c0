#pragma once

#include "Foundation/Describe.h"
#include "Foundation/Time.h"

namespace gs::msgpack {

// The types that are written as a single value. These include std::optional<std::string>, but no other std::optional.
template <typename T>
concept Primitive =
    Foundation::Detail::OneOf<T, bool, int8_t, uint8_t, int16_t, uint16_t, int32_t, uint32_t, int64_t, uint64_t, float,
                              double, char16_t, std::string, std::optional<std::string>, DateTime>;

// The type for which a template is found or built. A class is represented by its Type; an enumeration, a container or a
// holder (std::optional, std::shared_ptr, std::unique_ptr) by its FieldType.
class DataType {
public:
    DataType(const FieldType &type) : info(&type.Info()), field(&type) {}
    DataType(const Type &type) : info(&type.Info()) {}
    explicit DataType(const std::type_info &info) : info(&info) {}
    template <typename T>
    static DataType Of() {
        if constexpr (Primitive<T> || requires {
                          requires Primitive<typename T::value_type> &&
                                       std::same_as<T, std::vector<typename T::value_type>>;
                      })
            return DataType(typeid(T));
        else if constexpr (Foundation::Detail::DescribesItself<T> || Foundation::Detail::FieldKind<T>::isOpaque)
            return Foundation::Detail::DescribedType<T>();
        else
            return FieldType::Of<T>();
    }

    const std::type_info &Info() const { return *info; }
    const Type &Class() const { return Type::Of(*info); }
    template <typename T>
    bool Is() const {
        return *info == typeid(T);
    }
    // Returns `field` as a Kind, or null if it is of another kind.
    template <typename Kind>
    const Kind *As() const {
        return dynamic_cast<const Kind *>(field);
    }
    // The type inside a std::optional or a smart pointer; nullopt for other types.
    std::optional<DataType> Content() const;
    std::string Name() const { return std::string(Class().Name()); }

    friend bool operator==(const DataType &a, const DataType &b) { return *a.info == *b.info; }

private:
    const std::type_info *info;
    const FieldType *field = nullptr;
};

// Refers to a value of any type, for the untyped operations of templates. Without an address, the value is missing.
struct Slot {
    Slot(void *address, DataType type) : address(address), type(type) {}
    Slot(Place place) : Slot(place.address, *place.type) {}
    Slot(Instance object) : Slot(object.Address(), object.Class()) {}
    // Accepts a const value although slots can be written to, since templates write only into slots that they are given
    // as targets.
    template <typename T>
    static Slot Of(const T &value) {
        const DataType declared = DataType::Of<T>();
        if constexpr (std::is_polymorphic_v<T>)
            return Instance::Of(const_cast<T &>(value));
        else
            return {const_cast<T *>(&value), declared};
    }

    // Whether the slot has no value. Also true for an empty holder, and for a tree, list or dictionary that is null.
    bool IsMissing() const;
    // Returns what is in a holder (std::optional or a smart pointer), with the object's actual class. For any other
    // value, returns the slot itself.
    Slot Content() const;
    // Like Content, but first creates a value in an empty std::optional or smart pointer. A pointer stays empty if its
    // class cannot be created.
    Slot MakeContent() const;
    // Returns the type of Content(), for which a template is then looked up. For a Value, returns the type of what it
    // holds, such as bool or List.
    DataType RunTimeType() const;
    // Makes the value missing, or empty if its type can't be missing. Objects of described classes stay as they are.
    void Clear() const;

    // Read and write a Value, List or Dictionary, or the number of an enumerator. Any other type throws a CastError.
    Value ToValue() const;
    void Assign(const Value &value) const;
    // Returns the object as one of its base classes, or throws a CastError.
    void *Cast(const Type &to) const;

    void *address;
    DataType type;
};

}
