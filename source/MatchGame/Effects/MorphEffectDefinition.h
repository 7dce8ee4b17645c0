#pragma once

#include "MatchGame/Effects/BreakEffectDefinition.h"

namespace MatchGame {

class EffectorControllerDefinition;

// Turns the block into one of another kind.
class MorphEffectDefinition : public EffectDefinition {
public:
    using BlockDefinitions = std::vector<Ref<BlockDefinition>>;

    // Other kinds for one way of playing.
    struct GameModeFilter {
        std::string gameMode;
        BlockDefinitions blocks;
        BlockDefinitions tappableBlocks;
        static void Describe(TypeDescription<GameModeFilter> type);
    };

    // One of these by chance. There are others for boards on which specials are tapped, and for some combos.
    BlockDefinitions blockDefinitions;
    BlockDefinitions tappableBlockDefinitions;
    BlockDefinitions altBlockDefinitions;
    BlockDefinitions altTappableBlockDefinitions;
    std::vector<GameModeFilter> gameModeFilter;
    // The block must have all of them.
    std::vector<Properties::Key> filterProperties;
    // The variant of the new block: this one, one by chance, or that of the old block.
    int32_t overrideVariantIndex = -1;
    bool randomColor = false;
    bool resetHp = false;
    bool keepContainedBlocks = false;
    // The new block can't be hit at once.
    bool protectBlock = true;
    // It breaks on the next pass, alone or together with others.
    bool deferredBreak = false;
    bool breakInParallel = false;
    // A block that carries one of these is hit with the effect instead, if it outlasts that.
    std::vector<Ref<VariantDefinition>> breakModifiersFirst;
    Ref<BreakEffectDefinition> breakModifierEffect;

    Ref<Norvex::View> effectView;
    Ref<EffectorControllerDefinition> effectorControllerOldBlock;
    // By the variant of the new block, else the same for all.
    std::vector<Ref<Norvex::AnimatorViewParameter>> animOutByIndex;
    std::vector<Ref<Norvex::AnimatorViewParameter>> animInByIndex;
    Ref<Norvex::AnimatorViewParameter> animOut;
    Ref<Norvex::AnimatorViewParameter> animIn;
    int32_t addScore = 0;
    bool addScoreVisualOnly = false;
    bool waitForAnimComplete = false;
    bool allowPreProcessing = false;
    Ref<Norvex::VibrationDefinition> morphVibration;
    // -1 plays none.
    int32_t soundIndex = -1;

    bool Apply(Simulator &simulator, const Vector3Int &cubeKey, Queue &queue, const EffectCall &call) const override;
    // The kinds in force, before those of a way of playing. The context is that of a combo, if any.
    const BlockDefinitions &SelectedBlockDefs(const Simulator &simulator, const MorphEffectContext *context) const;
    static void Describe(TypeDescription<MorphEffectDefinition> type);

private:
    const BlockDefinitions &Candidates(const Simulator &simulator, const MorphEffectContext *context) const;
    bool BreaksModifierFirst(const BlockModel &block) const;
    void AnnounceMorph(Simulator &simulator, BlockModel &block, int32_t damage, Queue &queue,
                       const EffectCall &call) const;
    int32_t ChooseVariant(const BlockModel &block, BoardModel &board) const;
    BlockModel &Replace(BlockModel &block, const Vector3Int &cubeKey, const BlockDefinition &kind, int32_t variant,
                        Simulator &simulator) const;
    void Show(Simulator &simulator, const BlockModel &oldBlock, const BlockModel &newBlock, int32_t variant,
              Queue &queue, const EffectCall &call) const;
};

}
