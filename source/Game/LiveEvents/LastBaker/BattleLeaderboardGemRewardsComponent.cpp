/*
 * Turns elimination results and the final rank into reward records and pays them out. The records
 * form one list in the event's state; earning and claiming read the whole list, change a copy and
 * store it again, so nothing is cached between calls. A record's rewards can be replaced until it
 * is claimed, and from then on it stays as it is. The record's id ties the steps together, as
 * earning finds a record by it and claiming marks the paid ones by it.
 */
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemRewardsComponent.h"

#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemEliminationComponent.h"
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemModel.h"
#include "Game/Rewards/ShownRewards.h"

#include "CommonSdk/Utils/JsonExtensions.h"
#include "Foundation/Describe.h"
#include "Foundation/Json.h"

namespace Tarrowby {

using namespace Norvex;

void BattleLeaderboardGemCustomRewardRecord::Describe(TypeDescription<BattleLeaderboardGemCustomRewardRecord> type) {
    using Self = BattleLeaderboardGemCustomRewardRecord;
    type.Field<&Self::Id>("Id")
        .Field<&Self::EarnedUtcMs>("EarnedUtcMs")
        .Field<&Self::ClaimedUtcMs>("ClaimedUtcMs")
        .Field<&Self::EarnedRewards>("EarnedRewards")
        .Field<&Self::Rank>("Rank")
        .Field<&Self::Score>("Score")
        .Field<&Self::StepType>("StepType");
}

// --- The records ---

BattleLeaderboardGemRewardsComponent::CustomRewardRecords BattleLeaderboardGemRewardsComponent::Records() const {
    // The result is a copy, so changes to it are lost unless they are passed to Store. It is empty
    // if there is no model or nothing has been stored yet.
    CustomRewardRecords records;
    const List stored = model ? model->GetStateData<List>(STATE_CUSTOM_REWARD_RECORDS, nullptr) : List(nullptr);
    if (stored)
        Kelvane::CommonSdk::PopulateFromTree(stored, records);
    return records;
}

// Replaces the whole stored list, so the caller must pass all records, not just the changed ones.
// Needs a model.
void BattleLeaderboardGemRewardsComponent::Store(const CustomRewardRecords &records) {
    model->SetStateData(STATE_CUSTOM_REWARD_RECORDS, Json::Parse(Kelvane::CommonSdk::ToJson(records)));
}

// --- Earning ---

static void Append(RewardModels &rewards, const std::vector<RangeReward> &table, int64_t value) {
    // A value that no range of the table covers adds nothing.
    if (const RangeReward *found = RangeReward::Find(table, value))
        rewards.insert(rewards.end(), found->Rewards.begin(), found->Rewards.end());
}

// A step can pay twice over, for the score and for the rank; both sets of rewards end up in one
// record.
static RewardModels RewardsOf(const EliminationRewardStep &step, int64_t score, int32_t rank) {
    RewardModels rewards;
    Append(rewards, step.ScoreTable, score);
    Append(rewards, step.RankTable, rank);
    return rewards;
}

void BattleLeaderboardGemRewardsComponent::EarnEliminationRewards(
    const std::vector<BattleLeaderboardGemEliminationData> &steps, bool hasCurrent) {
    if (!hasCurrent || !model)
        return;
    const std::vector<EliminationRewardStep> rewardSteps = model->CustomData().EliminationRewardSteps;
    // The id is built from the step's index, such as "elim_step_2" for index 2, so evaluating the
    // same step again finds the same record. Steps beyond the configured ones earn nothing.
    for (const auto &[index, score, rank] : steps)
        if (index < int32_t(rewardSteps.size()))
            EarnRewards("elim_step_" + ToText(index), RewardsOf(rewardSteps[index], score, rank), rank, score,
                        CustomRewardRecord::StepTypes::Elimination);
}

void BattleLeaderboardGemRewardsComponent::EarnFinalRankRewards(int32_t finalRank, int64_t finalScore,
                                                                bool hasCurrent) {
    if (!model || model->LeaderboardEventTimeLeft() > 0)
        return;
    // Comes before the checks below, so it also happens for a player who is missing from the
    // leaderboard, has no rank or was eliminated.
    model->TryMarkFinalRewardsEvaluated();
    // Rank 0 is the best rank and passes; a negative one means that the rank is unknown.
    if (!hasCurrent || finalRank < 0 || model->Eliminated())
        return;
    RewardModels rewards;
    Append(rewards, model->CustomData().FinalRankRewards, finalRank);
    EarnRewards("final_rank", std::move(rewards), finalRank, finalScore, CustomRewardRecord::StepTypes::Final);
}

void BattleLeaderboardGemRewardsComponent::EarnRewards(const std::string &id, RewardModels rewards, int32_t rank,
                                                       int64_t score, CustomRewardRecord::StepTypes stepType) {
    // Without rewards no record is added, and one that was stored earlier keeps its rewards.
    if (rewards.empty())
        return;
    CustomRewardRecords records = Records();
    const auto found = std::ranges::find(records, id, &CustomRewardRecord::Id);
    // Keeps a claimed reward from becoming claimable again when the same step is evaluated once
    // more.
    if (found != records.end() && found->ClaimedUtcMs)
        return;
    CustomRewardRecord &record = found != records.end() ? *found : records.emplace_back();
    // A record that was just added still has an empty Id, which tells it from one that was found.
    if (record.Id.empty())
        record = {.Id = id, .Rank = rank, .Score = score, .StepType = stepType};
    record.EarnedRewards = std::move(rewards);
    record.EarnedUtcMs = ServersTime::Now().UnixMilliseconds();
    Store(records);
}

// --- Claiming ---

bool BattleLeaderboardGemRewardsComponent::HasClaimableNow() const {
    return std::ranges::any_of(Records(), &CustomRewardRecord::IsClaimable);
}

BattleLeaderboardGemRewardsComponent::CustomRewardRecords
BattleLeaderboardGemRewardsComponent::GetAllClaimableRewardRecords() const {
    CustomRewardRecords records = Records();
    std::erase_if(records, [](const CustomRewardRecord &record) { return !record.IsClaimable(); });
    return records;
}

void BattleLeaderboardGemRewardsComponent::ClaimAllClaimableRewardRecords() {
    CustomRewardRecords claimed = GetAllClaimableRewardRecords();
    // Keeps the records whose payment went through. The others stay unmarked in the state and can
    // be claimed at the next call. Without a model the list is empty, so the model isn't touched
    // and Store isn't reached.
    std::erase_if(claimed, [&](const auto &record) { return !model->Pay(record.Id, record.EarnedRewards); });
    if (claimed.empty())
        return;
    // The full list is read again because `claimed` lacks the records that were claimed before or
    // couldn't be paid; storing it would delete them. With records A, B and C, of which only B was
    // paid now, all three are stored and B gets the time.
    CustomRewardRecords records = Records();
    for (CustomRewardRecord &record : records)
        if (std::ranges::count(claimed, record.Id, &CustomRewardRecord::Id) > 0)
            record.ClaimedUtcMs = ServersTime::Now().UnixMilliseconds();
    Store(records);
}

// --- Potential rewards ---

RewardModels BattleLeaderboardGemRewardsComponent::GetCurrentPotentialRewardsForScoreAndRank(int64_t score,
                                                                                             int32_t rank) const {
    if (!model)
        return {};
    const BattleLeaderboardGemCustomData customData = model->CustomData();
    RewardModels rewards;
    // Looks one step ahead of the current elimination step: -1 gives the first entry of the table,
    // 0 the second. In the last step the final rank's table counts instead, and the score has no
    // influence.
    const int32_t step = model->CurrentEliminationStep() + 1;
    if (model->IsLastStep())
        Append(rewards, customData.FinalRankRewards, rank);
    else if (step >= 0 && step < int32_t(customData.EliminationRewardSteps.size()))
        rewards = RewardsOf(customData.EliminationRewardSteps[step], score, rank);
    // The score and the rank may grant the same kind of reward, which is merged into one entry
    // here. Nothing is stored, as these rewards aren't earned yet.
    return RewardModelUtil::MergeSameKey(rewards);
}

void BattleLeaderboardGemRewardsComponent::Describe(TypeDescription<BattleLeaderboardGemRewardsComponent> type) {
    type.Base<BattleLeaderboardGemComponent>();
}
DESCRIBED_TYPE(BattleLeaderboardGemRewardsComponent, "Tarrowby.BattleLeaderboardGemRewardsComponent")

}
