/*
 * Computes one ratio for a level from several sources and returns it in a record, or null where
 * the adapter doesn't apply. Apply first lets a debug override replace everything; otherwise it
 * picks an entry and takes the greatest of the ratios for attempts, time gap, return and pregame
 * boosters. AddModifiers then adds its changes on top, so it has to come last. The returning
 * player's tier is kept in the player's Stats, but the booster cooldown only in this object, so
 * Apply has side effects and isn't a plain query.
 */
#include "Game/Tuning/DynamicColorWeightsTuningAdapter.h"

#include "Game/Player/FreshState.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Levels.h"
#include "Game/Player/SelectedBoosters.h"
#include "Game/Player/Sessions/Sessions.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"

#include "MatchGame/Board/Cells.h"

#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::TimeFormat;

// Needs a curve sorted by ascending position. An empty curve gives nullopt, because its begin is
// also its end.
template <typename Point>
static std::optional<int32_t> RatioOnCurve(const std::vector<Point> &curve, int32_t Point::*position, int32_t x) {
    const auto next = std::ranges::find_if(curve, [&](const Point &point) { return point.*position >= x; });
    // An exact hit is answered before the test for the beginning, or x at the first point would
    // count as lying before the curve.
    if (next != curve.end() && (*next).*position == x)
        return next->changeRatio;
    if (next == curve.begin())
        return std::nullopt;
    const Point &before = next[-1];
    if (next == curve.end())
        return before.changeRatio;
    // Here before.position < x < next.position, so the divisor is at least 1. With the points (2,
    // 10) and (5, 40), x = 3 gives 10 + 30 * 1 / 3 = 20. The 64-bit values keep the differences
    // from overflowing, and the division drops the fraction.
    const int64_t rise = int64_t(next->changeRatio) - before.changeRatio;
    return before.changeRatio +
           rise * (int64_t(x) - before.*position) / (int64_t((*next).*position) - before.*position);
}

// No modifier counts as 0. The clamp comes before the cast because converting a float that doesn't
// fit an int32_t is undefined; the cast drops the fraction, so 2.7 adds 2.
static int32_t RatioChangeOf(const FractionalMoveModifier *chosen) {
    return chosen ? static_cast<int32_t>(std::clamp(chosen->change, -1e6f, 1e6f)) : 0;
}

std::optional<int32_t> DynamicColorWeightsTuningAdapter::GetAttemptsRatio(const AttemptsDataCurve &curve,
                                                                          int32_t attempts) {
    return RatioOnCurve(curve.curve, &AttemptsData::attempts, attempts);
}

std::optional<int32_t> DynamicColorWeightsTuningAdapter::GetTimeGapRatio(const TimeGapDataCurve &curve,
                                                                         int32_t timeGap) {
    return RatioOnCurve(curve.curve, &TimeGapData::timeGap, timeGap);
}

std::shared_ptr<MatchGame::TuningData> DynamicColorWeightsTuningAdapter::Apply(int32_t levelId) {
    if (overrides.ENABLE_OVERRIDES)
        return TakeOverrides();
    const bool isNewest = player.progression.Type() == WorldType::DEFAULT && levelId == player.user.UnlockedLevel();
    if (!isNewest && !player.IsInRainbowRun())
        return nullptr;
    const Entry *entry = FirstEntry([&](const Entry &each) {
        return player.IsPayerOf(each, each.lapsedPayerDays) && player.IsInRangeOf(each, levelId);
    });
    if (!entry || player.IsTooCloseToTheEnd(*entry, levelId))
        return nullptr;

    const auto record = std::make_shared<Record>();
    const LevelData level = player.progression.Levels()[levelId];
    record->id = entry->id;
    record->attempts = level.FailedAttemptsToWin();
    // Whole days, rounded down: 90000 seconds are 1 day. Without a first attempt the record keeps
    // its initial timeGap.
    if (level.FirstAttemptAt() > 0)
        record->timeGap = static_cast<int32_t>((TimeFormat::NowCached() - level.FirstAttemptAt()) / (24 * 3600));

    // This assigns, while the later sources can only raise the value. With 20 from attempts, 35
    // from the time gap and 30 for returning, the ratio is 35 before the modifiers.
    if (!overrides.IGNORE_ATTEMPTS_CURVE)
        record->dynamicRatio = GetAttemptsRatio(entry->attemptsData, record->attempts).value_or(0);
    const auto raise = [&](std::optional<int32_t> ratio, bool isIgnored) {
        if (ratio && !isIgnored)
            record->dynamicRatio = std::max(record->dynamicRatio, *ratio);
    };
    raise(GetTimeGapRatio(entry->timeGapCurve, record->timeGap), overrides.IGNORE_TIME_GAP_CURVE);
    // The argument is evaluated even if the result is ignored, so the stored tier and wins are
    // still brought up to date.
    raise(TakeReturningRatio(*entry), overrides.IGNORE_RETURNING_PLAYER);
    raise(TakePregameBoosterRatio(*entry), false);
    AddModifiers(*entry, *record);
    // Cleared only after AddModifiers has read it. A level that returned early above leaves the
    // switch on for the next one.
    overrides.ENABLE_MODIFIER_OVERRIDES = false;
    return record;
}

