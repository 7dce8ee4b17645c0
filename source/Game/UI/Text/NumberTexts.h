#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

// Prices and places, as players read them.
namespace Tarrowby {

// For prices as a store writes them, in the manner of any country.
struct StorekitUtil {
    // The first number in it. Where it has both commas and dots, the kind that comes first groups thousands; else
    // either is the decimal point. False, and 0, where there is none.
    static bool TryParseStringPrice(std::string_view price, float &result);
    static std::string ReplaceNumericPriceValueKeepingSymbol(std::string_view originalLocalizedPrice,
                                                             std::string_view newPriceNumericValue);
    // Another amount, in the manner of this price: with as many decimals, and the same mark before them.
    static std::string WriteLike(std::string_view localizedPrice, double amount);
};

struct TranslationHelpers {
    static constexpr std::array<std::string_view, 4> PositionOrdinalLocKeys{
        "leaderboard_ordinal_1", "leaderboard_ordinal_2", "leaderboard_ordinal_3", "leaderboard_ordinal_n"};

    // "1st", on a leaderboard.
    static std::string GetPositionOrdinalText(int32_t position);
};

}
