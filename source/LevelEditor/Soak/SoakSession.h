#pragma once

#include "LevelEditor/Soak/PlayConfig.h"

namespace Norvex {
class PexlarConsoleLogger;
}

namespace LevelEditor {

// The answer of a step to the next scenario.
struct SetNextSessionCBParams {
    // There is none left.
    bool stopSession = true;
    // The configuration of the scenario is in force.
    bool questsActive = false;
};

// What whoever has started a session hears of it.
struct ISoakStatusParams {
    virtual ~ISoakStatusParams() = default;
};
struct SoakStatusSessionCompleteParams final : ISoakStatusParams {
    const SoakTesterDefinition *soakSetting = nullptr;
    // It was refused, or has failed.
    bool sessionException = false;
};
struct SoakStatusLevelTestCompleteParams final : ISoakStatusParams {
    SoakTesterLevelLoadInfo levelPathInfo;
};
struct SoakStatusLevelLoadParams final : ISoakStatusParams {
    SoakTesterLevelLoadInfo levelPathInfo;
    bool succeeded = false;
};

// How a session stands: the level that is tested with all its games, and what has come of the others.
class SoakSession {
public:
    using Stats = std::shared_ptr<SoakGameStats>;
    using AggregateType = AggregatableStats::AggregateType;
    using ScenarioCallback = std::function<void(const SetNextSessionCBParams &)>;

    Ref<MatchGame::AbstractLevelDefinition> curLevelDef;
    SoakTesterLevelLoadInfo curLevelInfo;
    SoakTesterDefinition::PlayMode playMode = SoakTesterDefinition::PlayMode::LiveModeAI;
    // Of all levels and scenarios.
    int32_t totalGamesPlayed = 0;
    int32_t totalGamesWon = 0;
    int32_t totalGamesLost = 0;
    int32_t totalGamesWonDB = 0;
    // The time at which the level was begun.
    std::string timeStartedStr;
    bool newSession = false;
    bool newScenario = false;
    bool newCycle = false;
    // The level is summed up.
    bool isLastGameOfScenario = false;
    // As the chosen model sees the level; asked for once, when it is summed up.
    std::optional<Value> predictedWinRate;
    // Of the level.
    std::vector<SoakGameStats> gameStatsList;
    // Copies of those that are on. What is taken out of them stays in the definition.
    std::vector<SessionScenario> scenarioList;
    int32_t curScenarioIdx = -1;
    // Brings the running game back with another configuration; without it, steps that need it go on at once.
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
    // Before each game. The first one of a level forgets those of the level before.
    void SetNewLevel(const Ref<MatchGame::AbstractLevelDefinition> &levelDef, const SoakTesterLevelLoadInfo &pathInfo,
                     bool newLevel, SoakTesterDefinition::PlayMode playMode);
    void AddGamePlayed(SoakGameStats gameStats);
    void IncrementTotalGamesWon() { ++totalGamesWon; }
    void IncrementTotalGamesLost() { ++totalGamesLost; }
    void IncrementTotalGamesWonDB() { ++totalGamesWonDB; }

    // Goes to the next scenario. The player starts anew each time, with the configuration that the scenario wants.
    // Problems with that stand in the console, if there is one; the session goes on.
    void SetNextScenario(const SoakTesterDefinition &soakSettings, Norvex::PexlarConsoleLogger *consoleLogger,
                         bool initialUse, const ScenarioCallback &onScenarioSet);
    // For a session that ends before its last scenario: the next start of the game has its own configuration again.
    static void ForgetOverrides();

private:
    int32_t Total(SoakGameStats::StatType stat) const {
        return static_cast<int32_t>(GetSessionStat(stat, AggregateType::Total));
    }
    // Whether there is one to play.
    bool ChooseScenario(const SoakTesterDefinition &soakSettings, bool initialUse);
    // The files that differ from the game's own configuration. Of several for one key the last counts.
    std::vector<Norvex::LocalConfigOverrideHelper::ConfigFile> Overrides(const SoakTesterDefinition &soakSettings);
};

}
