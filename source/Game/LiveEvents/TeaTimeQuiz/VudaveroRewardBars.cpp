/*
 * Shows a day's reward bars as a scrolling list and plays the sequence that follows when an answer
 * has filled one. The list keeps the index of the current bar and the scroll measures from its
 * Bind, so Bind must run before the other calls. The sequence is a chain of routines: the filled
 * bar finishes, the next one unlocks, with or without a scroll, and fills, and the chain starts
 * again if that bar is complete too. Between the steps the routines wait for a bar's displayed
 * state to change, so this state controls the sequence as well as the clip.
 */
#include "Game/LiveEvents/TeaTimeQuiz/VudaveroRewardBars.h"

#include "Game/LiveEvents/TeaTimeQuiz/VudaveroMainUIController.h"
#include "Game/Rewards/GenericReward.h"

#include "Engine/UI/Controls/FillImages.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Numbers.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// --- One bar ---

void VudaveroTierProgressUI::Bind(const TierStateData &data) {
    // ShowRewards adds this handler at each Bind with several rewards. Without the removal, a bar
    // bound twice could run it twice per click, opening the preview and closing it at once.
    if (rewardPreviewButton)
        rewardPreviewButton->Clicked.Remove(Delegate(this, &VudaveroTierProgressUI::OnPreviewClicked));
    // A bar without points to fill is hidden and skips SetTierState, because ShowFill divides by
    // MaxProgress.
    Host()->SetActive(data.MaxProgress > 0);
    if (data.MaxProgress > 0)
        return SetTierState(data);
    SetAnimState(TierState::Locked);
    if (rewardPreviewButton)
        rewardPreviewButton->SetInteractable(false);
}

void VudaveroTierProgressUI::SetTierState(const TierStateData &data) {
    ShowRewards(data);
    ShowTickets(data.TicketCount);
    SetAnimState(data.tierState);
    // Comes last because it falls back to Locked if the image or the text is missing, and this
    // must replace the state set just before.
    SetProgress(data.CurrentProgress, data.MaxProgress);
}

void VudaveroTierProgressUI::SetAnimState(TierState state) {
    // Must have the order of TierState, whose value is the index: Current is 2 and plays
    // CURRENT_ANIM.
    static constexpr std::string_view clips[] = {LOCKED_ANIM, COMPLETED_ANIM, CURRENT_ANIM, UNLOCK_ANIM, FINISH_ANIM};
    // Kept even if there is no animation component, since the list's routines wait on it.
    displayState = state;
    if (animationComponent)
        animationComponent->Play(clips[size_t(state)]);
}

void VudaveroTierProgressUI::ShowRewards(const TierStateData &data) {
    if (const size_t count = data.RewardModels.size(); count > 0) {
        // A single reward is shown on the bar itself; several go into the preview behind the
        // button.
        const bool isSingle = count == 1;
        singleGenericReward->Host()->SetActive(isSingle);
        if (isSingle)
            singleGenericReward->Bind(data.RewardModels.front());
        else if (rewardGroupBinder)
            rewardGroupBinder->Bind(data.RewardModels);
        if (rewardPreviewButton) {
            rewardPreviewButton->Host()->SetActive(!isSingle);
            rewardPreviewButton->SetInteractable(data.tierState == TierState::Current);
            if (!isSingle)
                rewardPreviewButton->Clicked.Add(Delegate(this, &VudaveroTierProgressUI::OnPreviewClicked));
        }
    }
    ShowPreview(false);
}

void VudaveroTierProgressUI::ShowPreview(bool isOn) const {
    if (SceneObject *const preview = rewardGroupBinder ? rewardGroupBinder->Host() : rewardPreviewRoot.Get())
        preview->SetActive(isOn);
}

// The timer doubles as the record of whether the preview is open. A second click before
// hideRewardDelay has passed closes the preview; a later one opens it again.
void VudaveroTierProgressUI::OnPreviewClicked() {
    const bool wasOpen = !hideTimer.IsOver();
    // A timer left running would hide a preview that was closed and quickly reopened too early.
    hideTimer.Stop();
    ShowPreview(!wasOpen);
    if (!wasOpen)
        hideTimer = StartRoutine(HidePreviewLater());
}
Routine VudaveroTierProgressUI::HidePreviewLater() {
    co_await WaitForSeconds(hideRewardDelay);
    ShowPreview(false);
}

