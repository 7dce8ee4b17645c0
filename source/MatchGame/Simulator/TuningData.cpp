/*
 * Lists the fields of the tuning records and of the parts they are built from, so that generic
 * code can work with them through a TypeDescription. A record names TuningData as its base, which
 * adds the id, and then its own fields; parts such as BoardDelta have no id. The registrations at
 * the end give the records their names. Clone and CopyFrom don't use these lists but assign whole
 * records, so a field that is missing here is still copied to clones, while the description
 * doesn't know it.
 */
#include "MatchGame/Simulator/MechanicTuningData.h"

#include "Foundation/Describe.h"

namespace MatchGame {

void TuningData::Describe(TypeDescription<TuningData> type) { type.Fields<&TuningData::id>(); }

// --- What the simulator reads ---

void MovesModifierTuningData::Describe(TypeDescription<MovesModifierTuningData> type) {
    // The field is private, and its address can be taken here because Describe is a member.
    // IMovesModifierTuningData isn't named as a base, since it has no fields to describe.
    type.Base<TuningData>().Fields<&MovesModifierTuningData::moves>();
}
void EveryoneHardDeltaTuningData::Describe(TypeDescription<EveryoneHardDeltaTuningData> type) {
    using Self = EveryoneHardDeltaTuningData;
    // moveCountDelta is listed with the other values although the simulator sets it, so a
    // described record also shows the result of the modifier.
    type.Base<TuningData>()
        .Fields<&Self::moveModifier, &Self::consecutiveLosses, &Self::consecutiveWins, &Self::timeDiff,
                &Self::moveCountDelta, &Self::details>();
}
void Tuning::BoardDelta::Describe(TypeDescription<BoardDelta> type) {
    // For the optional lists, unset and empty are different states, and unset means no change. In
    // colorFactory, the weights 5, -1, 3 replace the first and third and keep the second.
    type.Fields<&BoardDelta::rcwEnabled, &BoardDelta::baseColorRatio, &BoardDelta::dcwColorRatio,
                &BoardDelta::colorPriorityId, &BoardDelta::colorFactory, &BoardDelta::colorFactoryDcw,
                &BoardDelta::objectiveTypes, &BoardDelta::objectiveCounts>();
}
void Tuning::LevelDelta::Describe(TypeDescription<LevelDelta> type) {
    // A board list that is set but empty still makes HasDelta true, since it tests the optional
    // and not the length. A levelRevisionModifier alone doesn't count as a delta.
    type.Base<TuningData>()
        .Fields<&LevelDelta::board, &LevelDelta::moveAdjustment, &LevelDelta::moveCount,
                &LevelDelta::levelRevisionModifier>();
}
void SpawnData::Describe(TypeDescription<SpawnData> type) {
    type.Fields<&SpawnData::blockType, &SpawnData::variantType, &SpawnData::weight>();
}
void ThresholdData::Describe(TypeDescription<ThresholdData> type) {
    // Min belongs to the range and Max doesn't, so of the ranges 0 to 0.5 and 0.5 to 1, just the
    // second contains 0.5. A range left at its defaults, 0 to 0, contains nothing.
    type.Fields<&ThresholdData::Min, &ThresholdData::Max>();
}
void CascadeThresholdData::Describe(TypeDescription<CascadeThresholdData> type) {
    type.Base<ThresholdData>().Fields<&CascadeThresholdData::Cascades>();
}
void ColorWeightThresholdData::Describe(TypeDescription<ColorWeightThresholdData> type) {
    // Both scales start at 1, while the values of the cascade and hinder ranges start at 0.
    type.Base<ThresholdData>()
        .Fields<&ColorWeightThresholdData::FirstWeightScale, &ColorWeightThresholdData::SecondWeightScale>();
}
void HinderThresholdData::Describe(TypeDescription<HinderThresholdData> type) {
    type.Base<ThresholdData>().Fields<&HinderThresholdData::Probability>();
}
void BlockInjectionThresholdData::Describe(TypeDescription<BlockInjectionThresholdData> type) {
    type.Base<ThresholdData>().Fields<&BlockInjectionThresholdData::SpawnBlocks>();
}
void LevelStartDTSTuningData::Describe(TypeDescription<LevelStartDTSTuningData> type) {
    using Self = LevelStartDTSTuningData;
    // The enable flags and the lists of ranges are independent fields, so a list can be filled
    // while its flag is still false, which is the default of all five flags.
    type.Base<TuningData>()
        .Fields<&Self::moveCount, &Self::colorWeights, &Self::alpha, &Self::beta, &Self::kp, &Self::targetCompletion,
                &Self::chargeScale, &Self::enablePid, &Self::enableCascades, &Self::enableHinder,
                &Self::enableBlockInjection, &Self::enableColorWeights, &Self::cascadeHelpDataList,
                &Self::colorWeightDataList, &Self::hinderDataList, &Self::blockInjectionDataList>();
}

// --- What single mechanics read ---

void BonusSeekerTuningData::Describe(TypeDescription<BonusSeekerTuningData> type) {
    type.Base<TuningData>().Fields<&BonusSeekerTuningData::amount>();
}
void ActivationPoint::Describe(TypeDescription<ActivationPoint> type) {
    using Self = ActivationPoint;
    type.Fields<&Self::movesPct, &Self::movesCount, &Self::movesDirection, &Self::goalsPct, &Self::goalsCount,
                &Self::goalsDirection, &Self::numCascades, &Self::numMoves, &Self::maxCascadingPieces,
                &Self::spawnBlocks, &Self::maxSpawnBlocks, &Self::activateOnIGB, &Self::indirectMatch>();
}
void ActivationPointListCondition::Describe(TypeDescription<ActivationPointListCondition> type) {
    type.Fields<&ActivationPointListCondition::minStartMoveCount, &ActivationPointListCondition::maxStartMoveCount>();
}
void ConditionalActivationPointList::Describe(TypeDescription<ConditionalActivationPointList> type) {
    type.Fields<&ConditionalActivationPointList::conditions, &ConditionalActivationPointList::activationPointList>();
}
void CascadesGeneratorTuningData::Describe(TypeDescription<CascadesGeneratorTuningData> type) {
    using Self = CascadesGeneratorTuningData;
    type.Base<TuningData>()
        .Fields<&Self::spawnBlockCooldown, &Self::igbCooldown, &Self::postDBenabled, &Self::blockerHitCount,
                &Self::desperateBuyCascades, &Self::activationPointList, &Self::conditionalActivationPointLists>();
}
void Tuning::CascadesGeneratorV2Data::Describe(TypeDescription<CascadesGeneratorV2Data> type) {
    using Self = CascadesGeneratorV2Data;
    // These fields also appear in ActivationPoint, but the two types share no base in their
    // descriptions. A field that both need must be added to both lists.
    type.Fields<&Self::movesPct, &Self::goalsPct, &Self::numCascades, &Self::numMoves, &Self::maxCascadingPieces,
                &Self::spawnBlocks, &Self::maxSpawnBlocks, &Self::activateOnIGB>();
}
void CascadesGeneratorV2TuningData::Describe(TypeDescription<CascadesGeneratorV2TuningData> type) {
    using Self = CascadesGeneratorV2TuningData;
    type.Base<TuningData>()
        .Fields<&Self::capCascadingPieces, &Self::limitCascades, &Self::spawnBlockCooldown, &Self::igbCooldown,
                &Self::desperateBuyCascades, &Self::activationCurve>();
}
void DynamicColorWeightsTuningData::Describe(TypeDescription<DynamicColorWeightsTuningData> type) {
    using Self = DynamicColorWeightsTuningData;
    type.Base<TuningData>().Fields<&Self::attempts, &Self::timeGap, &Self::dynamicRatio, &Self::details>();
}
void EffectRandomTuningData::EffectRandomSetPosition::Describe(TypeDescription<EffectRandomSetPosition> type) {
    type.Fields<&EffectRandomSetPosition::blockName, &EffectRandomSetPosition::gridKey>();
}
void EffectRandomTuningData::Describe(TypeDescription<EffectRandomTuningData> type) {
    type.Base<TuningData>().Fields<&EffectRandomTuningData::setPositionList>();
}
void GlobalBlockInjectorTuningData::Describe(TypeDescription<GlobalBlockInjectorTuningData> type) {
    type.Base<TuningData>()
        .Fields<&GlobalBlockInjectorTuningData::blockData, &GlobalBlockInjectorTuningData::disableCapping>();
}

// The types registered here are the records that name TuningData as their base. The parts they
// contain are reached through the fields of the records and have no entry. The string is separate
// from the C++ name, so renaming a type doesn't change it; a namespace such as Tuning is written
// with a dot.
DESCRIBED_TYPE(MovesModifierTuningData, "MatchGame.MovesModifierTuningData")
DESCRIBED_TYPE(EveryoneHardDeltaTuningData, "MatchGame.EveryoneHardDeltaTuningData")
DESCRIBED_TYPE(Tuning::LevelDelta, "MatchGame.Tuning.LevelDelta")
DESCRIBED_TYPE(LevelStartDTSTuningData, "MatchGame.LevelStartDTSTuningData")
DESCRIBED_TYPE(BonusSeekerTuningData, "MatchGame.BonusSeekerTuningData")
DESCRIBED_TYPE(CascadesGeneratorTuningData, "MatchGame.CascadesGeneratorTuningData")
DESCRIBED_TYPE(CascadesGeneratorV2TuningData, "MatchGame.CascadesGeneratorV2TuningData")
DESCRIBED_TYPE(DynamicColorWeightsTuningData, "MatchGame.DynamicColorWeightsTuningData")
DESCRIBED_TYPE(EffectRandomTuningData, "MatchGame.EffectRandomTuningData")
DESCRIBED_TYPE(GlobalBlockInjectorTuningData, "MatchGame.GlobalBlockInjectorTuningData")

}
