#pragma once

#include "MatchGame/Board/BoardModel.h"
#include "MatchGame/Effects/EffectDefinition.h"

// Effects that change a block and leave it where it is.
namespace MatchGame {

// Gives the block another colour: that of the broken block, one that depends on its current colour, or a random one.
// Blocks that are changed together all get the colour that was chosen for the first.
class ChangeColorEffectDefinition : public EffectDefinition {
public:
    struct VariantChangeData {
        int32_t fromVariantIndex = 0;
        int32_t toVariantIndex = 0;
        static void Describe(TypeDescription<VariantChangeData> type);
    };

    // The block must have all of these properties.
    std::vector<Properties::Key> filterProperties;
    std::vector<VariantChangeData> changeData;
    Ref<Norvex::View> effectView;
    Ref<Norvex::AnimatorViewParameter> animOut;
    Ref<Norvex::AnimatorViewParameter> animIn;
    bool useTargetColor = false;
    // Whether each block gets a colour of its own.
    bool resetColorEveryApply = false;
    bool waitForAnimComplete = false;

    bool Apply(Simulator &simulator, const Vector3Int &cubeKey, Queue &queue, const EffectCall &call) const override;
    static void Describe(TypeDescription<ChangeColorEffectDefinition> type);

private:
    int32_t ChooseColor(const BlockModel &block, BoardModel &board, const BreakContext *context) const;
};

class AddHpEffectDefinition : public EffectDefinition {
public:
    std::vector<Ref<BlockDefinition>> targets;
    std::vector<Properties::Key> filterProperties;
    Ref<Norvex::View> effectView;
    int32_t hp = 1;

    bool Apply(Simulator &simulator, const Vector3Int &cubeKey, Queue &queue, const EffectCall &call) const override;
    static void Describe(TypeDescription<AddHpEffectDefinition> type);
};

// Puts a modifier on a block that has none.
class AddModifierEffectDefinition : public EffectDefinition {
public:
    ModifierData modifierData;
    std::vector<Properties::Key> filterProperties;
    // If true, only the block's own properties are checked, not those of modifiers on it.
    bool checkPropertiesOnBlockName = false;
    Ref<Norvex::View> effectView;
    Ref<Norvex::AnimatorViewParameter> animOut;
    Ref<Norvex::AnimatorViewParameter> animIn;
    bool waitForAnimComplete = false;
    // -1 plays none.
    int32_t morphSound = -1;

    bool Apply(Simulator &simulator, const Vector3Int &cubeKey, Queue &queue, const EffectCall &call) const override;
    static void Describe(TypeDescription<AddModifierEffectDefinition> type);
};

// Plays one of several animations on the block.
class AnimateBlockEffectDefinition : public EffectDefinition {
public:
    Properties::Key propertyCheck = Properties::Key::None;
    bool allowInterceptDepth = false;
    bool waitForAnimComplete = false;
    std::vector<Ref<Norvex::AnimatorViewParameter>> triggers;

    bool Apply(Simulator &simulator, const Vector3Int &cubeKey, Queue &queue, const EffectCall &call) const override;
    static void Describe(TypeDescription<AnimateBlockEffectDefinition> type);
};

}
