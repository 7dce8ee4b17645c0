#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

struct BreakNeighborSettings : MechanicSettings {
    // What a neighbour must meet to be hit, and how it is hit.
    struct Requirements {
        // Whether only matches, combos and single breaks hit a neighbour. While the gameplay modifier RainbowEnhancer
        // is on, breaks by matchlessInstigators do, too.
        bool matchRequired = false;
        std::vector<Ref<BlockDefinition>> matchlessInstigators;
        bool allowSpecialType = false;
        // Whether the neighbour must have the colour of the broken block. With allowComboBlockAsMatchingVariant, the
        // colour of the other block in a combo will do, too.
        bool variantMustMatch = false;
        bool allowComboBlockAsMatchingVariant = false;
        // Whether a match hits the neighbour only once, however many of the match's blocks lie beside it.
        bool oncePerMatchId = false;
        // The hit points that the neighbour may have, from and to; 0 and 0 for any.
        int32_t hpRequirementMin = 0;
        int32_t hpRequirementMax = 0;

        bool skipInstigatorVariantCheck = false;
        // Whether the neighbour takes on the broken block's colour first.
        bool morphToMatchedVariant = false;
        int32_t breakEffectViewIndex = -1;
        bool breakEffectViewUseMatchedVariant = false;

        bool AllowMatchless(NameId instigator, NameId secondaryInstigator) const;
        bool AcceptsHp(int32_t hp) const {
            return (hpRequirementMin == 0 && hpRequirementMax == 0) ||
                   (hp >= hpRequirementMin && hp <= hpRequirementMax);
        }
        static void Describe(TypeDescription<Requirements> type);
    };
    struct AffectedNeighbor {
        // Null for any kind of block.
        Ref<BlockDefinition> blockDefinition;
        Requirements requirements;
        static void Describe(TypeDescription<AffectedNeighbor> type);
    };
    struct AffectedModifier {
        Ref<ModifierDefinition> modifierDefinition;
        Requirements requirements;
        // Whether the requirements only apply to blocks of the kinds in affectedBlocks.
        bool affectedBlocksOnly = false;
        std::vector<Ref<BlockDefinition>> affectedBlocks;
        static void Describe(TypeDescription<AffectedModifier> type);
    };

    // The first entry that fits a neighbour applies. All affectedModifiers are tried before the affectedNeighbors.
    std::vector<AffectedModifier> affectedModifiers;
    std::vector<AffectedNeighbor> affectedNeighbors;
    // Kinds and modifiers that have no requirements of their own, and the requirements that they share.
    std::vector<Ref<NamedAsset>> usualNeighbors;
    Requirements usualRequirements;
    int32_t damage = 0;
    static void Describe(TypeDescription<BreakNeighborSettings> type);
};

struct BreakNeighborState {
    struct Seen {
        int32_t blockKey;
        int32_t matchId;
        bool operator==(const Seen &) const = default;
    };
    // Neighbours that were hit since the last step, each with the match that hit it.
    std::vector<Seen> seenMatchId;
    bool didBreak = false;
    bool EnhanceRainbows = false;
};

// Blocks that break when something breaks beside them.
class BreakNeighbor final : public MechanicOf<BreakNeighborSettings, BreakNeighborState>,
                            public Mechanic::IBreakBlockObserver {
public:
    using MechanicOf::MechanicOf;

    void Initialize() override;
    bool Apply(Queue &queue) override;
    void OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) override;
    void Abandon() override { chain.clear(); }

private:
    using Requirements = BreakNeighborSettings::Requirements;

    const Requirements *RequirementsFor(const BlockModel &neighbor) const;
    bool AcceptsType(const Requirements &requirements, const BreakContext &context) const;
    // Returns nullopt if the neighbour's colour doesn't fit, and otherwise the colour with which it is hit: the
    // combo's, or -1 for that of the broken block.
    std::optional<int32_t> MatchColor(const Requirements &requirements, const BlockModel &neighbor,
                                      const BreakContext &context) const;
    void Hit(BlockModel &neighbor, const Vector3Int &cubeKey, const BreakContext &cause, uint32_t delay, Queue &queue);
    void MorphTo(BlockModel &neighbor, const BlockModel &broken) const;

    // Blocks that are setting each other off. A block is only damaged after its neighbours were hit. So each block may
    // take part only once, or this would never end.
    std::vector<const BlockModel *> chain;
};

}
