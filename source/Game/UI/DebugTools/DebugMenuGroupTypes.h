#pragma once

#include <cstdint>
#include <string_view>

namespace Tarrowby {

// The groups into which the debug canvas sorts the testers' tools.
struct DebugMenuGroupTypes {
    enum Id : int32_t {
        DEFAULT = 0,
        EVENT = 1,
        PIGGY = 2,
        INVENTORY = 3,
        GAME_PROGRESS = 4,
        PRIZE_SHOP = 5,
        CURRENT_LEVEL = 6,
        ACTIVE_TESTS = 7,
        PVP = 8,
        STAMP_CARD = 9,
        LEVEL_TUNING = 10,
        THEME = 11,
        STORE = 12,
        CRAFTING = 13,
        BINGO = 14,
        PROGRESSION = 16,
        ACHIEVEMENT = 17,
        CHOCOLATE_BOX = 18,
        TAVRO_AND_GS_CONFIG = 25,
        GS_CONFIG = 26,
        SEASONAL_REWARDS = 27,
        SOAK_TESTER = 28,
        TAVRO_DEVICE_GROUP = 29,
        LOCAL_NOTIFICATIONS = 30,
        SAVE_STATE_TOOL = 31,
        ADS_SKIP = 32,
        ZEDEDA_DELIVERIES = 40,
        CLUBS = 42,
        GEM = 43,
        OFFERS = 44,
        BATTLE_PASS = 50,
        LEAGUES = 55,
        SUGAR_SPRINT_V2 = 61,
        DONUT_BREAK = 62,
        DAILY_REWARD = 63,
        LADDER_SALES = 64,
        CONFIG_WATCHER = 65,
        RIRA_SALE = 66,
        TREASURE_HUNT_V2 = 67,
        BISCANE_CLIMB = 68,
        BAB_SALE = 69,
        DAILY_SPECIAL_V2 = 70,
        ACCELERATOR = 71,
    };

    // The group's title; "Default Group" for an unknown number.
    static std::string_view GroupString(int32_t id);
    // The key under which it is saved whether the group is open. Some groups share a key.
    static std::string_view GroupExpandedKey(int32_t id);
};

}
