/*
 * Fixes the texts that identify each currency, with a second, older set for three of them.
 */
#pragma once

#include <string_view>

namespace Tarrowby::Store {

// The currencies' keys, in the inventory and as rewards. For boosters, see BoosterNames.h.
struct Currencies {
    static constexpr std::string_view COINS = "Coins";
    static constexpr std::string_view HEARTS = "Hearts";
    static constexpr std::string_view DAILY_SPINS = "DailySpins";
    static constexpr std::string_view PET_RECHARGE = "PetRecharge";
    static constexpr std::string_view PRIZE_SHOP_TICKETS = "PrizeShopTickets";
    static constexpr std::string_view GOLD_MEDAL = "GoldMedal";
    static constexpr std::string_view ZAU_TICKETS = "ZauTickets";
    static constexpr std::string_view DIAMOND_STARS = "DiamondStars";
    static constexpr std::string_view BISCANE_CLIMB_GOLDEN_KEYS = "BiscaneClimbGoldenKeys";

    // None of these equals a current key: coins are Coins above and lollipops here. Code that
    // meets both forms has to compare with each. The text life is also the store item
    // WendalSku::LIFE.
    static constexpr std::string_view HEARTS_LEGACY = "life";
    static constexpr std::string_view TICKETS_LEGACY = "tickets";
    static constexpr std::string_view COINS_LEGACY = "lollipops";
};

}
