#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace Kelvane::CommonSdk {

// How the words of a name are joined: max_level, MAX_LEVEL, maxLevel, MaxLevel, Max_Level.
enum class StringCase : int32_t { LowerSnakeCase, UpperSnakeCase, LowerCamelCase, UpperCamelCase, CamelSnakeCase };

// A word begins after white space, "_" or "-", where digits begin or end, and at a capital after a small letter. After
// the first such capital, every capital begins a word: "XMLReader" is one word, but "myXMLReader" is "my", "X", "M",
// "L", "Reader". Stored names depend on this.
std::vector<std::string> WordBreaks(std::string_view text);

std::string ToCase(std::string_view text, StringCase stringCase);
inline std::string ToCamelCase(std::string_view text, bool upperCamelCase = false) {
    return ToCase(text, upperCamelCase ? StringCase::UpperCamelCase : StringCase::LowerCamelCase);
}
inline std::string ToSnakeCase(std::string_view text, bool upperSnakeCase = false) {
    return ToCase(text, upperSnakeCase ? StringCase::UpperSnakeCase : StringCase::LowerSnakeCase);
}
inline std::string ToCamelSnakeCase(std::string_view text) { return ToCase(text, StringCase::CamelSnakeCase); }
// nullopt if the text has digits or other characters, or fits no case or several ("max").
std::optional<StringCase> StringCaseOf(std::string_view text);

// Only the first character changes.
std::string Capitalize(std::string_view text);
std::string Uncapitalize(std::string_view text);

}
