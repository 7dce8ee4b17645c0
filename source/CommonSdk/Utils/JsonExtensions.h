#pragma once

#include "Foundation/Describe.h"

namespace Kelvane::CommonSdk {

// Records as JSON and back, by their descriptions: requests, answers, stored queues and settings. A member has the name
// that the description gives it. What must never be written, such as a secret, is not described as a Field.

// Marks a field that is left out of the JSON while it is none.
struct OmitNull {};
// Marks a field that is neither written nor read; only ToFullJsonString shows it.
struct JsonIgnore {};

struct JsonSettings {
    // Members of enumerations by name, not by number. Reading takes both.
    bool namesEnums = false;
    // As if every field were marked with OmitNull.
    bool omitsNulls = false;
    // Says which fields are written, in place of the mark JsonIgnore.
    bool (*contractResolver)(const Field &field) = nullptr;
};

// Writes also what is marked to be ignored, but for the common settings, to which all others refer.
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

// Fills the members that the text names; others, and those for which it holds a null that they cannot take, keep what
// they were. Names that the record does not know are ignored. Anything else that does not fit is a FormatError.
template <typename T>
void Populate(std::string_view text, T &target) {
    Detail::ReadRecord(FieldType::Of<T>(), &target, Detail::ParseJson(text));
}

// The same for JSON that has been parsed already.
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

// For a described class that is known only at run time.
std::shared_ptr<void> FromJson(std::string_view text, const Type &type);

// For people: every member on a line of its own, enumerations by name.
template <typename T>
std::string ToFullJsonString(const T &value) {
    return Detail::FullJsonString(FieldType::Of<T>(), &value);
}

}
