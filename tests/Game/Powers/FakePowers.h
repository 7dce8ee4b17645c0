/*
 * Lets a test hand powers to code that reads them, without a real manager. One object plays three
 * roles: the service, the manager that the service returns, and the owner of the manager's
 * modules. The constructor links the shared definition to its action and charging module, AddPower
 * builds powers from that definition, and ActivePowers lists them. The remaining overrides store a
 * value for the test or return a fixed answer.
 */
#pragma once

#include "BoardPowers/Actions/ActionLists.h"
#include "BoardPowers/BoardPower.h"
#include "BoardPowers/ManagerModules.h"
#include "BoardPowers/Modules/ChargingModule.h"
#include "Game/Pets/AvatarSupply.h"
#include "Game/Powers/IPowerManagerService.h"

namespace Tarrowby {

// Powers that are charged by 20 pieces and do nothing, for tests of code that reads a level's powers.
struct FakePowers : IPowerManagerService, BoardPowers::IPowerManager, Norvex::ModuleOwner<BoardPowers::IPowerManager> {
    FakePowers() {
        charging->count = 20;
        definition->action = waiting.get();
        definition->modules = {charging.get()};
    }

    // Adds the power of a pet with this name, or one without a pet.
    BoardPowers::ChargingModule &AddPower(const std::string &pet = {}) {
        if (!pet.empty()) {
            pets.push_back(CreateAsset<AvatarDefinition>(pet));
            supplies.push_back(std::make_unique<AvatarSupply>(pets.back().get(), definition.get()));
        }
        // The power gets a plain pointer to its supply. Each supply is allocated on its own, so
        // that pointer stays good when a later call makes the vector grow.
        powers.push_back(std::make_shared<BoardPowers::BoardPower>(
            *definition, pet.empty() ? nullptr : supplies.back().get(), *this));
        powers.back()->Activate(nullptr, {});
        return *powers.back()->GetModule<BoardPowers::ChargingModule>();
    }

    BoardPowers::IPowerManager *Manager() const override { return const_cast<FakePowers *>(this); }
    const BoardPowers::PowerManagerModules &Modules() const override { return *this; }
    BoardPowers::ISupply *Get(const Norvex::DataId &) const override { return nullptr; }
    void Add(std::unique_ptr<BoardPowers::ISupply>) override {}
    void Remove(const Norvex::DataId &) override {}
    void GetUsableItems(std::vector<BoardPowers::ISupply *> &) const override {}
    // Returns every power added so far, in the order of the AddPower calls, whether or not
    // ActivateUsablePowers has been called.
    std::vector<BoardPowers::IActionablePower *> ActivePowers() const override {
        std::vector<BoardPowers::IActionablePower *> active;
        for (const auto &power : powers)
            active.push_back(power.get());
        return active;
    }
    // Activates nothing. It keeps the communicator, so that a test can see which one was passed,
    // until DeactivateActivePowers drops it.
    void ActivateUsablePowers(const std::shared_ptr<BoardPowers::IPowersBoardCommunicator> &played) override {
        board = played;
    }
    void DeactivateActivePowers() override { board = nullptr; }
    int32_t PowersUsed() const override { return powersUsed; }
    void SetPowersUsed(int32_t count) override { powersUsed = count; }
    int32_t PowersReady() const override { return 0; }
    const BoardPowers::CustomModuleMap &CustomModules() const override { return customModules; }

    int32_t powersUsed = 0;
    std::shared_ptr<BoardPowers::IPowersBoardCommunicator> board;

private:
    const Owned<BoardPowers::PowerActionListDefinition> waiting =
        CreateAsset<BoardPowers::PowerActionListDefinition>("Waiting");
    const Owned<BoardPowers::ChargingModuleDefinition> charging =
        CreateAsset<BoardPowers::ChargingModuleDefinition>("Charging");
    const Owned<BoardPowers::PowerDefinition> definition = CreateAsset<BoardPowers::PowerDefinition>("Power");
    const BoardPowers::CustomModuleMap customModules;
    std::vector<Owned<AvatarDefinition>> pets;
    std::vector<std::unique_ptr<AvatarSupply>> supplies;
    // Declared last, so destroyed first: the powers go before the supplies, pets and definitions
    // they were built from.
    std::vector<std::shared_ptr<BoardPowers::BoardPower>> powers;
};

}
