/*
 * Turns prices into coin amounts and answers how much and how recently the player paid. The price
 * functions work on their arguments alone, while the others look up the User service anew at each
 * call. Both day counts rest on one fractional helper, which builds on GetLastPurchaseAt, and
 * differ only in the direction they round.
 */
#include "Game/Player/PurchaseMathUtil.h"

#include "Game/Player/Records/PurchaseHistory.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"

#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Math.h"
#include "Foundation/Numbers.h"

namespace Tarrowby {

int32_t MathUtility::FloatToIntNoDecimal(float value) { return Math::RoundToInt(value * 100); }

int32_t PurchaseMathUtil::RoundToIntCustom(float value) { return Wrap<int32_t>(RoundHalfAway(value)); }

float PurchaseMathUtil::RoundToFloatCustom(float value, int places) { return float(RoundHalfAway(value, places)); }

int32_t PurchaseMathUtil::StandardCoinsForPrice(float price, float coinsPerDollarMult, float coinsPerDollarExp) {
    const int32_t dollars = RoundToIntCustom(price);
    // Prices that round to less than one dollar earn nothing.
    if (dollars < 1)
        return 0;
    // Dividing by 5 before rounding and multiplying after it gives the multiple of 5. With a price
    // of 4.99, a multiplier of 8.5 and an exponent of 1, 5 dollars make 42.5, then 8.5, which
    // rounds to 9 and gives 45 coins.
    return 5 * RoundToIntCustom(std::pow(float(dollars), coinsPerDollarExp) * coinsPerDollarMult / 5);
}

float PurchaseMathUtil::GetAveragePurchasePrice(const std::vector<std::string> &blacklistedSKUs,
                                                const std::vector<std::string> &blacklistedSources,
                                                int32_t historyLimit) {
    const Norvex::ServiceRef<User> user;
    const PurchaseHistory *history = user ? user->GetComponent<PurchaseHistory>() : nullptr;
    return history ? history->CalculateAveragePurchasePriceUsd(blacklistedSKUs, blacklistedSources, historyLimit) : -1;
}

int64_t PurchaseMathUtil::GetLastPurchaseAt() {
    const Norvex::ServiceRef<User> user;
    if (!user)
        return -1;
    const int64_t last = user->GetComponent<Stats>()->Purchase().LastPurchaseAt();
    return last > 0 ? last : user->Sessions().InstallDate();
}

static float DaysSinceLastPurchase() {
    const int64_t last = PurchaseMathUtil::GetLastPurchaseAt();
    // The subtraction is done in whole seconds, because a float is too coarse for Unix times. The
    // -1 is already whole, so rounding either way keeps it. 129600 seconds are 1.5 days, which
    // become 1 or 2.
    return last < 0 ? -1 : float(Norvex::DateTimeUtil::GetUnixTime() - last) / 86400;
}

int32_t PurchaseMathUtil::GetDaysSinceLastPurchaseRoundedDown() { return Math::FloorToInt(DaysSinceLastPurchase()); }
int32_t PurchaseMathUtil::GetDaysSinceLastPurchaseRoundedUp() { return Math::CeilToInt(DaysSinceLastPurchase()); }

}
