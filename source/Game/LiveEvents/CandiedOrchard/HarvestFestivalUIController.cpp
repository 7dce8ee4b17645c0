/*
 * Drives what the harvest popup shows of the event's data: texts, bar, buttons, countdown and
 * flying rewards. Bind stores one set of data and lays out the screen from it, UnBind undoes this,
 * and a refresh is one after the other. A pick runs from a tap through the bar's tween to the
 * tree's reward animation, if there are rewards, and then to the end screen, a refresh or the next
 * level. Flags such as harvestClicked and refreshed carry decisions across these animations.
 * Outside a binding popupData is empty, so whatever reads it has to be stopped or must check
 * first.
 */
#include "Game/LiveEvents/CandiedOrchard/HarvestFestivalUIController.h"

#include "Game/Flow/RequestPlayLevelPopupComponent.h"
#include "Game/LiveEvents/CandiedOrchard/HarvestFestivalPopup.h"
#include "Game/LiveEvents/CandiedOrchard/HarvestTree.h"
#include "Game/Rewards/RewardFormatter.h"
#include "Game/Rewards/RewardSources.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Controls/FillImages.h"
#include "Engine/UI/Motion/MotionController.h"
#include "Engine/UI/Motion/RewardTweenOrganizer.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"
#include "Hostside/Window/Screen.h"

