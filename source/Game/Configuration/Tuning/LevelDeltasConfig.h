#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

#include "MatchGame/Simulator/TuningData.h"

namespace Tarrowby {

struct BoardDelta : MatchGame::Tuning::BoardDelta {
    void FromObject(const Value &value);
};

// A change of one level. The id names the level that the delta was written for; empty if the delta doesn't tell.
struct LevelDelta : MatchGame::Tuning::LevelDelta {
    // Ignores changes of the board if the key is a level's number, since that number may later stand for another level.
    LevelDelta(std::string_view key, const Value &value);
};

// Changes single levels without new files: by number ("57"), by name ("levels/057"), by range ("[10-20]"), or all that
// have no other delta ("*"). If the player has chosen a level, a new configuration waits until he has left it.
class LevelDeltasConfig final : public Norvex::AbstractConfigRoot {
public:
    static constexpr std::string_view LEVEL_DELTAS = "levelDeltas";
    static constexpr std::string_view ANY = "*";

    // The first and the last level.
    using Range = std::pair<int32_t, int32_t>;
    using Deltas = std::map<std::string, LevelDelta, std::less<>>;
    // The first range that has the level decides.
    using RangeDeltas = std::vector<std::pair<Range, LevelDelta>>;

    Deltas DefaultProgressionLevelDeltas;
    RangeDeltas DefaultProgressionRangeLevelDeltas;
    Deltas RainbowRunLevelDeltas;
    RangeDeltas RainbowRunLevelRangeDeltas;
    // While the portal to new mechanics is open, these replace the usual deltas of the same levels.
    Deltas NewMechanicsFromPortalDPLevelDeltas;
    Deltas NewMechanicsFromPortalRRLevelDeltas;
    // The level that the player had chosen at the last call of GetDelta; empty if none.
    std::string CurrentLevelName;

    // The delta for the level. One that was written for another level is logged and ignored. The deltas of side worlds
    // are in their events instead.
    std::optional<LevelDelta> GetDelta(int32_t worldType, int32_t levelId);
    static std::string LevelBundleName(int32_t level);
    // Whether bundleName equals CurrentLevelName. True also if either of them is empty.
    bool ValidateTargetLevel(std::string_view bundleName) const;
    static std::optional<Range> GetLevelRangeFromString(std::string_view text);

    void FromObject(const Value &value) override;
    // Applies the configuration in `value` at once. If that is null, applies the one that FromObject has kept for
    // later, if any.
    void Apply(const Value &value = {});

    static void Describe(TypeDescription<LevelDeltasConfig> type);

private:
    std::optional<LevelDelta> GetDeltaOnMap(const Deltas &throughPortal, const Deltas &usual, const RangeDeltas &ranges,
                                            int32_t level) const;
    std::optional<LevelDelta> GetLevelDelta(const Deltas &deltas, int32_t level) const;
    std::optional<LevelDelta> GetLevelDeltaFromRange(const RangeDeltas &ranges, int32_t level) const;
    template <typename Quest>
    static std::optional<LevelDelta> GetLevelDeltaFromEvent(int32_t level);
    // Like ValidateTargetLevel, but logs a mismatch. The label tells where it was found.
    bool CheckTarget(const std::string &name, std::string_view label) const;

    Value cachedFromObj;
};

}
