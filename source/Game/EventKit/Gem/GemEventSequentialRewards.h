#pragma once

#include "GemSdk/GemUserEvent.h"

namespace Tarrowby {

// The score at which a tier of rewards is won.
struct RewardTierConfig {
    // TargetScoreRaw counts from the event's beginning, TargetScoreInTier from the end of the tier before.
    int32_t TargetScoreRaw = 0;
    int32_t TargetScoreInTier = 0;
    Kelvane::GemSdk::ItemMap ItemAmountByItemId;
    // Whether points beyond the target of the previous tier count for this tier.
    bool AllowScoreOverflow = false;
};

struct CollectionEventRewardTierAdapter {
    // Throws a MissingKeyError if the reward isn't won by the score "scoreName".
    static RewardTierConfig ToRewardTierConfig(const Kelvane::GemSdk::GemEventReward &reward,
                                               std::string_view scoreName, int32_t previousTargetScore);
};

// A tier of rewards, won at a certain score. Events derive their own class, with the data that designers add to a
// reward.
template <typename TRewardData, typename TTier>
struct SequentialScoreRewardTier {
    int32_t TierIndex = 0;
    // The reward's id.
    std::string TierId;
    std::optional<TRewardData> RewardCustomData;
    RewardTierConfig Config;
    TTier *NextRewardTier = nullptr;
    TTier *PreviousRewardTier = nullptr;

    int32_t BaseScoreRaw() const { return PreviousRewardTier ? PreviousRewardTier->InternalTargetScoreRaw() : 0; }
    int32_t InternalTargetScoreRaw() const { return Config.TargetScoreRaw; }
    int32_t TargetScore() const { return Config.TargetScoreInTier; }

    void Initialize(int32_t index, const std::string &id, const Kelvane::GemSdk::GemEventReward &reward,
                    std::string_view scoreName, TTier *previous) {
        TierIndex = index;
        TierId = id;
        PreviousRewardTier = previous;
        if (reward.Data)
            RewardCustomData = reward.GetData<TRewardData>();
        Config = CollectionEventRewardTierAdapter::ToRewardTierConfig(reward, scoreName, BaseScoreRaw());
    }
};

// The rewards of a user event as tiers along one of its scores, with the player's current tier and those that he has
// won but not collected. Only the score is kept up to date, so make a new object whenever the user event is replaced. A
// pointer to one tier keeps all tiers alive.
template <typename TRewardData, typename TTier>
class GemEventSequentialRewards {
public:
    using UserEvent = Kelvane::GemSdk::GemUserEventPtr;
    using Tier = std::shared_ptr<const TTier>;
    using Tiers = std::vector<Tier>;

    GemEventSequentialRewards(UserEvent event, std::string scoreName)
        : gemUserEvent(std::move(event)), scoreName(std::move(scoreName)) {
        OrderedLinkedList = ToOrderedLinkedList();
        if (!OrderedLinkedList.empty())
            CurrentRewardTier = OrderedLinkedList[size_t(GetRewardTierInProgressIndex())];
        UpdateReadyToCollectTiers();
    }

    // Ordered by target.
    Tiers OrderedLinkedList;
    // The last tier once all are done; null if there are no tiers.
    Tier CurrentRewardTier;
    Tiers ToCollect;

    // --- The score: in all, in the current tier and in the next one ---

    int32_t RawScore() const {
        const int32_t *score = gemUserEvent->Scores ? gemUserEvent->Scores->Find(scoreName) : nullptr;
        return score ? *score : 0;
    }
    int32_t TotalScoreRaw() const { return RawScore(); }
    int32_t CurrentScoreInTier() const {
        return RawScore() - (CurrentRewardTier ? CurrentRewardTier->BaseScoreRaw() : 0);
    }
    int32_t NextScoreInTier() const {
        const bool hasNext = CurrentRewardTier && CurrentRewardTier->NextRewardTier;
        return RawScore() - (hasNext ? CurrentRewardTier->InternalTargetScoreRaw() : 0);
    }
    int32_t TargetScoreInTier() const { return CurrentRewardTier ? CurrentRewardTier->TargetScore() : 0; }
    // From 0 to 1, and beyond once the last tier is done.
    float CurrentRewardProgressPercentage() const {
        return TargetScoreInTier() ? float(CurrentScoreInTier()) / float(TargetScoreInTier()) : 0;
    }