namespace Tarrowby {

using namespace Norvex;

// --- Binding ---

void HarvestFestivalUIController::Bind(HarvestFestivalPopup &harvestPopup, PopupData data) {
    popup = &harvestPopup;
    popupData = std::move(data);
    // LoadIcon compares this number to recognise icons of an earlier binding, so it has to change
    // before LoadRewards starts loading.
    ++bindings;
    // The flag refreshed is left alone here, since FinalizeSetup still has to read it at the end
    // of this binding.
    harvestClicked = previewShowing = autoClosePopup = false;
    previewButton->SetInteractable(false);
    xButton->SetInteractable(true);
    popup->ResetPreviewTriggers();
    LoadRewards();
    hasRewards = popupData->TaskComplete || popupData->BonusReward;
    treeAnimObject->HasHarvestReward = popupData->TaskComplete;
    if (popupData->LevelCompleted)
        treeAnimObject->OnSproutComplete.Add(Delegate(this, &HarvestFestivalUIController::OnSproutComplete));
    // ProgressBarTweenComplete starts the tree's reward animation under the same condition.
    // Without rewards it goes on by itself, and this handler isn't needed.
    if (hasRewards)
        treeAnimObject->OnRewardFlowComplete.Add(Delegate(this, &HarvestFestivalUIController::OnRewardFlowComplete));
    SetText();
    SetTreeBaseState();
    SetProgressBar();
    SetEndScreenImage();
    FinalizeSetup();
}

void HarvestFestivalUIController::UnBind() {
    // The ticker and the tween are stopped before the data goes, since OnSecond and the steps
    // after the tween read popupData without a check.
    SecondTicker::Leave({this, &HarvestFestivalUIController::OnSecond});
    progressTween.Stop();
    // Bind adds these again, so a handler left here could be called twice after a refresh.
    treeAnimObject->OnSproutComplete.Remove(Delegate(this, &HarvestFestivalUIController::OnSproutComplete));
    treeAnimObject->OnRewardFlowComplete.Remove(Delegate(this, &HarvestFestivalUIController::OnRewardFlowComplete));
    treeAnimObject->StopAnimations();
    rewardFlowTweenOrganizer->ClearRewardData();
    rewardPreviewOrganizer->ClearRewardData();
    rewardPreviewOrganizer->DeleteTweenObjects();
    // Removes rewards that are still flying. They have already been paid.
    for (const MotionController *flyer :
         rewardFlowTweenOrganizer->GetTransform()->Parent()->GetComponentsInChildren<MotionController>(true))
        Destroy(flyer->Host());
    bonusRewardSprite = nullptr;
    popupData.reset();
}

// --- Rewards ---

void HarvestFestivalUIController::LoadIcon(const RewardModel &reward, std::function<void(Sprite *icon)> onLoaded) {
    // A reward with an unknown key is logged and left out, and onLoaded is not called for it. The
    // other rewards still load.
    const IRewardStrategy *strategy = ServiceRef<IRewardService>()->GetReward(reward.Key);
    if (!strategy) {
        Services::GetLogger<HarvestFestivalUIController>().Warn("Missing reward strategy for " + reward.Key +
                                                                " in Harvest Festival rewards");
        return;
    }
    // An icon may arrive after a refresh or after the popup has closed. The number is copied when
    // loading starts, so an icon requested in binding 3 is dropped once binding 4 has begun, and
    // can't add an old reward to the new data.
    const auto show = [this, onLoaded = std::move(onLoaded), binding = bindings](const Ref<Sprite> &icon) {
        if (binding == bindings && popupData)
            onLoaded(icon.Get());
    };
    Services::Asset()->Load<Sprite>(strategy->GetAsset("icon"))->WithValue({this, show});
}

void HarvestFestivalUIController::LoadRewards() {
    // The amount is formatted now and kept in the callback, which therefore doesn't need the
    // reward itself later. A reward joins the flight and the preview together, once its icon is
    // there.
    for (const RewardModel &reward : popupData->TaskCompleteRewards)
        LoadIcon(reward, [this, amount = RewardFormatter::GetRewardAmount(reward, true, false)](Sprite *icon) {
            for (const auto &organizer : {rewardFlowTweenOrganizer, rewardPreviewOrganizer})
                organizer->AddReward(icon, amount);
        });
    if (!popupData->BonusReward)
        return;
    bonusRewardText = RewardFormatter::GetRewardAmount(*popupData->BonusReward, true, false);
    LoadIcon(*popupData->BonusReward, [this](Sprite *icon) { bonusRewardSprite = icon; });
}

// Keeps popups from showing these rewards again, since the player sees them fly now.
static void ForgetRewards(const std::string &source) {
    DefaultRewardSource shown(source);
    ServiceRef<IRewardFlowManager>()->RemoveRewards(shown);
}

void HarvestFestivalUIController::StartRewardFlow() {
    ForgetRewards(popupData->TaskRewardSource);
    rewardFlowTweenOrganizer->SpawnRewards(true, true);
}
// Both flights share one organizer, so the task's rewards are cleared first and just the bonus one
// is added before spawning.
void HarvestFestivalUIController::StartBonusRewardFlow() {
    ForgetRewards(popupData->BonusRewardSource);
    rewardFlowTweenOrganizer->ClearRewardData();
    rewardFlowTweenOrganizer->AddReward(bonusRewardSprite.Get(), bonusRewardText);
    rewardFlowTweenOrganizer->SpawnRewards(true, true);
}

// --- Texts and pictures ---

static std::string Say(std::string_view key) { return Services::Translation()->Translate(key); }
static std::string Say(std::string_view key, const std::string &argument) {
    return Services::Translation()->Translate(key, argument);
}

// Maps the running task index to an entry of a list with count entries. The index repeats after
// TaskCount tasks, but at the latest before the last entry: with five entries and six tasks, a
// round is min(6, 4) = 4 long, so index 5 gives entry 1. With fewer than two entries or no tasks
// the index is returned unchanged and may lie outside the list, so callers must check it.
size_t HarvestFestivalUIController::GoalIndex(size_t count) const {
    const int32_t round = std::min(popupData->TaskCount, int32_t(count) - 1);
    return size_t(round > 0 ? popupData->CurrentTaskIndex % round : popupData->CurrentTaskIndex);
}

void HarvestFestivalUIController::SetText() {
    const std::string plural = Say(popupData->fruitTypePlural), singular = Say(popupData->fruitTypeSingular);
    ftueDescription->SetText(Say(FTUE_DESCRIPTION, plural));
    eventEndTitleText->SetText(Say(EVENT_END));
    goldenFruitEarnedText->SetText(Say(GOLDEN_EARNED, singular));
    infoDescription_1->SetText(Say(INFO_1, plural));
    infoDescription_2->SetText(
        Say(INFO_2, TimeFormat::SecondsToHoursAndMinutesHumanReadable(popupData->GrowTimeSeconds)));
    infoDescription_3->SetText(Say(INFO_3, plural));
    if (popupData->CurrentState == TaskState::Ripening)
        continueButtonText->SetText(Say(CONTINUE));
    if (popupData->CurrentState == TaskState::PlayLevel)
        playButtonText->SetText(Say(PLAY));
    if (const size_t goal = GoalIndex(finishedPastriesTextKeys.size()); goal < finishedPastriesTextKeys.size())
        goalText->SetText(Say(YOU_MADE, Say(finishedPastriesTextKeys[goal])));
    harvestInfoText->SetText(HarvestInfo());
    const int32_t needed = popupData->TaskProgressNeeded;
    // The test of needed comes before the division. This works on whole numbers: 19 of 20 gives 0,
    // and 20 of 20 gives 1.
    const bool isDone = popupData->FinalHarvest && needed > 0 && popupData->CurrentProgress / needed == 1;
    eventEndDescriptionText->SetText(isDone ? Say(EVENT_COMPLETE, singular) : Say(EVENT_END_DESC));
}

std::string HarvestFestivalUIController::HarvestInfo() const {
    const std::string plural = Say(popupData->fruitTypePlural);
    const bool hasGold = popupData->HarvestContainsBonusReward;
    switch (popupData->CurrentState) {
    case TaskState::CanHarvest:
        // An expired event that can still give its rewards gets a text of its own, whether or not
        // there is golden fruit.
        if (popupData->CanGiveRewardsAfterQuestEnd && popupData->Expired)
            return Say(CACHED_REWARDS);
        return Say(hasGold ? GOLD_FRUIT_DESC_HARVEST : HARVEST_DESC, plural);
    case TaskState::Ripening:
        return hasGold ? Say(GOLD_FRUIT_DESC_RIPENING, Say(popupData->fruitTypeSingular))
                       : Say(RIPENING_DESC, Say(popupData->fruitTypeCapitalPlural));
    case TaskState::PlayLevel:
        break;
    }
    return Say(PLAY_LEVEL_ACTION, plural);
}

void HarvestFestivalUIController::SetTreeBaseState() {
    // Right after a won level the tree starts bare whatever the state is, so that the sprouting
    // can be seen once FinalizeShow starts the pouring.
    const bool isBare = popupData->CurrentState == TaskState::PlayLevel || popupData->LevelCompleted;
    treeAnimObject->SetState(popupData->ProgressEarnedPerHarvest, isBare ? 0 : 1, popupData->HarvestContainsBonusReward,
                             !popupData->FtueComplete);
    const size_t count = finishedPastries.size(), goal = GoalIndex(count);
    // Normally one further than the current index: with five pictures, four tasks and index 2, the
    // goal is picture 2 and the next one is picture 3. An index outside the list leaves the tree's
    // texture as it was.
    const size_t next = size_t(popupData->CurrentTaskIndex) + (std::min(popupData->TaskCount, int32_t(count) - 1) != 1);
    if (goal < count)
        treeAnimObject->currentGoalTexture = finishedPastries[goal];
    if (next < count)
        treeAnimObject->nextGoalTexture = finishedPastries[next];
    treeAnimObject->SetGoalImage(true);
    treeAnimObject->SetRipeness(popupData->CurrentState == TaskState::CanHarvest);
    const bool isCounting = popupData->CurrentState == TaskState::Ripening && !popupData->LevelCompleted;
    // Clip 2 belongs to a running countdown and clip 0 to none. After a won level, clip 0 is
    // played here and OnSproutComplete plays clip 1 later, so the list needs at least three
    // entries.
    harvestTimerAnimation->Play(harvestTimerAnims.at(isCounting ? 2 : 0));
}

void HarvestFestivalUIController::SetEndScreenImage() {
    endGameImage->SetSprite((popupData->LowTime        ? lowTimeSprite
                             : popupData->FinalHarvest ? endSpriteCompletion
                                                       : endSpriteNonCompletion)
                                .Get());
}

// Does nothing unless all three parts are set. The highlight itself isn't switched off but made
// transparent, as the bool turns into an alpha of 1 or 0.
void HarvestFestivalUIController::ToggleLastBarObjects(bool on) {
    if (!lastBarHighlightObject || !lastBarHighlightText || !lastBarHighlightParticles)
        return;
    lastBarHighlightText->SetActive(on);
    lastBarHighlightParticles->SetActive(on);
    lastBarHighlightObject->SetColor(lastBarHighlightObject->Color().WithAlpha(on));
}

// --- The bar ---

void HarvestFestivalUIController::SetProgressBar() {
    // The model has already counted a ripe harvest, so the old progress is shown until the player
    // picks it. With 3 before, 5 now and 10 needed, the bar first stands at 0.3 with the text
    // 3/10. After the tap the text changes to 5/10 at once, and the bar moves from 0.3 to 0.5. A
    // need of 0 gives an empty bar instead of a division by zero.
    const int32_t needed = popupData->TaskProgressNeeded;
    const auto part = [needed](int32_t progress) { return needed > 0 ? float(progress) / float(needed) : 0; };
    const bool isPicking = popupData->CurrentState == TaskState::CanHarvest;
    const int32_t before = isPicking ? popupData->PreviousProgress : popupData->CurrentProgress;
    const int32_t shown = harvestClicked ? popupData->CurrentProgress : before;
    harvestProgressText->SetText(Format("{0}/{1}", shown, needed));
    harvestProgressBar->SetFillAmount(part(before));
    if (isPicking && harvestClicked)
        progressTween =
            Services::Async()->StartRoutine(TweenProgressBar(part(before), part(shown), progressBarAnimTime));
}

// The loop ends without drawing the full length, so the exact end value is set after it; a
// duration of 0 jumps straight there. The next step of the pick hangs on this routine, and a
// standard exception from it is logged here instead of leaving the routine.
Routine HarvestFestivalUIController::TweenProgressBar(float from, float to, float duration) {
    for (float time = 0; time < duration; time += FrameTime::Delta()) {
        harvestProgressBar->SetFillAmount(Math::Lerp(from, to, time / duration));
        co_await NextFrame();
    }
    harvestProgressBar->SetFillAmount(to);
    try {
        ProgressBarTweenComplete();
    } catch (const std::exception &error) {
        Services::GetLogger<HarvestFestivalUIController>().Error(std::string(error.what()));
    }
}

void HarvestFestivalUIController::ProgressBarTweenComplete() {
    harvestClicked = false;
    // With rewards, the way goes on through the tree's animation and ends in OnRewardFlowComplete.
    if (hasRewards)
        treeAnimObject->startReward();
    else
        GoOn();
}

// Shows the next step of the event. If the player has tapped the close button, offers the next level instead.
void HarvestFestivalUIController::GoOn() {
    if (std::exchange(autoClosePopup, false)) {
        popup->Close();
        requestPlayLevelComponent->RequestPlayLevelPopup();
        return;
    }
    // Has to be set before the refresh. FinalizeSetup reads it at the end of the new binding and
    // then calls OnShowComplete itself, since the popup is already open and won't be shown a
    // second time.
    refreshed = true;
    popup->PullQuestStateAndRefreshUI();
}

// --- Showing ---

void HarvestFestivalUIController::FinalizeSetup() {
    playButton->SetActive(popupData->CurrentState == TaskState::PlayLevel);
    continueButton->SetActive(popupData->CurrentState == TaskState::Ripening);
    harvestButton->SetActive(false);
    endRewardObject->SetActive(false);
    treeButton->SetInteractable(true);
    if (popupData->CurrentState == TaskState::Ripening) {
        // After a won level the countdown is left to OnSproutComplete. OnSecond is still called
        // once, so that the time can be read immediately. If the time has already run out, that
        // call refreshes the popup from within this function, and the lines below then work on the
        // newer data.
        SecondTicker::Follow({this, &HarvestFestivalUIController::OnSecond}, !popupData->LevelCompleted);
        OnSecond();
    }
    ToggleLastBarObjects(popupData->FinalBar);
    treeAnimObject->FinalReward = popupData->FinalHarvest;
    if (std::exchange(refreshed, false))
        OnShowComplete();
}

void HarvestFestivalUIController::OnShowComplete() {
    if (!popupData)
        return;
    // An event that is over goes straight to the end screen, unless it can still give rewards. In
    // that case the pick is played first, and OnRewardFlowComplete brings the end screen after the
    // rewards.
    if (popupData->Expired) {
        if (!popupData->CanGiveRewardsAfterQuestEnd)
            return popup->ShowEventEnd();
        SetText();
        popupData->LowTime = false;
    } else if (popupData->LowTime && popupData->FtueComplete) {
        // The notice holds back FinalizeShow until the player closes it. It isn't shown before the
        // guide is complete.
        return ShowLowTime();
    }
    FinalizeShow();
}

void HarvestFestivalUIController::ShowLowTime() {
    eventEndTitleText->SetText(Say(TIME_LOW_TITLE));
    eventEndDescriptionText->SetText(Say(TIME_LOW_DESCRIPTION));
    popup->ShowEventEnd();
}

// Starts the animations that the player should watch, so it must not run before the popup is fully
// shown. Only now can the preview be opened, since Bind has switched its button off.
void HarvestFestivalUIController::FinalizeShow() {
    if (popupData->LevelCompleted)
        popup->StarSproutSequence();
    if (popupData->CurrentState == TaskState::CanHarvest)
        treeAnimObject->SetAnimTrigger(CTRL_animatorAnimEvents::RIPEN_ANIM_TRIGGER);
    previewButton->SetInteractable(true);
}

// Starts the countdown only now that the buds have opened, since each of its seconds makes the fruit swell.
void HarvestFestivalUIController::OnSproutComplete() {
    harvestTimerAnimation->Play(harvestTimerAnims.at(1));
    SecondTicker::Follow({this, &HarvestFestivalUIController::OnSecond});
}

void HarvestFestivalUIController::OnSecond() {
    const int64_t left = popupData->NextHarvestTimestamp - TimeFormat::NowCached();
    if (left > 0) {
        // The ripeness is the part of the growing time that has passed: with 600 seconds to grow
        // and 150 left, it is 1 - 150 / 600 = 0.75. The lower limit of 1 prevents a division by
        // zero, since GrowTime gives 0 without a model.
        treeAnimObject->SetRipeness(1 - float(left) / float(std::max(popup->GrowTime(), 1)));
        return timeRemainingText->SetText(TimeFormat::SecondsToHumanReadable(left));
    }
    // The fruit is ripe, so the ticker is left before anything else and this can't run again in
    // the next second. An open preview is hidden first, and HidePreviewCallback then does the
    // refresh; refreshed stays set until that binding.
    SecondTicker::Leave({this, &HarvestFestivalUIController::OnSecond});
    refreshed = true;
    if (!previewShowing)
        return popup->PullQuestStateAndRefreshUI();
    pullQuestStateAfterPreviewHide = true;
    HidePreview();
}

// Above the limit the rays grow with the height of the screen: a ratio of 2 gives a scale of 2 /
// scaleFactor. At or below it they keep the default scale.
void HarvestFestivalUIController::ScaleUIParticles() {
    const float ratio = float(Screen::Height()) / float(Screen::Width());
    const float scale = ratio > 1.7777778f ? ratio / scaleFactor : defaultParticleScale;
    TreeLightRays->SetLocalScale({scale, scale, scale});
}

// --- Picking ---

void HarvestFestivalUIController::EnableHarvest() { harvestButton->SetActive(true); }
void HarvestFestivalUIController::EnablePlay() {
    playButtonText->SetText(Say(PLAY));
    // After the final harvest or the end of the event, no further level is offered.
    playButton->SetActive(!popupData->FinalHarvest && !popupData->Expired);
}

void HarvestFestivalUIController::OnHarvestButton() {
    // The flag stays set until the bar has finished moving, so a second tap can't start the pick
    // again. The close button stays off even longer, until the next Bind.
    if (harvestClicked)
        return;
    for (const Ref<Button> &button : {treeButton, previewButton, xButton})
        button->SetInteractable(false);
    if (previewShowing)
        HidePreview();
    if (popupData->FinalHarvest) {
        endRewardObject->SetActive(true);
        eventEndTitleText->SetText(Say(CONGRATULATIONS_TEXT));
    }
    FinishSettingHarvestState();
}

void HarvestFestivalUIController::FinishSettingHarvestState() {
    // Must come before SetProgressBar, which reads it to show the new number and start the tween.
    harvestClicked = true;
    SetProgressBar();
    treeAnimObject->SetAnimTrigger(CTRL_animatorAnimEvents::COLLECT_ANIM_TRIGGER);
    harvestButton->SetActive(false);
}

void HarvestFestivalUIController::OnRewardFlowComplete() {
    // The end screen comes even if the player has tapped the close button to start this pick,
    // because GoOn is then not reached.
    if (popupData->FinalHarvest || popupData->Expired)
        popup->ShowEventEnd();
    else
        GoOn();
}

// --- Taps ---

void HarvestFestivalUIController::OnTreeTapped() {
    // Stays off while the message is being shown; TreeTapShowComplete switches it on again.
    treeButton->SetInteractable(false);
    if (popupData->CurrentState == TaskState::CanHarvest)
        return OnHarvestButton();
    tapTreeText->SetText(Say(popupData->CurrentState == TaskState::Ripening ? TREE_TAP_NOT_RIPE : TREE_TAP_PLAY_LEVEL));
    popup->ShowHarvest();
}
void HarvestFestivalUIController::TreeTapShowComplete() { treeButton->SetInteractable(true); }

void HarvestFestivalUIController::OnXButtonPressed() {
    // The back key calls this function, too, even on the end screen, which has no close button.
    if (eventEndTitleText->IsActiveAndEnabled())
        return OnHideEventEndScreenTapped();
    if (!xButton->Interactable())
        return;
    xButton->SetInteractable(false);
    if (!popupData || popupData->CurrentState != TaskState::CanHarvest)
        return popup->Close();
    // Ripe fruit has already been counted, so closing first plays the pick. The flag is read in
    // GoOn, which then closes the popup and offers a level.
    autoClosePopup = true;
    OnHarvestButton();
}

void HarvestFestivalUIController::HideFtue() {
    // If a harvest is already counted but not shown yet, only the guide ends. A refresh would skip showing it.
    if (popupData->CurrentProgress > popupData->PreviousProgress)
        return popup->EndFtue();
    refreshed = true;
    popup->PullQuestStateAndRefreshUI();
}

// The end screen also serves to tell that little time is left. The popup then stays open.
void HarvestFestivalUIController::OnHideEventEndScreenTapped() {
    if (!popupData || !popupData->LowTime || popupData->Expired)
        return popup->Close();
    // Closing the notice of low time continues with the steps that OnShowComplete held back, such
    // as the pouring after a won level.
    popup->HideEventEnd();
    FinalizeShow();
}
void HarvestFestivalUIController::OnHideEventEndScreen() {
    // By now the screen is hidden, so its picture can change unseen. With LowTime cleared, the
    // next showing gets the picture for a completed or an uncompleted event.
    if (popupData && std::exchange(popupData->LowTime, false))
        SetEndScreenImage();
}

// --- Preview of the rewards ---

void HarvestFestivalUIController::OnRewardPreviewTapped() {
    // The callbacks of the opening and closing animations switch the button on again, so a tap in
    // between can't reverse the preview halfway.
    previewButton->SetInteractable(false);
    if (previewShowing)
        return HidePreview();
    previewShowing = true;
    popup->ShowRewardPreview();
}
void HarvestFestivalUIController::HidePreview() {
    // Cleared as soon as hiding starts, not when it ends, so a pick or the countdown won't hide
    // the preview twice.
    previewShowing = false;
    popup->HideRewardPreview();
}
void HarvestFestivalUIController::ShowPreviewCallback() {
    previewButton->SetInteractable(true);
    rewardPreviewOrganizer->SpawnRewards(false, false);
}
void HarvestFestivalUIController::HidePreviewCallback() {
    rewardPreviewOrganizer->DeleteTweenObjects();
    // A pick hides the preview too, and the button then has to stay off while the pick is running.
    previewButton->SetInteractable(!harvestClicked);
    // Does the refresh that OnSecond put off. It comes last, since it replaces the data and sets
    // the buttons anew.
    if (std::exchange(pullQuestStateAfterPreviewHide, false))
        popup->PullQuestStateAndRefreshUI();
}

void HarvestFestivalUIController::Describe(TypeDescription<HarvestFestivalUIController> type) {
    using Self = HarvestFestivalUIController;
    type.Base<Component>()
        .Fields<&Self::harvestProgressText, &Self::harvestInfoText, &Self::playButtonText, &Self::continueButtonText,
                &Self::timeRemainingText, &Self::eventEndTitleText, &Self::eventEndDescriptionText,
                &Self::ftueDescription, &Self::infoDescription_1, &Self::infoDescription_2, &Self::infoDescription_3,
                &Self::tapTreeText, &Self::goldenFruitEarnedText, &Self::goalText, &Self::harvestProgressBar,
                &Self::harvestTimerAnimation, &Self::harvestTimerAnims, &Self::harvestButton, &Self::playButton,
                &Self::continueButton, &Self::endRewardObject, &Self::lastBarHighlightText,
                &Self::lastBarHighlightParticles, &Self::xButton, &Self::treeButton, &Self::previewButton,
                &Self::lastBarHighlightObject, &Self::endGameImage, &Self::treeAnimObject>()
        .Fields<&Self::rewardFlowTweenOrganizer, &Self::rewardPreviewOrganizer, &Self::finishedPastries,
                &Self::finishedPastriesTextKeys, &Self::endSpriteCompletion, &Self::endSpriteNonCompletion,
                &Self::lowTimeSprite, &Self::progressBarAnimTime, &Self::scaleFactor, &Self::defaultParticleScale,
                &Self::TreeLightRays, &Self::requestPlayLevelComponent>()
        .Methods<&Self::OnXButtonPressed, &Self::OnHarvestButton, &Self::OnTreeTapped, &Self::OnRewardPreviewTapped,
                 &Self::HideFtue, &Self::OnHideEventEndScreenTapped, &Self::ScaleUIParticles>();
}
DESCRIBED_TYPE(HarvestFestivalUIController, "Tarrowby.HarvestFestivalUIController")

}
