#include "GameServices/msgpack/templates/JSONTemplates.h"

#include "CommonSdk/Data/Locator.h"
#include "Foundation/Culture.h"
#include "Foundation/Format.h"

namespace gs::msgpack {

template <typename Container>
static Container EmptiedOrNew(Container to, size_t room) {
    if (to)
        to.Clear();
    else
        to = Container();
    to.Reserve(room);
    return to;
}

void JSONArrayTemplate::write(Packer &packer, const List &list, bool required) const {
    if (!list)
        return writeMissing(packer, required, "Attempted to write null in JSONArrayTemplate.write");
    packer.writeArrayBegin(int32_t(list.Count()));
    for (const Value &element : list.Items())
        valueTemplateInstance.write(packer, element, required);
    packer.writeArrayEnd();
}

List JSONArrayTemplate::read(Unpacker &unpacker, List to, bool required) const {
    if (!required && unpacker.trySkipNil())
        return nullptr;
    int32_t count = unpacker.readArrayBegin();
    to = EmptiedOrNew(std::move(to), roomFor(count));
    for (; count > 0; --count)
        to.Add(valueTemplateInstance.read(unpacker, nullptr));
    unpacker.readArrayEnd(true);
    return to;
}

List JSONArrayTemplate::fromObject(const Value &source, List to, bool required) const {
    if (!required && source.IsNull())
        return nullptr;
    const List elements = listOf(source);
    if (to == elements)
        return to;
    to = EmptiedOrNew(std::move(to), elements.Count());
    for (const Value &element : elements)
        to.Add(element.Clone());
    return to;
}

template <typename Entries>
void JSONObjectTemplate::writeEntries(Packer &packer, size_t count, const Entries &entries, bool required) const {
    packer.writeMapBegin(int32_t(count));
    for (const auto &[key, value] : entries)
        valueTemplateInstance.write(packer.write(key), value, required);
    packer.writeMapEnd();
}

// Orders keys as CompareCulture does, but mostly faster: if the first characters that differ are digits or lower-case
// letters, their codes decide.
static int CompareKeys(std::string_view a, std::string_view b) {
    const auto isPlain = [](char letter) {
        return (letter >= 'a' && letter <= 'z') || (letter >= '0' && letter <= '9');
    };
    const auto [inA, inB] = std::ranges::mismatch(a, b);
    if (inA != a.end() && inB != b.end() && isPlain(*inA) && isPlain(*inB))
        return *inA - *inB;
    return CompareCulture(a, b);
}

// Whether the keys are sorted already, as in trees that were read from MessagePack.
[[gnu::flatten]] static bool IsSortedByKey(const Dictionary &dictionary) {
    std::string_view previous;
    for (const auto &[key, value] : dictionary) {
        if (!previous.empty() && CompareKeys(previous, key) > 0)
            return false;
        previous = key;
    }
    return true;
}

void JSONObjectTemplate::write(Packer &packer, const Dictionary &dictionary, bool required) const {
    if (!dictionary)
        return writeMissing(packer, required, "Attempted to write null in JSONObjectTemplate.write");
    if (IsSortedByKey(dictionary))
        return writeEntries(packer, dictionary.Count(), dictionary, required);

    using Entry = std::pair<std::string_view, std::reference_wrapper<const Value>>;
    std::vector<Entry> entries;
    entries.reserve(dictionary.Count());
    for (const auto &[key, value] : dictionary)
        entries.emplace_back(key, value);
    std::ranges::stable_sort(entries, [](const Entry &a, const Entry &b) { return CompareKeys(a.first, b.first) < 0; });
    writeEntries(packer, entries.size(), entries, required);
}

Dictionary JSONObjectTemplate::read(Unpacker &unpacker, Dictionary to, bool required) const {
    if (!required && unpacker.trySkipNil())
        return nullptr;
    const int32_t count = unpacker.readMapBegin();
    to = EmptiedOrNew(std::move(to), roomFor(count));
    for (int32_t index = 0; index < count; ++index) {
        const std::string_view key = unpacker.readStringView();
        Value &value = to.Slot(key);
        if (to.Count() == size_t(index))
            throw DuplicateKeyError("Duplicate key: " + std::string(key));
        value = valueTemplateInstance.read(unpacker, nullptr);
    }
    unpacker.readMapEnd(true);
    return to;
}

Dictionary JSONObjectTemplate::fromObject(const Value &source, Dictionary to, bool required) const {
    if (!required && source.IsNull())
        return nullptr;
    const Dictionary entries = dictionaryOf(source);
    if (to == entries)
        return to;
    to = EmptiedOrNew(std::move(to), entries.Count());
    for (const auto &[key, value] : entries)
        to.Add(key, value.Clone());
    return to;
}

void JSONObjectTemplateRaw::write(Packer &packer, const Dictionary &dictionary, bool required) const {
    if (!dictionary)
        return writeMissing(packer, required, "Attempted to write null in JSONObjectTemplateRaw.write");
    writeEntries(packer, dictionary.Count(), dictionary, required);
}

JSONValueTemplate::JSONValueTemplate(bool raw)
    : arrayTemplateInstance(*this), objectTemplateInstance(raw ? std::make_unique<JSONObjectTemplateRaw>(*this)
                                                               : std::make_unique<JSONObjectTemplate>(*this)) {}

const JSONValueTemplate &JSONValueTemplate::instance() {
    static const JSONValueTemplate sorted;
    return sorted;
}

const JSONValueTemplate &JSONValueTemplate::instanceRaw() {
    static const JSONValueTemplate raw(true);
    return raw;
}

[[noreturn]] static void ThrowUnsupported(const Value &value) {
    throw MessagePackException(
        Format("Unsupported type {0} in JSONValueTemplate.write", Kelvane::CommonSdk::TypeNameOf(value)));
}

void JSONValueTemplate::write(Packer &packer, const Value &value, bool required) const {
    const auto writeAs = [&]<typename T>(T) { packer.write(value.Get<T>()); };
    switch (value.Kind()) {
    case ValueKind::Null:
        return writeMissing(packer, required, "Attempted to write null in JSONValueTemplate.write");
    case ValueKind::Bool:
        return writeAs(bool());
    case ValueKind::Int8:
        return writeAs(int8_t());
    case ValueKind::UInt8:
        return writeAs(uint8_t());
    case ValueKind::Int16:
        return writeAs(int16_t());
    case ValueKind::UInt16:
        return writeAs(uint16_t());
    case ValueKind::Int32:
        return writeAs(int32_t());
    case ValueKind::UInt32:
        return writeAs(uint32_t());
    case ValueKind::Int64:
        return writeAs(int64_t());
    case ValueKind::UInt64:
        return writeAs(uint64_t());
    case ValueKind::Float:
        return writeAs(float());
    case ValueKind::Double:
        return writeAs(double());
    case ValueKind::Enum:
        return void(packer.write(int32_t(value.EnumNumber())));
    case ValueKind::Text:
        return void(packer.write(value.AsText()));
    case ValueKind::List:
        return arrayTemplateInstance.write(packer, value.AsList());
    case ValueKind::Dictionary:
        return objectTemplateInstance->write(packer, value.AsDictionary());
    case ValueKind::Object:
        ThrowUnsupported(value);
    }
}

Value JSONValueTemplate::read(Unpacker &unpacker, Value to, bool) const {
    const ValueType type = unpacker.getNextType();
    if ((type == ValueType::ARRAY || type == ValueType::MAP) && to.IsNull())
        if (std::optional<Value> tree = unpacker.tryReadTree())
            return *std::move(tree);
    switch (type) {
    case ValueType::BOOLEAN:
        return unpacker.readBoolean();
    case ValueType::INTEGER:
        return unpacker.readInt();
    case ValueType::LONG:
        return unpacker.readLong();
    case ValueType::ULONG:
        return unpacker.readULong();
    case ValueType::FLOAT:
        return unpacker.readDouble();
    case ValueType::RAW:
        return unpacker.readStringView();
    case ValueType::ARRAY:
        return arrayTemplateInstance.read(unpacker, to.AsList(), true);
    case ValueType::MAP:
        return objectTemplateInstance->read(unpacker, to.AsDictionary(), true);
    case ValueType::NIL:
        unpacker.readNil();
    }
    return nullptr;
}

Value JSONValueTemplate::fromObject(const Value &source, Value to, bool) const {
    if (source.IsList())
        return arrayTemplateInstance.fromObject(source, to.AsList(), true);
    if (source.IsDictionary())
        return objectTemplateInstance->fromObject(source, to.AsDictionary(), true);
    return source;
}

}
