#pragma once

#include "LevelEditor/Soak/LevelPlayer.h"
#include "LevelEditor/Soak/SoakSession.h"

#include "Engine/UI/Desktop/PexlarConsoleLogger.h"
#include "Foundation/AssetLoader.h"

namespace LevelEditor {

class AbstractInspectorController;

// Runs a session: has one game after the other played, books what came of it, and decides what comes next. Whoever
// starts it sets the properties and listens to the callbacks.
class SoakTesterPlayer : public Component {
public:
    using Stats = std::shared_ptr<SoakGameStats>;

    SoakTesterPlayer() = default;

    SoakSession *Session = nullptr;
    Ref<SoakTesterDefinition> SoakSettings;
    Ref<LevelEditor::LevelPlayer> LevelPlayer;
    Ref<PexlarIGBPanel> IgbPanel;
    // Hears how a session begins, and of problems that end nothing.
    Ref<Norvex::PexlarConsoleLogger> ConsoleLogger;

    std::function<void()> OnSetCurrentGameStats;
    std::function<void(int32_t index)> OnSetNextLevel;
    // Whether it is the first game of its level.
    std::function<void(bool newLevel)> OnStartLevel;
    std::function<void(const SoakTesterLevelLoadInfo &level, bool success)> OnLevelLoad;
    std::function<void()> OnStopSessionEarly;
    std::function<void(const SoakTesterLevelLoadInfo &level)> OnGameComplete;
    std::function<void(const SetNextSessionCBParams &answer, bool initial)> OnScenarioSet;
    // All games of a level are played.
    std::function<void()> OnScenarioSummarize;
    // All levels were played.
    std::function<void()> OnScenarioComplete;
    // The same level comes again.
    std::function<void()> OnScenarioRepeat;
    std::function<void()> OnSessionComplete;
    std::function<void()> OnUpdateLevelTuningDetails;

    // Of the game that is played; none between games.
    const Stats &CurrentGameStats() const { return currentGameStats; }
    int32_t CurrentLevelIndex() const { return currentLevelIndex; }
    void SetCurrentLevelIndex(int32_t index);
    const Ref<MatchGame::AbstractLevelDefinition> &CurrentLevel() const { return currentLevel; }
    const std::vector<SoakTesterLevelLoadInfo> &LevelsToPlay() const { return levelsToPlay; }
    void SetLevelsToPlay(std::vector<SoakTesterLevelLoadInfo> levels) { levelsToPlay = std::move(levels); }

    // Beside a level's page it plays what that shows, not what was saved.
    Ref<AbstractInspectorController> levelPage;
    // False on a device, where the level's tuning stays as it is.
    virtual bool IsEditorSoak() const { return true; }
    virtual void StartTests(int32_t forceScenarioIdx = -1);
    // Sets the level, and tells whether that has worked.
    virtual void LoadLevel(SoakTesterLevelLoadInfo &levelLoadInfo, const std::function<void(bool)> &onLevelLoaded);
    virtual void SetNextScenario(bool initialUse, const SoakSession::ScenarioCallback &onScenarioSet);
    // And whether that was the last one before it.
    virtual int32_t GetNextLevelIndex(bool &cycleEnded);

    void PlaySelectedLevel(bool newLevel);
    // Nothing more is played. What is still on its way out of a level is booked, and nobody hears of an end. The device
    // keeps nothing of what a scenario has given it.
    void EndSession();
    // Whether that has to wait. Without ending the session, the game that is played counts as lost.
    bool StopTests(bool doOnReturnToMap, bool stopSession);

    static void Describe(TypeDescription<SoakTesterPlayer> type);

protected:
    void OnDestroyed() override;
    void SetCurrentLevel(Ref<MatchGame::AbstractLevelDefinition> level) { currentLevel = std::move(level); }
    // The level that the game would play in its place, if the test wants that.
    void TryLevelMapping(SoakTesterLevelLoadInfo &levelLoadInfo) const;

private:
    void SetCurrentGameStats(Stats stats);
    // Gives this device the modifications and tests that the scenario names, or takes those of the one before away.
    void UpdateMarkings(PexlarDeviceGroupMarking marking, const Action &onUpdated);
    // The running game keeps it for as long as it needs it.
    void LetGoOfLevel();
    void PlayLevelLoaded(const SoakTesterLevelLoadInfo &levelLoadInfo, bool newLevel);
    std::shared_ptr<PlayConfig> CreatePlayConfig(const SoakTesterLevelLoadInfo &levelLoadInfo);
    void OnReturnToMap(const Stats &gameStats, bool stopSession);
    void BookResult(const Stats &gameStats);
    bool IsLevelDone(const Stats &gameStats, const SoakTesterLevelLoadInfo &entry) const;
    void GoOn();
    void PlayNextLevel(int32_t index);
    Routine PassOver();

    std::vector<SoakTesterLevelLoadInfo> levelsToPlay;
    int32_t currentLevelIndex = 0;
    Ref<MatchGame::AbstractLevelDefinition> currentLevel;
    Stats currentGameStats;
    // The session's own copy, so that saving the level changes nothing in it.
    std::string loadedPath;
    std::unique_ptr<AssetLoader::Draft> levelCopy;
    // For all games of a level in a scenario.
    std::shared_ptr<PlayConfig> playConfig;
    bool hasMarkings = false;
    bool goesOnAfterStop = false;
    bool hasEnded = false;
};

}
