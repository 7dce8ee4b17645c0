/*
 * Starts the game on a data directory emptied for each test and drives it through events. Start
 * runs the launch routine, adds the player's bindings to the service container and resolves them
 * last. End takes the launch object and the container down but leaves the directory, so a Restart
 * reads back what the run before it saved. Load, Lose and Win mark the attempt and then dispatch
 * the level's events in order.
 */
#pragma once

#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/SessionDataStorage.h"
#include "Game/Player/UnlimitedBoosterController.h"
#include "Game/Player/User.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/ClientLaunchCoordinator.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/UI/Binding/CoreBehaviour.h"
#include "GameServices/Client.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/StageFixture.h"

#include <filesystem>
#include <unistd.h>

namespace Tarrowby {

// The player as the game installs it. Levels aren't played: Load, Lose and Win send the events of a level instead.
struct PlayerTest : StageTest {
    PlayerTest() {
        // Clears what an interrupted run may have left. The member data is declared last, yet it
        // is initialised before this body runs.
        std::filesystem::remove_all(data);
        Folders::SetRoot(data);
        Start();
    }
    ~PlayerTest() override {
        // Quitting comes first, so whatever is written on the way out is removed with the
        // directory.
        Stage::Current().Quit();
        std::filesystem::remove_all(data);
    }

    void Start() {
        const auto coordinator =
            ContentLoader::Current().Load<Norvex::ClientLaunchCoordinator>("launch/ClientLaunchCoordinator");
        SceneObject::New("Launch")->AddComponent<Norvex::CoreBehaviour>()->StartRoutine(coordinator->Install());
        Step(2);
        Norvex::Services::Container().Bind<Norvex::SecondTicker>();
        for (const std::string installer :
             {"launch/UserStateInstaller", "launch/UserInstaller", "launch/TimeboxServiceInstaller"})
            ContentLoader::Current().Load<Norvex::AssetInstaller>(installer)->InstallBindings();
        Norvex::Services::Container().Bind<ISessionDataStorage, SessionDataStorage>();
        Norvex::Services::Container().Bind<UnlimitedBoosterController>().NonLazy();
        Norvex::Services::Container().ResolveRoots();
    }
    // Starts the game again. What was not saved by the end of the frame is lost.
    void Restart() {
        Step();
        End();
        Start();
    }
    void End() {
        // Start creates an object of the same name, so the old one goes at once.
        DestroyImmediate(SceneObject::Find("Launch"));
        Norvex::Services::Container().ResetServicesContainer();
    }

    Dictionary State() { return Norvex::Services::Client()->State(); }
    User &Player() { return *Norvex::ServiceRef<User>(); }
    template <typename T>
    T &Get() {
        return *Player().GetComponent<T>();
    }
    IBooster &Booster(std::string_view name) { return *Get<Inventory>().Boosters()[name]; }

    void Load(int32_t level) {
        Get<ILevelProgressionManager>().MarkLevelAttempted(level);
        MatchGame::LevelLoadComplete loaded;
        loaded.levelId = level;
        Norvex::Services::Event()->Dispatch(loaded);
    }
    void Lose(int32_t level) {
        // Load marks the attempt, so a test that calls Load itself before Lose or Win marks two.
        Load(level);
        MatchGame::LevelLoseEvent lost;
        lost.levelNumber = level;
        Norvex::Services::Event()->Dispatch(lost);
        Norvex::Services::Event()->Dispatch<MatchGame::LevelUnloadComplete>();
    }
    void Win(int32_t level, int32_t stars, int32_t score) {
        Load(level);
        MatchGame::LevelPreWinEvent won;
        won.levelNumber = level;
        // Compared before the win is dispatched, as the win may raise the unlocked level. For a
        // new player Win(1) levels up; with level 2 unlocked, the same call doesn't.
        won.isLevelingUp = level == Get<ILevelProgressionManager>().UnlockedLevel();
        won.currentScore = score;
        Norvex::Services::Event()->Dispatch(won);
        MatchGame::LevelWinEvent result;
        result.levelNumber = level;
        result.stars = stars;
        result.score = score;
        Norvex::Services::Event()->Dispatch(result);
        Norvex::Services::Event()->Dispatch<MatchGame::LevelUnloadComplete>();
    }

    // The process id keeps test processes that run side by side out of each other's files.
    const std::filesystem::path data =
        std::filesystem::path(testing::TempDir()) / ("TarrowbyPlayer" + ToText(getpid()));
};

}
