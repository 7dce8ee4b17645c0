/*
 * Draws one tier of the pass on one track and lets the player claim it. SetupUI binds the element
 * to a tier, picks the first state and subscribes to the model's claims and purchases; those
 * callbacks later move the element to Claimed or Unlock through SetUIState. A tap goes to the
 * model's ClaimReward, whose answer decides which animation follows. Elements are reused, so
 * ResetTier has to drop the subscriptions before another tier is shown.
 */
#include "Game/LiveEvents/IslandPass/BattlePassElement.h"

#include "Game/Airships/AirshipClaimPopupConfig.h"
#include "Game/LiveEvents/IslandPass/BattlePassMainQuestModel.h"
#include "Game/Rewards/Flows/MinorRewardFlowContainer.h"

#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

void BattlePassElement::OnCreated() { claimButton->Clicked.Add(Delegate(this, &BattlePassElement::ClaimButtonTapped)); }

const RewardModels &BattlePassElement::Rewards() const {
    static const RewardModels none;
    return localTierData ? localTierData->rewards : none;
}

void BattlePassElement::SetupUI(std::shared_ptr<ITrackTier> tier, BattlePassMainQuestModel *questModel, int32_t track,
                                int32_t tierNumber) {
    localTierData = std::move(tier);
    trackId = track;
    trackIndex = tierNumber;
    Host()->SetActive(!Rewards().empty());
    if (Rewards().empty())
        return;
    SetUpRewardsUI(Rewards());
    // Must be set before SetUIState, which does nothing without a model.
    battlePassModel = questModel;
    claimButton->Host()->SetActive(false);

    UIState state = UIState::Locked;
    const Delegate isClaimed(this, &BattlePassElement::OnClaimReward);
    // Removed before it may be added again, so that an element set up twice for the same model is
    // still called only once per claim.
    questModel->onClaimReward.Remove(isClaimed);
    // The claim is looked up by the tier's own number, but ClaimButtonTapped claims with
    // tierNumber, so the two have to agree.
    if (questModel->HasClaimedReward(trackId, localTierData->tier)) {
        state = UIState::Claimed;
    } else {
        questModel->onClaimReward.Add(isClaimed);
        // Both are needed. A tier that is earned but not available stays Locked, and ShowState
        // then shows the grey button in place of the claim button.
        if (localTierData->IsEarned() && localTierData->IsAvailable())
            state = UIState::Unlocked;
    }
    SetUIState(state);

    const Delegate isBought(this, &BattlePassElement::OnUnlock);
    questModel->onPurchaseComplete.Remove(isBought);
    // Only a paid element whose pass isn't bought yet waits for the purchase. The others have
    // nothing to unlock.
    if (!questModel->PassUnlocked() && IsPremium())
        questModel->onPurchaseComplete.Add(isBought);
    starBurstRay->SetActive(questModel->HasAirshipReward(trackId, tierNumber));
}

void BattlePassElement::SetUpRewardsUI(const RewardModels &rewards) const {
    // The number of slots is fixed by rewardGroup. With three slots and two rewards the third slot
    // is hidden; rewards beyond the last slot aren't drawn.
    for (size_t i = 0; i < rewardGroup.size(); ++i) {
        rewardGroup[i]->Host()->SetActive(i < rewards.size());
        if (i >= rewards.size())
            continue;
        rewardGroup[i]->UpdateViewData(rewards[i]);
        rewardGroup[i]->Display();
    }
}

// --- States ---

void BattlePassElement::SetUIState(UIState state) {
    if (!battlePassModel)
        return;
    // A failure while drawing is logged and goes no further, so the claim or purchase callback
    // that led here can still finish.
    try {
        ShowState(state);
    } catch (const std::exception &) {
        CaughtExceptionLogger::Error<BattlePassElement>();
    }
}

void BattlePassElement::Pose(const Ref<AnimationClip> &clip) const {
    // Stopped first so that the clip starts from its beginning, and sampled so that the pose is
    // applied at once.
    animationComponent->Stop();
    animationComponent->Play(clip->Name());
    animationComponent->Sample();
}

void BattlePassElement::ShowState(UIState state) {
    const bool isEarned = localTierData->IsEarned();
    const bool isSold = IsPremium() && !battlePassModel->PassUnlocked();
    const bool canClaim = isEarned && localTierData->IsAvailable();
    switch (state) {
    // Locked and Claimed leave claimButton as it is. They rely on SetupUI or ClaimButtonTapped
    // having hidden it before.
    case UIState::Locked:
        Pose(isSold ? premiumLockedAnim : lockedAnim);
        greyclaimButton->SetActive(isEarned);
        break;
    case UIState::Unlock:
        // Not sampled like the other poses, since this change is meant to be seen: the unlocking
        // clip plays through and the unlocked pose is queued behind it.
        animationComponent->Stop();
        animationComponent->Play(premiumUnlockAnim->Name());
        animationComponent->PlayQueued(unlockedAnim->Name());
        claimButton->Host()->SetActive(canClaim);
        greyclaimButton->SetActive(false);
        break;
    case UIState::Unlocked:
        Pose(unlockedAnim);
        claimButton->Host()->SetActive(canClaim);
        greyclaimButton->SetActive(false);
        break;
    case UIState::Claim:
        lockObject->SetActive(false);
        break;
    case UIState::Claimed:
        Pose(unlockedAnim);
        greyclaimButton->SetActive(false);
        break;
    }
    checkMark->SetActive(state == UIState::Claimed);
    if (tooltipButton)
        tooltipButton->SetActive(state == UIState::Locked);
    // An unsold pass comes first: on a paid track without the pass the tooltip speaks of buying
    // it, even if the tier isn't earned either.
    if (tooltipText && state == UIState::Locked)
        tooltipText->SetText(
            Services::Translation()->Translate(isSold ? TOOLTIP_TEXT_KEY_PREMIUM_UNLOCK : TOOLTIP_TEXT_KEY_EARN));
}