void VudaveroTierProgressUI::ShowTickets(int32_t count) {
    if (ticketCountText) {
        ticketCountText->Host()->SetActive(count > 0);
        ticketCountText->SetText(ToText(count));
    }
    if (ticketRoot)
        ticketRoot->SetActive(count > 0);
}

Vector3 VudaveroTierProgressUI::TicketStartLocation() const {
    return ticketRoot ? ticketRoot->GetTransform()->Position() : Vector3();
}

// Needs a max above 0. The casts keep the fraction: 300 of 1200 fills a quarter, where whole
// numbers would give 0.
void VudaveroTierProgressUI::ShowFill(int32_t value, int32_t max) const {
    progressImage->SetFillAmount(float(value) / float(max));
    progressText->SetText(Format(PROGRESS_TEXT_TEMPLATE, value, max));
}

void VudaveroTierProgressUI::SetProgress(int32_t value, int32_t max) {
    if (!progressImage || !progressText)
        return SetAnimState(TierState::Locked);
    ShowFill(value, max);
    // The next AnimateProgress starts from this value.
    cachedProgress = value;
}

// Takes the same time for few points as for many, because t runs from 0 to 1 at fillSpeed, which
// must be above 0 for the loop to end.
Routine VudaveroTierProgressUI::AnimateProgress(TierStateData data, Action callback) {
    if (progressImage && progressText) {
        const int32_t difference = data.CurrentProgress - cachedProgress;
        for (float t = 0; t < 1; t += FrameTime::FixedDelta() * fillSpeed) {
            // From 200 to 500 the difference is 300, so t = 0.25 shows 275. cachedProgress stays
            // at 200 during the loop, so each step counts from the same start.
            ShowFill(cachedProgress + int32_t(RoundHalfEven(double(t) * difference)), data.MaxProgress);
            co_await WaitForFixedStep();
        }
        // The loop ends without drawing t = 1, so the exact final value is set here.
        SetProgress(data.CurrentProgress, data.MaxProgress);
    } else {
        SetAnimState(TierState::Locked);
    }
    // Also called if the image or the text is missing, so that the caller's next step isn't lost.
    if (callback)
        callback();
}

// --- All bars ---

VudaveroTierProgressUI *VudaveroTierRewardListUI::BarAt(int32_t index) const {
    return index >= 0 && size_t(index) < tierProgressUI.size() ? tierProgressUI[size_t(index)].Get() : nullptr;
}

void VudaveroTierRewardListUI::Bind(VudaveroMainUIController *controller, const Bars &tierStateData,
                                    int32_t currentTierIndex, int32_t currentDay) {
    if (!controller)
        return;
    mainUIController = controller;
    cachedTierIndex = currentTierIndex;
    if (!contentRoot || !tierTemplate || tierStateData.empty())
        return;
    for (size_t i = 0; i < tierStateData.size(); ++i) {
        // Bars from an earlier Bind are reused, and new ones are made only when the list is too
        // short.
        if (i == tierProgressUI.size())
            tierProgressUI.emplace_back(Instantiate(tierTemplate.Get(), contentRoot.Get())
                                            ->GetComponentInChildren<VudaveroTierProgressUI>(true));
        tierProgressUI[i]->Bind(tierStateData[i]);
    }
    // The day before may have had more bars, so the remaining ones are hidden.
    for (size_t i = tierStateData.size(); i < tierProgressUI.size(); ++i)
        tierProgressUI[i]->Host()->SetActive(false);
    // With 10 bars and lastTierIndexToScrollDown at 7 this is 4, the last index whose completion
    // still scrolls the list.
    lastTierIndexToMoveUp = int32_t(tierProgressUI.size()) - lastTierIndexToScrollDown + 1;
    const auto *const row = static_cast<RectTransform *>(tierProgressUI.front()->GetTransform()->Parent());
    // The length of one scroll step: a height of 120 and a spacing of 10 give 130.
    distanceBetweenTeirs = row->Size().y + boxLayout->Spacing();
    if (dayText)
        dayText->SetText(translationService->Translate(DAY_KEY, currentDay));
    ShowDirective(tierStateData, currentTierIndex);

    // The list is scrolled by a negative top padding. With firstTierIndexToMoveUp at 2 and a
    // distance of 130, index 4 gives 2 rows and a padding of -260, the same place where
    // MoveTierListUp stops after bar 3.
    int32_t rows = cachedTierIndex < firstTierIndexToMoveUp ? 0 : cachedTierIndex - firstTierIndexToMoveUp;
    if (cachedTierIndex > lastTierIndexToScrollDown)
        rows = lastTierIndexToScrollDown;
    SetTopPadding(int32_t(RoundHalfEven(double(-distanceBetweenTeirs) * rows)));
}

