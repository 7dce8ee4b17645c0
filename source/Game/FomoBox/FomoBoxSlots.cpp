/*
 * Draws a player's boxes into slots and keeps the countdown of the running box up to date. Setup
 * goes through SetupWithBox: the base slot copies the box and picks its picture, the timer layer
 * writes the time and follows the second ticker if the box is the running one, and the small slot
 * adds the banner, glow and animator states. UpdateCurrentBoxTimer is virtual, so a tick that the
 * timer layer asked for also runs the small slot's step at the end of the time. Cleanup leaves the
 * ticker, which Hide alone doesn't do.
 */
#include "Game/FomoBox/FomoBoxSlots.h"

#include "Game/UI/Tooltips/GenericTooltip.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using Norvex::ServiceRef;
using Norvex::Services;
using Norvex::TimeFormat;

static constexpr std::string_view OPEN_KEY = "all_open_allcaps";

// Names of bool parameters in the slot's animator. They have to match the names used there.
static constexpr std::string_view SELECTED = "Selected";
static constexpr std::string_view ACTIVE = "Active";
static constexpr std::string_view OPEN = "Open";

// --- All slots ---

void FomoBoxBaseSlot::SetupWithBox(const FomoBox *box, int32_t boxIndex) {
    // UnHide passes the slot's own copy back in, which needs no new copy. Any other box is copied,
    // so later changes to the inventory don't reach the slot.
    if (box != fomoBox.get())
        fomoBox = box ? std::make_shared<FomoBox>(*box) : nullptr;
    currentBoxIndex = boxIndex;
    if (emptySlotImage)
        emptySlotImage->Host()->SetActive(!box);
    const std::string key = box ? box->AssetKey.value_or("") : "";
    for (const Ref<FomoBoxObject> &object : fomoBoxObjects)
        object->Host()->SetActive(box && !key.empty() && object->AssetKey() == key);
    // Only a box without a key gets past this check. No picture has matched it, so the first one
    // is shown instead of a blank place. A key that is set but matches no picture shows none and
    // logs nothing.
    if (!box || !key.empty())
        return;
    Services::GetLogger<FomoBoxBaseSlot>().Error("Fomo box tried to display with missing AssetKey");
    if (!fomoBoxObjects.empty())
        fomoBoxObjects.front()->Host()->SetActive(true);
}

void FomoBoxBaseSlot::Hide() {
    if (emptySlotImage)
        emptySlotImage->Host()->SetActive(false);
    for (const Ref<FomoBoxObject> &object : fomoBoxObjects)
        object->Host()->SetActive(false);
}

void FomoBoxBaseSlot::UnHide() {
    // Shares ownership for the whole call, so the box stays alive whatever SetupWithBox does to
    // the member. The call is virtual and sets up the timer and animator of derived slots again.
    const std::shared_ptr<const FomoBox> box = fomoBox;
    SetupWithBox(box.get(), currentBoxIndex);
}

// --- The timer ---

std::string FomoBoxBaseSlotWithTimer::TimeText(const FomoBox &box, int32_t boxIndex) {
    return TimeFormat::SecondsToStandardizedHumanReadable(
        boxIndex == Boxes()->CurrentBoxIndex() ? Boxes()->CurrentBoxTimeLeft() : box.DurationSeconds);
}

void FomoBoxBaseSlotWithTimer::StopTicking() {
    Norvex::SecondTicker::Leave({this, &FomoBoxBaseSlotWithTimer::UpdateCurrentBoxTimer});
}

void FomoBoxBaseSlotWithTimer::SetupTimer(const FomoBox *box, int32_t boxIndex) {
    // The slot may still follow the ticker for the box that it showed before, so it leaves first,
    // even if the new box is null.
    StopTicking();
    if (!box)
        return;
    if (timerText)
        timerText->SetText(TimeText(*box, boxIndex));
    if (boxIndex != Boxes()->CurrentBoxIndex())
        return;
    Norvex::SecondTicker::Follow({this, &FomoBoxBaseSlotWithTimer::UpdateCurrentBoxTimer});
    // Doesn't wait for the first tick: a box whose time is already over gets its open text now and
    // leaves the ticker again.
    UpdateCurrentBoxTimer();
}

void FomoBoxBaseSlotWithTimer::UpdateCurrentBoxTimer() {
    const int64_t timeLeft = Boxes()->CurrentBoxTimeLeft();
    if (timeLeft < 1)
        StopTicking();
    // The time left is 0 both for a finished box and without a running one. Only the finished box
    // may show the open text; without a running box the old text stays.
    if (!timerText || (timeLeft < 1 && !Boxes()->CurrentBox()))
        return;
    timerText->SetText(timeLeft < 1 ? Services::Translation()->Translate(OPEN_KEY)
                                    : TimeFormat::SecondsToStandardizedHumanReadable(timeLeft));
}

void FomoBoxBaseSlotWithTimer::Cleanup() {
    StopTicking();
    FomoBoxBaseSlot::Cleanup();
}

// --- Small slots ---

