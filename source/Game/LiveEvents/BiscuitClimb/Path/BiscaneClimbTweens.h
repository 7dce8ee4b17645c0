#pragma once

#include "Game/LiveEvents/BiscuitClimb/Path/BiscaneClimbPlayerToken.h"

namespace Hostside {
class Label;
}

namespace Tarrowby {

// Lets tokens jump to another stone, or into the pool.
class BiscaneClimbJumpTween final : public Component {
public:
    // Lets the token jump to jumpPoint, a world position, where it lands after 1.2 s. If isFail, it then sinks for a
    // second.
    void JumpSequence(BiscaneClimbPlayerToken &token, const Vector3 &jumpPoint, bool isFail) const;

    static void Describe(TypeDescription<BiscaneClimbJumpTween> type);

private:
    // Moves a fallen token into the pool in which it sinks. Tokens further down are drawn in front.
    void TakeIntoPool(BiscaneClimbPlayerToken &token) const;

    float jumpDuration = 1;
    // The height of jumps to a stone. 1 is half the view's shorter side, so they look alike on the map and in levels.
    float jumpPower = 0.5f;
    float squashDuration = 0.2f;
    float squash = 1.5f;
    float stretch = 0.6f;
    float sinkDuration = 1;
    float sinkDistance = 0.05f;
    Ref<Transform> failContainer;
};

// Shows how many rivals have dropped out.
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

    // Relative to the parent, since the screen may turn.
    Vector3 startingPosition;
    Vector3 startingScale;
    Quaternion startingRotation;
};

// Half the view's shorter side in world units, or 1 without a canvas.
float ClimbViewUnit(const ComponentAccess &part);
// A tilt of up to 45 degrees to either side, in whole degrees.
Vector3 RandomClimbTilt();

}
