#pragma once

#include "MatchGame/TestBoard.h"

#include <gtest/gtest.h>

namespace MatchGame {

// A board for one mechanic that moves blocks. The pieces at depth 0 are moved by blocks at depth 1. A wall, W, has
// three layers and can't be moved.
template <typename M>
struct MoverBoard : TestBoard {
    MoverBoard() {
        PropertyOf(Key::MovableObjectMovers).defaultValue = 1;
        PropertyOf(Key::InterceptDepth).defaultValue = -1;
    }

    M &Mover() const { return *simulator->GetMechanic<M>(); }

    // Applies the mechanic once, and returns whether it changed anything. Also checks that it does the same on a clone
    // that records no commands.
    bool Step() {
        const std::string before = Rows();
        const std::unique_ptr<Simulator> clone = simulator->Clone();
        const bool cloneChanged = ApplyOn(*clone, clone->CountingQueue());
        EXPECT_EQ(Rows(), before) << "The clone has touched its source";
        shown = &simulator->RecordingQueue();
        const bool changed = ApplyOn(*simulator, *shown);
        EXPECT_EQ(changed, cloneChanged);
        EXPECT_TRUE(clone->Board().Equals(Board())) << RowsOf(clone->Board()) << "\nin the clone, but\n" << Rows();
        return changed;
    }

    // The commands of a class from the last step.
    template <typename T>
    std::vector<const T *> Written(const Queue *queue = nullptr) const {
        std::vector<const T *> found;
        for (const Command *command : (queue ? queue : shown)->Commands()) {
            if (const auto *nested = dynamic_cast<const Queue *>(command))
                std::ranges::copy(Written<T>(nested), std::back_inserter(found));
            else if (const auto *wanted = dynamic_cast<const T *>(command))
                found.push_back(wanted);
        }
        return found;
    }

    // A kind of block without colours. Each of its variants has a letter.
    BlockDefinition &DefineVariants(const std::string &name, std::string_view letters) {
        BlockDefinition &kind = DefineBlock(letters[0], name);
        for (int32_t index = 1; index < std::ssize(letters); index++) {
            auto &variant = Make<VariantDefinition>(name + letters[index]);
            variant.index = index;
            variant.data.push_back({.hp = 1});
            kind.variants.push_back(&variant);
            AddToLegend(letters[index], kind, index);
        }
        return kind;
    }
    template <typename Config>
    Config &Configure() {
        Config &config = Make<Config>("Config");
        level.definitions.push_back(&config);
        return config;
    }

    typename M::Settings &settings = AddMechanic<M>("Mover");
    BlockDefinition &wall = DefineBlock('W', "Wall", {{Key::Breakable, 1}, {Key::MovableObjectMovers, 0}}, 3);
    BoardDepthId &pieces = DefineDepth(0);
    Queue *shown = nullptr;

private:
    static bool ApplyOn(Simulator &simulator, Queue &queue) {
        simulator.StartResolve("Test", queue);
        const bool changed = simulator.ResolveMechanic(queue, *simulator.GetMechanic<M>());
        simulator.EndResolve(queue);
        return changed;
    }
};

}