void FomoBoxSmallSlot::SetupWithBox(const FomoBox *box, int32_t boxIndex) {
    // Comes first, because TrySetActive and TrySetOpen read the box and index that it stores.
    FomoBoxBaseSlot::SetupWithBox(box, boxIndex);
    SetupTimer(box, boxIndex);
    SetGlowSparkleEnabled(box && !Boxes()->CurrentBox());
    TrySetActive();
    TrySetOpen();
    // Marks the box obtained in this level, which is the last one owned, until its timer runs.
    // With 3 boxes only index 2 passes, as 3 == 2 + 1.
    newBanner->SetActive(box && boxIndex != Boxes()->CurrentBoxIndex() && Boxes()->PotentialBoxObtained() &&
                         std::ssize(Boxes()->OwnedBoxes()) == boxIndex + 1);
}

void FomoBoxSmallSlot::SetupTimer(const FomoBox *box, int32_t boxIndex) {
    const bool isCurrent = boxIndex == Boxes()->CurrentBoxIndex();
    timer->SetActive(box && (isCurrent || showTimerIfBoxInactive));
    if (lockImage)
        lockImage->SetActive(box && !isCurrent);
    FomoBoxBaseSlotWithTimer::SetupTimer(box, boxIndex);
}

void FomoBoxSmallSlot::UpdateCurrentBoxTimer() {
    FomoBoxBaseSlotWithTimer::UpdateCurrentBoxTimer();
    // Before the end there is nothing more to do. SetupTimer also gets here through its immediate
    // update, so a box that finished earlier is reported during setup.
    if (!Boxes()->CanCurrentBoxBeOpened())
        return;
    Boxes()->OnBoxTimerEnd();
    TrySetOpen();
}

void FomoBoxSmallSlot::OnButtonClicked() {
    OnSlotSelected.Raise();
    if (Box() || !emptyTooltip)
        return;
    emptyTooltip->SetTargetRectPosition(emptyTooltipTarget.Get());
    emptyTooltip->KeepArrowDirection(GenericTooltip::ArrowDirection::Bottom);
    emptyTooltip->Show();
}

void FomoBoxSmallSlot::SetSelected() { slotAnimator->SetBool(SELECTED, true); }
void FomoBoxSmallSlot::SetDeselected() { slotAnimator->SetBool(SELECTED, false); }
// The box is checked too, because an index of -1 would equal the service's -1 when no box runs.
void FomoBoxSmallSlot::TrySetActive() const {
    slotAnimator->SetBool(ACTIVE, Box() && CurrentBoxIndex() == Boxes()->CurrentBoxIndex());
}
// CanCurrentBoxBeOpened() speaks of the running box, not of this slot's, so the indexes must match
// as well.
void FomoBoxSmallSlot::TrySetOpen() const {
    slotAnimator->SetBool(OPEN,
                          Box() && CurrentBoxIndex() == Boxes()->CurrentBoxIndex() && Boxes()->CanCurrentBoxBeOpened());
}

void FomoBoxSmallSlot::SetGlowSparkleEnabled(bool on) const {
    glowVfx->SetActive(on);
    sparkleVfx->SetActive(on);
}

void FomoBoxSmallSlot::Hide() {
    timer->SetActive(false);
    FomoBoxBaseSlotWithTimer::Hide();
}

// Listeners of OnSlotSelected are dropped here and have to be added again before the slot is
// reused.
void FomoBoxSmallSlot::Cleanup() {
    FomoBoxBaseSlotWithTimer::Cleanup();
    slotAnimator->SetBool(SELECTED, false);
    slotAnimator->SetBool(OPEN, false);
    OnSlotSelected.Clear();
}

// --- Descriptions ---

void FomoBoxObject::Describe(TypeDescription<FomoBoxObject> type) {
    type.Base<Component>().Fields<&FomoBoxObject::assetKey>();
}
void FomoBoxBaseSlot::Describe(TypeDescription<FomoBoxBaseSlot> type) {
    type.Base<Component>()
        .Fields<&FomoBoxBaseSlot::emptySlotImage, &FomoBoxBaseSlot::fomoBoxObjects>()
        .Methods<&FomoBoxBaseSlot::OnButtonClicked>();
}
void FomoBoxBaseSlotWithTimer::Describe(TypeDescription<FomoBoxBaseSlotWithTimer> type) {
    type.Base<FomoBoxBaseSlot>().Fields<&FomoBoxBaseSlotWithTimer::timerText>();
}
void FomoBoxSmallSlot::Describe(TypeDescription<FomoBoxSmallSlot> type) {
    using Self = FomoBoxSmallSlot;
    type.Base<FomoBoxBaseSlotWithTimer>()
        .Fields<&Self::slotAnimator, &Self::newBanner, &Self::glowVfx, &Self::sparkleVfx, &Self::timer,
                &Self::lockImage, &Self::ftueContainer, &Self::ftueButton, &Self::ftueHandAnimator, &Self::emptyTooltip,
                &Self::emptyTooltipTarget>()
        .Field<&Self::showTimerIfBoxInactive>("ShowTimerIfBoxInactive");
}
DESCRIBED_TYPE(FomoBoxObject, "Tarrowby.FomoBoxObject")
DESCRIBED_TYPE(FomoBoxBaseSlot, "Tarrowby.FomoBoxBaseSlot")
DESCRIBED_TYPE(FomoBoxBaseSlotWithTimer, "Tarrowby.FomoBoxBaseSlotWithTimer")
DESCRIBED_TYPE(FomoBoxSmallSlot, "Tarrowby.FomoBoxSmallSlot")

}
