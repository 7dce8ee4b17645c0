#include "Game/Powers/BlindPowers.h"

#include "BoardPowers/Communicators/PowersBoardCommunicators.h"
#include "Game/Pets/AvatarSupply.h"

#include "Foundation/Text.h"
#include "Hostside/Scene/ContentLoader.h"

namespace Tarrowby {

using namespace BoardPowers;

namespace {

class PowerCompanion final : public MatchGame::IGameCompanion {
public:
    PowerCompanion(const PowerManagerDefinition &definition, std::atomic<int32_t> &useCount)
        : useCount(useCount), manager(definition.Create()), player(*manager->Modules().GetModule<SoakTesterModule>()),
          state(*manager->Modules().GetModule<GameStateModule>()) {}
    ~PowerCompanion() override { manager->DeactivateActivePowers(); }

    void Enter(MatchGame::Simulator &board) override {
        manager->DeactivateActivePowers();
        const auto communicator = std::make_shared<BlindPowersBoardCommunicator>(board);
        communicator->customModules.Set(manager->CustomModules());
        manager->ActivateUsablePowers(communicator);
    }

    void OnMoveComplete(bool isWon) override {
        state.OnMoveComplete()(isWon);
        std::string used;
        if (!isWon && player.UsePowerIfAble(used) == PowerStatus::Fired)
            ++useCount;
    }

private:
    std::atomic<int32_t> &useCount;
    const std::shared_ptr<IPowerManager> manager;
    SoakTesterModule &player;
    GameStateModule &state;
};

}

BlindPower::BlindPower(const SupplyDefinition &original, const PowerManagerDefinition &game)
    : state(CreateAsset<PlainPowerManagerModuleDefinition<GameStateModule>>("State")),
      supply(CreateAsset<InfiniteSupplyDefinition>(original.Name())),
      manager(CreateAsset<PowerManagerDefinition>(game.Name())) {
    supply->key = original.powerDefinition;
    supply->powerDefinition = original.powerDefinition;
    manager->isHeardByGame = false;
    manager->supplyDefinitions = {supply.get()};
    manager->defaultPowerModules = game.defaultPowerModules;
    for (const PowerManagerDefinition::SupplyCustomModules &custom : game.customModules) {
        if (custom.supplyDefinition == &original)
            manager->customModules.push_back({supply.get(), custom.modules});
    }
    // The game's own state is that of the level on the screen.
    manager->modules = {state.get()};
    for (const Ref<PowerManagerModuleDefinition> &module : game.modules) {
        if (dynamic_cast<SoakTesterModuleDefinition *>(module.Get()))
            manager->modules.push_back(module);
    }
}

const std::string &BlindPower::Name() const { return supply->Name(); }

std::shared_ptr<IPowerManager> BlindPower::Create() const { return manager->Create(); }

MatchGame::GameCompanions BlindPower::Companions() const {
    return [this] { return std::make_unique<PowerCompanion>(*manager, useCount); };
}

const PowerManagerDefinition &GamePowers() {
    return *ContentLoader::Current().Load<PowerManagerDefinition>("powers/Manager");
}

const AvatarSupplyDefinition &FindPetSupply(std::string_view pet) {
    for (const Ref<SupplyDefinition> &supply : GamePowers().SupplyDefinitions()) {
        const auto *ofPet = dynamic_cast<const AvatarSupplyDefinition *>(supply.Get());
        if (ofPet && ofPet->avatar && EqualsIgnoringCase(ofPet->avatar->Name(), pet))
            return *ofPet;
    }
    throw ArgumentError("There is no pet " + std::string(pet));
}

}
