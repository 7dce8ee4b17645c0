/*
 * Runs powers in simulated games by giving each game power managers of its own. The BlindPower
 * constructor derives a reduced manager definition from the game's, and each Companion creates
 * live managers from such definitions. Enter connects these managers to a board, after which
 * TryUse lets a charged power act and OnMoveComplete passes on the end of a move. Games share the
 * definitions and change nothing in them but the use counter.
 */
#include "Game/Powers/BlindPowers.h"

#include "BoardPowers/Communicators/PowersBoardCommunicators.h"
#include "Game/Pets/AvatarSupply.h"

#include "Foundation/Text.h"
#include "Hostside/Scene/ContentLoader.h"

namespace Tarrowby {

using namespace BoardPowers;

// Holds the live powers of one game. Each Power keeps a plain reference to its definition, so the
// definitions must outlive the companion.
class BlindPower::Companion final : public MatchGame::IGameCompanion {
public:
    explicit Companion(const std::vector<std::shared_ptr<const BlindPower>> &definitions) {
        for (const auto &definition : definitions)
            powers.push_back(std::make_unique<Power>(*definition));
    }

    void Enter(MatchGame::Simulator &board) override {
        // Powers are deactivated first, so that entering a second board leaves none of them active
        // from the one before.
        for (const std::unique_ptr<Power> &power : powers) {
            power->manager->DeactivateActivePowers();
            const auto communicator = std::make_shared<BlindPowersBoardCommunicator>(board);
            communicator->customModules.Set(power->manager->CustomModules());
            power->manager->ActivateUsablePowers(communicator);
        }
    }

    Outcome TryUse(std::string &name) override {
        // The order of the list is the priority: the first power with a status other than None
        // ends the search. If the first of two powers reports None and the second Fired, the name
        // and the count are those of the second. If all report None, the name stays as it was.
        for (const std::unique_ptr<Power> &power : powers) {
            std::string used;
            const PowerStatus status = power->player.UsePowerIfAble(used);
            if (status == PowerStatus::None)
                continue;
            name = power->definition.supply->Name();
            if (status != PowerStatus::Fired)
                return Outcome::Active;
            // Games on several threads may get here at once with the same const definition, hence
            // the mutable atomic counter.
            ++power->definition.useCount;
            return Outcome::Fired;
        }
        return Outcome::None;
    }

    void OnMoveComplete(bool isWon) override {
        for (const std::unique_ptr<Power> &power : powers)
            power->state.OnMoveComplete()(isWon);
    }

    std::vector<std::string> Names() const override {
        std::vector<std::string> names;
        for (const std::unique_ptr<Power> &power : powers)
            names.push_back(power->definition.supply->Name());
        return names;
    }

private:
    struct Power {
        // The manager must be declared before the two references, because they are taken from its
        // modules. It must have both modules.
        explicit Power(const BlindPower &definition)
            : definition(definition), manager(definition.manager->Create()),
              player(*manager->Modules().GetModule<SoakTesterModule>()),
              state(*manager->Modules().GetModule<GameStateModule>()) {}
        ~Power() { manager->DeactivateActivePowers(); }

        const BlindPower &definition;
        const std::shared_ptr<IPowerManager> manager;
        SoakTesterModule &player;
        GameStateModule &state;
    };

    // Held by pointer, because a growing vector could otherwise copy a Power, and destroying the
    // old one would deactivate the manager that both share.
    std::vector<std::unique_ptr<Power>> powers;
};

BlindPower::BlindPower(const SupplyDefinition &original, const PowerManagerDefinition &game)
    : state(CreateAsset<PlainPowerManagerModuleDefinition<GameStateModule>>("State")),
      supply(CreateAsset<InfiniteSupplyDefinition>(original.Name())),
      manager(CreateAsset<PowerManagerDefinition>(game.Name())) {
    supply->key = original.powerDefinition;
    supply->powerDefinition = original.powerDefinition;
    manager->isHeardByGame = false;
    manager->supplyDefinitions = {supply.get()};
    manager->defaultPowerModules = game.defaultPowerModules;
    // Custom modules are matched by the address of the original supply and attached to the
    // infinite one. Those of other supplies are left out.
    for (const PowerManagerDefinition::SupplyCustomModules &custom : game.customModules) {
        if (custom.supplyDefinition == &original)
            manager->customModules.push_back({supply.get(), custom.modules});
    }
    // The game's own state module is replaced, because it needs a level on the screen.
    manager->modules = {state.get()};
    for (const Ref<PowerManagerModuleDefinition> &module : game.modules) {
        if (dynamic_cast<SoakTesterModuleDefinition *>(module.Get()))
            manager->modules.push_back(module);
    }
}

MatchGame::GameCompanions BlindPower::Companions() const {
    // The shared pointer has an empty owner, so it deletes nothing and doesn't keep this object
    // alive.
    return CompanionsOf({std::shared_ptr<const BlindPower>(std::shared_ptr<void>(), this)});
}

MatchGame::GameCompanions BlindPower::CompanionsOf(std::vector<std::shared_ptr<const BlindPower>> powers) {
    // The function keeps the definitions alive, and each call makes a new Companion with fresh
    // managers.
    return [powers = std::move(powers)] { return std::make_unique<Companion>(powers); };
}

const PowerManagerDefinition &GamePowers() {
    return *ContentLoader::Current().Load<PowerManagerDefinition>("powers/Manager");
}

const AvatarSupplyDefinition &FindPetSupply(std::string_view pet) {
    for (const Ref<SupplyDefinition> &supply : GamePowers().SupplyDefinitions()) {
        const auto *ofPet = dynamic_cast<const AvatarSupplyDefinition *>(supply.Get());
        // Supplies of other kinds and pet supplies without an avatar are passed over. The first
        // match wins.
        if (ofPet && ofPet->avatar && EqualsIgnoringCase(ofPet->avatar->Name(), pet))
            return *ofPet;
    }
    throw ArgumentError("There is no pet " + std::string(pet));
}

}
