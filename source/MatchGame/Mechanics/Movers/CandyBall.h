#pragma once

#include "MatchGame/Mechanics/Movers/Roller.h"

namespace MatchGame {

struct CandyBallSettings : RollerSettings {
    Ref<BlockDefinition> candyballBlock;
    // Whether a ball breaks where it stands when it is hit by a booster, or by a power.
    bool breakOnBoosterHit = false;
    bool powerBreaksEnabled = false;
    bool animatePortals = false;
    Ref<Norvex::AnimatorViewParameter> enterPortal;
    Ref<Norvex::AnimatorViewParameter> exitPortal;
    static void Describe(TypeDescription<CandyBallSettings> type);
};

struct CandyBallState {
    struct Push {
        BlockId ball;
        Directions::Key direction;
        uint32_t delay;
    };

    // What has happened since the last step: all three lists are emptied by the next one.
    std::vector<Push> candyBallsToMove;
    BlockList currentBoosterTargets;
    BlockList brokenAtOnce;

    void Visit(KeptBlocks &kept) {
        for (const Push &push : candyBallsToMove)
            kept.Same(push.ball);
    }
};

// A ball that the player has pushed rolls on in a straight line. It trades places with all that can move, hits what
// can't, and breaks where it stops.
class CandyBall final : public MechanicOf<CandyBallSettings, CandyBallState, Roller>,
                        public Mechanic::IBreakBlockObserver,
                        public Mechanic::IBoosterObserver {
public:
    using MechanicOf::MechanicOf;

    void Initialize() override;
    bool Apply(Queue &queue) override;
    void OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) override;
    void OnBooster(Queue &queue, BoosterContext &context) override;

private:
    // A ball on its way. Only its first step has a delay.
    struct Roll {
        BlockModel &ball;
        Directions::Key direction;
        uint32_t delay;
        Queue &queue;
    };

    bool IsPowerBreak(const BreakContext &context) const;
    // Returns false when the roll is over.
    bool Advance(Roll &roll);
    bool IsBlocked(const Vector2Int &gridKey, Directions::Key direction) const;
    // Both swap the ball with the other block, if there is one.
    void Step(const Roll &roll, const Vector3Int &cubeKey, BlockModel *other);
    void PassPortal(Roll &roll, const Vector2Int &exit, BlockModel *other);
    void PortalPreSwap(const Roll &roll, const BlockModel *other);
    void PortalPostSwap(Roll &roll, const BlockModel *other);
    // Slides the block's view between two points, which are relative to its cell. The view is cut off at the edge of
    // the board.
    void SlideAtPortal(const BlockModel &block, const Vector2Int &from, const Vector2Int &to, uint32_t delay,
                       Queue &queue) const;

    std::vector<Vector2Int> usedPortals;
};

}
