#pragma once

#include "MatchGame/Mechanics/MechanicList.h"

// Small mechanics that structure a turn.
namespace MatchGame {

// Announces that all that followed from a move is done.
class MoveComplete final : public MechanicOf<> {
public:
    using MechanicOf::MechanicOf;
    bool Apply(Queue &queue) override;
};

// Lets blocks whose BreakCadence is OncePerReduce be hit again.
class ReduceComplete final : public MechanicOf<> {
public:
    using MechanicOf::MechanicOf;
    bool Apply(Queue &queue) override;
};

// Advances the counter by which interval spawners release their blocks.
class SpawnInterval final : public MechanicOf<> {
public:
    using MechanicOf::MechanicOf;
    bool Apply(Queue &queue) override;
};

// Counts a cascade if a mechanic has asked for that with ShouldIncrementCascades.
class IncrementCascades final : public MechanicOf<> {
public:
    using MechanicOf::MechanicOf;
    bool Apply(Queue &queue) override;
};

// Runs its members once, at the start of a level and before anything is shown.
class ApplyAtStart final : public MechanicList {
public:
    using MechanicList::MechanicList;
    void Finalize(Queue &queue) override;
    bool Apply(Queue &queue) override { return false; }
};

// An unused placeholder: a mechanic that does nothing.
class PrezelMechanic final : public MechanicOf<>,
                             public Mechanic::IBreakBlockObserver,
                             public Mechanic::IDirtyBoardObserver {
public:
    using MechanicOf::MechanicOf;
    bool Apply(Queue &queue) override { return false; }
    void OnBreakBlock(BreakContext &context, uint32_t delay, Queue &queue) override {}
    void OnDirtyBoard() override {}
};

namespace Mechanics {

struct BreakBlockSettings : MechanicSettings {
    int32_t effectViewIndex = 0;
    int32_t damage = 0;
    static void Describe(TypeDescription<BreakBlockSettings> type);
};

// Breaks the block that was tapped.
class BreakBlock final : public MechanicOf<BreakBlockSettings>, public IInputHandler<Vector2Int> {
public:
    using MechanicOf::MechanicOf;
    bool Apply(Queue &queue) override;
};

}

}
