/*
 * Plays the scene in which an icon appears, counts up from the usual number of moves and flies to
 * its target. ShowPlusXMoves blocks input, stores the target and the final number, and starts the
 * routine Play, which goes through the steps by waiting out the duration of each. Play reports
 * twice: when the piece reaches the target, and when all is over and input is free again.
 * OnDisabled cuts this short and restores the starting state for the next showing.
 */
#include "Game/OutOfMoves/DesperateBuyAddXMoves.h"

#include "Game/OutOfMoves/IDesperateBuyManager.h"
#include "Game/UI/Text/TextNumberTween.h"

#include "Engine/Services/Services.h"
#include "Engine/Sound/SoundService.h"
#include "Foundation/Describe.h"
#include "Hostside/Drawing/ParticleSystem.h"

namespace Tarrowby {

void DesperateBuyAddXMoves::ShowPlusXMoves(Transform &target, int32_t moves, bool isPortrait,
                                           Action setFinalValueCallback, Action onComplete) {
    // Blocks input at once, before the routine's first wait. Play lifts the block at its end, and
    // OnDisabled does so if Play is interrupted.
    OverlayCanvasgroup->SetBlocksRaycasts(true);
    finalMoves = moves;
    // Must be set before Play runs: the flight uses this modifier, and DurationOf reads the same
    // one for the wait.
    motionController->motionGroups.at(Flight).tweenModifer =
        isPortrait ? PortraitTransitionModifer : LandscapeTransitionModifier;
    aim = &target;
    // The piece starts with the usual number, so an offer of 8 moves is seen counting from 5 to 8.
    AddMovesGamePiece->Initialize({std::string(DesperateBuyBoosterHelper::PLUS_X_MOVES), STANDARD_MOVES});
    // Ends an earlier run, whose remaining callbacks are then not called.
    animRoutine.Stop();
    animRoutine = StartRoutine(Play(std::move(setFinalValueCallback), std::move(onComplete)));
}

// Takes the callbacks by value, so they live in the routine across its waits.
Routine DesperateBuyAddXMoves::Play(Action setFinalValueCallback, Action onComplete) {
    co_await WaitForEndOfFrame();
    Fade(overlayFade, *OverlayCanvasgroup, 1, OverlayFadeDuration);
    motionController->TweenSingleMotionGroup(Arrival);
    co_await WaitForSeconds(fadeNumbersDelay);
    Fade(pieceFade, *AddMovesCanvasgroup, 1, FadeInDuration);
    // The whole arrival time is waited after the delay, not counted from the arrival's start. With
    // a delay of 0.2 s and an arrival of 0.5 s the counting begins 0.7 s after the arrival does.
    co_await WaitForSeconds(DurationOf(Arrival));

    CountUpMoves();
    co_await WaitForSeconds(AddMovesGamePiece->TextNumberTween().Duration() + starTransitionDelay);

    Fade(overlayFade, *OverlayCanvasgroup, 0, OverlayFadeDuration);
    // The target's position is read only now, because the screen may have been turned since the start.
    if (aim)
        TranstionTarget->SetPosition(aim->Position());
    // If the target is gone by now, the piece flies to where TranstionTarget last stood.
    motionController->TweenSingleMotionGroup(Flight);
    co_await WaitForSeconds(DurationOf(Flight));
    // Called between flight and landing, so the offer can change its number just as the piece gets
    // there.
    setFinalValueCallback();
    co_await WaitForSeconds(DurationOf(Landing));
    // Input is freed before onComplete, so whatever that starts isn't covered by the block.
    OverlayCanvasgroup->SetBlocksRaycasts(false);
    onComplete();
}

void DesperateBuyAddXMoves::CountUpMoves() const {
    AddMovesGamePiece->TextNumberTween().TweenSprite(STANDARD_MOVES, finalMoves);
}

// The enum's values are indexes, so the motionController must list its groups in the order
// arrival, flight, landing.
float DesperateBuyAddXMoves::DurationOf(Motion motion) const {
    return motionController->motionGroups.at(motion).tweenModifer->ModTime();
}

void DesperateBuyAddXMoves::Fade(TweenSequence &fade, CanvasGroup &group, float alpha, float seconds) const {
    // Stops the previous fade of this sequence, or two fades could pull the same alpha in
    // different directions. The overlay and the piece have separate sequences, so they can fade at
    // the same time.
    fade.Kill();
    fade.Append(TweenStep::Change(&group, "alpha", alpha, seconds));
}

void DesperateBuyAddXMoves::PlayFlySound() const {
    Norvex::Services::Sound()->PlaySound(pieceFlySoundDefinition.Get());
}

void DesperateBuyAddXMoves::PlayLandSound() const {
    Norvex::Services::Sound()->PlaySound(pieceLandSoundDefinition.Get());
}

void DesperateBuyAddXMoves::OnDisabled() {
    // Stopped first, so the routine can't start another step while the objects are being put back.
    animRoutine.Stop();
    overlayFade.Kill();
    pieceFade.Kill();
    // When the scene ends, these objects may be destroyed before this component.
    if (!AddMovesGamePiece || !FadeInTarget || !OverlayCanvasgroup)
        return;
    resetScale();
    AddMovesGamesPieceParent->SetPosition(FadeInTarget->Position());
    AddMovesCanvasgroup->SetAlpha(0);
    AddMovesGamePiece->SetQuantityString(STANDARD_MOVES);
    OverlayCanvasgroup->SetAlpha(0);
    // Without this an interrupted animation would leave an invisible overlay that still blocks
    // input.
    OverlayCanvasgroup->SetBlocksRaycasts(false);
}

void DesperateBuyAddXMoves::Describe(TypeDescription<DesperateBuyAddXMoves> type) {
    using Self = DesperateBuyAddXMoves;
    type.Base<Component>()
        .Fields<&Self::OverlayCanvasgroup, &Self::AddMovesCanvasgroup, &Self::AddMovesGamesPieceParent,
                &Self::AddMovesGamePiece, &Self::motionController, &Self::PortraitTransitionModifer,
                &Self::LandscapeTransitionModifier, &Self::FadeInTarget, &Self::TranstionTarget,
                &Self::pieceFlySoundDefinition, &Self::pieceLandSoundDefinition, &Self::fadeInStartPfx,
                &Self::transitionStartPfx, &Self::fadeNumbersDelay, &Self::starTransitionDelay,
                &Self::OverlayFadeDuration, &Self::FadeInDuration, &Self::FadeOutDuration>()
        .Methods<&Self::FadeOutGamePiece, &Self::PlayFlySound, &Self::PlayLandSound, &Self::resetScale>();
}
DESCRIBED_TYPE(DesperateBuyAddXMoves, "Tarrowby.DesperateBuyAddXMoves")

}
