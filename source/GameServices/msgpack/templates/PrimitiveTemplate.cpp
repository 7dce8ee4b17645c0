/*
 * Decodes primitive values from the stream and converts them from value trees, then lists the
 * shared templates for them. The function templates have their bodies here, so they are
 * instantiated explicitly for each type in PRIMITIVE_KINDS. The same list fills the table of
 * templates, which keeps the two in step.
 */
#include "GameServices/msgpack/templates/PrimitiveTemplate.h"

#include "Foundation/Format.h"
#include "Foundation/Text.h"

namespace gs::msgpack {

// Takes an integer as the character's code, or a text of one UTF-16 unit. An empty text is
// refused, and so is a character beyond U+FFFF, since it needs two units.
static char16_t ToCharacter(const Value &source) {
    if (!source.IsText()) {
        if (!source.IsInteger())
            Foundation::Detail::ThrowNotA(typeid(char16_t), source);
        return Convert<uint16_t>(source);
    }
    const std::u16string text = ToUtf16(source.AsText());
    if (text.size() != 1)
        throw FormatError("The text is not exactly one character long");
    return text[0];
}

template <Primitive T>
T PrimitiveAdapter::readPrimitive(Unpacker &unpacker) {
    // DateTime must be tested before the class branch, which is meant for the two string types.
    // There, nil gives T() even if the caller's `required` is true.
    if constexpr (std::same_as<T, DateTime>) {
        return DateTime::Parse(unpacker.readStringView());
    } else if constexpr (std::is_class_v<T>) {
        return unpacker.trySkipNil() ? T() : T(unpacker.readString());
    } else if constexpr (std::same_as<T, char16_t>) {
        return unpacker.readUShort();
    } else {
        constexpr std::tuple readers{&Unpacker::readBoolean, &Unpacker::readByte,   &Unpacker::readUByte,
                                     &Unpacker::readShort,   &Unpacker::readUShort, &Unpacker::readInt,
                                     &Unpacker::readUInt,    &Unpacker::readLong,   &Unpacker::readULong,
                                     &Unpacker::readFloat,   &Unpacker::readDouble};
        // Picks the reader by its return type, such as readBoolean for bool. This compiles only
        // while exactly one reader in the tuple returns T.
        return (unpacker.*std::get<T (Unpacker::*)()>(readers))();
    }
}

// Null gives T(), such as 0 or an empty text, whatever `required` was. Dates always end up in UTC,
// and a DateTime wanted as a string becomes its text.
template <Primitive T>
T PrimitiveAdapter::convertPrimitive(const Value &source) {
    if (source.IsNull())
        return T();
    if constexpr (std::same_as<T, DateTime>)
        return (source.IsText() ? DateTime::Parse(source.AsText()) : Convert<DateTime>(source)).ToUtc();
    else if constexpr (std::same_as<T, char16_t>)
        return ToCharacter(source);
    else if constexpr (std::is_class_v<T>)
        return source.Unbox<DateTime>() ? Foundation::ToText(*source.Unbox<DateTime>()) : Convert<std::string>(source);
    else
        return Convert<T>(source);
}

void PrimitiveAdapter::refuse(const char *operation, const std::type_info &type) {
    throw MessagePackException(Format("PrimitiveAdapter.{0}: Unsupported type: {1}", operation, DataType(type).Name()));
}

#define PRIMITIVE_KINDS(each)                                                                                          \
    each(bool) each(int8_t) each(uint8_t) each(int16_t) each(uint16_t) each(int32_t) each(uint32_t) each(int64_t)      \
        each(uint64_t) each(float) each(double) each(char16_t) each(std::string) each(std::optional<std::string>)      \
            each(DateTime)
#define INSTANTIATE(T)                                                                                                 \
    template T PrimitiveAdapter::readPrimitive<T>(Unpacker &);                                                         \
    template T PrimitiveAdapter::convertPrimitive<T>(const Value &);
#define SINGLE(T) {DataType::Of<T>(), &PrimitiveTemplate<T>::instance()},
#define ARRAY_OF(T) {DataType::Of<std::vector<T>>(), &PrimitiveArrayTemplate<T>::instance()},

PRIMITIVE_KINDS(INSTANTIATE)

std::span<const std::pair<DataType, const Template<> *>> PrimitiveTemplates() {
    // Built on the first call and kept until the program ends, so the returned span stays valid.
    static const std::pair<DataType, const Template<> *> all[]{PRIMITIVE_KINDS(SINGLE) PRIMITIVE_KINDS(ARRAY_OF)};
    return all;
}

#undef PRIMITIVE_KINDS
#undef INSTANTIATE
#undef SINGLE
#undef ARRAY_OF

}
