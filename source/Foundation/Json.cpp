#include "Foundation/Json.h"

#include "Foundation/Culture.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "Foundation/Types.h"

#include <algorithm>
#include <array>
#include <bit>
#include <charconv>
#include <cstddef>
#include <forward_list>
#include <limits>
#include <memory_resource>
#include <unicode/uchar.h>

namespace Foundation {

namespace {

constexpr char32_t unreadableCharacter = 0xFFFD;
constexpr std::string_view tooDeep = "Nested too deep";

bool IsDigit(char character) { return unsigned(character - '0') < 10; }

// Whether the character is a letter, a digit, a mark on a letter, or one that joins words, such as the underscore.
bool IsWordCharacter(char32_t character) {
    constexpr uint32_t categories = U_GC_L_MASK | U_GC_ND_MASK | U_GC_MN_MASK | U_GC_PC_MASK;
    return (U_GET_GC_MASK(UChar32(character)) & categories) != 0;
}

// The first character that needs a second look in a JSON string, or the end: a quote, a backslash, a control character
// or anything beyond ASCII. Looks at eight characters at a time.
const char *FindSpecial(const char *at, const char *end) {
    constexpr uint64_t ones = 0x0101010101010101;
    while (true) {
        uint64_t word, rest;
        if (end - at >= 8)
            word = Detail::Load<uint64_t>(at);
        else
            Detail::PackShortText({at, size_t(end - at)}, word, rest);
        // Sets the highest bit of the first special byte, and of none before it. Bytes beyond ASCII have that bit
        // already; in other special bytes a subtraction below 0 sets it: control characters are less than 0x20, and XOR
        // turns a quote or a backslash into 0. The zeros after the end count as control characters.
        const uint64_t special =
            (word | (word - ones * 0x20) | ((word ^ ones * '"') - ones) | ((word ^ ones * '\\') - ones)) & ones * 0x80;
        if (special != 0)
            return at + std::countr_zero(special) / 8;
        at += 8;
    }
}

// Builds the tree in one pass. The items of all open containers wait on one stack, so deep nesting needs no recursion,
// and every container is made only once, in its final size.
class JsonReader {
public:
    explicit JsonReader(std::string_view text) : begin(text.data()), at(begin), end(begin + text.size()) {
        items.reserve(64);
        open.reserve(16);
    }

    Value ReadValue() {
        items.emplace_back();
        do {
            SkipBlanks();
            if (Peek() == '{' || Peek() == '[')
                Open();
            else
                items.back().value = ReadLeaf();
        } while (GoToNextValue());
        Value value = std::move(items.back().value);
        items.pop_back();
        return value;
    }

    void SkipBlanks() {
        while (at != end && (*at == ' ' || *at == '\n' || *at == '\r' || *at == '\t'))
            ++at;
    }

    void ExpectEnd() {
        SkipBlanks();
        if (at != end)
            Fail("Unexpected text behind the end", at);
    }

    size_t Position() const { return size_t(at - begin); }
    int Line() const { return LineAt(at); }

    // Goes to the value under the key or index; stays where it is when there is none.
    bool Enter(std::string_view step) {
        const char *start = at;
        const bool isDictionary = Peek() == '{';
        if (isDictionary || Peek() == '[') {
            size_t index = 0;
            do {
                ++at;
                SkipBlanks();
                if (Peek() == '}' || Peek() == ']')
                    break;
                const bool isFound = isDictionary ? ReadName() == step : ToText(index++) == step;
                SkipBlanks();
                if (isFound)
                    return true;
                ReadValue();
                SkipBlanks();
            } while (Peek() == ',');
        }
        at = start;
        return false;
    }

private:
    struct Item {
        std::string_view key;
        Value value;
    };
    struct Container {
        bool isDictionary;
        size_t firstItem;
    };

    char Peek() const {
        if (at == end)
            FailWith("Unexpected EOS", at);
        return *at;
    }

    bool TakeIf(char expected) {
        if (Peek() != expected)
            return false;
        ++at;
        return true;
    }

    void Open() {
        if (open.size() == Json::MaxDepth)
            Fail(tooDeep, at);
        open.push_back({*at == '{', items.size()});
        ++at;
    }

