/*
 * Draws the portal event's state on its map badge and plays the bowl's clips.
 * UpdateProgressOnInitialize sets up the views and draws without animation. UpdateProgress
 * redraws, with the ring at its previous value if an animation is due, and sets a flag that
 * PlayMapAnimations uses up when it picks a clip or the tooltip. The clips call back to fill the
 * ring and to show the tooltip at their end. The opening of the portal takes another path: an
 * event on the bus, handled while the badge is enabled.
 */
#include "Game/LiveEvents/NewMechanicsReveal/Screens/NewMechanicsRevealBadge.h"

#include "Game/Events/LiveEvents.h"
#include "Game/LiveEvents/NewMechanicsReveal/NewMechanicsAssets.h"
#include "Game/UI/Tooltips/GenericTooltip.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Canvas/CanvasGroup.h"

namespace Tarrowby {

using enum Norvex::PlayerFacingStates;

// Serves both as the time reported to the base class and as the argument for the tooltip, so a
// change affects both.
static constexpr float animationTime = 1.7f;

void NewMechanicsRevealBadge::OnEnabled() {
    StandardEventModelBadge::OnEnabled();
    if (spoonBowlAnimation && spoonBowlAnimationClip) {
        // Stops first, so that the clip starts afresh when the badge is enabled again.
        spoonBowlAnimation->Stop();
        spoonBowlAnimation->Play(spoonBowlAnimationClip->Name());
    }
    openingHandlers.Add<NewMechanicsRevealBadgeOpenPortalAnimationEvent>(this, &NewMechanicsRevealBadge::OnPortalOpens);
}
void NewMechanicsRevealBadge::OnDisabled() {
    openingHandlers.Remove();
    StandardEventModelBadge::OnDisabled();
}

void NewMechanicsRevealBadge::OnPortalOpens(NewMechanicsRevealBadgeOpenPortalAnimationEvent &event) {
    // Other portals' events arrive here too, so the ids must match. An empty id is refused, as it
    // could otherwise match a model whose id is empty as well.
    if (EventModel() && !event.EventId.empty() && event.EventId == EventModel()->Id())
        PlayOnBowl(mixingBowlOpenPortalAnimationClip);
}

// --- What the badge shows ---

bool NewMechanicsRevealBadge::HasJustClosed() const {
    // Compares the start of the last level with now, so it is true only if the portal was open
    // then and isn't any more. Callers must have checked EventModel() first.
    return EventModel()->PortalWasOpenOnBeginningOfTheLastLevelPlayed() && !EventModel()->IsPortalOpen();
}
bool NewMechanicsRevealBadge::IsCollecting() const {
    // Goes by what is shown, not by IsPortalOpen. While the portal still looks open, no win or
    // closing clip is played.
    return State() == PROGRESS && !EventModel()->IsPortalVisuallyOpen();
}

void NewMechanicsRevealBadge::UpdateProgressOnInitialize() {
    if (!EventModel())
        return;
    // Without a later UpdateProgress, PlayMapAnimations does nothing, so setting up the badge
    // doesn't set off a clip.
    updateProgressCalled = false;
    const NewMechanicsRevealQuestModel &portal = *EventModel();
    if (newMechanicsRevealCompletePortalVfxView)
        newMechanicsRevealCompletePortalVfxView->Setup(portal);
    if (newMechanicsPortalBubbleVfxView)
        newMechanicsPortalBubbleVfxView->Setup(portal);
    if (newMechanicsRevealPortalOrbView)
        newMechanicsRevealPortalOrbView->Setup(portal);
    const NewMechanicsRevealBadgeSplashPalette &splash = portal.ColorPalettes().badgeSplashPalette;
    const auto tint = [](const Ref<Image> &image, const Color &color) {
        if (image)
            image->SetColor(color);
    };
    tint(raysImage, splash.raysColor);
    tint(middleGlowImage, splash.middleGlowColor);
    tint(outerRingImage, splash.outerRingColor);
    UpdateUi(false);
}

void NewMechanicsRevealBadge::UpdateProgress() {
    if (!EventModel())
        return;
    // Set even if no progress animation is due, because PlayMapAnimations may still have a tooltip
    // to show.
    updateProgressCalled = true;
    const NewMechanicsRevealQuestModel &portal = *EventModel();
    const bool hasNewWin = !portal.IsPortalVisuallyOpen() && portal.HasProgressed();
    // True keeps the ring at its old value for now. If LastProgress is 0.4 and Progress 0.6, the
    // ring is drawn at 0.4, and AnimationRadialInEvent later fills it to 0.6.
    UpdateUi(hasNewWin || (!portal.IsPortalOpen() && portal.PendingBadgeClosingAnimation));
}

// Needs an event model, which both callers check. `willAnimateProgress` affects nothing but the
// ring's starting value in PROGRESS and CLAIM.
void NewMechanicsRevealBadge::UpdateUi(bool willAnimateProgress) {
    NewMechanicsRevealQuestModel &portal = *EventModel();
    const Norvex::PlayerFacingStates state = State();
    if (state != LOCKED)
        view->SetLayout({.HasPip = state == START, .HasRadialProgressBar = true});
    view->SetOuterRadialProgressBarImageColor({0.78f, 0.78f, 0.78f});
    view->SetInnerRadialProgressBarImageColor(portal.ColorPalettes().badgeInnerRadialBarColor);
    if (eventEndsSoonTooltip)
        eventEndsSoonTooltip->SetTitle(Norvex::Services::Translation()->Translate(eventEndsSoonKey));
    if (openPortalImage)
        openPortalImage->SetSprite(portal.Assets().OpenPortalBadgeSprite.Get());
    // Counts for states without a branch below, such as LOCKED. The branches set the portal
    // objects again themselves.
    if (HasJustClosed())
        ShowPortalObjects(false);
    if (spoonImage)
        spoonImage->SetEnabled(state != END);

    if (state == PROGRESS || state == CLAIM) {
        // A pending closing animation keeps the portal looking open although it has closed, until
        // PlayMapAnimations swaps the objects and clears the flag.
        ShowPortalObjects(portal.IsPortalVisuallyOpen() || portal.PendingBadgeClosingAnimation);
        // Remembers which tint was chosen, so that UpdateTimer changes it just once, when the time
        // runs low.
        wasOnLowTime = IsOnLowTime();
        view->SetBottomContainerImageTint(wasOnLowTime ? progressBottomContainerColorOnLowTime
                                                       : progressBottomContainerColor);
        view->SetInnerRadialProgressBarProgress(willAnimateProgress ? portal.LastProgress() : portal.Progress());
        view->SetBottomContainerText(BottomText());
    } else if (state == END) {
        ShowPortalObjects(false);
        view->SetBottomContainerImageTint(endBottomContainerColor);
        view->SetBottomContainerText(Norvex::Services::Translation()->Translate(END_KEY));
        view->AnimateInnerRadialProgressBarProgress(0, 1.5f);
    } else if (state == START) {
        ShowPortalObjects(false);
        view->SetBottomContainerText(BottomText());
        view->SetBottomContainerImageTint(startBottomContainerColor);
        view->SetInnerRadialProgressBarProgress(0);
        if (!portal.DisplayedBadgeOnStartStateOnce())
            portal.SetDisplayedBadgeOnStartStateOnce(true);
    }
}

// The two lists are opposites: exactly one of them is active after the call. Clips can also get
// here through the Debug methods.
void NewMechanicsRevealBadge::ShowPortalObjects(bool isOpen) const {
    for (const Ref<SceneObject> &object : closedPortalObjects)
        object->SetActive(!isOpen);
    for (const Ref<SceneObject> &object : openPortalObjects)
        object->SetActive(isOpen);
    if (!isOpen)
        return;
    // Restores what interrupted clips have left changed.
    if (portalCanvasGroup)
        portalCanvasGroup->SetAlpha(1);
    if (portalParent) {
        portalParent->SetLocalRotation(Quaternion::Identity);
        portalParent->SetLocalScale(Vector3::One);
    }
}

// An evergreen event shows wins instead of time: 3 wins of 5 give "3 / 5". Other events show the
// time left.
std::string NewMechanicsRevealBadge::BottomText() const {
    const NewMechanicsRevealQuestModel &portal = *EventModel();
    return portal.IsEvergreen() ? Format("{0} / {1}", portal.CurrentWinCount(), portal.WinRequireLevels())
                                : GetTimerText(portal.TimeLeft());
}

void NewMechanicsRevealBadge::UpdateTimer(int64_t timeLeft) {
    // An evergreen event's label holds the win count, which the timer text would overwrite.
    if (!EventModel() || EventModel()->IsEvergreen())
        return;
    if (State() == START || State() == PROGRESS)
        view->SetBottomContainerText(GetTimerText(timeLeft));
    // Switches to the low-time tint once. The way back is through UpdateUi, which chooses the tint
    // anew.
    if (State() == PROGRESS && !wasOnLowTime && IsOnLowTime()) {
        wasOnLowTime = true;
        view->SetBottomContainerImageTint(progressBottomContainerColorOnLowTime);
    }
}

// --- Animations ---

void NewMechanicsRevealBadge::PlayOnBowl(const Clip &clip) const {
    // Stops even if `clip` is unset, so a missing clip ends the current one and leaves the bowl
    // still.
    bowlShakeAnimation->Stop();
    if (clip)
        bowlShakeAnimation->Play(clip->Name());
}

float NewMechanicsRevealBadge::GetAnimationTimeInternal() const {
    if (!EventModel())
        return 0;
    const bool hasNews = IsCollecting() && (HasJustClosed() || EventModel()->HasProgressed());
    // The whole `||` expression is the condition of `?:`. It mirrors the branches of
    // PlayMapAnimations: closing, a win or the tooltip. Keep the two in step, or the reported time
    // won't match what plays.
    return hasNews || EventModel()->ShouldShowEventEndsSoonTooltip() ? animationTime : 0;
}

void NewMechanicsRevealBadge::PlayMapAnimations() {
    // The exchange clears the flag, so a second call without a new UpdateProgress plays nothing.
    // Without an event model the flag is left as it was.
    if (!EventModel() || !std::exchange(updateProgressCalled, false))
        return;
    NewMechanicsRevealQuestModel &portal = *EventModel();
    // Closing comes before a win: if the last level brought both, only the closing clip plays.
    if (IsCollecting() && HasJustClosed()) {
        ShowPortalObjects(false);
        // Cleared here, or the next UpdateUi would show the portal as open again.
        portal.PendingBadgeClosingAnimation = false;
        PlayOnBowl(mixingBowlClosePortalAnimationClip);
    } else if (IsCollecting() && portal.HasProgressed()) {
        // With 5 wins required, the fifth plays the last-progress clip and the fourth the ordinary
        // shake. The opening clip isn't started here but by OnPortalOpens.
        const bool opensPortal = portal.CurrentWinCount() == portal.WinRequireLevels();
        PlayOnBowl(opensPortal ? mixingBowlShakeLastProgressAnimationClip : mixingBowlShakeAnimationClip);
    } else {
        // No clip plays in this case, so none will call OnProgressAnimationComplete, and the
        // tooltip has to be tried directly.
        TryShowTooltip();
    }
}

void NewMechanicsRevealBadge::AnimationRadialInEvent() {
    // Starts from LastProgress, where UpdateUi left the ring, so the fill doesn't jump.
    if (EventModel())
        view->AnimateInnerRadialProgressBarProgress(EventModel()->LastProgress(), EventModel()->Progress(), 1);
}

void NewMechanicsRevealBadge::TryShowTooltip() {
    if (!EventModel() || !eventEndsSoonTooltip || !EventModel()->ShouldShowEventEndsSoonTooltip())
        return;
    eventEndsSoonTooltip->Show(false, animationTime);
    // Recorded as soon as it is shown, since both PlayMapAnimations and the end of a clip lead
    // here.
    EventModel()->MarkEventEndsSoonTooltipShown();
}

void NewMechanicsRevealBadge::Describe(TypeDescription<NewMechanicsRevealBadge> type) {
    using Self = NewMechanicsRevealBadge;
    // The methods registered are those that clips call: the two progress callbacks and the Debug
    // ones.
    type.Base<StandardEventModelBadge>()
        .Fields<&Self::view, &Self::newMechanicsRevealCompletePortalVfxView, &Self::newMechanicsPortalBubbleVfxView,
                &Self::newMechanicsRevealPortalOrbView, &Self::openPortalImage, &Self::spoonImage, &Self::raysImage,
                &Self::middleGlowImage, &Self::outerRingImage, &Self::closedPortalObjects, &Self::openPortalObjects,
                &Self::spoonBowlAnimation, &Self::bowlShakeAnimation, &Self::spoonBowlAnimationClip,
                &Self::mixingBowlShakeAnimationClip, &Self::mixingBowlShakeLastProgressAnimationClip,
                &Self::mixingBowlOpenPortalAnimationClip, &Self::mixingBowlClosePortalAnimationClip,
                &Self::eventEndsSoonTooltip, &Self::startBottomContainerColor, &Self::progressBottomContainerColor,
                &Self::progressBottomContainerColorOnLowTime, &Self::endBottomContainerColor, &Self::portalCanvasGroup,
                &Self::portalParent>()
        .Methods<&Self::OnProgressAnimationComplete, &Self::AnimationRadialInEvent, &Self::DebugSetupObjectsTrue,
                 &Self::DebugSetupObjectsFalse, &Self::DebugPlayOpenPortal, &Self::DebugPlayClosePortal,
                 &Self::DebugPlayShakeAnimation>();
}
DESCRIBED_TYPE(NewMechanicsRevealBadge, "Tarrowby.NewMechanicsRevealBadge")

}
