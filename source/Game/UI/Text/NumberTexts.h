#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

// Texts for prices, and for positions on a leaderboard.
namespace Tarrowby {

// Reads and writes prices in the formats that stores use in all countries.
struct StorekitUtil {
    // Parses the first number in the price. If it has both commas and dots, those that come first separate thousands;
    // otherwise either is the decimal point. Returns false and sets the result to 0 if that fails.
    static bool TryParseStringPrice(std::string_view price, float &result);
    static std::string ReplaceNumericPriceValueKeepingSymbol(std::string_view originalLocalizedPrice,
                                                             std::string_view newPriceNumericValue);
    // Writes another amount in the format of this price, with the same number of decimals and the same decimal point.
    static std::string WriteLike(std::string_view localizedPrice, double amount);
};

struct TranslationHelpers {
    static constexpr std::array<std::string_view, 4> PositionOrdinalLocKeys{
        "leaderboard_ordinal_1", "leaderboard_ordinal_2", "leaderboard_ordinal_3", "leaderboard_ordinal_n"};

    // A position on a leaderboard, such as "1st".
    static std::string GetPositionOrdinalText(int32_t position);
};

}
