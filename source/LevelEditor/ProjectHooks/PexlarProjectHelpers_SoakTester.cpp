/*
 * Connects the soak tester with the game: prepares the player, level, boosters and pets, uses
 * powers during a test, and fills the columns of the reports. The functions reach the game through
 * ServiceOf and mostly do nothing if a service is null. TryLevelMapping writes a path and a number
 * into the shared load info, which LoadLevelFuture and SetupLevelPayload read later, so the
 * mapping has to come first. Boosters and pets go into the BlindInit if one is given, and
 * otherwise into the player's own selection. Describe lists the hooks.
 */
#include "LevelEditor/ProjectHooks/PexlarProjectHelpers_SoakTester.h"

#include "BoardPowers/ManagerModules.h"
#include "BoardPowers/Modules/ChargingModule.h"
#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Desktop/PexlarConsoleLogger.h"
#include "Foundation/Format.h"
#include "Game/Configuration/GameConfig.h"
#include "Game/Configuration/LevelMappingConfig.h"
#include "Game/Configuration/Tuning/LevelDeltasConfig.h"
#include "Game/Levels/AssetServiceExtensions.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Levels/Sources/EventLevelMappingComponents.h"
#include "Game/LiveEvents/IslandStroll/BiscaneWalkQuestModel.h"
#include "Game/Pets/AvatarSupply.h"
#include "Game/Pets/IPetAvatarManager.h"
#include "Game/Pets/PetLevelSuggestionModule.h"
#include "Game/Player/Boosters.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/LevelUtil.h"
#include "Game/Player/SelectedBoosters.h"
#include "Game/Player/User.h"
#include "Game/Powers/BlindPowers.h"
#include "Game/Powers/GameStatePowerModule.h"
#include "Game/Powers/IPowerManagerService.h"
#include "Game/Tuning/CascadesTuningAdapters.h"
#include "Game/Tuning/DynamicColorWeightsTuningAdapter.h"
#include "Game/Tuning/EveryoneHardDeltaTuningAdapter.h"
#include "LevelEditor/Board/Checks/PexlarProjectHelpers_LevelEditing.h"
#include "LevelEditor/Board/Mechanics/BoardDefinitions.h"
#include "LevelEditor/Board/Weights.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Configuration/UserSettingsDefinition.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"
#include "LevelEditor/Files/ProjectPaths.h"
#include "LevelEditor/Plugins/Hooks.h"
#include "LevelEditor/ProjectHooks/PexlarProjectHelpers.h"
#include "LevelEditor/ProjectHooks/WendalSoakTesterDefinition.h"
#include "LevelEditor/Soak/LiveGestures.h"
#include "LevelEditor/Soak/PexlarIGBPanel.h"
#include "LevelEditor/Workbench/RunningGame.h"
#include "MatchGame/Levels/BlockGoal.h"
#include "MatchGame/Levels/LevelEvents.h"

#include <charconv>

