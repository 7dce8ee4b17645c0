#include "GameServices/data/BinaryData.h"

#include "CommonSdk/Data/Fingerprint.h"
#include "CommonSdk/Data/Locator.h"
#include "Foundation/Conversion.h"
#include "Foundation/Streams.h"
#include "Foundation/Text.h"

namespace gs::data {

namespace {

// The type bytes of texts, lists and dictionaries. Small sizes stand in the type byte itself.
struct SizedType {
    uint8_t small;
    uint8_t smallLimit;
    uint8_t with16Bits;
};
constexpr SizedType textType{0xA0, 32, 0xDA};
constexpr SizedType listType{0x90, 16, 0xDC};
constexpr SizedType dictionaryType{0x80, 16, 0xDE};

// Counts the containers that are open. Peers take no more than this.
class Nesting {
public:
    explicit Nesting(int &depth) : depth(depth) {
        if (depth == 127)
            throw FormatError("MessagePack data nests no deeper than 127 levels");
        ++depth;
    }
    ~Nesting() { --depth; }

private:
    int &depth;
};

// Writes every number in the shortest form that holds it.
class TreeWriter {
public:
    void Write(const Value &value) {
        switch (value.Kind()) {
        case ValueKind::Null:
            return WriteType(0xC0);
        case ValueKind::Bool:
            return WriteType(value.Get<bool>() ? 0xC3 : 0xC2);
        case ValueKind::UInt64:
            return WriteUnsigned(value.Get<uint64_t>());
        case ValueKind::Float:
            return WriteNumber(0xCA, value.Get<float>());
        case ValueKind::Double:
            return WriteNumber(0xCB, value.Get<double>());
        case ValueKind::Text:
            WriteSize(textType, value.AsText().size());
            return bytes.Write(value.AsText());
        case ValueKind::List:
            return WriteList(value.AsList());
        case ValueKind::Dictionary:
            return WriteDictionary(value.AsDictionary());
        case ValueKind::Object:
            throw ArgumentError(
                Format("Unsupported type {0} in JSONValueTemplate.write", Kelvane::CommonSdk::TypeNameOf(value)));
        default:
            return WriteInteger(Convert<int64_t>(value));
        }
    }

    Bytes TakeBytes() { return bytes.TakeContent(); }

private:
    void WriteType(uint8_t type) { bytes.Write(type, std::endian::big); }
    template <typename T>
    void WriteNumber(uint8_t type, T number) {
        WriteType(type);
        bytes.Write(number, std::endian::big);
    }

    void WriteUnsigned(uint64_t number) {
        if (number < 0x80)
            WriteType(uint8_t(number));
        else if (number <= UINT8_MAX)
            WriteNumber(0xCC, uint8_t(number));
        else if (number <= UINT16_MAX)
            WriteNumber(0xCD, uint16_t(number));
        else if (number <= UINT32_MAX)
            WriteNumber(0xCE, uint32_t(number));
        else
            WriteNumber(0xCF, number);
    }

    void WriteInteger(int64_t number) {
        if (number >= 0)
            WriteUnsigned(uint64_t(number));
        else if (number >= -32)
            WriteType(uint8_t(number));
        else if (number >= INT8_MIN)
            WriteNumber(0xD0, int8_t(number));
        else if (number >= INT16_MIN)
            WriteNumber(0xD1, int16_t(number));
        else if (number >= INT32_MIN)
            WriteNumber(0xD2, int32_t(number));
        else
            WriteNumber(0xD3, number);
    }

    void WriteSize(const SizedType &type, size_t size) {
        if (size < type.smallLimit)
            WriteType(uint8_t(type.small | size));
        else if (size <= UINT16_MAX)
            WriteNumber(type.with16Bits, uint16_t(size));
        else
            WriteNumber(uint8_t(type.with16Bits + 1), uint32_t(size));
    }

    void WriteList(const List &list) {
        const Nesting nesting(depth);
        WriteSize(listType, list.Count());
        for (const Value &item : list)
            Write(item);
    }

