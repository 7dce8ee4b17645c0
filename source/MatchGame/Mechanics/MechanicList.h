#pragma once

#include "MatchGame/Mechanics/MechanicMap.h"

namespace MatchGame {

struct MechanicListSettings : MechanicSettings {
    // Whether another pass follows a pass in which something has changed.
    bool looping = false;
    // Whether each member writes to a queue of its own. The queue of a member that has changed nothing is dropped,
    // unless that member was the last to run.
    bool useSeparateCommandQueues = false;
    // Whether the turn pauses between two passes, so that the presentation can catch up.
    bool breakProcessingAfterIteration = false;
    static void Describe(TypeDescription<MechanicListSettings> type);
};

struct MechanicListState {
    // Whether a run through the members is unfinished. After a pause of the turn, it goes on at mechanicIndex.
    bool processing = false;
    int32_t mechanicIndex = 0;
    int32_t loopCount = 0;
    bool didChangeOnIteration = false;
    bool didChange = false;
};

// Runs its members in order as one mechanic, and again as long as something changes.
class MechanicList : public MechanicOf<MechanicListSettings, MechanicListState> {
public:
    static constexpr int32_t MAX_LOOPS = 100;

    using MechanicOf::MechanicOf;

    // Adds the members in order, without null ones. A mechanic may be a member of several lists.
    void Fill(const std::vector<Ref<MechanicDefinition>> &definitions, MechanicMap &map);
    const std::vector<Mechanic *> &Members() const { return mechanics; }

    void Finalize(Queue &queue) override;
    void FinalizeVisual(Queue &queue) override;
    bool Apply(Queue &queue) override;
    BlockModel *TrySpawnBlock(TileModel &tile, int distance) override;
    BlockModel *TryReplaceSpawnBlock(BlockModel &block, Queue &queue) override;
    void Abandon() override { state = {}; }

protected:
    // ShouldApply tells whether the members may run now, and DoApply is called before they begin. When they go on after
    // a pause of the turn, neither is called.
    virtual bool ShouldApply() { return true; }
    virtual void DoApply() {}

private:
    friend class MechanicSwitchListDefinition;

    // Whether all members write to one queue, which is passed on in the end. Otherwise each has its own.
    bool SharesQueue() const { return !settings.useSeparateCommandQueues || groupsBatches; }
    bool ApplyMember(Mechanic &member, Queue &queue, Queue *&current);
    void HandOver(Queue &queue, Queue *&current);
    void OnPassEnd();
    void StopRunaway();

    std::vector<Mechanic *> mechanics;
    // Whether batches of commands are played side by side if they touch different cells.
    bool groupsBatches = false;
};

// The asset that creates a List: a MechanicList, or an object of a derived class.
template <typename List>
class MechanicListDefinitionOf : public MechanicDefinition {
public:
    std::vector<Ref<MechanicDefinition>> definitions;
    typename List::Settings prototype;

    std::unique_ptr<Mechanic> CreateMechanic(MechanicMap &mechanics) const override {
        auto list = std::make_unique<List>(prototype);
        list->Fill(definitions, mechanics);
        return list;
    }
    static void Describe(TypeDescription<MechanicListDefinitionOf> type) {
        type.template Base<MechanicDefinition>()
            .template Field<&MechanicListDefinitionOf::definitions>("definitions")
            .template Field<&MechanicListDefinitionOf::prototype>("prototype");
    }
};

// A list with two sets of members. With enableInnerMatchListCommandBatch on, it runs switchedDefinitions, whose batches
// of commands can be played side by side; otherwise definitions.
class MechanicSwitchListDefinition : public MechanicDefinition {
public:
    std::vector<Ref<MechanicDefinition>> definitions;
    std::vector<Ref<MechanicDefinition>> switchedDefinitions;
    MechanicListSettings prototype;

    std::unique_ptr<Mechanic> CreateMechanic(MechanicMap &mechanics) const override;
    static void Describe(TypeDescription<MechanicSwitchListDefinition> type);
};

}
