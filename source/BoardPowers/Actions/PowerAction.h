#pragma once

#include "BoardPowers/IPower.h"

#include "Engine/UI/Binding/OneShotAction.h"
#include "Foundation/Geometry.h"
#include "Hostside/Frames/Routine.h"

namespace MatchGame {
class BoardModel;
class Queue;
class Simulator;
}

namespace BoardPowers {

using GridKeys = std::vector<Vector2Int>;

// A node of the tree that a power runs. The whole tree is made with its power and ends with it; each node may be
// activated again and again.
class IPowerAction : public Target {
public:
    using CompletionCallback = Delegate<void(IPowerAction &)>;

    virtual const std::string &Name() const = 0;
    virtual bool IsActive() const = 0;
    // The callback comes once, perhaps before this returns. It may end the power, the level or this activation.
    virtual void Activate(IActionablePower &power, const CompletionCallback &onComplete) = 0;
    // Does on the board what was asked for with a PowerActionApplication, within a turn: whether anything changed.
    virtual bool Apply(const GridKeys &gridKeys, MatchGame::BoardModel &board, MatchGame::Simulator &simulator,
                       MatchGame::Queue &queue) = 0;
    // Stops it, and all below it, without the callback.
    virtual void Deactivate() = 0;
    // The same, also for those that rest: what they keep for their next run goes. They can still run again.
    virtual void Dispose() = 0;
};

// Actions never touch the board themselves. They leave this in the board's power input, and the next turn applies it.
struct PowerActionApplication {
    GridKeys gridKeys;
    Ref<IPowerAction> action;
};

// The designers' side of an action, which takes its name. It is shared and never changed.
class PowerActionDefinition : public Norvex::DataId {
public:
    // In seconds of game time, before each start.
    float startDelay = 0;

    virtual std::unique_ptr<IPowerAction> CreatePowerAction() const = 0;
    static void Describe(TypeDescription<PowerActionDefinition> type);
};

// The base of every action. One that works at once calls Complete at the end of Start, one that waits does so later:
//
//     struct ResetChargeActionDefinition final : PowerActionDefinition {
//         bool updateViews = true;
//         std::unique_ptr<IPowerAction> CreatePowerAction() const override;
//         static void Describe(TypeDescription<ResetChargeActionDefinition> type);
//     };
//     class ResetChargeAction final : public PowerActionOf<ResetChargeActionDefinition> {
//         using PowerActionOf::PowerActionOf;
//         void Start() override {
//             if (auto *charging = GetPowerModule<ChargingModule>())
//                 charging->Reset(definition.updateViews);
//             Complete();
//         }
//     };
//
// Nothing may be taken for granted after Complete: the power may be over, or this may be running again. The memory
// stays until the next level.
class PowerAction : public IPowerAction {
public:
    explicit PowerAction(const PowerActionDefinition &definition);

    const std::string &Name() const override { return name; }
    bool IsActive() const override { return isActive; }
    void Activate(IActionablePower &power, const CompletionCallback &onComplete) override;
    bool Apply(const GridKeys &, MatchGame::BoardModel &, MatchGame::Simulator &, MatchGame::Queue &) override {
        return true;
    }
    void Deactivate() override;
    void Dispose() override { PowerAction::Deactivate(); }

protected:
    virtual void Start() = 0;
    // It is over, one way or the other: whoever has subscribed to something unsubscribes.
    virtual void Stop() {}
    virtual void Complete();

    // Starts it later; false where that is to happen at once. Blind play never waits.
    bool TryDelay();
    // Differs for each activation.
    uint32_t Activation() const { return activation; }

    IActionablePower &Power() const { return *power; }
    IPowersBoardCommunicator *BoardCommunicator() const { return power ? power->PowersBoardCommunicator() : nullptr; }
    // Each may be none. A Get also finds subclasses, a TryGet only exactly this class.
    template <typename Module>
    Module *GetPowerModule() const {
        return power ? power->Modules().template GetModule<Module>() : nullptr;
    }
    template <typename Module>
    Module *TryGetPowerModule() const {
        return power ? power->Modules().template TryGetModule<Module>() : nullptr;
    }
    template <typename Module>
    Module *GetManagerModule() const {
        return power ? power->Manager().Modules().template GetModule<Module>() : nullptr;
    }
    template <typename Module>
    Module *TryGetManagerModule() const {
        return power ? power->Manager().Modules().template TryGetModule<Module>() : nullptr;
    }

private:
    static Routine StartDelayWait(Ref<PowerAction> action, uint32_t activation, float seconds);

    const std::string name;
    const float startDelay;
    IActionablePower *power = nullptr;
    Norvex::OneShotAction<IPowerAction &> onComplete;
    bool isActive = false;
    uint32_t activation = 0;
};

// With what its designers have set.
template <typename DefinitionType, typename Base = PowerAction>
class PowerActionOf : public Base {
public:
    explicit PowerActionOf(const DefinitionType &definition) : Base(definition), definition(definition) {}

protected:
    const DefinitionType &definition;
};

// The definition of an action without settings.
template <typename Action>
class PlainPowerActionDefinition final : public PowerActionDefinition {
public:
    std::unique_ptr<IPowerAction> CreatePowerAction() const override { return std::make_unique<Action>(*this); }
    static void Describe(TypeDescription<PlainPowerActionDefinition> type) {
        type.template Base<PowerActionDefinition>();
    }
};

}
