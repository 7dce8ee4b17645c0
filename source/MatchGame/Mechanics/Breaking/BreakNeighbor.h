#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

struct BreakNeighborSettings : MechanicSettings {
    // What a neighbour must meet to be hit, and how it is hit.
    struct Requirements {
        // Only by matches, combos and single breaks. With enhanced rainbows, breaks that one of these kinds causes
        // count as well.
        bool matchRequired = false;
        std::vector<Ref<BlockDefinition>> matchlessInstigators;
        bool allowSpecialType = false;
        // The colours must fit, or the neighbour has that of the combo.
        bool variantMustMatch = false;
        bool allowComboBlockAsMatchingVariant = false;
        // However many blocks of the match lie beside it.
        bool oncePerMatchId = false;
        // The hit points it must have; 0 and 0 for any.
        int32_t hpRequirementMin = 0;
        int32_t hpRequirementMax = 0;

        bool skipInstigatorVariantCheck = false;
        // It takes on the broken block's colour first.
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
        // Any kind without it.
        Ref<BlockDefinition> blockDefinition;
        Requirements requirements;
        static void Describe(TypeDescription<AffectedNeighbor> type);
    };
    struct AffectedModifier {
        Ref<ModifierDefinition> modifierDefinition;
        Requirements requirements;
        // Only on these kinds.
        bool affectedBlocksOnly = false;
        std::vector<Ref<BlockDefinition>> affectedBlocks;
        static void Describe(TypeDescription<AffectedModifier> type);
    };

    // The first that fits a neighbour holds, modifiers before kinds.
    std::vector<AffectedModifier> affectedModifiers;
    std::vector<AffectedNeighbor> affectedNeighbors;
    // Kinds and modifiers without requirements of their own.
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
    // Neighbours that were hit since it was last applied.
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
    // The variant that the hit must pretend to come from, -1 for its own; none when the colours don't fit.
    std::optional<int32_t> MatchColor(const Requirements &requirements, const BlockModel &neighbor,
                                      const BreakContext &context) const;
    void Hit(BlockModel &neighbor, const Vector3Int &cubeKey, const BreakContext &cause, uint32_t delay, Queue &queue);
    void MorphTo(BlockModel &neighbor, const BlockModel &broken) const;

    // Blocks that set off one another. Damage lands only after their neighbours were hit, so each takes part once, or
    // it would never end.
    std::vector<const BlockModel *> chain;
};

}
