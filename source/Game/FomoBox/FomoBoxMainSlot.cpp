/*
 * Presents one box: its drop and fade, the ranges of its rewards, its timer and the buttons that
 * fit its state. SetupWithBox fills in the content and ends with SetupButtons, which runs again at
 * each timer update, so that the buttons change once the box is ready. Drop and Fade store one
 * callback each and discard the other's; animation clips later invoke them through OnBoxDropDone
 * and OnBoxFadeDone. The reward preview merges rewards by key and spreads them over its views and
 * rows.
 */
#include "Game/FomoBox/FomoBoxMainSlot.h"

#include "Game/FomoBox/FomoBoxPopupConfigs.h"
#include "Game/UI/Tooltips/GenericTooltip.h"

#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using Norvex::Services;
using Norvex::TimeFormat;

static constexpr std::string_view UNLOCK_IN_KEY = "fomo_box_unlock";
static constexpr std::string_view UNLOCKING_KEY = "fomo_box_unlocking";
static constexpr std::string_view WAIT_TO_UNLOCK_KEY = "fomo_timer_tooltip";
static constexpr std::string_view UNLOCK_ONE_AT_A_TIME_KEY = "fomo_inactive_body";

static constexpr std::string_view BOX_FADE = "Box_Fade";
static constexpr std::string_view BOX_DROP = "Box_Swap";
static constexpr std::string_view BOX_OPEN_READY = "Box_OpenReady";
static constexpr std::string_view BOX_ACTIVE = "Box_Active";

// --- Showing and hiding the box ---

void FomoBoxMainSlot::Drop(Action onComplete) {
    // A fade that is still under way loses its callback, so its clip cannot report a finished hide
    // after a new box has been asked for.
    onBoxFadeComplete.Clear();
    onBoxDropComplete.Set(std::move(onComplete));
    // A trigger that was set but not yet used could otherwise take the box out of the drop, for
    // instance by fading it again.
    for (const std::string_view trigger : {BOX_OPEN_READY, BOX_ACTIVE, BOX_FADE})
        slotAnimator->ResetTrigger(trigger);
    slotAnimator->SetTrigger(BOX_DROP);
    // Starts the drop at once. Otherwise, the box would be seen for a frame in the place where it lands.
    slotAnimator->Advance(0.01f);
}

void FomoBoxMainSlot::Fade(Action onComplete) {
    onBoxDropComplete.Clear();
    onBoxFadeComplete.Set(std::move(onComplete));
    // A drop that has been requested but not yet begun must not follow the fade and bring the box
    // back.
    slotAnimator->ResetTrigger(BOX_DROP);
    slotAnimator->SetTrigger(BOX_FADE);
}

void FomoBoxMainSlot::OnBoxDropDone() {
    // The callback goes first, so that the animation chosen next fits whatever state it leaves
    // behind.
    onBoxDropComplete.Invoke();
    TryPlayOpenOrActive();
}

// Picks the animation for a box at rest. Only the current box, the one whose timer was started,
// gets a trigger; another box or an empty slot gets none. Both triggers are reset first, so that
// an unused "active" does not linger once the box is ready.
void FomoBoxMainSlot::TryPlayOpenOrActive() const {
    slotAnimator->ResetTrigger(BOX_OPEN_READY);
    slotAnimator->ResetTrigger(BOX_ACTIVE);
    if (Box() && CurrentBoxIndex() == Boxes()->CurrentBoxIndex())
        slotAnimator->SetTrigger(Boxes()->CanCurrentBoxBeOpened() ? BOX_OPEN_READY : BOX_ACTIVE);
}

// With the callbacks gone, a clip that ends after the cleanup has nothing left to call.
void FomoBoxMainSlot::Cleanup() {
    FomoBoxBaseSlotWithTimer::Cleanup();
    onBoxFadeComplete.Clear();
    onBoxDropComplete.Clear();
}

// --- Content ---

std::string FomoBoxMainSlot::GetRangeText(int32_t min, int32_t max) {
    // Negative bounds count as 0, and equal bounds give a single number: -1 and 3 give "0-3",
    // while 5 and 5 give "5".
    const int32_t least = std::max(min, 0), most = std::max(max, 0);
    return least == most ? ToText(least) : Format("{0}-{1}", least, most);
}

