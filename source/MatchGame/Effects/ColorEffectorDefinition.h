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

    // One entry for each kind of block.
    std::vector<BlockCustomDefinition> blockCustomDefinitionList;

    // Returns null for a kind that isn't listed.
    const EffectDefinition *TryGetEffectDefinition(NameId block) const;
    static void Describe(TypeDescription<EffectorBlockCustomDefinition> type);
};

// Reaches every block of one or more colours, in random order and one after the other.
class ColorEffectorDefinition : public EffectorDefinition {
public:
    Ref<BoardDepthId> depthId;

    // Which colour is affected first: that of the block that set off the break, the most frequent, or a random one. The
    // first setting that applies counts. If none does, it is the colour that the break names, or else the source
    // block's.
    bool targetInstigatorColor = false;
    bool mostPresentColor = false;
    bool randomColor = false;
    // How many random colours follow the first one. The rarest can be left out.
    int32_t additionalRandomColors = 0;
    bool ignoreLeastPresentColor = false;

    // Reaches only blocks that have all of filterProperties, and none of blockTileProperties on their tile.
    std::vector<PropertyKeyValue> filterProperties;
    std::vector<TilePropertyValue> blockTileProperties;

    // Three delays, in milliseconds, that add up for each block: one for each colour before its own, one for each block
    // that was reached before it, and one by its distance from the source.
    uint32_t interColorDelay = 0;
    uint32_t delayInterval = 0;
    std::vector<uint32_t> delaysPerDistance;

    // The index of the firework for each variant of the reached block; -1 for none. With the flag below, the variant of
    // the effector's own block counts instead.
    std::vector<int32_t> fireworkIndices;
    bool fireworkUseEffectorOwnerBlockVariantIndex = false;
    // The shortest and the longest adjustment of the firework's duration, in seconds.
    Vector2 fireworkDurationAdjustmentRange;
    bool applyBeforeFirework = false;

    // The damage that the source takes after all blocks were reached; 0 for none.
    int32_t damageSelfAtEnd = 0;
    // The sorting layer in which reached blocks are shown; 0 keeps their own.
    int32_t targetSortingLayer = 0;
    Ref<EffectorBlockCustomDefinition> blockCustomDefinition;

    static void Describe(TypeDescription<ColorEffectorDefinition> type);

protected:
    void Start(EffectorEnumerator &enumerator, const EffectorCall &call) const override;
    bool InternalAdvance(EffectorEnumerator &enumerator) const override;

private:
    struct Target {
        BlockModel &block;
        // How many blocks were reached before this one, and how many colours come before its own.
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