namespace LevelEditor {

using namespace MatchGame;
using SoakHelpers = PexlarProjectHelpers_SoakTester;
using StatType = SoakGameStats::StatType;

// Null while no game runs.
template <typename T>
static T *ServiceOf() {
    // The result is also null if there is no workbench, so callers have to check it before use.
    PexlarConfig *const workbench = PexlarConfig::Instance();
    return workbench ? workbench->ResolveService<T>() : nullptr;
}

static const Tarrowby::LevelModel *ModelOf(const AbstractLevelDefinition *level) {
    return level ? level->GetModel<Tarrowby::LevelModel>() : nullptr;
}

// The number of a level on the map, such as 12 for "012" and "012-new"; 0 for all others, such as "1a" of an event.
static int32_t NumberIn(const std::string &path) {
    // The stem drops folders and the extension: "Levels/012-new.json" becomes "012-new".
    const std::string name = std::filesystem::path(path).stem();
    int32_t number = 0;
    // Reading stops at the first character that isn't a digit. For "012-new" that is the hyphen,
    // so the number is 12; for "1a" it is a letter, so the result is 0. Names without digits and
    // numbers too large for 32 bits set the error and give 0 as well.
    const auto [end, error] = std::from_chars(name.data(), name.data() + name.size(), number);
    const bool isWhole = end == name.data() + name.size() || *end == '-';
    // A leading minus is read as a sign, so "-5" would give -5; the maximum turns that into 0.
    return error == std::errc() && isWhole ? std::max(number, 0) : 0;
}

// --- Sessions and levels ---

// Makes this level the player's newest one: for good if the game is played on the screen, otherwise until ChosenLevel
// restores his progress.
static void SetUnlockedLevel(Tarrowby::User &user, int32_t level, bool overrideMax) {
    auto *const config = Norvex::Services::Config()->Get<Tarrowby::GameConfig>();
    if (!config)
        return;
    // The level's episode may not be released yet, so the limit is raised.
    if (overrideMax)
        config->SetMaxEpisodes(Tarrowby::LevelUtil::GetEpisodeFromLevel(level));
    // This has to follow the raising of the limit, because a level above MaxLevel is cut down to
    // it: with a maximum of 100, level 120 is stored as 100.
    user.StateData().Set("unlockedLevel", std::min(level, user.MaxLevel()));
}

// Sets the player's progress if the settings ask for a level above 0, then writes the
// circumstances of the test into the console. Either part works without the other, but without
// settings nothing happens.
void SoakHelpers::SoakSessionStart(Ref<SoakTesterDefinition> soakSettings,
                                   Ref<Norvex::PexlarConsoleLogger> consoleLogger) {
    if (!soakSettings)
        return;
    const auto *const own = dynamic_cast<const WendalSoakTesterDefinition *>(soakSettings.Get());
    auto *const user = ServiceOf<Tarrowby::User>();
    if (own && own->unlockedLevel > 0 && user) {
        // The progress is held by the user, by his current level and by the progression manager,
        // so all three are set to the same level.
        user->SetUnlockedLevel(own->unlockedLevel);
        user->CurrentLevel = own->unlockedLevel;
        user->GetComponent<Tarrowby::ILevelProgressionManager>()->SetUnlockedLevel(own->unlockedLevel);
    }
    if (!consoleLogger)
        return;
    const auto [environment, labels] = PexlarUtils::GetTavroInfo();
    // The returned line serves as the parent of the lines below, which builds a tree in the
    // console.
    const auto top = consoleLogger->NewLine("Tavro Environment: " + environment);
    consoleLogger->NewLine(std::string("Asset Loader Mode: ") + (PexlarUtils::IsManifestMode ? "Manifest" : "Database"),
                           top);
    const bool isDisabled = UserSettingsDefinition::Instance().disableConfigUpdates;
    const auto updates = consoleLogger->NewLine("Config Updates Disabled: " + ToText(isDisabled), top);
    // Without updates there are no labels to list, so the line above stays without children.
    if (isDisabled)
        return;
    // If there is no list of labels, one line says so. A list that exists but is empty adds no
    // line.
    for (const std::string &label : labels.value_or(std::vector<std::string>{"No Active Tavro Mods/ABTests"}))
        consoleLogger->NewLine(label, updates);
}

// Exchanges the level for the one that the live configuration assigns to its number. On each early
// return the load info stays as it was, so the level asked for is still the one to be played.
void SoakHelpers::TryLevelMapping(std::shared_ptr<SoakTesterLevelLoadInfo> levelLoadInfo) {
    const auto config = Norvex::Services::Config();
    const auto *const mapping = config ? config->Get<Tarrowby::LevelMappingConfig>() : nullptr;
    Norvex::TypedLogger &logger = Norvex::Services::GetLogger<SoakHelpers>();
    // 0 means that the file's name holds no number on the map, and then there is nothing to look
    // up.
    const int32_t number = NumberIn(levelLoadInfo->Name);
    if (number == 0)
        return logger.Error("Use master level naming convention for level mapping; level name: {0}",
                            levelLoadInfo->Name);
    if (!mapping)
        return;
    // The new path is of the same kind as the old one: that of a file in the project, or a name by which the game loads
    // levels.
    const std::string bundle = mapping->GetLevelBundleMapping(Tarrowby::WorldType::DEFAULT, ToText(number));
    const bool isFile = levelLoadInfo->FullPath.ends_with(".json");
    // For a file of the project, the mapping's result is taken as a GUID and turned into a path.
    // LoadLevelFuture turns it back into a GUID for loading.
    const std::string path = isFile ? PexlarAssetDatabase::GUIDToAssetPath(bundle) : bundle;
    if (path.empty())
        return logger.Error("Level mapping failed to find level asset for levelIdx {0} bundle {1}; using {2}", number,
                            bundle, levelLoadInfo->BundleName());
    // If the mapping leads to the same level, Number isn't set either. SetupLevelPayload then gets
    // the number from the level's container.
    if (path == levelLoadInfo->FullPath)
        return;
    levelLoadInfo->MappedFullPath = path;
    // SetupLevelPayload prefers this number to the one from the level's name.
    levelLoadInfo->Number = number;
}

// Returns the mode, moves and difficulty separated by tabs, such as "MoveCount:25" and
// "Difficulty:3" behind the mode. The text is empty if the file can't be loaded or its level has
// no LevelModel.
std::string SoakHelpers::GetLevelInfo(std::string levelPath) {
    const auto level = PexlarAssetDatabase::LoadAssetAtPath<AbstractLevelDefinition>(levelPath);
    const Tarrowby::LevelModel *const model = ModelOf(level.Get());
    return model
               ? Format("{0}\tMoveCount:{1}\tDifficulty:{2}", level->GameMode(), level->MoveCount(), model->difficulty)
               : "";
}

// The tuning is computed for the payload's current level, so SetupLevelPayload has to run before
// this. Without the two services, tuningData keeps its default. The level must not be null.
LevelPlayer::LevelInitData SoakHelpers::GetLevelInitData(Ref<AbstractLevelDefinition> level, Ref<PexlarConfig>) {
    LevelPlayer::LevelInitData data{.gameMode = level->GameMode()};
    auto *const tuning = ServiceOf<ILevelTuningManager>();
    auto *const payload = ServiceOf<Tarrowby::ILevelDataPayload>();
    if (tuning && payload)
        data.tuningData = tuning->Apply(payload->CurrentLevel());
    return data;
}

// Keeps the live configuration from changing the level: its changes are meant for the level that usually has this
// number.
static void LeaveAsDesigned(const AbstractLevelDefinition &level) {
    // Enters an empty change under the level's own identifier. If there is an entry for it
    // already, try_emplace leaves that as it is.
    if (auto *const deltas = Norvex::Services::Config()->Get<Tarrowby::LevelDeltasConfig>())
        deltas->DefaultProgressionLevelDeltas.try_emplace(level.Identifier(), level.Identifier(), Value());
}

// Makes the level the first one of the current BiscaneWalk. Returns false if no BiscaneWalk is going on.
static bool TryPutIntoWalk(const std::string &levelName) {
    // Each link may be missing: the event manager, an event of this type, or its mapping
    // component. In all these cases nothing is changed and the result is false.
    const auto *const events = ServiceOf<Norvex::IEventModelManager>();
    const auto *const walk = events ? events->GetFirstEventByType<Tarrowby::BiscaneWalkQuestModel>() : nullptr;
    auto *const levels = walk ? walk->GetComponent<Tarrowby::EventLevelMappingComponent>() : nullptr;
    // A BiscaneWalk finds levels by the names under which they are delivered, so a name given by the designers is
    // converted.
    auto &designed = PexlarProjectHelpers::PatternMatcherMasterBW();
    // The level takes place 1, the number that SetupLevelPayload uses for levels of a walk. A name
    // that matches with episode 3, level 5 and no suffix becomes "bw3_5"; other names are passed
    // on unchanged.
    if (levels)
        levels->SetLevelMapping(1, designed.Match(levelName, true)
                                       ? "bw" + designed.Episode() + "_" + designed.LevelNum() + designed.Suffix()
                                       : levelName);
    return levels;
}

// Makes the game believe that the player has reached this level. First the number is worked out,
// then the progression is switched and the progress set, and at last the payload is filled.
// Without the services, or for another type of level, nothing is changed.
void SoakHelpers::SetupLevelPayload(Ref<AbstractLevelDefinition> level, std::shared_ptr<const PlayConfig> playConfig) {
    auto *const payload = ServiceOf<Tarrowby::ILevelDataPayload>();
    auto *const user = ServiceOf<Tarrowby::User>();
    auto *const own = dynamic_cast<Tarrowby::LevelDefinition *>(level.Get());
    if (!payload || !user || !own)
        return;
    // A number from TryLevelMapping comes first. Without one, it is derived from the level's
    // container below.
    int32_t number = playConfig->levelLoadInfo ? playConfig->levelLoadInfo->Number : 0;
    bool isOnWalk = false;
    if (number <= 0) {
        const PexlarProjectHelpers::LevelContainerInfo place = PexlarProjectHelpers::GetLevelContainer(own, true);
        isOnWalk = place.isBiscaneWalk && TryPutIntoWalk(own->Name());
        // Levels of a walk get number 1, in line with the place that TryPutIntoWalk fills.
        number = place.isBiscaneWalk ? 1 : place.levelIdx;
    }
    // If the mapping was asked for, the level is meant to be played as the live configuration has
    // it, so its changes stay in force.
    if (!isOnWalk && !playConfig->tryLevelMapping)
        LeaveAsDesigned(*own);
    using Tarrowby::WorldType;
    auto &progression = *user->GetComponent<Tarrowby::ILevelProgressionManager>();
    // Only games on the screen need a transition.
    progression.SwitchModel(isOnWalk ? WorldType::BISCANE_WALK : WorldType::DEFAULT, !playConfig->IsLive(),
                            playConfig->IsLive());
    // A level without a number is played under that of the player's newest level, and his progress
    // stays as it is.
    if (number <= 0)
        number = user->UnlockedLevel();
    // The numbers of a walk's levels say nothing about the player's progress on the map.
    else if (!isOnWalk)
        SetUnlockedLevel(*user, number, playConfig->IsBlindMode());
    // Has to come first, as it would otherwise discard what is set below.
    payload->Reset();
    payload->SetCurrentLevel(number);
    payload->SetLevelDefinition(own);
    // Without an active board no goals are set, and the payload keeps what Reset has left.
    if (const Ref<BoardStateDefinition> board = own->ActiveBoardState())
        payload->SetBlockGoalSet(board->CreateBlockGoalSet());
    // Sent last, so that whoever handles the event finds the payload complete.
    if (playConfig->IsLive())
        Norvex::Services::Event()->Dispatch<LevelDefinitionSetEvent>();
}

// Prepares an adapter according to its concrete type; other types are left alone. The callback is
// called in each case, even for a null adapter.
void SoakHelpers::SetupTuningAdaptor(ILevelTuningAdapter *adapter, std::shared_ptr<TuningAdaptorInfo> soakAdaptorInfo,
                                     LevelPlayer::TuningCallback OnTuningAdapterSetup) {
    const bool isOn = adapter && adapter->Enabled();
    // The overrides are also written if the adapter is off, so that none are left over from an
    // earlier setup.
    if (auto *const colors = dynamic_cast<Tarrowby::DynamicColorWeightsTuningAdapter *>(adapter)) {
        colors->overrides.ENABLE_OVERRIDES = isOn;
        colors->overrides.ATTEMPT_OVERRIDE = colors->overrides.TIMEGAP_OVERRIDE = -1;
        // The strength counts only if the adapter is on and there is information for it. Otherwise
        // the ratio is 0.
        colors->overrides.RATIO_OVERRIDE = isOn && soakAdaptorInfo ? soakAdaptorInfo->strength : 0;
    } else if (auto *const moves = dynamic_cast<Tarrowby::EveryoneHardDeltaTuningAdapter *>(adapter)) {
        const auto *const config = Norvex::Services::Config()->Get<Tarrowby::EveryoneHardDeltaConfig>();
        // Only the first entry of the configuration is used. If it is missing or has no beforeEoc,
        // the time difference becomes 0.
        const auto *const first = config && !config->configSet.empty() ? &config->configSet.front() : nullptr;
        moves->overrides.ENABLE_OVERRIDES = isOn;
        moves->overrides.TIMEDIFF_OVERRIDE = isOn && first && first->beforeEoc ? first->beforeEoc->tier1Period : 0;
    } else if (dynamic_cast<Tarrowby::CascadesGeneratorTuningAdapter *>(adapter)) {
        // There are no overrides for this type, so the entries of the game's configuration are
        // enabled directly.
        if (auto *const cascades = Norvex::Services::Config()->Get<Tarrowby::CascadesGeneratorConfig>()) {
            for (Tarrowby::CascadesGeneratorEntry &entry : cascades->configSet)
                entry.enabled = true;
        }
    }
    if (OnTuningAdapterSetup)
        OnTuningAdapterSetup({});
}

void SoakHelpers::ValidateSimulator(Simulator *simulator, std::shared_ptr<PexlarError> validateResult) {
    // Has the check below write its findings into validateResult.
    std::shared_ptr<PexlarError> &current = PexlarProjectHelpers::VALIDATOR_RESULTS();
    // Remembers the check that is running, to put it back at the end. If validateResult is null,
    // the findings go into that running check.
    const std::shared_ptr<PexlarError> before = std::exchange(current, validateResult ? validateResult : current);
    const BlockGoalSet *const goals = simulator->GetBlockGoalSet();
    const auto *const payload = ServiceOf<Tarrowby::ILevelDataPayload>();
    // The last argument of the check below depends on this limit. With 50, it is false at level 49
    // and true from level 50 on. A negative limit or a missing payload makes it false as well.
    const int32_t rareColorFrom = HouseRules::Current().boards.rareColorFromLevel;
    PexlarProjectHelpers_LevelEditing::ValidateColorFactoryTunings(
        simulator->Board().ColorFactory(), goals ? *goals : BlockGoalSet(),
        Format("SoakTestBoardB{0}", simulator->BoardIndex()),
        payload && rareColorFrom >= 0 && payload->CurrentLevel() >= rareColorFrom);
    // Puts the earlier result back, so that a check around this one goes on writing into its own.
    current = before;
}

void SoakHelpers::LoadLevelFuture(std::shared_ptr<SoakTesterLevelLoadInfo> levelLoadInfo,
                                  std::function<void(const Ref<AbstractLevelDefinition> &)> onLevelLoaded) {
    // This is the path of a file in the project, or a name by which the game loads the level.
    const std::string path = levelLoadInfo->FinalPath();
    // A path in the project has to become a GUID first, while the other names are passed on as
    // they are. The level arrives through the callback, which is copied into the handler since
    // loading may end after this call. If there is no level, the callback isn't called.
    Tarrowby::AssetServiceExtensions::LoadLevelDefinition<Tarrowby::LevelDefinition>(
        path.ends_with(".json") ? PexlarAssetDatabase::AssetPathToGUID(path) : path)
        ->WithValue([onLevelLoaded](const Ref<Tarrowby::LevelDefinition> &level) {
            if (onLevelLoaded && level)
                onLevelLoaded(level);
        });
}

void SoakHelpers::DeactivateEvent(Norvex::IEventModel *eventModel) {
    if (auto *const timeboxes = ServiceOf<Norvex::ITimeboxService>())
        timeboxes->RemoveEvent(eventModel->Id());
}

// A missing or disabled scenario gives 0, and so does a negative number.
int32_t SoakHelpers::GetExtraMovesDB(std::shared_ptr<SessionScenario> scenario) {
    return scenario && scenario->enabled ? std::max(scenario->extraMovesDB, 0) : 0;
}

// Uses just the moves left and the configured bonus: 5 moves at 1000 points each give 5000.
// Without a configuration the score is 0.
int32_t SoakHelpers::CalculateMovesLeftScore(int32_t movesLeft, float, int32_t, float) {
    const PexlarConfigSoakTester *const config = PexlarConfigSoakTester::Current();
    return config ? movesLeft * config->soakTesterSetup.bonusScorePerRemainingMove : 0;
}

// --- Boosters, pets and powers ---

static void UseBooster(Simulator &board, const PreGameBoosterInfo &booster, const std::string &inputName) {
    static constexpr std::string_view context = "PexlarProjectHelpers.AddPregameBoosters()";
    // Boosters that bring moves need no input on the board: with 20 moves left and a booster of 5,
    // the count becomes 25.
    if (const int32_t moves = Tarrowby::Boosters::MovesOf(booster.itemId))
        return board.SetCurrentMoveCount(board.CurrentMoveCount() + moves);
    // Takes the first input that holds a whole number and whose type has the given name. If none
    // fits, the board stays as it is.
    for (const std::unique_ptr<MatchGame::Input> &input : board.Inputs()) {
        auto *const numbered = dynamic_cast<InputOf<int32_t> *>(input.get());
        if (!numbered || Type::OfObject(*input).Name() != inputName)
            continue;
        numbered->SetValue(booster.count);
        numbered->context = context;
        // Resolved at once, so that the next booster meets the board as this one has left it.
        board.Resolve(context, &board.CountingQueue());
        return;
    }
}

// Gives the player these boosters, as if he had bought them and chosen them on the card before the level.
static void ChooseBoosters(const std::vector<PreGameBoosterInfo> &boosters) {
    const auto *const user = ServiceOf<Tarrowby::User>();
    if (!user)
        return;
    const auto *const selected = user->GetComponent<Tarrowby::SelectedBoosters>();
    // Clears the earlier choice, so that boosters of the last test aren't used again.
    selected->Reset();
    for (const PreGameBoosterInfo &booster : boosters) {
        // Disabled boosters become null here and are skipped together with those that the
        // inventory doesn't have.
        Tarrowby::IBooster *const owned =
            booster.enabled ? user->GetComponent<Tarrowby::Inventory>()->Boosters()[booster.itemId] : nullptr;
        if (!owned)
            continue;
        owned->Add(booster.count);
        // Adds to the count instead of replacing it, so a booster listed twice, with 1 and 2, is
        // selected 3 times.
        selected->SetCount(booster.itemId, selected->GetCount(booster.itemId) + booster.count);
    }
}

// Without a BlindInit the boosters go into the player's inventory and selection. Otherwise they
// are collected here and used on the board later, through a callback.
void SoakHelpers::AddPregameBoosters(BlindInit games, std::vector<PreGameBoosterInfo> boosters, Ref<PexlarConfig>) {
    if (!games)
        return ChooseBoosters(boosters);
    const PexlarConfigSoakTester *const config = PexlarConfigSoakTester::Current();
    if (!config)
        return;
    struct Use {
        PreGameBoosterInfo booster;
        std::string input;
    };
    std::vector<Use> uses;
    // The boosters are used in the game's order, whatever their order in the list.
    for (const std::string &name : Tarrowby::Boosters::PreGameBoosters()) {
        // If a booster is listed twice, the first entry decides, even if it is the disabled one.
        const auto found = std::ranges::find(boosters, name, &PreGameBoosterInfo::itemId);
        if (found == boosters.end() || !found->enabled)
            continue;
        const auto &inputs = config->soakTesterSetup.powersBoosterSetup.boosterInputMap;
        const auto input = std::ranges::find(
            inputs, name, &PexlarConfigSoakTester::PowersAndBoosterInfo::BoosterInputInfo::boosterName);
        // Boosters without an entry in the map are kept with an empty input name, because
        // UseBooster needs no input for those that bring moves.
        uses.push_back({*found, input == inputs.end() ? "" : input->boosterInput});
    }
    // The list is copied into the callback, which is called after this function has ended.
    games->addPreGameBoosters = [uses](Simulator &board) {
        for (const Use &use : uses)
            UseBooster(board, use.booster, use.input);
    };
}

// Returns the pet at the head of the ranking, or null if no pet is suggested.
static Ref<Tarrowby::PetDefinition> BestPetFor(const IBoardRankable::BlockerSet &blockers, const BlockGoalSet &goals) {
    std::vector<Tarrowby::PetLevelSuggestionModule::Ranking> ranking;
    Tarrowby::PetLevelSuggestionModule::GetAllSuggested(ranking, blockers, goals, Tarrowby::GamePowers());
    return ranking.empty() ? nullptr : ranking.front().pet;
}

// Combines the blockers of the level with the goals of its active board. Without an active board
// there is no suggestion, and the result is null.
Ref<Tarrowby::PetDefinition> SoakHelpers::GetCalculatedSuggestedPet(const Tarrowby::LevelDefinition &level) {
    const Ref<BoardStateDefinition> board = level.ActiveBoardState();
    return board ? BestPetFor(PexlarProjectHelpers_LevelEditing::GetBlockerCounts(level), board->blockGoalSet)
                 : nullptr;
}

// Turns the list of powers into names of pets, in the same order. Disabled entries drop out, and
// the entry for the suggested pet is replaced by a real name. AddPowers uses these names with and
// without a screen.
static std::vector<std::string> PetsOf(const std::vector<PowersInfo> &powers, const AbstractLevelDefinition *level) {
    std::vector<std::string> names;
    for (const PowersInfo &power : powers) {
        if (!power.enabled)
            continue;
        if (power.itemId != PowersInfo::SUGGESTED_POWER) {
            names.push_back(power.itemId);
            continue;
        }
        const auto *const own = dynamic_cast<const Tarrowby::LevelDefinition *>(level);
        if (!own)
            continue;
        // The designer's choice comes first, and its first name is taken. Only if there is none is
        // the best pet calculated.
        const std::vector<std::string> &wanted = own->modelPrototype.petsOverride;
        const Ref<Tarrowby::PetDefinition> best =
            wanted.empty() ? SoakHelpers::GetCalculatedSuggestedPet(*own) : Ref<Tarrowby::PetDefinition>();
        const std::string name = !wanted.empty() ? wanted.front() : best ? best->Name() : "";
        // If nothing can be suggested, the entry is left out, so the level is played with fewer
        // pets.
        if (name.empty())
            continue;
        names.push_back(name);
        if (PexlarConfig *const workbench = PexlarConfig::Instance())
            workbench->ShowNotifyAutohide("Setting suggested pet: " + name, 5);
    }
    return names;
}

static void ChoosePets(const std::vector<std::string> &names) {
    const auto *const pets = ServiceOf<Tarrowby::IPetAvatarManager>();
    auto *const selection = pets ? pets->GetModule<Tarrowby::SelectionModule>() : nullptr;
    if (!selection) {
        if (PexlarConfig *const workbench = PexlarConfig::Instance())
            workbench->ShowNotifyAutohide("Can't resolve AvatarManager");
        return;
    }
    // The earlier choice is cleared once, before the loop, so that several pets can be selected
    // together.
    selection->DeselectAll();
    // The outer loop goes over the names, so pets are selected in the order of the list and not in
    // that of the supplies. A name that no pet has selects nothing.
    for (const std::string &name : names) {
        for (const Ref<BoardPowers::SupplyDefinition> &supply : Tarrowby::GamePowers().SupplyDefinitions()) {
            const auto *const pet = dynamic_cast<const Tarrowby::AvatarSupplyDefinition *>(supply.Get());
            if (pet && pet->avatar && pet->avatar->Name() == name)
                selection->SelectAvatar(pet->avatar);
        }
    }
}

// Without a BlindInit the pets are selected for the player. Otherwise they become companions of
// the games that run without him.
void SoakHelpers::AddPowers(std::vector<PowersInfo> powers, Ref<AbstractLevelDefinition> level, Ref<PexlarConfig>,
                            BlindInit games) {
    const std::vector<std::string> names = PetsOf(powers, level.Get());
    if (!games)
        return ChoosePets(names);
    std::vector<std::shared_ptr<const Tarrowby::BlindPower>> pets;
    for (const std::string &name : names) {
        // Each name is tried by itself, so that one unknown name doesn't cost the other pets.
        try {
            pets.push_back(
                std::make_shared<Tarrowby::BlindPower>(Tarrowby::FindPetSupply(name), Tarrowby::GamePowers()));
        } catch (const ArgumentError &) {
            // Skips a name that no pet has.
        }
    }
    // If no pet was found, the companions stay as they are.
    if (!pets.empty())
        games->companions = Tarrowby::BlindPower::CompanionsOf(std::move(pets));
}

// Lists the names by which ChoosePets recognises the pets. A text given as prepend comes first,
// ahead of the real names. Supplies without an avatar are left out.
std::vector<std::string> SoakHelpers::AvailablePowers(std::string prepend) {
    std::vector<std::string> names;
    if (!prepend.empty())
        names.push_back(std::move(prepend));
    for (const Ref<BoardPowers::SupplyDefinition> &supply : Tarrowby::GamePowers().SupplyDefinitions()) {
        const auto *const pet = dynamic_cast<const Tarrowby::AvatarSupplyDefinition *>(supply.Get());
        if (pet && pet->avatar)
            names.push_back(pet->avatar->Name());
    }
    return names;
}

// Returns null both if the service is missing and if it has no manager.
static BoardPowers::IPowerManager *PowersOnBoard() {
    const auto *const powers = ServiceOf<Tarrowby::IPowerManagerService>();
    return powers ? powers->Manager() : nullptr;
}

// Prepares the powers for a new game. Without active powers nothing is reset, and the registry
// keeps its content.
void SoakHelpers::SetupPowersConsumer(SoakGameStats *gameStats, Ref<PexlarConfig>) {
    const BoardPowers::IPowerManager *const manager = PowersOnBoard();
    if (!manager || manager->ActivePowers().empty())
        return;
    // This is done even if there are no statistics to fill.
    if (auto *const state = manager->Modules().GetModule<Tarrowby::TarrowbyGameStatePowerModule>())
        state->Reset();
    if (!gameStats)
        return;
    gameStats->powersRegistry.clear();
    // Numbers the powers from 0 in their order: three different names get 0, 1 and 2. A repeated
    // name keeps its first number and leaves no gap, since the next number is the registry's size.
    for (const BoardPowers::IActionablePower *power : manager->ActivePowers())
        gameStats->powersRegistry.try_emplace(power->Name(), static_cast<int32_t>(gameStats->powersRegistry.size()));
}

// Lets the module use a power if one is ready, counts it, and calls the one handler that fits the
// outcome. Without a manager or module the outcome is None. The handlers must not be null, but
// each callback in them may be empty.
void SoakHelpers::TryConsumePower(SoakGameStats *gameStats, LevelPlayer::PowerStatusHandlers *handlers) {
    using BoardPowers::PowerStatus;
    const BoardPowers::IPowerManager *const manager = PowersOnBoard();
    auto *const player = manager ? manager->Modules().GetModule<BoardPowers::SoakTesterModule>() : nullptr;
    std::string power;
    // UsePowerIfAble writes the name of the power into the text. The name stays empty if there is
    // no module.
    const PowerStatus status = player ? player->UsePowerIfAble(power) : PowerStatus::None;
    if (gameStats)
        gameStats->CountPower(power);
    const auto tell = [](const auto &callback, const auto &...arguments) {
        if (callback)
            callback(arguments...);
    };
    // Fired passes on the power's name. None calls OnNone, and any other status calls OnActive.
    if (status == PowerStatus::Fired)
        tell(handlers->OnFire, power);
    else
        tell(status == PowerStatus::None ? handlers->OnNone : handlers->OnActive);
}

// Charges the powers that have a charging module and belong to an avatar. Others are skipped, and
// without a manager the loop runs over an empty list.
void SoakHelpers::ChargePowers() {
    const BoardPowers::IPowerManager *const manager = PowersOnBoard();
    for (BoardPowers::IActionablePower *const power :
         manager ? manager->ActivePowers() : std::vector<BoardPowers::IActionablePower *>()) {
        auto *const charging = power->Modules().GetModule<BoardPowers::ChargingModule>();
        if (charging && Tarrowby::AvatarSupply::AvatarOf(*power))
            charging->Recharge(0.99F);
    }
}

void SoakHelpers::DeactivateActivePowers() {
    if (BoardPowers::IPowerManager *const manager = PowersOnBoard())
        manager->DeactivateActivePowers();
}

// Writes the target into the first input of this type and name. The type of the cells matters as
// well: a single cell and a pair need different inputs. Nothing is resolved here; the caller has
// to start the move. Returns false if no input fits, and then nothing has changed.
template <typename Cells>
static bool SetTarget(Simulator &board, std::string_view inputName, const Cells &cells) {
    for (const std::unique_ptr<MatchGame::Input> &input : board.Inputs()) {
        auto *const own = dynamic_cast<InputOf<Cells> *>(input.get());
        if (!own || Type::OfObject(*input).Name() != inputName)
            continue;
        own->SetValue(cells);
        own->context = std::is_same_v<Cells, Vector2Int> ? "PexlarProjectHelpers.HandleGestureDetection()[0]"
                                                         : "PexlarProjectHelpers.HandleGestureDetection()[1]";
        return true;
    }
    return false;
}

// Creates one gesture for each booster in the panel. The result is empty if there is no panel or
// the level has no LevelModel.
LiveGame::Gestures SoakHelpers::AddIngameBoosters(LevelPlayer *player, const PlayConfig *playConfig,
                                                  Simulator *simulator,
                                                  const LiveGame::HandleGestureDelegate *handleGesture,
                                                  Ref<PexlarConfig>) {
    LiveGame::Gestures gestures;
    const Tarrowby::LevelModel *const model = ModelOf(playConfig->levelDef.Get());
    if (!playConfig->igbPanel || !model)
        return gestures;
    using Info = PexlarIGBPanel::IGBInfo;
    // The gestures copy the booster's entry, so they can be used after the loop. The player,
    // configuration, simulator and gesture handler are copied as pointers, so these objects have
    // to live as long as the gestures.
    for (const Info &booster : playConfig->igbPanel->InitializePanel(model->boosters)) {
        // Uses the booster if it is selected. While the game ignores gestures, no target may be set, or the booster
        // would act with the next move.
        const auto use = [=](const auto &target, const DualVector2 &cells) {
            // All gestures exist side by side, so each compares the selected booster with its own
            // when it is made.
            const Info *const chosen = playConfig->igbPanel->SelectedBooster();
            // SetTarget stands last because it changes the board's input: it is reached only if
            // the booster is selected and the game takes gestures.
            if (chosen && chosen->boosterName == booster.boosterName && player->Live()->TakesGestures() &&
                SetTarget(*simulator, booster.inputTypeName, target))
                handleGesture->delegateAction(cells, booster.boosterName);
        };
        using enum PexlarConfigSoakTester::SoakTesterInfo::GestureTypes;
        // A double tap names one cell, which is passed on twice as a pair: a tap on (2, 3) gives
        // (2, 3) and (2, 3). The other types of gesture deliver two cells from the start.
        if (booster.gestureTypeName == DoubleTapGesture)
            gestures.push_back(CreateLiveDoubleTapGesture([=](const Vector2Int &cell) { use(cell, {cell, cell}); }));
        else
            gestures.push_back(CreateLivePairGesture([=](const DualVector2 &cells) { use(cells, cells); }));
    }
    return gestures;
}

// --- Reports ---

void SoakHelpers::SetupCustomSummaryHeader(SoakColumns::SummaryDB *summaryDB) {
    // The columns are added once; if there are some already, the list is left alone.
    SoakColumns::Columns &columns = (*summaryDB)[SoakTesterDefinition::SessionType::Custom1];
    if (!columns.empty())
        return;
    using enum DataTableItem::ColType;
    // The key has to be the same text under which InjectCustomSummaryData stores the value, or the
    // column finds no data.
    const auto add = [&](std::string header, std::string key, std::string tooltip) {
        columns.push_back({.headerStr = std::move(header),
                           .dataType = GenericString,
                           .dataTag = std::move(key),
                           .tooltip = std::move(tooltip)});
    };
    add("Stage #", "stageNum", "The island that the level belongs to");
    // Has a type of its own instead of a key, so InjectCustomSummaryData writes nothing for it.
    columns.push_back({.headerStr = "Level", .dataType = LevelName, .tooltip = "The name of its file"});
    add("New Extreme + Hard Indicator", "indicator", "What the map says: N is normal, H hard, and E extremely hard");
    add("Difficulty", "difficulty", "What the designer has in mind");
    add("Mode", "gameMode", "The game mode that it is played in");
    add("Type", "style", "The tags that the designer has chosen");
    add("Recipe Item", "recipeItem", "Stays empty: levels have no recipes");
    add("Background", "background", "The picture behind the board");
    // There are columns for four goals. The data of a level with five also holds "goal5", for
    // which no column is added here.
    for (const char goal : {'1', '2', '3', '4'})
        add(std::string("Goal") + goal, std::string("goal") + goal, "What is to be collected, and how many");
    add("Blockers", "blockersBoard", "What stands on the board from the start");
    add("Spawnable Blocker", "blockersSpawned", "What spawners bring later");
    add("Moves", "moves", "As the level was designed");
    for (const char star : {'1', '2', '3'})
        add(std::string("Score") + star, std::string("score") + star, "Points that this star takes");
    add("# Colors", "numColors", "So many colours fall");
    add("RcwInfo", "rcwInfo", "How the colours follow the player");
    // Each entry becomes six columns, one per colour. The keys are the ones that AddColors writes.
    const std::tuple<std::string, std::string, std::string> shares[] = {
        {"Color ", "spawnColorPct", "So many pieces in a hundred have this colour"},
        {"Easy ", "spawnEasyColorPct", "The same where the difficulty helps the player"}};
    for (const auto &[title, key, tooltip] : shares) {
        // Starts at 0 for each entry, so the order of the names has to follow the numbers of the
        // colours: "Lemon" stands third and gets "spawnColorPct2".
        int32_t variant = 0;
        for (const std::string_view color : {"Strawberry", "Blueberry", "Lemon", "Pistachio", "Apricot", "Plum"})
            add(title + std::string(color), key + ToText(variant++), tooltip);
    }
    add("Recommended Pet", "pet", "Who helps most; with a star where the designer has chosen");
}

// Adds the lowest and the highest win rate that the level should have.
static void AddWinRateBand(const SoakSession &session, const Tarrowby::LevelModel &model, SoakCachedData &data) {
    const PexlarConfigSoakTester *const config = PexlarConfigSoakTester::Current();
    if (!config)
        return;
    // Uses the final path, so after a mapping the number is that of the level actually played.
    const int32_t number = NumberIn(session.curLevelInfo.FinalPath());
    const auto &bands = config->soakTesterSetup.winRateBands;
    // The first band that fits wins, so their order matters. A negative lastLevel or
    // difficultyIndicator matches everything. With bands up to 50 and without a limit, in this
    // order, level 30 takes the first and level 80 the second. A level without a number fits only
    // bands without a limit.
    const auto band = std::ranges::find_if(bands, [&](const auto &each) {
        return (each.lastLevel < 0 || (number > 0 && number <= each.lastLevel)) &&
               (each.difficultyIndicator < 0 || each.difficultyIndicator == model.difficultyIndicator);
    });
    if (band == bands.end())
        return;
    data[SoakColumns::lowestWinRate] = band->lowest;
    data[SoakColumns::highestWinRate] = band->highest;
}

// Adds the percentage of each colour among new pieces: once for the usual weights, and once for the dynamic weights,
// which make the level easier.
static void AddColors(const BoardStateDefinition &state, SoakCachedData &data) {
    // Only this kind of factory has weights to show. For any other, the colour columns stay empty.
    const auto *const factory =
        dynamic_cast<const BlockModelFactoryDefinitionOf<RandomBlockModelFactory> *>(state.colorFactory.Get());
    if (!factory)
        return;
    const Weights::Totals totals = *Weights::TotalsOf(factory);
    for (const RandomBlockModelFactory::BlockWeight &entry : factory->prototype.blocks) {
        const std::optional<int32_t> color = PexlarProjectHelpers_LevelEditing::ColorOf(entry.block);
        // Blocks without a colour and disabled ones get no percentage. The test of the total also
        // prevents a division by zero.
        if (!color || !entry.block.enabled || totals.weight <= 0)
            continue;
        // A weight of 30 in a total of 120 gives 25.
        const float share = static_cast<float>(entry.weight) * 100 / static_cast<float>(totals.weight);
        data["spawnColorPct" + ToText(*color)] = share;
        // Without dynamic weights, the percentage stays the same when the level is made easier.
        data["spawnEasyColorPct" + ToText(*color)] =
            totals.dynamicWeight > 0
                ? static_cast<float>(entry.dynamicWeight) * 100 / static_cast<float>(totals.dynamicWeight)
                : share;
    }
}

// Returns false if the board has no count for this goal, so such a goal gets no star.
static bool HasOtherCount(const PexlarProjectHelpers_LevelEditing::GoalCounts &onBoard, const std::string &goal,
                          int32_t count) {
    const auto found = onBoard.find(goal);
    return found != onBoard.end() && found->second != count;
}

// Fills the values for the columns of SetupCustomSummaryHeader. The band of win rates is added for
// every level of this type, whereas the description of the level follows only if no moves were
// made in the session.
void SoakHelpers::InjectCustomSummaryData(SoakSession *session, std::shared_ptr<SoakCachedData> summaryData) {
    const auto *const level = dynamic_cast<const Tarrowby::LevelDefinition *>(session->curLevelDef.Get());
    if (!level)
        return;
    SoakCachedData &data = *summaryData;
    const Tarrowby::LevelModel &model = level->modelPrototype;
    AddWinRateBand(*session, model, data);
    // The columns below only exist for tests that don't play.
    if (session->GetSessionStat(StatType::MOVES_MADE, AggregatableStats::AggregateType::Total) > 0)
        return;
    const Ref<BoardStateDefinition> active = level->ActiveBoardState();
    // If no board is active, a single board beside the level can stand in. Without either, an
    // error is logged and the columns stay empty.
    const Ref<BoardStateDefinition> state = active ? active : BoardDefinitions::OnlyBoardBeside(*level);
    if (!state) {
        Norvex::Services::GetLogger<SoakHelpers>().Error("No board set for level: " + level->Name());
        return;
    }
    static constexpr std::string_view indicators[] = {"0:N", "1:H", "2:E"};
    static constexpr std::string_view difficulties[] = {"0:Easy", "1:Medium1", "2:Medium2", "3:Hard", "4:Extreme"};
    // An index outside the list gives an empty text: for the difficulty, 4 is "4:Extreme" and 5 is
    // "".
    const auto nameIn = [](std::span<const std::string_view> names, int32_t index) {
        return std::string(index >= 0 && index < std::ssize(names) ? names[size_t(index)] : "");
    };
    // An empty set gives an empty text rather than a pair of brackets; "a" and "b" give "[a, b]".
    const auto listed = [](const NameSet &names) {
        const std::vector<std::string> all(names.begin(), names.end());
        return all.empty() ? "" : "[" + Join(", ", all) + "]";
    };
    const PexlarProjectHelpers::LevelContainerInfo container = PexlarProjectHelpers::GetLevelContainer(level, true);
    data["stageNum"] = container.HasData() ? container.containerName : "N/A";
    data["indicator"] = nameIn(indicators, model.difficultyIndicator);
    data["difficulty"] = nameIn(difficulties, model.difficulty);
    data["gameMode"] = model.gameMode;
    data["style"] = "[" + Join(", ", level->levelTypeTags) + "]";
    // The name of the background is derived from the container, such as "background_12" for "12".
    // Levels of a walk, and those without a container, have none.
    const bool hasBackground = container.HasData() && !container.isBiscaneWalk;
    data["background"] = hasBackground ? "background_" + container.containerName : "<None>";
    // The definitions are prepared already. Preparing them again would disturb games of this level that may be running.
    const auto board = state->CreateBoardModel(0, nullptr, true);
    int32_t number = 0;
    // The keys count from 1, as the column headers do. The value holds the name and count: a goal
    // of 12 pretzels on a board with 8 becomes "Pretzel0*, 12".
    for (const BlockGoal &goal : state->blockGoalSet.Goals()) {
        const std::string name = goal.blockDetector ? goal.blockDetector->Name() : "";
        // A star marks a goal that asks for another number of pretzels than the board has: some still have to appear.
        const bool isMarked =
            name == PexlarProjectHelpers::BLOCK_GOAL_PRETZEL &&
            HasOtherCount(PexlarProjectHelpers_LevelEditing::GetBoardGoalCounts(*state, board.get()), name, goal.count);
        data["goal" + ToText(++number)] = name + (isMarked ? "*" : "") + ", " + ToText(goal.count);
    }
    NameSet onBoard, spawned;
    PexlarProjectHelpers_LevelEditing::VariantSet colors;
    PexlarProjectHelpers_LevelEditing::GetBoardBlocks(board.get(), onBoard, true);
    // Fills two sets in one call: the blocks that spawners bring, and the colours, whose number is
    // stored below.
    PexlarProjectHelpers_LevelEditing::GetSpawnerBlocks(*level, spawned, colors);
    data["blockersBoard"] = listed(onBoard);
    data["blockersSpawned"] = listed(spawned);
    AddColors(*state, data);
    data["numColors"] = static_cast<int32_t>(colors.size());
    data["moves"] = model.movesLeft;
    // The index starts at 0 but the keys at 1, so the first score is stored as "score1".
    for (size_t star = 0; star < model.scores.size(); ++star)
        data["score" + ToText(star + 1)] = model.scores[star];
    data["rcwInfo"] = state->runtimeColorInfo.ToString();
    // The designer's choice is marked with a star and spares the calculation below.
    if (!model.petsOverride.empty()) {
        data["pet"] = model.petsOverride.front() + "*";
        return;
    }
    // The blockers are counted by name on the board created above, so two blocks of the same name
    // give a count of 2. The ranking also needs the goals.
    IBoardRankable::BlockerSet blockers;
    board->ForEachBlock([&](const BlockModel &block) { ++blockers[block.name]; });
    const Ref<Tarrowby::PetDefinition> pet = BestPetFor(blockers, state->blockGoalSet);
    data["pet"] = pet ? pet->Name() : "";
}

// Returns the inputs as texts in a fixed order: win rate, difficulty, game mode, number of
// colours, number of goals, and three marks for certain blocks. They carry no names, so a change
// of the order changes what each one means. Without an active board the list is empty.
std::vector<std::string> SoakHelpers::GetWinRatePredictionModelInputs(SoakSession *session) {
    const auto *const level = dynamic_cast<const Tarrowby::LevelDefinition *>(session->curLevelDef.Get());
    const Ref<BoardStateDefinition> state = level ? level->ActiveBoardState() : Ref<BoardStateDefinition>();
    if (!state)
        return {};
    static constexpr std::string_view modes[] = {"Decorating", "Ingredient", "Waffle"};
    const Tarrowby::LevelModel &model = level->modelPrototype;
    // The mode is passed as its place in the list, so "Ingredient" gives 1. An unknown mode gives
    // -1.
    const auto mode = std::ranges::find(modes, model.gameMode);
    NameSet onBoard, spawned;
    PexlarProjectHelpers_LevelEditing::VariantSet colors;
    const auto board = state->CreateBoardModel(0, nullptr, true);
    PexlarProjectHelpers_LevelEditing::GetBoardBlocks(board.get(), onBoard, false);
    PexlarProjectHelpers_LevelEditing::GetSpawnerBlocks(*level, spawned, colors);
    // With 3 of 4 games won, the first value is 0.75. Before the first game the divisor is 1
    // instead of 0, which gives 0. The second value is a sum: difficulty 3 and indicator 1 give 4.
    std::vector<std::string> inputs{
        ToText(static_cast<float>(session->numGamesWon()) / static_cast<float>(std::max(session->gamesPlayed(), 1))),
        ToText(model.difficulty + model.difficultyIndicator),
        ToText(mode == std::end(modes) ? -1 : int32_t(mode - std::begin(modes))), ToText(colors.size()),
        ToText(state->blockGoalSet.Goals().size())};
    const HouseRules::Names &names = HouseRules::Current().names;
    // Each of these blocks adds "1" if it is on the board and "0" if not, so the list keeps its
    // length.
    for (const std::string &block : {names.conveyorBelt, names.chocolate, names.fruitRoll})
        inputs.push_back(std::ranges::count(onBoard, block) > 0 ? "1" : "0");
    return inputs;
}

// Suggests scores for the three stars, as two texts: the first from the score and the second from
// DB_SCORE. The lowest score comes from the goals, so it is the same in both.
std::vector<std::string> SoakHelpers::CalcStarScores(SoakSession *session) {
    using Aggregate = AggregatableStats::AggregateType;
    // Stays 0 if the level has no active board.
    int32_t least = 0;
    const Ref<BoardStateDefinition> state =
        session->curLevelDef ? session->curLevelDef->ActiveBoardState() : Ref<BoardStateDefinition>();
    if (state) {
        // The definitions are prepared already. Preparing them again would disturb games of this level that may be
        // running.
        const auto board = state->CreateBoardModel(0, nullptr, true);
        const Properties &properties = board->GetProperties();
        for (const BlockGoal &goal : state->blockGoalSet.Goals()) {
            // Goals that name no block have no points to look up.
            if (!goal.blockDetector || goal.blockDetector->blocks.empty())
                continue;
            // If a goal accepts several blocks, the first one stands for all of them.
            const BlockDetector::Block &first = goal.blockDetector->blocks.front();
            using Key = Properties::Key;
            // The points are looked up by the block's definition, or else by its modifier. With
            // neither, the goal adds nothing.
            const int32_t points =
                first.definition ? properties.GetIntFromBlockName(first.definition->Id(), Key::BreakScore)
                : first.modifier ? properties.GetIntFromModifierName(first.modifier->Id(), Key::BreakScore)
                                 : 0;
            // Reaching the goals brings at least this much: 20 blocks at 50 points add 1000.
            // Negative points count as 0.
            least += std::max(points, 0) * goal.count;
        }
    }
    // The second star takes 80 percent of the median and the third 120 percent of the average,
    // with fractions cut off. A least score of 1000, a median of 10000 and an average of 11000
    // give "1000, 8000, 13200".
    const auto scores = [&](StatType stat) {
        const auto median = static_cast<int32_t>(session->GetSessionStat(stat, Aggregate::Median) * 0.8F);
        const auto average = static_cast<int32_t>(session->GetSessionStat(stat, Aggregate::Average) * 1.2F);
        return Format("{0}, {1}, {2}", least, median, average);
    };
    return {scores(StatType::SCORE), scores(StatType::DB_SCORE)};
}

// Appends a folder for the level's container: "Shots" becomes "Shots/Episode_12" for container
// "12". If levelIdx is negative, the folder is the container's bare name. Levels without a
// container keep the original path.
std::string SoakHelpers::ModifyScreenshotFilePath(std::string originalPath, Ref<AbstractLevelDefinition> level) {
    const auto place =
        PexlarProjectHelpers::GetLevelContainer(dynamic_cast<const Tarrowby::LevelDefinition *>(level.Get()), true);
    if (!place.HasData())
        return originalPath;
    return (std::filesystem::path(originalPath) / ((place.levelIdx >= 0 ? "Episode_" : "") + place.containerName))
        .string();
}

// Lists the functions that are offered as hooks. GetCalculatedSuggestedPet isn't among them, as
// PetsOf calls it directly.
void SoakHelpers::Describe(TypeDescription<PexlarProjectHelpers_SoakTester> type) {
    type.Mark(Hooks<&SoakHelpers::SoakSessionStart, &SoakHelpers::TryLevelMapping, &SoakHelpers::GetLevelInfo,
                    &SoakHelpers::GetLevelInitData, &SoakHelpers::SetupLevelPayload, &SoakHelpers::SetupTuningAdaptor,
                    &SoakHelpers::ValidateSimulator, &SoakHelpers::LoadLevelFuture, &SoakHelpers::DeactivateEvent,
                    &SoakHelpers::GetWinRatePredictionModelInputs, &SoakHelpers::GetExtraMovesDB,
                    &SoakHelpers::CalculateMovesLeftScore, &SoakHelpers::AddPregameBoosters, &SoakHelpers::AddPowers,
                    &SoakHelpers::AvailablePowers, &SoakHelpers::TryConsumePower, &SoakHelpers::BypassTutorials,
                    &SoakHelpers::AddIngameBoosters, &SoakHelpers::SetupPowersConsumer, &SoakHelpers::ChargePowers,
                    &SoakHelpers::DeactivateActivePowers, &SoakHelpers::WaitStartupReady, &SoakHelpers::GameStartFlow,
                    &SoakHelpers::GameWonFlow, &SoakHelpers::GameLostFlow, &SoakHelpers::GameExitFlow,
                    &SoakHelpers::SetupCustomSummaryHeader, &SoakHelpers::InjectCustomSummaryData,
                    &SoakHelpers::CalcStarScores, &SoakHelpers::ModifyScreenshotFilePath>());
}
DESCRIBED_TYPE(PexlarProjectHelpers_SoakTester, "LevelEditor.PexlarProjectHelpers_SoakTester")

}
