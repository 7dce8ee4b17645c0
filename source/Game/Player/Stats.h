#pragma once

#include "Game/Player/AdViews.h"
#include "Game/Player/Days/AdRecords.h"
#include "Game/Player/Records/PurchaseStats.h"
#include "Game/Player/StateComponent.h"

namespace Tarrowby {

// What the player has done over all levels and events.
class Stats final : public StateComponent {
public:
    Stats() : StateComponent("stats") {}
    void Initialize() override;
    void UpdateStateDictionary(const Dictionary &state) override;

    STORED_KEY(Stars, "stars", int32_t, 0, WriteBack);
    STORED_KEY(BeatenLevels, "beatenLevels", int32_t, 0, WriteBack);
    STORED_KEY(FirstAttemptWins, "firstAttemptWins", int32_t, 0, WriteBack);
    STORED_KEY(TotalRoundsPlayed, "totalRoundsPlayed", int32_t, 0, WriteBack);
    // In Unix seconds.
    STORED_KEY(LastUnlockedLevelTimestamp, "lastUnlockedLevelTimestamp", int64_t, 0, WriteBack);

    // Wins in a row. A level that is being played counts as lost until it is won.
    STORED_KEY(CurrentWinStreak, "currentWinStreak", int32_t, 0, WriteBack);
    // Wins in a row, or losses as a negative number.
    STORED_KEY(WinLoseStreak, "winLoseStreak", int32_t, 0, WriteBack);
    // Counts one more win if the type is "win", otherwise one more loss.
    void UpdateWinLoseStreak(std::string_view streakType) const;

    // Each WorldType has counts of its own.
    int32_t GetGoldMedalCount(int32_t worldType) const;
    void SetGoldMedalCount(int32_t value, int32_t worldType) const;
    int32_t GetDiamondStarsCount(int32_t worldType) const;
    void SetDiamondStarsCount(int32_t value, int32_t worldType) const;

    // For the tuning after a long absence: which of its tiers applies, as an index or -1 for none, and the wins since
    // the player's return.
    STORED_KEY(CurrentReturningPlayerIndex, "currentReturningPlayerIndex", int32_t, -1, WriteBack);
    STORED_KEY(CurrentReturningPlayerWins, "currentReturningPlayerWins", int32_t, 0, WriteBack);

    STORED_KEY(BiscaneClimbTiersWins, "biscaneClimbTiersWins", int32_t, 0, WriteBack);
    STORED_KEY(BiscaneClimbChampionWins, "biscaneClimbChampionWins", int32_t, 0, WriteBack);
    STORED_KEY(HintWordCount, "hintWordCount", int32_t, 0, WriteBack);
    STORED_KEY(BingoV2BingosCompleted, "bingoV2BingosCompleted", int32_t, 0, WriteBack);
    STORED_KEY(KenoCardsSubmitted, "kenoCardsSubmitted", int32_t, 0, WriteBack);
    STORED_KEY(KenoMatchesMade, "kenoMatchesMade", int32_t, 0, WriteBack);

    // Counters of what has happened on boards, such as broken pieces and combos.
    Dictionary Board() const { return GetSubDictionary("board", true); }

    // Call these for each use instead of keeping the results, which refer to the old tree after a change of the state.
    PurchaseStats Purchase() const { return PurchaseStats(dict); }
    AdTrackingState AdTracking() const { return AdTrackingState(dict); }
    const Tarrowby::AdViews &AdViews() const { return adViews; }
    const Tarrowby::GlobalAdViews &GlobalAdViews() const { return globalAdViews; }

private:
    void OnCoinsBalanceChanged(CoinBalanceChanged &event) { Purchase().OnCoinsBalanceChanged(event); }

    Tarrowby::AdViews adViews{dict};
    Tarrowby::GlobalAdViews globalAdViews{dict};
};

}
