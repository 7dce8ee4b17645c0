/*
 * Turns the designers' strategy entries into what a search needs, creates the AI, and describes
 * the settings types field by field. FindStrategy picks a strategy by the share of moves used, and
 * GenerateMultiplierLookup flattens that strategy into one factor for each MoveQuality. The
 * Describe functions and macros below pair enum values with names and list the members of each
 * struct, with nested structs describing themselves.
 */
#include "LevelEditor/MoveAI/MoveAISettings.h"

#include "LevelEditor/MoveAI/MoveAI.h"

#include "Foundation/Describe.h"

namespace LevelEditor {

// Qualities without an entry keep the factor 1. For example, the entries CollectedGoals 2 and then
// CollectedGoals 3 give {1, 3, 1, 1, 1}, as the later one overwrites the earlier.
MoveQualities MoveAISettings::StrategyInfo::GenerateMultiplierLookup() const {
    MoveQualities lookup;
    // A std::array of floats starts out uninitialized, and the factors are multiplied into
    // ratings, so the neutral value is 1 and not 0.
    lookup.fill(1);
    for (const QualityMultiplier &entry : multipliers) {
        // Count is the size of the array, so an entry that holds it is skipped instead of written
        // past the end.
        if (entry.qualityType < MoveQuality::Count)
            lookup[size_t(entry.qualityType)] = entry.multiplier;
    }
    return lookup;
}

const MoveAISettings::StrategyInfo *MoveAISettings::AIQualitySettings::FindStrategy(float moveCompletePct) const {
    const auto found = std::ranges::find_if(
        strategy, [&](const StrategyInfo &candidate) { return candidate.moveCompletePct >= moveCompletePct; });
    // Null means that the list is empty or the share lies beyond the last limit. Otherwise the
    // pointer leads into the vector, and is valid only until that changes.
    return found == strategy.end() ? nullptr : &*found;
}

// Defined here because the header only forward-declares MoveAI, and make_unique needs the complete
// type.
std::unique_ptr<MoveAI> MoveAISettings::Create() const { return std::make_unique<MoveAI>(this); }

using Quality = MoveAISettings::AIQuality;
using Trigger = MoveAISettings::SingleTapBreakerTrigger;
// Count is left out, as it is a size and not a quality.
DESCRIBED_ENUM(MoveQuality, "LevelEditor.MoveQuality", {"BlocksBroken", MoveQuality::BlocksBroken},
               {"CollectedGoals", MoveQuality::CollectedGoals}, {"CreatedBlocks", MoveQuality::CreatedBlocks},
               {"CreatedCombos", MoveQuality::CreatedCombos}, {"BoardDifferential", MoveQuality::BoardDifferential})
DESCRIBED_ENUM(Quality, "LevelEditor.AIQuality", {"High", Quality::High}, {"Medium", Quality::Medium},
               {"Low", Quality::Low}, {"Random", Quality::Random}, {"UseBaseDef", Quality::UseBaseDef})
DESCRIBED_ENUM(Trigger, "LevelEditor.SingleTapBreakerTrigger", {"SwapInput", Trigger::SwapInput},
               {"SingleTapInput", Trigger::SingleTapInput}, {"DoubleTapInput", Trigger::DoubleTapInput})

void MoveAISettings::TargetInfo::Describe(TypeDescription<TargetInfo> type) {
    // The members are listed by hand, so a field added to the struct must be added here too in
    // order to be described.
    type.Fields<&TargetInfo::targetDefinition, &TargetInfo::targetVariants, &TargetInfo::baseWeight,
                &TargetInfo::goalWeight, &TargetInfo::badBlockMultiplier, &TargetInfo::affectedByBreakers,
                &TargetInfo::dependentBlockTargets>();
}
void MoveAISettings::ComboInfo::Describe(TypeDescription<ComboInfo> type) {
    type.Fields<&ComboInfo::breakerDefinition1, &ComboInfo::breakerDefinition2, &ComboInfo::createdQuality,
                &ComboInfo::asymmetricalBehavior>();
}
void MoveAISettings::StrategyInfo::QualityMultiplier::Describe(TypeDescription<QualityMultiplier> type) {
    type.Fields<&QualityMultiplier::qualityType, &QualityMultiplier::multiplier>();
}
void MoveAISettings::StrategyInfo::Describe(TypeDescription<StrategyInfo> type) {
    type.Fields<&StrategyInfo::name, &StrategyInfo::moveCompletePct, &StrategyInfo::multipliers>();
}
void MoveAISettings::PerBlockDefinitions::Describe(TypeDescription<PerBlockDefinitions> type) {
    using Self = PerBlockDefinitions;
    type.Fields<&Self::lavaCakeDefinition, &Self::collectibleDefinition, &Self::collectorDefinition,
                &Self::portalInletDefinition, &Self::conveyorDefinition>();
}
void MoveAISettings::AIQualitySettings::Describe(TypeDescription<AIQualitySettings> type) {
    using Self = AIQualitySettings;
    type.Fields<&Self::name, &Self::maxMovesPct, &Self::minMoves, &Self::cascadeBreakNum, &Self::strategy>();
}
void MoveAISettings::Describe(TypeDescription<MoveAISettings> type) {
    using Self = MoveAISettings;
    type.Base<NamedAsset>()
        .Fields<&Self::matchDef, &Self::defaultAiQuality, &Self::maxMoves, &Self::asyncGetMoveBatchNum,
                &Self::singleTapBreakerTrigger, &Self::boardElementTargets, &Self::createdBreakerQuality,
                &Self::comboQuality, &Self::aiQualitySettings, &Self::levelCompletionMultiplier,
                &Self::intermediateGoalBreakMultiplier, &Self::perBlockDefinitionHelpers,
                &Self::injectTargetInfoOverrideRPC>();
}
DESCRIBED_TYPE(MoveAISettings, "LevelEditor.MoveAISettings")

}
