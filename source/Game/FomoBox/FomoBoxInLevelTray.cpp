/*
 * Plays the scene in which a new box jumps into the row of owned boxes or off it.
 * ActivateAndSlideIn fills the slots, then starts the slide-in clip and the flight of the spare
 * box, which run side by side. Each sets its own flag at its end, and TrySlideOut starts the way
 * out once both are set. The end of that last clip hands control back through the callback given
 * at the start.
 */
#include "Game/FomoBox/FomoBoxInLevelTray.h"

#include "Game/FomoBox/IFomoBoxService.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

static constexpr std::string_view FLY_IN_TRIGGER = "FlyIn";
static constexpr std::string_view FLY_OUT_TRIGGER = "FlyOut";

static Norvex::ServiceRef<IFomoBoxService> Boxes() { return {}; }

// Once the box is obtained, it is the last of the owned ones; before that, the service holds it
// apart.
const FomoBox *FomoBoxInLevelTray::NewBox() {
    return Boxes()->PotentialBoxObtained() ? Boxes()->OwnedBoxes().back() : Boxes()->PotentialBox();
}

// Gives the same index before and after the box is obtained: two owned boxes plus a pending one
// give 2, and so do three owned boxes of which the last is new.
int32_t FomoBoxInLevelTray::NewBoxIndex() {
    return int32_t(Boxes()->OwnedBoxes().size()) - (Boxes()->PotentialBoxObtained() ? 1 : 0);
}

void FomoBoxInLevelTray::ActivateAndSlideIn(Action onComplete) {
    onSlideOutComplete = std::move(onComplete);
    Host()->SetActive(true);
    animator->Rebind();

    const std::vector<const FomoBox *> owned = Boxes()->OwnedBoxes();
    for (int32_t i = 0; i < std::ssize(slots); ++i) {
        // The new box's slot stays empty even if the box is already owned, because
        // OnSpareBoxLandInTraySlot fills it when the flight ends.
        if (slots[size_t(i)])
            slots[size_t(i)]->SetupWithBox(i < NewBoxIndex() ? owned[size_t(i)] : nullptr, i);
    }
    spareBox->SetupWithBox(NewBox(), NewBoxIndex());
    MoveSpareBoxToStartTransform();
    PlaySpareBoxStartAnimation();
}

void FomoBoxInLevelTray::Deactivate() {
    onSlideOutComplete = {};
    Host()->SetActive(false);
}

// Needed before each flight, since the last one left the spare box at its goal and hid it.
void FomoBoxInLevelTray::MoveSpareBoxToStartTransform() const {
    spareBoxTransform->Host()->SetActive(true);
    spareBoxTransform->SetPosition(spareBoxTransformStart->Position());
    spareBoxTransform->SetRotation(spareBoxTransformStart->Rotation());
    spareBoxTransform->SetLocalScale(spareBoxTransformStart->LocalScale());
    spareBoxTransform->SetSizeDelta(spareBoxTransformStart->SizeDelta());
}

void FomoBoxInLevelTray::OnSpareBoxStartAnimationComplete() {
    SlideIn();
    const int32_t index = NewBoxIndex();
    // An obtained box already counts among the owned ones, so the question whether one more fits
    // is asked only for a pending box. The range check guards the lookup below: with four slots,
    // index 4 bounces off.
    const bool lands = (Boxes()->PotentialBoxObtained() || Boxes()->CanFitNewBoxInInventory()) && index >= 0 &&
                       index < std::ssize(slots);
    noRoom->SetActive(!lands);
    const RectTransform &target = lands ? *slotTargetTransforms.at(size_t(index)) : *failBoxTransform;
    const auto jumpTo = [&](const RectTransform &place, float duration, EaseKind ease) {
        return TweenStep::Jump(spareBoxTransform.Get(), place.Position(), jumpPower, 1, duration).SetEase(ease);
    };
    flight.Kill();
    flight = TweenSequence();
    // With the default durations, a box lands at 1 + 2 = 3 on the tween's clock, and one that
    // bounces off is gone at 3 + 0.1 + 0.6 = 3.7.
    flight.AppendInterval(1).Append(jumpTo(target, tweenDuration, EaseKind::InBounce));
    if (!lands)
        flight.AppendInterval(0.1f).Append(jumpTo(*failBoxTransformEnd, jumpDuration, EaseKind::InOutQuad));
    flight.OnComplete(Delegate(this, lands ? &FomoBoxInLevelTray::OnSpareBoxLandInTraySlot
                                           : &FomoBoxInLevelTray::OnSpareBoxBounceOffTray));
}

void FomoBoxInLevelTray::SlideIn() {
    // Flags left from an earlier showing would let the tray slide out before the new box has
    // landed.
    slideInComplete = spareBoxTweenComplete = false;
    animator->ResetTrigger(FLY_OUT_TRIGGER);
    animator->SetTrigger(FLY_IN_TRIGGER);
}

void FomoBoxInLevelTray::OnSpareBoxLandInTraySlot() {
    spareBoxTransform->Host()->SetActive(false);
    const int32_t index = NewBoxIndex();
    // A null slot shows nothing, but the flight still counts as finished, or the tray would never
    // leave.
    if (FomoBoxBaseSlot *slot = slots.at(size_t(index)).Get())
        slot->SetupWithBox(NewBox(), index);
    OnSpareBoxTweenComplete();
}

void FomoBoxInLevelTray::OnSpareBoxBounceOffTray() {
    spareBoxTransform->Host()->SetActive(false);
    OnSpareBoxTweenComplete();
}

void FomoBoxInLevelTray::OnSpareBoxTweenComplete() {
    spareBoxTweenComplete = true;
    TrySlideOut();
}

void FomoBoxInLevelTray::OnSlideInComplete() {
    slideInComplete = true;
    TrySlideOut();
}

// Called at the end of both the slide-in and the flight, in either order; the later call sets the
// trigger.
void FomoBoxInLevelTray::TrySlideOut() const {
    if (slideInComplete && spareBoxTweenComplete)
        animator->SetTrigger(FLY_OUT_TRIGGER);
}

void FomoBoxInLevelTray::OnSlideOutComplete() const {
    // Empty after Deactivate, so a clip that ends late calls nobody.
    if (onSlideOutComplete)
        onSlideOutComplete();
}

void FomoBoxInLevelTray::Describe(TypeDescription<FomoBoxInLevelTray> type) {
    using Self = FomoBoxInLevelTray;
    type.Base<Component>()
        .Fields<&Self::animator, &Self::slots, &Self::spareBox, &Self::spareBoxTransform, &Self::slotTargetTransforms,
                &Self::failBoxTransform, &Self::failBoxTransformEnd, &Self::spareBoxTransformStart, &Self::noRoom,
                &Self::tweenDuration, &Self::jumpPower, &Self::jumpDuration>()
        .Methods<&Self::OnSlideInComplete, &Self::OnSlideOutComplete, &Self::OnSpareBoxTweenComplete>();
}
DESCRIBED_TYPE(FomoBoxInLevelTray, "Tarrowby.FomoBoxInLevelTray")

}
