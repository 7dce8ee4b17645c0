/*
 * Plays a shuffle as one routine: the blocks with the trait fly to the shuffler's own position,
 * wait there for the middle clip, and fly on to the cells that they have by then. Animate() builds
 * a list of flights for each half, and FlyAll() moves them frame by frame. The pause and the
 * switched-off controllers last until the end, where both are undone.
 */
#include "SecondEngine/Presentation/Shuffler.h"

#include "Engine/UI/Motion/AnimationExtensions.h"
#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Transform.h"
#include "SecondEngine/Events/Handlers.h"

namespace PuzzleGame {

void Shuffler::Describe(TypeDescription<Shuffler> type) {
    type.Base<Component>()
        .Fields<&Shuffler::boardController, &Shuffler::shufflable, &Shuffler::pauser, &Shuffler::toPause,
                &Shuffler::yCurve, &Shuffler::animation, &Shuffler::preClip, &Shuffler::midClip, &Shuffler::postClip>()
        .Mark(Handlers<&Shuffler::Shuffle>());
}
DESCRIBED_TYPE(Shuffler, "PuzzleGame.Shuffler")

Routine Shuffler::Animate(float seconds) {
    pauser->PauseAll(toPause, this);
    std::vector<Flight> gathering;
    for (BlockController *controller : boardController->ActiveBlockControllers()) {
        if (!controller->Block().GetTraitBool(shufflable))
            continue;
        controller->SetEnabled(false);
        const Vector3 &center = GetTransform()->LocalPosition();
        gathering.push_back(
            {controller, controller->GetTransform()->LocalPosition(), {center.x, center.y, center.z + 1}});
    }
    if (preClip)
        co_await Norvex::AnimationExtensions::PlayAndWait(*animation, preClip);
    co_await FlyAll(gathering, seconds / 2);
    if (midClip)
        co_await Norvex::AnimationExtensions::PlayAndWait(*animation, midClip);
    std::vector<Flight> spreading;
    // Cells are read only after the gathering, so a block that got a new cell meanwhile flies to
    // that one. Controllers that are gone or have no block left are dropped.
    for (const Flight &flight : gathering) {
        if (flight.controller && flight.controller->Block())
            spreading.push_back({flight.controller, flight.terminus,
                                 BoardSimulator::GetCellCenter(flight.controller->Block().Cell()).ToVector3()});
    }
    co_await FlyAll(spreading, seconds / 2);
    if (postClip)
        animation->Play(postClip->Name());
    // Goes through `gathering`, not `spreading`, so a controller that lost its block on the way is
    // switched on too.
    for (const Flight &flight : gathering) {
        if (flight.controller)
            flight.controller->SetEnabled(true);
    }
    pauser->UnPauseAll(toPause, this);
}

Routine Shuffler::FlyAll(std::vector<Flight> flights, float seconds) {
    for (float elapsed = 0; !flights.empty(); elapsed += FrameTime::Delta()) {
        const bool isOver = seconds < elapsed;
        const float part = seconds > 0 ? elapsed / seconds : 1;
        for (const Flight &flight : flights) {
            if (!flight.controller)
                continue;
            const Vector3 between = flight.origin + (flight.terminus - flight.origin) * Math::Clamp01(part);
            // The last frame sets the exact terminus without the curve, so a curve that doesn't
            // end at 0 leaves no offset.
            flight.controller->GetTransform()->SetLocalPosition(isOver ? flight.terminus
                                                                       : between + Vector3::Up * yCurve.Evaluate(part));
        }
        if (isOver)
            co_return;
        co_await NextFrame();
    }
}

}
