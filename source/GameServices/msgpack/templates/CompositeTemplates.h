#pragma once

#include "GameServices/msgpack/templates/Template.h"

// The templates of types that contain other types. The templates of the contained types must live longer.
namespace gs::msgpack {

// The base class of the templates for std::vector and std::array.
class SequenceTemplate : public Template<> {
protected:
    // `noun` names the type in error messages.
    SequenceTemplate(const char *noun, DataType type, const Template<> &elementTemplate);

    // Returns the slot into which the next element is read.
    virtual Slot nextElement(void *sequence, size_t index) const = 0;

    const Foundation::Detail::ListField &field;

private:
    void writeSlot(Packer &packer, const Slot &value, bool required) const override;
    void readSlot(Unpacker &unpacker, const Slot &to, bool required) const override;
    void convertSlot(const Value &source, const Slot &to, bool required) const override;

    const char *noun;
    const Template<> &elementTemplate;
};

// The template of std::array, also of several dimensions. Elements that the data lacks are empty; too many elements
// throw an OutOfRangeError.
class ArrayTemplate final : public SequenceTemplate {
public:
    ArrayTemplate(DataType arrayType, const Template<> &elementTemplate)
        : SequenceTemplate("Array", arrayType, elementTemplate) {}

private:
    Slot nextElement(void *sequence, size_t index) const override;
};

// Packs and unpacks a std::vector.
class ListTemplate final : public SequenceTemplate {
public:
    ListTemplate(DataType listType, const Template<> &itemTemplate)
        : SequenceTemplate("List", listType, itemTemplate) {}

private:
    Slot nextElement(void *sequence, size_t index) const override;
};

// For maps. The keys are written as texts, in the order of CompareCulture.
class DictionaryTemplate final : public Template<> {
public:
    DictionaryTemplate(DataType dictionaryType, const Template<> &valueTemplate);

private:
    void writeSlot(Packer &packer, const Slot &value, bool required) const override;
    void readSlot(Unpacker &unpacker, const Slot &to, bool required) const override;
    void convertSlot(const Value &source, const Slot &to, bool required) const override;
    Slot add(void *dictionary, std::string_view key) const;

    const Foundation::Detail::MapField &field;
    const Template<> &valueTemplate;
};

// Writes enumerators as their numbers. Numbers without an enumerator are valid, too.
class EnumTemplate final : public Template<> {
public:
    EnumTemplate(DataType enumType, const Template<> &underlyingTemplate)
        : enumType(enumType), underlyingTemplate(underlyingTemplate) {}

    std::shared_ptr<void> makeValue(const DataType &type) const override;

private:
    void writeSlot(Packer &packer, const Slot &value, bool required) const override;
    void readSlot(Unpacker &unpacker, const Slot &to, bool required) const override;
    void convertSlot(const Value &source, const Slot &to, bool required) const override;

    DataType enumType;
    const Template<> &underlyingTemplate;
};

// A class that writes and reads itself.
class IMessagePackable {
public:
    virtual ~IMessagePackable() = default;

    virtual void WriteTo(Packer &packer) const = 0;
    virtual void ReadFrom(Unpacker &unpacker) = 0;
    virtual void FromObject(const Value &source) = 0;
};

class IMessagePackableTemplate final : public Template<> {
public:
    explicit IMessagePackableTemplate(const Type &targetType) : targetType(targetType) {}

    std::shared_ptr<void> makeValue(const DataType &type) const override { return makeObject(type, targetType); }

private:
    void writeSlot(Packer &packer, const Slot &value, bool required) const override;
    void readSlot(Unpacker &unpacker, const Slot &to, bool required) const override;
    void convertSlot(const Value &source, const Slot &to, bool required) const override;
    IMessagePackable &objectIn(const Slot &slot) const;

    const Type &targetType;
};

}
