/*
 * Moves the stones of a path gently down and up, and can bring them back to where they stood. The
 * controller first records the place and scale of the stones, then a routine asks the bounce
 * component for a looping tween, one stone per frame. Its list has the order and size of the path,
 * so an index into the path also finds the stone to stop.
 */
#include "Game/LiveEvents/BiscuitClimb/Path/BiscaneClimbBounce.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

TweenSequence BiscaneClimbBiscaneBounce::TweenLoop(RectTransform &target, bool shouldHover, bool shouldScale,
                                                   int32_t loopAmount) const {
    const auto duration = [](float speed) { return speed > 0 ? 1 / speed : 0; };
    TweenSequence loop;
    loop.LinkTo(target.Host());
    // The goal is computed from the target's place at this moment, so the target should be at
    // rest. With bounceSpeed 2 a leg lasts 1 / 2 = 0.5 seconds, and 100 loops last 50.
    if (shouldHover)
        loop.Append(
            TweenStep::MoveLocal(&target, target.LocalPosition() - Vector3{0, bounceDistance, 0}, duration(bounceSpeed))
                .SetEase(EaseKind::InOutQuad)
                .SetLoops(loopAmount, true));
    if (shouldScale)
        loop.Join(TweenStep::Scale(&target, target.LocalScale() + Vector3::One * scaleAmount, duration(scaleSpeed))
                      .SetEase(EaseKind::InOutQuad)
                      .SetLoops(loopAmount, true));
    return loop;
}

void BiscaneClimbBiscaneBounce::Describe(TypeDescription<BiscaneClimbBiscaneBounce> type) {
    using Self = BiscaneClimbBiscaneBounce;
    type.Base<Component>().Fields<&Self::bounceDistance, &Self::bounceSpeed, &Self::scaleAmount, &Self::scaleSpeed>();
}
DESCRIBED_TYPE(BiscaneClimbBiscaneBounce, "Tarrowby.BiscaneClimbBiscaneBounce")

void BiscaneClimbBounceBiscanesController::StartBounceBiscanes(const Path &path) {
    // Stones that still float go home first; otherwise their places in mid-air would be recorded
    // as the defaults.
    StopBounceBiscanesRoutine();
    for (const Ref<IBiscaneClimbStepPlatform> &platform : path) {
        RectTransform *rect = platform->GetMainRectTransform();
        floating.push_back({rect, rect->LocalPosition(), rect->LocalScale(), {}});
    }
    beginning = StartRoutine(Begin());
}

// Starts one stone in each frame, so that they don't float in step.
Routine BiscaneClimbBounceBiscanesController::Begin() {
    constexpr int32_t loops = 100;
    co_await NextFrame();
    for (size_t i = 0; i < floating.size(); ++i) {
        // The start gets an empty sequence, which keeps the indices in line with the path.
        floating[i].bounce = i == 0 ? BiscaneClimbBiscaneBounce::DummySequence()
                                    : biscaneBounce->TweenLoop(*floating[i].rect, true, shouldScale, loops);
        co_await NextFrame();
    }
}

void BiscaneClimbBounceBiscanesController::StopBounce(int32_t index) {
    if (index >= 0 && size_t(index) < floating.size())
        floating[size_t(index)].bounce.Kill();
}

void BiscaneClimbBounceBiscanesController::StopBounceBiscanesRoutine() {
    // The routine goes through the list by index, so it must end before the list is cleared.
    beginning.Stop();
    for (Floating &stone : floating) {
        stone.bounce.Kill();
        if (!stone.rect)
            continue;
        stone.rect->SetLocalPosition(stone.defaultPosition);
        stone.rect->SetLocalScale(stone.defaultScale);
    }
    floating.clear();
}

void BiscaneClimbBounceBiscanesController::Describe(TypeDescription<BiscaneClimbBounceBiscanesController> type) {
    using Self = BiscaneClimbBounceBiscanesController;
    type.Base<Component>().Fields<&Self::biscaneBounce, &Self::shouldScale>();
}
DESCRIBED_TYPE(BiscaneClimbBounceBiscanesController, "Tarrowby.BiscaneClimbBounceBiscanesController")

}
