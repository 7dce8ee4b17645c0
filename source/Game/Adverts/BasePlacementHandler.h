#pragma once

#include "Game/Adverts/AbstractVideoAdPropertyHandler.h"

#include "Foundation/Random.h"

namespace Norvex {
class IRewardFlowManager;
class IRewardService;
}

namespace Tarrowby {

class ILevelProgressionManager;
class Inventory;
class Sessions;
class Stats;
class User;

// The rules for adverts that all placements share. They limit the adverts in an interval, for the placement and for its
// whole VideoType. They can also forbid adverts in a day's first session, or leave them to chance. CanPlay also
// restarts an interval that has passed.
class BasePlacementHandler : public AbstractVideoAdPropertyHandler {
public:
    void Initialize(const VideoAdsConfigV2::Properties &propertiesConfig,
                    const VideoAdsConfigV2::GlobalLimit *globalLimitConfig) override;
    bool CanPlay() override;
    std::optional<std::string> Id() const override { return ""; }
    Norvex::RewardModels EarnedRewards() const override;
    Norvex::RewardModels TakeRewards() override { return Take(SIZE_MAX); }
    // Saves a reward that has only the placement's name: the feature that has offered the advert knows what it brings.
    void GrantRewards() override { Save({Placement(), 1}); }

    // Whether several adverts play in a row.
    virtual bool IsSequenceEnabled() const;
    virtual void GrantSequenceStepRewards(int32_t stepIndex) { Keep(GetSequenceStepRewards(stepIndex)); }
    int32_t GetSequenceStepCount() const;
    Norvex::RewardModels GetAllSequenceRewards() const;
    // Empty where there is no such step.
    Norvex::RewardModels GetSequenceStepRewards(int32_t stepIndex) const;

    // Whether the debug menu forces this placement's adverts on, whatever the rules say.
    bool IsForcedOn() const;
    // "NonPayer", "Lapsed", "Active" or "Neutral".
    std::string PayerType() const;

    static void Describe(TypeDescription<BasePlacementHandler> type);

protected:
    BasePlacementHandler();

    void ParseData(const Dictionary &) override {}
    // From 0 to 1, in hundredths.
    virtual float GetRandomValue();
    // A random value that stays the same until ForgetRandomValue, so that every check of one level has the same result.
    float KeptRandomValue();
    void ForgetRandomValue() { keptRandomValue.reset(); }

    // Pays the reward at once, without a popup.
    void Apply(const Norvex::RewardModel &reward);
    // Saves the rewards for the feature that has offered the advert.
    void Keep(const Norvex::RewardModels &rewards);
    // Takes the oldest of the saved rewards, up to this number.
    Norvex::RewardModels Take(size_t most) const;
    // How often the player has tried the current level without winning it.
    int32_t FailedAttemptsToWin() const;

    static Norvex::IRewardService &RewardService();
    static Norvex::IRewardFlowManager &RewardFlow();
    static User &Player();
    // May be null.
    static ILevelProgressionManager *LevelProgression();
    static Tarrowby::Inventory &Inventory();
    static Tarrowby::Stats &Stats();
    static Tarrowby::Sessions &Sessions();

private:
    // The saved rewards. They are kept in the placement's record of watched adverts.
    List Saved(bool createIfMissing) const;
    void Save(const Norvex::RewardModel &reward) const;
    bool IsWithinGlobalLimit(int64_t now) const;
    bool IsWithinPlacementLimit(int64_t now) const;
    bool IsFirstSessionOfTheDay() const;

    RandomGenerator random;
    std::optional<float> keptRandomValue;
};

}
