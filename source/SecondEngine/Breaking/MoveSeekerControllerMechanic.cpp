/*
 * Queues seekers as they break and, on the next tick, sends a copy of each to a target chosen at
 * that moment. OnBreak only notes the block. Tick asks for a target, launches the copy and raises
 * breakAction with the flight time, so that the hit can wait for the arrival. Both
 * CloneAndMoveView overloads go through Launch and differ in the delay and the carried block.
 * InitialSetup has to run first, since it finds the mechanics that Tick and Launch call.
 */
#include "SecondEngine/Breaking/MoveSeekerControllerMechanic.h"

#include "Foundation/Describe.h"
#include "SecondEngine/Breaking/MorphMechanic.h"
#include "SecondEngine/Breaking/TargetSelectMechanic.h"
#include "SecondEngine/Events/Handlers.h"

namespace PuzzleGame {

void MoveSeekerControllerMechanic::Describe(TypeDescription<MoveSeekerControllerMechanic> type) {
    using Self = MoveSeekerControllerMechanic;
    type.Base<Mechanic>()
        .Fields<&Self::seekerTrait, &Self::suppressBreaker, &Self::depth, &Self::spawnTrait,
                &Self::tappableSeekerOriginBreak, &Self::seekerBreak, &Self::tappable, &Self::targetSelectMechanic,
                &Self::cloneBlockMechanic, &Self::duration, &Self::delay, &Self::breakAction, &Self::highlightTarget,
                &Self::apply>()
        .Mark(Handlers<&Self::OnBreak>());
}
DESCRIBED_TYPE(MoveSeekerControllerMechanic, "PuzzleGame.MoveSeekerControllerMechanic")

void MoveSeekerControllerMechanic::InitialSetup() {
    FindRule(targetSelectMechanic);
    FindRule(cloneBlockMechanic);
    seekerBlockList.clear();
}

void MoveSeekerControllerMechanic::OnBreak(const Block &block) {
    if (!block.GetTraitBool(seekerTrait) || block.GetTraitBool(suppressBreaker))
        return;
    if (block.GetTraitBool(tappable))
        block.SetTrait(tappableSeekerOriginBreak, 1);
    seekerBlockList.push_back(block);
}

void MoveSeekerControllerMechanic::Tick(const PuzzleGame::Tick &) {
    // Loops by index, since a hit may add further seekers.
    for (size_t i = 0; i < seekerBlockList.size(); ++i) {
        // Copied out of the list, because an event raised below may add a seeker and move the
        // list's storage, which would leave a reference dangling.
        const Block block = seekerBlockList[i];
        Vector3Int target;
        // A seeker without a target is dropped: the list is cleared after the loop, so it isn't
        // tried again.
        if (!targetSelectMechanic->TryGetTarget(target))
            continue;
        const Fix64 time = CloneAndMoveView(block, target);
        // Changed only after the launch, so the view and the highlight use the selected layer,
        // while the hit goes to the layer of depth.
        target.z = depth ? depth->DefaultValue() : 0;
        breakAction.Invoke(target, time);
    }
    seekerBlockList.clear();
}

Fix64 MoveSeekerControllerMechanic::CloneAndMoveView(const Block &block, const Vector3Int &target) {
    Launch(block, target, spawnTrait, {}, {});
    return MoveDuration();
}

Fix64 MoveSeekerControllerMechanic::CloneAndMoveView(const Block &block, const Vector3Int &target,
                                                     const Ref<Trait> &anim, const Block &otherBlock) {
    // The flight starts late here, so the returned time includes the wait: a delay of 200 and a
    // duration of 600 give 0.8 seconds.
    Launch(block, target, anim, otherBlock, Delay());
    return TotalDuration();
}

void MoveSeekerControllerMechanic::Launch(const Block &block, const Vector3Int &target, const Ref<Trait> &message,
                                          const Block &otherBlock, Fix64 startDelay) {
    // The block at the target is marked at take-off, not on arrival. If the cell is empty, the
    // copy flies all the same.
    if (const Block hit = Simulator().GetBlock(target)) {
        hit.SetTrait(seekerBreak, 1);
        highlightTarget.Invoke(hit);
    }
    Block copy;
    cloneBlockMechanic->Clone(block, copy);
    copy.RaiseParameter(message);
    copy.SetPosition(BoardSimulator::GetCellCenter(copy.Cell()));
    apply.Invoke({copy, otherBlock, target, startDelay, MoveDuration()});
}

}
