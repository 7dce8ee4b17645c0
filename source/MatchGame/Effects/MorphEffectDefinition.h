#pragma once

#include "MatchGame/Effects/BreakEffectDefinition.h"

namespace MatchGame {

class EffectorControllerDefinition;

// Turns the block into one of another kind.
class MorphEffectDefinition : public EffectDefinition {
public:
    using BlockDefinitions = std::vector<Ref<BlockDefinition>>;

    // What a block can turn into in one game mode, instead of the usual kinds.
    struct GameModeFilter {
        std::string gameMode;
        BlockDefinitions blocks;
        BlockDefinitions tappableBlocks;
        static void Describe(TypeDescription<GameModeFilter> type);
    };

    // The new block is a random one of these. Boards on which specials are tapped, and some combos, have their own
    // lists.
    BlockDefinitions blockDefinitions;
    BlockDefinitions tappableBlockDefinitions;
    BlockDefinitions altBlockDefinitions;
    BlockDefinitions altTappableBlockDefinitions;
    std::vector<GameModeFilter> gameModeFilter;
    // Only a block with all of these properties is changed.
    std::vector<Properties::Key> filterProperties;
    // The variant of the new block. With -1 it is that of the old block, or a random colour if randomColor is set.
    int32_t overrideVariantIndex = -1;
    bool randomColor = false;
    bool resetHp = false;
    bool keepContainedBlocks = false;
    // Whether the new block counts as already hit, so that it isn't hit again before its BreakCadence allows it.
    bool protectBlock = true;
    // Whether the match mechanic breaks the new block in its next pass. With breakInParallel, it then breaks together
    // with others.
    bool deferredBreak = false;
    bool breakInParallel = false;
    // A block with one of these modifiers is only hit with breakModifierEffect, and not changed. If that hit would
    // destroy all its modifiers, the block is changed instead.
    std::vector<Ref<VariantDefinition>> breakModifiersFirst;
    Ref<BreakEffectDefinition> breakModifierEffect;

    Ref<Norvex::View> effectView;
    Ref<EffectorControllerDefinition> effectorControllerOldBlock;
    // By the variant of the new block. Other variants use animOut and animIn.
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
    // Returns the kinds that the new block may be of, before gameModeFilter is applied. The context is that of a combo,
    // or null.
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
