#pragma once

#include "MatchGame/Mechanics/MechanicConfigs.h"
#include "MatchGame/Mechanics/Movers/MoverBoard.h"

namespace MatchGame {

// A board for one mechanic that reacts to hits.
template <typename M>
struct SpawnerBoard : MoverBoard<M> {
    using Field = BlockDataField::Key;

    SpawnerBoard() { this->rules.finalizeMechanicDefinition = this->rules.mechanics[0]; }

    // Hits a block, and returns whether it lost a layer. The block is protected from further hits until the next Step,
    // which ends the turn. Right after a hit, Written() returns its commands.
    bool Hit(int x, int y, BreakContext context = {}) {
        this->shown = &this->simulator->RecordingQueue();
        this->simulator->StartResolve("Hit", *this->shown);
        context.target = this->At(x, y);
        return this->simulator->TryBreakBlock(context, 0, *this->shown);
    }
    void Finalize() { this->simulator->Finalize(this->shown = &this->simulator->RecordingQueue()); }
    int32_t GoalLeft() const { return this->simulator->GetBlockGoalSet()->TotalGoalCount(); }

    // Makes a factory that creates these blocks again and again.
    BlockModelFactoryDefinition &DefineFactory(std::string_view letters) {
        auto &sequence = this->template Make<BlockModelFactoryDefinitionOf<SequenceBlockModelFactory>>("Factory");
        sequence.prototype.repeat = true;
        for (char letter : letters)
            sequence.prototype.blocks.push_back(this->Legend(letter));
        return sequence;
    }
    // Sets the blocks that a spawner with the FactoryId 0 creates, again and again.
    void SetFactory(std::string_view letters) {
        this->template Configure<FactoriesConfigDefinition>().factories = {&DefineFactory(letters)};
    }
    // Makes hits on this kind inform the mechanics without breaking the block.
    void LeaveStanding(BlockDefinition &kind) {
        kind.breakAction = &this->template Make<InvokeEventOnlyBreakActionDefinition>("Tell");
    }
};

}