void VudaveroTierRewardListUI::ShowDirective(const Bars &bars, int32_t index) const {
    if (!directiveText)
        return;
    // 0 once all bars are full.
    const int32_t missing = index >= 0 && size_t(index) < bars.size()
                                ? bars[size_t(index)].MaxProgress - bars[size_t(index)].CurrentProgress
                                : 0;
    directiveText->Host()->SetActive(missing > 0);
    directiveText->SetText(translationService->Translate(DIRECTIVE_KEY, missing));
}

void VudaveroTierRewardListUI::SetTopPadding(int32_t padding) const {
    LayoutPadding changed = boxLayout->Padding();
    changed.top = padding;
    boxLayout->SetPadding(changed);
}

// Shows the new data at once, without the sequence, and leaves cachedTierIndex as it is.
void VudaveroTierRewardListUI::UpdateCurrentRewardBar(const TierStateData &data) {
    if (VudaveroTierProgressUI *const bar = BarAt(cachedTierIndex))
        bar->Bind(data);
}

void VudaveroTierRewardListUI::AnimateTierListProgress(Bars newTierStateData, int32_t newTierIndex) {
    // Must come before the bars are moved into the routine. The text already counts the points for
    // the new bar while the old one is still finishing.
    ShowDirective(newTierStateData, newTierIndex);
    StartRoutine(WaitForCompletedStateThenContinue(std::move(newTierStateData), newTierIndex));
}

// --- After an answer has filled a bar ---

Routine VudaveroTierRewardListUI::WaitForCompletedStateThenContinue(Bars bars, int32_t newTierIndex) {
    VudaveroTierProgressUI *const bar = BarAt(cachedTierIndex);
    // There is no bar to wait for, but the controller still gets its call.
    if (!bar) {
        co_await Finish();
        co_return;
    }
    bar->SetAnimState(VudaveroTierProgressUI::TierState::Finish);
    if (ticketStart) {
        // The position is set and laid out before the trigger, so that whatever the trigger starts
        // finds the new place.
        ticketStart->SetPosition(bar->TicketStartLocation());
        Layout::RebuildImmediately(ticketStart.Get());
        outerController->SetTopLevelAnimatorTrigger("tween_tickets");
    }
    // This routine only starts Finish; the change to Completed must come from elsewhere, or the
    // sequence stops here and the controller isn't told. The waits for Current after Unlock work
    // the same way.
    co_await WaitUntil([bar] { return bar->DisplayState() == VudaveroTierProgressUI::TierState::Completed; });
    // With limits of 2 and 4, bars 0 and 1 and those from 5 on open the next bar in place, while 2
    // to 4 scroll.
    if (cachedTierIndex > lastTierIndexToMoveUp || cachedTierIndex < firstTierIndexToMoveUp)
        co_await OpenNextTierAndFillProgress(bars, newTierIndex);
    else
        co_await MoveTierListUp(bars, newTierIndex);
}

Routine VudaveroTierRewardListUI::OpenNextTierAndFillProgress(Bars bars, int32_t newTierIndex) {
    // Null after the last bar; then only Finish is left to do.
    if (VudaveroTierProgressUI *const next = BarAt(cachedTierIndex + 1)) {
        next->SetAnimState(VudaveroTierProgressUI::TierState::Unlock);
        co_await WaitUntil([next] { return next->DisplayState() == VudaveroTierProgressUI::TierState::Current; });
        co_await FillNext(bars, newTierIndex);
    }
    co_await Finish();
}

