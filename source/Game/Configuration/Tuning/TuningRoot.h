#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

#include "MatchGame/Simulator/TuningData.h"

// Base of the configuration roots that tune the difficulty. Each root is a list of entries, and the first one that is
// meant for the player and the level applies.
namespace Tarrowby {

struct TuningEntry {
    // These stand in for a portal's key: PORTAL_CLOSED while no portal is open, PORTAL_SRC while the super rainbow cake
    // is active in the level.
    static constexpr std::string_view PORTAL_CLOSED = "none";
    static constexpr std::string_view PORTAL_SRC = "doubleRainbowCake";

    std::string id;
    bool enabled = false;
    // The names of the payer types in one text, with any separators; empty for all.
    std::string payerTypes;
    // Whole dollars spent. If maxLTV is 0, there is no maximum.
    int32_t minLTV = 0;
    int32_t maxLTV = 0;
    int32_t minLevel = 0;
    bool rainbowRunEnabled = false;
};

struct LevelRangeTuningEntry : TuningEntry {
    // The last level; below 0, it is counted back from the end of the content.
    int32_t maxLevel = 0;
};

template <typename EntryType>
class TuningRoot : public Norvex::AbstractConfigRoot {
public:
    using Entry = EntryType;

    std::vector<Entry> configSet;

    bool Enabled() const { return std::ranges::any_of(configSet, &TuningEntry::enabled); }
    void FromObject(const Value &value) override { Norvex::ConfigReader::Into(value, configSet); }
};

// Reads the list under the key "spawnBlocks". Throws if there is a text or a dictionary instead, or if an item isn't a
// dictionary.
void ReadSpawnBlocks(const Norvex::ConfigReader &reader, std::vector<MatchGame::SpawnData> &spawnBlocks);

}
