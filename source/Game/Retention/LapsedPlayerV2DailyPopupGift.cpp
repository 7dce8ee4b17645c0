/*
 * Draws one gift slot, whose state follows from its index, the number of gifts earned and whether
 * the model has a gift ready. Setup chooses the state, and UpdateTimer later turns a waiting slot
 * into a ready one. The flag inClaim decides what a tap on the box does: it either raises OnClaim
 * or plays an animation and asks for a tooltip. The slot grants nothing itself, but leaves that to
 * whoever listens to its signals.
 */
#include "Game/Retention/LapsedPlayerV2DailyPopupGift.h"

#include "Game/Retention/LapsedPlayerV2AchievementModel.h"
#include "Game/Rewards/RewardContainers.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/AnimationClip.h"
#include "Hostside/Animation/ClipPlayer.h"

namespace Tarrowby {

bool LapsedPlayerV2DailyPopupGift::Setup(int32_t index, int32_t progress, const ContainerData *containerData,
                                         const Model &model, bool initializeSprites) {
    // Indexes start at 0 but the gifts are numbered from 1, so index 0 is shown as gift 1.
    const std::string number = Norvex::Services::Translation()->Translate(giftTextKey, index + 1);
    giftNumberText->SetText(number);
    giftNumberTextClaim->SetText(number);
    if (initializeSprites)
        InitializeSprites(containerData);

    // With progress 2, slots 0 and 1 are claimed and slot 2 is either ready or counting down. From
    // slot 3 on all three flags are false, which leaves a closed box without timer or claim
    // button.
    const bool isClaimed = index < progress;
    const bool isReady = index == progress && model.ReadyForReward();
    const bool isNext = index == progress && !isReady;
    // Later gifts stay tappable too, though a tap on them can't claim anything.
    giftButton->SetInteractable(!isClaimed);
    closedImage->Host()->SetActive(!isClaimed);
    openImage->Host()->SetActive(isClaimed);
    checkMarkObject->SetActive(isClaimed);
    SetCanvasAlpha(isClaimed ? 0.5f : 1);
    timerObject->SetActive(isNext);
    if (isNext)
        SetTimerText(model);
    SetClaimUIActive(isReady);
    return isNext;
}

void LapsedPlayerV2DailyPopupGift::InitializeSprites(const ContainerData *containerData) {
    const auto &usual = containerProvider->GetContainerSprites(RewardContainerProvider::ContainerTier::Default);
    // An empty ContainerData stands in for a missing one, so both cases take the same path, with
    // the usual pictures passed along as the fallback.
    const ContainerData own = containerData ? *containerData : ContainerData();
    own.SetClosedContainerImage(*closedImage, usual.spriteClosed);
    own.SetOpenContainerImage(*openImage, usual.spriteOpen);
}

bool LapsedPlayerV2DailyPopupGift::UpdateTimer(const Model &model) {
    if (model.ReadyForReward())
        SetupClaim();
    else
        SetTimerText(model);
    // SetupClaim has just set the flag if the gift is ready. The caller should then stop calling,
    // as the countdown is hidden.
    return inClaim;
}

// A waiting and a ready slot differ only in these parts; box, check mark and transparency stay as
// Setup left them.
void LapsedPlayerV2DailyPopupGift::SetupClaim() {
    SetClaimUIActive(true);
    timerObject->SetActive(false);
}

void LapsedPlayerV2DailyPopupGift::SetClaimUIActive(bool value) {
    // The flag is written only here, together with the claim button, so that a tap on the box does
    // what the slot shows.
    inClaim = value;
    claimButton->SetActive(value);
    claimBacking->SetActive(value);
}

void LapsedPlayerV2DailyPopupGift::SetTimerText(const Model &model) {
    const std::string time = Norvex::TimeFormat::SecondsToStandardizedHumanReadable(model.TimeUntilNextGiftSeconds());
    timerText->SetText(Norvex::Services::Translation()->Translate(timerTextKey, time));
}

void LapsedPlayerV2DailyPopupGift::SetCanvasAlpha(float alpha) {
    giftCanvas->SetAlpha(alpha);
    backingCanvas->SetAlpha(alpha);
}

void LapsedPlayerV2DailyPopupGift::OnGiftTap() {
    if (inClaim)
        return OnClaim.Raise();
    // Stopping first lets a quick second tap start the clip from the beginning.
    giftAnimation->Stop();
    giftAnimation->Play(giftTapAnimationClip->Name());
    OnTapped.Raise(tooltipTarget->Position());
}

void LapsedPlayerV2DailyPopupGift::Describe(TypeDescription<LapsedPlayerV2DailyPopupGift> type) {
    using Self = LapsedPlayerV2DailyPopupGift;
    type.Base<Component>()
        .Fields<&Self::giftNumberText, &Self::giftNumberTextClaim, &Self::closedImage, &Self::openImage,
                &Self::giftCanvas, &Self::backingCanvas, &Self::claimButton, &Self::claimBacking,
                &Self::checkMarkObject, &Self::timerObject, &Self::timerText, &Self::giftButton, &Self::giftAnimation,
                &Self::giftTapAnimationClip, &Self::tooltipTarget, &Self::containerProvider>()
        .Methods<&Self::Claim, &Self::OnGiftTap>();
}
DESCRIBED_TYPE(LapsedPlayerV2DailyPopupGift, "Tarrowby.LapsedPlayerV2DailyPopupGift")

}
