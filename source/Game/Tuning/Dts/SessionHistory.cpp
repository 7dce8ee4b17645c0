/*
 * Keeps three histories for the tuning server, of rounds, coins and other currencies, with at most
 * one entry per second in each. Currency changes arrive through listeners that the constructor
 * adds, while rounds arrive through AddRoundEntry. Both go through EntryOfNow, which finds or adds
 * the entry of the current second and enforces the cap. Copies of a Dictionary share their content
 * here, so writing to a returned entry changes the history itself.
 */
#include "Game/Tuning/Dts/SessionHistory.h"

#include "Game/Levels/LevelDataPayload.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/Levels.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"
#include "Game/Tuning/TunedPlayer.h"

#include "MatchGame/Presentation/ILevelManager.h"

#include "Engine/Utilities/TimeFormat.h"

namespace Tarrowby::Dts {

using namespace Norvex;

static void AddToCount(const Dictionary &counts, std::string_view key, int32_t amount) {
    const Value *before = counts.Find(key);
    counts.Set(key, (before ? Convert<int32_t>(*before) : 0) + amount);
}

// Remembers each starting quantity, so that the first change already gives a true difference. Only
// currencies in this snapshot are listened to.
SessionStats::SessionStats() : sessionStart(TimeFormat::NowCached()) {
    Inventory &inventory = *ServiceRef<User>()->GetComponent<Inventory>();
    for (const auto &[key, quantity] : inventory.DebugSnapshot()) {
        previousQuantities.emplace(key, quantity);
        inventory.GetCurrency(key)->AddListener(
            Delegate(this, key == "Coins" ? &SessionStats::OnHCChanged : &SessionStats::OnVCChanged));
    }
}

void SessionStats::Reset() {
    sessionWins = sessionRounds = 0;
    lastLevelIndex = levelIndex;
}

// A round's result shows only in the totals at the next call. With totals of 50 rounds and 20 wins
// at first, 51 and 21 next time mean one more round and a "win"; 51 and 20 mean "lose".
void SessionStats::AddRoundEntry(int32_t newLevelIndex, const Dictionary &roundData) {
    const Stats &stats = *ServiceRef<User>()->GetComponent<Stats>();
    lastLevelIndex = std::exchange(levelIndex, newLevelIndex);
    if (roundsAtSessionStart == 0) {
        roundsAtSessionStart = stats.TotalRoundsPlayed();
        winsAtSessionStart = stats.BeatenLevels();
    }
    const int32_t rounds = stats.TotalRoundsPlayed() - roundsAtSessionStart;
    // No further round has been counted since the last one handled, so a repeated call adds
    // nothing, though it has already moved levelIndex on.
    if (rounds <= sessionRounds)
        return;
    sessionRounds = rounds;
    const int32_t winsBefore = std::exchange(sessionWins, stats.BeatenLevels() - winsAtSessionStart);
    if (lastLevelIndex == 0)
        return;
    roundData.Set("result_type", sessionWins > winsBefore ? "win" : "lose");
    // Called for the new key and the cap. If this second already has an entry, EntryOfNow leaves
    // it alone, and the Set below replaces it.
    EntryOfNow(sessionRoundSequence, roundData);
    sessionRoundSequence.Set(ToText(TimeFormat::NowCached()), roundData);
}

Dictionary SessionStats::SessionHistorySequenceToDictionary() const {
    return {{"session_round_sequence", sessionRoundSequence},
            {"session_vc_sink_source_sequence", sessionVCDelta},
            {"session_hc_sink_source_sequence", sessionHCDelta}};
}

void SessionStats::OnVCChanged(Observable &currency) {
    const CurrencyChange change = CreateCurrencyDeltaEntry(currency);
    if (change.amount == 0)
        return;
    // Must be set before EntryOfNow, so that a new entry has a dictionary to count in. An existing
    // entry keeps its own, and changes within a second add up: -1 and +3 of one currency give 2.
    change.entry.Set("vc_delta", Dictionary());
    AddToCount(EntryOfNow(sessionVCDelta, change.entry)["vc_delta"].AsDictionary(), change.key, change.amount);
}

void SessionStats::OnHCChanged(Observable &currency) {
    const CurrencyChange change = CreateCurrencyDeltaEntry(currency);
    AddToCount(EntryOfNow(sessionHCDelta, change.entry), "hc_delta", change.amount);
}

SessionStats::CurrencyChange SessionStats::CreateCurrencyDeltaEntry(Observable &observed) {
    const auto &currency = dynamic_cast<const ICurrency &>(observed);
    const auto *levels = Services::Container().ResolveOpt<MatchGame::ILevelManager>();
    const bool isInLevel = levels && levels->LevelStatus() != MatchGame::LevelState::UNLOADED;
    // Outside a level, both the level and the round are recorded as -1.
    const int32_t level = isInLevel ? ServiceRef<ILevelDataPayload>()->CurrentLevel() : -1;
    const TunedPlayer player;
    const int32_t quantity = currency.Quantity();
    return {currency.Key(),
            quantity - std::exchange(previousQuantities[currency.Key()], quantity),
            {{"level_index", level},
             {"round_index", isInLevel ? player.progression.Levels()[level].FailedAttemptsSinceWin() : -1},
             {"level_cd", player.user.UnlockedLevel()}}};
}

// If this second already has an entry, the one passed in is dropped, so callers have to go on with
// the returned one.
Dictionary SessionStats::EntryOfNow(const Dictionary &history, const Dictionary &entry) {
    const std::string now = ToText(TimeFormat::NowCached());
    if (const Value *existing = history.Find(now))
        return existing->AsDictionary();
    history.Set(now, entry);
    EnforceHistoryCap(history, now);
    return entry;
}

void SessionStats::EnforceHistoryCap(const Dictionary &history, const std::string &key) {
    if (sessionHistoryCap == 0)
        return;
    timestampStrs.push_back(key);
    if (std::cmp_less_equal(history.Count(), sessionHistoryCap))
        return;
    // The list mixes the keys of all three histories, so the first one may belong to another. With
    // a cap of 2, coins at 10 and rounds at 11, 12 and 13, the search passes over 10 and removes
    // 11. It always finds a key, because EntryOfNow has just put this one into the history.
    const auto oldest = std::ranges::find_if(timestampStrs, [&](const std::string &each) { return history.Has(each); });
    history.Remove(*oldest);
    timestampStrs.erase(oldest);
}

}
