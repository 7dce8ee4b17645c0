/*
 * Runs soak tests inside the game itself, from loading the assets to putting the game back as it
 * was. The designers' definition is copied and adapted to the device, and its level search is
 * checked; a start then saves and changes the game's global state and hands control to the soak
 * test player. That player reports back through callbacks, which log results while the status is
 * Playing and end the session. Two members steer it all: currentStatus, and gameStateBeforeTest,
 * which holds a value from the start of a test until the state is restored.
 */
#include "LevelEditor/DeviceSoak/SoakTesterDebugWidget.h"

#include "BoardPowers/Actions/ChargeActions.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/UI/Tutorials/ITutorialManager.h"
#include "Foundation/Describe.h"
#include "Foundation/Text.h"
#include "Game/Campaigns/CRMConfig.h"
#include "Game/Debug/DebugMenu.h"
#include "Game/Debug/LevelCheats.h"
#include "Game/Levels/InputControllers.h"
#include "Game/Pets/PetModules.h"
#include "Game/Player/BeforeSoakTest.h"
#include "Game/Player/ILevelProgression.h"
#include "Hostside/Device/SystemMemory.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Text/Label.h"
#include "LevelEditor/Configuration/ConfigInGame.h"
#include "MatchGame/Presentation/ILevelManager.h"

