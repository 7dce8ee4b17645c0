/*
 * Plays pet powers directly on a simulator. Find turns names into definitions, and the constructor
 * creates a separate power manager from each one. Enter has to come before TryUse, as it connects
 * the managers to the board; after each move, OnMoveComplete passes the result on to every pet.
 */
#include "LevelEditor/Soak/PetPowers.h"

#include "BoardPowers/Communicators/PowersBoardCommunicators.h"
#include "Game/Pets/AvatarSupply.h"
#include "Game/Powers/BlindPowers.h"

namespace LevelEditor {

using namespace BoardPowers;

class PetPowers::Pet {
public:
    // The manager must be declared before `player` and `state`, which refer to modules inside it.
    explicit Pet(const Tarrowby::BlindPower &definition)
        : manager(definition.Create()), player(*manager->Modules().GetModule<SoakTesterModule>()),
          state(*manager->Modules().GetModule<GameStateModule>()), name(definition.Name()) {}
    ~Pet() { manager->DeactivateActivePowers(); }

    const std::shared_ptr<IPowerManager> manager;
    SoakTesterModule &player;
    GameStateModule &state;
    const std::string name;
};

std::shared_ptr<const PetPowers::Pets> PetPowers::Find(const std::vector<std::string> &names) {
    auto pets = std::make_shared<Pets>();
    for (const std::string &name : names) {
        // A name that raises ArgumentError is skipped, so the list can be shorter than `names`.
        try {
            pets->push_back(
                std::make_shared<Tarrowby::BlindPower>(Tarrowby::FindPetSupply(name), Tarrowby::GamePowers()));
        } catch (const ArgumentError &) {
        }
    }
    return pets;
}

PetPowers::PetPowers(std::shared_ptr<const Pets> given) : definitions(std::move(given)) {
    for (const auto &definition : *definitions)
        pets.push_back(std::make_unique<Pet>(*definition));
}

// Defined here because destroying the pets needs the complete Pet class.
PetPowers::~PetPowers() = default;

void PetPowers::Enter(MatchGame::Simulator &board) {
    for (const std::unique_ptr<Pet> &pet : pets) {
        // Powers from an earlier board are ended first. The custom modules must be in the
        // communicator before the powers are activated with it.
        pet->manager->DeactivateActivePowers();
        const auto communicator = std::make_shared<BlindPowersBoardCommunicator>(board);
        communicator->customModules.Set(pet->manager->CustomModules());
        pet->manager->ActivateUsablePowers(communicator);
    }
}

IBlindPowers::Outcome PetPowers::TryUse(std::string &name) {
    // The first pet that does something ends the loop, so one call uses at most one pet, and
    // earlier pets take precedence. The caller gets the pet's name, not the name of the power in
    // `used`.
    for (const std::unique_ptr<Pet> &pet : pets) {
        std::string used;
        const PowerStatus status = pet->player.UsePowerIfAble(used);
        if (status == PowerStatus::None)
            continue;
        name = pet->name;
        return status == PowerStatus::Fired ? Outcome::Fired : Outcome::Active;
    }
    return Outcome::None;
}

void PetPowers::OnMoveComplete(bool isWon) {
    for (const std::unique_ptr<Pet> &pet : pets)
        pet->state.OnMoveComplete()(isWon);
}

std::vector<std::string> PetPowers::Names() const {
    std::vector<std::string> names;
    for (const std::unique_ptr<Pet> &pet : pets)
        names.push_back(pet->name);
    return names;
}

}
