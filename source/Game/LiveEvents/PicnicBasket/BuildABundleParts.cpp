#include "Game/LiveEvents/PicnicBasket/BuildABundleParts.h"

#include "Foundation/Describe.h"
#include "Hostside/Animation/ClipPlayer.h"

namespace Tarrowby {

void BuildABundleSelectionSlot::UpdateSlot(const Norvex::RewardModel &reward) {
    SetupAndAutoDetectRewardType(reward);
    UpdateView(true, RewardHolderView::RewardTextFormat::RewardFormatter);
    anim->SetDefaultClip(choiceMade.Get());
    anim->Stop();
    anim->Play();
    isFilled = true;
}

void BuildABundleSelectionSlot::Deselect() {
    isFilled = false;
    anim->Stop();
    emptyBacking->SetActive(true);
    rewardBacking->SetActive(false);
    sparkleObject->SetActive(false);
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
