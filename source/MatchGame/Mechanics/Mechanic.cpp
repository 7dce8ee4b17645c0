/*
 * Creates a simulator's mechanics, finds them by name, and keeps the blocks in their state usable
 * across turns and cloning. GetOrCreate has Create build a mechanic only if none has the
 * definition's name yet. KeptBlocks serves two purposes: without a source board it marks blocks in
 * memory, with one it adapts the references to the clone.
 */
#include "MatchGame/Mechanics/MechanicMap.h"

#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

void KeptBlocks::operator()(BlockList &list) {
    if (!source)
        return Same(list);
    for (BlockId &id : list) {
        const BlockModel *listed = board.Find(id);
        const BlockModel *onCell = listed ? board.TryGetBlockModel(listed->cubeKey) : nullptr;
        // The entry is emptied, not erased, so the list keeps its length and its readers must
        // expect empty ids.
        id = onCell ? onCell->Id() : BlockId();
    }
}

void KeptBlocks::Same(BlockId id) {
    BlockModel *block = source ? nullptr : board.Find(id);
    if (block)
        board.Memory().Mark(*block);
}

void KeptBlocks::Same(const BlockList &list) {
    for (BlockId id : list)
        Same(id);
}

void KeptBlocks::operator()(BreakContext &context) {
    if (source)
        return context.MoveTo(board, *source);
    if (context.target)
        board.Memory().Mark(*context.target);
    // Set even without a target. One context is enough to keep the whole turn's memory.
    keepsTurnData = true;
}

void KeptBlocks::operator()(std::vector<BreakContext> &contexts) {
    for (BreakContext &context : contexts)
        (*this)(context);
}

// Copies just the two flags that can change during play. The rest is set by the constructor and by
// MechanicMap::Create.
void Mechanic::CopyState(const Mechanic &source) {
    isEnabled = source.isEnabled;
    breakIfNoChanges = source.breakIfNoChanges;
}

Mechanic &MechanicMap::GetOrCreate(const MechanicDefinition &definition) {
    if (Mechanic *existing = Find(definition.Id()))
        return *existing;
    // Creating a list adds its members first, so they come before their list.
    std::unique_ptr<Mechanic> mechanic = Create(definition);
    return *mechanics.emplace_back(std::move(mechanic));
}

std::unique_ptr<Mechanic> MechanicMap::Create(const MechanicDefinition &definition) {
    std::unique_ptr<Mechanic> mechanic = definition.CreateMechanic(*this);
    // These are set after the constructor has run, so a constructor must not use the simulator,
    // board or name.
    mechanic->simulator = &simulator;
    mechanic->board = &board;
    mechanic->definition = &definition;
    mechanic->name = definition.Id();
    return mechanic;
}

Mechanic *MechanicMap::Find(NameId name) const {
    for (const std::unique_ptr<Mechanic> &mechanic : mechanics) {
        if (mechanic->Name() == name)
            return mechanic.get();
    }
    return nullptr;
}

void MechanicMap::Reset(std::shared_ptr<const BoardConfiguration> newConfiguration) {
    // Destroys the mechanics, so pointers from Find or GetOrCreate must not be used afterwards.
    mechanics.clear();
    configuration = std::move(newConfiguration);
}

const BoardServices &MechanicMap::Services() const { return simulator.Services(); }

void MechanicSettings::Describe(TypeDescription<MechanicSettings> type) {
    type.Fields<&MechanicSettings::isEnabled, &MechanicSettings::breakIfNoChanges, &MechanicSettings::depthId>();
}

void MechanicDefinition::Describe(TypeDescription<MechanicDefinition> type) {
    type.Base<NamedAsset>().Fields<&MechanicDefinition::description>();
}

}
