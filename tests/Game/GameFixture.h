#pragma once

#include "Game/Accounts/RestoreProgressService.h"
#include "Game/Adverts/VideoAdsConfigV2.h"
#include "Game/Configuration/GameConfig.h"
#include "Game/Configuration/MiniGameConfig.h"
#include "Game/Events/PageEvents.h"
#include "Game/Flow/GameController.h"
#include "Game/Levels/LevelManager.h"
#include "Game/Map/IIslandTransitions.h"
#include "Game/Map/IslandCanvasLayoutConfig.h"
#include "Game/OutOfMoves/CoinFlipConfig.h"
#include "Game/Pets/PetsConfig.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"
#include "Game/UI/CanvasViewType.h"
#include "Game/UI/Sequences/PopupSequenceConfig.h"
#include "Game/UI/UIService.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/BoardController.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Tutorials/ITutorialManager.h"
#include "Foundation/Random.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/StageFixture.h"
#include "StandIns/Phone/OwnersAge.h"

#include <filesystem>

namespace Tarrowby {

// The whole game from its start, with the map at rest and a data folder of its own. Tutorials are off, as are the
// popups that come by themselves, adverts, coins to toss, pets, the picnic before the first level and boards of the
// second engine. The phone tells that the player is an adult.
class GameTest : public StageTest {
protected:
    GameTest() {
        std::filesystem::remove_all(data);
        Launch();
    }
    ~GameTest() override {
        Stage::Current().Quit();
        std::filesystem::remove_all(data);
    }

    void Launch() {
        Folders::SetRoot(data);
        // Seeds as at the beginning of a test, since a restart has forgotten the seed.
        SharedRandom().Seed(GTEST_FLAG_GET(random_seed));
        StandIns::OwnersAge::Share(StandIns::OwnersAge::Adult);
        Stage::Current().SetSceneOrder({"Start"});
        Stage::Current().LoadScene(0);
        const auto isReady = std::make_shared<bool>(false);
        Norvex::RootProjectContext::OnAppInitialized().Add([isReady] {
            *isReady = true;
            Norvex::ServiceRef<RestoreProgressService>()->PassOver();
            // Switches off the popups that come to the map by themselves.
            Norvex::Services::Config()->Get<PopupSequenceConfig>()->FromObject(
                Dictionary{{"MapIdle", Dictionary{{"limitPerExecution", true}}}});
            Norvex::Services::Config()->Get<VideoAdsConfigV2>()->Placements.clear();
            Norvex::Services::Config()->Get<CoinFlipConfig>()->Enabled = false;
            Norvex::Services::Config()->Get<PetsConfig>()->Available = {};
            Norvex::Services::Config()->Get<MiniGameConfig>()->Enabled = false;
        });
        for (int frame = 0; frame < 600 && !*isReady; ++frame)
            Step();
        ASSERT_TRUE(*isReady);
        // Switches off the tutorials, which would take a new player into the first level.
        bool &hasTutorials = Norvex::Services::Config()->Get<GameConfig>()->TutorialEnabled;
        const bool hadTutorials = std::exchange(hasTutorials, false);
        StepToMap();
        hasTutorials = hadTutorials;
        Norvex::ServiceRef<Norvex::ITutorialManager>()->SetEnabled(false);
    }
    void StepToState(std::string_view state) {
        for (int frame = 0; frame < 1800 && !Flow().IsInState(state); ++frame)
            Step();
        ASSERT_EQ(Flow().StateAnimator().CurrentState().name, state);
    }
    // Steps until the map is at rest and nothing lies over it.
    void StepToMap() {
        StepToState(GameControllerState::WAIT_FOR_INPUT_STATE);
        for (int frame = 0; frame < 60 && SceneObject::Find("Curtain"); ++frame)
            Step();
    }
    // Begins the level that the player has come to.
    void Play() {
        ChooseToPlay();
        Answer(CanvasViewType::PRE_LEVEL);
        StepUntilReady();
    }
    // Makes the pages beside the map at once. Otherwise they come when the player goes there, or has been on the map
    // for a while.
    void MakeMapPages() {
        for (const std::string &page : Norvex::Services::Config()->Get<IslandCanvasLayoutConfig>()->pages) {
            MakeMapPage event;
            event.PageId = page;
            Norvex::Services::Event()->Dispatch(event);
        }
    }
    // Loads the level's screen, which otherwise comes with the popup before a level.
    void MakeLevelScreen() {
        bool hasLevelScreen = false;
        Norvex::ServiceRef<IUIService>()->LoadRootCanvasViewIfNeeded(CanvasViewType::LEVEL_CANVAS,
                                                                     [&](const auto &) { hasLevelScreen = true; });
        while (!hasLevelScreen)
            Step();
    }
    // Loads the map again. The map holds the next level ready, so a test that changes which level is next has to call
    // this.
    void ReloadMap() {
        StepToMap();
        Norvex::ServiceRef<IIslandTransitions>()->TransitionToIsland(WorldType::DEFAULT);
        StepToState("Loading Screen");
        StepToMap();
    }
    void ChooseToPlay() {
        ReloadMap();
        Norvex::ServiceRef<GameController>()->PlayLevel(Player().UnlockedLevel());
    }
    // Quits the level, and waits until the map is back.
    void Leave() {
        Flow().QuitLevel();
        Answer(CanvasViewType::QUIT_LEVEL_V2);
        StepToMap();
    }

    // Turns down the offer of more moves.
    void GiveUp() { Answer(CanvasViewType::DESPERATE_BUY_V2, false); }

    // Waits until the popup of this type is open.
    Norvex::AbstractPopup *Await(CanvasViewType::Id type) {
        const Norvex::ServiceRef<Norvex::IPopupService> popups;
        const auto isOpen = [&] {
            const Norvex::AbstractPopup *popup = popups->CurrentPopup();
            return popup && popup->Config()->type == type && popup->IsShowing() && !popup->Hiding();
        };
        for (int frame = 0; frame < 1800 && !isOpen(); ++frame)
            Step();
        EXPECT_TRUE(isOpen()) << type << " in " << Flow().StateAnimator().CurrentState().name;
        return popups->CurrentPopup();
    }
    // Answers the popup of this type, and waits until it is gone.
    void Answer(CanvasViewType::Id type, bool isYes = true) {
        const Ref<Norvex::AbstractPopup> popup = Await(type);
        ASSERT_TRUE(popup);
        if (isYes)
            popup->Affirmative();
        else
            popup->Close();
        for (int frame = 0; frame < 60 && popup && popup->IsOpen(); ++frame)
            Step();
    }
    // Steps until the player can make a move.
    void StepUntilReady() {
        for (int frame = 0; frame < 1800 && State() != MatchGame::InputState::SWAP; ++frame)
            Step();
        ASSERT_EQ(State(), MatchGame::InputState::SWAP);
    }

    User &Player() { return *Norvex::ServiceRef<User>(); }
    IGameController &Flow() { return *Norvex::ServiceRef<IGameController>(); }
    LevelManager &Levels() { return static_cast<LevelManager &>(*Norvex::ServiceRef<MatchGame::ILevelManager>()); }
    MatchGame::BoardController &Board() { return *Levels().GetBoardController()->CurrentBoard(); }
    GameMoves &Moves() { return *Levels().GetModule<GameMoves>(); }
    GameScore &Score() { return *Levels().GetModule<GameScore>(); }
    int32_t State() { return Norvex::ServiceRef<InputControllerService>()->InputController().InputState(); }

    const std::filesystem::path data =
        std::filesystem::path(testing::TempDir()) / testing::UnitTest::GetInstance()->current_test_info()->name();
};

}
