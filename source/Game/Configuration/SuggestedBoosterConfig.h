#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

// Boosters in the order in which they are preferred.
struct SuggestedBoosterPriority {
    void FromObject(const Value &value);

    bool enabled = false;
    // The mode that these boosters are for. Null stands for all modes that have no entry of their own.
    std::optional<std::string> gameMode;
    std::vector<std::string> boosters;
};

// Suggests boosters once at most `value` moves are left. `key` must be "movesLeft"; other triggers are ignored.
struct SuggestedBoosterTrigger {
    void FromObject(const Value &entry);

    std::string key;
    int32_t value = 0;
};

// Which boosters to suggest, and when. The type is "igb" in a level and "pgb" before one.
struct SuggestedBoosterData {
    void FromObject(const Value &value);

    bool enabled = false;
    std::string type;
    // One of SuggestedBoosterManager's modes (MODE_…): whether the player has to own the booster.
    std::string mode;
    int32_t requiredLevel = 0;
    std::vector<SuggestedBoosterPriority> priorities;
    std::vector<SuggestedBoosterTrigger> triggers;
};

// Which boosters the game points out to the player, and when. If one record is no dictionary, none is read.
class SuggestedBoosterConfig final : public Norvex::AbstractConfigRoot {
public:
    bool enabled = false;
    std::vector<SuggestedBoosterData> data;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<SuggestedBoosterConfig> type);
};

}
