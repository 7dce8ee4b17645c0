#pragma once

#include "BoardPowers/Communicators/IPowersBoardCommunicator.h"
#include "BoardPowers/PowerDefinition.h"

namespace BoardPowers {

// A power in a level: its modules, and the tree of actions that decides what it does. It is activated only once.
class BoardPower final : public Target, public IActionablePower, public Norvex::ModuleOwner<IActionablePower> {
public:
    // The supply may be null.
    BoardPower(const PowerDefinition &definition, ISupply *supply, IActionablePowerManager &manager);
    ~BoardPower() override;

    const std::string &Name() const override { return definition.Name(); }
    ISupply *Supply() const override { return supply; }
    IActionablePowerManager &Manager() const override { return manager; }
    IPowersBoardCommunicator *PowersBoardCommunicator() const override { return board.get(); }
    const PowerModules &Modules() const override { return *this; }
    Norvex::View *GetActiveView(const PowerViewId &viewId) const override;
    bool IsGroup(const PowerGroupId &id) const override;

    // Calls back when the tree has ended, but not after Deactivate.
    void Activate(std::shared_ptr<IPowersBoardCommunicator> newBoard, const Action &onComplete);
    void Deactivate();
    void End() override;

private:
    void AttachAllowed(const std::vector<Ref<PowerModuleDefinition>> &definitions);
    void OnActionComplete(IPowerAction &completed);
    // Lets the player use the other powers again, in case the tree hasn't.
    void GiveBackInput();
    void CleanUp();

    const PowerDefinition &definition;
    ISupply *const supply;
    IActionablePowerManager &manager;
    const std::unique_ptr<IPowerAction> action;
    std::shared_ptr<IPowersBoardCommunicator> board;
    Norvex::OneShotAction<> onComplete;
    // Removed modules, whose code may still be running.
    std::vector<Entry> detachedModules;
};

}
