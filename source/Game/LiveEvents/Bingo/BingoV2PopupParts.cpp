/*
 * Plays the moving parts of the bingo popup: the flights of the balls, the filling of the wild
 * meter, the lights, the spin button's pressed state and the celebrations. The flights are tween
 * sequences that share one id, while the meter and the celebrations run routines on their own
 * components, which their Stop methods end. The longer animations take a callback and call it when
 * they finish, so the caller can chain its steps. A ball needs Setup before each new draw, because
 * its last flight leaves it shrunk to nothing.
 */
#include "Game/LiveEvents/Bingo/BingoV2PopupParts.h"

#include "Engine/Services/Services.h"
#include "Engine/Sound/SoundService.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// Sample has to come between Play and the last Stop: it poses the objects from the clip being
// played, and the Stop then holds them there. The Rewind makes that pose the clip's start, even if
// the player was halfway through it.
void RestBefore(ClipPlayer &player, const AnimationClip &clip) {
    player.Stop();
    player.Rewind();
    player.Play(clip.Name());
    player.Sample();
    player.Stop();
}

// --- A ball ---

void BingoV2Ball::Setup(const BingoV2GemModel::SpinResult &spinResult, const Skin &skin) {
    ballImage->SetSprite(skin.sprite.Get());
    numberText->SetColor(skin.textColor);
    numberText->SetText(ToText(spinResult.Number));
    // The flights to the card and to the wild meter end at scale zero, so a reused ball would stay
    // invisible without this.
    GetTransform()->SetLocalScale(Vector3::One);
    SetShineActive(false);
    // A ball without a bonus hides its treat and returns before the empty optional can be read.
    minorRewardFlowObject->Host()->SetActive(spinResult.BonusReward.has_value());
    if (!spinResult.BonusReward)
        return;
    minorRewardFlowObject->UpdateViewData(*spinResult.BonusReward);
    minorRewardFlowObject->Display();
    minorRewardFlowObject->ResetImmediate();
}

// Gives each sequence the shared id and, if needed, a leading pause. With a delay of 0.04 the
// first appended step starts after 0.04 seconds; with 0 it starts at once.
static TweenSequence BallTween(float delay) {
    TweenSequence tween;
    tween.SetId(BINGO_V2_TWEEN_ID);
    if (delay > 0)
        tween.AppendInterval(delay);
    return tween;
}

// The steps are joined, so they run together and the callback comes 0.5 seconds after the delay.
// As x arrives after 0.4 seconds and y after 0.5, the path is not a straight line, and OutBack
// carries the ball slightly past its target before it settles.
void BingoV2Ball::PlayShowTween(float delay, const Vector3 &startPosition, const Vector3 &targetPosition,
                                Action onComplete) {
    Transform *const ball = GetTransform();
    ball->SetPosition(startPosition);
    // The x and y steps take their goals in the parent's space, so the world position is converted
    // first.
    const Vector3 target = ball->Parent()->InverseTransformPoint(targetPosition);
    BallTween(delay)
        .Append(TweenStep::Change(ball, "position.x", target.x, 0.4f).SetEase(EaseKind::OutBack))
        .Join(TweenStep::Change(ball, "position.y", target.y, 0.5f).SetEase(EaseKind::OutBack))
        .Join(TweenStep::Punch(ball, "scale", Vector3::One * 1.05f, 0.5f, 1, 0.1f))
        .OnComplete(std::move(onComplete));
}

// The steps follow one another: fly, swell, vanish. The callback therefore comes 0.4 + 0.125 +
// 0.065 = 0.59 seconds after the delay, when the ball is gone.
void BingoV2Ball::PlayGoToBingoSpaceTween(float delay, const Vector3 &targetPosition, Action onComplete) {
    BallTween(delay)
        .Append(TweenStep::Move(GetTransform(), targetPosition, 0.4f))
        .Append(TweenStep::Scale(GetTransform(), Vector3::One * 1.75f, 0.125f))
        .Append(TweenStep::Scale(GetTransform(), Vector3::Zero, 0.065f).SetEase(EaseKind::InCirc))
        .OnComplete(std::move(onComplete));
}

// Works like the flight to the card with other timings: 0.3 + 0.125 + 0.08 = 0.505 seconds after
// the delay.
void BingoV2Ball::PlayGoToWildMeterTween(float delay, const Vector3 &targetPosition, Action onComplete) {
    BallTween(delay)
        .Append(TweenStep::Move(GetTransform(), targetPosition, 0.3f))
        .Append(TweenStep::Scale(GetTransform(), Vector3::One * 2.25f, 0.125f))
        .Append(TweenStep::Scale(GetTransform(), Vector3::Zero, 0.08f).SetEase(EaseKind::InCirc))
        .OnComplete(std::move(onComplete));
}

