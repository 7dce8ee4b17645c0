/*
 * Turns a level's definition, the player's state and the configuration into a tuning request, and
 * turns the answer into tuning data for the board. The adapter keeps both directions in one
 * LevelStartValues object: populating the request fills it, ParseResponse overwrites parts of it,
 * and Apply reads what is there afterwards. The controller's switches and ranges come from the
 * configuration and stay in pid, beside those values. Apply therefore yields a record only while
 * the response is valid and the current identifier names the level it is asked about.
 */
#include "Game/Tuning/Dts/LevelStartDTSAdapter.h"

#include "Game/Configuration/Tuning/TuningRoot.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/LiveEvents/WinStreak/IWinStreakQuestModel.h"
#include "Game/Player/Avatars/AvatarModules.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/Levels.h"
#include "Game/Player/SelectedBoosters.h"
#include "Game/Player/User.h"
#include "Game/Tuning/LevelDeltaTuningAdapter.h"
#include "Game/Tuning/TunedPlayer.h"

#include "CommonSdk/Data/Data.h"
#include "Engine/LiveEvents/IQuestModelManager.h"
#include "Engine/Services/Logging/LoggingService.h"
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"

namespace Tarrowby {

using namespace Norvex;

namespace {

using PidData = Kelvane::CommonSdk::Data;

// Returns whether the section is enabled. Only then are the ranges replaced.
template <typename Threshold>
bool ReadPidSection(const Dictionary &pidConfig, std::string_view key, std::vector<Threshold> &ranges) {
    // An absent section counts as disabled, since "enabled" defaults to false.
    const Dictionary section = DictionaryAt(pidConfig, key);
    if (!PidData::Opt<bool>(section, "enabled", false))
        return false;
    // The vector lives on between requests, so without this the ranges of each request would pile
    // up on the earlier ones. An enabled section without a "thresholdList" ends up with no ranges,
    // and still returns true.
    ranges.clear();
    const Dictionary thresholds = DictionaryAt(section, "thresholdList");
    for (const auto &[name, source] : thresholds ? thresholds : Dictionary()) {
        MatchGame::ReadThreshold(source.AsDictionary(), ranges.emplace_back());
        // The discarded branch isn't compiled for the other threshold types, so they need no
        // SpawnBlocks member.
        if constexpr (std::same_as<Threshold, MatchGame::BlockInjectionThresholdData>)
            ReadSpawnBlocks(ConfigReader(source), ranges.back().SpawnBlocks);
    }
    return true;
}

}

// Refuses an identifier that isn't an int32_t number, as well as a level outside the configured
// ranges.
bool LevelStartDTSAdapter::CanExecute(const std::string &identifier) const {
    const std::optional<int32_t> level = TryParse<int32_t>(identifier);
    return level && CanApplyForLevel(*level, functionSpecificConfig);
}

// Without a "LevelsRange" no level qualifies. Both bounds are exclusive: the pair [10, 20] admits
// levels 11 to 19. An entry that isn't a list of two ends the search with false, so pairs after it
// aren't looked at, while a pair with a bound that isn't an integer is merely passed over.
bool LevelStartDTSAdapter::CanApplyForLevel(int32_t lvlId, const Dictionary &config) {
    for (const Value &range : Lenient<List>(config, "LevelsRange").value_or(List())) {
        if (!range.IsList() || range.AsList().Count() != 2)
            return false;
        const List bounds = range.AsList();
        // Comparing as double lets a bound lie outside the range of int32_t.
        if (bounds[0].IsInteger() && bounds[1].IsInteger() && Convert<double>(bounds[0]) < lvlId &&
            lvlId < Convert<double>(bounds[1]))
            return true;
    }
    return false;
}

// This hides the base class's GetResponse, which isn't virtual: a call through an
// AbstractDTSAdapter gets the base's dictionary, not these values.
LevelStartValues &LevelStartDTSAdapter::GetResponse() {
    return levelStartValues ? *levelStartValues : levelStartValues.emplace();
}

// The order matters. SetLevelFacts resets the facts and sets levelIndex, by which SetPlayerFacts
// looks up the attempts; the session entry copies the player's balances and selections, so it
// follows both. ToDictionary comes last because SetupPid still changes the controller's
// parameters.
void LevelStartDTSAdapter::PopulateDTSDefaultValues() {
    const LevelDefinition *definition = ServiceRef<ILevelDataPayload>()->GetLevelDefinition();
    if (!definition)
        throw InvalidOperationError("No level has been chosen that could be tuned");
    SetLevelFacts(*definition);
    SetPlayerFacts();
    GetResponse().AddSessionStatsEntry();
    SetupPid(DictionaryAt(functionSpecificConfig, "pid"), definition->GameMode());
    SetDTSDefaultValues(GetResponse().ToDictionary());
}

void LevelStartDTSAdapter::SetLevelFacts(const MatchGame::AbstractLevelDefinition &definition) {
    LevelStartValues &values = GetResponse();
    // Reset has to come first: it clears every fact set below, and loads the block weights that
    // NormalizeColorWeight turns into fractions.
    values.Reset(definition);
    values.NormalizeColorWeight();
    values.levelIndex = Parse<int32_t>(CurrentIdentifier());
    values.moveCountInt = values.designMoveCountInt = definition.MoveCount();
    if (const auto delta = LevelDeltaTuningAdapter::GetTuningData(values.levelIndex)) {
        // A positive moveCount replaces the design's count; otherwise the adjustment is added to
        // it. With 20 moves by design, an adjustment of -3 gives 17, but -25 would give -5, so the
        // next line goes back to 20.
        const int32_t moves = delta->moveCount > 0 ? delta->moveCount : values.moveCountInt + delta->moveAdjustment;
        values.moveCountInt = moves > 0 ? moves : values.designMoveCountInt;
        values.levelRevision = delta->levelRevisionModifier;
    }
    // Added to the modifier from the delta tuning, or to the 0 that Reset has left if there is no
    // such tuning.
    if (const auto *model = definition.GetModel<LevelModel>())
        values.levelRevision += model->levelRevisionTimestamp;
    const auto *ofBoards = dynamic_cast<const MatchGame::LevelDefinition *>(&definition);
    // This can exceed MAX_BOARDS; Apply checks for that before it asks for the colour weights.
    values.boardCount = ofBoards ? static_cast<int32_t>(ofBoards->boardSimulatorPrototypes.size()) : 1;
    values.chargeScaleFloat = 1;
}

void LevelStartDTSAdapter::SetPlayerFacts() {
    LevelStartValues &values = GetResponse();
    const TunedPlayer player;
    values.levelCD = player.user.UnlockedLevel();
    values.isEoc = player.user.IsEOC();
    const LevelData level = player.progression.Levels()[values.levelIndex];
    values.roundTotal = level.Attempts();
    values.roundIndex = level.FailedAttemptsSinceWin();

    // Items with quantity 0 are left out, which is why the balances below need 0 as their default.
    for (const auto &[key, quantity] : player.user.GetComponent<Inventory>()->DebugSnapshot()) {
        if (quantity != 0)
            values.vcBal.Set(key, quantity);
    }
    values.hcBal = PidData::Opt<int32_t>(values.vcBal, "Coins", 0);
    values.livesBal = PidData::Opt<int32_t>(values.vcBal, "Hearts", 0);
    for (const std::string &booster : Boosters::PreGameBoosters()) {
        if (const int32_t count = player.user.GetComponent<SelectedBoosters>()->GetCount(booster); count > 0)
            values.pgbSelection.Set(booster, count);
    }
    values.powerSelection = SelectedAvatars();
    const auto *quests = Services::Container().ResolveOpt<IQuestModelManager>();
    const auto *streak = quests ? quests->GetFirstActiveQuest<IWinStreakQuestModel>() : nullptr;
    values.winStreakTier = streak ? streak->CurrentTier() : 0;
}

List LevelStartDTSAdapter::SelectedAvatars() const {
    const List names;
    // A missing type, an unregistered service, one of another class or one without a selection
    // module gives an empty list, not an error.
    if (!avatarManagerType || !Services::Container().HasService(*avatarManagerType))
        return names;
    const ServiceObject service = Services::Container().Resolve(*avatarManagerType);
    const bool keepsAvatars = service && service.Class()->DerivesFrom(Type::Of<IAvatarManager>());
    if (const auto *selection = keepsAvatars ? service.As<IAvatarManager>()->GetModule<SelectionModule>() : nullptr) {
        for (const Ref<AvatarDefinition> &avatar : selection->Selected())
            names.Add(avatar->Name());
    }
    return names;
}

// If the controller is disabled, only enablePid is updated; the other switches, the ranges and the
// parameters keep their previous content, so enablePid has to be looked at first.
void LevelStartDTSAdapter::SetupPid(const Dictionary &pidConfig, const std::string &gameMode) {
    pid.enablePid = PidData::Opt<bool>(pidConfig, "enabled", false);
    if (!pid.enablePid)
        return;
    pid.enableCascades = ReadPidSection(pidConfig, "cascadeGeneratorSettings", pid.cascadeHelpDataList);
    pid.enableHinder = ReadPidSection(pidConfig, "hinderSettings", pid.hinderDataList);
    pid.enableBlockInjection = ReadPidSection(pidConfig, "blockInjectionSettings", pid.blockInjectionDataList);
    pid.enableColorWeights = ReadPidSection(pidConfig, "colorWeightSettings", pid.colorWeightDataList);

    const Dictionary ofMode = DictionaryAt(DictionaryAt(pidConfig, "betaDistribution"), gameMode);
    // One dictionary supplies all four parameters; the two aren't merged. If the game mode's
    // dictionary holds only "alpha", beta becomes 1 even if "defaultConfig" has another beta.
    const Dictionary parameters = ofMode && !gameMode.empty() ? ofMode : DictionaryAt(pidConfig, "defaultConfig");
    LevelStartValues &values = GetResponse();
    values.alpha = PidData::Opt<float>(parameters, "alpha", 1);
    values.beta = PidData::Opt<float>(parameters, "beta", 1);
    values.kp = PidData::Opt<float>(parameters, "kp", 1);
    values.targetCompletion = PidData::Opt<float>(parameters, "targetCompletion", 0.8f);
}

void LevelStartDTSAdapter::Describe(TypeDescription<LevelStartDTSAdapter> type) {
    type.Base<AbstractDTSAdapter>()
        .Fields<&LevelStartDTSAdapter::avatarManagerType, &LevelStartDTSAdapter::dtsFunctionName>();
}
DESCRIBED_TYPE(LevelStartDTSAdapter, "Tarrowby.LevelStartDTSAdapter")

LevelStartDTSTuningAdapter::LevelStartDTSTuningAdapter() : dts(Services::Container().ResolveOpt<IDTSWrapper>()) {}

// Returns null if there is no usable answer for this level. An identifier that isn't a number
// compares unequal to any level, so it gives null too.
std::shared_ptr<MatchGame::TuningData> LevelStartDTSTuningAdapter::Apply(int32_t levelId) {
    LevelStartDTSAdapter *adapter = Enabled() ? GetAdapter() : nullptr;
    if (!adapter || !adapter->IsResponseValid() || TryParse<int64_t>(adapter->CurrentIdentifier()) != levelId)
        return nullptr;
    const LevelStartValues &values = adapter->GetResponse();
    // The record starts as a copy of pid, with its switches and ranges, so the assignments below
    // don't touch the adapter's own.
    const auto record = std::make_shared<MatchGame::LevelStartDTSTuningData>(adapter->Pid());
    record->id = "_default";
    record->moveCount = values.moveCountInt;
    record->chargeScale = values.chargeScaleFloat;
    record->alpha = values.alpha;
    record->beta = values.beta;
    record->kp = values.kp;
    record->targetCompletion = values.targetCompletion;
    // GetColorWeights throws for a board beyond MAX_BOARDS. A level with four boards therefore
    // gets a logged error and no colour weights, but still its moves, charge scale and controller
    // parameters.
    if (values.boardCount <= LevelStartValues::MAX_BOARDS) {
        for (int32_t board = 0; board < values.boardCount; board++)
            record->colorWeights.push_back(values.GetColorWeights(board));
    } else
        Services::GetLogger<LevelStartDTSTuningAdapter>().Error("Unable to parse ColorWeights from DTS response!");
    return record;
}

DESCRIBED_TYPE(TuningAdapterDefinitionOf<LevelStartDTSTuningAdapter>, "Tarrowby.LevelStartDTSTuningAdapterDefinition")

}