namespace LevelEditor {

using namespace Tarrowby;
using BoardPowers::PurchaseRechargeAction;
using Norvex::ServiceRef;
using Norvex::Services;
using SoakWidget = SoakTesterDebugWidget;
using SoakState = SoakWidget::SoakStatus;

static constexpr std::string_view DEFAULT_LEVEL_FOR_SEARCH_STRING = "lv1d";
static constexpr std::string_view SEARCH_STRING_COMBINED_CHARACTER = "|";
static constexpr int32_t DEFAULT_GAMES_TO_GC = 1000;

Norvex::TypedLogger &SoakWidget::Log() { return Services::GetLogger<SoakWidget>(); }

// --- Loading the soak test ---

void SoakWidget::OnCreated() { LoadPexlarAssets(); }

void SoakWidget::LoadPexlarAssets() {
    SetStatus(SoakState::LoadingAssets);
    StartRoutine(FinishLoading());
}

// Waits a frame first, so that the status is visible during the loading.
Routine SoakWidget::FinishLoading() {
    co_await NextFrame();
    // The status has to change before the next call, because StateCanChangeSoakTest refuses
    // LoadingAssets. After a failed load it refuses as well, so no definition is set.
    SetStatus(ConfigInGame() ? SoakState::Inactive : SoakState::LoadingAssetsFailed);
    AttemptToSetSoakTestDefinition();
}

// The status alone is not enough: OnStopSoakTest sets Inactive while a live game may still be
// leaving its level. Until RestoreGameStateFromBeforeTest empties gameStateBeforeTest, the
// definition must not be replaced.
bool SoakWidget::StateCanChangeSoakTest() const {
    return (currentStatus == SoakState::Inactive || currentStatus == SoakState::Summarize) && !gameStateBeforeTest;
}

void SoakWidget::AttemptToSetSoakTestDefinition() {
    if (!StateCanChangeSoakTest())
        return;
    currentSoakTest = soakTest ? CopyOf(*soakTest) : nullptr;
    if (!currentSoakTest)
        return HandleUI();
    InitializePlayer();
    SanitizeSoakTest();
    currentSoakTest->maximizeBlindModeSpeed = true;
    // The player gets the address of this copy, so it has to be set again whenever currentSoakTest
    // is replaced.
    soakTesterPlayer->SoakSettings = currentSoakTest.get();
    // The index counts from 1, so the size itself is a valid choice. With 3 scenarios, 5 becomes
    // 3; with an empty list it becomes 0, which means no scenario.
    scenarioIdx = std::min(scenarioIdx, int32_t(scenarios.size()));
    InitializeSoakTest();
}

void SoakWidget::InitializePlayer() {
    SoakTesterPlayerDevice &player = *soakTesterPlayer;
    // A session that is already set shows that the callbacks are in place, so later definitions
    // reuse them.
    if (player.Session)
        return;
    player.Session = &soakSession;
    player.LevelPlayer = levelPlayer;
    player.OnSetCurrentGameStats = [this] { OnPlayerSetCurrentGameStats(); };
    player.OnSetNextLevel = [this](int32_t) { HandleUI(); };
    player.OnStartLevel = [this](bool newLevel) { OnPlayerStartLevel(newLevel); };
    player.OnGameComplete = [this](const auto &) { OnPlayerGameComplete(); };
    player.OnStopSessionEarly = [this] { EndSession(); };
    player.OnSessionComplete = [this] { EndSession(); };
}

// Adapts the test to a device: it must not restart the game, and all its searches for levels become one search through
// the game's own levels.
void SoakWidget::SanitizeSoakTest() {
    constexpr std::string_view folder = SoakTesterPlayerDevice::LEVEL_ASSET_BUNDLE_PATH;
    if (!currentSoakTest->rebootDeviceOnce) {
        currentSoakTest->rebootDeviceOnce = true;
        Console::Log("Soak Tester is overriding rebootDeviceOnce to ensure we don't restart app.");
    }
    std::vector<SearchableFolderInfo> &searches = currentSoakTest->searchLevelDirs;
    // A single search keeps its text, even an empty one, which InitializeSoakTest then rejects.
    // Otherwise the texts of the searches in the main level folder are joined: "a" and "b" there
    // give "a|b", and searches in other folders are dropped. If no text remains, as with an empty
    // list, the default is used.
    if (searches.size() != 1) {
        Console::Log("SoakTesterDebugWidget is overriding searchLevelDirs because it must have only one that searches "
                     "through main game levels.");
        std::vector<std::string> words;
        for (const SearchableFolderInfo &search : searches)
            if (search.itemId == folder)
                words.push_back(search.searchStr);
        searches.assign(1, {});
        searches.front().searchStr = Join(SEARCH_STRING_COMBINED_CHARACTER, words);
        if (searches.front().searchStr.empty())
            searches.front().searchStr = DEFAULT_LEVEL_FOR_SEARCH_STRING;
    }
    searches.front().itemId = folder;
    searches.front().enabled = true;
}

void SoakWidget::InitializeSoakTest() {
    // Cleared first, so that every path that doesn't reach SetLevelsToPlay leaves the test
    // invalid. The status returns to Inactive either way; only this flag tells OnStartSoakTest
    // whether it may go on.
    soakTestIsValid = false;
    SetStatus(SoakState::Validating);
    if (!currentSoakTest)
        Console::Log("Soak Tester had a null test!");
    else if (const std::string &search = currentSoakTest->searchLevelDirs.front().searchStr; search.empty())
        Log().Error("Soak Test tried to load levels from an invalid search string!");
    else
        soakTestIsValid = soakTesterPlayer->SetLevelsToPlay(search, true);
    SetStatus(SoakState::Inactive);
}

// --- The game during a test ---

void SoakWidget::DoGC(bool isForced) {
    // A forced call skips the countdown but still resets it. After a reset to 1000, the next 999
    // unforced calls return here and the 1000th frees memory.
    if (!isForced && --gamesToGC > 0)
        return;
    gamesToGC = DEFAULT_GAMES_TO_GC;
    SystemMemory::ReturnFree();
}

void SoakWidget::ClearGameStateForTest() {
    // Filling the optional marks the test as begun, and the reference writes straight into it.
    // Each old value has to be saved before the test's own value replaces it.
    GameState &before = gameStateBeforeTest.emplace();
    before.timeScale = FrameTime::Scale();
    FrameTime::SetScale(PlaySpeed());
    if (const ServiceRef<Norvex::ITutorialManager> tutorials; tutorials) {
        before.tutorials = tutorials->Enabled();
        tutorials->SetEnabled(false);
    }
    before.swapBlockerDetection = std::exchange(SwapBlockController::ENABLE_DETECTION(), false);
    before.purchasePowerRecharge = std::exchange(PurchaseRechargeAction::BYPASS_PURCHASE(), true);
    if (User *const player = FindFeature<User>()) {
        // Blind tests leave the world unset, which later tells ReturnPlayer not to switch worlds.
        if (!currentSoakTest->IsBlindMode())
            before.world = FindFeature<ILevelProgressionManager>()->Type();
        BeforeSoakTest::WriteDown(player->StateData(), before.world.has_value());
        player->ApplyChanges();
    }
    const ServiceRef<IPetAvatarManager> pets;
    auto *const unlocks = pets ? pets->GetModule<PetUnlockModule>() : nullptr;
    if (!unlocks)
        return;
    // The list must be gathered before UnlockAllPets, after which a pet unlocked by the player
    // could not be told from one unlocked for the test. Avatars that are not pets fail the cast
    // and are skipped.
    for (const Ref<AvatarDefinition> &avatar : pets->AvatarDefinitions()) {
        auto *const pet = dynamic_cast<PetDefinition *>(avatar.Get());
        if (pet && unlocks->IsPetUnlocked(pet))
            before.unlockedPets.emplace_back(pet);
    }
    unlocks->UnlockAllPets(true, -1);
}

// Restores the player's world, level and sound settings, if the test has changed them.
static void ReturnPlayer(User &player, std::optional<int32_t> world) {
    const bool hasMoved = BeforeSoakTest::PutBack(player.StateData());
    player.ApplyChanges();
    ILevelProgressionManager &worlds = *FindFeature<ILevelProgressionManager>();
    // Nothing more to do after a blind test, or if the player is in the saved world and PutBack
    // reports no move. If the world is the same but PutBack reports a move, the switch still takes
    // place.
    if (!world || (worlds.Type() == *world && !hasMoved))
        return;
    // Whether a level is still open. Locking the debug tools ends a test, but leaves its level open for the tester to
    // play.
    const bool isPlaying = ServiceRef<MatchGame::ILevelManager>()->GetBoardController();
    worlds.SwitchModel(*world, false, isPlaying);
    if (!isPlaying)
        LevelCheats::ShowCurrentWorld();
}

// Pets that were unlocked for the test stay unlocked.
void SoakWidget::RestoreGameStateFromBeforeTest() {
    // Both EndSession and OnDisabled come here, possibly for the same test; the second call finds
    // the optional empty and does nothing.
    if (!gameStateBeforeTest)
        return;
    // Moves the saved state out and empties the member in one step, before anything is restored.
    const GameState before = *std::exchange(gameStateBeforeTest, {});
    FrameTime::SetScale(before.timeScale);
    SwapBlockController::ENABLE_DETECTION() = before.swapBlockerDetection;
    PurchaseRechargeAction::BYPASS_PURCHASE() = before.purchasePowerRecharge;
    if (const ServiceRef<Norvex::ITutorialManager> tutorials; tutorials)
        tutorials->SetEnabled(before.tutorials);
    // If the game is ending, its next start puts the player back.
    if (User *const player = FindFeature<User>(); player && !Host()->IsEnding())
        ReturnPlayer(*player, before.world);
    const ServiceRef<IPetAvatarManager> pets;
    // Runs after the player's data has been put back, and unlocks only those pets that were
    // unlocked before the test and are now found locked.
    if (auto *const unlocks = pets ? pets->GetModule<PetUnlockModule>() : nullptr)
        for (const Ref<PetDefinition> &pet : before.unlockedPets)
            if (!unlocks->IsPetUnlocked(pet.Get()))
                unlocks->UnlockAvatar(*pet, pet->UnlockLevel());
    // Unset if the test only validated level names or there was no campaign configuration, since
    // OnStartSoakTest saves it after those cases.
    if (before.campaigns)
        if (auto *const campaigns = Services::Config()->Get<CRMConfig>())
            campaigns->enabled = *before.campaigns;
    HideLiveControls();
    DoGC(true);
}

// --- Running a test ---

void SoakWidget::OnStartSoakTest() {
    if (!StateCanChangeSoakTest() || !soakTestIsValid)
        return;
    DoGC(true);
    // Must come before the campaigns are switched off below, as that writes into
    // gameStateBeforeTest.
    ClearGameStateForTest();
    InitializeSoakTest();
    currentSoakTest->scenarios.clear();
    // Turns the index that counts from 1 into a position: 2 picks scenarios[1]. The test's list
    // then holds one scenario at most, so StartTests below gets 0 for it, or -1 if there is none.
    if (scenarioIdx > 0)
        currentSoakTest->scenarios.push_back(scenarios[size_t(scenarioIdx) - 1]);
    summaryBuilder.clear();
    LogSummaryHeader();
    if (currentSoakTest->sessionType == SoakTesterDefinition::SessionType::Custom1)
        return BeginValidation();

    const bool isLive = !currentSoakTest->IsBlindMode();
    if (DebugMenu *const canvas = DebugCanvas())
        canvas->RequestToggleMakeInvisible(true);
    if (auto *const campaigns = Services::Config()->Get<CRMConfig>())
        gameStateBeforeTest->campaigns = std::exchange(campaigns->enabled, false);
    uniqueLevelsPlayed = 0;
    // Set before StartTests, because the handlers for level starts, game ends and statistics
    // ignore events in any other status.
    SetStatus(SoakState::Playing);
    if (isLive)
        ShowLiveControls();
    soakTesterPlayer->SetCurrentLevelIndex(0);
    soakTesterPlayer->StartTests(currentSoakTest->scenarios.empty() ? -1 : 0);
}

// Ends the test. A game on the screen still has to leave its level before the session ends.
void SoakWidget::OnStopSoakTest() {
    if (currentStatus != SoakState::Playing)
        return;
    // From here on the player's game events are ignored, so the summary gets no further games. The
    // saved state stays in place until EndSession restores it.
    SetStatus(SoakState::Inactive);
    HideLiveControls();
    soakTesterPlayer->StopTests(!currentSoakTest->IsBlindMode(), true);
    OnCopySummary();
}

void SoakWidget::EndSession() {
    // Once the saved state is gone and the status is Summarize, StateCanChangeSoakTest allows the
    // next test.
    RestoreGameStateFromBeforeTest();
    SetStatus(SoakState::Summarize);
    if (!currentSoakTest->IsBlindMode())
        EnableCanvas(true);
    if (DebugMenu *const canvas = DebugCanvas())
        canvas->RequestToggleMakeInvisible(false);
}

// Called when the debug tools have been locked, or the game ends.
void SoakWidget::OnDisabled() {
    // The second condition covers a test that was stopped but whose session has not ended yet: its
    // status is already Inactive.
    if (currentStatus == SoakState::Playing || gameStateBeforeTest) {
        soakTesterPlayer->EndSession();
        levelPlayer->PreDeviceReboot();
    }
    RestoreGameStateFromBeforeTest();
    if (currentStatus == SoakState::Playing || currentStatus == SoakState::Validating)
        SetStatus(SoakState::Inactive);
}

// Events of the soak test player. After a stop they are ignored.

void SoakWidget::OnPlayerSetCurrentGameStats() const {
    const Stats &stats = soakTesterPlayer->CurrentGameStats();
    if (!stats || currentStatus != SoakState::Playing)
        return;
    const SoakTesterLevelLoadInfo &level = soakSession.curLevelInfo;
    // An unset LevelLoaded counts as not loaded.
    if (!level.LevelLoaded.value_or(false))
        Console::Log(level.BundleName() + " Unable to load level");
    // Games that are played ahead in the background have no seed before their end.
    else if (stats->seed != 0)
        Console::Log(Format("{0} seed({1}) seedAi({2})", level.BundleName(), stats->seed, stats->seedAI));
}

void SoakWidget::OnPlayerStartLevel(bool newLevel) {
    if (currentStatus != SoakState::Playing)
        return;
    DoGC(false);
    // Adds 1 for a new level and 0 for another game on the same one.
    uniqueLevelsPlayed += newLevel;
    HandleUI();
    FrameTime::SetScale(PlaySpeed());
    // The canvas is hidden while a live game runs; OnPlayerGameComplete shows it again between
    // games, and EndSession after the last.
    if (!currentSoakTest->IsBlindMode())
        EnableCanvas(false);
}

void SoakWidget::OnPlayerGameComplete() {
    if (currentStatus != SoakState::Playing)
        return;
    if (!currentSoakTest->IsBlindMode())
        EnableCanvas(true);
    LogGameStats();
}

void SoakWidget::Describe(TypeDescription<SoakTesterDebugWidget> type) {
    // The fields listed are those that the header groups as set by designers. State built up while
    // running, such as currentSoakTest, is left out.
    type.Base<Component>()
        .Fields<&SoakWidget::levelPlayer, &SoakWidget::soakTesterPlayer, &SoakWidget::soakTest, &SoakWidget::scenarios,
                &SoakWidget::helpAddress, &SoakWidget::liveSoakControls, &SoakWidget::pauseLiveButton,
                &SoakWidget::unpauseLiveButton, &SoakWidget::playSpeedLabel>()
        .Methods<&SoakWidget::OnPauseSoak, &SoakWidget::OnCyclePlaySpeed, &SoakWidget::OnStopSoakTest>();
}
DESCRIBED_TYPE(SoakTesterDebugWidget, "LevelEditor.SoakTesterDebugWidget")

}