void BattlePassElement::ResetTier() {
    if (tooltipAnimation && tooltipAnimation->DefaultClip()) {
        // Shows the clip's first frame, which hides the tooltip.
        tooltipAnimation->Play();
        tooltipAnimation->Rewind();
        tooltipAnimation->Sample();
        tooltipAnimation->Stop();
    }
    // Without this, a claim or purchase would still change an element that is about to show
    // another tier. A new delegate with the same object and method matches the one that was added.
    if (battlePassModel) {
        battlePassModel->onClaimReward.Remove({this, &BattlePassElement::OnClaimReward});
        battlePassModel->onPurchaseComplete.Remove({this, &BattlePassElement::OnUnlock});
    }
    checkMark->SetActive(false);
    ResetRewardGroup();
    starBurstRay->SetActive(false);
}
void BattlePassElement::ResetRewardGroup() const {
    for (const Ref<MinorRewardFlowContainer> &reward : rewardGroup) {
        // Slots that SetUpRewardsUI left hidden have shown nothing and need no clean-up.
        if (!reward->Host()->IsActiveSelf())
            continue;
        reward->CleanUp();
        reward->ResetTweenComponents();
        reward->Host()->SetActive(false);
    }
}

void BattlePassElement::PlayTooltipAnim() {
    tooltipAnimation->Stop();
    tooltipAnimation->Play();
}

// --- Claiming ---

void BattlePassElement::ClaimButtonTapped() {
    if (!battlePassModel || !localTierData)
        return;
    // Hidden before the claim, so that a second tap can't start another one while the rewards are
    // being shown.
    claimButton->Host()->SetActive(false);
    // True if the rewards include a chest, for which the reward popup opens. The small animations
    // are then left out, or the rewards would be shown twice. An airship goes before both and gets
    // its own popup.
    const bool areShown = battlePassModel->ClaimReward(trackId, trackIndex);
    if (const std::string airship = battlePassModel->GetAirshipReward(trackId, trackIndex); !airship.empty())
        battlePassModel->LastRewardAirshipId = airship;
    if (!battlePassModel->LastRewardAirshipId.empty())
        PlayAirShipClaimAnimation(battlePassModel->LastRewardAirshipId);
    else if (!areShown)
        PlayMinorRewardFlowAnimation();
}

void BattlePassElement::PlayMinorRewardFlowAnimation() {
    for (const Ref<MinorRewardFlowContainer> &reward : rewardGroup)
        if (reward->Host()->IsActiveSelf())
            reward->PlayRewardAnimation({this, &BattlePassElement::OnClaimRewardFinished});
}
void BattlePassElement::OnClaimRewardFinished() {
    for (const Ref<MinorRewardFlowContainer> &reward : rewardGroup)
        if (reward->Host()->IsActiveSelf())
            reward->ResetImmediate();
}
void BattlePassElement::PlayAirShipClaimAnimation(const std::string &airshipId) {
    const auto config = std::make_shared<AirshipClaimPopupConfig>(airshipId);
    // BattlePassPopup swaps the new airship in when this popup closes.
    config->AutoSwapAfterClosing = false;
    Services::Popup()->DisplayImmediate(config);
}

void BattlePassElement::OnClaimReward(int32_t track, int32_t tier) {
    // The model tells about claims of any tier, so an element reacts only to its own track and
    // tier.
    if (track == trackId && tier == trackIndex)
        SetUIState(UIState::Claimed);
}
void BattlePassElement::OnUnlock(bool success) {
    if (!success || !battlePassModel)
        return;
    // The unlocking is played once, so the element stops listening after the first success. A
    // failed purchase keeps it waiting for the next try.
    battlePassModel->onPurchaseComplete.Remove({this, &BattlePassElement::OnUnlock});
    SetUIState(UIState::Unlock);
}

void BattlePassElement::Describe(TypeDescription<BattlePassElement> type) {
    using Self = BattlePassElement;
    type.Fields<&Self::animationComponent, &Self::claimButton, &Self::greyclaimButton, &Self::rewardGroup,
                &Self::premiumUnlockAnim, &Self::unlockedAnim, &Self::lockedAnim, &Self::premiumLockedAnim,
                &Self::checkMark, &Self::lockObject, &Self::starBurstRay, &Self::tooltipButton, &Self::tooltipAnimation,
                &Self::tooltipText>()
        .Methods<&Self::PlayTooltipAnim>();
}
DESCRIBED_TYPE(BattlePassElement, "Tarrowby.BattlePassElement")

}
