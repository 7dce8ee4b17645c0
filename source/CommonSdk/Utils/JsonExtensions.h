#pragma once

#include "Foundation/Describe.h"

namespace Kelvane::CommonSdk {

// Converts described records to JSON and back: requests, responses, stored queues and settings. A member has the name
// in its description. Members that must never be written, such as secrets, are not described as a Field.

// Marks a field that is left out of the JSON while it is null.
struct OmitNull {};
// Marks a field that is neither written nor read; only ToFullJsonString shows it.
struct JsonIgnore {};

struct JsonSettings {
    // Writes the members of enums by name, not by number. Both forms can be read.
    bool namesEnums = false;
    // Treats every field as if it were marked with OmitNull.
    bool omitsNulls = false;
    // Decides which fields are written. With this function, the mark JsonIgnore has no effect.
    bool (*contractResolver)(const Field &field) = nullptr;
};

// Whether the field is written. Fields marked with JsonIgnore are written too, except CommonSettings and CommonConfig:
// all other settings refer to them, and would repeat them.
bool ForcedSerializeContractResolver(const Field &field);

// Deterministic texts are the same for equal trees: see DeterministicJsonSerializer.
enum class AdvancedFormatting { None, Indented, Deterministic };

namespace Detail {
Value WriteRecord(const FieldType &type, const void *place, const JsonSettings &settings);
void ReadRecord(const FieldType &type, void *place, const Value &tree);
std::string FormatJson(const Value &tree, AdvancedFormatting formatting);
std::string FullJsonString(const FieldType &type, const void *place);
Value ParseJson(std::string_view text);
}

template <typename T>
std::string ToJson(const T &value, AdvancedFormatting formatting = AdvancedFormatting::None,
                   const JsonSettings &settings = {}) {
    return Detail::FormatJson(Detail::WriteRecord(FieldType::Of<T>(), &value, settings), formatting);
}

// Reads a JSON text into the record. A member keeps its value if the text lacks it, or sets it to null although it
// can't be null. Unknown names are ignored. Any other value that doesn't fit throws a FormatError.
template <typename T>
void Populate(std::string_view text, T &target) {
    Detail::ReadRecord(FieldType::Of<T>(), &target, Detail::ParseJson(text));
}

// Like Populate, for JSON that has already been parsed.
template <typename T>
void PopulateFromTree(const Value &tree, T &target) {
    Detail::ReadRecord(FieldType::Of<T>(), &target, tree);
}

template <typename T>
T FromJson(std::string_view text) {
    T value{};
    Populate(text, value);
    return value;
}

// Returns a new object of the described class `type`, read from the text.
std::shared_ptr<void> FromJson(std::string_view text, const Type &type);

// A text for people: every member on a line of its own, enums by name.
template <typename T>
std::string ToFullJsonString(const T &value) {
    return Detail::FullJsonString(FieldType::Of<T>(), &value);
}

}
