#include "Game/Map/Scenery/AnimationTriggers.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

Routine PlayAnimWithDelay::playAnimsCO(int32_t index) {
    if (size_t(index) >= animGroups.size())
        co_return;
    const AnimationGroup group = animGroups[index];
    if (group.startDelay > 0)
        co_await WaitForSeconds(group.startDelay);
    for (const Ref<ClipPlayer> &anim : group.anims) {
        if (anim)
            anim->Play(group.animName);
        if (group.offsetDelay > 0)
            co_await WaitForSeconds(group.offsetDelay);
    }
    co_await NextFrame();
}

void AnimEventEnable::Switch(bool isOn) {
    if (enabledObject)
        enabledObject->SetActive(isOn);
}

void RewardSetup::SetRewardValues(int32_t index, const RewardHolderView::ViewData &viewData) {
    if (size_t(index) < rewardViewHolders.size() && rewardViewHolders[index])
        rewardViewHolders[index]->UpdateViewData(viewData);
}

void PlayAnimWithDelay::AnimationGroup::Describe(TypeDescription<AnimationGroup> type) {
    type.Field<&AnimationGroup::anims>("anims")
        .Field<&AnimationGroup::animName>("animName")
        .Field<&AnimationGroup::startDelay>("startDelay")
        .Field<&AnimationGroup::offsetDelay>("offsetDelay");
}

void PlayAnimWithDelay::Describe(TypeDescription<PlayAnimWithDelay> type) {
    type.Base<Component>()
        .Field<&PlayAnimWithDelay::animGroups>("animGroups")
        .Method<&PlayAnimWithDelay::StartGroup>("playAnimsCO");
}

void AnimEventEnable::Describe(TypeDescription<AnimEventEnable> type) {
    type.Base<Component>()
        .Field<&AnimEventEnable::enabledObject>("enabledObject")
        .Method<&AnimEventEnable::EnableObject>("EnableObject")
        .Method<&AnimEventEnable::DisableObject>("DisableObject");
}

void RewardSetup::Describe(TypeDescription<RewardSetup> type) {
    type.Base<Component>()
        .Field<&RewardSetup::rewardViewHolders>("rewardViewHolders")
        .Method<&RewardSetup::SetRewardValues>("SetRewardValues");
}

DESCRIBED_TYPE(PlayAnimWithDelay, "Tarrowby.PlayAnimWithDelay")
DESCRIBED_TYPE(AnimEventEnable, "Tarrowby.AnimEventEnable")
DESCRIBED_TYPE(RewardSetup, "Tarrowby.RewardSetup")

}
