#pragma once

#include "MatchGame/Mechanics/Mechanic.h"
#include "MatchGame/Simulator/Input.h"

namespace MatchGame {

class BoardServices;
struct BoardConfiguration;

// All mechanics of one simulator, by the names of their definitions. They are notified of events in the order in which
// they were made.
class MechanicMap {
public:
    MechanicMap(Simulator &simulator, BoardModel &board) : simulator(simulator), board(board) {}
    // Removes all mechanics. New ones are made with this configuration.
    void Reset(std::shared_ptr<const BoardConfiguration> newConfiguration);

    // Finds the mechanic by the definition's name, or makes it.
    Mechanic &GetOrCreate(const MechanicDefinition &definition);
    // Makes a mechanic that belongs to the caller, not to this map. It isn't notified of events, and the caller has to
    // pass on calls such as Initialize and CopyState.
    std::unique_ptr<Mechanic> Create(const MechanicDefinition &definition);
    // Returns null for an unknown name.
    Mechanic *Find(NameId name) const;
    const std::vector<std::unique_ptr<Mechanic>> &Mechanics() const { return mechanics; }

    // Some definitions use this to choose the mechanic that they create.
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
    // Lets the mechanic read from the input, unless it takes another type of value.
    template <typename T>
    static void Bind(Mechanic &mechanic, InputOf<T> &input) {
        if (auto *handler = dynamic_cast<IInputHandler<T> *>(&mechanic))
            handler->input = &input;
    }
};

}
