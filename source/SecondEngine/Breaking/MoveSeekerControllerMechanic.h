#pragma once

#include "SecondEngine/Breaking/SeekerMoveData.h"
#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Events/OrderedEvent.h"

#include <vector>

namespace PuzzleGame {

class CloneBlockMechanic;
class TargetSelectMechanic;

// Lets seekers fly: when one breaks, a copy of it takes off to a good target, and breaks what is there on its arrival.
// The copy is never on the board.
class MoveSeekerControllerMechanic final : public Mechanic, public IInitialSetup, public ITicker {
public:
    // Asks for a hit on the cell after so many seconds.
    OrderedEvent<Vector3Int, Fix64> breakAction;
    OrderedEvent<Block> highlightTarget;
    // Tells the view to let a seeker fly.
    OrderedEvent<SeekerMoveData> apply;

    Fix64 MoveDuration() const { return MsToSec(duration); }
    Fix64 Delay() const { return MsToSec(delay); }
    Fix64 TotalDuration() const { return MoveDuration() + Delay(); }

    void InitialSetup() override;
    void Tick(const PuzzleGame::Tick &tick) override;
    void OnBreak(const Block &block);
    // Let a copy of the block fly to the target, and return the seconds until it arrives. In the second overload, the
    // copy carries otherBlock's picture and starts after a delay, and its view gets the message `anim`.
    Fix64 CloneAndMoveView(const Block &block, const Vector3Int &target);
    Fix64 CloneAndMoveView(const Block &block, const Vector3Int &target, const Ref<Trait> &anim,
                           const Block &otherBlock);

    static void Describe(TypeDescription<MoveSeekerControllerMechanic> type);

private:
    void Launch(const Block &block, const Vector3Int &target, const Ref<Trait> &message, const Block &otherBlock,
                Fix64 startDelay);

    Ref<Trait> seekerTrait;
    // A seeker with this trait doesn't fly.
    Ref<Trait> suppressBreaker;
    // The trait whose DefaultValue() is the layer that seekers hit. Null means layer 0.
    Ref<Trait> depth;
    // The message that a seeker's view gets when the seeker flies off without another piece (see
    // Block::RaiseParameter).
    Ref<Trait> spawnTrait;
    Ref<Trait> tappable, tappableSeekerOriginBreak;
    // A trait that is set on the block at the target.
    Ref<Trait> seekerBreak;
    Ref<TargetSelectMechanic> targetSelectMechanic;
    Ref<CloneBlockMechanic> cloneBlockMechanic;
    // In milliseconds.
    int32_t duration = 0, delay = 0;
    // The seekers that broke since the last tick.
    std::vector<Block> seekerBlockList;
};

}
