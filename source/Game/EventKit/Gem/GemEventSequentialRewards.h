#pragma once

#include "GemSdk/GemUserEvent.h"

namespace Tarrowby {

// What is won at the end of one tier.
struct RewardTierConfig {
    // Counted from the event's beginning, and from the end of the tier before.
    int32_t TargetScoreRaw = 0;
    int32_t TargetScoreInTier = 0;
    Kelvane::GemSdk::ItemMap ItemAmountByItemId;
    // What is too much for the tier before may fill this one.
    bool AllowScoreOverflow = false;
};

struct CollectionEventRewardTierAdapter {
    // A reward that isn't won by this score is a MissingKeyError.
    static RewardTierConfig ToRewardTierConfig(const Kelvane::GemSdk::GemEventReward &reward,
                                               std::string_view scoreName, int32_t previousTargetScore);
};

// One tier of a row along a score. An event's own kind derives from it, with what its designers add to a reward.
template <typename TRewardData, typename TTier>
struct SequentialScoreRewardTier {
    int32_t TierIndex = 0;
    // That of the reward.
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

// The rewards of a user event as a row of tiers along one of its scores: which one the player is in, how far, and what
// he has won and not collected. The tiers are as they were when this was made, so make a new one whenever the user
// event is replaced; the score is the present one. Whoever keeps a tier keeps the whole row.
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

    // From the lowest target on.
    Tiers OrderedLinkedList;
    // The last one once all are done; none where there are no tiers.
    Tier CurrentRewardTier;
    Tiers ToCollect;

    // --- The score: in all, and from the beginning of the present tier and the next ---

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

    // How much of a gain counts. It ends with the present tier unless the next one takes what is too much; the last
    // tier takes no more than its target. May be negative.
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
    // The first whose target is not reached, or else the last; -1 without any.
    int32_t GetRewardTierInProgressIndex() const {
        const auto current = std::ranges::find_if(OrderedLinkedList, [score = RawScore()](const Tier &tier) {
            return tier->InternalTargetScoreRaw() > score;
        });
        return int32_t(current - OrderedLinkedList.begin()) - (current == OrderedLinkedList.end() ? 1 : 0);
    }
    // A new row.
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