void BingoV2Ball::PlayShineTween() {
    // Starts transparent so that the shine fades in. It stays lit afterwards, until
    // SetShineActive(false), which Setup also calls.
    shineObject->SetColor({1, 1, 1, 0});
    SetShineActive(true);
    BallTween(0)
        .Append(TweenStep::Punch(GetTransform(), "scale", Vector3::One * 1.25f, 0.5f, 1, 0.25f))
        .Join(TweenStep::Change(shineObject.Get(), "color", Color::White, 0.25f));
}

// --- The wild meter ---

float BingoV2WildMeter::FillOf(const BingoV2GemModel &model) {
    // The casts avoid integer division, and the cap holds a meter with spare charges at full: 3 of
    // 5 gives 0.6, 7 of 5 gives 1. The maximum must be above zero.
    return std::min(1.0f, float(model.WildMeter()) / float(model.WildMeterMax()));
}

void BingoV2WildMeter::SetFill(const BingoV2GemModel &model) {
    meterFill->SetFillAmount(FillOf(model));
    if (model.WildMeterReady())
        wildAnimation->Play(wildMeterFullAnimationClip->Name());
    else
        RestBefore(*wildAnimation, *wildMeterFullAnimationClip);
}

void BingoV2WildMeter::SetFillPostUses(const BingoV2GemModel &model) {
    RestBefore(*wildAnimation, *wildMeterFullAnimationClip);
    // The remainder drops all full charges: 7 of 5 leaves 2, a fill of 0.4, and exactly 5 shows an
    // empty meter.
    meterFill->SetFillAmount(float(model.WildMeter() % model.WildMeterMax()) / float(model.WildMeterMax()));
}

void BingoV2WildMeter::PlayFillAnimation(const BingoV2GemModel &model, Action onComplete) {
    wildAnimation->Play(wildMeterHitAnimationClip->Name());
    wildMeterHitHapticsDefinition->Vibrate();
    // The goal and readiness are read now, so later changes to the model don't alter a fill that
    // is under way.
    StartRoutine(FillUp(FillOf(model), model.WildMeterReady(), std::move(onComplete)));
}

// Adds the frame time to the fill, so a whole meter takes about a second, and going from 0.2 to
// 0.6 about 0.4 seconds. The callback is passed by value because the routine outlives its caller's
// arguments. Stop ends the routine without calling it.
Routine BingoV2WildMeter::FillUp(float goal, bool isReady, Action onComplete) {
    if (goal < 1)
        Norvex::Services::Sound()->PlaySound(wildMeterSFX.Get());
    for (float current = meterFill->FillAmount(); current < goal;) {
        current += FrameTime::Delta();
        meterFill->SetFillAmount(std::min(current, goal));
        co_await WaitForEndOfFrame();
    }
    // Also covers a meter that already stands at or above the goal, for which the loop doesn't
    // run.
    meterFill->SetFillAmount(goal);
    if (isReady) {
        wildAnimation->Stop();
        wildAnimation->Play(wildMeterFullAnimationClip->Name());
    }
    onComplete();
}

// --- Score meter ---

void BingoV2ScoreMeter::SetLightAnimationPlaying(bool value) {
    if (value) {
        lightAnimation->Play(lightAnimationClip->Name());
        return;
    }
    // Stopping may leave the lights at any brightness, so they are made transparent by hand.
    lightAnimation->Stop();
    for (const Ref<Graphic> &light : lightOnImages)
        light->SetColor({1, 1, 1, 0});
}

// --- Spin button ---

void BingoV2SpinButtonStateController::SetButtonState(bool up) {
    // Passing false swaps only the pictures; ForceButtonDown records the pressed state as well.
    buttonUp->SetActive(up);
    buttonDown->SetActive(!up);
    if (up)
        state = State::Up;
}

void BingoV2SpinButtonStateController::ForceButtonDown() {
    SetButtonState(false);
    state = State::Down;
}

void BingoV2SpinButtonStateController::OnPointerDown(PointerEvent &event) {
    ButtonStateController::OnPointerDown(event);
    // Only a button that is up can be pressed, so further presses are ignored while it is down.
    if (event.button == PointerButton::Left && IsInteractable() && state == State::Up)
        ForceButtonDown();
}

void BingoV2SpinButtonStateController::OnPointerExit(PointerEvent &event) {
    ButtonStateController::OnPointerExit(event);
    if (IsInteractable() && state == State::Down)
        state = State::DownOut;
}

void BingoV2SpinButtonStateController::OnPointerEnter(PointerEvent &event) {
    ButtonStateController::OnPointerEnter(event);
    if (IsInteractable() && state == State::DownOut)
        state = State::Down;
}

