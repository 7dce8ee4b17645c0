/*
 * Rebuilds a decimal from the cell's own digits, not from a floating-point value, so "007.50"
 * becomes 7.50 and "-3" becomes -3.0.
 */
#include "LevelEditor/Economy/JsonText.h"

#include "Foundation/Numbers.h"

namespace LevelEditor {

Decimal Decimal::Parse(std::string_view text) {
    // The result is dropped: this call only rejects text that is no number.
    Foundation::Parse<double>(text, NumberStyle::Whole | NumberStyle::Point);
    std::string number = Trim(text);
    const bool isNegative = number.front() == '-';
    number = TrimStart(number, "+-");
    const size_t point = std::min(number.find('.'), number.size());
    const std::string whole = TrimStart(number.substr(0, point), "0");
    const std::string fraction = point < number.size() ? number.substr(point + 1) : "";
    return {(isNegative ? "-" : "") + (whole.empty() ? "0" : whole) + "." + (fraction.empty() ? "0" : fraction)};
}

}
