#pragma once

#include "Game/EventKit/Badges/EventProgressBadges.h"

#include "Engine/LiveEvents/ITimeboxService.h"

namespace Tarrowby {

// Shows, in the popup after a won level, the reward of the advert that was just watched, and counts up its amount. Each
// further reward gets a copy of this badge. Rewards are shown only once.
class PostLevelVideoAdRewardBadge final : public BaseEventProgressBadge, public IPostLevelVideoAdRewardBadge {
public:
    // Ignores the model.
    bool CanShow(Norvex::IEventModel &, int32_t context) override;
    void Initialize(Norvex::IEventModel &newModel, int32_t context) override;

    std::string RewardKey() const override { return rewardKey; }
    int32_t GetQuantityIncrease() const override;
    void SetQuantityIncreaseText(const std::string &text) override { quantityIncrease = text; }
    bool HasFinishedAnimating() const override { return hasFinishedAnimating; }

    void OnPopInAnimStart();
    void OnPopInAnimComplete();
    void OnBounceAnimStart();
    void OnBounceAnimComplete();

    static void Describe(TypeDescription<PostLevelVideoAdRewardBadge> type);

protected:
    void OnDestroyed() override;
    Routine TriggerAnimation() override;

private:
    using Timebox = std::shared_ptr<Norvex::ITimeboxEventModel>;

    // The event that CanShow has found last, shared by all badges.
    static Timebox &CurrentTimedEvent();
    void ShowRewards(const Value &rewards);
    void SetReward(const std::string &key, const std::string &increase);
    Routine TweenUIValue(int32_t target);

    float maxTimeTweenTime = 1;
    Ref<Image> reward;
    Ref<Image> smallReward;
    Ref<Image> bounceAnimImage;
    Ref<Image> adImage;
    Ref<Label> amount;

    std::string rewardKey;
    std::string quantityIncrease;
    std::vector<Ref<SceneObject>> additionalBadges;
    bool hasFinishedAnimating = false;
};

}
