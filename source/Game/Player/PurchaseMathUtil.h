#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace Tarrowby {

struct MathUtility {
    // A price in hundredths: 4.99 gives 499.
    static int32_t FloatToIntNoDecimal(float value);
};

// Calculations for offers that are tailored to the player.
struct PurchaseMathUtil {
    // Rounds halves away from zero.
    static int32_t RoundToIntCustom(float value);
    static float RoundToFloatCustom(float value, int places);
    // Rounds the price to whole dollars, and the coins to a multiple of 5.
    static int32_t StandardCoinsForPrice(float price, float coinsPerDollarMult, float coinsPerDollarExp);

    // All functions from here on return -1 without a player.
    static float GetAveragePurchasePrice(const std::vector<std::string> &blacklistedSKUs,
                                         const std::vector<std::string> &blacklistedSources, int32_t historyLimit);
    // In Unix seconds. For a player who has never paid, the day of the install.
    static int64_t GetLastPurchaseAt();
    static int32_t GetDaysSinceLastPurchaseRoundedDown();
    static int32_t GetDaysSinceLastPurchaseRoundedUp();
};

}
