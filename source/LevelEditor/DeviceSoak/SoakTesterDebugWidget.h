#pragma once

#include "LevelEditor/DeviceSoak/SoakTesterPlayerDevice.h"
#include "LevelEditor/ProjectHooks/WendalSoakTesterDefinition.h"

#include "Game/Pets/PetDefinition.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

namespace Hostside {
class Label;
}

namespace Tarrowby {
class DebugMenu;
}

namespace LevelEditor {

// Runs soak tests without the workbench: on the debug canvas a tester chooses levels, which then play themselves, and
// copies the results. Also checks whether all levels that the live configuration names can be loaded.
//
// The widget's object stands beside the canvas, so a test goes on while the canvas is scrolled or folded. However a
// test ends, the state of the game is restored, but all pets stay unlocked.
class SoakTesterDebugWidget final : public Component {
public:
    enum class SoakStatus : int32_t { Inactive, Validating, Playing, Summarize, LoadingAssets, LoadingAssetsFailed };
    enum class SessionType : int32_t {
        ValidateLevelMappings,
        BlindPlay,
        BlindTestLoad,
        BlindRUW,
        LivePlay,
        // The tester's controls don't offer these two types.
        LiveTestLoad,
        LiveRUW
    };
    enum class PresetTypes : int32_t {
        None,
        ValidateLevelMappings,
        WinabilityStandard,
        WinabilityRunUntilWin,
        Loadability,
        GenerateLevelMappingAndTunings
    };

    SoakStatus Status() const { return currentStatus; }
    WendalSoakTesterDefinition *CurrentSoakTest() const { return currentSoakTest.get(); }
    const std::string &Summary() const { return summaryBuilder; }
    void AddTo(const Tarrowby::DebugForm &page);

    // --- Buttons ---
    void LoadPexlarAssets();
    void OnStartSoakTest();
    void OnStopSoakTest();
    void OnCopySummary() const;
    void OnShowHelp() const;
    void OnValidateLevelMappings();
    // Only for live tests, which show the games that they play.
    void OnCyclePlaySpeed();
    void OnPauseSoak();

    // --- Settings ---
    void OnChangePresetType(PresetTypes preset);
    void OnChangeSessionType(SessionType type);
    void OnSearchStringChanged(std::string text);

    static void Describe(TypeDescription<SoakTesterDebugWidget> type);

protected:
    void OnCreated() override;
    void OnDisabled() override;
    // Ends the test, as its changes to stored data can't be undone later.
    void OnApplicationQuit() override { OnDisabled(); }

private:
    using Stats = SoakTesterPlayer::Stats;

    static Norvex::TypedLogger &Log();
    // Null until the debug tools have been unlocked.
    static Tarrowby::DebugMenu *DebugCanvas();

    // The state of the game that a test changes, apart from stored data.
    struct GameState {
        float timeScale = 1;
        bool tutorials = false;
        bool swapBlockerDetection = false;
        bool purchasePowerRecharge = false;
        std::vector<Ref<Tarrowby::PetDefinition>> unlockedPets;
        std::optional<bool> campaigns;
        // The world that the player was in. Only set if the test takes the player to the levels that it plays.
        std::optional<int32_t> world;
    };
    struct LevelLoadOp {
        std::string key;
        std::string worldType;
        std::string bundle;
    };

    // --- Soak test definition ---
    Routine FinishLoading();
    void AttemptToSetSoakTestDefinition();
    void InitializePlayer();
    void SanitizeSoakTest();
    void InitializeSoakTest();
    SessionType ShownSessionType() const;
    float PlaySpeed() const;
    void SetPlaySpeed(float speed);

    // --- Controls ---
    bool StateCanChangeSoakTest() const;
    void SetStatus(SoakStatus status);
    void HandleUI();
    std::string ProgressText() const;
    void OnLateUpdate() override;
    void ShowLiveControls();
    void HideLiveControls();
    void EnableCanvas(bool isVisible) const;

    // --- Running a test ---
    void ClearGameStateForTest();
    void RestoreGameStateFromBeforeTest();
    void DoGC(bool isForced);
    void EndSession();
    void OnPlayerSetCurrentGameStats() const;
    void OnPlayerStartLevel(bool newLevel);
    void OnPlayerGameComplete();

    // --- The summary ---
    void LogSummaryHeader();
    void LogGameStats();
    std::string GetCurrentGameResult(const SoakGameStats &stats) const;

    // --- Names of levels ---
    bool GatherLevelLoadOps();
    void AddLevelLoadOp(std::string key, std::string_view worldType, std::string bundle);
    template <typename Quest>
    void AddLevelPools(std::string_view typeName);
    void BeginValidation();
    Routine ValidateLevels();
    void OnLevelValidated(const LevelLoadOp &level, bool isFound);
    void EndValidation();

    // --- What designers set ---
    Ref<LevelPlayer> levelPlayer;
    Ref<SoakTesterPlayerDevice> soakTesterPlayer;
    // The designers' definition. Testers change a copy of it.
    Ref<WendalSoakTesterDefinition> soakTest;
    std::vector<SessionScenario> scenarios;
    std::string helpAddress;
    // The buttons and the label that replace the debug canvas's own buttons during a test.
    Ref<SceneObject> liveSoakControls;
    Ref<SceneObject> pauseLiveButton;
    Ref<SceneObject> unpauseLiveButton;
    Ref<Label> playSpeedLabel;

    SoakStatus currentStatus = SoakStatus::Inactive;
    Owned<WendalSoakTesterDefinition> currentSoakTest;
    bool soakTestIsValid = false;
    PresetTypes preset = PresetTypes::None;
    // The chosen scenario, counted from 1; 0 for none.
    int32_t scenarioIdx = 1;
    SoakSession soakSession;
    std::optional<GameState> gameStateBeforeTest;
    std::vector<Ref<SceneObject>> cachedDebugButtons;
    int32_t uniqueLevelsPlayed = 0;
    int32_t gamesToGC = 0;
    std::string summaryBuilder;
    std::vector<LevelLoadOp> levelLoadOps;
    size_t levelsToValidate = 0;

    Tarrowby::DebugForm form;
    Tarrowby::DebugRow startButton, stopButton, copySummaryButton, reloadPexlarAssetsButton;
    Ref<SceneObject> settings;
    std::string statusText;
    bool hasChanged = false;
};

// The entry for soak tests among the canvas's tools.
class SoakTesterTool final : public Tarrowby::AbstractCanvasTool {
public:
    void BindOrGenerateUI(Tarrowby::DebugForm &page) override;
    static void Describe(TypeDescription<SoakTesterTool> type);

private:
    Ref<SoakTesterDebugWidget> soakTester;
};

}
