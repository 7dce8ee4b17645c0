/*
 * Carries out small actions on request: starting clips in turn, switching an object on or off, and
 * filling a reward view. The components keep no state between calls apart from their described
 * fields. Indexes without an entry and unset references are passed over quietly.
 */
#include "Game/Map/Scenery/AnimationTriggers.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

Routine PlayAnimWithDelay::playAnimsCO(int32_t index) {
    // The cast turns a negative index into a huge one, so this single test covers both ends.
    if (size_t(index) >= animGroups.size())
        co_return;
    // Works on a copy, so the loop stays valid if animGroups changes while the routine waits.
    const AnimationGroup group = animGroups[index];
    if (group.startDelay > 0)
        co_await WaitForSeconds(group.startDelay);
    for (const Ref<ClipPlayer> &anim : group.anims) {
        if (anim)
            anim->Play(group.animName);
        // The wait also follows an unset entry, which keeps the rhythm. With a startDelay of 1 and
        // an offsetDelay of 0.5, the third clip starts after 2 seconds; with an offsetDelay of 0
        // all start in the same frame.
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
    using Self = AnimationGroup;
    type.Fields<&Self::anims, &Self::animName, &Self::startDelay, &Self::offsetDelay>();
}

void PlayAnimWithDelay::Describe(TypeDescription<PlayAnimWithDelay> type) {
    using Self = PlayAnimWithDelay;
    // The name playAnimsCO leads to StartGroup, which also hands the routine to StartRoutine.
    type.Base<Component>().Fields<&Self::animGroups>().Method<&Self::StartGroup>("playAnimsCO");
}

void AnimEventEnable::Describe(TypeDescription<AnimEventEnable> type) {
    type.Base<Component>()
        .Fields<&AnimEventEnable::enabledObject>()
        .Methods<&AnimEventEnable::EnableObject, &AnimEventEnable::DisableObject>();
}

void RewardSetup::Describe(TypeDescription<RewardSetup> type) {
    using Self = RewardSetup;
    type.Base<Component>().Fields<&Self::rewardViewHolders>().Methods<&Self::SetRewardValues>();
}

DESCRIBED_TYPE(PlayAnimWithDelay, "Tarrowby.PlayAnimWithDelay")
DESCRIBED_TYPE(AnimEventEnable, "Tarrowby.AnimEventEnable")
DESCRIBED_TYPE(RewardSetup, "Tarrowby.RewardSetup")

}
