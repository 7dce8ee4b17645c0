/*
 * Moves blocks in straight lines, with at most one registered tween for each block number. Start
 * claims the destination and registers the tween, Tick advances the registered tweens and then
 * finishes those that have arrived, and Halt ends a move early. The mover stores plain pointers,
 * so a tween must stay alive until its move is over.
 */
#include "SecondEngine/Falling/BlockMover.h"

#include "Foundation/Describe.h"

#include <algorithm>

namespace PuzzleGame {

void BlockMover::Tween::Describe(TypeDescription<Tween> type) {
    type.Fields<&Tween::startVelocity, &Tween::maxVelocity, &Tween::acceleration>();
}

BlockMover::Tween &BlockMover::Tween::Initialize(const PuzzleGame::Block &newBlock, const Vector3Fix64 &destination,
                                                 const Callback &callback, const Tween *otherTween) {
    block = newBlock;
    fix64Origin = block.Position();
    if (&onEnded != &callback)
        onEnded = callback;
    fix64Destination = destination;
    if (otherTween != this) {
        // A tween that continues its own move keeps the distance by which it overshot. After 1.2
        // cells of a move of length 1, 0.2 is left over, and the block begins 0.2 of the way into
        // a next move of the same length.
        distanceTraveled = {};
    } else if (const Fix64 leftover = distanceTraveled - totalDistance;
               leftover >= Fix64() && totalDistance > Fix64()) {
        block.SetPosition(Evaluate(leftover / totalDistance));
        distanceTraveled = leftover;
    }
    // Another tween's values are converted already, so only the settings go through MsToSec.
    fix64Acceleration = otherTween ? otherTween->fix64Acceleration : MsToSec(acceleration);
    fix64Velocity = otherTween ? otherTween->fix64Velocity : MsToSec(startVelocity);
    const Vector3Fix64 way = fix64Destination - fix64Origin;
    // The longest axis counts as the length, so at equal speed a diagonal step from (0, 0, 0) to
    // (1, 1, 0) takes as long as a straight one.
    totalDistance = std::max({Abs(way.x), Abs(way.y), Abs(way.z)});
    isEnded = false;
    isCancelled = false;
    return *this;
}

BlockMover::Tween &BlockMover::Tween::Resume(const Vector3Fix64 &destination, const Tween *otherTween) {
    return Initialize(block, destination, onEnded, otherTween ? otherTween : this);
}

bool BlockMover::Tween::Tick(const PuzzleGame::Tick &tick) {
    fix64Velocity = std::min(fix64Velocity + fix64Acceleration * tick.duration, MsToSec(maxVelocity));
    distanceTraveled += fix64Velocity * tick.duration;
    // A move of length zero gets the largest time instead of a division by zero, and so ends on
    // its first tick.
    const Fix64 time = totalDistance > Fix64() ? distanceTraveled / totalDistance : Fix64::Max();
    block.SetPosition(Evaluate(time));
    return time < Fix64(1);
}

Vector3Fix64 BlockMover::Tween::Evaluate(Fix64 time) const {
    if (time >= Fix64(1))
        return fix64Destination;
    return fix64Origin + (fix64Destination - fix64Origin) * std::max(time, Fix64());
}

void BlockMover::Tween::Cancel() {
    // Set before Ended, since a cancelled move runs the same callback as a finished one and only
    // this flag tells them apart.
    isCancelled = true;
    Ended();
}

void BlockMover::Tween::Ended() {
    isEnded = true;
    onEnded(*this);
}

void BlockMover::Initialize() {
    // The old pointers stay in `tweens`, but they aren't read while their numbers are missing from
    // `moving`.
    moving.Clear();
    tweensToRemove.Clear();
}

void BlockMover::Start(Tween &tween) {
    if (IsMoving(tween.Block()))
        return;
    const Block block = tween.Block();
    // Gives up the cell where the move began, not the block's current cell: the block may have run into the next one
    // already.
    boardSpace.Unreserve(tween.Origin(), block);
    boardSpace.Reserve(tween.Destination(), block);
    const size_t number = size_t(NumberOf(block));
    if (number >= tweens.size())
        tweens.resize(number + 1);
    tweens[number] = &tween;
    moving.Add(NumberOf(block));
}

void BlockMover::Halt(const Block &block) {
    // A copy, since `block` may refer to the tween's own block, which a callback can release.
    const Block kept = block;
    Tween *tween = TryGetTween(kept);
    if (!tween) {
        boardSpace.Unreserve(kept.Cell(), kept);
        return;
    }
    // Read before Cancel, whose callback may prepare the tween for another move.
    const Vector3Int destination = tween->Destination();
    tween->Cancel();
    moving.Remove(NumberOf(kept));
    boardSpace.Unreserve(destination, kept);
}

void BlockMover::Tick(const PuzzleGame::Tick &tick) {
    for (const int32_t number : moving) {
        Tween &tween = *tweens[size_t(number)];
        if (!tween.Tick(tick))
            tweensToRemove.Push(tween.Block());
    }
    // Finishes moves only after the loop above, since the callbacks may start or halt blocks and
    // so change `moving`.
    while (!tweensToRemove.IsEmpty()) {
        const Block block = tweensToRemove.Pop();
        Tween *tween = TryGetTween(block);
        // A callback for an earlier block may have halted this one, which is still in the queue
        // then.
        if (!tween)
            continue;
        // Comes before the callbacks, so that they can start the block's next move; Start ignores
        // a block that still counts as moving.
        moving.Remove(NumberOf(block));
        tween->Ended();
        onMoveComplete(block);
    }
}

}