    // Returns the candidate points, but no more than the current tier still needs. If the next tier allows overflow,
    // the last tier's target is the limit instead. Negative if the score is already beyond the limit.
    int32_t TryAndClampScorePerRewardTier(int32_t candidate) const {
        if (!CurrentRewardTier)
            return 0;
        const TTier &last = ShouldClampScore() ? *CurrentRewardTier : *GetLastRewardTier();
        return std::min(candidate, last.InternalTargetScoreRaw() - RawScore());
    }
    bool ShouldClampScore() const {
        const TTier *next = CurrentRewardTier ? CurrentRewardTier->NextRewardTier : nullptr;
        return !next || !next->Config.AllowScoreOverflow;
    }

    // --- The tiers ---

    std::vector<int32_t> GetAllTargetScores() const {
        std::vector<int32_t> targets;
        for (const Tier &tier : OrderedLinkedList)
            targets.push_back((targets.empty() ? 0 : targets.back()) + tier->TargetScore());
        return targets;
    }
    const Tier &GetSequentialScoreRewardTier(int32_t index) const { return OrderedLinkedList.at(size_t(index)); }
    Tier GetLastRewardTier() const { return OrderedLinkedList.empty() ? nullptr : OrderedLinkedList.back(); }
    // The index of the first tier whose target isn't reached, or of the last tier if all are; -1 without tiers.
    int32_t GetRewardTierInProgressIndex() const {
        const auto current = std::ranges::find_if(OrderedLinkedList, [score = RawScore()](const Tier &tier) {
            return tier->InternalTargetScoreRaw() > score;
        });
        return int32_t(current - OrderedLinkedList.begin()) - (current == OrderedLinkedList.end() ? 1 : 0);
    }
    // Makes the tiers from the user event.
    Tiers ToOrderedLinkedList() const;

private:
    void UpdateReadyToCollectTiers();

    UserEvent gemUserEvent;
    std::string scoreName;
};

template <typename TRewardData, typename TTier>
typename GemEventSequentialRewards<TRewardData, TTier>::Tiers
GemEventSequentialRewards<TRewardData, TTier>::ToOrderedLinkedList() const {
    using Reward = Kelvane::GemSdk::GemEvent::RewardMap::value_type;
    std::vector<const Reward *> rewards;
    if (gemUserEvent->Event && gemUserEvent->Event->Rewards)
        for (const Reward &reward : *gemUserEvent->Event->Rewards)
            rewards.push_back(&reward);
    std::ranges::stable_sort(rewards, {}, [this](const Reward *reward) {
        return CollectionEventRewardTierAdapter::ToRewardTierConfig(reward->second, scoreName, 0).TargetScoreRaw;
    });

    const auto row = std::make_shared<std::vector<TTier>>(rewards.size());
    Tiers tiers;
    for (size_t i = 0; i < rewards.size(); ++i) {
        TTier &tier = (*row)[i];
        TTier *previous = i ? &(*row)[i - 1] : nullptr;
        tier.Initialize(int32_t(i), rewards[i]->first, rewards[i]->second, scoreName, previous);
        if (previous)
            previous->NextRewardTier = &tier;
        tiers.emplace_back(row, &tier);
    }
    return tiers;
}

template <typename TRewardData, typename TTier>
void GemEventSequentialRewards<TRewardData, TTier>::UpdateReadyToCollectTiers() {
    ToCollect.clear();
    for (const Tier &tier : OrderedLinkedList) {
        const auto *reward = gemUserEvent->Rewards ? gemUserEvent->Rewards->Find(tier->TierId) : nullptr;
        if (tier->InternalTargetScoreRaw() > RawScore() || !reward)
            return;
        if (reward->AwardedAt && !reward->Claimed)
            ToCollect.push_back(tier);
    }
}

}
