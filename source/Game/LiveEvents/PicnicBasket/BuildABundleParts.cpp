/*
 * Switches a slot of the basket between filled and empty. UpdateSlot shows the reward and plays
 * the clip, while Deselect sets the slot's objects directly. Both go through SetFilled, so that
 * the flag and the reaction to taps change together.
 */
#include "Game/LiveEvents/PicnicBasket/BuildABundleParts.h"

#include "Foundation/Describe.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/Graphic.h"

namespace Tarrowby {

void BuildABundleSelectionSlot::UpdateSlot(const Norvex::RewardModel &reward) {
    SetupAndAutoDetectRewardType(reward);
    UpdateView(true, RewardHolderView::RewardTextFormat::RewardFormatter);
    anim->SetDefaultClip(choiceMade.Get());
    // Stopping first makes the clip start over, even if it is still running from an earlier
    // choice.
    anim->Stop();
    anim->Play();
    SetFilled(true);
}

void BuildABundleSelectionSlot::Deselect() {
    SetFilled(false);
    // The clip is stopped before the objects are switched, as it could otherwise go on changing
    // them.
    anim->Stop();
    emptyBacking->SetActive(true);
    rewardBacking->SetActive(false);
    sparkleObject->SetActive(false);
}

// Only a filled slot reacts to taps, since there is nothing to take out of an empty one.
void BuildABundleSelectionSlot::SetFilled(bool filled) {
    isFilled = filled;
    Require(GetComponent<Graphic>(), "graphic").SetRaycastTarget(filled);
}

void BuildABundleBasket::Describe(TypeDescription<BuildABundleBasket> type) {
    type.Base<Component>().Methods<&BuildABundleBasket::AnimComplete>();
}
void BuildABundleSelectionSlot::Describe(TypeDescription<BuildABundleSelectionSlot> type) {
    using Self = BuildABundleSelectionSlot;
    type.Base<RewardItem>()
        .Fields<&Self::anim, &Self::choiceMade, &Self::emptyBacking, &Self::rewardBacking, &Self::sparkleObject>();
}
DESCRIBED_TYPE(BuildABundleBasket, "Tarrowby.BuildABundleBasket")
DESCRIBED_TYPE(BuildABundleSelectionSlot, "Tarrowby.BuildABundleSelectionSlot")

}
