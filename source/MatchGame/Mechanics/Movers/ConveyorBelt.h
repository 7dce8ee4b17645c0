#pragma once

#include "MatchGame/Levels/AbstractsConfig.h"
#include "MatchGame/Mechanics/Mechanic.h"
#include "MatchGame/Mechanics/Refill/PathFinder.h"

namespace MatchGame {

// A link from one cell of a belt to another that need not be its neighbour, mostly from the end of a run to its start.
struct ConveyorBeltData {
    Vector2Int fromGridKey;
    Vector2Int toGridKey;
    // Every breakable kind may be taken off here, not only the despawnable ones.
    bool allowDespawnAll = false;
    // What is taken off is not replaced.
    bool emptySpawner = false;
    // Its blocks fill the gaps that pass, and replace what is taken off.
    Ref<BlockModelFactoryDefinition> factoryDefinition;
    static void Describe(TypeDescription<ConveyorBeltData> type);
};

// The links of a board's belts. Of two that leave the same cell the later one counts.
class ConveyorBeltConfigDefinition : public AbstractMechanicsConfigDefinition {
public:
    std::vector<ConveyorBeltData> data;
    // The board has got or lost columns at the left, or rows at the bottom.
    void Shift(const Vector2Int &delta);
    static void Describe(TypeDescription<ConveyorBeltConfigDefinition> type);
};

struct ConveyorBeltSettings : MechanicSettings {
    std::vector<Ref<BlockDefinition>> conveyorBelts;
    // What links may take off the belt, and what they never do. Both happen only at the mechanic's own depth.
    std::vector<Ref<BlockDefinition>> despawnable;
    std::vector<Ref<BlockDefinition>> neverDespawnable;
    // The depths whose blocks ride.
    std::vector<Ref<BoardDepthId>> moveDepthIds;
    Ref<Norvex::TweenDefinition> blockTween;
    Ref<Norvex::AnimatorViewParameter> animMove;
    static void Describe(TypeDescription<ConveyorBeltSettings> type);
};

struct ConveyorBeltState {
    struct Piece {
        BlockId block;
        Vector2Int gridKey;
        // The pieces of a group move together or not at all.
        int32_t groupId = 0;
        // The index of the piece that it feeds, in a group that is valid.
        int32_t next = -1;
    };

    const ConveyorBeltConfigDefinition *config = nullptr;
    std::vector<Piece> pieces;

    void Visit(KeptBlocks &kept) {
        for (const Piece &piece : pieces)
            kept.Same(piece.block);
    }
};

// Carries what stands on a chain of belt pieces one cell along it (see PathOrientation). Only chains move that close on
// themselves, or run into one that does.
class ConveyorBelt final : public MechanicOf<ConveyorBeltSettings, ConveyorBeltState>,
                           public Mechanic::IDirtyBoardObserver,
                           public ITileConveyor {
public:
    static constexpr int32_t UNASSIGNED_GROUP_ID = 0;
    static constexpr int32_t INVALID_GROUP_ID = -1;

    using MechanicOf::MechanicOf;

    void Initialize() override;
    bool Apply(Queue &queue) override;
    void OnDirtyBoard() override;

    // The piece on the cell. With a previous one, only if it takes up what that one gives.
    BlockModel *GetConveyorBelt(const Vector2Int &gridKey, const BlockModel *checkPrevBelt = nullptr) const;
    // The cell that the piece feeds.
    Vector2Int GetTargetKey(const BlockModel &belt) const;
    const TileModel *GetConveyorTarget(const TileModel &tile) const override;

private:
    using Piece = ConveyorBeltState::Piece;
    struct Ride {
        // None for a gap.
        BlockModel *block;
        const BlockModel *origin;
        const BlockModel *target;
    };

    Blocks GatherPieces() const;
    void SetUp(const Blocks &belts);
    void WalkGroup(int32_t start, int32_t groupId);
    // -1 where there is no piece.
    int32_t IndexAt(const Vector2Int &gridKey) const;
    const ConveyorBeltData *LinkFrom(const Vector2Int &gridKey) const;

    bool IsHeld(const Piece &piece) const;
    void GatherRides(const Piece &piece);
    void Carry(const Ride &ride, Queue &queue);
    bool MayDespawn(BlockModel &block, const ConveyorBeltData &link) const;
    void Place(BlockModel &block, const Ride &ride, bool isCreated, Queue &queue);
    void Discard(BlockModel &block, Queue &queue);
    void RemoveLeftovers(Queue &queue);

    std::vector<int32_t> unmovableGroupIds;
    std::vector<Ride> rides;
    Blocks discarded;
    Blocks displaced;
};

}
