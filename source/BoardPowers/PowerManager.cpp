/*
 * Owns the supplies and runs the powers that they create. ActivateUsablePowers asks each usable
 * supply for a power, adds the default modules and activates it; when the power finishes, its
 * callback leads to Retire. Ended powers and replaced or removed supplies are set aside rather
 * than destroyed, because running code may still refer to them, and are released by a later
 * activation. Game events drive the counts of used and ready powers.
 */
#include "BoardPowers/PowerManager.h"

#include "BoardPowers/PowerEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace BoardPowers {

using Norvex::Services;

CustomModuleMap PowerManagerDefinition::CustomModules() const {
    CustomModuleMap map;
    // emplace keeps the first entry of a supply and reports false for a second one, which leads to
    // the warning. Entries without a supply are skipped silently.
    for (const SupplyCustomModules &entry : customModules) {
        if (!entry.supplyDefinition || map.emplace(entry.supplyDefinition.Get(), entry.modules).second)
            continue;
        Services::GetLogger<PowerManager>().Warn("Duplicate custom modules entry for supply: {0}",
                                                 entry.supplyDefinition->Name());
    }
    return map;
}

std::shared_ptr<IPowerManager> PowerManagerDefinition::Create() const { return std::make_shared<PowerManager>(*this); }

PowerManager::PowerManager(const PowerManagerDefinition &definition)
    : defaultPowerModules(definition.defaultPowerModules), customModules(definition.CustomModules()),
      isHeardByGame(definition.isHeardByGame) {
    for (const Ref<PowerManagerModuleDefinition> &module : definition.modules)
        AttachModule(module->Create());
    CreateSupplies(definition.supplyDefinitions);
    // Without the handlers, powersReady stays 0 and powersUsed changes only through SetPowersUsed.
    if (!isHeardByGame)
        return;
    if (const auto events = Services::Event()) {
        events->AddEventHandler<PowerFinishedEvent>(this, &PowerManager::OnPowerFinished);
        events->AddEventHandler<PowerReadyEvent>(this, &PowerManager::OnPowerReady);
    }
}

// The powers end while the manager's modules are still attached.
PowerManager::~PowerManager() {
    DeactivateActivePowers();
    DetachAllModules();
}

void PowerManager::CreateSupplies(const std::vector<Ref<SupplyDefinition>> &definitions) {
    for (const Ref<SupplyDefinition> &definition : definitions) {
        std::unique_ptr<ISupply> supply = definition->CreateSupply();
        supply->SetSupplyDefinition(definition.Get());
        // The first supply of a key stays and a duplicate is destroyed here, whereas Add lets the
        // newer supply win.
        if (!Get(*supply->Key())) {
            inventory.push_back(std::move(supply));
        } else {
            Services::GetLogger<PowerManager>().Error("Attempted to add duplicate key to PowerManager. Key: {0}",
                                                      supply->Key()->Name());
        }
    }
}

ISupply *PowerManager::Get(const Norvex::DataId &itemKey) const {
    const auto found = std::ranges::find(inventory, &itemKey, [](const auto &supply) { return supply->Key(); });
    return found == inventory.end() ? nullptr : found->get();
}

// A replacement takes the place of the old supply, so the order of the inventory is kept. The old
// one moves to formerSupplies, which keeps pointers to it valid.
void PowerManager::Add(std::unique_ptr<ISupply> supply) {
    const auto found = std::ranges::find(inventory, supply->Key(), [](const auto &other) { return other->Key(); });
    if (found == inventory.end())
        inventory.push_back(std::move(supply));
    else
        formerSupplies.push_back(std::exchange(*found, std::move(supply)));
}

void PowerManager::Remove(const Norvex::DataId &itemKey) {
    const auto found = std::ranges::find(inventory, &itemKey, [](const auto &supply) { return supply->Key(); });
    if (found == inventory.end())
        return;
    formerSupplies.push_back(std::move(*found));
    inventory.erase(found);
}

void PowerManager::GetUsableItems(std::vector<ISupply *> &items) const {
    for (const std::unique_ptr<ISupply> &supply : inventory) {
        if (supply->IsUsable())
            items.push_back(supply.get());
    }
}

std::vector<IActionablePower *> PowerManager::ActivePowers() const {
    std::vector<IActionablePower *> powers;
    for (const std::shared_ptr<BoardPower> &power : activePowers)
        powers.push_back(power.get());
    return powers;
}

void PowerManager::ActivateUsablePowers(const std::shared_ptr<IPowersBoardCommunicator> &board) {
    powersUsed = 0;
    powersReady = 0;
    // Retired powers are released here and not in Retire, which runs inside a callback of the
    // power itself.
    retiredPowers.clear();
    // While a power is still active, it may use a former supply, so these have to stay.
    if (activePowers.empty())
        formerSupplies.clear();
    // The supplies are gathered before any is activated, so a change to the inventory during
    // activation doesn't disturb the loop. Even a supply removed meanwhile stays alive in
    // formerSupplies.
    std::vector<ISupply *> usable;
    GetUsableItems(usable);
    for (ISupply *supply : usable)
        Activate(*supply, board);
    RaisePowersActivated();
}

void PowerManager::Activate(ISupply &supply, const std::shared_ptr<IPowersBoardCommunicator> &board) {
    const std::shared_ptr<IActionablePower> created = supply.CreatePower(*this);
    if (!created) {
        Services::GetLogger<PowerManager>().Error(
            "PowerManager: unable to create IActionablePower instance from supply: {0}", supply.Key()->Name());
        return;
    }
    // A power of another class is dropped without a message, as activePowers holds only
    // BoardPowers.
    const auto power = std::dynamic_pointer_cast<BoardPower>(created);
    if (!power)
        return;
    for (const Ref<PowerModuleDefinition> &module : defaultPowerModules)
        power->AttachModule(module->Create());
    // The power is listed before it is activated: if it finishes at once, Retire must be able to
    // find it. The local pointer keeps it alive for the event below.
    activePowers.push_back(power);
    power->Activate(board, Action(this, [this, finished = power.get()] { Retire(*finished); }));
    RaisePowerActivated(*power);
}

// Does nothing if the power isn't active, for example when DeactivateActivePowers has already
// taken it off the list.
void PowerManager::Retire(const BoardPower &power) {
    const auto found = std::ranges::find(activePowers, &power, [](const auto &active) { return active.get(); });
    if (found == activePowers.end())
        return;
    retiredPowers.push_back(std::move(*found));
    activePowers.erase(found);
}

void PowerManager::DeactivateActivePowers() {
    // Emptying activePowers first means that a finish callback during Deactivate can't change the
    // list being walked or retire a power twice.
    for (const std::shared_ptr<BoardPower> &power : std::exchange(activePowers, {})) {
        retiredPowers.push_back(power);
        power->Deactivate();
    }
    RaisePowersDeactivated();
}

void PowerManagerDefinition::SupplyCustomModules::Describe(TypeDescription<SupplyCustomModules> type) {
    type.Fields<&SupplyCustomModules::supplyDefinition, &SupplyCustomModules::modules>();
}

// isHeardByGame is left out, since code sets it and not the data.
void PowerManagerDefinition::Describe(TypeDescription<PowerManagerDefinition> type) {
    type.Base<DataAsset>()
        .Fields<&PowerManagerDefinition::supplyDefinitions, &PowerManagerDefinition::modules,
                &PowerManagerDefinition::defaultPowerModules, &PowerManagerDefinition::customModules>();
}
DESCRIBED_TYPE(PowerManagerDefinition, "BoardPowers.PowerManagerDefinition")

}
