#include "Foundation/ContentText.h"

#include "Foundation/Json.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>

namespace Foundation {

namespace {

constexpr size_t longestLine = 120;

// Whether the key holds a board, which is written like a picture, row below row. Each row is a text, or a list of its
// own.
bool HoldsRows(std::string_view key) { return key == "layers" || key == "tileRows"; }

bool AreRows(const List &list) { return list.Count() > 1 && std::ranges::none_of(list.Items(), &Value::IsDictionary); }

// The shortest text that is read as the same number.
template <std::floating_point T>
std::string ToNumberText(T number) {
    if (!std::isfinite(number))
        throw ArgumentError("Content can't hold infinite numbers");
    if (number == 0)
        return "0";
    const bool isEasyToRead = std::abs(number) >= T(1e-6) && std::abs(number) < T(1e15);
    std::array<char, 32> digits;
    return {digits.begin(), std::to_chars(digits.begin(), digits.end(), number,
                                          isEasyToRead ? std::chars_format::fixed : std::chars_format::scientific)
                                .ptr};
}

std::string ToLeafText(const Value &value) {
    if (value.Is<double>())
        return ToNumberText(value.Get<double>());
    if (value.Is<float>())
        return ToNumberText(value.Get<float>());
    return Json::Stringify(value, false, [](const Value &) { throw ArgumentError("Content can't hold objects"); });
}

class ContentWriter {
public:
    // `ending` is the text that follows the value on its last line.
    void Write(const Value &value, bool holdsRows, std::string_view ending) {
        const size_t start = text.size();
        const size_t startWidth = width;
        if (WriteOnLine(value, holdsRows) && width + ending.size() <= longestLine)
            return Put(ending);
        if (value.IsList() || value.IsDictionary()) {
            text.resize(start);
            width = startWidth;
            WriteOnLines(value, holdsRows);
        }
        Put(ending);
    }

    std::string Finish() { return std::move(text); }

private:
    void Put(std::string_view part) {
        text += part;
        // Counts characters: in UTF-8, every byte but the first one of a character begins with the bits 10.
        width += size_t(std::ranges::count_if(part, [](char byte) { return (byte & 0xC0) != 0x80; }));
    }

    void StartLine() {
        text += '\n';
        width = 0;
        for (int level = 0; level < depth; ++level)
            Put("    ");
    }

    // Returns false if the line becomes too long, or the value needs several lines. Write then puts the value on
    // several lines instead, unless it is a leaf, which can't be split.
    bool WriteOnLine(const Value &value, bool holdsRows) {
        if (value.IsList()) {
            if (holdsRows && AreRows(value.AsList()))
                return false;
            Put("[");
            std::string_view before = "";
            for (const Value &item : value.AsList().Items()) {
                Put(std::exchange(before, ", "));
                if (!WriteOnLine(item, holdsRows))
                    return false;
            }
            Put("]");
        } else if (value.IsDictionary()) {
            Put("{");
            std::string_view before = " ";
            for (const auto &[key, item] : value.AsDictionary()) {
                Put(std::exchange(before, ", "));
                PutKey(key);
                if (!WriteOnLine(item, HoldsRows(key)))
                    return false;
            }
            Put(value.AsDictionary().IsEmpty() ? "}" : " }");
        } else {
            Put(ToLeafText(value));
        }
        return width <= longestLine;
    }

    void WriteOnLines(const Value &value, bool holdsRows) {
        Json::CheckDepth(++depth);
        Put(value.IsList() ? "[" : "{");
        if (value.IsList()) {
            size_t left = value.AsList().Count();
            for (const Value &item : value.AsList().Items()) {
                StartLine();
                Write(item, holdsRows, --left ? "," : "");
            }
        } else {
            size_t left = value.AsDictionary().Count();
            for (const auto &[key, item] : value.AsDictionary()) {
                StartLine();
                PutKey(key);
                Write(item, HoldsRows(key), --left ? "," : "");
            }
        }
        --depth;
        StartLine();
        Put(value.IsList() ? "]" : "}");
    }

    void PutKey(std::string_view key) {
        Put(Json::Stringify(key));
        Put(": ");
    }

    std::string text;
    // The width of the last line, in characters.
    size_t width = 0;
    int depth = 0;
};

}

std::string ToContentText(const Value &tree) {
    ContentWriter writer;
    writer.Write(tree, false, "");
    return writer.Finish() + "\n";
}

}
