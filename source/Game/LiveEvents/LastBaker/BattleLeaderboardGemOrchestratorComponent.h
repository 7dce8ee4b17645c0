#pragma once

#include "Game/EventKit/Leaderboards/LeaderboardsServiceWrapper.h"
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemComponent.h"
#include "Game/LiveEvents/LastBaker/IBattleLeaderboardModels.h"

#include "Hostside/Frames/Routine.h"

namespace Tarrowby {

// Whenever a step ends, points are won or the events are fetched, asks the leaderboard for the player's rank and score,
// and passes them to the other components. Refuses to ask if the device's clock is far off, since the wrong step would
// be judged.
class BattleLeaderboardGemOrchestratorComponent final : public BattleLeaderboardGemComponent,
                                                        public IBattleLeaderboardGemOrchestrator {
public:
    static constexpr int64_t SERVER_TIME_SERVICE_MAX_OFFSET_SECONDS = 100;

    // Refreshes one second after the end of the current step.
    void RefreshTimer();
    void StopTimer() { refreshTimerRoutine.Stop(); }

    Kelvane::CommonSdk::FuturePtr<bool> RefreshAndEvaluateNow();
    // Called after a level. Points that the leaderboard doesn't take now wait for the next evaluation.
    Kelvane::CommonSdk::FuturePtr<bool> RefreshAndEvaluateWithScoreNow(int32_t scoreIncrement);

    // Both functions also update the player's rank and score that are shown elsewhere. The second also adds the
    // player's own entry if it is missing among the page's ranks.
    Page GetPlayersLeaderboardByPlayerHelper(uint32_t window) override;
    Page GetPlayersLeaderboardByRankHelper(uint32_t rank, uint32_t window) override;
    void ClaimAllClaimableRewardRecords() override;

    static void Describe(TypeDescription<BattleLeaderboardGemOrchestratorComponent> type);

private:
    static Routine WaitForEndOfStep(Ref<BattleLeaderboardGemOrchestratorComponent> self, DateTime end);
    void OnRefreshTimer();
    void ReadAndEvaluate(const Kelvane::CommonSdk::SettableFuturePtr<bool> &evaluated, bool isLastTry);
    void HandleRefreshFlow(const LeaderboardEventPlayerSnapshot &snapshot);
    // Asks for a page once the leaderboard has all of the player's score.
    Page AskForPage(std::function<Page()> ask);
    // Why the leaderboard can't be asked now: there is no model, or the clock is off. Null if it can.
    std::exception_ptr Obstacle(std::string_view operation) const;

    Routine refreshTimerRoutine;
};

// Adds the player's points to the leaderboard. Until the leaderboard has confirmed them, they are kept on this device,
// not in the event's data: these are shared with the player's other devices, which have unconfirmed points of their
// own.
//
// The score is read before each addition, so without a connection nothing is sent. If the answer to an addition was
// lost, the next reading shows whether the points were added:
//
//     the score has grown by these points     they were added, unless another device has seen a new score meanwhile
//     anything else                           they are sent again: rather once too often than never
class BattleLeaderboardGemScoreComponent final : public BattleLeaderboardGemComponent {
public:
    // Yields false if the points were not taken.
    Kelvane::CommonSdk::FuturePtr<bool> AddScoreNow(int32_t scoreIncrement);
    // Keeps the points for the next SendKept.
    void Keep(int32_t scoreIncrement);
    bool HasKept() const;
    // True while it isn't known whether the points that were added last have counted.
    bool HasUnanswered() const;
    // Sends the points that the leaderboard lacks according to the snapshot. Returns null if it lacks none.
    Kelvane::CommonSdk::FuturePtr<bool> SendKept(const LeaderboardEventPlayerSnapshot &snapshot);

    static void Describe(TypeDescription<BattleLeaderboardGemScoreComponent> type);

private:
    struct Kept {
        int32_t Unsent = 0;
        // The points whose addition hasn't been answered; ScoreBefore is the leaderboard's score without them.
        int32_t Sent = 0;
        int64_t ScoreBefore = 0;
    };

    Kept Read() const;
    void Write(const Kept &kept) const;
    void Confirm();

    Kelvane::CommonSdk::FuturePtr<bool> addition;
};

}
