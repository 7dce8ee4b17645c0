#pragma once

#include "MatchGame/Levels/AbstractsConfig.h"
#include "MatchGame/Mechanics/Mechanic.h"
#include "MatchGame/Mechanics/Refill/PathFinder.h"

namespace MatchGame {

// A link from one cell of a belt to another that need not be its neighbour, mostly from the end of a run to its start.
struct ConveyorBeltData {
    Vector2Int fromGridKey;
    Vector2Int toGridKey;
    // Whether every breakable block may be taken off here, not only despawnable ones.
    bool allowDespawnAll = false;
    // Whether this link removes blocks from the board even if it has no factory to replace them.
    bool emptySpawner = false;
    // Creates the blocks that fill gaps on the belt, and those that replace blocks which are taken off.
    Ref<BlockModelFactoryDefinition> factoryDefinition;
    static void Describe(TypeDescription<ConveyorBeltData> type);
};

// The links of a board's belts. If two leave the same cell, the later one counts.
class ConveyorBeltConfigDefinition : public AbstractMechanicsConfigDefinition {
public:
    std::vector<ConveyorBeltData> data;
    // Moves all links, when the board has got or lost columns at the left or rows at the bottom.
    void Shift(const Vector2Int &delta);
    static void Describe(TypeDescription<ConveyorBeltConfigDefinition> type);
};

struct ConveyorBeltSettings : MechanicSettings {
    std::vector<Ref<BlockDefinition>> conveyorBelts;
    // The blocks that a belt's links (ConveyorBeltData) may remove, and those that they must not, even with
    // allowDespawnAll. Links never remove blocks at other depths than the mechanic's own.
    std::vector<Ref<BlockDefinition>> despawnable;
    std::vector<Ref<BlockDefinition>> neverDespawnable;
    // The depths whose blocks are carried.
    std::vector<Ref<BoardDepthId>> moveDepthIds;
    Ref<Norvex::TweenDefinition> blockTween;
    Ref<Norvex::AnimatorViewParameter> animMove;
    static void Describe(TypeDescription<ConveyorBeltSettings> type);
};

struct ConveyorBeltState {
    struct Piece {
        BlockId block;
        Vector2Int gridKey;
        // The belt pieces of a group move together or not at all.
        int32_t groupId = 0;
        // The index of the belt piece to which this one leads; -1 if there is none.
        int32_t next = -1;
    };

    const ConveyorBeltConfigDefinition *config = nullptr;
    std::vector<Piece> pieces;

    void Visit(KeptBlocks &kept) {
        for (const Piece &piece : pieces)
            kept.Same(piece.block);
    }
};

// Moves what stands on conveyor belts by one cell. A chain of belt pieces (see PathOrientation) only moves if it closes
// to a ring, or leads into one.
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

    // Returns the belt piece on the cell. If checkPrevBelt is given, returns null unless that piece leads to this cell.
    BlockModel *GetConveyorBelt(const Vector2Int &gridKey, const BlockModel *checkPrevBelt = nullptr) const;
    // Returns the cell that the belt piece leads to.
    Vector2Int GetTargetKey(const BlockModel &belt) const;
    const TileModel *GetConveyorTarget(const TileModel &tile) const override;

private:
    using Piece = ConveyorBeltState::Piece;
    struct Ride {
        // Null for a gap.
        BlockModel *block;
        const BlockModel *origin;
        const BlockModel *target;
    };

    Blocks GatherPieces() const;
    void SetUp(const Blocks &belts);
    void WalkGroup(int32_t start, int32_t groupId);
    // Returns the index of the belt piece on the cell; -1 if there is none.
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
