#pragma once

#include "MatchGame/Effects/EffectorDefinition.h"
#include "MatchGame/Effects/TurnArray.h"

namespace MatchGame {

// Effects for certain kinds of blocks, in place of the effector's own.
class EffectorBlockCustomDefinition : public NamedAsset {
public:
    struct BlockCustomDefinition {
        Ref<BlockDefinition> blockDefinition;
        Ref<EffectDefinition> effectDefinition;
        static void Describe(TypeDescription<BlockCustomDefinition> type);
    };

    // One for each kind.
    std::vector<BlockCustomDefinition> blockCustomDefinitionList;

    // None for a kind that isn't listed.
    const EffectDefinition *TryGetEffectDefinition(NameId block) const;
    static void Describe(TypeDescription<EffectorBlockCustomDefinition> type);
};

// Reaches every block of one or more colours, in random order and one after the other.
class ColorEffectorDefinition : public EffectorDefinition {
public:
    Ref<BoardDepthId> depthId;

    // Which colour: that of the block that set off the break, else the most frequent one, else one by chance, else the
    // colour that the break names, else the source's own.
    bool targetInstigatorColor = false;
    bool mostPresentColor = false;
    bool randomColor = false;
    // Colours by chance after the first one. The rarest can be left out.
    int32_t additionalRandomColors = 0;
    bool ignoreLeastPresentColor = false;

    // Which blocks: those with all of these values, and without any of these on their tile.
    std::vector<PropertyKeyValue> filterProperties;
    std::vector<TilePropertyValue> blockTileProperties;

    // Milliseconds for each colour, for each block that was reached before, and by the distance from the source.
    uint32_t interColorDelay = 0;
    uint32_t delayInterval = 0;
    std::vector<uint32_t> delaysPerDistance;

    // What flies to each block, by its variant or by that of the source; -1 for nothing. The effect waits until it
    // arrives.
    std::vector<int32_t> fireworkIndices;
    bool fireworkUseEffectorOwnerBlockVariantIndex = false;
    // Seconds, from and to.
    Vector2 fireworkDurationAdjustmentRange;
    bool applyBeforeFirework = false;

    // In the end the source takes this damage; 0 for none.
    int32_t damageSelfAtEnd = 0;
    // Reached blocks are shown in this layer; 0 leaves them in theirs.
    int32_t targetSortingLayer = 0;
    Ref<EffectorBlockCustomDefinition> blockCustomDefinition;

    static void Describe(TypeDescription<ColorEffectorDefinition> type);

protected:
    void Start(EffectorEnumerator &enumerator, const EffectorCall &call) const override;
    bool InternalAdvance(EffectorEnumerator &enumerator) const override;

private:
    struct Target {
        BlockModel &block;
        // How many were reached before it, and the place of its colour.
        uint32_t reached;
        uint32_t colorPosition;
    };

    void ChooseColors(EffectorEnumerator &enumerator) const;
    void EnqueueBatch(const EffectorEnumerator &enumerator, const TurnArray<BlockModel *> &blocks, int32_t color) const;
    bool Accepts(const BoardModel &board, BlockModel &block) const;
    bool Affect(EffectorEnumerator &enumerator, const Target &target) const;
    bool AffectByFirework(EffectorEnumerator &enumerator, const EffectDefinition &effect, const BlockModel &block,
                          int32_t firework, uint32_t delay) const;
    int32_t FireworkFor(const BlockModel &source, const BlockModel &target) const;
    void DamageSelf(EffectorEnumerator &enumerator, uint32_t reached) const;
};

}
