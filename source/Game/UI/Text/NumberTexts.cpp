/*
 * Finds the numbers inside localized prices to parse or replace them, and makes ordinal texts for
 * positions. The price methods share TakePriceNumber, which cuts the text off behind the number it
 * found, so that repeated calls walk through the whole price. WriteLike only works out the digits
 * and leaves placing them to ReplaceNumericPriceValueKeepingSymbol.
 */
#include "Game/UI/Text/NumberTexts.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Text.h"

namespace Tarrowby {

// Removes everything up to the end of the first number from the text. Returns what stood before the number, and the
// number.
static std::pair<std::string_view, std::string_view> TakePriceNumber(std::string_view &text) {
    constexpr std::string_view characters = "0123456789,.";
    // Clamping to the size covers a text without a number: all of it is then returned as the part
    // before, with an empty number. "$1,234.50 USD" gives "$" and "1,234.50", and leaves " USD".
    const size_t start = std::min(text.find_first_of(characters), text.size());
    const size_t end = std::min(text.find_first_not_of(characters, start), text.size());
    const std::string_view taken = std::exchange(text, text.substr(end));
    return {taken.substr(0, start), taken.substr(start, end - start)};
}

bool StorekitUtil::TryParseStringPrice(std::string_view price, float &result) {
    std::string number(TakePriceNumber(price).second);
    // The mark that comes first is erased: "1.234,50" becomes "1234,50", and then 1234.5 below.
    // With one kind of mark nothing is erased, so "4,99" gives 4.99.
    if (Contains(number, ",") && Contains(number, "."))
        std::erase(number, number.find(',') < number.find('.') ? ',' : '.');
    const std::optional<float> parsed = TryParse<float>(Replace(number, ",", "."));
    result = parsed.value_or(0);
    return parsed.has_value();
}

std::string StorekitUtil::ReplaceNumericPriceValueKeepingSymbol(std::string_view originalLocalizedPrice,
                                                                std::string_view newPriceNumericValue) {
    std::string price;
    // Replaces every number in the price. Text behind the last number comes out of a final pass
    // whose number is empty, so nothing is inserted there.
    while (!originalLocalizedPrice.empty()) {
        const auto [before, number] = TakePriceNumber(originalLocalizedPrice);
        price.append(before).append(number.empty() ? "" : newPriceNumericValue);
    }
    return price;
}

// Writes the amount in the format of the price. It gets decimals if the price has two digits after its last comma or
// dot, unlike "¥1,500".
std::string StorekitUtil::WriteLike(std::string_view localizedPrice, double amount) {
    // A copy, because TakePriceNumber shortens its argument and the whole price is still needed at
    // the end.
    std::string_view rest = localizedPrice;
    const std::string_view number = TakePriceNumber(rest).second;
    const size_t mark = number.find_last_of(",.");
    // In "4,99" the mark is at 1 and the size is 4, and 4 - 1 = 3 means two decimals. In "1,500"
    // it is 5 - 1 = 4, so there are none.
    const bool hasCents = mark != number.npos && number.size() - mark == 3;
    const std::string digits =
        hasCents ? Replace(ToText(amount, "F2"), ".", number.substr(mark, 1)) : ToText(amount, "F0");
    return ReplaceNumericPriceValueKeepingSymbol(localizedPrice, digits);
}

std::string TranslationHelpers::GetPositionOrdinalText(int32_t position) {
    // Zero has no form, and would make the index below wrap around.
    if (position == 0)
        return "0";
    // Positions from 4 on share the last key: 7 gives min(7, 4) - 1 = 3. Widening to 64 bits first
    // keeps the lowest int32_t from overflowing in abs.
    const auto form = size_t(std::min<int64_t>(std::abs(int64_t(position)), PositionOrdinalLocKeys.size()) - 1);
    // Negative positions have keys of their own: -2 looks up "-leaderboard_ordinal_2".
    const std::string key = std::string(position < 0 ? "-" : "").append(PositionOrdinalLocKeys[form]);
    const auto texts = Norvex::Services::Translation();
    const std::string text = texts ? texts->Translate(key, position) : "";
    return text.empty() ? key : text;
}

}
