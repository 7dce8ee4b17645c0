/*
 * Multiplies the factors of several independent modifiers into one moveModifier for a level. Apply
 * copies the matching entry into curConfig, which the private methods dereference unchecked, so
 * they may run only after that. It then records statistics, works out the age modifier and, if the
 * level qualifies, lets ApplyModifiers choose the rest, multiply and limit them. The chosen
 * modifiers are also copied to the public fields, which are emptied at each Apply. Some choices
 * write to PlayStats, so calling Apply has lasting effects beyond its record.
 */
#include "Game/Tuning/EveryoneHardDeltaTuningAdapter.h"

#include "Game/Configuration/GameConfig.h"
#include "Game/LiveEvents/WinStreak/IWinStreakEventModel.h"
#include "Game/LiveEvents/WinStreak/IWinStreakManager.h"
#include "Game/Player/FreshState.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/PlayStats.h"
#include "Game/Player/RainbowRun.h"
#include "Game/Player/Sessions/Sessions.h"
#include "Game/Player/User.h"

#include "Engine/LiveEvents/Quests/QuestModelManagerExtensions.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

// Takes a pointer or an optional. A change of 0.2 becomes the factor 1.2, and an absent modifier
// becomes 1, which leaves a product as it is.
template <typename Chosen>
static float MoveFactorOf(const Chosen &chosen) {
    return chosen ? 1 + chosen->change : 1;
}

// The public fields hold copies, so that they don't depend on the tables in curConfig, which the
// next Apply replaces.
template <typename Modifier>
static std::optional<Modifier> CopyOfModifier(const Modifier *chosen) {
    return chosen ? std::optional(*chosen) : std::nullopt;
}

// Rounds down, so 47 hours are 1 day. A time of 0 counts as very long ago.
static int64_t WholeDaysSince(int64_t time) { return (TimeFormat::NowCached() - time) / (24 * 3600); }

std::shared_ptr<MatchGame::TuningData> EveryoneHardDeltaTuningAdapter::Apply(int32_t levelId) {
    const Entry *entry =
        FirstEntry([&](const Entry &each) { return player.IsPayerOf(each) && player.IsAtPortal(each.openPortalKey); });
    // Set before the early return, so that neither the entry nor the modifiers of an earlier level
    // remain when no entry matches.
    curConfig = entry ? std::optional(*entry) : std::nullopt;
    ForgetModifiers();
    if (!entry)
        return nullptr;

    const auto record = std::make_shared<MatchGame::EveryoneHardDeltaTuningData>();
    record->id = entry->id;
    record->consecutiveWins = Statistics().ConsecutiveWins();
    record->consecutiveLosses = overrides.ENABLE_OVERRIDES ? overrides.LOSSES_OVERRIDE
                                                           : player.user.GetComponent<PlayStats>()->ConsecutiveLosses();
    // Built before ApplyModifiers, because ChooseNewContent may change TuningEOC; the details thus
    // show the flag as it was when the choice was made.
    record->details = GetAdapterDetails() + " " + GetStatsDetails();
    // Called even for levels below minLevel, since it also fills timeDiff. Such a level still gets
    // a record with its statistics, but its moveModifier stays at the initial value.
    const std::optional<LevelMoveModifier> age = GetLevelMoveModifierData(levelId, record->timeDiff);
    if (levelId >= entry->minLevel || player.IsInRainbowRun())
        ApplyModifiers(age, *record);
    // Must come last, as every choice above reads this switch.
    overrides.ENABLE_OVERRIDES = false;
    return record;
}

void EveryoneHardDeltaTuningAdapter::ForgetModifiers() {
    currentAverageWinsModifier.reset();
    currentPurchasesModifier.reset();
    currentNewContentModifier.reset();
    currentNewSessionModifier.reset();
    currentConsecutiveWinsModifier.reset();
    currentConsecutiveLossesModifier.reset();
    currentLevelMoveModifier.reset();
}