Routine VudaveroTierRewardListUI::MoveTierListUp(Bars bars, int32_t newTierIndex) {
    // At least 1, since the caller comes here only from firstTierIndexToMoveUp on.
    const int32_t rows = cachedTierIndex + 1 - firstTierIndexToMoveUp;
    const auto target = int32_t(-RoundHalfEven(double(distanceBetweenTeirs) * rows));
    // Runs alongside the unlocking. It is awaited in both branches, so no bar fills and Finish
    // doesn't start while the list still moves.
    const Routine scroll = StartRoutine(MoveDown(target, contentRoot.Get()));
    if (VudaveroTierProgressUI *const next = BarAt(cachedTierIndex + 1)) {
        co_await WaitForSeconds(0.1f);
        next->SetAnimState(VudaveroTierProgressUI::TierState::Unlock);
        co_await WaitUntil([next] { return next->DisplayState() == VudaveroTierProgressUI::TierState::Current; });
        co_await scroll;
        co_await FillNext(bars, newTierIndex);
    } else {
        co_await scroll;
    }
    co_await Finish();
}

Routine VudaveroTierRewardListUI::FillNext(Bars bars, int32_t newTierIndex) {
    // Fixed before the fill, so the check afterwards still looks at the bar that was filled, even
    // if cachedTierIndex has changed. Both callers have made sure that this bar exists in the
    // list.
    const auto index = size_t(cachedTierIndex + 1);
    if (index >= bars.size() || bars[index].MaxProgress < 1)
        co_return;
    // Runs before AnimateProgress ends, so whatever it changes is in place for the check after the
    // fill.
    const Action count(this, &VudaveroTierRewardListUI::FillNextTierProgressComplete);
    const Routine fill = tierProgressUI[index]->AnimateProgress(bars[index], count);
    co_await fill;
    // When the day's last bar is full, newTierIndex doesn't rise any more: only the state of the bar tells that it is
    // complete.
    if (cachedTierIndex < newTierIndex || bars[index].tierState == VudaveroTierProgressUI::TierState::Completed)
        co_await WaitForCompletedStateThenContinue(bars, newTierIndex);
}

Routine VudaveroTierRewardListUI::Finish() {
    co_await WaitForSeconds(postAnimationDelay);
    mainUIController->PostTierRewardAnimation();
}

Routine VudaveroTierRewardListUI::MoveDown(int32_t target, RectTransform *rectangle) {
    while (boxLayout->Padding().top > target) {
        // Falls by scrollSpeed per fixed step and stops at the target: from 0 to -130 at a speed
        // of 50 it goes to -50, -100 and -130.
        SetTopPadding(std::max(target, boxLayout->Padding().top - scrollSpeed));
        Layout::MarkForRebuild(rectangle);
        co_await WaitForFixedStep();
    }
    SetTopPadding(target);
}

void VudaveroTierProgressUI::Describe(TypeDescription<VudaveroTierProgressUI> type) {
    using Self = VudaveroTierProgressUI;
    // Values that change while the bar runs, such as cachedProgress and displayState, aren't in
    // this list.
    type.Base<Component>()
        .Fields<&Self::hideRewardDelay, &Self::animationComponent, &Self::progressImage, &Self::fillSpeed,
                &Self::progressText, &Self::singleGenericReward, &Self::rewardPreviewButton, &Self::rewardGroupBinder,
                &Self::ticketRoot, &Self::ticketCountText, &Self::rewardPreviewRoot>()
        .Methods<&Self::AnimateComplete, &Self::TransitioToFinishComplete, &Self::AnimateUnlock,
                 &Self::TransitionToUnlockComplete>();
}
void VudaveroTierRewardListUI::Describe(TypeDescription<VudaveroTierRewardListUI> type) {
    using Self = VudaveroTierRewardListUI;
    // cachedTierIndex, lastTierIndexToMoveUp and distanceBetweenTeirs aren't listed; Bind works
    // them out from its data.
    type.Base<Component>()
        .Fields<&Self::tierTemplate, &Self::scrollSpeed, &Self::contentRoot, &Self::firstTierIndexToMoveUp,
                &Self::lastTierIndexToScrollDown, &Self::boxLayout, &Self::postAnimationDelay, &Self::dayText,
                &Self::directiveText, &Self::outerController, &Self::ticketStart>();
}
DESCRIBED_TYPE(VudaveroTierProgressUI, "Tarrowby.VudaveroTierProgressUI")
DESCRIBED_TYPE(VudaveroTierRewardListUI, "Tarrowby.VudaveroTierRewardListUI")

}
