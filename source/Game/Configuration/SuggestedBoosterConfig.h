#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

// Boosters in the order in which they are preferred.
struct SuggestedBoosterPriority {
    void FromObject(const Value &value);

    bool enabled = false;
    // Null for the modes that have no entry of their own.
    std::optional<std::string> gameMode;
    std::vector<std::string> boosters;
};

// When to suggest: "movesLeft" is the only key that counts.
struct SuggestedBoosterTrigger {
    void FromObject(const Value &entry);

    std::string key;
    int32_t value = 0;
};

// For one type of boosters: "igb" in a level, "pgb" before it.
struct SuggestedBoosterData {
    void FromObject(const Value &value);

    bool enabled = false;
    std::string type;
    // Whether the player has to own the booster: one of SuggestedBoosterManager's modes.
    std::string mode;
    int32_t requiredLevel = 0;
    std::vector<SuggestedBoosterPriority> priorities;
    std::vector<SuggestedBoosterTrigger> triggers;
};

// Which boosters the game points out to the player, and when. Records that are no dictionaries fail the reading.
class SuggestedBoosterConfig final : public Norvex::AbstractConfigRoot {
public:
    bool enabled = false;
    std::vector<SuggestedBoosterData> data;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<SuggestedBoosterConfig> type);
};

}