    void WriteDictionary(const Dictionary &dictionary) {
        const Nesting nesting(depth);
        WriteSize(dictionaryType, dictionary.Count());
        for (const auto &[key, item] : dictionary) {
            Write(key);
            Write(item);
        }
    }

    MemoryStream bytes;
    int depth = 0;
};

class TreeReader {
public:
    explicit TreeReader(const Bytes &bytes) : bytes(bytes) {}

    Value Read() {
        const uint8_t type = Take<uint8_t>();
        if (type < 0x80 || type >= 0xE0)
            return int32_t(int8_t(type));
        if (type < 0x90)
            return ReadDictionary(type & 0xF);
        if (type < 0xA0)
            return ReadList(type & 0xF);
        if (type < 0xC0)
            return ReadText(type & 0x1F);
        switch (type) {
        case 0xC0:
            return nullptr;
        case 0xC2:
            return false;
        case 0xC3:
            return true;
        case 0xCA:
            return double(Take<float>());
        case 0xCB:
            return Take<double>();
        case 0xCC:
            return int32_t(Take<uint8_t>());
        case 0xCD:
            return int32_t(Take<uint16_t>());
        case 0xCE:
            return int64_t(Take<uint32_t>());
        case 0xCF:
            return Take<uint64_t>();
        case 0xD0:
            return int32_t(Take<int8_t>());
        case 0xD1:
            return int32_t(Take<int16_t>());
        case 0xD2:
            return Take<int32_t>();
        case 0xD3:
            return Take<int64_t>();
        case 0xC4:
        case 0xD9:
            return ReadText(Take<uint8_t>());
        case 0xC5:
        case 0xDA:
            return ReadText(Take<uint16_t>());
        case 0xC6:
        case 0xDB:
            return ReadText(Take<uint32_t>());
        case 0xDC:
            return ReadList(Take<uint16_t>());
        case 0xDD:
            return ReadList(Take<uint32_t>());
        case 0xDE:
            return ReadDictionary(Take<uint16_t>());
        case 0xDF:
            return ReadDictionary(Take<uint32_t>());
        default:
            throw FormatError("Unknown MessagePack type " + ToText(type));
        }
    }

private:
    template <typename T>
    T Take() {
        return bytes.Read<T>(std::endian::big);
    }

    Value ReadText(size_t size) {
        if (size > bytes.Length() - bytes.Position())
            throw FormatError("A text goes on behind the end of the MessagePack data");
        return ToUtf8(ToUtf32(ByteView(bytes.ReadBytes(size)).Text()));
    }

    List ReadList(size_t size) {
        const Nesting nesting(depth);
        const List list;
        for (; size > 0; --size)
            list.Add(Read());
        return list;
    }

    Dictionary ReadDictionary(size_t size) {
        const Nesting nesting(depth);
        const Dictionary dictionary;
        for (; size > 0; --size) {
            const Value key = Read();
            dictionary.Add(key.AsText(), Read());
        }
        return dictionary;
    }

    MemoryStream bytes;
    int depth = 0;
};

Bytes ToMessagePack(const Dictionary &tree) {
    TreeWriter writer;
    writer.Write(Json::WithSortedKeys(tree));
    return writer.TakeBytes();
}

}

BinaryData::BinaryData(const Dictionary &obj) : data(std::make_shared<const Bytes>(ToMessagePack(obj))) {}

Dictionary BinaryData::Obj() const { return data ? TreeReader(*data).Read().AsDictionary() : nullptr; }

int64_t BinaryData::Fingerprint() const {
    if (fingerprint == 0 && data)
        fingerprint = Kelvane::CommonSdk::Fingerprint(*data).ToLong();
    return fingerprint;
}

std::string BinaryData::Base64URLSafe() const {
    MemoryStream bytes;
    bytes.Write(Fingerprint(), std::endian::little);
    return ToBase64Url(bytes.Content());
}

}
