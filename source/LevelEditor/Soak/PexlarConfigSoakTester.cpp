/*
 * Gives the soak tester its settings and the game's hooks, both taken from the workbench's
 * configuration. Call, AvailablePowers and AvailableTuningAdaptors look the configuration up
 * through Current each time, so they follow a change of workbench and return an empty result
 * without one. The Describe functions below list the fields of each settings type by name, from
 * the hooks and small nested records up to the whole configuration.
 */
#include "LevelEditor/Soak/PexlarConfigSoakTester.h"

#include "LevelEditor/Configuration/PexlarConfig.h"

#include "Foundation/Describe.h"
#include "MatchGame/Mechanics/Mechanic.h"

namespace LevelEditor {

const PexlarConfigSoakTester *PexlarConfigSoakTester::Current() {
    const PexlarConfig *const workbench = PexlarConfig::Instance();
    return workbench ? workbench->GetConfig<PexlarConfigSoakTester>() : nullptr;
}

// The hook is a pointer to a member, so a caller names it without having a configuration, as in
// Call(&RPCs::soakStart, ...). A skipped hook yields a default PexlarError, so a caller that must
// know whether the hook exists has to check that itself.
PexlarError PexlarConfigSoakTester::Call(PexlarFuncRPC RPCs::*hook, const std::vector<Value> &arguments) {
    const PexlarConfigSoakTester *const config = Current();
    return config && (config->rpcDefs.*hook).IsValid() ? (config->rpcDefs.*hook).ExecuteStatic(arguments)
                                                       : PexlarError();
}

std::vector<std::string> PexlarConfigSoakTester::AvailableTuningAdaptors() {
    std::vector<std::string> names;
    if (const PexlarConfigSoakTester *const config = Current()) {
        // Empty entries in the list are skipped, so the names can be fewer than the assets, and
        // their positions needn't match.
        for (const Ref<DataAsset> &adaptor : config->soakTesterSetup.levelTuningAdaptors) {
            if (adaptor)
                names.push_back(adaptor->Name());
        }
    }
    return names;
}

std::vector<std::string> PexlarConfigSoakTester::AvailablePowers(std::string_view prepend) {
    const PexlarConfigSoakTester *const config = Current();
    // The hook itself puts `prepend` into the list. When the hook is missing or fails, the result
    // is therefore entirely empty and lacks that entry too.
    if (!config || !config->rpcDefs.soakAvailablePowers.IsValid())
        return {};
    const PexlarError answer = config->rpcDefs.soakAvailablePowers.ExecuteStatic({std::string(prepend)});
    if (!answer.NoError())
        return {};
    // An answer that can't be converted to a list of strings counts as no powers instead of as an
    // error.
    return TryConvert<std::vector<std::string>>(answer.data).value_or(std::vector<std::string>());
}

using Gesture = PexlarConfigSoakTester::SoakTesterInfo::GestureTypes;
// Pairs each gesture type with its name as text. A value added to the enum needs its own pair
// here.
DESCRIBED_ENUM(Gesture, "LevelEditor.SoakGestureTypes", {"DoubleTapGesture", Gesture::DoubleTapGesture},
               {"SwapGridPosGesture", Gesture::SwapGridPosGesture})

void PexlarConfigSoakTester::RPCs::Describe(TypeDescription<RPCs> type) {
    // Names every hook in RPCs, in the order of their declaration. A new hook has to be added here
    // as well, since the description covers just the members in this list.
    type.Fields<&RPCs::addPGBoosterRPC, &RPCs::addIGBoosterRPC, &RPCs::getLevelInitData, &RPCs::calcStarScoresRPC,
                &RPCs::getLevelInfo, &RPCs::getWinRatePredictionModelInputs, &RPCs::addPowersRPC,
                &RPCs::setupPowersConsumerRPC, &RPCs::tryPowerUseRPC, &RPCs::soakStart, &RPCs::tryLevelMapping,
                &RPCs::setupLevelPayload, &RPCs::setupTuningAdaptor, &RPCs::soakGameStartReady,
                &RPCs::soakGameStartFlow, &RPCs::soakGameWonFlow, &RPCs::soakGameLostFlow, &RPCs::soakGameExitFlow,
                &RPCs::soakRenameScreenshotDir, &RPCs::soakCustomSummarySetupHeaders, &RPCs::soakCustomSummaryInject,
                &RPCs::soakChargePowers, &RPCs::soakDeactivatePowers, &RPCs::soakAvailablePowers,
                &RPCs::soakGetExtraMovesDB, &RPCs::calculateMovesLeftScore, &RPCs::bypassTutorials,
                &RPCs::loadLevelFuture, &RPCs::validateSimulator, &RPCs::deactivateEvent>();
}
void PexlarConfigSoakTester::PowersAndBoosterInfo::BoosterInputInfo::Describe(TypeDescription<BoosterInputInfo> type) {
    // Both are plain names: the booster on the left is looked up to find the input on the right.
    type.Fields<&BoosterInputInfo::boosterName, &BoosterInputInfo::boosterInput>();
}
void PexlarConfigSoakTester::PowersAndBoosterInfo::Describe(TypeDescription<PowersAndBoosterInfo> type) {
    using Self = PowersAndBoosterInfo;
    type.Fields<&Self::boosterInputMap, &Self::maxPowersInLevel, &Self::extendedData>();
}
void PexlarConfigSoakTester::SoakTesterInfo::IGBInfo::Describe(TypeDescription<IGBInfo> type) {
    // inputTypeName is the text of a class name, so renaming that input class means changing the
    // stored settings too.
    type.Fields<&IGBInfo::boosterName, &IGBInfo::buttonIconOff, &IGBInfo::buttonIconOn, &IGBInfo::inputTypeName,
                &IGBInfo::gestureTypeName>();
}
void PexlarConfigSoakTester::SoakTesterInfo::QuestDef::Describe(TypeDescription<QuestDef> type) {
    type.Fields<&QuestDef::questKey, &QuestDef::questModel>();
}
void PexlarConfigSoakTester::SoakTesterInfo::WinRatePredictionModel::Describe(
    TypeDescription<WinRatePredictionModel> type) {
    using Self = WinRatePredictionModel;
    type.Fields<&Self::predictionRoute, &Self::getModelsUrl, &Self::minGamesForPrediction>();
}
void PexlarConfigSoakTester::SoakTesterInfo::WinRateBand::Describe(TypeDescription<WinRateBand> type) {
    // A band left at its defaults (-1, -1, 0, 100) fits every level and accepts every win rate. As
    // the first fitting band applies, such a band hides all those after it and belongs at the end.
    type.Fields<&WinRateBand::lastLevel, &WinRateBand::difficultyIndicator, &WinRateBand::lowest,
                &WinRateBand::highest>();
}
void PexlarConfigSoakTester::SoakTesterInfo::Describe(TypeDescription<SoakTesterInfo> type) {
    using Self = SoakTesterInfo;
    // The nested settings, such as powersBoosterSetup and winRateBands, appear here as single
    // fields; their own Describe functions above supply what is inside them.
    type.Fields<&Self::LevelDefinitionTypeName, &Self::useRuntimeColorByDefault, &Self::powersBoosterSetup,
                &Self::levelTuningAdaptors, &Self::availableIGBs, &Self::bonusScorePerRemainingMove,
                &Self::movesLeftMultiplier, &Self::winRatePredictionModel, &Self::winRateBands,
                &Self::tuningMechanics>();
}
void PexlarConfigSoakTester::Describe(TypeDescription<PexlarConfigSoakTester> type) {
    // The base class is named as well, so that its description is part of this one. The two fields
    // are the roots of everything described above.
    type.Base<PexlarAbstractConfig>()
        .Fields<&PexlarConfigSoakTester::rpcDefs, &PexlarConfigSoakTester::soakTesterSetup>();
}
DESCRIBED_TYPE(PexlarConfigSoakTester, "LevelEditor.PexlarConfigSoakTester")

}
