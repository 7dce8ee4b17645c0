/*
 * Builds the tweens of the climb: the jumps and falls of tokens, and the number of dropouts that
 * floats up. Distances for tokens are scaled by the size of the canvas. A falling token is handed
 * to failContainer when it lands and sinks there, while a climbing one just lands. The number must
 * be reset before it is played again.
 */
#include "Game/LiveEvents/BiscuitClimb/Path/BiscaneClimbTweens.h"

#include "Foundation/Describe.h"
#include "Foundation/Random.h"
#include "Hostside/Animation/TweenSequence.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// The angle is cut to whole degrees towards zero: 37.8 becomes 37 and -12.6 becomes -12.
Vector3 RandomClimbTilt() { return {0, 0, std::trunc(SharedRandom().NextFloat(-45, 45))}; }

float ClimbViewUnit(const ComponentAccess &part) {
    const Canvas *canvas = Canvas::Of(part);
    const RectTransform *view = canvas ? canvas->Root()->GetRectTransform() : nullptr;
    // Half the shorter side of the root canvas, in world units: 1080 by 1920 at a scale of 0.01
    // gives 5.4. Without a canvas, the unit is 1.
    return view ? std::min(view->Width(), view->Height()) * view->LossyScale().y / 2 : 1;
}

// --- Jumps ---

void BiscaneClimbJumpTween::JumpSequence(BiscaneClimbPlayerToken &token, const Vector3 &jumpPoint, bool isFail) const {
    constexpr float fallHeight = 2.2f;
    Transform *body = token.GetTransform();
    const Vector3 squashed{squash, stretch, squash};
    const float unit = ClimbViewUnit(*this);
    if (token.TokenMask())
        token.TokenMask()->SetEnabled(isFail);

    // An appended step follows the one before, and a joined step runs beside it. The token is
    // squashed, then takes off and regains its shape in the air.
    TweenSequence jump;
    jump.LinkTo(token.Host())
        .Append(TweenStep::Scale(body, squashed, squashDuration))
        .Append(TweenStep::Jump(body, jumpPoint, unit * jumpPower * (isFail ? fallHeight : 1), 1, jumpDuration)
                    .SetEase(EaseKind::Linear))
        .Join(TweenStep::Scale(body, Vector3::One, squashDuration));
    // A climber is squashed once more on landing, and needs none of the steps for a fall.
    if (!isFail) {
        jump.Append(TweenStep::Scale(body, squashed, squashDuration))
            .Append(TweenStep::Scale(body, Vector3::One, squashDuration));
        return;
    }
    // Joined to the jump and just as long, so the tilt is complete on landing.
    if (token.SinkTweenTarget())
        jump.Join(TweenStep::Rotate(token.SinkTweenTarget(), RandomClimbTilt(), jumpDuration));
    // Runs on landing, before the sinking starts. Both objects may be gone by then, hence the
    // check.
    jump.AppendCallback([pool = Ref(this), token = Ref(&token)] {
        if (pool && token)
            pool->TakeIntoPool(*token);
    });
    // Lowers the sink target and not the token itself, which stays at the landing point. With a
    // unit of 5.4 and a sinkDistance of 0.5, it goes down by 2.7.
    if (token.SinkTweenTarget())
        jump.Append(
            TweenStep::Move(token.SinkTweenTarget(), jumpPoint - Vector3{0, unit * sinkDistance, 0}, sinkDuration));
}

void BiscaneClimbJumpTween::TakeIntoPool(BiscaneClimbPlayerToken &token) const {
    Transform *body = token.GetTransform();
    // Counted before the token is added, so that it is not compared with itself.
    const int before = failContainer->ChildCount();
    body->SetParent(failContainer.Get());
    for (int i = 0; i < before; ++i) {
        // Keeps the children ordered from high to low. Among heights 5, 3 and 1, a token at 2 goes
        // in before the 1. If none is lower, it stays last.
        if (failContainer->Child(i)->Position().y >= body->Position().y)
            continue;
        body->SetSiblingIndex(i);
        break;
    }
    token.ActivateVfx();
}

void BiscaneClimbJumpTween::Describe(TypeDescription<BiscaneClimbJumpTween> type) {
    using Self = BiscaneClimbJumpTween;
    type.Base<Component>()
        .Fields<&Self::jumpDuration, &Self::jumpPower, &Self::squashDuration, &Self::squash, &Self::stretch,
                &Self::sinkDuration, &Self::sinkDistance, &Self::failContainer>();
}
DESCRIBED_TYPE(BiscaneClimbJumpTween, "Tarrowby.BiscaneClimbJumpTween")

// --- Number of dropouts ---

void BiscaneClimbFailNumberTween::OnCreated() {
    // NumberReset returns to these values, so they must be read before the first tween.
    startingPosition = numberTransform->LocalPosition();
    startingScale = numberTransform->LocalScale();
    startingRotation = numberTransform->LocalRotation();
}

// The climb of 100 is relative to where the number is now, so without NumberReset in between a
// second call would start higher up. It ends at scale zero, out of sight.
void BiscaneClimbFailNumberTween::TweenFailText(int32_t numberFail) {
    Transform *number = numberTransform.Get();
    numberText->SetText(" - " + ToText(numberFail));
    TweenSequence()
        .LinkTo(number->Host())
        .Append(TweenStep::Scale(number, Vector3::One, durationScale).SetEase(EaseKind::InOutQuint))
        .Join(TweenStep::MoveLocal(number, number->LocalPosition() + Vector3{0, 100, 0}, durationUp))
        .Join(TweenStep::Punch(number, "rotation", {0, 0, 90}, durationScale, 5, 0.5f))
        .Append(TweenStep::Scale(number, Vector3::Zero, 0.3f));
}

void BiscaneClimbFailNumberTween::NumberReset() {
    // A running tween would overwrite the values restored below, so it is ended first.
    KillTweens(numberTransform->Host());
    numberTransform->SetLocalScale(startingScale);
    numberTransform->SetLocalPosition(startingPosition);
    numberTransform->SetLocalRotation(startingRotation);
}

void BiscaneClimbFailNumberTween::Describe(TypeDescription<BiscaneClimbFailNumberTween> type) {
    using Self = BiscaneClimbFailNumberTween;
    // The starting values are left out, because OnCreated reads them from the transform.
    type.Base<Component>().Fields<&Self::numberTransform, &Self::numberText, &Self::durationScale, &Self::durationUp>();
}
DESCRIBED_TYPE(BiscaneClimbFailNumberTween, "Tarrowby.BiscaneClimbFailNumberTween")

}