    // Closes the containers that end here. Returns false when the outermost value is complete.
    bool GoToNextValue() {
        while (!open.empty()) {
            const Container container = open.back();
            SkipBlanks();
            if (!TakeIf(container.isDictionary ? '}' : ']')) {
                if (items.size() > container.firstItem)
                    TakeComma();
                items.push_back({container.isDictionary ? ReadName() : std::string_view(), Value()});
                return true;
            }
            Value closed = container.isDictionary ? Value(MakeDictionary(container.firstItem))
                                                  : Value(MakeList(container.firstItem));
            items.resize(container.firstItem);
            items.back().value = std::move(closed);
            open.pop_back();
        }
        return false;
    }

    List MakeList(size_t firstItem) {
        List list;
        list.Reserve(items.size() - firstItem);
        for (Item &item : std::span(items).subspan(firstItem))
            list.Add(std::move(item.value));
        return list;
    }

    Dictionary MakeDictionary(size_t firstItem) {
        Dictionary dictionary;
        dictionary.Reserve(items.size() - firstItem);
        for (Item &item : std::span(items).subspan(firstItem))
            dictionary.Set(item.key, std::move(item.value));
        return dictionary;
    }

    void TakeComma() {
        if (!TakeIf(','))
            open.back().isDictionary ? FailAtName("Expected a comma or the end of the object")
                                     : FailAtValue("Expected a comma or the end of the array");
        SkipBlanks();
    }

    std::string_view ReadName() {
        if (Peek() != '"')
            FailAtName("Expected a name in double quotes");
        std::string decoded;
        std::string_view name = ReadText(decoded);
        if (!decoded.empty())
            name = decodedNames.emplace_front(std::move(decoded));
        SkipBlanks();
        if (!TakeIf(':'))
            Fail("Expected a colon behind the name", at);
        return name;
    }

    Value ReadLeaf() {
        switch (*at) {
        case '"': {
            std::string decoded;
            return ReadText(decoded);
        }
        case 't':
            return TakeWord("true", true);
        case 'f':
            return TakeWord("false", false);
        case 'n':
            return TakeWord("null", nullptr);
        default:
            if (*at != '-' && !IsDigit(*at))
                FailAtValue("Expected a value");
            return ReadNumber();
        }
    }

    Value TakeWord(std::string_view word, Value meaning) {
        if (!std::string_view(at, size_t(end - at)).starts_with(word))
            Fail("Expected a value", at);
        at += word.size();
        return meaning;
    }

    Value ReadNumber() {
        const char *start = at;
        const bool isNegative = TakeIf('-');
        const char *digits = at;
        uint64_t whole = 0;
        for (; at != end && IsDigit(*at); ++at)
            whole = whole * 10 + uint64_t(*at - '0');
        const ptrdiff_t count = at - digits;
        if (count == 0 || (count > 1 && *digits == '0'))
            Fail("Malformed number", start);
        if (at != end && (*at == '.' || *at == 'e' || *at == 'E'))
            return ReadFraction(start);

        // `whole` overflows only with more than 19 digits, and such a number is too large anyway.
        const uint64_t largest = uint64_t(std::numeric_limits<int64_t>::max()) + isNegative;
        if (count > 19 || whole > largest)
            Fail("The integer needs more than 64 bits", start);
        return int64_t(isNegative ? 0 - whole : whole);
    }

    Value ReadFraction(const char *start) {
        if (*at == '.')
            TakeDigits(start);
        if (at != end && (*at == 'e' || *at == 'E')) {
            if (at + 1 != end && (at[1] == '+' || at[1] == '-'))
                ++at;
            TakeDigits(start);
        }
        double number = 0;
        if (std::from_chars(start, at, number).ec == std::errc())
            return number;
        // A number that is too small is read as 0. One that is too large is an error.
        const std::optional<double> nearest = TryParse<double>({start, size_t(at - start)});
        if (!nearest)
            Fail("The number is too large", start);
        return *nearest;
    }

    // Skips the digits after the current character. There must be at least one.
    void TakeDigits(const char *start) {
        const char *digits = ++at;
        at = std::find_if_not(digits, end, IsDigit);
        if (at == digits)
            Fail("Malformed number", start);
    }

