#pragma once

#include "MatchGame/Simulator/TuningData.h"

#include "Foundation/Geometry.h"

// The difficulty tuning of a level for single mechanics. The records that the simulator itself reads are in
// TuningData.h.
namespace MatchGame {

// The number of blocks that are created where a seeker breaks.
struct BonusSeekerTuningData : TuningDataOf<BonusSeekerTuningData> {
    int32_t amount = 0;

    static void Describe(TypeDescription<BonusSeekerTuningData> type);
};

// Sets off cascades to help the player, once the remaining moves and goals have both passed their thresholds. With a
// direction of 1, more than the threshold must be left; with -1, less; with 0, it is never passed. The threshold is the
// percentage if that is above 0, otherwise the count.
struct ActivationPoint {
    int32_t movesPct = 0;
    int32_t movesCount = 0;
    int32_t movesDirection = 0;
    int32_t goalsPct = 0;
    int32_t goalsCount = 0;
    int32_t goalsDirection = 0;
    int32_t numCascades = 0;
    int32_t numMoves = 0;
    int32_t maxCascadingPieces = 0;
    std::vector<SpawnData> spawnBlocks;
    int32_t maxSpawnBlocks = 0;
    // Activates the point at once if an in-game booster is used.
    bool activateOnIGB = false;
    bool indirectMatch = false;

    static void Describe(TypeDescription<ActivationPoint> type);
};

// -1 means no limit. Without a maximum, the minimum is ignored.
struct ActivationPointListCondition {
    int32_t minStartMoveCount = -1;
    int32_t maxStartMoveCount = -1;

    bool Accepts(int32_t moveCount) const {
        return maxStartMoveCount == -1 ||
               (moveCount <= maxStartMoveCount && (minStartMoveCount == -1 || moveCount >= minStartMoveCount));
    }

    static void Describe(TypeDescription<ActivationPointListCondition> type);
};

struct ConditionalActivationPointList {
    ActivationPointListCondition conditions;
    std::vector<ActivationPoint> activationPointList;

    static void Describe(TypeDescription<ConditionalActivationPointList> type);
};

struct CascadesGeneratorTuningData : SharedTuningDataOf<CascadesGeneratorTuningData> {
    int32_t spawnBlockCooldown = 0;
    int32_t igbCooldown = 0;
    // Whether the player still gets help by cascades after he has bought moves.
    bool postDBenabled = false;
    // Whether progress includes hits on blockers.
    bool blockerHitCount = false;
    // After a purchase of moves, each move takes the next number of cascades from here, except right after a cascade.
    // After the last entry the list starts again.
    std::vector<int32_t> desperateBuyCascades;
    std::vector<ActivationPoint> activationPointList;
    // The first list that accepts the level's number of moves replaces activationPointList.
    std::vector<ConditionalActivationPointList> conditionalActivationPointLists;

    // Returns the list that was selected for the level. If none has been selected yet, returns the list for this number
    // of moves.
    const std::vector<ActivationPoint> &ActivationPointsFor(int32_t moveCount) const {
        const size_t index = selected.value_or(FindList(moveCount));
        return index < conditionalActivationPointLists.size()
                   ? conditionalActivationPointLists[index].activationPointList
                   : activationPointList;
    }
    // Returns the list for all boards of the level. The first call selects it. Clones of a board share this record but
    // mustn't change it, so they call ActivationPointsFor.
    const std::vector<ActivationPoint> &SelectActivationPointList(int32_t moveCount) {
        selected = selected.value_or(FindList(moveCount));
        return ActivationPointsFor(moveCount);
    }

    static void Describe(TypeDescription<CascadesGeneratorTuningData> type);

private:
    size_t FindList(int32_t moveCount) const {
        size_t index = 0;
        while (index < conditionalActivationPointLists.size() &&
               !conditionalActivationPointLists[index].conditions.Accepts(moveCount))
            index++;
        return index;
    }

    std::optional<size_t> selected;
};

namespace Tuning {

// A point on a curve: when movesPct of the moves are left, at most goalsPct of the goals should be left. Otherwise
// cascades help the player.
struct CascadesGeneratorV2Data {
    int32_t movesPct = 0;
    int32_t goalsPct = 0;
    int32_t numCascades = 0;
    int32_t numMoves = 0;
    int32_t maxCascadingPieces = 0;
    std::vector<SpawnData> spawnBlocks;
    int32_t maxSpawnBlocks = 0;
    bool activateOnIGB = false;

    static void Describe(TypeDescription<CascadesGeneratorV2Data> type);
};

}

struct CascadesGeneratorV2TuningData : SharedTuningDataOf<CascadesGeneratorV2TuningData> {
    bool capCascadingPieces = false;
    // Whether each section of activationCurve, from one point to the next, sets off cascades only once.
    bool limitCascades = false;
    int32_t spawnBlockCooldown = 0;
    int32_t igbCooldown = 0;
    std::vector<int32_t> desperateBuyCascades;
    // From the highest percentage of moves left to the lowest.
    std::vector<Tuning::CascadesGeneratorV2Data> activationCurve;

    static void Describe(TypeDescription<CascadesGeneratorV2TuningData> type);
};

struct DynamicColorWeightsTuningData : SharedTuningDataOf<DynamicColorWeightsTuningData> {
    int32_t attempts = 0;
    // The days since the first attempt.
    int32_t timeGap = 0;
    int32_t dynamicRatio = 0;
    std::string details;

    static void Describe(TypeDescription<DynamicColorWeightsTuningData> type);
};

// The cells where EffectRandom replaces blocks first, each with the name of the new block's kind.
struct EffectRandomTuningData : TuningDataOf<EffectRandomTuningData> {
    struct EffectRandomSetPosition {
        std::string blockName;
        Vector2Int gridKey;

        static void Describe(TypeDescription<EffectRandomSetPosition> type);
    };
    std::vector<EffectRandomSetPosition> setPositionList;

    void AddSetPosition(std::string blockName, const Vector2Int &gridKey) {
        setPositionList.push_back({std::move(blockName), gridKey});
        reserved.push_back(gridKey);
    }
    // Returns the first cell for the block kind, and takes it off the list.
    std::optional<Vector2Int> GetSetPosition(std::string_view blockName) {
        for (auto position = setPositionList.begin(); position != setPositionList.end(); ++position) {
            if (position->blockName != blockName)
                continue;
            const Vector2Int gridKey = position->gridKey;
            setPositionList.erase(position);
            return gridKey;
        }
        return std::nullopt;
    }
    bool HasSetPosition() const { return !setPositionList.empty(); }
    // Whether the cell is in setPositionList, or has been. Until that list is empty, EffectRandom makes no random
    // replacements in such cells.
    bool IsPositionReserved(const Vector2Int &gridKey) const {
        return std::find(reserved.begin(), reserved.end(), gridKey) != reserved.end();
    }

    static void Describe(TypeDescription<EffectRandomTuningData> type);

private:
    std::vector<Vector2Int> reserved;
};

struct GlobalBlockInjectorTuningData : SharedTuningDataOf<GlobalBlockInjectorTuningData> {
    std::vector<SpawnData> blockData;
    bool disableCapping = false;

    static void Describe(TypeDescription<GlobalBlockInjectorTuningData> type);
};

}
