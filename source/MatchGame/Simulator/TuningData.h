#pragma once

#include "Foundation/Types.h"

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace MatchGame {

// A record with one kind of difficulty tuning for a level. Mechanics use the first record of each kind
// (Simulator::GetTuningData). Records are plain data: clones of a simulator copy them by assignment, or share them if
// no turn changes them.
class TuningData {
public:
    virtual ~TuningData() = default;

    // The id of the configuration entry that these values come from. May also be empty, or a name such as "_default".
    std::string id;

    virtual std::unique_ptr<TuningData> Clone() const = 0;
    // Returns false if the source is of another type.
    virtual bool CopyFrom(const TuningData &source) = 0;
    virtual bool IsShared() const { return false; }

    static void Describe(TypeDescription<TuningData> type);
};

// The base of records, which adds the copying:
//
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

// The base of records that a board shares with its clones. The state of mechanics may point into them.
template <typename Record>
class SharedTuningDataOf : public TuningDataOf<Record> {
public:
    bool IsShared() const override { return true; }
};

// The base of records that add moves to the level.
class IMovesModifierTuningData {
public:
    virtual int32_t MovesModifier() const = 0;

protected:
    ~IMovesModifierTuningData() = default;
};

struct MovesModifierTuningData : TuningDataOf<MovesModifierTuningData>, IMovesModifierTuningData {
    explicit MovesModifierTuningData(int32_t moves) : moves(moves) {}
    int32_t MovesModifier() const override { return moves; }

    static void Describe(TypeDescription<MovesModifierTuningData> type);

private:
    int32_t moves;
};

struct EveryoneHardDeltaTuningData : TuningDataOf<EveryoneHardDeltaTuningData> {
    float moveModifier = 1;
    int32_t consecutiveLosses = 0;
    int32_t consecutiveWins = 0;
    int64_t timeDiff = 0;
    // The number of moves that the modifier has added. Set by the simulator.
    int32_t moveCountDelta = 0;
    std::string details;

    static void Describe(TypeDescription<EveryoneHardDeltaTuningData> type);
};

namespace Tuning {

// A change of one board by the server. Lists that aren't set change nothing.
struct BoardDelta {
    std::optional<bool> rcwEnabled;
    std::string baseColorRatio;
    std::string dcwColorRatio;
    int32_t colorPriorityId = -1;
    // New weights for each colour; a negative one keeps the old weight.
    std::optional<std::vector<int32_t>> colorFactory;
    std::optional<std::vector<int32_t>> colorFactoryDcw;
    std::optional<std::vector<std::string>> objectiveTypes;
    std::optional<std::vector<int32_t>> objectiveCounts;

    static void Describe(TypeDescription<BoardDelta> type);
};

struct LevelDelta : SharedTuningDataOf<LevelDelta> {
    std::optional<std::vector<BoardDelta>> board;
    int32_t moveAdjustment = 0;
    // If above 0, it replaces the designed number of moves.
    int32_t moveCount = 0;
    int32_t levelRevisionModifier = 1;

    bool HasDelta() const { return board || moveCount != 0 || moveAdjustment != 0; }

    static void Describe(TypeDescription<LevelDelta> type);
};

}

struct SpawnData {
    std::string blockType;
    std::string variantType;
    int32_t weight = 0;

    static void Describe(TypeDescription<SpawnData> type);
};

// A range of the difficulty controller's output. The maximum is not part of it.
struct ThresholdData {
    float Min = 0;
    float Max = 0;
    bool Contains(double value) const { return value >= Min && value < Max; }

    static void Describe(TypeDescription<ThresholdData> type);
};
struct CascadeThresholdData : ThresholdData {
    int32_t Cascades = 0;

    static void Describe(TypeDescription<CascadeThresholdData> type);
};
struct ColorWeightThresholdData : ThresholdData {
    float FirstWeightScale = 1;
    float SecondWeightScale = 1;

    static void Describe(TypeDescription<ColorWeightThresholdData> type);
};
struct HinderThresholdData : ThresholdData {
    float Probability = 0;

    static void Describe(TypeDescription<HinderThresholdData> type);
};
struct BlockInjectionThresholdData : ThresholdData {
    std::vector<SpawnData> SpawnBlocks;

    static void Describe(TypeDescription<BlockInjectionThresholdData> type);
};

// The difficulty that the server chose at the start of the level.
struct LevelStartDTSTuningData : SharedTuningDataOf<LevelStartDTSTuningData> {
    int32_t moveCount = 0;
    // The colour weights of each board.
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

    static void Describe(TypeDescription<LevelStartDTSTuningData> type);
};

}