    // Returns the text between the quotes: a view of the JSON itself if nothing had to be decoded, or else a view of
    // `decoded`.
    std::string_view ReadText(std::string &decoded) {
        const char *start = at++;
        const char *pending = at;
        while (true) {
            at = FindSpecial(at, end);
            if (at == end)
                Fail("The string has no end", start);
            if (*at == '"')
                break;
            if (*at == '\\') {
                decoded.append(pending, at);
                AppendCharacter(decoded, ReadEscape());
                pending = at;
            } else if (*at == '\n') {
                Fail("The string has no closing quote on its line", start);
            } else if (uint8_t(*at) < 0x20) {
                Fail("Control character in a string", at);
            } else {
                std::string_view rest(at, size_t(end - at));
                const char32_t character = TakeCharacter(rest);
                if (character == unreadableCharacter) {
                    decoded.append(pending, at);
                    AppendCharacter(decoded, character);
                    pending = rest.data();
                }
                at = rest.data();
            }
        }
        const std::string_view last(pending, size_t(at++ - pending));
        return decoded.empty() ? last : decoded.append(last);
    }

    char32_t ReadEscape() {
        constexpr std::string_view names = "\"\\/bfnrt";
        constexpr std::string_view meanings = "\"\\/\b\f\n\r\t";
        const char *start = at++;
        if (TakeIf('u'))
            return ReadCodePoint(start);
        const size_t index = names.find(Peek());
        if (index == std::string_view::npos)
            Fail("Unknown escape in a string", start);
        ++at;
        return char32_t(meanings[index]);
    }

    // Reads the four digits after "\u", and the second half of a surrogate pair if there is one. Half a pair alone
    // counts as an unreadable character.
    char32_t ReadCodePoint(const char *start) {
        const char32_t first = ReadHexadecimal(start);
        if (first < 0xD800 || first >= 0xE000)
            return first;
        if (first >= 0xDC00 || end - at < 6 || at[0] != '\\' || at[1] != 'u')
            return unreadableCharacter;
        const char *second = at;
        at += 2;
        const char32_t low = ReadHexadecimal(second);
        if (low >= 0xDC00 && low < 0xE000)
            return 0x10000 + ((first - 0xD800) << 10) + (low - 0xDC00);
        at = second;
        return unreadableCharacter;
    }

    char32_t ReadHexadecimal(const char *start) {
        uint32_t code = 0;
        const char *last = at + std::min<ptrdiff_t>(4, end - at);
        if (std::from_chars(at, last, code, 16).ptr != at + 4)
            Fail("Expected four hexadecimal digits", start);
        at += 4;
        return code;
    }

    // Throws an error with this message. If the JSON has a comment here, the error gets a message by which callers
    // recognise that.
    [[noreturn]] void FailAtValue(std::string_view message) const {
        if (!AtComment())
            Fail(message, at);
        const std::string_view comment(at + 2, size_t(end - at - 2));
        FailWith(Format("TokenType: Comment, ValueType: String, Value: '{0}'",
                        comment.substr(0, comment.find(at[1] == '*' ? "*/" : "\n"))),
                 at);
    }
    [[noreturn]] void FailAtName(std::string_view message) const {
        if (!AtComment())
            Fail(message, at);
        FailWith("Expected PropertyName: TokenType: Comment, reader: " + PlaceText(at), at);
    }
    bool AtComment() const { return end - at >= 2 && at[0] == '/' && (at[1] == '/' || at[1] == '*'); }

    [[noreturn]] void Fail(std::string_view problem, const char *place) const {
        throw JsonError(Format("{0} at {1}", problem, PlaceText(place)), std::string(problem), LineAt(place),
                        ColumnAt(place));
    }
    // Fails with exactly this message, without the line and column, since callers recognise the message.
    [[noreturn]] void FailWith(const std::string &message, const char *place) const {
        throw JsonError(message, message, LineAt(place), ColumnAt(place));
    }
    std::string PlaceText(const char *place) const {
        return Format("line {0}, column {1}", LineAt(place), ColumnAt(place));
    }
    int LineAt(const char *place) const { return 1 + int(std::count(begin, place, '\n')); }
    int ColumnAt(const char *place) const {
        const char *lineStart = std::find(std::reverse_iterator(place), std::reverse_iterator(begin), '\n').base();
        return 1 + int(ToUtf32({lineStart, size_t(place - lineStart)}).size());
    }

