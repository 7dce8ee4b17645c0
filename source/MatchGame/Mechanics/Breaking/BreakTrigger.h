#pragma once

#include "MatchGame/Effects/EffectorDefinition.h"
#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

struct BreakTriggerSettings : MechanicSettings {
    // Kinds whose effector fires on every hit, not only on the last one.
    std::vector<Ref<BlockDefinition>> activateEveryBreak;
    // Kinds of blocks whose effector does all its steps at once, while the block breaks. Others do theirs later, one by
    // one.
    std::vector<Ref<BlockDefinition>> immediatelyProcessBlockBreakEffector;
    // Effectors whose view shows a copy of the broken block.
    std::vector<Ref<EffectorControllerDefinition>> passInBlockViewCopy;
    static void Describe(TypeDescription<BreakTriggerSettings> type);
};

struct BreakTriggerState {
    // An effector at work, with the break that set it off.
    struct Firing {
        EffectorEnumerator enumerator;
        BreakContext context;
        // The simulator's ResolveCount when the enumerator got its queue. Once the count has changed, the enumerator
        // needs a new queue.
        uint32_t resolveCount;
    };
    // The board owns the firings, and frees them when the next turn starts.
    std::vector<Firing *> enumerators;
    // Whether an effector has changed the board at once, without waiting for Apply().
    bool didChangeImmediately = false;

    void Visit(KeptBlocks &kept);
};

// Special blocks go off when they are broken: this fires the effector of each such block, and lets all running
// effectors take turns, a step each, until they are done.
class BreakTrigger final : public MechanicOf<BreakTriggerSettings, BreakTriggerState>,
                           public Mechanic::IBreakBlockObserver,
                           public Mechanic::IPostBreakBlockObserver {
public:
    using MechanicOf::MechanicOf;

    bool Apply(Queue &queue) override;
    void CopyState(const Mechanic &source) override;
    void Abandon() override { state = {}; }
    void OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) override;
    void OnPostBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) override;

private:
    bool Fires(const BreakContext &context) const;
    const EffectorDefinition *EffectorOf(const BlockModel &block) const;
    void Keep(const EffectorEnumerator &enumerator, const BreakContext &context);
    void ShowControllers(const EffectorDefinition &effector, const BreakContext &context, uint32_t delay,
                         Queue &queue) const;
};

}
