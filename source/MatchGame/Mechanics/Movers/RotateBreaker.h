#pragma once

#include "MatchGame/Levels/AbstractsConfig.h"
#include "MatchGame/Mechanics/Mechanic.h"

namespace MatchGame {

// Sequences of directions in which a board's rotate breakers turn. A block chooses one by its SequenceId.
class RotateBreakerConfigDefinition : public AbstractMechanicsConfigDefinition {
public:
    struct Sequence {
        // Only for designers.
        std::string name;
        std::vector<Directions::Key> sequence;
        static void Describe(TypeDescription<Sequence> type);
    };

    std::vector<Sequence> sequenceList;
    static void Describe(TypeDescription<RotateBreakerConfigDefinition> type);
};

struct RotateBreakerSettings : MechanicSettings {
    std::vector<Ref<BlockDefinition>> rotateBreakers;
    // For blocks that the board has no sequence for.
    std::vector<Directions::Key> defaultSequence;
    static void Describe(TypeDescription<RotateBreakerSettings> type);
};

struct RotateBreakerState {
    const RotateBreakerConfigDefinition *config = nullptr;
};

// Turns blocks to the next direction of their sequence. Their variant has an entry for each direction, with the look
// and the effector that belong to it.
class RotateBreaker final : public MechanicOf<RotateBreakerSettings, RotateBreakerState> {
public:
    using MechanicOf::MechanicOf;

    void Initialize() override { state.config = Board().TryGetDefinitionOfType<RotateBreakerConfigDefinition>(); }
    bool Apply(Queue &queue) override;

    static Directions::Key GetDirection(const BlockModel *block);

private:
    const std::vector<Directions::Key> &SequenceOf(const BlockModel &block) const;
    bool Rotate(BlockModel &block, Queue &queue) const;

    Blocks activeRotateBreakers;
};

}
