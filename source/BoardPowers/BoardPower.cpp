/*
 * Runs one power: it attaches the modules, starts the action and cleans up when that ends. A power
 * ends in three ways: the action completes, End stops it early, or Deactivate drops it silently.
 * The first two give back the input and invoke the callback after CleanUp.
 */
#include "BoardPowers/BoardPower.h"

#include "BoardPowers/ManagerModules.h"
#include "BoardPowers/Modules/SupplyModule.h"
#include "BoardPowers/Modules/ViewsModule.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"

namespace BoardPowers {

// The definition must have an action, as it is used without a check; supply may be null.
BoardPower::BoardPower(const PowerDefinition &definition, ISupply *supply, IActionablePowerManager &manager)
    : definition(definition), supply(supply), manager(manager), action(definition.action->CreatePowerAction()) {}

BoardPower::~BoardPower() { Deactivate(); }

Norvex::View *BoardPower::GetActiveView(const PowerViewId &viewId) const {
    const auto *views = GetModule<ViewsModule>();
    return views ? views->GetActiveView(viewId) : nullptr;
}

bool BoardPower::IsGroup(const PowerGroupId &id) const {
    // Groups match by name, so different objects with the same name count as one group.
    return std::ranges::any_of(definition.groups, [&](const auto &group) { return group->Name() == id.Name(); });
}

void BoardPower::Activate(std::shared_ptr<IPowersBoardCommunicator> newBoard, const Action &callback) {
    // The board comes first, because AttachAllowed reads its mode.
    board = std::move(newBoard);
    onComplete.Set(callback);
    if (supply)
        AttachModule(std::make_shared<SupplyModule>("SupplyModule"));
    AttachAllowed(definition.modules);
    if (board && supply && supply->SupplyDefinition()) {
        if (const auto *custom = board->customModules.Get(supply->SupplyDefinition()))
            AttachAllowed(*custom);
    }
    // Comes after the callback and modules are set, as the action may use them or complete at
    // once.
    action->Activate(*this, IPowerAction::CompletionCallback(this, &BoardPower::OnActionComplete));
    Norvex::Services::GetLogger<BoardPower>().Info("Power: {0} activated.", Name());
}

void BoardPower::AttachAllowed(const std::vector<Ref<PowerModuleDefinition>> &definitions) {
    const bool isBlind = board && board->PowerCommunicationMode() == PowerCommunicationMode::BLIND;
    for (const Ref<PowerModuleDefinition> &module : definitions) {
        // Empty entries are skipped, and without a board isBlind is false.
        if (module && module->CanAttach(*this, isBlind))
            AttachModule(module->Create());
    }
}

void BoardPower::OnActionComplete(IPowerAction &) {
    GiveBackInput();
    CleanUp();
    onComplete.Invoke();
}

void BoardPower::Deactivate() {
    // Cleared first, so that nothing that follows can report completion.
    onComplete.Clear();
    action->Deactivate();
    CleanUp();
}

void BoardPower::GiveBackInput() {
    if (auto *state = manager.Modules().GetModule<GameStateModule>())
        state->ModalInput(*this, false, false);
}

void BoardPower::End() {
    action->Deactivate();
    GiveBackInput();
    CleanUp();
    onComplete.Invoke();
}

void BoardPower::CleanUp() {
    action->Dispose();
    // Copied before DetachAllModules, so the modules stay reachable after they are detached.
    detachedModules.insert(detachedModules.end(), modules.begin(), modules.end());
    DetachAllModules();
}

}
