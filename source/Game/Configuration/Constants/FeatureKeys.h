#pragma once

#include <string_view>

// Names of types, such as quest types, in stored data and in the configuration. This file is for features with only a
// few such names.
namespace Tarrowby {

namespace Constants::Inbox {

// The types of messages that correct something in the player's state.
struct Type {
    static constexpr std::string_view BISCANE_CALENDAR_STREAK = "BiscaneCalendarStreak";
    static constexpr std::string_view DAILY_REWARD_KEEP_STREAK = "DailyRewardKeepStreak";
    static constexpr std::string_view DAILY_REWARD_SET_STREAK = "DailyRwardSetStreak";
    static constexpr std::string_view PET_TOKEN_PROGRESS = "PetTokenProgress";
    static constexpr std::string_view RAINBOW_RUN_TRACKER_CURRENT_SCORE = "RainbowRunTrackerCurrentScore";
    static constexpr std::string_view RAINBOW_RUN_TRACKER_HIGH_SCORE = "RainbowRunTrackerHighScore";
    static constexpr std::string_view RESTORE_PROGRESS = "RestoreProgress";
    static constexpr std::string_view WIN_STREAK_PROGRESS = "WinStreakProgress";
};

}

namespace Wearables {

// How a pet comes by something to wear.
struct SourceTypes {
    static constexpr std::string_view Event = "Event";
    static constexpr std::string_view StoreItem = "StoreItem";
    static constexpr std::string_view Timebox = "Timebox";
};

}

struct QuestType {
    static constexpr std::string_view AIRSHIP_CHALLENGE = "AirshipChallenge";
};

// Names of the reminders of what a player would lose by giving a level up.
struct LossAversionModel {
    static constexpr std::string_view SUPER_RAINBOW_CAKE = "superRainbowCake";
};

struct WendalGameType {
    static constexpr std::string_view DECORATING = "Decorating";
    static constexpr std::string_view INGREDIENT = "Ingredient";
    static constexpr std::string_view WAFFLE = "Waffle";
};

}
