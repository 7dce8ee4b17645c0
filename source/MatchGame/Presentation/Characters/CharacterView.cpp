/*
 * Drives a character's animator from three sides: callers set parameters, timers in OnUpdate start
 * idle breaks, switch toggles and move the eyes, and taps play an animation or draw the gaze.
 * Parameters reach the animator through ApplyAnimation, which also restarts the idle time and
 * plays sounds. Eye movements run from lastLook to a target, and Look adds a time after which the
 * eyes return to the centre, unless an active lookSubject holds them. Parameters are matched by
 * address, not by content.
 */
#include "MatchGame/Presentation/Characters/CharacterView.h"

#include "MatchGame/Effects/EffectorDefinition.h"
#include "MatchGame/Presentation/Input/Gestures.h"
#include "MatchGame/Presentation/Input/InputController.h"

#include "Engine/Sound/SoundService.h"
#include "Engine/UI/Layout/CameraService.h"
#include "Engine/UI/Views/AnimatorComponents.h"
#include "Foundation/Describe.h"
#include "Hostside/Drawing/SpriteRenderer.h"
#include "Hostside/Frames/FrameTime.h"

namespace MatchGame {

CharacterView::CharacterView() = default;
CharacterView::~CharacterView() = default;

void CharacterView::OnCreated() {
    AnimatorView::OnCreated();
    // Drawn at random, so characters created together need not begin their idle breaks together.
    nextIdleBreak = SharedRandom().NextFloat(idleMinS, idleMaxS);
    idleLoopEnabled = idleLoopOnAwake;
    ListenToTaps();
}

void CharacterView::OnUpdate() {
    const float deltaTime = FrameTime::Delta();
    // These come first: a movement that begins below makes its first step by itself, and would otherwise make two in
    // this frame.
    LerpLook(deltaTime);
    SelfToggleLoop(deltaTime);
    if (idleLoopEnabled)
        IdleLoop(deltaTime);
    if (hasEyes)
        EyeMonitorLoop(deltaTime);
    AnimatorView::OnUpdate();
}

void CharacterView::OnDestroyed() {
    viewTap.reset();
    eyeTapLocator.reset();
    AnimatorView::OnDestroyed();
}

// --- Animations ---

void CharacterView::TriggerCharacterAnimation(const Parameter &param, const Action &onComplete) {
    // With no animator there is no end to wait for, so the caller is told at once instead of being
    // left waiting.
    if (!Animator())
        return onComplete();
    Animator()->SetEnabled(true);
    ApplyAnimation(param);
    ApplySelfToggles(param, true);
    for (const LookDirectionAnim &look : lookDirectionAnims) {
        if (look.animationParameter == &param)
            LookDirection(look.direction);
    }

    Norvex::TriggeredStateExitBehavior *state = onComplete ? FindState(param) : nullptr;
    if (!state)
        return onComplete();
    // The handler has to remove itself, but its connection is known only once Add has returned.
    // The shared pointer lets it read the value later.
    const auto connection = std::make_shared<Connection>();
    *connection = state->onExit.Add([state, connection, onComplete] {
        // Copied first, because Remove may destroy this lambda and the onComplete in it. Removing
        // before the call keeps it to a single call, even if the callback plays the same animation
        // again.
        const Action callback = onComplete;
        state->onExit.Remove(*connection);
        callback();
    });
}

void CharacterView::SetCharacterParam(const Parameter &param, const Norvex::AnimatorValue &value) {
    if (!Animator())
        return;
    Animator()->SetEnabled(true);
    ApplyAnimation(param, value);
    const bool *flag = std::get_if<bool>(&value);
    // Only a bool of false counts as switching off. A value of another type, even a zero, marks
    // the toggle as set and restarts its time.
    ApplySelfToggles(param, !flag || *flag);
}

bool CharacterView::SetAnimationCallback(const Parameter &param, const Action &callback) {
    Norvex::TriggeredStateExitBehavior *state = FindState(param);
    if (state)
        state->onExit.Add(callback);
    return state != nullptr;
}

Norvex::TriggeredStateExitBehavior *CharacterView::FindState(const Parameter &param) const {
    if (!Animator())
        return nullptr;
    for (auto *state : Animator()->GetBehaviours<Norvex::TriggeredStateExitBehavior>()) {
        // The state and the caller must refer to the same parameter object. If several states do,
        // the first one is used.
        if (state->trigger == &param)
            return state;
    }
    return nullptr;
}

void CharacterView::ApplyAnimation(const Parameter &param, const Norvex::AnimatorValue &value) {
    // Each animation puts off the next idle break, whether it comes from a command, a toggle or a
    // tap.
    elapsedIdleTime = 0;
    if (Animator())
        param.ApplyTo(*Animator(), value);
    PlaySounds(param);
}

void CharacterView::PlaySounds(const Parameter &param) const {
    constexpr float Volume = 0.5f;
    for (const SoundMapping &sound : soundList) {
        // A chance of 0 or less never plays, and 1 or more plays without drawing a number. Each
        // entry is drawn separately, so one parameter can start several sounds.
        if (sound.animationParameter != &param || sound.randomChance <= 0 || !Norvex::Services::Sound())
            continue;
        if (sound.randomChance >= 1 || SharedRandom().NextFloat() <= sound.randomChance)
            Norvex::Services::Sound()->PlaySound(sound.soundEffect.Get(), Volume);
    }
}

void CharacterView::SetCharacterContainedBlock(Hostside::Sprite *sprite) {
    if (subBlockSprite)
        subBlockSprite->SetSprite(sprite);
}

// --- Idle behaviour ---

void CharacterView::IdleLoop(float deltaTime) {
    // Works in two phases. With no repeats left, the time runs until a new break is chosen.
    // Otherwise the break is applied on updates that find the animator in the idle state: with 3
    // repeats, on three such updates.
    if (idleBreakRepeat < 1) {
        elapsedIdleTime += deltaTime;
        if (elapsedIdleTime >= nextIdleBreak)
            SelectIdleBreak();
    } else if (idle && Animator() && Animator()->CurrentState().Is(idle->AnimatorHash())) {
        if (const Ref<Parameter> &param = CurrentIdleBreak().animationParameter)
            ApplyAnimation(*param);
        // Counted down even for a break without a parameter, which would otherwise keep the timer
        // from ever running again.
        idleBreakRepeat--;
    }
}

void CharacterView::SelectIdleBreak() {
    RandomGenerator &random = SharedRandom();
    nextIdleBreak = random.NextFloat(idleMinS, idleMaxS);
    elapsedIdleTime = 0;
    if (idleBreaks.empty())
        return;
    idleBreakIndex = random.NextInt(0, static_cast<int32_t>(idleBreaks.size()));
    const IdleBreak &chosen = CurrentIdleBreak();
    // NextInt leaves out its upper bound, hence the + 1: minRepeats 2 and maxRepeats 4 give
    // NextInt(2, 5), so 2, 3 or 4. A maxRepeats below minRepeats counts as minRepeats.
    idleBreakRepeat = random.NextInt(chosen.minRepeats, std::max(chosen.minRepeats, chosen.maxRepeats) + 1);
}

// Notes what was just applied and refills the time, so applying a parameter again before it
// switches back prolongs it.
void CharacterView::ApplySelfToggles(const Parameter &param, bool isSet) {
    for (SelfToggleAnim &toggle : selfToggleAnims) {
        if (toggle.animationParameter == &param) {
            toggle.isSet = isSet;
            toggle.remainingTime = toggle.time;
        }
    }
}

void CharacterView::SelfToggleLoop(float deltaTime) {
    for (SelfToggleAnim &toggle : selfToggleAnims) {
        const Parameter *param = toggle.animationParameter.Get();
        // A toggle that is off rests, unless it cycles: then remainingTime runs down to the moment
        // when it is switched on.
        if (!param || (!toggle.isSet && !toggle.cycle))
            continue;
        toggle.remainingTime -= deltaTime;
        if (toggle.remainingTime > 0)
            continue;
        // For a bool, SetCharacterParam updates isSet and remainingTime through ApplySelfToggles:
        // with time 2 and cycle, it is on for 2 seconds and off for 2. Other parameters have
        // nothing to switch back, so only isSet is cleared; with cycle, the next update finds the
        // time still used up and triggers them again.
        if (dynamic_cast<const Norvex::BoolAnimatorViewParameter *>(param))
            SetCharacterParam(*param, !toggle.isSet);
        else if (!toggle.isSet)
            TriggerCharacterAnimation(*param);
        else
            toggle.isSet = false;
    }
}

// --- Eyes ---

void CharacterView::LookAt(const Vector2 &look) {
    if (!Animator())
        return;
    const Vector2 own = ChangeLookBasedOnOrientation(look);
    Animator()->SetFloat("eye_x", own.x);
    Animator()->SetFloat("eye_y", own.y);
}

Vector2 CharacterView::ChangeLookBasedOnOrientation(const Vector2 &look) const {
    // Turns a board direction into the character's own axes: a half turn for S, a quarter turn for
    // E and W. For E, (1, 0) becomes (0, 1); for W, it becomes (0, -1).
    switch (orientation) {
    case Directions::Key::S:
        return {-look.x, -look.y};
    case Directions::Key::E:
        return {-look.y, look.x};
    case Directions::Key::W:
        return {look.y, -look.x};
    default:
        return look;
    }
}

void CharacterView::LookAtSubject(Norvex::View &subject) {
    if (lookSubject)
        return;
    lookSubject = &subject;
    // Begins as a short movement, after which EyeMonitorLoop follows the subject directly. The
    // look time doesn't run while the subject is active.
    Look(subject.GetTransform()->Position().XY(), EYE_LOOK_TIME_SHORT);
}

void CharacterView::LookDirection(Directions::Key direction) {
    // A direction that isn't a side counts as N.
    Look(Directions::GetVector(Directions::IsSide(direction) ? direction : Directions::Key::N), EYE_LOOK_TIME_SHORT);
}

void CharacterView::Look(const Vector2 &target, float seconds) {
    looking = true;
    lookTime = seconds;
    StartLerpLook(target);
}

void CharacterView::StartLerpLook(const Vector2 &target) {
    eyeMovement = EyeMovement{target};
    // This first step has elapsed 0, so it shows lastLook and only then adds the frame's time.
    LerpLook(FrameTime::Delta());
}

void CharacterView::LerpLook(float deltaTime) {
    if (!eyeMovement)
        return;
    if (eyeMovement->elapsed >= EYE_MOVE_TIME) {
        lastLook = std::exchange(eyeMovement, std::nullopt)->target;
        return;
    }
    // A straight blend: after 0.07 of the 0.14 seconds, the eyes are halfway between lastLook and
    // the target.
    LookAt(lastLook + (eyeMovement->target - lastLook) * (eyeMovement->elapsed / EYE_MOVE_TIME));
    eyeMovement->elapsed += deltaTime;
}

void CharacterView::EyeMonitorLoop(float deltaTime) {
    if (lookSubject && lookSubject->IsActiveAndEnabled()) {
        // A movement under way sets the same animator parameters, and following the subject now
        // would overwrite its step.
        if (!eyeMovement)
            LookAt(lookSubject->GetTransform()->Position().XY());
    } else if (looking) {
        lookTime -= deltaTime;
        looking = lookTime > 0;
        // Happens once for each look, since looking stays false until the next call of Look.
        if (!looking)
            StartLerpLook(Vector2::Zero);
    }
}

// --- Taps ---

void CharacterView::ListenToTaps() {
    Camera *camera = Norvex::ICameraService::Main();
    if (camera && tapAnimation) {
        viewTap = std::make_unique<CharacterViewTap>(0, this, camera, this, Delegate(this, &CharacterView::OnSelfTap));
        // Stays registered, so it also runs when a command has played the tap animation.
        // OnSelfTapComplete then finds no saved order and changes nothing.
        SetAnimationCallback(*tapAnimation, Delegate(this, &CharacterView::OnSelfTapComplete));
    }
    if (camera && hasEyes)
        eyeTapLocator = std::make_unique<GenericTapDetector>(0, camera, this, Delegate(this, &CharacterView::OnAnyTap));
}

void CharacterView::OnSelfTap(const Ref<Norvex::View> &tapped) {
    const Norvex::ServiceRef<IInputControllerService> input;
    if (!input || input->InputController().InputState() != InputState::SWAP || tapped != this || !tapAnimation)
        return;
    if (tapSortingGroup) {
        // Keeps an order that is already saved: a second tap during the animation would otherwise
        // save tapSortingOrder as the usual one.
        prevSortingOrder = prevSortingOrder.value_or(tapSortingGroup->SortingOrder());
        tapSortingGroup->SetSortingOrder(tapSortingOrder);
    }
    // Bypasses TriggerCharacterAnimation, so toggles and look directions tied to this parameter
    // don't react to a tap.
    ApplyAnimation(*tapAnimation);
}

void CharacterView::OnSelfTapComplete() {
    if (tapSortingGroup && prevSortingOrder)
        tapSortingGroup->SetSortingOrder(*std::exchange(prevSortingOrder, std::nullopt));
}

void CharacterView::OnAnyTap(const Vector3 &position) {
    // Only the direction of the tap counts, not its distance: an offset of (3, 4) gives (0.6,
    // 0.8).
    Look((position - GetTransform()->Position()).XY().Normalized(), EYE_LOOK_TIME);
}

// --- Descriptions ---

void CharacterView::IdleBreak::Describe(TypeDescription<IdleBreak> type) {
    type.Fields<&IdleBreak::animationParameter, &IdleBreak::minRepeats, &IdleBreak::maxRepeats>();
}
void CharacterView::LookDirectionAnim::Describe(TypeDescription<LookDirectionAnim> type) {
    type.Fields<&LookDirectionAnim::animationParameter, &LookDirectionAnim::direction>();
}
void CharacterView::SelfToggleAnim::Describe(TypeDescription<SelfToggleAnim> type) {
    using Self = SelfToggleAnim;
    // remainingTime and isSet are described too, so the data can decide in which phase a toggle
    // begins.
    type.Fields<&Self::animationParameter, &Self::time, &Self::cycle, &Self::remainingTime, &Self::isSet>();
}
void CharacterView::BoardEffect::Describe(TypeDescription<BoardEffect> type) {
    type.Fields<&BoardEffect::animationParameter, &BoardEffect::boardEffect>();
}
void CharacterView::SoundMapping::Describe(TypeDescription<SoundMapping> type) {
    type.Fields<&SoundMapping::animationParameter, &SoundMapping::soundEffect, &SoundMapping::randomChance>();
}
void CharacterView::Describe(TypeDescription<CharacterView> type) {
    // Lists the settings only. Running state such as lookTime, eyeMovement and idleBreakRepeat is
    // left out and starts from its initializers.
    type.Base<Norvex::AnimatorView>()
        .Fields<&CharacterView::idle, &CharacterView::idleMinS, &CharacterView::idleMaxS, &CharacterView::tapAnimation,
                &CharacterView::tapSortingGroup, &CharacterView::tapSortingOrder, &CharacterView::idleBreaks,
                &CharacterView::lookDirectionAnims, &CharacterView::selfToggleAnims, &CharacterView::boardEffects,
                &CharacterView::soundList, &CharacterView::orientation, &CharacterView::hasEyes,
                &CharacterView::subBlockSprite, &CharacterView::idleLoopOnAwake>();
}
DESCRIBED_TYPE(CharacterView, "MatchGame.CharacterView")

}
