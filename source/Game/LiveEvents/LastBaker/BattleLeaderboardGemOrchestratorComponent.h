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
    static Routine WaitForEndOfStep(Ref<BattleLeaderboardGemOrchestratorComponent> self, DateTime end);
    void OnRefreshTimer();
    void ReadAndEvaluate(const Kelvane::CommonSdk::SettableFuturePtr<bool> &evaluated, bool isLastTry);
    void HandleRefreshFlow(const LeaderboardEventPlayerSnapshot &snapshot);
    // Asks for a page once the leaderboard has all of his score.
    Page AskForPage(std::function<Page()> ask);
    // Why nothing may be asked now: there is no model, or the clock is off.
    std::exception_ptr Obstacle(std::string_view operation) const;

    Routine refreshTimerRoutine;
};

// Adds what the player has won to the leaderboard. Until that has confirmed it, it is kept on this device: another one
// has its own points, and the event's data belong to both.
//
// The score is read before each addition, so without a connection nothing is sent. Whether one has counted whose answer
// was lost, the next reading tells:
//
//     the score has grown by just that        it has, unless another device has seen a new score meanwhile
//     it hasn't, or by something else         it is sent again: rather once too often than never
class BattleLeaderboardGemScoreComponent final : public BattleLeaderboardGemComponent {
public:
    // False where it was not taken.
    Kelvane::CommonSdk::FuturePtr<bool> AddScoreNow(int32_t scoreIncrement);
    // For the next SendKept.
    void Keep(int32_t scoreIncrement);
    bool HasKept() const;
    // Nobody knows whether the last addition has counted.
    bool HasUnanswered() const;
    // Sends what the leaderboard lacks, by the score that was just read. None where it has all.
    Kelvane::CommonSdk::FuturePtr<bool> SendKept(const LeaderboardEventPlayerSnapshot &snapshot);

    static void Describe(TypeDescription<BattleLeaderboardGemScoreComponent> type);

private:
    struct Kept {
        int32_t Unsent = 0;
        // Without an answer until now, and the score before that.
        int32_t Sent = 0;
        int64_t ScoreBefore = 0;
    };

    Kept Read() const;
    void Write(const Kept &kept) const;
    void Confirm();

    Kelvane::CommonSdk::FuturePtr<bool> addition;
};

}
