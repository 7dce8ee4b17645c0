#pragma once

#include "BoardPowers/IPower.h"

#include "Engine/Services/FrameProxy.h"
#include "Foundation/Signal.h"
#include "MatchGame/Presentation/ILevelManager.h"

namespace Norvex {
class EventDefinition;
}

// Parts of the manager, which all powers share. They last as long as it does.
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

// Says whether a power may be used now. One that acts takes the input for itself.
class GameStateModule : public PowerManagerModule {
public:
    using PowerManagerModule::PowerManagerModule;

    virtual bool IsEndOfGame() const { return false; }
    virtual bool BlockAllInput() const { return blockAllInput; }
    virtual void SetBlockAllInput(bool block) { blockAllInput = block; }
    // While one has taken the input only that one, if it lets itself be used meanwhile.
    virtual bool IsInputValid(const IActionablePower *power) const;
    virtual bool IsPowerActive() const { return !modalPowers.empty(); }
    // Whether the board hears the player's finger, also that of a power which has taken the input.
    virtual bool IsBoardOpen() const { return true; }
    // Takes the input, or gives it back.
    virtual void ModalInput(const IActionablePower &power, bool modal, bool selfLockBypass);

    // What is asked after every turn. Here it belongs to the module, in the game to the level.
    virtual MatchGame::MoveCompleteHook &OnMoveComplete() { return onMoveComplete; }

    void Attach() override;
    void Detach() override;

protected:
    // Both at the start and at the end of a level: nobody has the input.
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

// Frames and routines for actions.
class UpdateModule final : public PowerManagerModule {
public:
    using PowerManagerModule::PowerManagerModule;

    // Made at the first use.
    Norvex::FrameProxy &Proxy();
    void Subscribe(const Norvex::IUpdater::Callback &onUpdate) { Proxy().Subscribe(onUpdate); }
    void Unsubscribe(const Norvex::IUpdater::Callback &onUpdate);
    const Routine &StartRoutine(const Routine &routine) { return Proxy().StartRoutine(routine); }

    void Detach() override;

private:
    Ref<Norvex::FrameProxy> proxy;
};

enum class PowerStatus : int32_t { None, Fired, Active };

// Uses powers for a player who is a program.
class SoakTesterModule final : public PowerManagerModule {
public:
    SoakTesterModule(std::string name, const Ref<Norvex::EventDefinition> &usePowerEvent)
        : PowerManagerModule(std::move(name)), usePowerEvent(usePowerEvent) {}

    // Fires the first power that is charged, unless one is acting already. The name is that of the power, or empty.
    PowerStatus UsePowerIfAble(std::string &usedPower);

private:
    const Ref<Norvex::EventDefinition> usePowerEvent;
};

class SoakTesterModuleDefinition final : public PowerManagerModuleDefinition {
public:
    std::shared_ptr<Norvex::IOwnedModule<IPowerManager>> Create() override;
    static void Describe(TypeDescription<SoakTesterModuleDefinition> type);

    // What a tap on the power raises.
    Ref<Norvex::EventDefinition> usePowerEvent;
};

}
