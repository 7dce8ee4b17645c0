#pragma once

#include "Game/EventKit/Rivals/ILeaderboardSimulator.h"

#include <algorithm>
#include <string>

namespace Tarrowby {

// The base of the bots of a LeaderboardSimulator. A bot keeps all its values in the event's state, so that the race
// goes on after a restart. The score is stored in hundredths.
class AbstractLeaderboardBot : public ILeaderboardBot {
public:
    static constexpr int32_t scoreResolution = 100;
    static constexpr float maxScoreLimit = 3.4028236e36f;

    float Score() const final { return score; }
    bool Completed(int32_t goal) const final { return score >= float(goal); }
    int64_t CompletionTimestamp() const final { return GetStateData<int64_t>("completionTime", 0); }

    void InitializeFromConfig(const IBotConfig &config, IBotState &state, const ILeaderboardConfig &leaderboardConfig,
                              int32_t configIndex, int32_t stateIndex) override;
    void InitializeFromState(IBotState &state, const ILeaderboardConfig &leaderboardConfig,
                             int32_t stateIndex) override;
    // A bot that has finished never moves again.
    void MakeProgress(const Dictionary &updateData) final;
    void SetScore(float value, float scoreLimit);

    // For testers' tools.
    void DebugSetScore(float newScore, int32_t goal, float scoreLimit);
    void DebugPassTime(int64_t seconds, int32_t goal, float scoreLimit);

protected:
    virtual void MakeProgressInternal(const Dictionary &updateData) = 0;

    const ILeaderboardConfig &LeaderboardConfig() const { return *leaderboardConfig; }
    template <typename T>
    T GetStateData(std::string_view key, const std::type_identity_t<T> &defaultValue) const {
        return state->GetBotStateData<T>(stateIndex, key, defaultValue);
    }
    void SetStateData(std::string_view key, const Value &value) { state->SetBotStateData(stateIndex, key, value); }
    template <typename T>
    static T GetUpdateData(const Dictionary &updateData, std::string_view key,
                           const std::type_identity_t<T> &defaultValue);

private:
    void Initialize(IBotState &newState, int32_t newStateIndex, const ILeaderboardConfig &newLeaderboardConfig);

    IBotState *state = nullptr;
    int32_t stateIndex = 0;
    const ILeaderboardConfig *leaderboardConfig = nullptr;
    float score = 0;
};

// A bot that stays at the start, used if the game doesn't know the bot's kind.
class FallbackLeaderboardBot final : public AbstractLeaderboardBot {
public:
    std::string GetStateString() const override { return "{Type: fallbackBot}"; }

private:
    void MakeProgressInternal(const Dictionary &) override {}
};

// A bot that repeats one of the player's latest sessions: it wins at the same pace, and for as long. Then it stops
// until he begins a new session. If it leads by the leaderboard's "shadowBotCeil" points or more by then, it waits
// until he is closer.
//
// Settings: "sessionOffset" is 0 for his best session, 1 for the second best, and so on. The bot never does worse than
// "floorLevels" wins in "floorSeconds".
class PlayerShadowLeaderboardBot final : public AbstractLeaderboardBot {
public:
    void InitializeFromConfig(const IBotConfig &config, IBotState &state, const ILeaderboardConfig &leaderboardConfig,
                              int32_t configIndex, int32_t stateIndex) override;
    void InitializeFromState(IBotState &state, const ILeaderboardConfig &leaderboardConfig,
                             int32_t stateIndex) override;
    void OnNewSessionDataEvent() override { shouldFastForward = true; }
    std::string GetStateString() const override;

    int32_t SessionIndex() const { return GetStateData<int32_t>("sessionOffset", 0); }
    int32_t FloorLevelsCompleted() const { return GetStateData<int32_t>("floorLevels", 0); }
    int32_t FloorTimeSeconds() const { return GetStateData<int32_t>("floorSeconds", 1800); }
    // 0 for a bot that stands still.
    float PointsPerSecond() const { return MillisecondsPerPoint() > 0 ? 1000.f / float(MillisecondsPerPoint()) : 0; }
    int64_t SecondsLeft() const { return GetStateData<int64_t>("secondsLeft", 0); }
    // Whether the bot waits for the player.
    bool CeilingActive() const { return GetStateData<bool>("ceilActive", false); }

    // --- For testers ---

    void DebugSetPointsPerSecond(float pace);
    void DebugSetSecondsLeft(int64_t seconds) { SetStateData("secondsLeft", std::max<int64_t>(0, seconds)); }
    void DebugSetCeilingActive(bool isActive) { SetStateData("ceilActive", isActive); }

private:
    void MakeProgressInternal(const Dictionary &updateData) override;
    void SetDataFromSessions();

    int32_t MillisecondsPerPoint() const { return GetStateData<int32_t>("millisecondsPerPoint", 0); }
    float Ceiling() const { return float(LeaderboardConfig().LeaderboardConfigData<int32_t>("shadowBotCeil", 5)); }
    void SetPace(int64_t millisecondsPerPoint, int64_t secondsLeft);

    // Whether the next MakeProgress chooses anew which of the player's sessions the bot repeats, since there may be new
    // ones.
    bool shouldFastForward = false;
};

}