// Expects a filled curConfig and the consecutive wins and losses already in the record, from which
// it chooses two of the modifiers.
void EveryoneHardDeltaTuningAdapter::ApplyModifiers(const std::optional<LevelMoveModifier> &age,
                                                    MatchGame::EveryoneHardDeltaTuningData &record) {
    const Entry &entry = *curConfig;
    const TuningStatistics statistics = Statistics();
    const auto *streak = ChooseWinStreak();
    const auto *average = ChooseModifier(entry.avgWinsModifier, statistics.AverageWins(entry.avgWinsEvalDays));
    const auto *wins = ChooseModifier(entry.consecutiveWinsModifier, record.consecutiveWins);
    const auto *losses = ChooseModifier(entry.consecutiveLossesModifier, record.consecutiveLosses);
    const auto *purchase =
        ChooseModifier(entry.purchasesModifier, statistics.LastPurchasePrice(), statistics.RoundsAfterLastPurchase());
    const auto *content = ChooseNewContent();
    const auto *session = newSession.Choose(entry, statistics, player.progression.UnlockedLevel());
    const auto *lapsed = ChooseLapsed();
    // The win streak and lapsed modifiers have no such field; they are reported only through the
    // details.
    currentAverageWinsModifier = CopyOfModifier(average);
    currentPurchasesModifier = CopyOfModifier(purchase);
    currentNewContentModifier = CopyOfModifier(content);
    currentNewSessionModifier = CopyOfModifier(session);
    currentConsecutiveWinsModifier = CopyOfModifier(wins);
    currentConsecutiveLossesModifier = CopyOfModifier(losses);
    currentLevelMoveModifier = age;

    float product = MoveFactorOf(age) * MoveFactorOf(streak) * MoveFactorOf(average) * MoveFactorOf(wins) *
                    MoveFactorOf(losses) * MoveFactorOf(purchase) * MoveFactorOf(content) * MoveFactorOf(session);
    // The flag decides whether the lapsed factor is subject to the limits. With a product of 1.1,
    // a lapsed factor of 1.5 and a changeMax of 1.2, the result is 1.2 without the flag, but 1.1 *
    // 1.5 = 1.65 with it.
    if (!entry.cappedPostProcessLapsed)
        product *= MoveFactorOf(lapsed);
    // `changeMin` is a change, such as -0.2 for 20 % less, but `changeMax` is a factor, such as 1.2.
    product = product < 1 + entry.changeMin ? 1 + entry.changeMin : std::min(product, entry.changeMax);
    record.moveModifier = entry.cappedPostProcessLapsed ? product * MoveFactorOf(lapsed) : product;

    record.details += " ";
    if (age)
        record.details += Format("LevelMoveModifier: {{ type: {0}, tier{1}Period: {2}, tier{1}Modification: {3}}}",
                                 age->type, age->tier, age->period, age->change);
    record.details += DetailsOf(streak, wins, losses, average, purchase, content, session, lapsed);
}

std::optional<EveryoneHardDeltaTuningAdapter::LevelMoveModifier>
EveryoneHardDeltaTuningAdapter::GetLevelMoveModifierData(int32_t levelId, int64_t &timeDiff) const {
    const bool isOverridden = overrides.ENABLE_OVERRIDES;
    // 0 stands for "not known yet" and makes byAge compute the real age, so an override of 0 has
    // no effect on the age.
    timeDiff = isOverridden ? overrides.TIMEDIFF_OVERRIDE : 0;
    // Both periods count from the unlocking, and their ends are included. With periods of 86400
    // and 259200 seconds, an age of 100000 falls in tier 2, and 300000 gives nullopt. The age is
    // stored in timeDiff even if no tier fits.
    const auto byAge = [&](std::string_view type, bool isEnabled, const auto &tiers,
                           int64_t unlockedAt) -> std::optional<LevelMoveModifier> {
        // Without a time of unlocking there is no age to compute, unless a tester has entered one.
        if (!isEnabled || (unlockedAt == 0 && !isOverridden))
            return std::nullopt;
        if (timeDiff == 0)
            timeDiff = TimeFormat::NowCached() - unlockedAt;
        if (tiers && timeDiff <= tiers->tier1Period)
            return LevelMoveModifier{type, 1, tiers->tier1Period, tiers->tier1Modification};
        if (tiers && timeDiff <= tiers->tier2Period)
            return LevelMoveModifier{type, 2, tiers->tier2Period, tiers->tier2Modification};
        return std::nullopt;
    };

    const Entry &entry = *curConfig;
    const User &user = player.user;
    // Comes before the tests of world and episode, which therefore don't restrict the rainbow run.
    if (player.IsInRainbowRun())
        return byAge("rainbowRun", entry.rainbowRunEnabled, entry.rainbowRun,
                     user.GetComponent<RainbowRun>()->UnlockedTimestamp());
    // An override lifts only the condition on the episode; the world must be the default one in
    // either case.
    if (player.progression.Type() != WorldType::DEFAULT ||
        (player.progression.GetEpisodeFromLevel(levelId) != user.UnlockedEpisode() && !isOverridden))
        return std::nullopt;
    // While further episodes exist, the settings before the end of content apply; in the last
    // episode, the other set does.
    if (user.UnlockedEpisode() < user.MaxEpisode())
        return byAge("beforeEOC", entry.beforeEocEnabled, entry.beforeEoc, user.UnlockedEpisodeTimestamp());
    return byAge("eoc", entry.eocEnabled, entry.eoc, user.UnlockedEpisodeTimestamp());
}

// An override skips both the enabling setting and the state of the event, and takes the tier
// directly.
const WinstreakMoveChange *EveryoneHardDeltaTuningAdapter::ChooseWinStreak() const {
    if (overrides.ENABLE_OVERRIDES)
        return ChooseModifier(curConfig->winstreakMoveChange, overrides.WINSTREAK_OVERRIDE);
    const auto *streaks = Services::Container().ResolveOpt<IWinStreakManager>();
    const auto *quests = Services::Container().ResolveOpt<IQuestModelManager>();
    const bool isRunning = curConfig->winstreakMoveChangeEnabled && streaks && streaks->CanApplyOnLevel() && quests &&
                           QuestModelManagerExtensions::HasActiveQuest<IWinStreakEventModel>(*quests);
    // isRunning implies that streaks isn't null.
    return isRunning ? ChooseModifier(curConfig->winstreakMoveChange, streaks->GetCurrentTier()) : nullptr;
}

