#pragma once

#include "Game/LiveEvents/BiscuitClimb/Path/BiscaneClimbPlayerToken.h"

namespace Hostside {
class Label;
}

namespace Tarrowby {

// Lets tokens jump to another stone, or into the pool.
class BiscaneClimbJumpTween final : public Component {
public:
    // To a point of the world. It lands after 1.2 s, and has sunk a second later.
    void JumpSequence(BiscaneClimbPlayerToken &token, const Vector3 &jumpPoint, bool isFail) const;

    static void Describe(TypeDescription<BiscaneClimbJumpTween> type);

private:
    // Those further down are in front.
    void TakeIntoPool(BiscaneClimbPlayerToken &token) const;

    float jumpDuration = 1;
    // Heights are parts of half the view, so that they look alike on the map and in a level.
    float jumpPower = 0.5f;
    float squashDuration = 0.2f;
    float squash = 1.5f;
    float stretch = 0.6f;
    float sinkDuration = 1;
    float sinkDistance = 0.05f;
    Ref<Transform> failContainer;
};

// Says how many have dropped out.
class BiscaneClimbFailNumberTween final : public Component {
public:
    void TweenFailText(int32_t numberFail);
    void NumberReset();

    static void Describe(TypeDescription<BiscaneClimbFailNumberTween> type);

protected:
    void OnCreated() override;

private:
    Ref<Transform> numberTransform;
    Ref<Label> numberText;
    float durationScale = 1;
    float durationUp = 1;

    // The screen may turn, so the place is seen from its parent.
    Vector3 startingPosition;
    Vector3 startingScale;
    Quaternion startingRotation;
};

// Half the shorter side of the view in the world, or 1 without a canvas.
float ClimbViewUnit(const ComponentAccess &part);
// A tilt of up to 45 degrees to either side, in whole degrees.
Vector3 RandomClimbTilt();

}
