#pragma once

#include "MatchGame/Mechanics/Movers/Roller.h"

namespace MatchGame {

struct CinnamonRollSettings : RollerSettings {
    // Its variants face north, south, east and west, unless they have a direction of their own.
    Ref<BlockDefinition> cinnamonRollBlock;
    // This variant faces where its display flag says.
    int32_t randomVariantIndex = 4;
    // A roll breaks before one of these.
    std::vector<Ref<BlockDefinition>> breakSelfOnHit;
    bool usePortals = false;
    // Behind a portal it faces away from the exit.
    bool moveAwayFromPortals = true;
    // A block takes every bump of one application, not only the first.
    bool enableBreakSameNeighbor = false;
    // Also one that is protected.
    bool forceBreakNeighbor = false;
    // -1 plays none.
    int32_t moveSound = -1;
    // For the views; the rules don't read it.
    Ref<Norvex::AnimatorViewParameter> waitForSwapAnim;
    static void Describe(TypeDescription<CinnamonRollSettings> type);
};

struct CinnamonRollState {
    struct Hits {
        BlockId roll;
        int32_t count;
    };

    // Since the mechanic was last applied.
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
    // Moves are written to the roll's steps, bumps to the acts. False when it goes no further.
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
