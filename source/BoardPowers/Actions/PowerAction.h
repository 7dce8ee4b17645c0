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

// A node of the tree that a power runs. The whole tree is created and destroyed with its power. Each node can be
// activated several times.
class IPowerAction : public Target {
public:
    using CompletionCallback = Delegate<void(IPowerAction &)>;

    virtual const std::string &Name() const = 0;
    virtual bool IsActive() const = 0;
    // Starts the action. The callback is called once, perhaps before this function returns, and may end the power, the
    // level or this activation.
    virtual void Activate(IActionablePower &power, const CompletionCallback &onComplete) = 0;
    // Changes the board within a turn, after a PowerActionApplication has asked for it. Returns whether anything has
    // changed.
    virtual bool Apply(const GridKeys &gridKeys, MatchGame::BoardModel &board, MatchGame::Simulator &simulator,
                       MatchGame::Queue &queue) = 0;
    // Stops the action and all below it, without the callback.
    virtual void Deactivate() = 0;
    // Like Deactivate, but also deletes what the action keeps for its next start, even if it isn't active. It can still
    // be started again.
    virtual void Dispose() = 0;
};

// Asks for an action to be applied. Actions never change the board themselves: they add this to the board's power
// input, and the next turn applies it.
struct PowerActionApplication {
    GridKeys gridKeys;
    Ref<IPowerAction> action;
};

// The asset of an action, which is shared and never changed. Its name is the action's name, too.
class PowerActionDefinition : public Norvex::DataId {
public:
    // In seconds of game time, before each start.
    float startDelay = 0;

    virtual std::unique_ptr<IPowerAction> CreatePowerAction() const = 0;
    static void Describe(TypeDescription<PowerActionDefinition> type);
};

// The base of every action. An action that completes at once calls Complete at the end of Start; one that waits calls
// it later:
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
// After Complete the power may have ended, or this action may be running again. The object itself exists until the next
// level.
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
    // Called when the action completes or is stopped. Must unsubscribe from everything that Start has subscribed to.
    virtual void Stop() {}
    virtual void Complete();

    // Calls Start after the action's delay. If there is none, or the board has no views, returns false instead, and the
    // caller must call Start.
    bool TryDelay();
    // A number that is different for each activation.
    uint32_t Activation() const { return activation; }

    IActionablePower &Power() const { return *power; }
    IPowersBoardCommunicator *BoardCommunicator() const { return power ? power->PowersBoardCommunicator() : nullptr; }
    // Return null if there is no such module. Get also finds subclasses, TryGet only exactly this class.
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

// The base of actions with settings from designers.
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
