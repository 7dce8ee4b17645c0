/*
 * Lays out, draws and moves one reward. Setup only stores the model, one of the SetAs functions
 * places the icon and its plate, and UpdateView then fills in the text and asks for the icon,
 * which arrives through an asset load. iconRequest ties that load to the latest draw, so Hide and
 * a newer request both outdate it. The tween functions work on tweener and canvasGroup and skip
 * the motion if there is no tweener.
 */
#include "Game/Rewards/Flows/RewardItem.h"

#include "Game/Configuration/Constants/Currencies.h"
#include "Game/Player/Boosters.h"
#include "Game/Rewards/RewardFormatter.h"
#include "Game/Rewards/RewardKeys.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Rewards/RewardStrategy.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/TweenSequence.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

void RewardItem::AnchorAndPivot::ApplyTo(RectTransform &rectangle) const {
    rectangle.SetAnchorMin(min);
    rectangle.SetAnchorMax(max);
    rectangle.SetPivot(pivot);
}

// Chooses the layout from the key: coins first, then unlimited boosters, and the normal layout for
// the rest. It draws no amount or icon, so UpdateView has to follow.
void RewardItem::SetupAndAutoDetectRewardType(const Norvex::RewardModel &reward) {
    Setup(reward);
    if (reward.Key == Store::Currencies::COINS)
        SetAsCoinReward();
    else if (Boosters::IsUnlimitedRewardBooster(reward.Key))
        SetAsTimedReward();
    else
        SetAsNormalReward();
}

void RewardItem::ApplyRewardConfig(const RewardConfig &config, bool isCoin) {
    if (image) {
        config.rewardPos.ApplyTo(*image->GetComponent<RectTransform>());
        SetCounterAlignment(config.counterPos);
        SetCounterSprite(config.counterSprite.Get());
    }
    if (rewardHolderViewAbTester)
        rewardHolderViewAbTester->ToggleRewardVFX(true, isCoin);
}

void RewardItem::SetCounterAlignment(const AnchorAndPivot &alignment) {
    if (counterBacking)
        alignment.ApplyTo(*counterBacking->GetComponent<RectTransform>());
}

void RewardItem::SetCounterSprite(Sprite *sprite) {
    if (counterBacking)
        counterBacking->SetSprite(sprite);
}

void RewardItem::UpdateView(bool showValueText, RewardHolderView::RewardTextFormat format) {
    if (!rewardData || rewardData->Quantity < 1)
        return Hide();
    if (counterBacking)
        counterBacking->Host()->SetActive(true);
    if (valueText) {
        const auto kind = RewardHolderView::RewardModelToRewardType(&*rewardData);
        valueText->SetText(showValueText ? RewardHolderView::GetRewardPipText(*rewardData, kind, format) : "");
        // An empty text switches the label off, whether the caller asked for none or the formatter
        // gave none.
        valueText->Host()->SetActive(!valueText->Text().empty());
    }
    const Norvex::IRewardStrategy *strategy = FindRewardStrategy(rewardData->Key);
    if (!strategy)
        return;
    // The number is taken when the request is made and compared when the icon arrives. If a second
    // draw raises iconRequest from 1 to 2, the icon asked for under 1 is dropped even if it loads
    // last.
    const auto show = [this, request = ++iconRequest](const Ref<Sprite> &icon) {
        if (request != iconRequest || !icon || !image)
            return;
        image->SetSprite(icon.Get());
        image->Host()->SetActive(true);
    };
    const WeakReference icon = strategy->GetAssetFromModel(&*rewardData, RewardAssetKeys::ICON);
    // The image may still show the icon of another reward.
    if (image)
        image->Host()->SetActive(false);
    Norvex::Services::Asset()->Load<Sprite>(icon)->WithValue({this, show});
}

void RewardItem::Hide() {
    // An icon still loading would otherwise switch the image on again after this.
    ++iconRequest;
    for (const Component *part :
         std::initializer_list<Component *>{valueText.Get(), image.Get(), counterBacking.Get()}) {
        if (part)
            part->Host()->SetActive(false);
    }
}

void RewardItem::ApplyTransformToTweener(const Transform &target) {
    if (!tweener)
        return;
    // Position and rotation are taken in world space but the scale is local, so the sizes match
    // only if the parents are scaled alike.
    tweener->SetPosition(target.Position());
    tweener->SetRotation(target.Rotation());
    tweener->SetLocalScale(target.LocalScale());
}

void RewardItem::TweenToRoot(float duration, float delay) {
    if (!tweener)
        return;
    TweenSequence()
        .AppendInterval(delay)
        .Append(TweenStep::MoveLocal(tweener.Get(), Vector3::Zero, duration))
        .Join(TweenStep::Scale(tweener.Get(), Vector3::One, duration));
}

void RewardItem::TweenToTransform(const Transform &target, float duration, float delay, Action onComplete) {
    // Calls back at once, so that an owner waiting for the flight to end still goes on.
    if (!tweener)
        return onComplete();
    ResetRewardVFX();
    // Insert places the scaling at the very start, ahead of the delay. With a duration of 0.5 and
    // a delay of 0.2, the scaling runs from 0 to 0.5, the move from 0.2 to 0.7 and the fade from
    // 0.7 to 1.0, when onComplete is called.
    TweenSequence()
        .AppendInterval(delay)
        .Append(TweenStep::Move(tweener.Get(), target.Position(), duration).SetEase(EaseKind::InBack))
        .Append(TweenStep::Change(canvasGroup.Get(), "alpha", 0, 0.3f))
        .Insert(0, TweenStep::Scale(tweener.Get(), target.LocalScale(), duration))
        .OnComplete(std::move(onComplete));
}

void RewardItem::KillTweens() {
    if (!tweener)
        return;
    // The fade runs on canvasGroup and the motion on tweener, so both have to be cleared.
    Hostside::KillTweens(tweener.Get());
    Hostside::KillTweens(canvasGroup.Get());
}

void RewardItem::ResetTransform() {
    if (!tweener)
        return;
    tweener->SetPivot({0.5f, 0.5f});
    tweener->SetAnchoredPosition(Vector2::Zero);
    tweener->SetLocalEulerAngles(Vector3::Zero);
    tweener->SetLocalScale(Vector3::One);
}

void RewardItem::ActivateRewardVFX() {
    if (rewardHolderViewAbTester)
        rewardHolderViewAbTester->ToggleRewardVFX(true, false);
}

void RewardItem::ResetRewardVFX() {
    if (rewardHolderViewAbTester)
        rewardHolderViewAbTester->DisableVFX();
}

void RewardItem::AnchorAndPivot::Describe(TypeDescription<AnchorAndPivot> type) {
    type.Fields<&AnchorAndPivot::min, &AnchorAndPivot::max, &AnchorAndPivot::pivot>();
}
void RewardItem::RewardConfig::Describe(TypeDescription<RewardConfig> type) {
    type.Fields<&RewardConfig::rewardPos, &RewardConfig::counterPos, &RewardConfig::counterSprite>();
}
void RewardItem::Describe(TypeDescription<RewardItem> type) {
    type.Base<CoreBehaviour>()
        .Interface<IRewardItem>()
        .Fields<&RewardItem::image, &RewardItem::quantityAmount, &RewardItem::valueText, &RewardItem::counterBacking,
                &RewardItem::canvasGroup, &RewardItem::layoutElement, &RewardItem::tweener, &RewardItem::normalReward,
                &RewardItem::coinReward, &RewardItem::timedReward, &RewardItem::rewardHolderViewAbTester>();
}
DESCRIBED_TYPE(RewardItem, "Tarrowby.RewardItem")

}
