#pragma once

#include "Hostside/Scene/Component.h"
#include "SecondEngine/Core/BoardSpace.h"
#include "SecondEngine/Core/Tick.h"

namespace PuzzleGame {

class BoardSimulator;

// How the simulator calls the components that it lists, in the order of that list.

class IInitialSetup {
public:
    virtual ~IInitialSetup() = default;
    // A load begins: there are neither cells nor blocks yet.
    virtual void InitialSetup() = 0;
};

class IFinalSetup {
public:
    virtual ~IFinalSetup() = default;
    // The board stands.
    virtual void FinalSetup() = 0;
};

class ITicker {
public:
    virtual ~ITicker() = default;
    // Once in each tick, while the component is active and enabled.
    virtual void Tick(const PuzzleGame::Tick &tick) = 0;
};

// Whatever a simulator can list: rules, detectors of input, recorders. It takes part through the interfaces above.
// Designers list a scene object; the first of these on it counts, so each has an object of its own.
class SimulatedComponent : public Component {
public:
    // The board that it belongs to. One that names none belongs to that which lists it.
    BoardSimulator &Simulator() const { return *boardSimulator; }
    void SetSimulator(BoardSimulator &simulator);

    static void Describe(TypeDescription<SimulatedComponent> type);

protected:
    SimulatedComponent() = default;

    // For another rule that this one needs: where files name none, it is the first of its class on the board, or none.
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