void FomoBoxMainSlot::SetupWithBox(const FomoBox *box, int32_t boxIndex) {
    FomoBoxBaseSlot::SetupWithBox(box, boxIndex);
    SetupTimer(box, boxIndex);
    headerText->SetActive(Boxes()->CurrentBoxTimeLeft() > 0);
    disabledStartTimerButtonTooltip->HideInstant();
    disabledStartTimerButtonTooltip->SetTargetRectPosition(disabledStartTimerButton->GetComponent<RectTransform>());
    disabledStartTimerButtonTooltip->KeepArrowDirection(GenericTooltip::ArrowDirection::Bottom);
    // A tooltip opened for the previous box must not stay over the new one. Resetting
    // tooltipVisible as well makes the next click show the tooltip instead of playing the hide
    // clip.
    tooltip->SetActive(false);
    tooltipVisible = false;

    // Only the maximum decides whether a range is seen: 0 to 3 appears as "0-3", while a range
    // with the maximum 0 is hidden with its container.
    const auto showRange = [](const Ref<Label> &text, const Ref<SceneObject> &container, int32_t min, int32_t max,
                              std::string_view unit = {}) {
        text->SetText(GetRangeText(min, max).append(unit));
        container->SetActive(GetRangeTextActive(max));
    };
    // A default box takes the place of a missing one, so that the ranges can be read without a
    // null check at each use.
    const FomoBox none;
    const FomoBox &shown = box ? *box : none;
    showRange(coinRangeText, coinRangeContainer, shown.MinCoinCount, shown.MaxCoinCount);
    showRange(boosterRangeText, boosterRangeContainer, shown.MinBoosterCount, shown.MaxBoosterCount);
    showRange(timedBoosterRangeText, timedBoosterRangeContainer, shown.MinTimedBoosterMinutes(),
              shown.MaxTimedBoosterMinutes(),
              box ? Services::Translation()->Translate(Norvex::TimeFormatTranslation::STD_MINUNTE_ABBREVIATION) : "");
    if (box) {
        boosterRewardPreview->SetupWithRewards(box->BoosterPayoutTable.Payouts());
        timedBoosterRewardPreview->SetupWithRewards(box->TimedBoosterPayoutTable.Payouts());
    }
    SetupButtons(boxIndex);
}

// Looks the box up by its index, and hides all four buttons if there is none. While no box is
// current, a box can be started or opened at once. Otherwise, a ready current box shows only
// openButton, and any other box shows the disabled start button with openNowButton. For example,
// while box 1 counts down, boxes 1 and 2 both show that pair; when box 1 is ready, it changes to
// openButton and box 2 stays as it was.
void FomoBoxMainSlot::SetupButtons(int32_t slotIndex) const {
    const FomoBox *box = Boxes()->GetBoxAtIndex(slotIndex);
    const bool isCurrent = slotIndex == Boxes()->CurrentBoxIndex();
    const bool isReady = box && isCurrent && Boxes()->CanCurrentBoxBeOpened();
    const bool mayStart = box && !Boxes()->CurrentBox();
    startTimerButton->SetActive(mayStart);
    startTimerButtonController->SetInteractable(mayStart);
    disabledStartTimerButton->SetActive(box && !mayStart && !isReady);
    openNowButton->SetActive(box && !isReady);
    openButton->SetActive(isReady);

    disabledStartTimerHeaderImage->SetColor(isCurrent ? disabledStartTimerActiveHeaderColor
                                                      : disabledStartTimerInactiveHeaderColor);
    disabledStartTimerButtonHeaderText->SetText(
        Services::Translation()->Translate(isCurrent ? UNLOCKING_KEY : UNLOCK_IN_KEY));
    SetStartTimerTooltip(slotIndex);
    openNowButtonText->SetText(ToText(Boxes()->GetOpenCostForBoxIndex(slotIndex)));
    // The first box, with which the guide begins, can be opened for free, so no price is shown.
    openNowPrice->SetActive(slotIndex != Boxes()->FtueBoxIndex());
}

// Reads the price back from the label that SetupButtons filled, so it is the price the player sees
// and not a newly computed one. The label must hold a plain number, since text that cannot be
// parsed counts as 0.
int32_t FomoBoxMainSlot::ShownPrice() const { return TryParse<int32_t>(openNowButtonText->Text()).value_or(0); }

// The current box gets the time that is left, other boxes the message that only one can be
// unlocked at a time. The time is fixed when the title is set, so it stays up to date only because
// each timer update comes here through SetupButtons.
void FomoBoxMainSlot::SetStartTimerTooltip(int32_t boxIndex) const {
    const auto texts = Services::Translation();
    disabledStartTimerButtonTooltip->SetTitle(
        boxIndex == Boxes()->CurrentBoxIndex()
            ? texts->Translate(WAIT_TO_UNLOCK_KEY,
                               TimeFormat::SecondsToStandardizedHumanReadable(Boxes()->CurrentBoxTimeLeft()))
            : texts->Translate(UNLOCK_ONE_AT_A_TIME_KEY));
}

// --- The timer ---

void FomoBoxMainSlot::SetupTimer(const FomoBox *box, int32_t boxIndex) {
    // TimeText takes a box by reference, so an empty slot skips it and leaves the rest to the base
    // class.
    if (box)
        disabledStartTimerButtonText->SetText(TimeText(*box, boxIndex));
    FomoBoxBaseSlotWithTimer::SetupTimer(box, boxIndex);
}

// Counts on the current box being the one shown, because the buttons are set up for the current
// index.
void FomoBoxMainSlot::UpdateCurrentBoxTimer() {
    const int64_t timeLeft = Boxes()->CurrentBoxTimeLeft();
    disabledStartTimerButtonText->SetText(TimeFormat::SecondsToStandardizedHumanReadable(timeLeft));
    FomoBoxBaseSlotWithTimer::UpdateCurrentBoxTimer();
    // The time is in whole seconds, so this holds from 0 on. The box then changes from its active
    // to its ready animation.
    if (timeLeft < 1) {
        headerText->SetActive(false);
        TryPlayOpenOrActive();
    }
    SetupButtons(Boxes()->CurrentBoxIndex());
}

