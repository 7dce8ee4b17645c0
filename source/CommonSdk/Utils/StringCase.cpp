#include "CommonSdk/Utils/StringCase.h"

#include "Foundation/Describe.h"
#include "Foundation/Text.h"

#include <algorithm>

namespace Kelvane::CommonSdk {

DESCRIBED_ENUM(StringCase, "Kelvane.CommonSdk.Utils.StringCase", {"LowerSnakeCase", StringCase::LowerSnakeCase},
               {"UpperSnakeCase", StringCase::UpperSnakeCase}, {"LowerCamelCase", StringCase::LowerCamelCase},
               {"UpperCamelCase", StringCase::UpperCamelCase}, {"CamelSnakeCase", StringCase::CamelSnakeCase})

static bool IsSeparator(char32_t c) { return IsWhiteSpace(c) || c == '_' || c == '-'; }

std::vector<std::string> WordBreaks(std::string_view text) {
    const std::u32string characters = ToUtf32(Trim(text));
    if (characters.empty())
        return {};

    std::vector<std::string> words;
    size_t start = 0;
    // The position after the last character of the current word so far.
    size_t end = 1;
    bool hadHump = false;
    for (size_t i = 1; i < characters.size(); ++i) {
        const char32_t current = characters[i];
        if (IsSeparator(current))
            continue;
        const char32_t last = characters[end - 1];
        const bool wasCapital = IsUpper(last) || IsDigit(last);
        hadHump |= IsUpper(current) && !wasCapital;
        if (i > end || IsDigit(current) != IsDigit(last) || (IsUpper(current) && hadHump)) {
            words.push_back(ToUtf8(std::u32string_view(characters).substr(start, end - start)));
            start = i;
        }
        end = i + 1;
    }
    words.push_back(ToUtf8(std::u32string_view(characters).substr(start, end - start)));
    return words;
}

static std::string WithFirst(std::string_view text, char32_t (*change)(char32_t)) {
    if (text.empty())
        return {};
    std::string changed;
    AppendCharacter(changed, change(TakeCharacter(text)));
    return changed.append(text);
}

std::string Capitalize(std::string_view text) { return WithFirst(text, ToUpper); }
std::string Uncapitalize(std::string_view text) { return WithFirst(text, ToLower); }

std::string ToCase(std::string_view text, StringCase stringCase) {
    std::vector<std::string> words = WordBreaks(text);
    for (std::string &word : words) {
        word = stringCase == StringCase::UpperSnakeCase   ? ToUpper(word)
               : stringCase == StringCase::LowerSnakeCase ? ToLower(word)
                                                          : Capitalize(ToLower(word));
    }
    switch (stringCase) {
    case StringCase::LowerCamelCase:
        return Uncapitalize(Join("", words));
    case StringCase::UpperCamelCase:
        return Capitalize(Join("", words));
    default:
        return Join("_", words);
    }
}

static bool IsCapitalizedWord(std::string_view word) { return !word.empty() && Capitalize(ToLower(word)) == word; }

std::optional<StringCase> StringCaseOf(std::string_view text) {
    bool hasLower = false;
    bool hasUpper = false;
    const std::u32string characters = ToUtf32(text);
    for (const char32_t c : characters) {
        hasLower |= IsLower(c);
        hasUpper |= IsUpper(c);
        if (!IsLower(c) && !IsUpper(c) && c != '_')
            return std::nullopt;
    }
    if (Foundation::Contains(text, "_")) {
        if (!hasUpper)
            return hasLower ? std::optional(StringCase::LowerSnakeCase) : std::nullopt;
        if (!hasLower)
            return StringCase::UpperSnakeCase;
        return std::ranges::all_of(Split(text, '_'), IsCapitalizedWord) ? std::optional(StringCase::CamelSnakeCase)
                                                                        : std::nullopt;
    }
    if (!hasLower || !hasUpper)
        return std::nullopt;
    return IsUpper(characters[0]) ? StringCase::UpperCamelCase : StringCase::LowerCamelCase;
}

}
