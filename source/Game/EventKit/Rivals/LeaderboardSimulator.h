#pragma once

#include "Game/EventKit/Rivals/ILeaderboardSimulator.h"

namespace Tarrowby {

// Keeps the bots in the event's state. At each update they progress by the time that has passed and by the player's
// score. The settings of a bot name its kind: "botType": "playerShadowBot". The order of the bots is drawn anew for
// each race, and decides among equal scores.
//
// An event updates the leaderboard after each level, whenever the player looks at the race, and when he has begun a new
// session.
class LeaderboardSimulator final : public ILeaderboardSimulator {
public:
    int64_t LastUpdatedAt() const override;
    const Bots &GetBots() const override { return bots; }
    int32_t NumBots() const override;
    bool Initialized() const override { return initialized; }

    using ILeaderboardSimulator::Initialize;
    void Initialize(const ILeaderboardConfig &config, ILeaderboardState &state, const IBotConfig &botConfig,
                    IBotState &botState, bool reset) override;
    void ResetLeaderboard() override { Initialize(*config, *state, *botConfig, *botState, true); }
    void Clear() override;
    void UpdateLeaderboard(const Dictionary &updateData) override;
    void OnNewSessionDataEvent() override;

    int32_t GetPlayerRank(float playerScore, int32_t goal, LeaderboardTieBreakRule tieBreakRule,
                          int64_t playerCompletionTimestamp) const override;
    std::vector<int32_t> GetBotRanks(float playerScore, int32_t goal, LeaderboardTieBreakRule tieBreakRule,
                                     int64_t playerCompletionTimestamp) const override;

private:
    struct Participant;

    void CreateBots();
    void RestoreBots();
    int32_t SavedNumBots() const;
    std::vector<Participant> ParticipantsWith(const Participant &player, int32_t goal) const;

    Bots bots;
    const ILeaderboardConfig *config = nullptr;
    ILeaderboardState *state = nullptr;
    const IBotConfig *botConfig = nullptr;
    IBotState *botState = nullptr;
    bool initialized = false;
};

}