    const char *begin;
    const char *at;
    const char *end;
    // The first memory for the two vectors below; enough for most texts.
    std::array<std::byte, 4096> room;
    std::pmr::monotonic_buffer_resource memory{room.data(), room.size()};
    std::pmr::vector<Item> items{&memory};
    std::pmr::vector<Container> open{&memory};
    // Names that had to be decoded. A list, so that views of them stay valid.
    std::forward_list<std::string> decodedNames;
};

struct Escape {
    size_t length;
    std::string_view text;
};

// How to write the first character of the text in a JSON string, or nothing when it may stand as it is.
Escape EscapeOf(std::string_view text) {
    static constexpr std::array<std::string_view, 32> controls{
        "\\u0000", "\\u0001", "\\u0002", "\\u0003", "\\u0004", "\\u0005", "\\u0006", "\\u0007",
        "\\b",     "\\t",     "\\n",     "\\u000b", "\\f",     "\\r",     "\\u000e", "\\u000f",
        "\\u0010", "\\u0011", "\\u0012", "\\u0013", "\\u0014", "\\u0015", "\\u0016", "\\u0017",
        "\\u0018", "\\u0019", "\\u001a", "\\u001b", "\\u001c", "\\u001d", "\\u001e", "\\u001f"};
    const uint8_t first = uint8_t(text.front());
    if (first < controls.size())
        return {1, controls[first]};
    if (first == '"')
        return {1, "\\\""};
    if (first == '\\')
        return {1, "\\\\"};
    // Escaped, since some readers take these characters for the end of a line.
    if (text.starts_with("\u0085"))
        return {2, "\\u0085"};
    if (text.starts_with("\u2028"))
        return {3, "\\u2028"};
    if (text.starts_with("\u2029"))
        return {3, "\\u2029"};
    return {1, ""};
}

// Collects the text in a small buffer, which stays in the processor's cache.
class JsonWriter {
public:
    JsonWriter(bool indent, Json::ForeignValueHandler onForeign) : indent(indent), onForeign(onForeign) {}

    void Write(const Value &value) {
        switch (value.Kind()) {
        case ValueKind::Null:
            return Put("null");
        case ValueKind::Bool:
            return Put(value.Get<bool>() ? "true" : "false");
        case ValueKind::Int8:
            return WriteInteger(value.Get<int8_t>());
        case ValueKind::UInt8:
            return WriteInteger(value.Get<uint8_t>());
        case ValueKind::Int16:
            return WriteInteger(value.Get<int16_t>());
        case ValueKind::UInt16:
            return WriteInteger(value.Get<uint16_t>());
        case ValueKind::Int32:
            return WriteInteger(value.Get<int32_t>());
        case ValueKind::UInt32:
            return WriteInteger(value.Get<uint32_t>());
        case ValueKind::Int64:
            return WriteInteger(value.Get<int64_t>());
        case ValueKind::UInt64:
            return WriteInteger(value.Get<uint64_t>());
        case ValueKind::Float:
            return WriteFraction(value.Get<float>());
        case ValueKind::Double:
            return WriteFraction(value.Get<double>());
        case ValueKind::Text:
            return WriteText(value.AsText());
        case ValueKind::List:
            return WriteContainer('[', value.AsList().Items(), ']', [this](const Value &item) { Write(item); });
        case ValueKind::Dictionary:
            return WriteContainer('{', value.AsDictionary(), '}', [this](const Dictionary::Entry &entry) {
                WriteText(entry.key, nameEnd);
                Write(entry.value);
            });
        case ValueKind::Enum:
        case ValueKind::Object:
            return WriteForeign(value);
        }
    }

    std::string Finish() {
        Flush();
        return std::move(text);
    }

private:
    void Flush() {
        text.append(buffer.data(), at);
        at = buffer.data();
    }
    // Returns where to write `count` characters, and empties the buffer before if they don't fit. `count` must not
    // exceed the buffer's size.
    char *Room(size_t count) {
        if (size_t(buffer.end() - at) < count)
            Flush();
        return at;
    }

    void Put(std::string_view part) {
        if (part.size() > buffer.size()) {
            Flush();
            text += part;
            return;
        }
        std::memcpy(Room(part.size()), part.data(), part.size());
        at += part.size();
    }
    void Put(char character) {
        *Room(1) = character;
        ++at;
    }

    template <typename Container, typename WriteItem>
    void WriteContainer(char opening, const Container &container, char closing, WriteItem writeItem) {
        Json::CheckDepth(++depth);
        Put(opening);
        bool isFirst = true;
        for (auto &&item : container) {
            if (!std::exchange(isFirst, false))
                Put(',');
            StartLine();
            writeItem(item);
        }
        --depth;
        if (!isFirst)
            StartLine();
        Put(closing);
    }

    void StartLine() {
        if (!indent)
            return;
        Put('\n');
        for (int level = 0; level < depth; ++level)
            Put("  ");
    }

