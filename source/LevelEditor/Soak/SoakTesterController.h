#pragma once

#include "LevelEditor/Inspectors/AbstractInspectorController.h"
#include "LevelEditor/Soak/ISoakTesterController.h"
#include "LevelEditor/Soak/SoakReports.h"
#include "LevelEditor/Soak/SoakTesterPlayer.h"

#include "Engine/UI/Desktop/DesktopTabs.h"
#include "Engine/UI/Desktop/FilteredListView.h"
#include "Engine/UI/Desktop/PexlarConsoleLogger.h"
#include "Foundation/Time.h"

namespace LevelEditor {

// The inspector of a soak test. A designer marks levels, starts the test, and reads how hard each level is. Other tools
// run the test with levels of their own, and are told about its progress.
class SoakTesterController final : public AbstractInspectorController,
                                   public ISoakTesterController,
                                   public Norvex::IWorksUnseen {
public:
    using StatusCallback = std::function<void(const ISoakStatusParams &)>;
    using Line = Norvex::PexlarConsoleLogger::Line;
    using PlayMode = SoakTesterDefinition::PlayMode;

    // If the first of extraParams is true, the levels come from InjectLevels.
    void Initialize(DataAsset *asset, PexlarConfig *config, const std::vector<Value> &extraParams = {}) override;
    void Refresh() override;
    // Levels may have been added or deleted while another tab was open.
    void OnProjectTabSelect() override { LoadLevels(); }

    // Starts a session, or continues a paused one. If there can't be a session, the callback is called at once.
    void StartTestsWithCB(const StatusCallback &statusCallback);
    void StopTestsWithCB(const std::function<void(bool)> &callback);
    bool IsAtWork() const override { return Locked; }
    // A game that a person plays ends when he goes on to something else.
    bool MayBeLeft() const override { return Plays() && soakSettings->playMode == PlayMode::LiveModeManual; }
    bool MayEndWithItsTab() const override { return true; }
    bool HasResults() const override { return !reports.summaryRows->IsEmpty(); }
    // The running session, or null. There can only be one at a time, as sessions share the running game, its
    // configuration and its speed.
    static SoakTesterController *AnyAtWork();
    void InjectLevels(const std::vector<std::string> &paths) override;
    void StartAnew() override;
    // Lists the levels in the folders of the definition.
    void LoadLevels();

    // --- Buttons ---
    void StartTests() { StartTestsWithCB({}); }
    void StopTests();
    void PauseTests();
    void ShowLevelInfo();
    void CalculateMoveQuality();
    // These three functions act on the game on the screen.
    void ForceShuffle();
    void ChargePowers();
    void ExitCurrentGame();
    // Copies the summary to the clipboard, with a line for each value, to be pasted into a message.
    void CopySummary();

    const SoakSession &Session() const { return soakSession; }
    const SoakReports &Reports() const { return reports; }

    static void Describe(TypeDescription<SoakTesterController> type);

protected:
    void OnCreated() override;
    void OnDestroyed() override;

private:
    void OnLateUpdate() override;
    void ShowSettings();

    // --- The session ---
    // Returns whether a session can start. If not, tells the user why.
    bool ValidateSession();
    void RecalculateLevelsToPlay();
    void BeginSession(const StatusCallback &statusCallback);
    void SetLocked(bool isLocked);
    void ConnectPlayer();
    void SetupStaticHeaders();
    void SetupSummaryHeaders();
    void ShowLevels(const std::vector<std::string> &paths);
    // Called when files may have moved. The listed levels get their new names, and stay selected.
    void FollowMoves(const PexlarAssetPostprocessor::Paths &changes);
    void ClearReports();
    void StopAudio() const;
    void EndSession();
    void SummarizeLevel();
    void ReportToSheet(bool isLast);
    // Ends the session, and reports the problem to the user and to whoever has started the session.
    void EndWithProblem(const std::string &problem);
    void TellOfEnd(const StatusCallback &told, bool hasFailed);
    void StartGame(const Action &onStarted);
    void OnGameFailed();
    bool Plays() const { return soakSettings && !soakSettings->ProcessingOnly(); }
    bool PlaysLive() const { return Plays() && !soakSettings->IsBlindMode(); }

    // --- Callbacks of SoakTesterPlayer ---
    void OnPlayerStartLevel(bool newLevel);
    void OnLevelLoad(const SoakTesterLevelLoadInfo &level, bool success);
    void OnPlayerGameComplete(const SoakTesterLevelLoadInfo &level);
    void OnPlayerScenarioSet(const SetNextSessionCBParams &answer, bool initial);
    void OnPlayerScenarioComplete();
    void OnScenarioSummarize();
    void MeasureMemory();
    void OnPlayerScenarioRepeat();
    void OnPlayerSessionComplete();
    void OnPlayerStoppedEarly();

    // --- Details of the levels and of the running game ---
    Routine AsyncShowLevelInfo();
    void DoSnapshot(const MatchGame::AbstractLevelDefinition &level);
    Routine TakeSnapshot(Ref<const MatchGame::AbstractLevelDefinition> level);
    void ShowLevelTuning();

    // --- The console ---
    Line LogToConsole(const std::string &text, const Line &parent = nullptr,
                      Norvex::InfoType type = Norvex::InfoType::Normal, bool force = false);
    void SetLine(const Line &line, const std::string &text);
    void TellProblem(const std::string &text, Norvex::InfoType type);
    void LogScenario(bool isStart);
    void TellWhatIsInForce(const SessionScenario &scenario);
    void LogLevelStats(bool isNewLine, bool isNewGame);
    void LogGameStats();
    void LogMove(const MoveEventInfo &move);
    void LogLevelPlayerStateChange(LevelPlayer &, EControllerState);

    // Updates the buttons, and the short text about the session beside them.
    void ShowStatus();

    Ref<Norvex::FilteredListViewHelper> levelListView;
    Ref<LevelPlayer> levelPlayer;
    Ref<PexlarIGBPanel> igbPanel;
    Ref<Norvex::PexlarConsoleLogger> consoleLogger;
    Ref<Norvex::PexlarSummaryDataTable> summaryDataTable;
    Ref<Norvex::PexlarDataTable> perMoveDataTable;
    Ref<Norvex::PexlarDataTable> scenarioDataTable;
    Ref<Norvex::PexlarDataTable> moveAIDataTable;
    Ref<Norvex::PexlarDataTable> levelTunings;
    // The rows of the tuning table by their category, so that each category keeps its row.
    std::map<std::string, std::shared_ptr<Norvex::PexlarDataTableItem>> levelTuningDataItems;
    Ref<Label> title;
    Ref<Label> description;
    Ref<Label> status;
    Ref<Selectable> startButton;
    Ref<Selectable> pauseButton;
    Ref<Selectable> stopButton;
    Ref<Transform> settingsPage;
    // The controls for choosing levels, which are hidden if another tool has chosen a single one.
    std::vector<Ref<SceneObject>> levelChoice;
    std::vector<std::string> levelPaths;

    Ref<SoakTesterDefinition> soakSettings;
    Ref<SoakTesterPlayer> soakTesterPlayer;
    SoakSession soakSession;
    SoakReports reports{soakSession};
    StatusCallback soakSessionStatusCB;
    bool doLevelInjection = false;

    // Whether the next summary begins a new row, and whether a summary is due at the end of this frame.
    bool forceNewSessionSummaryRow = true;
    bool needsSummary = false;
    Line scenarioLogLine;
    Line levelLogLine;
    Line gameLogLine;
    Line errorLogLine;
    int64_t memAtSoakStart = 0;
    DateTime sessionStartTime;
    DateTime scenarioStartTime;
    std::optional<float> formerTimeScale;
    bool isStartingGame = false;
    // Whether a new session begins as soon as the stopped one has ended.
    bool startsAnew = false;
    // The routine that restarts the game. It runs until the new game exists and begins to load.
    Routine gameRestart;
};

}
