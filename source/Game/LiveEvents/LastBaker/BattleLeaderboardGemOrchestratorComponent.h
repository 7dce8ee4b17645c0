#pragma once

#include "Game/EventKit/Leaderboards/LeaderboardsServiceWrapper.h"
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemComponent.h"
#include "Game/LiveEvents/LastBaker/IBattleLeaderboardModels.h"

#include "Hostside/Frames/Routine.h"

namespace Tarrowby {

// Whenever a step ends, points are won or the events are fetched, asks the leaderboard for the player's rank and score,
// and passes them to the other components. Asks nothing while the device's clock is far off, as the current step is
// then unknown.
class BattleLeaderboardGemOrchestratorComponent final : public BattleLeaderboardGemComponent,
                                                        public IBattleLeaderboardGemOrchestrator {
public:
    static constexpr int64_t SERVER_TIME_SERVICE_MAX_OFFSET_SECONDS = 100;

    // Sets a timer that updates the player's rank and score one second after the event's current step ends.
    void RefreshTimer();
    void StopTimer() { refreshTimerRoutine.Stop(); }

    Kelvane::CommonSdk::FuturePtr<bool> RefreshAndEvaluateNow();
    // Sends the points of a level, then evaluates the event with the new score. Points that the leaderboard doesn't
    // accept now wait for the next evaluation.
    Kelvane::CommonSdk::FuturePtr<bool> RefreshAndEvaluateWithScoreNow(int32_t scoreIncrement);

    // These fetch the ranks around the player, or around the given rank. The second adds the player's own entry if it
    // belongs there but is missing. Both may also update the player's rank and score in the event.
    Page GetPlayersLeaderboardByPlayerHelper(uint32_t window) override;
    Page GetPlayersLeaderboardByRankHelper(uint32_t rank, uint32_t window) override;
    void ClaimAllClaimableRewardRecords() override;

    static void Describe(TypeDescription<BattleLeaderboardGemOrchestratorComponent> type);

private:
    static Routine WaitForEndOfStep(Ref<BattleLeaderboardGemOrchestratorComponent> self, DateTime end);
    void OnRefreshTimer();
    void ReadAndEvaluate(const Kelvane::CommonSdk::SettableFuturePtr<bool> &evaluated, bool isLastTry);
    void HandleRefreshFlow(const LeaderboardEventPlayerSnapshot &snapshot);
    // Calls `ask` once the leaderboard has all of the player's points.
    Page AskForPage(std::function<Page()> ask);
    // Why the leaderboard can't be asked now: there is no model, or the clock is off. Null if it can.
    std::exception_ptr Obstacle(std::string_view operation) const;

    Routine refreshTimerRoutine;
};

// Sends the player's points to the leaderboard. Until it has confirmed them, they are kept on this device, not in the
// event's data, which his other devices share.
//
// If no answer comes, the points count as arrived only if the score has grown by exactly their number, and not through
// another device. Otherwise they are sent again: rather once too often than never.
class BattleLeaderboardGemScoreComponent final : public BattleLeaderboardGemComponent {
public:
    // Sends the points to the leaderboard. Yields false if it didn't accept them.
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
        // The points that were sent, but not confirmed yet. ScoreBefore is the leaderboard's score without them.
        int32_t Sent = 0;
        int64_t ScoreBefore = 0;
    };

    Kept Read() const;
    void Write(const Kept &kept) const;
    void Confirm();

    Kelvane::CommonSdk::FuturePtr<bool> addition;
};

}
