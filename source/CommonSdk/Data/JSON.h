#pragma once

#include "CommonSdk/Data/Locator.h"
#include "Foundation/Conversion.h"
#include "Foundation/Format.h"
#include "Foundation/Streams.h"

namespace Kelvane::CommonSdk {

// Returns the value as a T, without converting one kind to another. Null becomes a null T, if T has one.
template <typename T>
T CastTo(const Value &value) {
    if constexpr (PlainValue<T>)
        return value.Get<T>();
    else if constexpr (std::same_as<T, std::string>)
        return value.IsNull() ? std::string() : std::string(value.AsText());
    else
        return Convert<T>(value);
}

// Reads and writes JSON texts as the client libraries exchange and store them. For the Library, see Data.h.
template <typename Library>
class BasicJSON {
public:
    // Reads the first value and ignores the text after it. The message of a failure quotes the whole text.
    template <typename T = Value>
    static T Parse(std::string_view json) {
        if (!json.data())
            throw ArgumentMissingError("json");
        std::string_view rest = json;
        try {
            return CastTo<T>(Json::TakeValue(rest));
        } catch (const Error &error) {
            throw ArgumentError("Invalid JSON: " + error.Message() + ", json: '" + std::string(json) + "'",
                                std::current_exception());
        }
    }
    template <typename T = Value>
    static T Parse(Stream &reader) {
        const Bytes bytes = reader.ReadToEnd();
        std::string_view json = ByteView(bytes).Text();
        return CastTo<T>(Json::TakeValue(json));
    }
    // Reads relaxed JSON: see Json::ToStrict.
    template <typename T = Value>
    static T LaxParse(std::string_view json) {
        return Parse<T>(ToStrict(json));
    }
    static std::string ToStrict(std::string_view json) {
        if (!json.data())
            throw ArgumentMissingError("json");
        return Json::ToStrict(json);
    }

    static std::string Stringify(const Value &obj, bool indent = false) {
        return Json::Stringify(obj, indent, [](const Value &foreign) {
            Library::LogUnsupportedType(Format("Stringify(): Unsupported type {0}, ignoring", TypeNameOf(foreign)));
        });
    }
    static void Stringify(const Value &obj, Stream &writer, bool indent = false) {
        writer.Write(Stringify(obj, indent));
    }
    // Sorts the keys, so that equal trees give equal texts.
    static std::string StringifyWithOrder(const Value &obj, bool indent = false) {
        return Stringify(Json::WithSortedKeys(obj), indent);
    }
};

}
