#pragma once

#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

class AddModifierEffectDefinition;
class Liquid;

struct SpreaderPriority {
    Ref<BlockDefinition> block;
    // Higher is preferred; a kind that isn't listed has 0.
    int32_t priority = 0;
    static void Describe(TypeDescription<SpreaderPriority> type);
};

struct SpreaderSettings : MechanicSettings {
    // What spreads is either spreaderBlock, which replaces its neighbour, or spreaderModifier, which addModifierEffect
    // puts on the neighbour.
    Ref<BlockDefinition> spreaderBlock;
    Ref<VariantDefinition> spreaderModifier;
    Ref<AddModifierEffectDefinition> addModifierEffect;
    // How a new block appears.
    Ref<Norvex::AnimatorViewParameter> anim;

    std::vector<SpreaderPriority> priorities;
    // Kinds of blocks that the spreader always grows into, and those that it never does. Others need the property
    // BreakNeighbors.
    std::vector<Ref<BlockDefinition>> enabledList;
    std::vector<Ref<BlockDefinition>> disabledList;
    bool doNotSpreadInLiquid = false;
    static void Describe(TypeDescription<SpreaderSettings> type);
};

struct SpreaderState {
    // Whether a block of the spreader was hit since the last step.
    bool hasBroken = false;
};

// A blocker that grows into one neighbouring cell at each step, unless one of its blocks was hit since the last step.
class Spreader final : public MechanicOf<SpreaderSettings, SpreaderState>, public Mechanic::IBreakBlockObserver {
public:
    using MechanicOf::MechanicOf;

    void Initialize() override { isEnabled = IsBlockSpreader() || IsModifierSpreader(); }
    bool Apply(Queue &queue) override;
    void OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) override;

    bool IsBlockSpreader() const { return settings.spreaderBlock && !settings.spreaderModifier; }
    bool IsModifierSpreader() const {
        return !settings.spreaderBlock && settings.spreaderModifier && settings.addModifierEffect;
    }

private:
    bool IsSpreader(const BlockModel &block) const;
    bool SpawnSpreader(BlockModel &spreader, Queue &queue);
    bool IsValidTarget(BlockModel &block) const;
    int32_t PriorityOf(const BlockModel &block) const;

    // The liquid of this simulator, looked up when it is first needed.
    std::optional<const Liquid *> liquidMechanic;
    Blocks activeSpreaders;
    Blocks candidates;
};

}
