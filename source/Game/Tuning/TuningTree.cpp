/*
 * Turns a tuning data object into a tree of dictionaries, lists and plain values. TuningTree
 * passes the object to Any, which finds its concrete type among those listed and calls the Record
 * overload for it. Record names the top-level fields and hands nested ones to Write, whose
 * overloads call one another until only plain values are left. The id is added last, on top of
 * whatever Any has returned.
 */
#include "Game/Tuning/TuningTree.h"

#include "MatchGame/Simulator/MechanicTuningData.h"

namespace Tarrowby {

using namespace MatchGame;

namespace {

// The functions are members of a struct so that they find each other whatever their order: the
// template for vectors can call overloads that are declared further down. Free functions would
// have to be declared before it, or be found through the namespaces of their arguments.
struct TreeOf {
    // The fallback for numbers, strings and the like, which compiles only for types that convert
    // to Value. For a nested type with an overload of its own, that overload is preferred.
    template <typename T>
    static Value Write(const T &plain) {
        return plain;
    }
    // Keeps the order of the items. An empty vector becomes an empty list, not null.
    template <typename T>
    static Value Write(const std::vector<T> &items) {
        List list;
        for (const T &item : items)
            list.Add(Write(item));
        return list;
    }
    // An unset optional becomes null, and its key stays in the dictionary. That keeps "not set"
    // apart from false or 0.
    template <typename T>
    static Value Write(const std::optional<T> &value) {
        return value ? Write(*value) : Value();
    }

    // --- Nested values ---

    static Value Write(const SpawnData &block) {
        // Here and in the other nested values, the keys repeat the spelling of the fields, so a
        // reader of the tree needs "blockType" here but "Min" with a capital in the ranges below.
        return Dictionary{{"blockType", block.blockType}, {"variantType", block.variantType}, {"weight", block.weight}};
    }
    static Value Write(const CascadeThresholdData &range) {
        return Dictionary{{"Min", range.Min}, {"Max", range.Max}, {"Cascades", range.Cascades}};
    }
    static Value Write(const ColorWeightThresholdData &range) {
        return Dictionary{{"Min", range.Min},
                          {"Max", range.Max},
                          {"FirstWeightScale", range.FirstWeightScale},
                          {"SecondWeightScale", range.SecondWeightScale}};
    }
    static Value Write(const HinderThresholdData &range) {
        return Dictionary{{"Min", range.Min}, {"Max", range.Max}, {"Probability", range.Probability}};
    }
    static Value Write(const BlockInjectionThresholdData &range) {
        return Dictionary{{"Min", range.Min}, {"Max", range.Max}, {"SpawnBlocks", Write(range.SpawnBlocks)}};
    }
    // Fields given without Write must convert to a Value by themselves. The others go through
    // Write, which picks the form by the type of the field.
    static Value Write(const Tuning::BoardDelta &board) {
        return Dictionary{
            {"rcwEnabled", Write(board.rcwEnabled)},         {"baseColorRatio", board.baseColorRatio},
            {"dcwColorRatio", board.dcwColorRatio},          {"colorPriorityId", board.colorPriorityId},
            {"colorFactory", Write(board.colorFactory)},     {"colorFactoryDcw", Write(board.colorFactoryDcw)},
            {"objectiveTypes", Write(board.objectiveTypes)}, {"objectiveCounts", Write(board.objectiveCounts)}};
    }
    static Value Write(const ActivationPoint &point) {
        return Dictionary{{"movesPct", point.movesPct},
                          {"movesCount", point.movesCount},
                          {"movesDirection", point.movesDirection},
                          {"goalsPct", point.goalsPct},
                          {"goalsCount", point.goalsCount},
                          {"goalsDirection", point.goalsDirection},
                          {"numCascades", point.numCascades},
                          {"numMoves", point.numMoves},
                          {"maxCascadingPieces", point.maxCascadingPieces},
                          {"spawnBlocks", Write(point.spawnBlocks)},
                          {"maxSpawnBlocks", point.maxSpawnBlocks},
                          {"activateOnIGB", point.activateOnIGB},
                          {"indirectMatch", point.indirectMatch}};
    }
    // The conditions get no dictionary of their own: both move counts stand beside the list of
    // points.
    static Value Write(const ConditionalActivationPointList &list) {
        return Dictionary{{"minStartMoveCount", list.conditions.minStartMoveCount},
                          {"maxStartMoveCount", list.conditions.maxStartMoveCount},
                          {"activationPointList", Write(list.activationPointList)}};
    }
    // Shares its keys with ActivationPoint, but has no movesCount, goalsCount, directions or
    // indirectMatch. A reader that handles both must allow for their absence.
    static Value Write(const Tuning::CascadesGeneratorV2Data &point) {
        return Dictionary{{"movesPct", point.movesPct},
                          {"goalsPct", point.goalsPct},
                          {"numCascades", point.numCascades},
                          {"numMoves", point.numMoves},
                          {"maxCascadingPieces", point.maxCascadingPieces},
                          {"spawnBlocks", Write(point.spawnBlocks)},
                          {"maxSpawnBlocks", point.maxSpawnBlocks},
                          {"activateOnIGB", point.activateOnIGB}};
    }
    // Splits the grid key, so a block at column value 3 and row value 5 appears with "x" 3 and "y"
    // 5 next to its name.
    static Value Write(const EffectRandomTuningData::EffectRandomSetPosition &position) {
        return Dictionary{{"blockName", position.blockName}, {"x", position.gridKey.x}, {"y", position.gridKey.y}};
    }

