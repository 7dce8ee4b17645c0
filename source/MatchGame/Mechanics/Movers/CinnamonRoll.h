#pragma once

#include "MatchGame/Mechanics/Movers/Roller.h"

namespace MatchGame {

struct CinnamonRollSettings : RollerSettings {
    // The variants of this block face north, south, east and west, unless they have their own direction.
    Ref<BlockDefinition> cinnamonRollBlock;
    // The index of the variant that can face a random side. Its displayFlag holds the side: 1 for north, 2 for south, 4
    // for east, 8 for west.
    int32_t randomVariantIndex = 4;
    // A roll breaks when it meets one of these.
    std::vector<Ref<BlockDefinition>> breakSelfOnHit;
    bool usePortals = false;
    // Whether a roll that comes out of a portal turns to face away from it.
    bool moveAwayFromPortals = true;
    // Whether a neighbour is hit each time a roll bumps into it. If not, all bumps of one Apply() are one hit.
    bool enableBreakSameNeighbor = false;
    // Whether rolls also break protected blocks.
    bool forceBreakNeighbor = false;
    // -1 plays none.
    int32_t moveSound = -1;
    // Only used by views.
    Ref<Norvex::AnimatorViewParameter> waitForSwapAnim;
    static void Describe(TypeDescription<CinnamonRollSettings> type);
};

struct CinnamonRollState {
    struct Hits {
        BlockId roll;
        int32_t count;
    };

    // The rolls that were hit since the last step.
    std::vector<Hits> cinnamonRollsToMove;

    void Visit(KeptBlocks &kept) {
        for (const Hits &hits : cinnamonRollsToMove)
            kept.Same(hits.roll);
    }
};

// A roll takes one step the way it faces for every hit. It trades places with what can move, bumps into what can't, and
// breaks where the board ends.
class CinnamonRoll final : public MechanicOf<CinnamonRollSettings, CinnamonRollState, Roller>,
                           public Mechanic::IBreakBlockObserver {
public:
    using MechanicOf::MechanicOf;

    void Initialize() override;
    bool Apply(Queue &queue) override;
    void OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) override;

private:
    struct Ending {
        BlockModel *roll;
        Directions::Key direction;
    };

    Directions::Key CinDir(const BlockModel &roll) const;
    // Moves the roll by one step. Writes moves to steps, and bumps to acts. Returns false when the roll goes no
    // further.
    bool Step(BlockModel &roll, Queue &steps, Queue &acts);
    bool BreaksSelfAt(const Vector2Int &gridKey) const;
    Queue &NewBatch(const BlockModel &roll) const;
    void Move(BlockModel &roll, const Vector2Int &gridKey, BlockModel *other, bool throughPortal, Queue &steps);
    void TurnAwayFromPortal(BlockModel &roll, Queue &queue) const;
    void HitImmovableObject(const BlockModel &roll, const BlockModel &obstacle, Queue &acts);
    void BreakAll(Queue &acts);

    std::vector<Ending> rollsToBreak;
    std::vector<BreakContext> neighborsToBreak;
};

}
