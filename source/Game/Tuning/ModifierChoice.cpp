/*
 * Matches a player's statistics with the entries of tuning tables. Every ChooseModifier overload
 * but the one for purchases runs its table through BestModifier, and brings its own test for a
 * threshold and its own rule for choosing between two that pass. TuningStatistics supplies values
 * to look up, most of them replaceable by overrides. NewSessionHelp joins both: it checks the
 * break between sessions, looks up the rounds played, and keeps a strong enough result while the
 * unlocked level stays the same.
 */
#include "Game/Tuning/ModifierChoice.h"

#include "Game/Player/FreshState.h"
#include "Game/Player/PlayStats.h"
#include "Game/Player/Sessions/Sessions.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"

namespace Tarrowby {

// Returns the best entry whose threshold holds: the first, unless isBetter prefers a later one.
template <typename Modifier, typename Holds, typename IsBetter>
static const Modifier *BestModifier(std::span<const Modifier> table, int32_t Modifier::*threshold, Holds holds,
                                    IsBetter isBetter) {
    // The result points into the table, so it must not outlive the table's storage. It is null for
    // an empty table.
    const Modifier *best = nullptr;
    for (const Modifier &modifier : table) {
        // The test of best comes first, since isBetter reads through it.
        if (holds(modifier.*threshold) && (!best || isBetter(modifier.*threshold, best->*threshold)))
            best = &modifier;
    }
    return best;
}

static bool NeverBetter(int32_t, int32_t) { return false; }

const WinstreakMoveChange *ChooseModifier(std::span<const WinstreakMoveChange> table, int32_t tier) {
    // The order of the table decides: with thresholds 10, 5 and 0, tier 7 gets the entry for 5,
    // but if 0 came first, it would win.
    const auto holds = [&](int32_t winsAtCap) { return winsAtCap <= tier; };
    return BestModifier(table, &WinstreakMoveChange::winsAtCap, holds, NeverBetter);
}

const AverageWinsModifier *ChooseModifier(std::span<const AverageWinsModifier> table, float averageWins) {
    // Compared as floats, so an average of 2.5 reaches 2 but not 3. Negative thresholds never
    // hold.
    const auto holds = [&](int32_t wins) { return wins >= 0 && static_cast<float>(wins) <= averageWins; };
    return BestModifier(table, &AverageWinsModifier::wins, holds, std::greater_equal());
}

const ConsecutiveWinsModifier *ChooseModifier(std::span<const ConsecutiveWinsModifier> table, int32_t wins) {
    const auto holds = [&](int32_t threshold) { return threshold >= 0 && threshold <= wins; };
    return BestModifier(table, &ConsecutiveWinsModifier::wins, holds, std::greater_equal());
}

const ConsecutiveLossesModifier *ChooseModifier(std::span<const ConsecutiveLossesModifier> table, int32_t losses) {
    // A threshold of 0 never holds, so a player without losses gets no entry.
    const auto holds = [&](int32_t threshold) { return threshold >= 1 && threshold <= losses; };
    return BestModifier(table, &ConsecutiveLossesModifier::losses, holds, std::greater());
}

const PurchasesModifier *ChooseModifier(std::span<const PurchasesModifier> table, float price, int32_t roundsSince) {
    const PurchasesModifier *chosen = nullptr;
    float bestPrice = 0;
    for (const PurchasesModifier &modifier : table) {
        if (modifier.minPrice > price || modifier.minPrice <= bestPrice)
            continue;
        // Raised even if the entry has expired, which leaves a cheaper one chosen. With prices 5
        // for 10 rounds and 20 for 3 rounds, a purchase of 25 made 5 rounds ago gets the entry for
        // 5.
        bestPrice = modifier.minPrice;
        if (roundsSince <= modifier.roundsDuration)
            chosen = &modifier;
    }
    return chosen;
}

const NewContentModifier *ChooseModifier(std::span<const NewContentModifier> table, double hours) {
    // The limit itself is excluded: at exactly 24 hours, an entry for 24 no longer holds.
    const auto holds = [&](int32_t newerThanHours) { return hours < newerThanHours; };
    return BestModifier(table, &NewContentModifier::newerThanHours, holds, std::less());
}

const NewSessionModifier *ChooseModifier(std::span<const NewSessionModifier> table, int32_t rounds) {
    // The limit itself is included here: round 3 still fits a duration of 3.
    const auto holds = [&](int32_t roundsDuration) { return rounds <= roundsDuration; };
    return BestModifier(table, &NewSessionModifier::roundsDuration, holds, std::less());
}

const LapsedModifier *ChooseModifier(std::span<const LapsedModifier> table, int64_t days) {
    const auto holds = [&](int32_t daysDuration) { return days <= daysDuration; };
    return BestModifier(table, &LapsedModifier::daysDuration, holds, NeverBetter);
}

float TuningStatistics::AverageWins(int32_t days) const {
    if (overrides)
        return static_cast<float>(overrides->AVG_WINS_OVERRIDE);
    // GetAverageWinsFromLastDays also deletes older wins. With 0 days, it would delete wins that other tuning entries
    // need.
    return days > 0 ? user.GetComponent<PlayStats>()->AverageWinsData().GetAverageWinsFromLastDays(days) : 0;
}

int32_t TuningStatistics::ConsecutiveWins() const {
    return overrides ? overrides->WINS_OVERRIDE : user.GetComponent<PlayStats>()->ConsecutiveWins();
}

float TuningStatistics::LastPurchasePrice() const {
    return overrides ? overrides->LAST_PURCHASE_PRICE_OVERRIDE
                     : static_cast<float>(user.GetComponent<Stats>()->Purchase().LastPurchaseDollarSpent());
}

int32_t TuningStatistics::RoundsAfterLastPurchase() const {
    return overrides ? overrides->ROUNDS_AFTER_LAST_PURCHASE_OVERRIDE
                     : user.GetComponent<PlayStats>()->RoundsAfterLastPurchase();
}

int32_t TuningStatistics::RoundsPerSession() const {
    return overrides ? overrides->ROUNDS_PER_SESSION_OVERRIDE : user.GetComponent<Sessions>()->RoundsPerSession();
}

double TuningStatistics::HoursBetweenSessions() const {
    const Sessions &sessions = *user.GetComponent<Sessions>();
    // The player may have played on another device until now, so no break is assumed.
    if (sessions.LastStartAt() == 0 || !IsStateFresh())
        return 0;
    // The cast precedes the division, so parts of hours count: 5400 seconds give 1.5.
    return static_cast<double>(sessions.CurrentStartAt() - sessions.LastStartAt()) / 3600;
}

const NewSessionModifier *NewSessionHelp::Choose(const StatisticModifiers &entry, const TuningStatistics &statistics,
                                                 int32_t unlockedLevel) {
    if (entry.newSessionModifier.empty())
        return nullptr;
    // Stores the new level and compares the old one in a single step.
    if (std::exchange(newSessionCachedLevel, unlockedLevel) != unlockedLevel)
        newSessionCachedResult.reset();
    // Comes before the check of the break, so the help goes on when the session's rounds exceed
    // the duration.
    if (newSessionCachedResult)
        return &*newSessionCachedResult;
    if (statistics.HoursBetweenSessions() <= entry.newSessionCooldownHours)
        return nullptr;
    const NewSessionModifier *chosen = ChooseModifier(entry.newSessionModifier, statistics.RoundsPerSession());
    // Keeps a copy, which doesn't depend on the table. The absolute value lets a change of -2 pass
    // a leastChange of 1.
    if (chosen && std::abs(chosen->change) >= leastChange)
        newSessionCachedResult = *chosen;
    return chosen;
}

}
