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

// The rules that all of the game's placements share: how many adverts in which time, for all of a type and for the
// placement alone, whether on the first session of a day, and how likely. Asking counts: an interval that has passed
// begins anew.
class BasePlacementHandler : public AbstractVideoAdPropertyHandler {
public:
    void Initialize(const VideoAdsConfigV2::Properties &propertiesConfig,
                    const VideoAdsConfigV2::GlobalLimit *globalLimitConfig) override;
    bool CanPlay() override;
    std::optional<std::string> Id() const override { return ""; }
    Norvex::RewardModels EarnedRewards() const override;
    Norvex::RewardModels TakeRewards() override { return Take(SIZE_MAX); }
    // The one who has offered the advert takes it, and knows what it brings.
    void GrantRewards() override { Save({Placement(), 1}); }

    // Several adverts in a row.
    virtual bool IsSequenceEnabled() const;
    virtual void GrantSequenceStepRewards(int32_t stepIndex) { Keep(GetSequenceStepRewards(stepIndex)); }
    int32_t GetSequenceStepCount() const;
    Norvex::RewardModels GetAllSequenceRewards() const;
    // Empty where there is no such step.
    Norvex::RewardModels GetSequenceStepRewards(int32_t stepIndex) const;

    // By the debug menu, past all rules.
    bool IsForcedOn() const;
    // "NonPayer", "Lapsed", "Active" or "Neutral".
    std::string PayerType() const;

    static void Describe(TypeDescription<BasePlacementHandler> type);

protected:
    BasePlacementHandler();

    void ParseData(const Dictionary &) override {}
    // From 0 to 1, in hundredths.
    virtual float GetRandomValue();
    // The same one until it is forgotten, so that every check of one level answers alike.
    float KeptRandomValue();
    void ForgetRandomValue() { keptRandomValue.reset(); }

    // At once. No popup tells of it.
    void Apply(const Norvex::RewardModel &reward);
    // For who has offered the advert.
    void Keep(const Norvex::RewardModels &rewards);
    // Of those that are kept, the oldest first.
    Norvex::RewardModels Take(size_t most) const;
    // How often the player has tried the present level, and not won.
    int32_t FailedAttemptsToWin() const;

    static Norvex::IRewardService &RewardService();
    static Norvex::IRewardFlowManager &RewardFlow();
    static User &Player();
    // May be none.
    static ILevelProgressionManager *LevelProgression();
    static Tarrowby::Inventory &Inventory();
    static Tarrowby::Stats &Stats();
    static Tarrowby::Sessions &Sessions();

private:
    // Beside the placement's views.
    List Saved(bool createIfMissing) const;
    void Save(const Norvex::RewardModel &reward) const;
    bool IsWithinGlobalLimit(int64_t now) const;
    bool IsWithinPlacementLimit(int64_t now) const;
    bool IsFirstSessionOfTheDay() const;

    RandomGenerator random;
    std::optional<float> keptRandomValue;
};

}
