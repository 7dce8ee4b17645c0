#pragma once

#include "MatchGame/Mechanics/Mechanic.h"
#include "MatchGame/Simulator/Input.h"

namespace MatchGame {

class BoardServices;
struct BoardConfiguration;

// All mechanics of one simulator, by the names of their definitions. Their order, in which they came, is the order in
// which they observe.
class MechanicMap {
public:
    MechanicMap(Simulator &simulator, BoardModel &board) : simulator(simulator), board(board) {}
    // Without any mechanics. New ones are made as the configuration says.
    void Reset(std::shared_ptr<const BoardConfiguration> newConfiguration);

    // The one of that name, made where there is none yet.
    Mechanic &GetOrCreate(const MechanicDefinition &definition);
    // One that belongs to the caller alone, who also initialises it and copies its state. It observes nothing.
    std::unique_ptr<Mechanic> Create(const MechanicDefinition &definition);
    // None for an absent name.
    Mechanic *Find(NameId name) const;
    const std::vector<std::unique_ptr<Mechanic>> &Mechanics() const { return mechanics; }

    // For definitions that choose by it what to make.
    const std::shared_ptr<const BoardConfiguration> &Configuration() const { return configuration; }
    const BoardServices &Services() const;

private:
    Simulator &simulator;
    BoardModel &board;
    std::shared_ptr<const BoardConfiguration> configuration;
    std::vector<std::unique_ptr<Mechanic>> mechanics;
};

template <typename I>
class InputDefinitionOf : public InputDefinition {
public:
    std::unique_ptr<Input> CreateInput(const MechanicMap &mechanics) const override {
        auto input = std::make_unique<I>();
        for (const std::unique_ptr<Mechanic> &mechanic : mechanics.Mechanics()) {
            if (ContainsName(subscribers, mechanic->Name()))
                Bind(*mechanic, *input);
        }
        return input;
    }
    const Type &InputType() const override { return Type::Of<I>(); }
    static void Describe(TypeDescription<InputDefinitionOf> type) { type.template Base<InputDefinition>(); }

private:
    // A mechanic that takes another kind of value is passed over.
    template <typename T>
    static void Bind(Mechanic &mechanic, InputOf<T> &input) {
        if (auto *handler = dynamic_cast<IInputHandler<T> *>(&mechanic))
            handler->input = &input;
    }
};

}
