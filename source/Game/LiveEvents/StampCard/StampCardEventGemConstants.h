/*
 * Gathers the texts by which the stamp card's code refers to data and assets outside it, grouped
 * by where they are used. The C++ names may change freely, but a changed value no longer matches
 * what the other side holds under the old text. StampCardEventGemCustomData::Describe takes some
 * of its keys from here and writes the others itself.
 */
#pragma once

#include <string_view>

namespace Tarrowby {

// The names that the stamp card shares with its definition, its scores, its animations and analytics.
struct StampCardEventGemConstants {
    // --- Keys of the definition ---
    static constexpr std::string_view DURATION = "duration";
    // Key of DBLastXHearts. With a value of 2, a card with 2 hearts left qualifies for the
    // out-of-moves popup, and one with 3 doesn't qualify by its hearts.
    static constexpr std::string_view DB_LAST_X_HEARTS = "DB_last_x_hearts";
    // Key of DBXStampAwayFromWin, the second way to qualify: with a value of 1, a card with a
    // single spot left to fill is shown however many hearts it has.
    static constexpr std::string_view DB_X_STAMP_AWAY_FROM_WIN = "DB_x_stamp_away_from_win";
    static constexpr std::string_view PROGRESS_COORDINATOR_CONFIG = "progressCoordinatorConfig";

    // --- Keys of the state ---
    static constexpr std::string_view STATE = "state";
    static constexpr std::string_view CURRENT_ROUND = "currentRound";
    // The last spot whose reward has been paid. All rewards before it have been paid, too.
    static constexpr std::string_view CLAIMED_SPOTS = "claimedSpots";
    static constexpr std::string_view CARD_LAYOUT_DATA = "cardLayoutData";
    // RandomRewardsSettings has a key with the same text but spells it out itself, so a change
    // here doesn't reach the definition.
    static constexpr std::string_view REWARDS = "rewards";
    static constexpr std::string_view SPOT_COUNT = "spotCount";
    static constexpr std::string_view HEARTS_COUNT = "heartsCount";
    // Not the key of the definition's settings for the grand prize, which is grand_price_settings.
    static constexpr std::string_view GRAND_PRICE = "grandPrice";
    static constexpr std::string_view START_TIME = "startTime";

    // --- Animations ---
    static constexpr std::string_view LIFE_IDLE = "StampCard_Ani_Life_Idle";
    static constexpr std::string_view LIFE_IDLE_BROKEN = "StampCard_Ani_Life_Idle_Broken";
    static constexpr std::string_view LIFE_LOST = "StampCard_Ani_LifeLost";
    static constexpr std::string_view LIFE_LOST_LOOPING = "StampCard_Ani_LifeLost_Looping";
    // The triggers have short names without the prefix StampCard_Ani_ of the names above, so the
    // two kinds can't be swapped for one another.
    static constexpr std::string_view STAMP_TRIGGER = "Stamp";
    static constexpr std::string_view RESET_TRIGGER = "Reset";
    static constexpr std::string_view LOSE_TRIGGER = "Lose";
    static constexpr std::string_view LOSE_TIME_UP_TRIGGER = "LoseTimeUp";

    // --- Analytics ---
    static constexpr std::string_view SCORE_TYPE = "stamp_card";
    static constexpr std::string_view LEVEL_WIN_EVENT = "level_win";
    static constexpr std::string_view LEVEL_LOSE_EVENT = "level_lose";
    static constexpr std::string_view HEART_OUT_EVENT = "heart_out";
    static constexpr std::string_view EVENT_WIN_EVENT = "event_win";
    static constexpr std::string_view TIMER_OUT_EVENT = "timer_out";
    static constexpr std::string_view RANDOM_REWARD_EVENT = "random_reward";
    static constexpr std::string_view GRAND_REWARD_EVENT = "grand_reward";
};

}
