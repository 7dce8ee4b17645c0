/*
 * Dims a screen with a scrim and lights elements by moving them to the parent that their entry
 * names. ShowScrim puts earlier elements back, lifts the new ones and fades in, while HideScrim
 * fades out and puts them back at the end. The list of lifted elements remembers each old parent
 * and sibling index, so both ways of hiding restore the hierarchy through ReturnObjectsAboveScrim.
 */
#include "Game/UI/Guides/SimpleReparentingTutorialScrim.h"

#include "Foundation/Describe.h"
#include "Hostside/Animation/TweenSequence.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

void SimpleReparentingTutorialScrim::ShowScrim(Action tapToContinueAction, const Targets &targets) {
    ReturnObjectsAboveScrim();
    SetTapToContinueButtonActive(bool(tapToContinueAction));
    if (tapToContinueAction)
        SetTapToContinueCallback(std::move(tapToContinueAction));
    PlaceObjectsAboveScrim(targets);
    FadeTo(SCRIM_SHOW_OPACITY, {});
    scrim->SetRaycastTarget(true);
}

void SimpleReparentingTutorialScrim::HideScrim() {
    SetTapToContinueButtonActive(false);
    FadeTo(0, Delegate(this, &SimpleReparentingTutorialScrim::ReturnObjectsAboveScrim));
    // Takes effect when the fade starts, not when it ends.
    scrim->SetRaycastTarget(false);
}

void SimpleReparentingTutorialScrim::HideScrimImmediate() {
    SetTapToContinueButtonActive(false);
    // A running fade would otherwise go on changing the colour that is set next.
    KillTweens(scrim.Get());
    scrim->SetColor({0, 0, 0, 0});
    scrim->SetRaycastTarget(false);
    ReturnObjectsAboveScrim();
}

// Stops a running fade first, since its end would put back the elements that have just been lit.
void SimpleReparentingTutorialScrim::FadeTo(float alpha, Action onComplete) {
    KillTweens(scrim.Get());
    Color color = scrim->Color();
    // Changes only the opacity; red, green and blue keep their current values.
    color.a = alpha;
    TweenSequence().Append(TweenStep::Change(scrim.Get(), "color", color, FADE_TIME)).OnComplete(std::move(onComplete));
}

void SimpleReparentingTutorialScrim::PlaceObjectsAboveScrim(const Targets &targets) {
    for (Transform *target : targets) {
        const auto isTarget = [&](const auto &entry) { return target && entry.target == target; };
        const auto entry = std::ranges::find_if(targetEntries, isTarget);
        // Lifting an element twice would record the parent above the scrim as its old place, and
        // it would never return to its real one.
        if (entry == targetEntries.end() || std::ranges::any_of(lifted, isTarget))
            continue;
        // The old place must be recorded before SetParent changes it.
        lifted.push_back({target, target->Parent(), target->SiblingIndex()});
        target->SetParent(entry->aboveScrimParent.Get());
    }
}

// Puts the elements back in reverse, so that siblings get their old order.
void SimpleReparentingTutorialScrim::ReturnObjectsAboveScrim() {
    // Suppose A, B and C have indices 0, 1 and 2. Lifting A records 0, and lifting B then records
    // 0 as well. In reverse, B goes back to 0 and then A to 0, which gives A, B, C; the other way
    // round it would be B, A, C.
    for (; !lifted.empty(); lifted.pop_back()) {
        const auto &[target, parent, siblingIndex] = lifted.back();
        // An element that was destroyed while it was lit is just dropped from the list.
        if (!target)
            continue;
        target->SetParent(parent.Get());
        target->SetSiblingIndex(siblingIndex);
    }
}

void SimpleReparentingTutorialScrim::SetTapToContinueButtonActive(bool active) {
    tapToContinueButton->Host()->SetActive(active);
    tapToContinueButton->SetInteractable(active);
}

void SimpleReparentingTutorialScrim::SetTapToContinueCallback(Action action) {
    tapToContinueButton->Clicked.Clear();
    tapToContinueButton->Clicked.Add(std::move(action));
}

void SimpleReparentingTutorialScrim::TargetEntry::Describe(TypeDescription<TargetEntry> type) {
    type.Fields<&TargetEntry::target, &TargetEntry::aboveScrimParent>();
}
void SimpleReparentingTutorialScrim::Describe(TypeDescription<SimpleReparentingTutorialScrim> type) {
    using Self = SimpleReparentingTutorialScrim;
    type.Base<Component>().Fields<&Self::targetEntries, &Self::scrim, &Self::tapToContinueButton>();
}
DESCRIBED_TYPE(SimpleReparentingTutorialScrim, "Tarrowby.SimpleReparentingTutorialScrim")

}
