/*
 * Compares the player's progress, the loaded level's data and the game's configuration with values
 * that are set on each validator through its described fields. Services and configurations are
 * looked up anew on every check, so a validator holds no state of the game and can be asked before
 * they exist. What a missing one means differs: the numeric checks go on with 0, the world and
 * medal checks fail, and the configuration rules each choose their own default.
 */
#include "Game/Configuration/PreLevelPopupConfig.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Player/IGoldMedalProgression.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/LevelUtil.h"
#include "Game/Player/Levels.h"
#include "Game/UI/Validators/ValidatorBases.h"
#include "Game/UI/Validators/ValidatorRules.h"
#include "MatchGame/Simulator/MatchGameConfig.h"

namespace Tarrowby {

using namespace Norvex;

class CurrentLevelValidator final : public IntCompareValidator {
public:
    int32_t CompareTo() const override {
        const auto progression = FindService<ILevelProgressionManager>();
        // Without the service the comparison still runs, with 0, so a condition that 0 meets
        // passes.
        return progression ? progression->CurrentLevel() : 0;
    }

    static void Describe(TypeDescription<CurrentLevelValidator> type) { type.Base<IntCompareValidator>(); }
};
DESCRIBED_TYPE(CurrentLevelValidator, "Tarrowby.CurrentLevelValidator")

class LevelFailsValidator final : public IntCompareValidator {
public:
    int32_t CompareTo() const override {
        const auto progression = FindService<ILevelProgressionManager>();
        // Counts failures of the level that the player has come to, as CurrentLevel is the index
        // into Levels. Other levels' failures don't matter.
        return progression ? progression->Levels()[progression->CurrentLevel()].FailedAttemptsToWin() : 0;
    }

    static void Describe(TypeDescription<LevelFailsValidator> type) { type.Base<IntCompareValidator>(); }
};
DESCRIBED_TYPE(LevelFailsValidator, "Tarrowby.LevelFailsValidator")

class LevelDifficultyValidator final : public ContextualAssetValidator {
public:
    bool IsDataValid(const IContext *const &) override {
        const auto payload = FindService<ILevelDataPayload>();
        // A missing payload counts as difficulty 0, so a validator left at its default of 0 passes
        // then.
        return difficulty == (payload ? payload->DifficultyIndicator() : 0);
    }

    static void Describe(TypeDescription<LevelDifficultyValidator> type) {
        type.Base<ContextualAssetValidator>().Fields<&LevelDifficultyValidator::difficulty>();
    }

private:
    int32_t difficulty = 0;
};
DESCRIBED_TYPE(LevelDifficultyValidator, "Tarrowby.LevelDifficultyValidator")

class WorldTypeValidator final : public ContextualAssetValidator {
public:
    bool IsDataValid(const IContext *const &) override {
        const auto progression = FindService<ILevelProgressionManager>();
        // Comparing with equals turns the test round: if the worlds differ and equals is false,
        // false == false makes it valid. Without the service the result is false for both
        // settings, so the negated form is no exact opposite.
        return progression && (progression->Type() == worldType) == equals;
    }

    static void Describe(TypeDescription<WorldTypeValidator> type) {
        type.Base<ContextualAssetValidator>().Fields<&WorldTypeValidator::worldType, &WorldTypeValidator::equals>();
    }

private:
    int32_t worldType = WorldType::DEFAULT;
    // If false, any other world is valid.
    bool equals = false;
};
DESCRIBED_TYPE(WorldTypeValidator, "Tarrowby.WorldTypeValidator")

DESCRIBED_ENUM(GoldMedalStateEnum, "Tarrowby.LevelData.GoldMedalStateEnum",
               {"NotAttempted", GoldMedalStateEnum::NotAttempted}, {"Attempted", GoldMedalStateEnum::Attempted},
               {"Failed", GoldMedalStateEnum::Failed}, {"Success", GoldMedalStateEnum::Success})

class GoldMedalStateValidator final : public AssetValidator {
public:
    bool IsValid() override {
        const auto progression = FindService<ILevelProgressionManager>();
        // Only models that implement IGoldMedalProgression have medals. For any other model the
        // check fails for every state, even for NotAttempted.
        const auto medals = progression ? dynamic_cast<IGoldMedalProgression *>(&progression->CurrentModel()) : nullptr;
        return medals && medals->GoldMedalData().GetCurrentGoldMedalState() == state;
    }

    static void Describe(TypeDescription<GoldMedalStateValidator> type) {
        type.Base<AssetValidator>().Fields<&GoldMedalStateValidator::state>();
    }

private:
    GoldMedalStateEnum state = GoldMedalStateEnum::NotAttempted;
};
DESCRIBED_TYPE(GoldMedalStateValidator, "Tarrowby.GoldMedalStateValidator")

RULE_VALIDATOR(NewMechanicsActiveValidator, ContextRule, ) { return LevelUtil::IsInLevelNewGameplay(); }

RULE_VALIDATOR(NewMechanicsEnabledValidator, ContextRule, ) {
    // A missing configuration counts as disabled.
    const auto config = FindConfig<MatchGame::NewGameplayConfig>();
    return config && config->enabled;
}

RULE_VALIDATOR(MultiUseBoostersEnabledValidator, PlainRule, ) {
    const auto config = FindConfig<PreLevelPopupConfig>();
    // Here a missing configuration counts as enabled, unlike in the rule above. A limit of 1 use
    // gives false, 2 or more gives true.
    return !config || config->MaxBoosterUsesPerAttempt > 1;
}

}
