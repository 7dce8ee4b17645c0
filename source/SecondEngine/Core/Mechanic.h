#pragma once

#include "Hostside/Scene/Component.h"
#include "SecondEngine/Core/BoardSpace.h"
#include "SecondEngine/Core/Tick.h"

namespace PuzzleGame {

class BoardSimulator;

// The simulator calls its components through these interfaces, in the order of its list.

class IInitialSetup {
public:
    virtual ~IInitialSetup() = default;
    // Called when a load begins: there are neither cells nor blocks yet.
    virtual void InitialSetup() = 0;
};

class IFinalSetup {
public:
    virtual ~IFinalSetup() = default;
    // Called when all cells and blocks are on the board.
    virtual void FinalSetup() = 0;
};

class ITicker {
public:
    virtual ~ITicker() = default;
    // Called once in each tick, while the component is active and enabled.
    virtual void Tick(const PuzzleGame::Tick &tick) = 0;
};

// Base class of whatever a simulator can list: rules, detectors of input, recorders. They take part through the
// interfaces above. Designers list scene objects, and only the first such component of each object counts.
class SimulatedComponent : public Component {
public:
    // The board that the component belongs to. If files name none, it is the one that lists the component.
    BoardSimulator &Simulator() const { return *boardSimulator; }
    void SetSimulator(BoardSimulator &simulator);

    static void Describe(TypeDescription<SimulatedComponent> type);

protected:
    SimulatedComponent() = default;

    // Sets `rule` to the first of its class on the board, or to null. If a file has already named a rule, that one
    // stays.
    template <typename T>
    void FindRule(Ref<T> &rule) const;

private:
    friend BoardSimulator;

    Ref<BoardSimulator> boardSimulator;
};

// A rule of a board: matching, falling, goals.
//
//     class DestroyCellMechanic final : public Mechanic {
//     public:
//         void OnBlockBroken(const Block &block) { Simulator().RemoveCell(block.Cell()); }
//         static void Describe(TypeDescription<DestroyCellMechanic> type);
//     };
//
//     void DestroyCellMechanic::Describe(TypeDescription<DestroyCellMechanic> type) {
//         type.Base<Mechanic>().Mark(Handlers<&DestroyCellMechanic::OnBlockBroken>());
//     }
//     DESCRIBED_TYPE(DestroyCellMechanic, "PuzzleGame.DestroyCellMechanic")
class Mechanic : public SimulatedComponent {
public:
    const BoardSpace::Bounds &BoardBounds() const;

    static void Describe(TypeDescription<Mechanic> type);

protected:
    Mechanic() = default;
};

}
