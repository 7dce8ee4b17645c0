/*
 * Flies a token to the counter of moves and reports when it has landed. Both versions of Play look
 * up the destination at the moment of the call and call back at once if there is none. The basic
 * one makes a token and gives it to the Tweener, whose events play the sounds and finish the
 * flight. The other stores the callback and starts a motion group, whose events lead back to
 * OnComplete. ExtraAnimation can then swell the counter in a routine.
 */
#include "Game/Boosters/GameMoveTweener.h"

#include "Engine/Services/Services.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/UI/Motion/MotionController.h"
#include "Engine/UI/Motion/Tweener.h"
#include "Engine/UI/Screens/TransformService.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using Norvex::Services;

Transform *GameMoveTweener::Anchor() const {
    return Norvex::ServiceRef<Norvex::TransformService>()->Get(transformUsage);
}

// Prefers the counter that is registered now, and falls back on the fixed destination.
Transform *GameMoveTweener::Destination() const {
    Transform *anchor = Anchor();
    return anchor ? anchor : defaultDestination.Get();
}

void GameMoveTweener::PlayFlySound() const { Services::Sound()->PlaySound(pieceFlySoundDefinition.Get()); }
void GameMoveTweener::PlayLandSound() const { Services::Sound()->PlaySound(pieceLandSoundDefinition.Get()); }

// Needs a Tweener on this object. The destination's position is read once, so the token doesn't
// follow a counter that moves during the flight.
void GameMoveTweener::Play(const Vector3 &origin, const Action &onCompleted) {
    const Transform *destination = Destination();
    if (!destination || !plusOneObject)
        return onCompleted();
    const Ref<SceneObject> token = Instantiate(plusOneObject, GetTransform());
    token->SetActive(true);
    Norvex::TweenEvents events;
    events.onStart = Delegate(this, &GameMoveTweener::PlayFlySound);
    // Holds copies of the token and the callback, since the flight ends after Play has returned.
    events.onComplete = Action(this, [this, token, onCompleted] {
        PlayLandSound();
        // Hides the token at once, as it is destroyed only a second later.
        token->SetActive(false);
        Destroy(token, 1);
        onCompleted();
    });
    GetComponent<Norvex::Tweener>()->Activate(*token->GetTransform(), origin, destination->Position(), events);
}

// --- With a motion controller ---

void MotionControllerGameMoveTweener::Play(const Vector3 &, const Action &onCompleted) {
    Transform *destination = Destination();
    if (!destination)
        return onCompleted();
    // Stored before the motion starts, so that OnComplete finds it on the first arrival.
    onCompleteAction = onCompleted;
    auto &controller = Require(GetComponent<Norvex::MotionController>(), "motion controller");
    // The controller must have at least one group; only the first is used.
    Norvex::MotionGroup &group = controller.motionGroups.at(0);
    group.groupDestination = destination;
    // Must come after the new destination is set and before the motion starts.
    Norvex::MotionController::UpdateDestination(group);
    controller.TweenSingleMotionGroup(0);
}

// Calls back even if there is no counter to swell, since somebody waits for it.
Routine MotionControllerGameMoveTweener::Swell(Action callback) {
    constexpr float duration = 1, largest = 1.8f;
    // Takes the counter itself, not the fallback, so the default destination never swells.
    const Ref<Transform> counter = Anchor();
    const Vector3 usual = counter ? counter->LocalScale() : Vector3::One;
    // The counter is tested again after each frame: if it goes away, the loop ends and the
    // callback still runs.
    for (float elapsed = 0; counter && elapsed < duration;) {
        elapsed += FrameTime::Delta();
        // The last step reads the curve at exactly 1. Nothing resets the scale afterwards, so the
        // curve must end at 0 for the counter to return to its usual size. At a part of 0.5, the
        // scale is 1.4 times the usual.
        const float part = Math::Clamp01(scaleAnimationCurve.Evaluate(std::min(elapsed / duration, 1.f)));
        counter->SetLocalScale(Math::Lerp(usual, usual * largest, part));
        co_await NextFrame();
    }
    callback();
}

void MotionControllerGameMoveTweener::PlayLandSounds() {
    // Starts the sounds at 0, 0.14, 0.28, 0.42 and 0.56 seconds; each routine waits for its own
    // time.
    for (int sound = 0; sound < 5; ++sound)
        StartRoutine(PlayLandSoundAfter(float(sound) * 0.14f));
}

Routine MotionControllerGameMoveTweener::PlayLandSoundAfter(float seconds) {
    co_await WaitForSeconds(seconds);
    PlayLandSound();
}

void GameMoveTweener::Describe(TypeDescription<GameMoveTweener> type) {
    type.Base<Component>()
        .Fields<&GameMoveTweener::transformUsage, &GameMoveTweener::plusOneObject, &GameMoveTweener::defaultDestination,
                &GameMoveTweener::pieceFlySoundDefinition, &GameMoveTweener::pieceLandSoundDefinition>()
        .Methods<&GameMoveTweener::PlayFlySound, &GameMoveTweener::PlayLandSound>();
}
void MotionControllerGameMoveTweener::Describe(TypeDescription<MotionControllerGameMoveTweener> type) {
    // OnComplete has to stay among the methods described, next to PlayLandSounds, as the motion
    // group's events call it.
    type.Base<GameMoveTweener>()
        .Fields<&MotionControllerGameMoveTweener::scaleAnimationCurve>()
        .Methods<&MotionControllerGameMoveTweener::OnComplete, &MotionControllerGameMoveTweener::PlayLandSounds>();
}
DESCRIBED_TYPE(GameMoveTweener, "Tarrowby.GameMoveTweener")
DESCRIBED_TYPE(MotionControllerGameMoveTweener, "Tarrowby.MotionControllerGameMoveTweener")

}
