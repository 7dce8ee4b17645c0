#pragma once

#include "Engine/Sound/SoundDefinition.h"
#include "Foundation/Curve.h"
#include "Foundation/Geometry.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

// Flies a token to the counter of moves, by means of the Tweener on the same object.
class GameMoveTweener : public Component {
public:
    // The origin is in world space. Calls back at once if there is nothing to fly to.
    virtual void Play(const Vector3 &origin, const Action &onCompleted);
    // Animates the counter after the token has landed, then calls back. This class only calls back.
    virtual void ExtraAnimation(const Action &callback) { callback(); }
    void PlayFlySound() const;
    void PlayLandSound() const;

    static void Describe(TypeDescription<GameMoveTweener> type);

protected:
    // Both may be null.
    Transform *Anchor() const;
    Transform *Destination() const;

private:
    // The number under which the TransformService knows the counter.
    int32_t transformUsage = 0;
    // Where the token flies on screens without the counter.
    Ref<Transform> defaultDestination;
    Ref<SceneObject> plusOneObject;
    Ref<Norvex::SoundDefinition> pieceFlySoundDefinition;
    Ref<Norvex::SoundDefinition> pieceLandSoundDefinition;
};

// Flies the objects in the MotionController's first group to the counter of moves. The MotionController must be on the
// same object, and the group's events must call OnComplete.
class MotionControllerGameMoveTweener final : public GameMoveTweener {
public:
    void Play(const Vector3 &origin, const Action &onCompleted) override;
    // The counter swells for a second.
    void ExtraAnimation(const Action &callback) override { StartRoutine(Swell(callback)); }
    // Called whenever one of the MotionController's objects arrives. Only the first arrival runs the callback of Play.
    void OnComplete() { std::exchange(onCompleteAction, {})(); }
    // Plays five sounds, one after the other.
    void PlayLandSounds();

    static void Describe(TypeDescription<MotionControllerGameMoveTweener> type);

private:
    Routine Swell(Action callback);
    Routine PlayLandSoundAfter(float seconds);

    // The counter's size while it swells, over one second: 0 is normal, 1 is the largest.
    AnimationCurve scaleAnimationCurve;
    Action onCompleteAction;
};

}