    // --- Tuning data ---

    static Dictionary Record(const MovesModifierTuningData &data) { return {{"moves", data.MovesModifier()}}; }
    static Dictionary Record(const EveryoneHardDeltaTuningData &data) {
        return {{"moveModifier", data.moveModifier},       {"consecutiveLosses", data.consecutiveLosses},
                {"consecutiveWins", data.consecutiveWins}, {"timeDiff", data.timeDiff},
                {"moveCountDelta", data.moveCountDelta},   {"details", data.details}};
    }
    static Dictionary Record(const Tuning::LevelDelta &data) {
        return {{"board", Write(data.board)},
                {"moveAdjustment", data.moveAdjustment},
                {"moveCount", data.moveCount},
                {"levelRevisionModifier", data.levelRevisionModifier}};
    }
    // The lists are written whatever the flags say: with enableHinder false, the tree can still
    // hold a filled hinderDataList.
    static Dictionary Record(const LevelStartDTSTuningData &data) {
        return {{"moveCount", data.moveCount},
                {"colorWeights", Write(data.colorWeights)},
                {"alpha", data.alpha},
                {"beta", data.beta},
                {"kp", data.kp},
                {"targetCompletion", data.targetCompletion},
                {"chargeScale", data.chargeScale},
                {"enablePid", data.enablePid},
                {"enableCascades", data.enableCascades},
                {"enableHinder", data.enableHinder},
                {"enableBlockInjection", data.enableBlockInjection},
                {"enableColorWeights", data.enableColorWeights},
                {"cascadeHelpDataList", Write(data.cascadeHelpDataList)},
                {"colorWeightDataList", Write(data.colorWeightDataList)},
                {"hinderDataList", Write(data.hinderDataList)},
                {"blockInjectionDataList", Write(data.blockInjectionDataList)}};
    }
    static Dictionary Record(const BonusSeekerTuningData &data) { return {{"amount", data.amount}}; }
    // Writes both the plain points and the conditional lists, without deciding which of them would
    // apply to a level.
    static Dictionary Record(const CascadesGeneratorTuningData &data) {
        return {{"spawnBlockCooldown", data.spawnBlockCooldown},
                {"igbCooldown", data.igbCooldown},
                {"postDBenabled", data.postDBenabled},
                {"blockerHitCount", data.blockerHitCount},
                {"desperateBuyCascades", Write(data.desperateBuyCascades)},
                {"activationPointList", Write(data.activationPointList)},
                {"conditionalActivationPointLists", Write(data.conditionalActivationPointLists)}};
    }
    static Dictionary Record(const CascadesGeneratorV2TuningData &data) {
        return {{"capCascadingPieces", data.capCascadingPieces},
                {"limitCascades", data.limitCascades},
                {"spawnBlockCooldown", data.spawnBlockCooldown},
                {"igbCooldown", data.igbCooldown},
                {"desperateBuyCascades", Write(data.desperateBuyCascades)},
                {"activationCurve", Write(data.activationCurve)}};
    }
    static Dictionary Record(const DynamicColorWeightsTuningData &data) {
        return {{"attempts", data.attempts},
                {"timeGap", data.timeGap},
                {"dynamicRatio", data.dynamicRatio},
                {"details", data.details}};
    }
    // Even a single list is wrapped in a dictionary, since TuningTree needs one to which it can
    // add the id.
    static Dictionary Record(const EffectRandomTuningData &data) {
        return {{"setPositionList", Write(data.setPositionList)}};
    }
    static Dictionary Record(const GlobalBlockInjectorTuningData &data) {
        return {{"blockData", Write(data.blockData)}, {"disableCapping", data.disableCapping}};
    }

    // Tries each listed type in order and doesn't stop at a match. If an object fits two of them
    // because one derives from the other, the later one replaces the whole tree, with no merging.
    // A derived type therefore belongs after its base in the list.
    template <typename... Records>
    static Dictionary Any(const TuningData &data) {
        // Stays empty if no listed type fits.
        Dictionary tree;
        // The template parameter keeps the concrete type of the pointer, by which the compiler
        // picks the Record overload. A failed cast gives null and leaves the tree as it is.
        const auto write = [&]<typename R>(const R *record) {
            if (record)
                tree = Record(*record);
        };
        (write(dynamic_cast<const Records *>(&data)), ...);
        return tree;
    }
};

}

// A new kind of tuning data needs a Record overload and a place in the list below. Without the
// place, its fields are left out silently, and the tree holds at most the id.
Dictionary TuningTree(const TuningData &data) {
    Dictionary tree =
        TreeOf::Any<MovesModifierTuningData, EveryoneHardDeltaTuningData, Tuning::LevelDelta, LevelStartDTSTuningData,
                    BonusSeekerTuningData, CascadesGeneratorTuningData, CascadesGeneratorV2TuningData,
                    DynamicColorWeightsTuningData, EffectRandomTuningData, GlobalBlockInjectorTuningData>(data);
    // Set after Any, which builds a fresh dictionary. No Record uses the key "id", so this
    // overwrites nothing, and an empty id leaves the key out.
    if (!data.id.empty())
        tree.Set("id", data.id);
    return tree;
}

}