// --- Buttons ---

void FomoBoxMainSlot::PlayTooltip(const Ref<AnimationClip> &clip) const {
    tooltip->SetActive(true);
    rangeTooltipAnimation->Rewind();
    // Clips are played by name, so one that the player does not hold yet has to be added first.
    if (!rangeTooltipAnimation->GetClip(clip->Name()))
        rangeTooltipAnimation->AddClip(clip.Get());
    rangeTooltipAnimation->Play(clip->Name());
}

void FomoBoxMainSlot::ShowTooltip() {
    if (Box())
        PlayTooltip(showTooltip);
}

void FomoBoxMainSlot::OnButtonClicked() {
    // tooltipVisible changes only when a clip reports its end. A click while the show clip is
    // still running therefore starts that clip again.
    if (Box())
        PlayTooltip(tooltipVisible ? hideTooltip : showTooltip);
}

void FomoBoxMainSlot::OnDisabledStartTimerButtonClicked() const { disabledStartTimerButtonTooltip->Show(); }

void FomoBoxMainSlot::OnOddsDisclosureButtonClicked() const {
    const auto config = std::make_shared<FomoBoxOddsDisclosurePopupConfig>();
    // The config shares ownership, so the box stays alive for the popup even if its other owners
    // release it.
    config->Box = SharedBox();
    Services::Popup()->DisplayImmediate(config);
}

// --- Possible rewards ---

void FomoBoxMainSlotRewardPreview::ShowRewards(const Norvex::RewardModels &rewards) const {
    // Merges entries with the same key, keeping the place of the first and the quantity of the
    // last: A 1, B 2, A 5 becomes A 5, B 2. Entries without a key are skipped.
    Norvex::RewardModels distinct;
    for (const Norvex::RewardModel &reward : rewards) {
        if (reward.Key.empty())
            continue;
        const auto same = std::ranges::find(distinct, reward.Key, &Norvex::RewardModel::Key);
        if (same == distinct.end())
            distinct.push_back(reward);
        else
            same->Quantity = reward.Quantity;
    }
    // Goes through the views and not the rewards, so unused views are dismissed, and rewards
    // beyond the last view are left out.
    for (size_t i = 0; i < rewardViews.size(); ++i) {
        const bool isShown = i < distinct.size();
        const size_t row = i / rewardsPerRow;
        // The first view of a row decides for the whole row. With 3 rewards and 2 per row, views 0
        // and 2 are filled, so rows 0 and 1 are on, and row 2, which begins with view 4, is off.
        if (i % rewardsPerRow == 0 && row < rewardRows.size() && rewardRows[row])
            rewardRows[row]->SetActive(isShown);
        if (!isShown) {
            rewardViews[i]->Dismiss();
            continue;
        }
        rewardViews[i]->Display();
        rewardViews[i]->UpdateViewData(&distinct[i], false);
    }
}

// --- Descriptions ---

void FomoBoxMainSlotRewardPreview::Describe(TypeDescription<FomoBoxMainSlotRewardPreview> type) {
    type.Base<Component>()
        .Fields<&FomoBoxMainSlotRewardPreview::rewardViews, &FomoBoxMainSlotRewardPreview::rewardRows>();
}
void FomoBoxMainSlot::Describe(TypeDescription<FomoBoxMainSlot> type) {
    using Self = FomoBoxMainSlot;
    type.Base<FomoBoxBaseSlotWithTimer>()
        .Fields<&Self::slotAnimator, &Self::headerText, &Self::startTimerButton, &Self::startTimerButtonController,
                &Self::disabledStartTimerButton, &Self::disabledStartTimerButtonText,
                &Self::disabledStartTimerButtonHeaderText, &Self::disabledStartTimerHeaderImage,
                &Self::disabledStartTimerActiveHeaderColor, &Self::disabledStartTimerInactiveHeaderColor,
                &Self::disabledStartTimerButtonTooltip, &Self::openNowButton, &Self::openNowButtonText,
                &Self::openNowPrice, &Self::openButton, &Self::tooltip, &Self::rangeTooltipAnimation,
                &Self::showTooltip, &Self::hideTooltip, &Self::coinRangeText, &Self::boosterRangeText,
                &Self::timedBoosterRangeText, &Self::coinRangeContainer, &Self::boosterRangeContainer,
                &Self::timedBoosterRangeContainer, &Self::boosterRewardPreview, &Self::timedBoosterRewardPreview>()
        .Methods<&Self::OnBoxFadeDone, &Self::OnBoxDropDone, &Self::OnTooltipShowDone, &Self::OnTooltipHideDone,
                 &Self::OnDisabledStartTimerButtonClicked, &Self::OnOddsDisclosureButtonClicked>();
}
DESCRIBED_TYPE(FomoBoxMainSlotRewardPreview, "Tarrowby.FomoBoxMainSlotRewardPreview")
DESCRIBED_TYPE(FomoBoxMainSlot, "Tarrowby.FomoBoxMainSlot")

}
