#pragma once

#include "BoardPowers/Communicators/IPowersBoardCommunicator.h"
#include "BoardPowers/PowerDefinition.h"

namespace BoardPowers {

// A power in a level: its modules, and the tree of actions that decides what it does. It is activated once.
class BoardPower final : public Target, public IActionablePower, public Norvex::ModuleOwner<IActionablePower> {
public:
    // The supply may be none.
    BoardPower(const PowerDefinition &definition, ISupply *supply, IActionablePowerManager &manager);
    ~BoardPower() override;

    const std::string &Name() const override { return definition.Name(); }
    ISupply *Supply() const override { return supply; }
    IActionablePowerManager &Manager() const override { return manager; }
    IPowersBoardCommunicator *PowersBoardCommunicator() const override { return board.get(); }
    const PowerModules &Modules() const override { return *this; }
    Norvex::View *GetActiveView(const PowerViewId &viewId) const override;
    bool IsGroup(const PowerGroupId &id) const override;

    // The callback comes when the tree is over; not after a Deactivate.
    void Activate(std::shared_ptr<IPowersBoardCommunicator> newBoard, const Action &onComplete);
    void Deactivate();
    void End() override;

private:
    void AttachAllowed(const std::vector<Ref<PowerModuleDefinition>> &definitions);
    void OnActionComplete(IPowerAction &completed);
    // Whatever its tree has left undone.
    void GiveBackInput();
    void CleanUp();

    const PowerDefinition &definition;
    ISupply *const supply;
    IActionablePowerManager &manager;
    const std::unique_ptr<IPowerAction> action;
    std::shared_ptr<IPowersBoardCommunicator> board;
    Norvex::OneShotAction<> onComplete;
    // Modules that are over may still be at work.
    std::vector<Entry> detachedModules;
};

}
