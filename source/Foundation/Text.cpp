/*
 * Works on UTF-8 text by taking one character after another from the front of a view.
 * TakeCharacter and AppendCharacter are the two ends of nearly every conversion here: the first
 * decodes and shortens the view, the second encodes. Both turn what is invalid into U+FFFD, so the
 * conversions built on them need no error path. Comparisons that ignore case fold each character
 * to upper case on the way. Searching, splitting and trimming given characters work on bytes
 * directly.
 */
#include "Foundation/Text.h"

#include "Foundation/Errors.h"

#include <algorithm>
#include <unicode/uchar.h>
#include <unicode/utf16.h>
#include <unicode/utf8.h>

namespace Foundation {

namespace {

constexpr char32_t replacementCharacter = 0xFFFD;

// The result may differ from the text in its number of bytes, since a character and its mapped
// form can have encodings of different length.
template <typename Map>
std::string MapCharacters(std::string_view text, Map map) {
    std::string mapped;
    mapped.reserve(text.size());
    while (!text.empty())
        AppendCharacter(mapped, map(TakeCharacter(text)));
    return mapped;
}

// Comparisons use upper case, so that "_" comes after the letters.
char32_t TakeFolded(std::string_view &text) { return ToUpper(TakeCharacter(text)); }

// How many bytes of the text match the part; npos if it doesn't begin with the part.
size_t MatchIgnoringCase(std::string_view text, std::string_view part) {
    const size_t length = text.size();
    while (!part.empty())
        if (text.empty() || TakeFolded(text) != TakeFolded(part))
            return std::string_view::npos;
    // Counted in bytes of the text, not of the part: characters that are equal but for case may
    // take up different numbers of bytes.
    return length - text.size();
}

}

std::vector<std::string> Split(std::string_view text, std::string_view separator) {
    std::vector<std::string> parts;
    // An empty separator would be found at the front forever without shortening the text, so the
    // whole text becomes the only part.
    size_t end = separator.empty() ? std::string_view::npos : text.find(separator);
    for (; end != std::string_view::npos; end = text.find(separator)) {
        parts.emplace_back(text.substr(0, end));
        // After a separator at the very end the text is empty, and that empty rest is still added
        // as a part: "a,b," gives "a", "b" and "".
        text.remove_prefix(end + separator.size());
    }
    parts.emplace_back(text);
    return parts;
}

std::vector<std::string> Split(std::string_view text, char separator) {
    return Split(text, std::string_view(&separator, 1));
}

std::vector<std::string> SplitNonEmpty(std::string_view text, std::string_view separator) {
    std::vector<std::string> parts = Split(text, separator);
    std::erase(parts, "");
    return parts;
}

std::string Trim(std::string_view text) {
    std::string_view rest = text;
    // These start values are the wrong way round, so a text of nothing but white space leaves
    // begin at or above end and gives an empty result. For " a b " they become 1 and 4.
    size_t begin = text.size();
    size_t end = 0;
    while (!rest.empty()) {
        // White space may take several bytes, so the text is decoded from the front and the
        // position is worked out from what is left.
        const size_t position = text.size() - rest.size();
        if (IsWhiteSpace(TakeCharacter(rest)))
            continue;
        begin = std::min(begin, position);
        end = text.size() - rest.size();
    }
    return begin < end ? std::string(text.substr(begin, end - begin)) : std::string();
}

std::string Trim(std::string_view text, std::string_view characters) {
    return TrimEnd(TrimStart(text, characters), characters);
}

std::string TrimStart(std::string_view text, std::string_view characters) {
    // If all characters are to be removed, the search returns npos, which substr would reject with
    // an exception; the size gives an empty text instead.
    return std::string(text.substr(std::min(text.find_first_not_of(characters), text.size())));
}

std::string TrimEnd(std::string_view text, std::string_view characters) {
    // If nothing remains, npos + 1 wraps around to 0 and the result is empty.
    return std::string(text.substr(0, text.find_last_not_of(characters) + 1));
}

std::string PadStart(std::string_view text, size_t width, char filler) {
    return std::string(width > text.size() ? width - text.size() : 0, filler).append(text);
}

std::string Replace(std::string_view text, std::string_view replaced, std::string_view replacement) {
    // An empty text would be found at the front again and again, and the loop would never end.
    if (replaced.empty())
        throw ArgumentError("The text to replace is empty");
    std::string result;
    for (size_t found = text.find(replaced); found != std::string_view::npos; found = text.find(replaced)) {
        result += text.substr(0, found);
        result += replacement;
        // The search goes on behind the match and never looks into the replacement: replacing "aa"
        // by "b" in "aaa" gives "ba".
        text.remove_prefix(found + replaced.size());
    }
    return result += text;
}

std::string ToLower(std::string_view text) {
    return MapCharacters(text, [](char32_t character) { return ToLower(character); });
}

std::string ToUpper(std::string_view text) {
    return MapCharacters(text, [](char32_t character) { return ToUpper(character); });
}

bool EqualsIgnoringCase(std::string_view left, std::string_view right) {
    // A mismatch gives npos, which no size equals. If the left text is longer, the match is
    // shorter than its size.
    return MatchIgnoringCase(left, right) == left.size();
}

int CompareIgnoringCase(std::string_view left, std::string_view right) {
    while (!left.empty() && !right.empty()) {
        const char32_t one = TakeFolded(left);
        const char32_t other = TakeFolded(right);
        if (one != other)
            return one < other ? -1 : 1;
    }
    // One text has ended without a difference, and the shorter one comes first: "ab" against "abc"
    // gives 0 - 1 = -1.
    return int(!left.empty()) - int(!right.empty());
}

bool StartsWithIgnoringCase(std::string_view text, std::string_view start) {
    return MatchIgnoringCase(text, start) != std::string_view::npos;
}

bool EndsWithIgnoringCase(std::string_view text, std::string_view end) { return ToUpper(text).ends_with(ToUpper(end)); }

bool ContainsIgnoringCase(std::string_view text, std::string_view part) {
    return Contains(ToUpper(text), ToUpper(part));
}

char32_t TakeCharacter(std::string_view &text) {
    const auto first = static_cast<unsigned char>(text.front());
    if (first < 0x80) {
        text.remove_prefix(1);
        return first;
    }
    UChar32 character = 0;
    size_t length = 0;
    // Moves the length past at least one byte even if the sequence is invalid, so loops that empty
    // a text this way come to an end.
    U8_NEXT_OR_FFFD(text.data(), length, text.size(), character);
    text.remove_prefix(length);
    return char32_t(character);
}

void AppendCharacter(std::string &text, char32_t character) {
    // The append macro below checks nothing, so values that have no UTF-8 form must be replaced
    // first.
    if (character > 0x10FFFF || U_IS_SURROGATE(character))
        character = replacementCharacter;
    char bytes[U8_MAX_LENGTH];
    size_t length = 0;
    U8_APPEND_UNSAFE(bytes, length, character);
    text.append(bytes, length);
}

std::u16string ToUtf16(std::string_view text) {
    std::u16string units;
    // No character needs more UTF-16 units than UTF-8 bytes, so this is enough.
    units.reserve(text.size());
    while (!text.empty()) {
        const char32_t character = TakeCharacter(text);
        // Characters above U+FFFF need a pair of units: U+1F600 becomes D83D DE00.
        if (character > 0xFFFF) {
            units += char16_t(U16_LEAD(character));
            units += char16_t(U16_TRAIL(character));
        } else {
            units += char16_t(character);
        }
    }
    return units;
}

std::u32string ToUtf32(std::string_view text) {
    std::u32string characters;
    while (!text.empty())
        characters += TakeCharacter(text);
    return characters;
}

std::string ToUtf8(std::u16string_view text) {
    std::string bytes;
    bytes.reserve(text.size());
    for (size_t position = 0; position < text.size();) {
        char32_t character = 0;
        // A surrogate without its partner comes out as it is, and AppendCharacter turns it into
        // U+FFFD.
        U16_NEXT(text.data(), position, text.size(), character);
        AppendCharacter(bytes, character);
    }
    return bytes;
}

std::string ToUtf8(std::u32string_view text) {
    std::string bytes;
    for (const char32_t character : text)
        AppendCharacter(bytes, character);
    return bytes;
}

size_t Utf16Length(std::string_view text) {
    size_t length = 0;
    while (!text.empty())
        length += TakeCharacter(text) > 0xFFFF ? 2 : 1;
    return length;
}

// Goes by the exact category, so title case letters such as "ǅ" are neither upper nor lower.
bool IsUpper(char32_t character) { return u_charType(UChar32(character)) == U_UPPERCASE_LETTER; }

bool IsLower(char32_t character) { return u_charType(UChar32(character)) == U_LOWERCASE_LETTER; }

bool IsLetter(char32_t character) { return u_isalpha(UChar32(character)); }

// Includes the decimal digits of other scripts, not just 0 to 9.
bool IsDigit(char32_t character) { return u_charType(UChar32(character)) == U_DECIMAL_DIGIT_NUMBER; }

bool IsWhiteSpace(char32_t character) { return u_isUWhiteSpace(UChar32(character)); }

char32_t ToLower(char32_t character) {
    // ASCII is mapped without a call to ICU. Everything else uses ICU's mapping of one character
    // to one character, which doesn't depend on a language.
    return character < 0x80 ? (character >= 'A' && character <= 'Z' ? character + 32 : character)
                            : char32_t(u_tolower(UChar32(character)));
}

char32_t ToUpper(char32_t character) {
    return character < 0x80 ? (character >= 'a' && character <= 'z' ? character - 32 : character)
                            : char32_t(u_toupper(UChar32(character)));
}

}
