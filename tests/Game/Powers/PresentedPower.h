#pragma once

#include "BoardPowers/Communicators/PowersBoardCommunicators.h"
#include "BoardPowers/ManagerModules.h"
#include "Game/Powers/BlindPowers.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/LoggingService.h"
#include "Engine/Services/Services.h"

namespace Tarrowby {

// One of the game's powers on a shown board without the rest of the game. The board must outlive it.
class PresentedPower {
public:
    explicit PresentedPower(const Ref<BoardPowers::PowerDefinition> &power) {
        Norvex::Services::Container().BindInstance(std::make_shared<Norvex::LoggingService>());
        Norvex::Services::Container().BindInstance(std::make_shared<Norvex::EventService>());
        Norvex::Services::Container().BindInstance(std::make_shared<Norvex::AssetService>());
        supply->key = supply->powerDefinition = power;
        definition->supplyDefinitions = {supply.get()};
        for (const BoardPowers::PowerManagerDefinition::SupplyCustomModules &custom : GamePowers().customModules) {
            if (custom.supplyDefinition->powerDefinition == power)
                definition->customModules.push_back({supply.get(), custom.modules});
        }
        // The game's own state module is replaced, because it needs a whole level.
        definition->modules = {state.get(), frames.get()};
        for (const Ref<BoardPowers::PowerManagerModuleDefinition> &module : GamePowers().modules) {
            if (dynamic_cast<BoardPowers::SoakTesterModuleDefinition *>(module.Get()))
                definition->modules.push_back(module);
        }
    }

    void Enter(MatchGame::BoardController &board) {
        manager = definition->Create();
        const auto communicator = std::make_shared<BoardPowers::LivePowersBoardCommunicator>(board);
        communicator->customModules.Set(manager->CustomModules());
        manager->ActivateUsablePowers(communicator);
    }
    void Leave() { manager.reset(); }
    // Fires the power if it is charged. Call this in every frame until it returns true, because pieces that charge the
    // power may still be flying to it.
    bool HasActed() const {
        std::string used;
        auto &player = *manager->Modules().GetModule<BoardPowers::SoakTesterModule>();
        return player.UsePowerIfAble(used) == BoardPowers::PowerStatus::None;
    }

private:
    template <typename Module>
    static Owned<BoardPowers::PowerManagerModuleDefinition> Make(std::string name) {
        return CreateAsset<BoardPowers::PlainPowerManagerModuleDefinition<Module>>(std::move(name));
    }

    const Owned<BoardPowers::PowerManagerModuleDefinition> state = Make<BoardPowers::GameStateModule>("State");
    const Owned<BoardPowers::PowerManagerModuleDefinition> frames = Make<BoardPowers::UpdateModule>("Frames");
    const Owned<BoardPowers::InfiniteSupplyDefinition> supply =
        CreateAsset<BoardPowers::InfiniteSupplyDefinition>("Supply");
    const Owned<BoardPowers::PowerManagerDefinition> definition =
        CreateAsset<BoardPowers::PowerManagerDefinition>("Powers");
    std::shared_ptr<BoardPowers::IPowerManager> manager;
};

}
