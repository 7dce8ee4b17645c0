#pragma once

#include "Foundation/Types.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace MatchGame {

// What a level's difficulty tuning tells a board. Each kind is a record of its own; mechanics take the first of the
// kind they want (Simulator::GetTuningData). Records are plain data: a clone of the simulator copies them by
// assignment, or shares those that no turn changes.
class TuningData {
public:
    virtual ~TuningData() = default;

    // The configuration entry it came from.
    std::string id;

    virtual std::unique_ptr<TuningData> Clone() const = 0;
    // False for a record of another kind.
    virtual bool CopyFrom(const TuningData &source) = 0;
    virtual bool IsShared() const { return false; }
};

//     struct BonusSeekerTuningData : TuningDataOf<BonusSeekerTuningData> { int32_t amount = 0; };
template <typename Record>
class TuningDataOf : public TuningData {
public:
    std::unique_ptr<TuningData> Clone() const override {
        return std::make_unique<Record>(static_cast<const Record &>(*this));
    }
    bool CopyFrom(const TuningData &source) override {
        if (typeid(source) != typeid(Record))
            return false;
        static_cast<Record &>(*this) = static_cast<const Record &>(source);
        return true;
    }
};

// A record that a board and its clones have in common, so that a mechanic's state may point into it.
template <typename Record>
class SharedTuningDataOf : public TuningDataOf<Record> {
public:
    bool IsShared() const override { return true; }
};

// Records that add moves to the level.
class IMovesModifierTuningData {
public:
    virtual int32_t MovesModifier() const = 0;

protected:
    ~IMovesModifierTuningData() = default;
};

struct MovesModifierTuningData : TuningDataOf<MovesModifierTuningData>, IMovesModifierTuningData {
    explicit MovesModifierTuningData(int32_t moves) : moves(moves) {}
    int32_t MovesModifier() const override { return moves; }

private:
    int32_t moves;
};

struct EveryoneHardDeltaTuningData : TuningDataOf<EveryoneHardDeltaTuningData> {
    float moveModifier = 1;
    int32_t consecutiveLosses = 0;
    int32_t consecutiveWins = 0;
    int64_t timeDiff = 0;
    // What the modifier came to, once the simulator has applied it.
    int32_t moveCountDelta = 0;
    std::string details;
};

namespace Tuning {

// A server-side change of one board. Lists that are absent change nothing.
struct BoardDelta {
    std::optional<bool> rcwEnabled;
    std::string baseColorRatio;
    std::string dcwColorRatio;
    int32_t colorPriorityId = -1;
    // New weights by colour; a negative one keeps the old.
    std::optional<std::vector<int32_t>> colorFactory;
    std::optional<std::vector<int32_t>> colorFactoryDcw;
    std::optional<std::vector<std::string>> objectiveTypes;
    std::optional<std::vector<int32_t>> objectiveCounts;
};

struct LevelDelta : SharedTuningDataOf<LevelDelta> {
    std::optional<std::vector<BoardDelta>> board;
    int32_t moveAdjustment = 0;
    // Above 0 it takes the place of the designed number.
    int32_t moveCount = 0;
    int32_t levelRevisionModifier = 1;

    bool HasDelta() const { return board || moveCount != 0 || moveAdjustment != 0; }
};

}

struct SpawnData {
    std::string blockType;
    std::string variantType;
    int32_t weight = 0;
};

// A range of the difficulty controller's output, from the minimum up to but without the maximum.
struct ThresholdData {
    float Min = 0;
    float Max = 0;
    bool Contains(double value) const { return value >= Min && value < Max; }
};
struct CascadeThresholdData : ThresholdData {
    int32_t Cascades = 0;
};
struct ColorWeightThresholdData : ThresholdData {
    float FirstWeightScale = 1;
    float SecondWeightScale = 1;
};
struct HinderThresholdData : ThresholdData {
    float Probability = 0;
};
struct BlockInjectionThresholdData : ThresholdData {
    std::vector<SpawnData> SpawnBlocks;
};

// The difficulty that the server chose at the start of the level.
struct LevelStartDTSTuningData : SharedTuningDataOf<LevelStartDTSTuningData> {
    int32_t moveCount = 0;
    // By board.
    std::vector<std::vector<int32_t>> colorWeights;
    float alpha = 0;
    float beta = 0;
    float kp = 0;
    float targetCompletion = 0;
    float chargeScale = 0;
    bool enablePid = false;
    bool enableCascades = false;
    bool enableHinder = false;
    bool enableBlockInjection = false;
    bool enableColorWeights = false;
    std::vector<CascadeThresholdData> cascadeHelpDataList;
    std::vector<ColorWeightThresholdData> colorWeightDataList;
    std::vector<HinderThresholdData> hinderDataList;
    std::vector<BlockInjectionThresholdData> blockInjectionDataList;
};

}