std::shared_ptr<DynamicColorWeightsTuningAdapter::Record> DynamicColorWeightsTuningAdapter::TakeOverrides() {
    const auto record = std::make_shared<Record>();
    record->id = "OVERRIDE";
    record->attempts = overrides.ATTEMPT_OVERRIDE;
    record->timeGap = overrides.TIMEGAP_OVERRIDE;
    // The exchange also resets the stored ratio to 0, whereas the attempt and time gap values stay
    // for the next use. No modifiers are added to an overridden ratio.
    record->dynamicRatio = std::exchange(overrides.RATIO_OVERRIDE, 0);
    overrides.ENABLE_OVERRIDES = false;
    return record;
}

// Returns the dynamicRatio due to a player who was away; nullopt if there is none. His hours away choose one of the
// tiers, and his wins since his return a ratio in it.
std::optional<int32_t> DynamicColorWeightsTuningAdapter::TakeReturningRatio(const Entry &entry) const {
    const std::vector<ReturningPlayerData> &tiers = entry.returningPlayerData;
    if (tiers.empty())
        return std::nullopt;
    Stats &stats = *player.user.GetComponent<Stats>();
    const auto tierCount = static_cast<int32_t>(tiers.size());
    // A stored index that doesn't fit the present table, for instance after the table got shorter,
    // counts as no tier.
    int32_t tier =
        MatchGame::IsInside(stats.CurrentReturningPlayerIndex(), tierCount) ? stats.CurrentReturningPlayerIndex() : -1;
    int32_t wins = stats.CurrentReturningPlayerWins();
    // hoursAway is -1 in the first session, and while play on other devices isn't known yet.
    const int64_t lastStart = player.user.GetComponent<Sessions>()->LastStartAt();
    const int64_t hoursAway = lastStart > 0 && IsStateFresh() ? (TimeFormat::NowCached() - lastStart) / 3600 : -1;
    // Starts at the stored tier, so a shorter absence can't move the player down. The last match
    // counts: with tiers at 72 and 168 hours, 200 hours away choose the second.
    for (int32_t i = std::max(tier, 0); i < tierCount; i++) {
        if (hoursAway >= tiers[i].hours)
            tier = i, wins = 0;
    }

    std::optional<int32_t> ratio;
    // With the ratios {30, 20, 10}, one win gives 20. Three wins lie past the end, so the branch
    // below ends the help and stores -1 and 0.
    if (tier >= 0 && MatchGame::IsInside(wins, static_cast<int32_t>(tiers[tier].untilWinsRatios.size())))
        ratio = tiers[tier].untilWinsRatios[wins];
    else if (tier >= 0)
        tier = -1, wins = 0;
    stats.SetCurrentReturningPlayerIndex(tier);
    stats.SetCurrentReturningPlayerWins(wins);
    return ratio;
}

std::optional<int32_t> DynamicColorWeightsTuningAdapter::TakePregameBoosterRatio(const Entry &entry) {
    // With a pgbCooldown of 2, the two calls after a granted ratio return nullopt without looking
    // at the selection; the third looks again.
    if (currentPGBCooldown > 0) {
        currentPGBCooldown--;
        return std::nullopt;
    }
    const SelectedBoosters &selected = *player.user.GetComponent<SelectedBoosters>();
    if (std::ranges::none_of(Boosters::PreGameBoosters(),
                             [&](const auto &name) { return selected.GetCount(name) > 0; }))
        return std::nullopt;
    currentPGBCooldown = entry.pgbCooldown;
    return entry.pgbChangeRatio;
}

void DynamicColorWeightsTuningAdapter::AddModifiers(const Entry &entry, Record &record) {
    const TuningStatistics statistics(player.user, overrides.ENABLE_MODIFIER_OVERRIDES ? &overrides : nullptr);
    // An empty table is caught first, so the average isn't computed for nothing.
    const auto *average = overrides.IGNORE_AVG_WINS_MODIFIER || entry.avgWinsModifier.empty()
                              ? nullptr
                              : ChooseModifier(entry.avgWinsModifier, statistics.AverageWins(entry.avgWinsEvalDays));
    const auto *wins = overrides.IGNORE_CONSECUTIVE_WINS_MODIFIER
                           ? nullptr
                           : ChooseModifier(entry.consecutiveWinsModifier, statistics.ConsecutiveWins());
    const auto *purchase = overrides.IGNORE_PURCHASE_MODIFIER
                               ? nullptr
                               : ChooseModifier(entry.purchasesModifier, statistics.LastPurchasePrice(),
                                                statistics.RoundsAfterLastPurchase());
    const auto *session = overrides.IGNORE_NEW_SESSION_MODIFIER
                              ? nullptr
                              : newSession.Choose(entry, statistics, player.progression.UnlockedLevel());
    // Changes may be negative, and the sum isn't limited here.
    record.dynamicRatio +=
        RatioChangeOf(average) + RatioChangeOf(wins) + RatioChangeOf(purchase) + RatioChangeOf(session);
    record.details = DetailsOf(wins, average, purchase, session);
}

DESCRIBED_TYPE(TuningAdapterDefinitionOf<DynamicColorWeightsTuningAdapter>,
               "Tarrowby.DynamicColorWeightsTuningAdapterDefinition")

}
