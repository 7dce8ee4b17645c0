#pragma once

#include "SecondEngine/Core/BoardSpace.h"
#include "SecondEngine/Core/Queue.h"
#include "SecondEngine/Core/Tick.h"

#include <vector>

namespace PuzzleGame {

// Moves blocks from cell to cell over several ticks. Other code decides where a block goes. The mover claims the cell
// ahead, gives up the cell behind, and tells when the block has arrived.
class BlockMover {
public:
    // One move of a block, from where it is to the centre of a cell. Whoever starts a tween owns it, and may use it
    // again for the next move.
    class Tween {
    public:
        using Callback = Delegate<void(Tween &tween)>;

        // Velocities are in thousandths of a cell per second, the acceleration in thousandths of a cell per second
        // squared.
        int32_t startVelocity = 1000;
        int32_t maxVelocity = 10000;
        int32_t acceleration = 0;

        // Prepares a move that begins at otherTween's speed, or at startVelocity if that is null. To continue the
        // block's last move smoothly, pass this tween itself as otherTween.
        Tween &Initialize(const Block &block, const Vector3Fix64 &destination, const Callback &onEnded,
                          const Tween *otherTween);
        Tween &Resume(const Vector3Fix64 &destination, const Tween *otherTween);
        // Moves the block. Returns false once it has arrived.
        bool Tick(const PuzzleGame::Tick &tick);
        // The point at this share of the move, from 0 (origin) to 1 (destination).
        Vector3Fix64 Evaluate(Fix64 time) const;
        void Cancel();
        void Ended();

        const PuzzleGame::Block &Block() const { return block; }
        // The cell where the move began.
        Vector3Int Origin() const { return fix64Origin.ToCell(); }
        Vector3Int Destination() const { return fix64Destination.ToCell(); }
        Fix64 Velocity() const { return fix64Velocity; }
        bool IsEnded() const { return isEnded; }
        bool IsCancelled() const { return isCancelled; }
        // Drops the reference to the block, so that the tween can be kept for later.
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
    // Does nothing if the block moves already.
    void Start(Tween &tween);
    // Cancels the block's move, and gives up the cell that it has claimed.
    void Halt(const Block &block);
    void Tick(const PuzzleGame::Tick &tick);

    bool IsMoving(const Block &block) const { return moving.Contains(NumberOf(block)); }
    Tween *TryGetTween(const Block &block) const { return IsMoving(block) ? tweens[size_t(NumberOf(block))] : nullptr; }
    bool IsBusy() const { return !moving.IsEmpty(); }

private:
    BoardSpace &boardSpace;
    const BoardSpace::BlockCallback onMoveComplete;
    // The numbers of the moving blocks, which are also the indices of their tweens.
    SlotList moving;
    std::vector<Tween *> tweens;
    Queue<Block> tweensToRemove;
};

}
