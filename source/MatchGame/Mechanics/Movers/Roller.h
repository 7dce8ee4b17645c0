#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace Hostside {
class AnimationClip;
}

namespace MatchGame {

struct RollerSettings : MechanicSettings {
    // The damage to a block that can't move, unless its kind is in doNotHit.
    int32_t damage = 1;
    std::vector<Ref<BlockDefinition>> doNotHit;
    // How a roller breaks for good. The break action of its block definition only reports hits.
    Ref<BreakActionDefinition> breakAction;
    std::vector<Ref<BlockDefinition>> portalInletDefinitions;
    std::vector<Ref<BlockDefinition>> portalOutletDefinitions;
    Ref<Norvex::TweenDefinition> blockTween;
    // For north, south, east and west.
    std::vector<Ref<Norvex::AnimatorViewParameter>> moveAnims;
    std::vector<Ref<Norvex::AnimatorViewParameter>> breakAnims;
    // A roller that breaks for good does so only after the duration of this clip.
    Ref<Hostside::AnimationClip> bonkDurationClip;
    static void Describe(TypeDescription<RollerSettings> type);
};

struct RollerState {
    // One end of a portal. Both ends work alike.
    struct PortalEnd {
        Vector2Int gridKey;
        BlockId own;
        BlockId other;
    };
    std::vector<PortalEnd> portalEnds;

    void Visit(KeptBlocks &kept) {
        for (const PortalEnd &end : portalEnds)
            kept.Same(end.own);
    }
};

// The base of mechanics whose blocks roll over the board: through portals, past blocks that can move, and into those
// that can't.
class Roller : public MechanicOf<RollerSettings, RollerState> {
public:
    using MechanicOf::MechanicOf;

protected:
    using Animations = std::vector<Ref<Norvex::AnimatorViewParameter>>;

    // Returns the step to the next cell. Directions other than the four sides count as north.
    static Vector2Int GetDirectionalStep(Directions::Key direction);
    // Does nothing for a direction that has no animation.
    static void Animate(const BlockModel &block, const Animations &animations, Directions::Key direction,
                        uint32_t delay, Queue &queue);

    // Pairs each inlet with the first outlet of its variant and portal id, if that is still free.
    void PairPortals();
    // Returns the other end of the portal if the block stands on an end that faces in this direction; null otherwise.
    const BlockModel *OnPortal(const BlockModel &block, Directions::Key direction) const;
    // If there is an end of a portal on the block's cell, returns the direction away from it, or else None.
    Directions::Key UpdateDirectionFromPortal(const BlockModel &block) const;
    // Animates both ends of the portal on the block's cell.
    void AnimatePortal(const BlockModel &block, uint32_t delay, Queue &queue) const;

    // Returns the block that is in the way on a cell: the one at the tile's InterceptDepth or, if no block lies there,
    // the one at `depth`.
    BlockModel *BlockInTheWay(const Vector2Int &gridKey, int depth) const;
    BreakContext BumpOf(const BlockModel &roller, const BlockModel &obstacle) const;
    void BreakForGood(BlockModel &roller, uint32_t delay, Queue &queue);

private:
    const RollerState::PortalEnd *PortalEndAt(const Vector2Int &gridKey) const;
    Directions::Key FacingOf(const RollerState::PortalEnd &end) const;
};

}
