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

// Soak tests without the workbench: on the debug canvas a tester chooses levels, which then play themselves, and copies
// what came of each game. The same tool tells whether all levels that the live configuration names can be loaded.
//
// It stands beside the canvas, so a test goes on wherever that is scrolled or folded to. A test changes the game, and
// whatever ends the test changes it back.
class SoakTesterDebugWidget final : public Component {
public:
    enum class SoakStatus : int32_t { Inactive, Validating, Playing, Summarize, LoadingAssets, LoadingAssetsFailed };
    enum class SessionType : int32_t {
        ValidateLevelMappings,
        BlindPlay,
        BlindTestLoad,
        BlindRUW,
        LivePlay,
        // These two are not offered.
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
    // Its controls.
    void AddTo(const Tarrowby::DebugForm &page);

    // --- Buttons ---
    void LoadPexlarAssets();
    void OnStartSoakTest();
    void OnStopSoakTest();
    void OnCopySummary() const;
    void OnShowHelp() const;
    void OnValidateLevelMappings();
    // Those of a game on the screen.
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
    // What is saved can be changed back only now.
    void OnApplicationQuit() override { OnDisabled(); }

private:
    using Stats = SoakTesterPlayer::Stats;

    static Norvex::TypedLogger &Log();
    // None while the gate has never been open.
    static Tarrowby::DebugMenu *DebugCanvas();

    // What a test changes, beside stored data.
    struct GameState {
        float timeScale = 1;
        bool tutorials = false;
        bool swapBlockerDetection = false;
        bool purchasePowerRecharge = false;
        std::vector<Ref<Tarrowby::PetDefinition>> unlockedPets;
        std::optional<bool> campaigns;
        // Where the player was, if the test takes him along.
        std::optional<int32_t> world;
    };
    struct LevelLoadOp {
        std::string key;
        std::string worldType;
        std::string bundle;
    };

    // The definition
    Routine FinishLoading();
    void AttemptToSetSoakTestDefinition();
    void InitializePlayer();
    void SanitizeSoakTest();
    void InitializeSoakTest();
    SessionType ShownSessionType() const;
    float PlaySpeed() const;
    void SetPlaySpeed(float speed);

    // The controls
    bool StateCanChangeSoakTest() const;
    void SetStatus(SoakStatus status);
    void HandleUI();
    std::string ProgressText() const;
    void OnLateUpdate() override;
    void ShowLiveControls();
    void HideLiveControls();
    void EnableCanvas(bool isVisible) const;

    // A test
    void ClearGameStateForTest();
    void RestoreGameStateFromBeforeTest();
    void DoGC(bool isForced);
    void EndSession();
    void OnPlayerSetCurrentGameStats() const;
    void OnPlayerStartLevel(bool newLevel);
    void OnPlayerGameComplete();

    // The summary
    void LogSummaryHeader();
    void LogGameStats();
    std::string GetCurrentGameResult(const SoakGameStats &stats) const;

    // The names of levels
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
    // Testers change a copy.
    Ref<WendalSoakTesterDefinition> soakTest;
    std::vector<SessionScenario> scenarios;
    std::string helpAddress;
    // They take the place of the canvas's own buttons.
    Ref<SceneObject> liveSoakControls;
    Ref<SceneObject> pauseLiveButton;
    Ref<SceneObject> unpauseLiveButton;
    Ref<Label> playSpeedLabel;

    SoakStatus currentStatus = SoakStatus::Inactive;
    Owned<WendalSoakTesterDefinition> currentSoakTest;
    bool soakTestIsValid = false;
    PresetTypes preset = PresetTypes::None;
    // 0 is none.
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

// Its line among the tools of the canvas.
class SoakTesterTool final : public Tarrowby::AbstractCanvasTool {
public:
    void BindOrGenerateUI(Tarrowby::DebugForm &page) override;
    static void Describe(TypeDescription<SoakTesterTool> type);

private:
    Ref<SoakTesterDebugWidget> soakTester;
};

}
