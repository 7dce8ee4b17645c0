#pragma once

#include "Game/EventKit/Leaderboards/LeaderboardsServiceWrapper.h"
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemComponent.h"
#include "Game/LiveEvents/LastBaker/IBattleLeaderboardModels.h"

#include "Hostside/Frames/Routine.h"

namespace Tarrowby {

// The main road of the elimination: whenever a step ends, points are won or the events are fetched, it asks how the
// player stands, and has each component draw its consequences. A device whose clock is far off is told nothing, since
// it would judge the wrong step.
class BattleLeaderboardGemOrchestratorComponent final : public BattleLeaderboardGemComponent,
                                                        public IBattleLeaderboardGemOrchestrator {
public:
    static constexpr int64_t SERVER_TIME_SERVICE_MAX_OFFSET_SECONDS = 100;

    // Refreshes one second after the end of the current step.
    void RefreshTimer();
    void StopTimer() { refreshTimerRoutine.Stop(); }

    Kelvane::CommonSdk::FuturePtr<bool> RefreshAndEvaluateNow();
    // After a level. Points that the leaderboard doesn't take now wait for the next evaluation.
    Kelvane::CommonSdk::FuturePtr<bool> RefreshAndEvaluateWithScoreNow(int32_t scoreIncrement);

    // Both give pages whose places are up to date with what the player is shown elsewhere. The second adds him where he
    // belongs among its ranks and is missing.
    Page GetPlayersLeaderboardByPlayerHelper(uint32_t window) override;
    Page GetPlayersLeaderboardByRankHelper(uint32_t rank, uint32_t window) override;
    void ClaimAllClaimableRewardRecords() override;

    static void Describe(TypeDescription<BattleLeaderboardGemOrchestratorComponent> type);

private:
    static Routine WaitForEndOfStep(Ref<BattleLeaderboardGemOrchestratorComponent> self, float seconds);
    void OnRefreshTimer();
    void ReadAndEvaluate(const Kelvane::CommonSdk::SettableFuturePtr<bool> &evaluated);
    void HandleRefreshFlow(const LeaderboardEventPlayerSnapshot &snapshot);
    // Asks for a page once the leaderboard has all of his score.
    Page AskForPage(std::function<Page()> ask);
    // Why nothing may be asked now: there is no model, or the clock is off.
    std::exception_ptr Obstacle(std::string_view operation) const;

    Routine refreshTimerRoutine;
};

// Adds what the player has won to the leaderboard. What that hasn't confirmed is kept with the event, and may have
// counted all the same: so the next reading of his score tells what to send.
class BattleLeaderboardGemScoreComponent final : public BattleLeaderboardGemComponent {
public:
    // False where it was not taken.
    Kelvane::CommonSdk::FuturePtr<bool> AddScoreNow(int32_t scoreIncrement);
    // Where nothing can be sent now.
    void Keep(int32_t scoreIncrement);
    bool HasKept() const;
    // What the leaderboard lacks, by the score that was just read.
    int64_t Missing(const LeaderboardEventPlayerSnapshot &snapshot) const;
    Kelvane::CommonSdk::FuturePtr<bool> AddMissing(const LeaderboardEventPlayerSnapshot &snapshot);
    void OnRead(const LeaderboardEventPlayerSnapshot &snapshot);

    static void Describe(TypeDescription<BattleLeaderboardGemScoreComponent> type);

private:
    // Confirms so many additions.
    Kelvane::CommonSdk::FuturePtr<bool> Send(int64_t score, int32_t additions);

    int32_t underway = 0;
};

}
