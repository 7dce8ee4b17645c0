/*
 * Gives the string ids by which code and coordinators agree on what is counted. A coordinator
 * returns one of them from Id(), as the streak coordinators do, and the selector and the factory
 * compare it with the id they are asked for. Changing a string therefore cuts off whatever still
 * uses the old text. The constants are views of string literals, so they stay valid for the whole
 * run and can be copied freely.
 */
#pragma once

#include <string_view>

namespace Tarrowby {

// The ids of the coordinators that code asks for. Designers name the other coordinators after the block, blocker or
// booster that these count.
struct ProgressCoordinatorIds {
    static constexpr std::string_view LEVEL_WIN = "levelWin";
    static constexpr std::string_view BONUS_LEVEL_WIN = "bonusLevelWin";
    static constexpr std::string_view FIRST_ATTEMPT_LEVEL_WIN = "firstAttemptLevelWin";
    static constexpr std::string_view WIN_STREAK = "winStreak";
    static constexpr std::string_view MULTIPLIER_WIN_STREAK = "multiplierWinStreak";
    static constexpr std::string_view LOSE_STREAK = "loseStreak";
    static constexpr std::string_view LEVEL_LOSE = "levelLose";
    static constexpr std::string_view RAINBOW_CAKE_POWER = "rainbowCakePower";
    static constexpr std::string_view AD_WATCH = "adWatch";
    static constexpr std::string_view COIN_SPEND = "coinSpend";
    static constexpr std::string_view HARD_PURCHASE = "hardPurchase";
    static constexpr std::string_view DAILY_LOGIN = "dailyLogin";
    static constexpr std::string_view DAILY_SPINNER = "dailySpinner";
    static constexpr std::string_view DAILY_SPINNER_V2 = "dailySpinnerV2";
    static constexpr std::string_view DESPERATE_BUY_COMPLETION = "desperateBuyCompletion";
    static constexpr std::string_view UNLIMITED_LIVES = "unlimitedLives";
    static constexpr std::string_view EXPLOSIVE_BLOCK_LIVE_COLLECT = "explosiveBlockLiveCollect";
    // Starts with a capital, unlike the others. The lookups compare ids with case, so
    // "petPowerUsage" would not match.
    static constexpr std::string_view PET_POWER_USAGE = "PetPowerUsage";

    // Holds each constant above once, in the same order. Nothing ties the two together: an id
    // added above has to be added here by hand, or code that goes through ALL misses it.
    static constexpr std::string_view ALL[] = {LEVEL_WIN,
                                               BONUS_LEVEL_WIN,
                                               FIRST_ATTEMPT_LEVEL_WIN,
                                               WIN_STREAK,
                                               MULTIPLIER_WIN_STREAK,
                                               LOSE_STREAK,
                                               LEVEL_LOSE,
                                               RAINBOW_CAKE_POWER,
                                               AD_WATCH,
                                               COIN_SPEND,
                                               HARD_PURCHASE,
                                               DAILY_LOGIN,
                                               DAILY_SPINNER,
                                               DAILY_SPINNER_V2,
                                               DESPERATE_BUY_COMPLETION,
                                               UNLIMITED_LIVES,
                                               EXPLOSIVE_BLOCK_LIVE_COLLECT,
                                               PET_POWER_USAGE};
};

}
