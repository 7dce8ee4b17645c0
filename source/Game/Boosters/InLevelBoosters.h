#pragma once

#include "Game/Boosters/BoosterViews.h"
#include "MatchGame/Effects/ShapeEffectorDefinition.h"
#include "MatchGame/Mechanics/MechanicMap.h"

// The boosters that the player aims at the board during a level: mechanics that do nothing until he has chosen a
// target. They cost no move. The rest of the same turn resolves what they break or move.
namespace Tarrowby {

// --- What a booster can be aimed at ---

// Aims a booster at one block, which must have the property that propertyCheck names.
class BaseSingleTapInput : public MatchGame::InputOf<Vector2Int> {
public:
    Ref<MatchGame::BoardDepthId> depthId;
    MatchGame::Properties::Key propertyCheck = MatchGame::Properties::Key::BreakableBooster;
    // Whether to look for the target at another depth if the tile redirects hits there.
    bool checkInterceptor = true;

    bool IsValid(const std::vector<Vector2Int> &cells, const MatchGame::BoardModel &board) const override;
};
class PastryBagInput final : public BaseSingleTapInput {};
class RollingPinInput final : public BaseSingleTapInput {};
class WoodenSpoonInput final : public BaseSingleTapInput {};

// The target is two blocks that can be moved, anywhere on the board. The first block alone is valid, too, until the
// second one is chosen.
class OvenMittInput final : public MatchGame::InputOf<MatchGame::DualVector2> {
public:
    Ref<MatchGame::BoardDepthId> depthId;

    bool IsValid(const std::vector<Vector2Int> &cells, const MatchGame::BoardModel &board) const override;
};

template <typename I>
class BoosterInputDefinitionOf final : public MatchGame::InputDefinitionOf<I> {
public:
    Ref<MatchGame::BoardDepthId> depthId;

    std::unique_ptr<MatchGame::Input> CreateInput(const MatchGame::MechanicMap &mechanics) const override {
        std::unique_ptr<MatchGame::Input> input = MatchGame::InputDefinitionOf<I>::CreateInput(mechanics);
        static_cast<I &>(*input).depthId = depthId;
        return input;
    }
    static void Describe(TypeDescription<BoosterInputDefinitionOf> type) {
        type.template Base<MatchGame::InputDefinition>().template Field<&BoosterInputDefinitionOf::depthId>("depthId");
    }
};

// --- What a booster does ---

template <typename T>
class BoosterOf : public MatchGame::Mechanic, public MatchGame::IInputHandler<T> {
public:
    using Mechanic::Mechanic;

protected:
    // Takes the target that the player has chosen, if the board still accepts it.
    std::optional<T> TakeTarget();

    // What the booster is about to do, passed to every IBoosterObserver.
    BoosterContext context;

private:
    std::vector<Vector2Int> cells;
};

struct OvenMittSettings : MatchGame::MechanicSettings {
    // Read only for its swapTime: how long the mitt takes from one block to the other.
    Ref<OvenMittHandlerDefinition> ovenMittHandler;
    static void Describe(TypeDescription<OvenMittSettings> type);
};

// Two blocks change places. Nothing needs to match.
class OvenMitt final
    : public MatchGame::MechanicOf<OvenMittSettings, MatchGame::NoState, BoosterOf<MatchGame::DualVector2>> {
public:
    using MechanicOf::MechanicOf;
    bool Apply(MatchGame::Queue &queue) override;
};

// Goes along the chosen cell's whole row or column, from its first block to its last.
class LineBooster : public BoosterOf<Vector2Int> {
public:
    using BoosterOf::BoosterOf;

protected:
    struct Sweep {
        const MatchGame::EffectorDefinition *effector;
        // The step from one cell of the line to the next.
        Vector2Int direction;
        int32_t depthOffset;
        // Milliseconds from one block to the next.
        uint32_t perTargetDelay;
        // If true, the effect waits until the booster has been shown; otherwise both begin together.
        bool viewsComeFirst;
    };
    // Shows the booster, and hits the blocks of the line. Returns whether it had any effect.
    bool Apply(const Sweep &sweep, MatchGame::Queue &queue);

private:
    MatchGame::BlockModel *FindStart(const Sweep &sweep, const Vector2Int &tapped, Vector3Int &start) const;
    Vector3Int FindEnd(const Sweep &sweep, const Vector3Int &start) const;
    void ShowViews(const Sweep &sweep, const MatchGame::BlockModel &source, const Vector3Int &start,
                   const Vector3Int &end, MatchGame::Queue &queue) const;
    void FillContext(const Sweep &sweep, const Vector3Int &start, const Vector3Int &end);
};

struct RollingPinSettings : MatchGame::MechanicSettings {
    Ref<MatchGame::ShapeEffectorDefinition> effectorDefinition;
    int32_t depthOffset = 0;
    static void Describe(TypeDescription<RollingPinSettings> type);
};

// Rolls over a row.
class RollingPin final : public MatchGame::MechanicOf<RollingPinSettings, MatchGame::NoState, LineBooster> {
public:
    using MechanicOf::MechanicOf;
    bool Apply(MatchGame::Queue &queue) override;
};

struct PastryBagSettings : MatchGame::MechanicSettings {
    Ref<MatchGame::EffectorDefinition> effectorDefinition;
    int32_t depthOffset = 0;
    static void Describe(TypeDescription<PastryBagSettings> type);
};

// Goes up a column, and breaks the blocks once it has covered the whole column.
class PastryBag final : public MatchGame::MechanicOf<PastryBagSettings, MatchGame::NoState, LineBooster> {
public:
    using MechanicOf::MechanicOf;
    bool Apply(MatchGame::Queue &queue) override;
};

struct WoodenSpoonSettings : MatchGame::MechanicSettings {
    // Only the interval and the vibrations of this definition are used.
    Ref<MatchGame::ShapeEffectorDefinition> effectorDefinition;
    Ref<WoodenSpoonEffectorControllerDefinition> effectorViewDefinition;
    // What happens to the block, delayBreak milliseconds after the throw.
    Ref<MatchGame::EffectDefinition> effectDefinition;
    uint32_t delayBreak = 0;
    int32_t depthOffset = 0;
    static void Describe(TypeDescription<WoodenSpoonSettings> type);
};

// Hits a single block.
class WoodenSpoon final : public MatchGame::MechanicOf<WoodenSpoonSettings, MatchGame::NoState, BoosterOf<Vector2Int>> {
public:
    using MechanicOf::MechanicOf;
    bool Apply(MatchGame::Queue &queue) override;

private:
    void Hit(MatchGame::BlockModel &target, MatchGame::Queue &queue);
};

}
