/*
 * Looks up rewards by value in the event's settings, turns those settings into one line of text
 * for the log, and names their fields for reading. The TextOf overloads build on each other, from
 * a threshold or range through lists to a whole step, and ToString joins the results.
 */
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemCustomData.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"

#include <algorithm>

namespace Tarrowby {

// The order of the table matters where ranges overlap. With ranges 0 to 0, 1 to 4 and 5 to -1, the
// value 3 finds the second, 700 the third, and -1 none.
const RangeReward *RangeReward::Find(const std::vector<RangeReward> &table, int64_t value) {
    const auto found = std::ranges::find_if(table, [value](const RangeReward &range) { return range.Matches(value); });
    // Points into 'table', so the result is valid only as long as the table lives and isn't
    // changed.
    return found == table.end() ? nullptr : &*found;
}

// Must stand above the template, which couldn't find an overload for a built-in type that is
// declared later.
static std::string TextOf(int32_t threshold) { return ToText(threshold); }
static std::string TextOf(const RangeReward &range) {
    // Gives only the number of rewards, which keeps the line short.
    return Format("RangeReward(Min: {0}, Max: {1}, Rewards: {2})", range.Min, range.Max, int32_t(range.Rewards.size()));
}
template <typename T>
static std::string TextOf(const std::vector<T> &list) {
    std::string text;
    // The separator goes before each item but the first: 49, 24 and 9 become "[49, 24, 9]", and an
    // empty list "[]".
    for (const T &item : list)
        text += (text.empty() ? "" : ", ") + TextOf(item);
    return "[" + text + "]";
}
static std::string TextOf(const EliminationRewardStep &step) {
    return Format("EliminationRewardStep(ScoreTable: {0}, RankTable: {1})", TextOf(step.ScoreTable),
                  TextOf(step.RankTable));
}

std::string BattleLeaderboardGemCustomData::ToString() const {
    std::string steps;
    for (const EliminationRewardStep &step : EliminationRewardSteps)
        steps += (steps.empty() ? "" : ", ") + TextOf(step);
    // Only the steps get their brackets here; the other lists bring their own from TextOf.
    return Format("BattleLeaderboardGemCustomData(EliminationStepDurationMs: {0}, EliminationRankThresholds: {1}, "
                  "EliminationRewardSteps: [{2}], FinalRankRewards: {3}, OverrideLeaderboardId: \"{4}\", "
                  "OverrideSegment: \"{5}\", RainbowRunRequired: {6})",
                  EliminationStepDurationMs, TextOf(EliminationRankThresholds), steps, TextOf(FinalRankRewards),
                  OverrideLeaderboardId, OverrideSegment, RainbowRunRequired);
}

void RangeReward::Describe(TypeDescription<RangeReward> type) {
    type.Field<&RangeReward::Min>("min").Field<&RangeReward::Max>("max").Field<&RangeReward::Rewards>("rewards");
}
void EliminationRewardStep::Describe(TypeDescription<EliminationRewardStep> type) {
    type.Field<&EliminationRewardStep::ScoreTable>("scoreTable").Field<&EliminationRewardStep::RankTable>("rankTable");
}
void BattleLeaderboardGemCustomData::Describe(TypeDescription<BattleLeaderboardGemCustomData> type) {
    using Self = BattleLeaderboardGemCustomData;
    // A new setting needs an entry here to be described, and one in ToString to appear in the log.
    type.Field<&Self::EliminationStepDurationMs>("eliminationStepDurationMs")
        .Field<&Self::EliminationRankThresholds>("eliminationRankThresholds")
        .Field<&Self::EliminationRewardSteps>("eliminationRewardSteps")
        .Field<&Self::FinalRankRewards>("finalRankRewards")
        .Field<&Self::OverrideLeaderboardId>("overrideLeaderboardId")
        .Field<&Self::OverrideSegment>("overrideSegment")
        .Field<&Self::RainbowRunRequired>("rainbowRunRequired");
}

}
