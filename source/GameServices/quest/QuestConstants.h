#pragma once

#include <string_view>

namespace gs::quest {

// The keys of quest definitions and records.
struct QuestConstants {
    using Key = std::string_view;

    // In the player's state, and in the configuration's "__gs".
    static constexpr Key Quests = "quests";

    // Of a definition.
    static constexpr Key Subquests = "subquests";
    static constexpr Key XPromoGameId = "xPromoGameId";
    static constexpr Key Recurrence = "recurrence";
    static constexpr Key Unlock = "unlock";
    static constexpr Key Completion = "completion";
    static constexpr Key Expiration = "expiration";
    static constexpr Key ExpQuestState = "expQuestState";
    static constexpr Key ManualComplete = "manualcomplete";
    static constexpr Key Rewards = "rewards";

    // Of both.
    static constexpr Key Vars = "vars";
    static constexpr Key RewardsVersion = "rewardsVersion";

    // Of a record and its variables.
    static constexpr Key State = "state";
    // Its rewards could not be read when it was completed.
    static constexpr Key Unpaid = "unpaid";
    static constexpr Key XPromoVars = "xPromoVars";
    static constexpr Key RecurrenceCount = "recurrenceCount";
    static constexpr Key RecurrenceStart = "recurrenceStart";
    static constexpr Key Timestamp = "ts";
    static constexpr Key ExpiresAt = "expiresAt";
};

}
