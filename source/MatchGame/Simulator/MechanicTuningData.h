#pragma once

#include "MatchGame/Simulator/TuningData.h"

#include "Foundation/Geometry.h"

// What a level's difficulty tuning tells single mechanics. The records that the simulator itself reads stand in
// TuningData.h.
namespace MatchGame {

// Blocks to create where a seeker breaks.
struct BonusSeekerTuningData : TuningDataOf<BonusSeekerTuningData> {
    int32_t amount = 0;
};

// When cascades are planted: once moves and goals have both passed their thresholds. A percentage counts where it is
// set, else the number. The direction says from which side the threshold is passed, and 0 switches the point off.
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
    // At once when an in-game booster was used.
    bool activateOnIGB = false;
    bool indirectMatch = false;
};

// -1 is no bound. Without an upper bound the lower one doesn't count either.
struct ActivationPointListCondition {
    int32_t minStartMoveCount = -1;
    int32_t maxStartMoveCount = -1;

    bool Accepts(int32_t moveCount) const {
        return maxStartMoveCount == -1 ||
               (moveCount <= maxStartMoveCount && (minStartMoveCount == -1 || moveCount >= minStartMoveCount));
    }
};

struct ConditionalActivationPointList {
    ActivationPointListCondition conditions;
    std::vector<ActivationPoint> activationPointList;
};

struct CascadesGeneratorTuningData : SharedTuningDataOf<CascadesGeneratorTuningData> {
    int32_t spawnBlockCooldown = 0;
    int32_t igbCooldown = 0;
    // Whether it goes on after moves were bought.
    bool postDBenabled = false;
    // Progress counts hits on blockers.
    bool blockerHitCount = false;
    // One after another, and from the start again, once moves were bought.
    std::vector<int32_t> desperateBuyCascades;
    std::vector<ActivationPoint> activationPointList;
    // The first one that accepts the level's number of moves takes the place of the usual list.
    std::vector<ConditionalActivationPointList> conditionalActivationPointLists;

    // The list in force: the one that was chosen for the level, or else the one for so many moves.
    const std::vector<ActivationPoint> &ActivationPointsFor(int32_t moveCount) const {
        const size_t index = selected.value_or(FindList(moveCount));
        return index < conditionalActivationPointLists.size()
                   ? conditionalActivationPointLists[index].activationPointList
                   : activationPointList;
    }
    // Chooses it for all boards of the level, once. Not for clones, which share the record.
    const std::vector<ActivationPoint> &SelectActivationPointList(int32_t moveCount) {
        selected = selected.value_or(FindList(moveCount));
        return ActivationPointsFor(moveCount);
    }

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

// A point on the curve of expected progress.
struct CascadesGeneratorV2Data {
    int32_t movesPct = 0;
    int32_t goalsPct = 0;
    int32_t numCascades = 0;
    int32_t numMoves = 0;
    int32_t maxCascadingPieces = 0;
    std::vector<SpawnData> spawnBlocks;
    int32_t maxSpawnBlocks = 0;
    bool activateOnIGB = false;
};

}

struct CascadesGeneratorV2TuningData : SharedTuningDataOf<CascadesGeneratorV2TuningData> {
    bool capCascadingPieces = false;
    // Each part of the curve produces cascades once.
    bool limitCascades = false;
    int32_t spawnBlockCooldown = 0;
    int32_t igbCooldown = 0;
    std::vector<int32_t> desperateBuyCascades;
    // From the highest percentage of moves down.
    std::vector<Tuning::CascadesGeneratorV2Data> activationCurve;
};

struct DynamicColorWeightsTuningData : SharedTuningDataOf<DynamicColorWeightsTuningData> {
    int32_t attempts = 0;
    // Days since the first attempt.
    int32_t timeGap = 0;
    int32_t dynamicRatio = 0;
    std::string details;
};

// Cells that random effects must hit first, each for one kind of block.
struct EffectRandomTuningData : TuningDataOf<EffectRandomTuningData> {
    struct EffectRandomSetPosition {
        std::string blockName;
        Vector2Int gridKey;
    };
    std::vector<EffectRandomSetPosition> setPositionList;

    void AddSetPosition(std::string blockName, const Vector2Int &gridKey) {
        setPositionList.push_back({std::move(blockName), gridKey});
        reserved.push_back(gridKey);
    }
    // Takes the first one for the kind off the list.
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
    // Also after it was taken: chance keeps off these cells.
    bool IsPositionReserved(const Vector2Int &gridKey) const {
        return std::find(reserved.begin(), reserved.end(), gridKey) != reserved.end();
    }

private:
    std::vector<Vector2Int> reserved;
};

struct GlobalBlockInjectorTuningData : SharedTuningDataOf<GlobalBlockInjectorTuningData> {
    std::vector<SpawnData> blockData;
    bool disableCapping = false;
};

}
