/*
 * Fixes the texts that identify timeboxes, so that code asking for one uses the same id as the
 * stored state; the reward for a video after a level has a struct of its own.
 */
#pragma once

#include <string_view>

namespace Tarrowby {

// The ids of timeboxes. Those that make something free are in BoosterNames.h.
struct TimeboxEventType {
    static constexpr std::string_view HAPPY_HOUR = "HappyHour";
    static constexpr std::string_view AIRSHIP_VAULT = "AirshipVault";
    static constexpr std::string_view THEME = "Theme";
    static constexpr std::string_view PRIZE_SHOP_RESTOCK = "PrizeShopRestock";
    static constexpr std::string_view BINGO_CHALLENGE_OPT_IN = "BingoChallengeOptIn";
    static constexpr std::string_view BAKING_CHALLENGE_FREE_OPT_IN = "BakingChallengeFreeOptIn";
    // A different timebox from DESPERATE_BUY_OFFER below and from DesperateBuy in BoosterNames.h;
    // the three texts look alike but are not equal.
    static constexpr std::string_view DESPERATE_BUY_TIERS = "DesperateBuyTiers";
    static constexpr std::string_view STARTER_PACK_OFFER = "StarterPackOffer";
    static constexpr std::string_view BISCANEWALK_TIMER = "BiscaneWalkTimer";
    static constexpr std::string_view DAILY_SPINNER_COOLDOWN = "DailySpinnerCooldown";
    // Spelt as in players' states.
    static constexpr std::string_view DESPERATE_BUY_OFFER = "DesperatBuyOffer";
    static constexpr std::string_view HARD_EXTREME_OFFER = "HardExtremeOffer";
    static constexpr std::string_view BOOST_A_COIN = "BoostACoin";
    static constexpr std::string_view BOOST_A_TICKET = "BoostATicket";
    static constexpr std::string_view BOOST_A_MOVE = "BoostAMove";
    static constexpr std::string_view SALE = "Sale";
};

// Not derived from TimeboxEventType, so code that goes through the ids above has to take this one
// in separately.
struct PostLevelVideoAdRewardTimeboxEventType {
    static constexpr std::string_view POST_LEVEL_VIDEO_AD_REWARD = "PostLevelVideoAdReward";
};

}
