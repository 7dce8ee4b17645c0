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

// The inspector of a soak test: a designer marks levels, starts, and reads how hard each one is. Other tools run it
// with levels of their own, and are told how far it is.
class SoakTesterController final : public AbstractInspectorController,
                                   public ISoakTesterController,
                                   public Norvex::IWorksUnseen {
public:
    using StatusCallback = std::function<void(const ISoakStatusParams &)>;
    using Line = Norvex::PexlarConsoleLogger::Line;

    // A first parameter of true: the levels come from whoever opens it.
    void Initialize(DataAsset *asset, PexlarConfig *config, const std::vector<Value> &extraParams = {}) override;
    void Refresh() override;
    // Levels may have come or gone meanwhile.
    void OnProjectTabSelect() override { LoadLevels(); }

    // Also goes on with a paused session. Who gives a callback, and can't have a session, hears that at once.
    void StartTestsWithCB(const StatusCallback &statusCallback);
    void StopTestsWithCB(const std::function<void(bool)> &callback);
    bool IsAtWork() const override { return Locked; }
    bool MayEndWithItsTab() const override { return true; }
    bool HasResults() const override { return !reports.summaryRows->IsEmpty(); }
    // Sessions share the running game, its configuration and its speed: there is one at a time.
    static bool IsAnyAtWork();
    void InjectLevels(const std::vector<std::string> &paths) override;
    // Those in the folders of the definition.
    void LoadLevels();

    // --- Buttons ---
    void StartTests() { StartTestsWithCB({}); }
    void StopTests() { StopTestsWithCB({}); }
    void PauseTests();
    void ShowLevelInfo();
    void CalculateMoveQuality();
    // Of a game on the screen.
    void ForceShuffle();
    void ChargePowers();
    void ExitCurrentGame();
    // What the summary says, a line for each value, to be pasted into a message.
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

    // The session
    // Tells why there can be none.
    bool ValidateSession();
    void RecalculateLevelsToPlay();
    void BeginSession(const StatusCallback &statusCallback);
    void SetLocked(bool isLocked);
    void ConnectPlayer();
    void SetupStaticHeaders();
    void SetupSummaryHeaders();
    void ShowLevels(const std::vector<std::string> &paths);
    // They may have other names now, also those that are marked.
    void FollowMoves(const PexlarAssetPostprocessor::Paths &changes);
    void ClearReports();
    void StopAudio() const;
    void EndSession();
    void SummarizeLevel();
    void ReportToSheet(bool isLast);
    // Whoever has started it hears so.
    void EndWithProblem(const std::string &problem);
    void TellOfEnd(const StatusCallback &told, bool hasFailed);
    void StartGame(const Action &onStarted);
    void OnGameFailed();
    bool Plays() const { return soakSettings && !soakSettings->ProcessingOnly(); }
    bool PlaysLive() const { return Plays() && !soakSettings->IsBlindMode(); }

    // What the player tells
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

    // Of the levels, and of the game that is played
    Routine AsyncShowLevelInfo();
    void DoSnapshot(const MatchGame::AbstractLevelDefinition &level);
    Routine TakeSnapshot(Ref<const MatchGame::AbstractLevelDefinition> level);
    void ShowLevelTuning();

    // The console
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

    // How it stands, in a few words beside the buttons.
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
    // Each category keeps its row.
    std::map<std::string, std::shared_ptr<Norvex::PexlarDataTableItem>> levelTuningDataItems;
    Ref<Label> title;
    Ref<Label> description;
    Ref<Label> status;
    Ref<Selectable> startButton;
    Ref<Selectable> pauseButton;
    Ref<Selectable> stopButton;
    Ref<Transform> settingsPage;
    // What a single level that somebody else has chosen leaves out.
    std::vector<Ref<SceneObject>> levelChoice;
    std::vector<std::string> levelPaths;

    Ref<SoakTesterDefinition> soakSettings;
    Ref<SoakTesterPlayer> soakTesterPlayer;
    SoakSession soakSession;
    SoakReports reports{soakSession};
    StatusCallback soakSessionStatusCB;
    bool doLevelInjection = false;

    // Tables are summed up once a frame at most.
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
    // Until the new game is there, and begins to load.
    Routine gameRestart;
};

}
