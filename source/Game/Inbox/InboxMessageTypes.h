/*
 * Collects the strings that tell the kinds of inbox messages apart, so that code which sends or
 * matches a type shares one spelling. There is no logic here. The values are views of literals, so
 * a caller that needs a std::string has to build one.
 */
#pragma once

#include <string_view>

namespace Tarrowby {

// The kinds of messages in the inbox, as the backend names them.
struct WendalInboxMessageType {
    static constexpr std::string_view REQUEST_LIFE = "request_life";
    // RequestLifeInboxMessageModel sends this type back to the friend who asked.
    static constexpr std::string_view LIFE = "life";
    static constexpr std::string_view COINS = "coins";
    static constexpr std::string_view GRANT_AIRSHIP = "grant_airship";
    static constexpr std::string_view BOOSTER = "booster";
    static constexpr std::string_view PREGAME_BOOSTER = "pregame_booster";
    static constexpr std::string_view PET_WEARABLE = "grant_wearable";
    // Written in camel case, unlike its neighbours. The spelling is part of the value, so don't
    // adapt it to them.
    static constexpr std::string_view WIN_STREAK = "winStreak";
    static constexpr std::string_view TIMED_REWARD = "add_time_reward";
    static constexpr std::string_view TICKETS = "tickets";
    static constexpr std::string_view RESTORE_PROGRESS = "restore_progress";
    static constexpr std::string_view DAILY_REWARD_SET_STREAK = "daily_reward_set_streak";
    static constexpr std::string_view SET_RR_PROGRESS = "set_rr_progress";
    static constexpr std::string_view SET_SHARD_PROGRESS = "set_shard_progress";
    static constexpr std::string_view PLUS_10_MOVES = "add_plus_10_moves";
    static constexpr std::string_view UNLIMITED_LIVES = "unlimited_lives";
    // The constant's name and its value differ here, so search for both when tracing this type.
    static constexpr std::string_view BISCANE_CALENDAR = "set_calendar_days";
    static constexpr std::string_view FB_CONNECT = "fb_connect";
    static constexpr std::string_view RAINBOW_RUN_TRACKER_HIGH_SCORE = "set_rainbow_run_tracker_high_score";
    static constexpr std::string_view RAINBOW_RUN_TRACKER_CURRENT_SCORE = "set_rainbow_run_tracker_current_score";
    static constexpr std::string_view TEAM_REWARD = "team_reward";
    // The V3 types are separate values, not variants of "life" and "request_life", so a lookup by
    // type keeps them apart.
    static constexpr std::string_view SEND_LIFE_V3 = "send_life_v3";
    static constexpr std::string_view REQUEST_LIFE_V3 = "request_life_v3";
    static constexpr std::string_view GRANT_GOLDEN_KEYS = "grant_golden_keys";
    static constexpr std::string_view GRANT_MMB_PORTAL = "grant_mmb_portal";
};

}
