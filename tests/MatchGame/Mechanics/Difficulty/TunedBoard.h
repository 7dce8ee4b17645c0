#pragma once

#include "MatchGame/TestBoard.h"

#include "MatchGame/Mechanics/Difficulty/DifficultyInterfaces.h"
#include "MatchGame/Mechanics/Refill/Populate.h"

#include <gtest/gtest.h>

namespace MatchGame {

// A board that refills but never matches, so that the effect of tuning on new blocks stays visible. Added mechanics may
// prepare the board at the start, and choose the blocks that spawn.
struct TunedBoardTest : testing::Test, BoardServices {
    struct ControllerSettings : MechanicSettings {
        double output = 0;
    };
    struct Controller : MechanicOf<ControllerSettings>, IDifficultyController {
        using MechanicOf::MechanicOf;
        double PID() const override { return settings.output; }
        bool Apply(Queue &) override { return false; }
    };

    TunedBoardTest() {
        test.init.services = this;
        test.rules.finalizeMechanicDefinition = test.rules.spawnOverrideMechanicDefinition = &step;
        Add<Populate>();
    }
    const std::shared_ptr<const BoardConfiguration> &Configuration() const override { return configuration; }
    TuningCooldowns *Cooldowns() const override { return &cooldowns; }

    template <typename M>
    typename M::Settings &Add() {
        auto &definition = test.DefineMechanic<M>("Mechanic" + std::to_string(step.definitions.size()));
        step.definitions.push_back(&definition);
        return definition.prototype;
    }
    template <typename Record>
    Record &Tune() {
        return static_cast<Record &>(*test.init.tuningData.emplace_back(std::make_shared<Record>()));
    }
    template <typename M>
    M &The() const {
        return *test.simulator->GetMechanic<M>();
    }
    void Start(std::vector<std::string> rows, int32_t seed = 1) {
        test.Start(std::move(rows), seed);
        test.simulator->Finalize();
    }
    // Empties the last cells of the top row, refills them with this many moves left, and returns the board.
    std::string Refill(int32_t movesLeft, int cells = 1, Simulator *simulator = nullptr) {
        simulator = simulator ? simulator : test.simulator.get();
        const Vector3Int size = simulator->Board().Size();
        for (int x = size.x - cells; x < size.x; x++)
            simulator->Board().SetBlockModel({x, size.y - 1, 0}, nullptr);
        simulator->SetCurrentMoveCount(movesLeft);
        simulator->Resolve("Test");
        return test.RowsOf(simulator->Board());
    }
    int32_t &GoalCount(size_t index = 0) const { return test.simulator->GetBlockGoalSet()->Goals()[index].count; }

    TestBoard test;
    MechanicListDefinitionOf<MechanicList> &step = test.AddList("Step", {});
    std::shared_ptr<const BoardConfiguration> configuration = std::make_shared<BoardConfiguration>();
    mutable TuningCooldowns cooldowns;
};

}
