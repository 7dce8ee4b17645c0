/*
 * Lights parts of the popup, moves pointing hands and picks the buttons that lead on, for a guide
 * of three steps: choosing a box, starting its timer, opening it. CanPlayFtue also looks up the
 * slot that the first step lights, so it has to run before that step is set up. The last step
 * starts a routine that watches the timer, and cleaning up that step stops it.
 */
#include "Game/FomoBox/FomoBoxMainPopup.h"

#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

static Norvex::ServiceRef<FomoBoxService> GuidedBoxes() { return {}; }

// The slot is stored whatever the answer, because LightSlot, OnFtueDisplayed and CleanupFtueStep
// use it later without looking it up again.
bool FomoBoxMainPopupFtueController::CanPlayFtue() {
    FomoBoxSmallSlot *slot = nullptr;
    const bool isThere = popup->TryGetSlot(GuidedBoxes()->FtueBoxIndex(), slot);
    ftueSlot = slot;
    return isThere && GuidedBoxes()->CanShowPopupFTUE();
}

void FomoBoxMainPopupFtueController::SetupFtueStep(const std::string &, int32_t stepIndex) {
    if (stepIndex == 0)
        return LightSlot();
    // Steps 1 and 2 both keep the odds and the main box lit. They differ in the hand and in the
    // buttons that lead on.
    LightOdds();
    if (stepIndex == 1) {
        ShowHand(leftPointerHand, "Up", 0);
        return AddContinueButton(startTimerButton.Get());
    }
    AddSpotlight(mainButtonAnchor.Get());
    AddClickableSpotlight(disabledStartTimerButton.Get());
    ShowHand(rightPointerHand, "Up", 1);
    // Lit already here, although the hand stays off until WatchTimer turns it on, because that
    // routine adds no spotlight of its own.
    AddSpotlight(centerPointerHand->Host(), 1);
    saleTag->SetActive(true);
    // The timer can end during this step, and the main slot then swaps its button for opening at
    // once for the plain open button. Either one has to lead on.
    AddContinueButton(openButton.Get());
    AddContinueButton(openNowButton.Get());
    // Stops a watch left from an earlier setup, so that two routines never move the hands.
    timerWatch.Stop();
    timerWatch = StartRoutine(WatchTimer());
}

void FomoBoxMainPopupFtueController::LightSlot() {
    AddSpotlight(descriptionText.Get());
    AddSpotlight(ftueSlot->FtueSlotContainer(), 0, true);
    for (SceneObject *part : {ftueSlot->FtueLock(), ftueSlot->FtueNewBanner(), ftueSlot->FtueTimerBanner()})
        AddSpotlight(part);
    AddSpotlight(ftueSlot->FtueHandAnimator()->Host(), 1);
    AddContinueButton(ftueSlot->FtueButton());
}

void FomoBoxMainPopupFtueController::LightOdds() {
    AddSpotlight(oddsTooltip.Get());
    AddClickableSpotlight(oddsTooltipButton.Get());
    AddClickableSpotlight(oddsDisclosureButton.Get());
    AddSpotlight(mainSlotContainer.Get(), 0, true);
}

void FomoBoxMainPopupFtueController::ShowHand(const Ref<Animator> &hand, std::string_view trigger,
                                              int32_t sortingOffset) {
    hand->Host()->SetActive(true);
    hand->SetTrigger(trigger);
    AddSpotlight(hand->Host(), sortingOffset);
}

void FomoBoxMainPopupFtueController::OnFtueDisplayed() {
    if (!ftueSlot || CurrentStepIndex() != 0)
        return;
    Animator &hand = *ftueSlot->FtueHandAnimator();
    hand.Host()->SetActive(true);
    // Boxes 0 to 3 get "Left", and those from 4 on get "Right".
    hand.SetTrigger(GuidedBoxes()->FtueBoxIndex() < 4 ? "Left" : "Right");
}

Routine FomoBoxMainPopupFtueController::WatchTimer() {
    // Asks once per frame. If the box can be opened from the start, the hands are swapped without
    // waiting for a frame.
    while (!GuidedBoxes()->CanCurrentBoxBeOpened())
        co_await NextFrame();
    rightPointerHand->Host()->SetActive(false);
    centerPointerHand->Host()->SetActive(true);
    centerPointerHand->SetTrigger("Up");
}

void FomoBoxMainPopupFtueController::CleanupFtueStep(const std::string &, int32_t stepIndex) {
    if (stepIndex == 0) {
        if (ftueSlot)
            ftueSlot->FtueHandAnimator()->Host()->SetActive(false);
    } else if (stepIndex == 1)
        leftPointerHand->Host()->SetActive(false);
    else {
        rightPointerHand->Host()->SetActive(false);
        centerPointerHand->Host()->SetActive(false);
        saleTag->SetActive(false);
        timerWatch.Stop();
    }
}

void FomoBoxMainPopupFtueController::Describe(TypeDescription<FomoBoxMainPopupFtueController> type) {
    using Self = FomoBoxMainPopupFtueController;
    type.Base<FtueBuilder>()
        .Fields<&Self::popup, &Self::descriptionText, &Self::oddsTooltip, &Self::mainSlotContainer,
                &Self::mainButtonAnchor, &Self::saleTag, &Self::oddsTooltipButton, &Self::oddsDisclosureButton,
                &Self::startTimerButton, &Self::disabledStartTimerButton, &Self::openButton, &Self::openNowButton,
                &Self::leftPointerHand, &Self::rightPointerHand, &Self::centerPointerHand>();
}
DESCRIBED_TYPE(FomoBoxMainPopupFtueController, "Tarrowby.FomoBoxMainPopupFtueController")

}
