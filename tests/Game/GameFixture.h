#pragma once

#include "Game/Flow/GameController.h"
#include "Game/Levels/LevelManager.h"
#include "Game/Player/User.h"
#include "Game/UI/CanvasViewType.h"
#include "MatchGame/Levels/LevelEvents.h"
#include "MatchGame/Presentation/BoardController.h"

#include "Engine/Services/EventService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Tutorials/ITutorialManager.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/StageFixture.h"

#include <filesystem>

namespace Tarrowby {

// The whole game from its start, with the title on the screen and a data folder of its own. Tutorials are off.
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
        Stage::Current().SetSceneOrder({"Start"});
        Stage::Current().LoadScene(0);
        Step(60);
        Norvex::ServiceRef<Norvex::ITutorialManager>()->SetEnabled(false);
    }
    // Begins the level that the player has come to.
    void Play() {
        ChooseToPlay();
        Answer(CanvasViewType::PRE_LEVEL);
        StepUntilReady();
    }
    void ChooseToPlay() { SceneObject::Find("TitleScreen(Clone)/Play")->GetComponent<Button>()->Click(); }
    // Back to the title.
    void Leave() {
        Flow().QuitLevel();
        Answer(CanvasViewType::QUIT_LEVEL_V2);
        Step();
    }

    // Waits until the popup asks.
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
    // Answers it, and waits until it is gone.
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
    // Until the player can make a move.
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
