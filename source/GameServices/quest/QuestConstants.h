#pragma once

#include <string_view>

namespace gs::quest {

// The keys of quest definitions and records.
struct QuestConstants {
    using Key = std::string_view;

    // The key for all that belongs to quests, in the player's state and in the configuration's "__gs".
    static constexpr Key Quests = "quests";

    // Keys of a definition.
    static constexpr Key Subquests = "subquests";
    // The quest that a subquest belongs to.
    static constexpr Key MainQuest = "mainQuest";
    static constexpr Key XPromoGameId = "xPromoGameId";
    static constexpr Key Recurrence = "recurrence";
    static constexpr Key Unlock = "unlock";
    static constexpr Key Completion = "completion";
    static constexpr Key Expiration = "expiration";
    static constexpr Key ExpQuestState = "expQuestState";
    static constexpr Key ManualComplete = "manualcomplete";
    static constexpr Key Rewards = "rewards";

    // Keys of definitions and records.
    static constexpr Key Vars = "vars";
    static constexpr Key RewardsVersion = "rewardsVersion";

    // Keys of a record and its variables.
    static constexpr Key State = "state";
    // The quest's rewards could not be read when it was completed.
    static constexpr Key Unpaid = "unpaid";
    static constexpr Key XPromoVars = "xPromoVars";
    // The quest's latest run: `Round` is the start time of the event's round, and `Run` the run's number in it. `Runs`
    // is the highest run number on any of the player's devices.
    static constexpr Key Round = "round";
    static constexpr Key Run = "run";
    static constexpr Key Runs = "runs";
    static constexpr Key StartTime = "startTime";
    static constexpr Key RecurrenceCount = "recurrenceCount";
    static constexpr Key RecurrenceStart = "recurrenceStart";
    static constexpr Key Timestamp = "ts";
    static constexpr Key ExpiresAt = "expiresAt";
};

}
