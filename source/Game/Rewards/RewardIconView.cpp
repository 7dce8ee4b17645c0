/*
 * Shows a reward's icon with its amount, and plays effects if their objects are set. The picture
 * is either a ready sprite from ViewData or a reference from the reward's strategy that the icon
 * member loads. Setting a sprite directly cancels such a load.
 */
#include "Game/Rewards/RewardIconView.h"

#include "Game/Rewards/RewardFormatter.h"
#include "Game/Rewards/RewardHolderView.h"
#include "Game/Rewards/RewardKeys.h"
#include "Game/UI/Text/LabelTextUtility.h"

#include "Engine/Rewards/RewardStrategy.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

void RewardIconView::UpdateViewData(const ViewData &viewData) {
    SetIconSprite(viewData.Sprite.Get());
    LabelTextUtility::SetText(rewardAmountText, ToText(viewData.Amount));
}

// Without a picture the view is hidden before its image or text change, so the old content remains
// in it. A later successful update doesn't call Display, which is left to the caller.
void RewardIconView::UpdateViewData(const Norvex::RewardModel &reward) {
    const Norvex::IRewardStrategy *strategy = FindRewardStrategy(reward.Key);
    const WeakReference picture =
        strategy ? strategy->GetAssetFromModel(&reward, RewardAssetKeys::ICON) : WeakReference();
    if (picture.IsEmpty())
        return Dismiss();
    icon.Load(rewardImage.Get(), picture);
    const bool isCoin = RewardHolderView::RewardModelToRewardType(&reward) == RewardHolderView::RewardType::Coin;
    LabelTextUtility::SetText(rewardAmountText, RewardFormatter::GetRewardAmount(reward, !isCoin, false));
}

// Unlike RewardHolderView, this passes a null sprite on to the image.
void RewardIconView::SetIconSprite(Sprite *sprite) {
    icon.Cancel();
    if (rewardImage)
        rewardImage->SetSprite(sprite);
}

void RewardIconView::PlayRewardShine() const {
    if (!animationComponent || !rewardShineAnimationClip)
        return;
    // Play takes a name, so the clip is added first and then played under the name of the clip
    // that AddClip returns.
    const std::string name = animationComponent->AddClip(rewardShineAnimationClip.Get())->Name();
    animationComponent->Play(name);
}

void RewardIconView::PlaySparklePfx() const {
    if (sparkleParticleSystem)
        sparkleParticleSystem->Play();
}

void RewardIconView::Describe(TypeDescription<RewardIconView> type) {
    type.Base<Component>()
        .Fields<&RewardIconView::rewardImage, &RewardIconView::rewardAmountText, &RewardIconView::animationComponent,
                &RewardIconView::rewardShineAnimationClip, &RewardIconView::sparkleParticleSystem>();
}
DESCRIBED_TYPE(RewardIconView, "Tarrowby.RewardIconView")

}