    template <typename T>
    void WriteInteger(T number) {
        constexpr size_t longest = 20;
        at = std::to_chars(Room(longest), buffer.end(), number).ptr;
    }

    template <typename T>
    void WriteFraction(T number) {
        const std::string digits = ToText(number);
        if (!std::isfinite(number))
            return WriteText(digits);
        Put(digits);
        if (digits.find_first_of(".E") == std::string::npos)
            Put(".0");
    }

    void WriteText(std::string_view characters, std::string_view ending = "\"") {
        const char *end = characters.data() + characters.size();
        const char *pending = characters.data();
        Put('"');
        for (const char *special = pending; (special = FindSpecial(special, end)) != end;) {
            const auto [length, escape] = EscapeOf({special, size_t(end - special)});
            if (!escape.empty()) {
                Put({pending, size_t(special - pending)});
                Put(escape);
                pending = special + length;
            }
            special += length;
        }
        Put({pending, size_t(end - pending)});
        Put(ending);
    }

    void WriteForeign(const Value &value) {
        if (onForeign)
            onForeign(value);
        const std::string &name = value.IsObject() ? Type::Of(value.BoxedType()).FullName() : value.Enum().FullName();
        WriteText("???" + name + "???");
    }

    const bool indent;
    const std::string_view nameEnd = indent ? "\": " : "\":";
    const Json::ForeignValueHandler onForeign;
    int depth = 0;
    std::string text;
    std::array<char, 4096> buffer;
    char *at = buffer.data();
};

}

void Json::CheckDepth(int depth) {
    if (depth > MaxDepth)
        throw FormatError(std::string(tooDeep));
}

Value Json::TakeValue(std::string_view &text) {
    JsonReader reader(text);
    Value value = reader.ReadValue();
    text.remove_prefix(reader.Position());
    return value;
}

Value Json::Parse(std::string_view text) {
    JsonReader reader(text);
    Value value = reader.ReadValue();
    reader.ExpectEnd();
    return value;
}

int Json::LineOf(std::string_view text, const std::vector<std::string> &path) {
    JsonReader reader(text);
    reader.SkipBlanks();
    // Skips keys that aren't in the text, such as the component and the field that a template's parameter stands for. A
    // missing index ends the search.
    for (const std::string &step : path)
        if (!reader.Enter(step) && !step.empty() && std::isdigit(uint8_t(step[0])) != 0)
            break;
    return reader.Line();
}

std::string Json::Stringify(const Value &value, bool indent, ForeignValueHandler onForeign) {
    JsonWriter writer(indent, onForeign);
    writer.Write(value);
    return writer.Finish();
}

Value Json::WithSortedKeys(const Value &value) {
    const auto sort = [](const Dictionary &dictionary) {
        std::vector<std::string_view> keys;
        for (const auto &[key, item] : dictionary)
            keys.push_back(key);
        std::ranges::sort(keys, CultureLess());
        Dictionary sorted;
        sorted.Reserve(keys.size());
        for (const std::string_view key : keys)
            sorted.Set(key, std::move(dictionary[key]));
        return sorted;
    };
    Value copy = value.Clone();
    std::vector<Value *> waiting{&copy};
    while (!waiting.empty()) {
        Value &place = *waiting.back();
        waiting.pop_back();
        if (place.IsList()) {
            for (Value &item : place.AsList())
                waiting.push_back(&item);
        } else if (place.IsDictionary()) {
            place = sort(place.AsDictionary());
            for (const auto &[key, item] : place.AsDictionary())
                waiting.push_back(&item);
        }
    }
    return copy;
}

std::string Json::ToStrict(std::string_view relaxed) {
    constexpr std::string_view colon = "<colon>";
    const std::string marked = Replace(relaxed, "::", colon);
    std::string quoted;
    const char *word = marked.data();
    for (std::string_view rest = marked; !rest.empty();) {
        const char *wordEnd = rest.data();
        const char32_t character = TakeCharacter(rest);
        if (IsWordCharacter(character))
            continue;
        const bool isName = character == ':' && word != wordEnd;
        quoted.append(isName ? "\"" : "").append(word, wordEnd).append(isName ? "\"" : "").append(wordEnd, rest.data());
        word = rest.data();
    }
    quoted.append(word, marked.data() + marked.size());
    return Replace(Replace(quoted, colon, ":"), "'", "\"");
}

}
