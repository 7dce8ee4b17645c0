#pragma once

#include "Foundation/Describe.h"
#include "Foundation/Time.h"

namespace gs::msgpack {

// The kinds that stand in the data as one value. A text that may be missing is a kind of its own.
template <typename T>
concept Primitive =
    Foundation::Detail::OneOf<T, bool, int8_t, uint8_t, int16_t, uint16_t, int32_t, uint32_t, int64_t, uint64_t, float,
                              double, char16_t, std::string, std::optional<std::string>, DateTime>;

// A C++ type as templates are found and built for it: a class by its description, an enumeration, a container or a
// holder (std::optional, std::shared_ptr, std::unique_ptr) by its kind of field.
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
    // The kind of field, if it is that one.
    template <typename Kind>
    const Kind *As() const {
        return dynamic_cast<const Kind *>(field);
    }
    // What a holder holds; none for other types.
    std::optional<DataType> Content() const;
    std::string Name() const { return std::string(Class().Name()); }

    friend bool operator==(const DataType &a, const DataType &b) { return *a.info == *b.info; }

private:
    const std::type_info *info;
    const FieldType *field = nullptr;
};

// A value of any type where it lies, as the untyped operations of templates take it. Without an address it is missing.
struct Slot {
    Slot(void *address, DataType type) : address(address), type(type) {}
    Slot(Place place) : Slot(place.address, *place.type) {}
    Slot(Instance object) : Slot(object.Address(), object.Class()) {}
    // Templates change only the slots that they are given as targets.
    template <typename T>
    static Slot Of(const T &value) {
        const DataType declared = DataType::Of<T>();
        if constexpr (std::is_polymorphic_v<T>)
            return Instance::Of(const_cast<T &>(value));
        else
            return {const_cast<T *>(&value), declared};
    }

    // Also an empty holder, and a tree, list or dictionary that is none.
    bool IsMissing() const;
    // What a holder holds, an object as the class that it was created as; any other slot itself.
    Slot Content() const;
    // The same, after making what an empty holder lacks. A class that cannot be created stays missing.
    Slot MakeContent() const;
    // The type that its template is found by: that of the content, and for a tree that of what the tree is.
    DataType RunTimeType() const;
    // Makes it missing, or empty where its type knows no such thing. Records stay as they are.
    void Clear() const;

    // For trees, lists, dictionaries and enumerations, whose number it is. Other types are a CastError.
    Value ToValue() const;
    void Assign(const Value &value) const;
    // The object as one of its classes, or a CastError.
    void *Cast(const Type &to) const;

    void *address;
    DataType type;
};

}
