/*
 * Sets up a whole competition for a test, from the calendar to the prize. Begin writes the seed,
 * starts the backend with it and then the game, and Compete binds the rewards, the controller and
 * the model manager and waits for the first answers. After a restart of the game, a test calls
 * Compete by itself, which keeps the backend and what it knows but starts with fresh rewards.
 */
#pragma once

#include "Engine/Rewards/RewardsFixture.h"
#include "Game/Player/PlayerFixture.h"
#include "StandIns/Backend/TestBackend.h"

#include "Game/EventKit/Pvp/BasePVPModel.h"
#include "Game/Levels/LevelDataPayload.h"

#include "Engine/LiveEvents/Pvp/PVPController.h"
#include "Engine/LiveEvents/Pvp/PVPModelManager.h"
#include "Engine/LiveEvents/Pvp/PVPValidators.h"
#include "Engine/Services/EngineEvents.h"
#include "Foundation/Files.h"

namespace Tarrowby {

// Tests competitions with the real client and a test backend. The calendar has one competition, "cup", with the model
// T.
template <std::derived_from<BasePVPModel> T>
struct CompetitionTest : PlayerTest {
    // End has to run here, because the backend, the rewards and the design are destroyed before
    // the base class's destructor begins.
    ~CompetitionTest() override { End(); }

    void Begin(const std::string &cup) {
        End();
        const std::filesystem::path seed = data / "seed";
        std::filesystem::create_directories(seed / "calendar");
        WriteFile(seed / "calendar/cup.json", cup);
        WriteFile(seed / "people.json", R"({"players": [{"id": "a", "name": "Ada", "account": "1"},
            {"id": "b", "name": "Bo", "account": "2"}]})");
        backend.emplace(seed);
        Start();
        Compete();
    }
    void Compete() {
        using namespace Norvex;
        rewards.emplace().Add("Coins");
        Services &services = Services::Container();
        services.BindInstance<ILevelDataPayload>(
            std::make_shared<LevelDataPayload>(LevelDataPayload::Config{}, Player()));
        services.Bind<IPVPController, PVPController>();
        const auto config = std::make_shared<PVPControllerConfig>();
        config->Enabled = true;
        config->RefreshTimeMillis = 1000;
        // The validators are read here and in the manager's data below, so a test has to set them
        // before it calls Begin.
        config->CheckGroupValidators = groupValidators;
        services.SetServiceConfigurationObject<IPVPController>(config);
        services.Bind<IPVPModelManager, PVPModelManager>();
        services.SetServiceConfigurationObject<IPVPModelManager>(
            std::make_shared<PvpModelManagerData>(PvpModelManagerData{{design.get()}, beforeItsGroup, withItsGroup}));
        services.Resolve<IPVPModelManager>();
        services.Resolve<IPVPController>();
        Services::Event()->AddEventHandler<PVPEventShowEndFlow>([this] { ++endings; });
        Wait();
    }
    // Waits until the state has been uploaded and several answers have arrived.
    void Wait() {
        // The steps after the loop leave time for the answer to the last Check.
        for (int round = 0; round < 5; ++round) {
            Step(90);
            Controller().Check();
        }
        Step(60);
    }

    Norvex::PVPController &Controller() {
        // The cast to a reference throws if another controller is bound, instead of giving null.
        return dynamic_cast<Norvex::PVPController &>(*Norvex::ServiceRef<Norvex::IPVPController>());
    }
    // The event of the calendar's "cup" has the id "cup-1". The result is null while there is no
    // such model.
    T *Model() { return Norvex::ServiceRef<Norvex::IPVPModelManager>()->GetById<T>("cup-1"); }

    const Owned<T> design = CreateAsset<T>();
    // Without validators, the player joins a group at once.
    std::vector<Ref<Norvex::AbstractPVPCheckGroupValidator>> groupValidators;
    Ref<Norvex::AbstractPvpCreateModelValidator> beforeItsGroup;
    Ref<Norvex::AbstractPvpCreateModelValidator> withItsGroup;
    std::optional<TestBackend> backend;
    std::optional<Norvex::TestRewards> rewards;
    int endings = 0;
};

}
