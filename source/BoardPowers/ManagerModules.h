#pragma once

#include "BoardPowers/IPower.h"

#include "Engine/Services/FrameProxy.h"
#include "Foundation/Signal.h"
#include "MatchGame/Presentation/ILevelManager.h"

namespace Norvex {
class EventDefinition;
}

// Modules of the power manager, which all powers share. They exist as long as the manager.
namespace BoardPowers {

class PowerManagerModule : public Target, public Norvex::IOwnedModule<IPowerManager> {
public:
    explicit PowerManagerModule(std::string name) : name(std::move(name)) {}

    const std::string &Name() const { return name; }
    IPowerManager *Owner() const override { return owner; }
    void SetOwner(IPowerManager *newOwner) override { owner = newOwner; }
    void Attach() override {}
    void Detach() override {}

private:
    const std::string name;
    IPowerManager *owner = nullptr;
};

class PowerManagerModuleDefinition : public Norvex::ModuleDefinition<IPowerManager> {
public:
    static void Describe(TypeDescription<PowerManagerModuleDefinition> type);
};

template <typename Module>
class PlainPowerManagerModuleDefinition final : public PowerManagerModuleDefinition {
public:
    std::shared_ptr<Norvex::IOwnedModule<IPowerManager>> Create() override { return std::make_shared<Module>(Name()); }
    static void Describe(TypeDescription<PlainPowerManagerModuleDefinition> type) {
        type.template Base<PowerManagerModuleDefinition>();
    }
};

// Decides whether the player may use a power now. A power that acts can block the others.
class GameStateModule : public PowerManagerModule {
public:
    using PowerManagerModule::PowerManagerModule;

    virtual bool IsEndOfGame() const { return false; }
    virtual bool BlockAllInput() const { return blockAllInput; }
    virtual void SetBlockAllInput(bool block) { blockAllInput = block; }
    // While one power blocks the others, only that power can be used, and only if it allows this.
    virtual bool IsInputValid(const IActionablePower *power) const;
    virtual bool IsPowerActive() const { return !modalPowers.empty(); }
    // Whether the player may act on the board, be it for a move or for an active power.
    virtual bool IsBoardOpen() const { return true; }
    // Blocks all other powers while this one acts, or frees them again.
    virtual void ModalInput(const IActionablePower &power, bool modal, bool selfLockBypass);

    // Handlers that are called after every turn. In the game, these are the handlers of ILevelManager.
    virtual MatchGame::MoveCompleteHook &OnMoveComplete() { return onMoveComplete; }

    void Attach() override;
    void Detach() override;

protected:
    // Called at the start and at the end of a level. Lets the player use every power again.
    virtual void OnPowersActivated();
    virtual void OnPowersDeactivated() { OnPowersActivated(); }
    void ForgetModalPowers() { modalPowers.clear(); }

private:
    struct ModalPower {
        const IActionablePower *power;
        bool selfLockBypass;
    };

    std::vector<ModalPower> modalPowers;
    bool blockAllInput = false;
    MatchGame::MoveCompleteHook onMoveComplete;
};

// Calls its subscribers in every frame, and runs coroutines.
class UpdateModule final : public PowerManagerModule {
public:
    using PowerManagerModule::PowerManagerModule;

    // Created at the first use.
    Norvex::FrameProxy &Proxy();
    void Subscribe(const Norvex::IUpdater::Callback &onUpdate) { Proxy().Subscribe(onUpdate); }
    void Unsubscribe(const Norvex::IUpdater::Callback &onUpdate);
    const Routine &StartRoutine(const Routine &routine) { return Proxy().StartRoutine(routine); }

    void Detach() override;

private:
    Ref<Norvex::FrameProxy> proxy;
};

enum class PowerStatus : int32_t { None, Fired, Active };

// Uses powers in automatic tests, without a player.
class SoakTesterModule final : public PowerManagerModule {
public:
    SoakTesterModule(std::string name, const Ref<Norvex::EventDefinition> &usePowerEvent)
        : PowerManagerModule(std::move(name)), usePowerEvent(usePowerEvent) {}

    // Uses the first charged power, unless one is acting already. usedPower gets its name, or stays empty.
    PowerStatus UsePowerIfAble(std::string &usedPower);

private:
    const Ref<Norvex::EventDefinition> usePowerEvent;
};

class SoakTesterModuleDefinition final : public PowerManagerModuleDefinition {
public:
    std::shared_ptr<Norvex::IOwnedModule<IPowerManager>> Create() override;
    static void Describe(TypeDescription<SoakTesterModuleDefinition> type);

    // The event that a tap on the power raises.
    Ref<Norvex::EventDefinition> usePowerEvent;
};

}
