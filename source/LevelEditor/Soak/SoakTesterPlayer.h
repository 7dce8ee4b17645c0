#pragma once

#include "LevelEditor/Soak/LevelPlayer.h"
#include "LevelEditor/Soak/SoakSession.h"

#include "Engine/UI/Desktop/PexlarConsoleLogger.h"
#include "Foundation/AssetLoader.h"

namespace LevelEditor {

class AbstractInspectorController;

// Runs a session: plays one game after the other, records the results, and decides what comes next. The owner sets the
// properties and the callbacks.
class SoakTesterPlayer : public Component {
public:
    using Stats = std::shared_ptr<SoakGameStats>;

    SoakTesterPlayer() = default;

    SoakSession *Session = nullptr;
    Ref<SoakTesterDefinition> SoakSettings;
    Ref<LevelEditor::LevelPlayer> LevelPlayer;
    Ref<PexlarIGBPanel> IgbPanel;
    // Shows how the session begins, and problems that don't end it.
    Ref<Norvex::PexlarConsoleLogger> ConsoleLogger;

    std::function<void()> OnSetCurrentGameStats;
    std::function<void(int32_t index)> OnSetNextLevel;
    // newLevel tells whether this is the first game of the level.
    std::function<void(bool newLevel)> OnStartLevel;
    std::function<void(const SoakTesterLevelLoadInfo &level, bool success)> OnLevelLoad;
    std::function<void()> OnStopSessionEarly;
    std::function<void(const SoakTesterLevelLoadInfo &level)> OnGameComplete;
    std::function<void(const SetNextSessionCBParams &answer, bool initial)> OnScenarioSet;
    // Called when all games of a level are played.
    std::function<void()> OnScenarioSummarize;
    // Called when all levels have been played.
    std::function<void()> OnScenarioComplete;
    // Called when the same level is played again.
    std::function<void()> OnScenarioRepeat;
    std::function<void()> OnSessionComplete;
    std::function<void()> OnUpdateLevelTuningDetails;

    // The record of the game that is being played or has just ended. A null pointer while the next one is being loaded,
    // and after one that was broken off.
    const Stats &CurrentGameStats() const { return currentGameStats; }
    int32_t CurrentLevelIndex() const { return currentLevelIndex; }
    void SetCurrentLevelIndex(int32_t index);
    const Ref<MatchGame::AbstractLevelDefinition> &CurrentLevel() const { return currentLevel; }
    const std::vector<SoakTesterLevelLoadInfo> &LevelsToPlay() const { return levelsToPlay; }
    void SetLevelsToPlay(std::vector<SoakTesterLevelLoadInfo> levels) { levelsToPlay = std::move(levels); }

    // The workbench's page around the tester; may be null. If it shows the level, the level is played as it stands
    // there, with unsaved changes.
    Ref<AbstractInspectorController> levelPage;
    // False on a device, where the tuning of levels isn't changed.
    virtual bool IsEditorSoak() const { return true; }
    virtual void StartTests(int32_t forceScenarioIdx = -1);
    virtual void LoadLevel(SoakTesterLevelLoadInfo &levelLoadInfo, const std::function<void(bool)> &onLevelLoaded);
    virtual void SetNextScenario(bool initialUse, const SoakSession::ScenarioCallback &onScenarioSet);
    // Returns the index of the next level. cycleEnded becomes true if the current level is the last one.
    virtual int32_t GetNextLevelIndex(bool &cycleEnded);

    void PlaySelectedLevel(bool newLevel);
    // Ends the session, and removes the scenario's modifications and tests from the device. A game that is still
    // leaving its level is recorded, but OnSessionComplete isn't called.
    void EndSession();
    // Ends the session if stopSession is true. Otherwise ends only the current game, which then counts as lost. Returns
    // true if the end has to wait, for instance because a level is being loaded.
    bool StopTests(bool doOnReturnToMap, bool stopSession);

    static void Describe(TypeDescription<SoakTesterPlayer> type);

protected:
    void OnDestroyed() override;
    void SetCurrentLevel(Ref<MatchGame::AbstractLevelDefinition> level) { currentLevel = std::move(level); }
    // Replaces the level by the one that the game would load instead, if the test wants that.
    void TryLevelMapping(SoakTesterLevelLoadInfo &levelLoadInfo) const;

private:
    void SetCurrentGameStats(Stats stats);
    // Activates the scenario's modifications and A/B tests of the live configuration for this device, in place of those
    // of the previous scenario.
    void UpdateMarkings(PexlarDeviceGroupMarking marking, const Action &onUpdated);
    // Releases the copy of the level. If the running game still uses it, the copy lives until the game has left the
    // level.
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
    // The path of the loaded level, and the session's own copy of the level, which stays the same when a designer saves
    // the level.
    std::string loadedPath;
    std::unique_ptr<AssetLoader::Draft> levelCopy;
    // The configuration of all games of one level in one scenario.
    std::shared_ptr<PlayConfig> playConfig;
    bool hasMarkings = false;
    bool goesOnAfterStop = false;
    bool hasEnded = false;
};

}
