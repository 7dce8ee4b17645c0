#pragma once

#include "Game/Adverts/BasePlacementHandler.h"
#include "Game/LiveEvents/TallCake/IBakingOptInSource.h"

#include "Engine/Rewards/WeightedRewardModel.h"
#include "MatchGame/Presentation/ILevelManager.h"

// The placements of the game. Each adds its own conditions to the common rules, and says what it gives.
namespace Tarrowby {

class IDesperateBuyManager;

// The base for all placements but OOM (out of moves): they play a single advert.
class SingleAdPlacementHandler : public BasePlacementHandler {
public:
    bool IsSequenceEnabled() const override { return false; }
    // Takes the reward of one advert only; those of further adverts stay.
    Norvex::RewardModels TakeRewards() override { return Take(1); }
    static void Describe(TypeDescription<SingleAdPlacementHandler> type);
};

// A placement that draws its reward from a list, by weight.
class WeightedPlacementHandler : public SingleAdPlacementHandler {
public:
    static void Describe(TypeDescription<WeightedPlacementHandler> type);

protected:
    void ParseData(const Dictionary &data) override;
    void Reset() override;
    float GetRandomValue() override { return KeptRandomValue(); }
    // The drawn rewards in their order; empty if there is no table to draw from.
    Norvex::RewardModels Draw() const;

    int32_t minFails = 0;
    std::vector<Norvex::WeightedRewardModel> weightedRewards;

private:
    void OnLevelLoadComplete() { ForgetRandomValue(); }
};

// Offers a booster before a level to a player who has failed it.
class EABPlacementHandler : public WeightedPlacementHandler {
public:
    bool CanPlay() override;
    // Saves the reward until the level takes it.
    void GrantRewards() override;
    static void Describe(TypeDescription<EABPlacementHandler> type);

private:
    bool PickReward();

    std::optional<Norvex::RewardModel> pickedReward;
};

// Offers a booster before a level of the Island Stroll to a player who has failed it.
class PIEPlacementHandler final : public EABPlacementHandler {
public:
    static void Describe(TypeDescription<PIEPlacementHandler> type);
};

// Offers a booster that the player is short of.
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

// Offers one more spin of the daily spinner.
class EXSPlacementHandler final : public SingleAdPlacementHandler {
public:
    bool CanPlay() override;
    void GrantRewards() override;
    static void Describe(TypeDescription<EXSPlacementHandler> type);

private:
    void ParseData(const Dictionary &data) override;

    Norvex::RewardModel reward;
};

// Offers one more spin of the daily wheel.
class EXS2PlacementHandler final : public SingleAdPlacementHandler {
public:
    bool CanPlay() override;
    static void Describe(TypeDescription<EXS2PlacementHandler> type);
};

// Lets the player enter the tier challenge.
class RUDOPlacementHandler final : public SingleAdPlacementHandler, public IBakingOptInSource {
public:
    void GrantRewards() override;
    static void Describe(TypeDescription<RUDOPlacementHandler> type);

private:
    void ParseData(const Dictionary &data) override;

    std::optional<Norvex::RewardModel> reward;
};

// Offers tokens of the colour scramble event. That event's popup grants them, not this class.
class OOPSPlacementHandler final : public SingleAdPlacementHandler {
public:
    static void Describe(TypeDescription<OOPSPlacementHandler> type);
};

// An advert between two screens, on the main map only.
class INTPlacementHandler final : public SingleAdPlacementHandler {
public:
    bool CanPlay() override;
    void GrantRewards() override {}
    static void Describe(TypeDescription<INTPlacementHandler> type);
};

// Offers a heart to a player who has none.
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

// Offers more moves, once for each attempt, to a player who has run out of them. Trap: call CanPlay only once, and keep
// its answer, since a second call for the same loss may return false.
class OOMPlacementHandler final : public BasePlacementHandler, public IOOMPlacementHandler {
public:
    void Initialize(const VideoAdsConfigV2::Properties &propertiesConfig,
                    const VideoAdsConfigV2::GlobalLimit *globalLimitConfig) override;
    bool CanPlay() override;
    // Saves the rewards until DesperateBuyUIFlow takes them. If the placement has a sequence of adverts, these are the
    // rewards of its first step.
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

// Offers a further reward after a win.
class WINPlacementHandler final : public SingleAdPlacementHandler {
public:
    static constexpr std::string_view TIMEBOX = "PostLevelVideoAdReward";
    static constexpr int64_t TIMEBOX_SECONDS = 30;

    // The rewards that the advert would pay, drawn when the placement was chosen.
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
