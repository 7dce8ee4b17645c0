#pragma once

#include "Game/Adverts/BasePlacementHandler.h"
#include "Game/LiveEvents/TallCake/IBakingOptInSource.h"

#include "Engine/Rewards/WeightedRewardModel.h"
#include "MatchGame/Presentation/ILevelManager.h"

// The placements of the game. Each says when it may play besides the common rules, and what it gives.
namespace Tarrowby {

class IDesperateBuyManager;

// All but one play a single advert.
class SingleAdPlacementHandler : public BasePlacementHandler {
public:
    bool IsSequenceEnabled() const override { return false; }
    // Of one film. What others have earned stays.
    Norvex::RewardModels TakeRewards() override { return Take(1); }
    static void Describe(TypeDescription<SingleAdPlacementHandler> type);
};

// One that pays from a list, by weight.
class WeightedPlacementHandler : public SingleAdPlacementHandler {
public:
    static void Describe(TypeDescription<WeightedPlacementHandler> type);

protected:
    void ParseData(const Dictionary &data) override;
    void Reset() override;
    float GetRandomValue() override { return KeptRandomValue(); }
    // In their order; none where there is no table to draw from.
    Norvex::RewardModels Draw() const;

    int32_t minFails = 0;
    std::vector<Norvex::WeightedRewardModel> weightedRewards;

private:
    void OnLevelLoadComplete() { ForgetRandomValue(); }
};

// A booster before the level, for a player who has failed it.
class EABPlacementHandler : public WeightedPlacementHandler {
public:
    bool CanPlay() override;
    // The level takes it.
    void GrantRewards() override;
    static void Describe(TypeDescription<EABPlacementHandler> type);

private:
    bool PickReward();

    std::optional<Norvex::RewardModel> pickedReward;
};

// The same on the walk.
class PIEPlacementHandler final : public EABPlacementHandler {
public:
    static void Describe(TypeDescription<PIEPlacementHandler> type);
};

// A booster that the player is short of.
class PGBPlacementHandler final : public WeightedPlacementHandler {
public:
    bool CanPlay() override;
    void GrantRewards() override;
    static void Describe(TypeDescription<PGBPlacementHandler> type);

private:
    void ParseData(const Dictionary &data) override;

    int32_t inventoryThreshold = 0;
    std::vector<std::string> PreGameBoosters;
};

// One more spin of the daily spinner.
class EXSPlacementHandler final : public SingleAdPlacementHandler {
public:
    bool CanPlay() override;
    void GrantRewards() override;
    static void Describe(TypeDescription<EXSPlacementHandler> type);

private:
    void ParseData(const Dictionary &data) override;

    Norvex::RewardModel reward;
};

// One more spin of the daily wheel.
class EXS2PlacementHandler final : public SingleAdPlacementHandler {
public:
    bool CanPlay() override;
    static void Describe(TypeDescription<EXS2PlacementHandler> type);
};

// In the tier challenge, which the player enters by it.
class RUDOPlacementHandler final : public SingleAdPlacementHandler, public IBakingOptInSource {
public:
    void GrantRewards() override;
    static void Describe(TypeDescription<RUDOPlacementHandler> type);

private:
    void ParseData(const Dictionary &data) override;

    std::optional<Norvex::RewardModel> reward;
};

// Before a token of the colour scramble is lost. The event gives it back.
class OOPSPlacementHandler final : public SingleAdPlacementHandler {
public:
    static void Describe(TypeDescription<OOPSPlacementHandler> type);
};

// Between two screens, on the main map only.
class INTPlacementHandler final : public SingleAdPlacementHandler {
public:
    bool CanPlay() override;
    void GrantRewards() override {}
    static void Describe(TypeDescription<INTPlacementHandler> type);
};

// A heart for a player who has none.
class OOLPlacementHandler final : public SingleAdPlacementHandler {
public:
    bool CanPlay() override;
    void GrantRewards() override;
    void Reset() override;
    static void Describe(TypeDescription<OOLPlacementHandler> type);

private:
    float GetRandomValue() override { return KeptRandomValue(); }
    void OnHeartsChanged() { ForgetRandomValue(); }
};

// More moves for a player who has run out of them, once for each attempt. Right after a loss only: every check uses the
// loss up, unless the level stands as lost.
class OOMPlacementHandler final : public BasePlacementHandler, public IOOMPlacementHandler {
public:
    void Initialize(const VideoAdsConfigV2::Properties &propertiesConfig,
                    const VideoAdsConfigV2::GlobalLimit *globalLimitConfig) override;
    bool CanPlay() override;
    // The flow of the offer takes them. What comes after its row counts as the first of one.
    void GrantRewards() override;
    void Reset() override;

    Norvex::RewardModel Reward() const override { return SingleReward; }
    Norvex::RewardModels AvailableRewards() const override;
    bool RewardsGrantedOnAdWatchFail() const override { return rewardsGrantedOnAdWatchFail; }
    void SetRewardsGrantedOnAdWatchFail(bool value) { rewardsGrantedOnAdWatchFail = value; }
    void SetVideoAdForAttemptSeen(bool value) override { videoAdForAttemptSeen = value; }

    static void Describe(TypeDescription<OOMPlacementHandler> type);

private:
    void ParseData(const Dictionary &data) override;
    float GetRandomValue() override { return KeptRandomValue(); }
    void OnLevelLoadComplete();
    void OnLevelPreLose() { lostDispatched = true; }
    bool TakeLoss();
    bool AreEnoughGoalsLeft() const;

    int32_t minGoals = 0;
    float minGoalsRemainingPct = 0;
    int32_t startGoals = 0;
    bool lostDispatched = false;
    bool rewardsGrantedOnAdWatchFail = false;
    bool videoAdForAttemptSeen = false;
    Norvex::RewardModel SingleReward;
};

// Something on top of a win.
class WINPlacementHandler final : public SingleAdPlacementHandler {
public:
    static constexpr std::string_view TIMEBOX = "PostLevelVideoAdReward";
    static constexpr int64_t TIMEBOX_SECONDS = 30;

    // What it would pay. It was drawn when the placement was chosen.
    const Norvex::RewardModels &RewardModels() const { return rewardModels; }
    bool CanPlay() override;
    void GrantRewards() override;
    void Reset() override;
    static void Describe(TypeDescription<WINPlacementHandler> type);

private:
    void ParseData(const Dictionary &data) override;
    void OnWin() { isWon = true; }
    void OnLevelChange() { isWon = false; }

    int32_t minFails = 0;
    bool isWon = false;
    Norvex::RewardModels rewardModels;
};

}
