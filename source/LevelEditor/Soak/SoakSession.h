#pragma once

#include "LevelEditor/Soak/PlayConfig.h"

namespace Norvex {
class PexlarConsoleLogger;
}

namespace LevelEditor {

// The result of the step to the next scenario.
struct SetNextSessionCBParams {
    // Whether no scenario is left.
    bool stopSession = true;
    // Despite the name, whether the scenario's configuration was applied without problems.
    bool questsActive = false;
};

// A report to whoever has started the session.
struct ISoakStatusParams {
    virtual ~ISoakStatusParams() = default;
};
struct SoakStatusSessionCompleteParams final : ISoakStatusParams {
    const SoakTesterDefinition *soakSetting = nullptr;
    // Whether the session was refused, or has failed.
    bool sessionException = false;
};
struct SoakStatusLevelTestCompleteParams final : ISoakStatusParams {
    SoakTesterLevelLoadInfo levelPathInfo;
};
struct SoakStatusLevelLoadParams final : ISoakStatusParams {
    SoakTesterLevelLoadInfo levelPathInfo;
    bool succeeded = false;
};

// The state of a session: the current level with all its games, and the totals of all levels.
class SoakSession {
public:
    using Stats = std::shared_ptr<SoakGameStats>;
    using AggregateType = AggregatableStats::AggregateType;
    using ScenarioCallback = std::function<void(const SetNextSessionCBParams &)>;

    Ref<MatchGame::AbstractLevelDefinition> curLevelDef;
    SoakTesterLevelLoadInfo curLevelInfo;
    SoakTesterDefinition::PlayMode playMode = SoakTesterDefinition::PlayMode::LiveModeAI;
    // The totals of all levels and scenarios.
    int32_t totalGamesPlayed = 0;
    int32_t totalGamesWon = 0;
    int32_t totalGamesLost = 0;
    int32_t totalGamesWonDB = 0;
    // The time at which the current level was begun.
    std::string timeStartedStr;
    bool newSession = false;
    bool newScenario = false;
    bool newCycle = false;
    // Despite the name, whether all games of the current level have been played.
    bool isLastGameOfScenario = false;
    // The win rate that the chosen model predicts for the level. The model is asked once, when all games are played.
    std::optional<Value> predictedWinRate;
    // The games of the current level.
    std::vector<SoakGameStats> gameStatsList;
    // Copies of the enabled scenarios, so that removing something from them doesn't change the definition.
    std::vector<SessionScenario> scenarioList;
    int32_t curScenarioIdx = -1;
    // Restarts the running game with another configuration. Without this callback, the session goes on at once.
    std::function<void(Action onRestarted)> restartGame;

    int32_t gamesPlayed() const { return static_cast<int32_t>(gameStatsList.size()); }
    int32_t numGamesWon() const { return Total(SoakGameStats::StatType::GAME_WON); }
    int32_t numGamesLost() const { return Total(SoakGameStats::StatType::GAME_LOST); }
    int32_t numGamesWonDB() const { return Total(SoakGameStats::StatType::GAME_WON_DB); }
    SessionScenario *currentScenario();
    int32_t numScenarios() const { return static_cast<int32_t>(scenarioList.size()); }
    float GetSessionStat(SoakGameStats::StatType statType, AggregateType aggregateType,
                         const AggregatableStats::Predicate<SoakGameStats> &predicate = {}) const;
    SoakGameStats::GoalsLeftTexts GetGoalsLeftEach5Str() const {
        return SoakGameStats::GetGoalsLeftEach5Str(gameStatsList);
    }

    void ResetAll(const std::vector<SessionScenario> &scenarios, int32_t scenarioIdx);
    // Called before each game. If newLevel is true, forgets the results of the previous level's games.
    void SetNewLevel(const Ref<MatchGame::AbstractLevelDefinition> &levelDef, const SoakTesterLevelLoadInfo &pathInfo,
                     bool newLevel, SoakTesterDefinition::PlayMode playMode);
    void AddGamePlayed(SoakGameStats gameStats);
    void IncrementTotalGamesWon() { ++totalGamesWon; }
    void IncrementTotalGamesLost() { ++totalGamesLost; }
    void IncrementTotalGamesWonDB() { ++totalGamesWonDB; }

    // Goes to the next scenario. The player starts afresh each time, with the configuration of the scenario. Problems
    // with it are written to the console, if there is one, and the session goes on.
    void SetNextScenario(const SoakTesterDefinition &soakSettings, Norvex::PexlarConsoleLogger *consoleLogger,
                         bool initialUse, const ScenarioCallback &onScenarioSet);
    // Lets the game's next start use its own configuration again. Called if a session ends before its last scenario.
    static void ForgetOverrides();

private:
    int32_t Total(SoakGameStats::StatType stat) const {
        return static_cast<int32_t>(GetSessionStat(stat, AggregateType::Total));
    }
    // Chooses the first scenario if initialUse is true, and otherwise the next one. Returns false if there is none left
    // to play.
    bool ChooseScenario(const SoakTesterDefinition &soakSettings, bool initialUse);
    // The files that override the game's configuration. If several have the same key, the last one is used.
    std::vector<Norvex::LocalConfigOverrideHelper::ConfigFile> Overrides(const SoakTesterDefinition &soakSettings);
};

}
