#pragma once

#include "Engine/LiveEvents/IEventModel.h"
#include "Engine/Rewards/RewardModel.h"
#include "Foundation/Asset.h"

#include <map>

namespace Tarrowby {

class StampCardEventGemModel;
struct StampCardEventGemCustomData;

// A component of the stamp card: how large the present card is, and what it pays. The k-th won level stamps spot k,
// from 1 on. The last spot carries the grand prize.
class StampCardEventLayoutModel final : public DataAsset, public Norvex::IEventModelHolder {
public:
    using Rewards = std::map<int32_t, Norvex::RewardModel>;

    Norvex::IEventModel *EventModel() const override { return eventModel; }
    void SetEventModel(Norvex::IEventModel *model) override;

    // Takes the card that is being played from the event's state.
    void Initialize();
    // A new card, which begins now.
    void Setup(const StampCardEventGemCustomData &settings);
    // For the event's state.
    Dictionary ToDictionary() const;

    const Rewards &RewardMap() const { return rewards; }
    // None for a spot that carries nothing.
    const Norvex::RewardModel *GetRewardBySpotIndex(int32_t spotIndex) const;
    // Of each card, in milliseconds.
    int64_t Duration() const;

    // --- For testers: as if the player won so often a day, or had spent so much in a month ---

    // The grand prize stays away.
    void DebugRecalculateSpotCount(float averageWins);
    void DebugCalculateHeartCountAndGrandPrice(int32_t centsSpent);

    int32_t SpotCount = 0;
    int32_t HeartsCount = 0;
    // In coins.
    int32_t GrandPrice = 0;
    // What the card was sized by. They are not kept over a restart.
    float CachedAverageD7Win = 0;
    int32_t CachedTotalCentsSpentD30 = 0;
    // In Unix milliseconds.
    int64_t StartTime = 0;

    static void Describe(TypeDescription<StampCardEventLayoutModel> type);

private:
    void CalculateSpotCount(const StampCardEventGemCustomData &settings, float averageWins);
    void CalculateHeartCount(const StampCardEventGemCustomData &settings, int32_t centsSpent);
    void CalculateGrandPrice(const StampCardEventGemCustomData &settings, int32_t centsSpent);
    void DealRandomRewards(const StampCardEventGemCustomData &settings);

    Rewards rewards;
    Norvex::IEventModel *eventModel = nullptr;
    StampCardEventGemModel *stampCard = nullptr;
    // The share of levels that the player should have to win.
    float targetWinRate = 0;
};

}
