#pragma once

#include "Game/EventKit/Rivals/ILeaderboardProviders.h"

#include <memory>
#include <vector>

// A leaderboard of simulated rivals. Times are Unix seconds, ranks count from 1.
namespace Tarrowby {

// The keys of the data that a leaderboard gets at each update. A missing value counts as 0, a missing limit as no
// limit.
struct LeaderboardUpdateKeys {
    // If missing, the leaderboard calculates this time itself.
    static constexpr std::string_view TIME_SINCE_LAST_UPDATE = "timeSinceLastUpdate";
    // The score at which the player or a bot has finished. If missing, all have finished.
    static constexpr std::string_view GOAL = "goal";
    static constexpr std::string_view PLAYER_SCORE = "playerScore";
    static constexpr std::string_view PLAYER_SCORE_DELTA = "playerScoreDelta";
    static constexpr std::string_view SCORE_LIMIT = "scoreLimit";
};

class ILeaderboardEntity {
public:
    virtual ~ILeaderboardEntity() = default;
    virtual float Score() const = 0;
    virtual int32_t ScoreRoundedDown() const { return int32_t(Score()); }
};

class ILeaderboardBot : public ILeaderboardEntity {
public:
    virtual bool Completed(int32_t goal) const = 0;
    // 0 until the bot has reached the goal.
    virtual int64_t CompletionTimestamp() const = 0;
    // Called at the start of a race; InitializeFromState is called when a stored race is loaded. All arguments must
    // outlive the bot.
    virtual void InitializeFromConfig(const IBotConfig &config, IBotState &state,
                                      const ILeaderboardConfig &leaderboardConfig, int32_t configIndex,
                                      int32_t stateIndex) = 0;
    virtual void InitializeFromState(IBotState &state, const ILeaderboardConfig &leaderboardConfig,
                                     int32_t stateIndex) = 0;
    virtual void MakeProgress(const Dictionary &updateData) = 0;
    // Lets the bot adapt to the player's earlier sessions.
    virtual void OnNewSessionDataEvent() {}
    // Returns the bot's state as a text for testers' tools.
    virtual std::string GetStateString() const = 0;
};

class ILeaderboardSimulator {
public:
    using Bots = std::vector<std::shared_ptr<ILeaderboardBot>>;
    // LeaderboardOrder: among equal scores the player comes first, then the bots in their order.
    enum class LeaderboardTieBreakRule : int32_t { None, LeaderboardOrder };

    virtual ~ILeaderboardSimulator() = default;
    virtual int64_t LastUpdatedAt() const = 0;
    virtual const Bots &GetBots() const = 0;
    virtual int32_t NumBots() const = 0;
    virtual bool Initialized() const = 0;

    // Begins a new race if "reset" is true, or else goes on with the stored one. All arguments must outlive the
    // simulator.
    virtual void Initialize(const ILeaderboardConfig &config, ILeaderboardState &state, const IBotConfig &botConfig,
                            IBotState &botState, bool reset) = 0;
    // `dataProvider` holds the settings and the state, both of the leaderboard and of its bots. The next overload takes
    // one object for the settings and one for the state.
    template <typename T>
    void Initialize(T &dataProvider, bool reset) {
        Initialize(dataProvider, dataProvider, dataProvider, dataProvider, reset);
    }
    template <typename TConfig, typename TState>
    void Initialize(const TConfig &configProvider, TState &stateProvider, bool reset) {
        Initialize(configProvider, stateProvider, configProvider, stateProvider, reset);
    }
    virtual void ResetLeaderboard() = 0;
    // Called when the race is over.
    virtual void Clear() = 0;

    // The keys are those of LeaderboardUpdateKeys.
    virtual void UpdateLeaderboard(const Dictionary &updateData) = 0;
    virtual void OnNewSessionDataEvent() = 0;

    virtual int32_t GetPlayerRank(float playerScore, int32_t goal, LeaderboardTieBreakRule tieBreakRule,
                                  int64_t playerCompletionTimestamp) const = 0;
    // The ranks of the bots, in the order of GetBots.
    virtual std::vector<int32_t> GetBotRanks(float playerScore, int32_t goal, LeaderboardTieBreakRule tieBreakRule,
                                             int64_t playerCompletionTimestamp) const = 0;
};

}