// Letting go outside the button cancels the press and raises it. Letting go over it leaves it
// down, as the state is then Down; sliding back on restores that state.
void BingoV2SpinButtonStateController::OnPointerUp(PointerEvent &event) {
    ButtonStateController::OnPointerUp(event);
    if (event.button == PointerButton::Left && IsInteractable() && state == State::DownOut)
        SetButtonState(true);
}

// --- Celebrations ---

void BingoV2BingoCelebrationUI::PlayBingoCelebration(Action onComplete) {
    Play(bingoCelebrationClip, std::move(onComplete));
    bingoHapticsDefinition->Vibrate();
}
void BingoV2BingoCelebrationUI::PlayComboBingoCelebration(Action onComplete) {
    Play(comboBingoCelebrationClip, std::move(onComplete));
    bingoHapticsDefinition->Vibrate();
}
void BingoV2BingoCelebrationUI::PlayBlackoutBingoCelebration(Action onComplete) {
    Play(blackoutBingoCelebrationClip, std::move(onComplete));
    blackoutBingoHapticsDefinition->Vibrate();
}

// The callback is timed by the clip's length and the confetti by a fixed 1.1 seconds,
// independently: with a clip of 4 seconds the confetti stops long before the callback.
void BingoV2BingoCelebrationUI::Play(const Ref<AnimationClip> &clip, Action onComplete) {
    anim->Play(clip->Name());
    confettiVFX->Play();
    StartRoutine(CallAfter(clip->Length(), std::move(onComplete)));
    StartRoutine(CallAfter(1.1f, {this, [this] { confettiVFX->Stop(); }}));
}

Routine BingoV2BingoCelebrationUI::CallAfter(float seconds, Action onComplete) {
    co_await WaitForSeconds(seconds);
    onComplete();
}

// Ending the routines drops a pending callback and also the timed end of the confetti, which is
// why the confetti is stopped here directly.
void BingoV2BingoCelebrationUI::Stop() {
    StopAllRoutines();
    confettiVFX->Stop();
    RestBefore(*anim, *bingoCelebrationClip);
}

void BingoV2Ball::Skin::Describe(TypeDescription<Skin> type) { type.Fields<&Skin::sprite, &Skin::textColor>(); }
void BingoV2Ball::Describe(TypeDescription<BingoV2Ball> type) {
    type.Base<Component>()
        .Fields<&BingoV2Ball::numberText, &BingoV2Ball::ballImage, &BingoV2Ball::shineObject,
                &BingoV2Ball::minorRewardFlowObject>();
}
void BingoV2WildMeter::Describe(TypeDescription<BingoV2WildMeter> type) {
    using Self = BingoV2WildMeter;
    type.Base<Component>()
        .Fields<&Self::meterFill, &Self::wildAnimation, &Self::wildMeterFullAnimationClip,
                &Self::wildMeterHitAnimationClip, &Self::wildMeterHitHapticsDefinition, &Self::wildMeterSFX,
                &Self::button>();
}
void BingoV2ScoreMeter::Describe(TypeDescription<BingoV2ScoreMeter> type) {
    type.Base<Component>()
        .Fields<&BingoV2ScoreMeter::lightAnimation, &BingoV2ScoreMeter::lightAnimationClip,
                &BingoV2ScoreMeter::lightOnImages>();
}
// The state is left out of the description, as it only follows the pointer at run time and starts
// as Up.
void BingoV2SpinButtonStateController::Describe(TypeDescription<BingoV2SpinButtonStateController> type) {
    type.Base<ButtonStateController>()
        .Fields<&BingoV2SpinButtonStateController::buttonDown, &BingoV2SpinButtonStateController::buttonUp>();
}
void BingoV2BingoCelebrationUI::Describe(TypeDescription<BingoV2BingoCelebrationUI> type) {
    using Self = BingoV2BingoCelebrationUI;
    type.Base<Component>()
        .Fields<&Self::anim, &Self::bingoCelebrationClip, &Self::comboBingoCelebrationClip,
                &Self::blackoutBingoCelebrationClip, &Self::confettiVFX, &Self::bingoHapticsDefinition,
                &Self::blackoutBingoHapticsDefinition>();
}
DESCRIBED_TYPE(BingoV2Ball, "Tarrowby.BingoV2Ball")
DESCRIBED_TYPE(BingoV2WildMeter, "Tarrowby.BingoV2WildMeter")
DESCRIBED_TYPE(BingoV2ScoreMeter, "Tarrowby.BingoV2ScoreMeter")
DESCRIBED_TYPE(BingoV2SpinButtonStateController, "Tarrowby.BingoV2SpinButtonStateController")
DESCRIBED_TYPE(BingoV2BingoCelebrationUI, "Tarrowby.BingoV2BingoCelebrationUI")

}
