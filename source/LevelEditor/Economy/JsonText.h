#pragma once

#include "Foundation/Json.h"
#include "Foundation/Text.h"

#include <optional>
#include <vector>

// Writes records as JSON, member by member in their order. Unlike a Value, this keeps the digits of decimals.
namespace LevelEditor {

// A number as it is written in a spreadsheet's cell: "0.50" stays 0.50, and "1" becomes 1.0.
struct Decimal {
    std::string digits = "0.0";

    // Throws a FormatError if the text is no number.
    static Decimal Parse(std::string_view text);
    const std::string &ToJson() const { return digits; }
};

template <typename T>
std::string ToJson(const T &value) {
    if constexpr (requires { value.ToJson(); })
        return value.ToJson();
    else
        return Json::Stringify(Value(value));
}
template <typename T>
std::string ToJson(const std::vector<T> &items) {
    std::vector<std::string> texts;
    for (const T &item : items)
        texts.push_back(ToJson(item));
    return "[" + Join(",", texts) + "]";
}

class JsonMembers {
public:
    template <typename T>
    JsonMembers &Add(std::string_view name, const T &value) {
        text += (text.empty() ? "" : ",") + Json::Stringify(name) + ":" + LevelEditor::ToJson(value);
        return *this;
    }
    // Adds the member only if there is a value.
    template <typename T>
    JsonMembers &Add(std::string_view name, const std::optional<T> &value) {
        return value ? Add(name, *value) : *this;
    }
    std::string ToJson() const { return "{" + text + "}"; }

private:
    std::string text;
};

}