// Chooses the help for a player who had run out of levels. The stored flag TuningEOC stays set as long as this help
// lasts.
const NewContentModifier *EveryoneHardDeltaTuningAdapter::ChooseNewContent() const {
    PlayStats &stats = *player.user.GetComponent<PlayStats>();
    const bool wasAtTheEnd = overrides.ENABLE_OVERRIDES ? overrides.REACH_EOC_OVERRIDE || overrides.TUNING_EOC_OVERRIDE
                                                        : stats.ReachEOC() || stats.TuningEOC();
    // This return leaves the stored flag as it is.
    if (curConfig->newContentModifier.empty() || !wasAtTheEnd)
        return nullptr;
    const auto *game = Services::Config()->Get<GameConfig>();
    // Without a GameConfig the age counts from time 0 and becomes very large.
    const int64_t age = TimeFormat::NowCached() - (game ? game->CurrentUnlockEpisodeTimestamp() : 0);
    const double hours = overrides.ENABLE_OVERRIDES ? overrides.PASSED_HOURS_OVERRIDE : static_cast<double>(age) / 3600;
    const NewContentModifier *chosen = ChooseModifier(curConfig->newContentModifier, hours);
    // Compares the factor rather than the pointer, so a chosen modifier with a change of 0 also
    // clears the flag. Once set, the flag keeps the player eligible even when ReachEOC is no
    // longer true.
    stats.SetTuningEOC(MoveFactorOf(chosen) != 1);
    return chosen;
}

// Chooses the help for a player who has come back after a long break; null if there is none. It only begins a day after
// his return.
const LapsedModifier *EveryoneHardDeltaTuningAdapter::ChooseLapsed() const {
    const std::vector<LapsedModifier> &table = curConfig->lapsedModifier;
    if (table.empty())
        return nullptr;
    PlayStats &stats = *player.user.GetComponent<PlayStats>();
    const int64_t days = overrides.ENABLE_OVERRIDES ? overrides.LAPSED_ACTIVATE_DAYS_OVERRIDE
                                                    : WholeDaysSince(stats.EHDLapsedModifierActivateTime());
    // std::ranges::max needs a table that isn't empty, which the return above guarantees. Negative
    // durations count as 0.
    const int64_t longest = std::max(0, std::ranges::max(table, {}, &LapsedModifier::daysDuration).daysDuration);
    const int64_t lastStart = player.user.GetComponent<Sessions>()->LastStartAt();
    // A new period begins only after the longest help and the cooldown have passed: with 7 and 30
    // days, from day 38 on. The first comparison keeps a negative cooldown from cutting a running
    // period short.
    if (days > longest && days > longest + curConfig->lapsedCooldownDays && lastStart > 0 &&
        WholeDaysSince(lastStart) >= curConfig->lapsedDaysRequired && IsStateFresh())
        stats.SetEHDLapsedModifierActivateTime(TimeFormat::NowCached());
    // Uses the days counted before a possible restart above. Later calls see 0 days until the
    // first full day is over, and return null.
    return days >= 1 ? ChooseModifier(table, days) : nullptr;
}

std::string EveryoneHardDeltaTuningAdapter::GetAdapterDetails() const {
    return Format("minLevel: {0} changeMin: {1} changeMax: {2}", curConfig->minLevel, curConfig->changeMin,
                  curConfig->changeMax);
}

// The values from TuningStatistics follow the overrides, but the session times and the two EOC
// flags are the player's stored ones.
std::string EveryoneHardDeltaTuningAdapter::GetStatsDetails() const {
    const TuningStatistics statistics = Statistics();
    const Sessions &sessions = *player.user.GetComponent<Sessions>();
    const PlayStats &stats = *player.user.GetComponent<PlayStats>();
    return Format("avgWins: {0} purchasePrice: {1} roundSincePurchase: {2} lastStartAt: {3} currentStartAt: {4} "
                  "hoursBetweenSessions: {5:F2} roundSinceNewSession: {6} ReachEOC: {7} TuningEOC: {8} ",
                  statistics.AverageWins(curConfig->avgWinsEvalDays), statistics.LastPurchasePrice(),
                  statistics.RoundsAfterLastPurchase(), sessions.LastStartAt(), sessions.CurrentStartAt(),
                  statistics.HoursBetweenSessions(), statistics.RoundsPerSession(), stats.ReachEOC(),
                  stats.TuningEOC());
}

DESCRIBED_TYPE(TuningAdapterDefinitionOf<EveryoneHardDeltaTuningAdapter>,
               "Tarrowby.EveryoneHardDeltaTuningAdapterDefinition")

}
