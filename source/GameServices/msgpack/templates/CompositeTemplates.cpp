#include "GameServices/msgpack/templates/CompositeTemplates.h"

#include "Foundation/Culture.h"
#include "Foundation/Format.h"

namespace gs::msgpack {

static const Slot &RequireType(const char *noun, const Slot &slot, const DataType &type) {
    if (slot.type != type)
        throw MessagePackException(
            Format("{0} type {1} is not compatible with Template type: {2}", noun, slot.type.Name(), type.Name()));
    return slot;
}

static void *EmptiedTarget(const char *noun, const Slot &to, const DataType &type) {
    if (!RequireType(noun, to, type).address)
        throw ArgumentMissingError("to");
    to.Clear();
    return to.address;
}

SequenceTemplate::SequenceTemplate(const char *noun, DataType type, const Template<> &elementTemplate)
    : field(Require(type.As<Foundation::Detail::ListField>(), "list type")), noun(noun),
      elementTemplate(elementTemplate) {}

void SequenceTemplate::writeSlot(Packer &packer, const Slot &value, bool required) const {
    if (!value.address)
        return writeMissing(packer, required);
    const size_t count = *field.Count(RequireType(noun, value, field).address);
    packer.writeArrayBegin(int32_t(count));
    for (size_t index = 0; index < count; ++index)
        elementTemplate.writeUntyped(packer, field.ElementAt(value.address, index), required);
    packer.writeArrayEnd();
}

void SequenceTemplate::readSlot(Unpacker &unpacker, const Slot &to, bool required) const {
    void *sequence = EmptiedTarget(noun, to, field);
    if (!required && unpacker.trySkipNil())
        return;
    for (size_t index = 0, count = size_t(unpacker.readArrayBegin()); index < count; ++index)
        elementTemplate.readUntyped(unpacker, nextElement(sequence, index), required);
    unpacker.readArrayEnd();
}

void SequenceTemplate::convertSlot(const Value &source, const Slot &to, bool required) const {
    void *sequence = EmptiedTarget(noun, to, field);
    if (!required && source.IsNull())
        return;
    size_t index = 0;
    for (const Value &element : listOf(source))
        elementTemplate.fromObjectUntyped(element, nextElement(sequence, index++), required);
}

Slot ArrayTemplate::nextElement(void *sequence, size_t index) const {
    if (const size_t length = *field.Count(sequence); index >= length)
        throw OutOfRangeError(Format("The array holds only {0} elements", length));
    return field.ElementAt(sequence, index);
}

Slot ListTemplate::nextElement(void *sequence, size_t index) const {
    field.Resize(sequence, index + 1);
    return field.ElementAt(sequence, index);
}

DictionaryTemplate::DictionaryTemplate(DataType dictionaryType, const Template<> &valueTemplate)
    : field(Require(dictionaryType.As<Foundation::Detail::MapField>(), "dictionary type")),
      valueTemplate(valueTemplate) {}

void DictionaryTemplate::writeSlot(Packer &packer, const Slot &value, bool required) const {
    if (!value.address)
        return writeMissing(packer, required);
    std::map<std::string, void *, CultureLess> sorted;
    field.Walk(RequireType("Dictionary", value, field).address, [&](const void *key, void *element) {
        sorted.emplace(Convert<std::string>(field.KeyType().Get(key)), element);
    });
    packer.writeMapBegin(int32_t(sorted.size()));
    for (const auto &[key, element] : sorted)
        valueTemplate.writeUntyped(packer.write(key), Slot(element, field.ElementType()), required);
    packer.writeMapEnd();
}

void DictionaryTemplate::readSlot(Unpacker &unpacker, const Slot &to, bool required) const {
    void *dictionary = EmptiedTarget("Dictionary", to, field);
    if (!required && unpacker.trySkipNil())
        return;
    for (int32_t count = unpacker.readMapBegin(); count > 0; --count)
        valueTemplate.readUntyped(unpacker, add(dictionary, unpacker.readStringView()), required);
    unpacker.readMapEnd();
}

void DictionaryTemplate::convertSlot(const Value &source, const Slot &to, bool required) const {
    const Dictionary entries = !required && source.IsNull() ? Dictionary() : dictionaryOf(source);
    void *dictionary = EmptiedTarget("Dictionary", to, field);
    for (const auto &[key, element] : entries)
        valueTemplate.fromObjectUntyped(element, add(dictionary, key), required);
}

Slot DictionaryTemplate::add(void *dictionary, std::string_view key) const {
    const size_t before = *field.Count(dictionary);
    void *element = field.Find(dictionary, key, true);
    if (!element)
        throw MessagePackException(Format("{0} is no key of {1}", key, DataType(field).Name()));
    if (field.Count(dictionary) == before)
        throw DuplicateKeyError("Duplicate key: " + std::string(key));
    return {element, field.ElementType()};
}

static const Slot &RequireEnum(const Slot &slot, const DataType &enumType) {
    if (slot.type != enumType)
        throw CastError(Format("{0} is not a {1}", slot.type.Name(), enumType.Name()));
    return slot;
}

std::shared_ptr<void> EnumTemplate::makeValue(const DataType &type) const {
    struct alignas(int64_t) Room {
        std::byte bytes[sizeof(int64_t)];
    };
    return type == enumType ? std::make_shared<Room>() : nullptr;
}

void EnumTemplate::writeSlot(Packer &packer, const Slot &value, bool required) const {
    if (!value.address)
        return writeMissing(packer, required);
    underlyingTemplate.writeUntyped(packer, RequireEnum(value, enumType), required);
}

void EnumTemplate::readSlot(Unpacker &unpacker, const Slot &to, bool required) const {
    underlyingTemplate.readUntyped(unpacker, RequireEnum(to, enumType), required);
}

void EnumTemplate::convertSlot(const Value &source, const Slot &to, bool required) const {
    underlyingTemplate.fromObjectUntyped(source, RequireEnum(to, enumType), required);
}

void IMessagePackableTemplate::writeSlot(Packer &packer, const Slot &value, bool required) const {
    if (!value.address)
        return writeMissing(packer, required);
    objectIn(value).WriteTo(packer);
}

void IMessagePackableTemplate::readSlot(Unpacker &unpacker, const Slot &to, bool required) const {
    if (required || !unpacker.trySkipNil())
        objectIn(to).ReadFrom(unpacker);
}

void IMessagePackableTemplate::convertSlot(const Value &source, const Slot &to, bool required) const {
    if (required || !source.IsNull())
        objectIn(to).FromObject(source);
}

IMessagePackable &IMessagePackableTemplate::objectIn(const Slot &slot) const {
    if (!slot.address) {
        const InvalidOperationError cause(targetType.FullName() + " cannot be created");
        throw MessagePackException(cause.Message(), std::make_exception_ptr(cause));
    }
    return *static_cast<IMessagePackable *>(slot.Cast(Type::Of<IMessagePackable>()));
}

}
