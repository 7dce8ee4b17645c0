#pragma once

#include <initializer_list>
#include <ranges>
#include <string>
#include <string_view>
#include <vector>

namespace Foundation {

// Small operations on text. All text is UTF-8; characters are Unicode code points.

// Cuts at every occurrence of the separator. A text without a separator is returned as the only part.
std::vector<std::string> Split(std::string_view text, std::string_view separator);
std::vector<std::string> Split(std::string_view text, char separator);
// Like Split, without the empty parts.
std::vector<std::string> SplitNonEmpty(std::string_view text, std::string_view separator);

template <std::ranges::input_range Parts>
std::string Join(std::string_view separator, const Parts &parts) {
    std::string joined;
    bool first = true;
    for (const auto &part : parts) {
        if (!first)
            joined += separator;
        joined += part;
        first = false;
    }
    return joined;
}
inline std::string Join(std::string_view separator, std::initializer_list<std::string_view> parts) {
    return Join<std::initializer_list<std::string_view>>(separator, parts);
}

// Removes white space, or the given ASCII characters, at both ends; TrimStart and TrimEnd do so at one end only.
std::string Trim(std::string_view text);
std::string Trim(std::string_view text, std::string_view characters);
std::string TrimStart(std::string_view text, std::string_view characters = " \t\r\n");
std::string TrimEnd(std::string_view text, std::string_view characters = " \t\r\n");

// Fills the text up at the front to at least this many bytes: PadStart("7", 3, '0') gives "007".
std::string PadStart(std::string_view text, size_t width, char filler = ' ');

// Replaces every occurrence, from the left. An empty text to replace throws an ArgumentError.
std::string Replace(std::string_view text, std::string_view replaced, std::string_view replacement);
inline bool Contains(std::string_view text, std::string_view part) { return text.find(part) != std::string_view::npos; }

// Change the letter case character by character, the same in every language: "ß" stays "ß", "i" becomes "I".
std::string ToLower(std::string_view text);
std::string ToUpper(std::string_view text);

// Compare by character code, ignoring letter case. For an order that reads well to people, see Foundation/Culture.h.
bool EqualsIgnoringCase(std::string_view left, std::string_view right);
int CompareIgnoringCase(std::string_view left, std::string_view right);
bool StartsWithIgnoringCase(std::string_view text, std::string_view start);
bool EndsWithIgnoringCase(std::string_view text, std::string_view end);
bool ContainsIgnoringCase(std::string_view text, std::string_view part);
// An order for sets and maps whose keys ignore case.
struct LessIgnoringCase {
    using is_transparent = void;
    bool operator()(std::string_view left, std::string_view right) const {
        return CompareIgnoringCase(left, right) < 0;
    }
};

// Removes the first character from the text and returns it. A byte that belongs to no valid character gives U+FFFD. The
// text must not be empty.
char32_t TakeCharacter(std::string_view &text);
void AppendCharacter(std::string &text, char32_t character);

// Invalid sequences become U+FFFD.
std::u16string ToUtf16(std::string_view text);
std::u32string ToUtf32(std::string_view text);
std::string ToUtf8(std::u16string_view text);
std::string ToUtf8(std::u32string_view text);
// Length in UTF-16 units, in which limits on names, chat lines and padded columns are given.
size_t Utf16Length(std::string_view text);

// By Unicode category.
bool IsUpper(char32_t character);
bool IsLower(char32_t character);
bool IsLetter(char32_t character);
bool IsDigit(char32_t character);
bool IsWhiteSpace(char32_t character);
char32_t ToLower(char32_t character);
char32_t ToUpper(char32_t character);

}

using namespace Foundation;
