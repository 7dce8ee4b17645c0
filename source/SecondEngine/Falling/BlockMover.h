#pragma once

#include "SecondEngine/Core/BoardSpace.h"
#include "SecondEngine/Core/Queue.h"
#include "SecondEngine/Core/Tick.h"

#include <vector>

namespace PuzzleGame {

// Carries blocks from cell to cell. Others decide where a block goes; this moves it there over several ticks, claims
// the cell ahead and gives up the one behind, and tells when it has arrived.
class BlockMover {
public:
    // One way of one block, from where it is to the centre of a cell. Whoever started it keeps it, and may use it again
    // for the next way.
    class Tween {
    public:
        using Callback = Delegate<void(Tween &tween)>;

        // In thousandths of a cell for each second, and for each second squared.
        int32_t startVelocity = 1000;
        int32_t maxVelocity = 10000;
        int32_t acceleration = 0;

        // Another one gives its speed: the block ahead, or this tween itself, when its block goes on. Then what it has
        // run past its last end counts for the new way too.
        Tween &Initialize(const Block &block, const Vector3Fix64 &destination, const Callback &onEnded,
                          const Tween *otherTween);
        Tween &Resume(const Vector3Fix64 &destination, const Tween *otherTween);
        // False once it has arrived.
        bool Tick(const PuzzleGame::Tick &tick);
        // The point at this part of the way, from 0 to 1.
        Vector3Fix64 Evaluate(Fix64 time) const;
        void Cancel();
        void Ended();

        const PuzzleGame::Block &Block() const { return block; }
        // The cell that its block leaves.
        Vector3Int Origin() const { return fix64Origin.ToCell(); }
        Vector3Int Destination() const { return fix64Destination.ToCell(); }
        Fix64 Velocity() const { return fix64Velocity; }
        bool IsEnded() const { return isEnded; }
        bool IsCancelled() const { return isCancelled; }
        // Lets its block go, for whoever keeps it for later.
        void Release() { block = nullptr; }

        static void Describe(TypeDescription<Tween> type);

    private:
        PuzzleGame::Block block;
        Callback onEnded;
        Fix64 fix64Velocity, fix64Acceleration;
        Fix64 totalDistance, distanceTraveled;
        Vector3Fix64 fix64Origin, fix64Destination;
        bool isEnded = false;
        bool isCancelled = true;
    };

    BlockMover(BoardSpace &boardSpace, BoardSpace::BlockCallback onMoveComplete)
        : boardSpace(boardSpace), onMoveComplete(std::move(onMoveComplete)) {}

    void Initialize();
    // Nothing happens when its block moves already.
    void Start(Tween &tween);
    // Cancels its way, and gives up the cell that it has claimed.
    void Halt(const Block &block);
    void Tick(const PuzzleGame::Tick &tick);

    bool IsMoving(const Block &block) const { return moving.Contains(NumberOf(block)); }
    Tween *TryGetTween(const Block &block) const { return IsMoving(block) ? tweens[size_t(NumberOf(block))] : nullptr; }
    bool IsBusy() const { return !moving.IsEmpty(); }

private:
    BoardSpace &boardSpace;
    const BoardSpace::BlockCallback onMoveComplete;
    // By the numbers of their blocks.
    SlotList moving;
    std::vector<Tween *> tweens;
    Queue<Block> tweensToRemove;
};

}
