/*
 * Tests the island of the rainbow run: the numbers on its ring of level buttons, the trips to and
 * from it, and the tracker that shows the score. The fixture unlocks the last level and gives it a
 * score, and RingAt then puts the player on the island at a chosen level. Tests change the player
 * or the model, run frames or a whole flow, and read buttons, labels and the current island. The
 * order matters, because the map shows a change only once it is entered or updated.
 */
#include "Game/Events/MapEvents.h"
#include "Game/Map/Island/IslandFixture.h"
#include "Game/Map/Screen/IslandCanvasV2HomePage.h"
#include "Game/Player/Levels.h"
#include "Game/Player/RainbowRun.h"
#include "Game/RainbowRun/IslandRainbowRun.h"
#include "Game/RainbowRun/RainbowRunTrackerModel.h"
#include "Game/RainbowRun/RainbowRunTrackerView.h"
#include "Game/RainbowRun/RainbowRunTransitionFlows.h"

namespace Tarrowby {

namespace {

using Norvex::Services;
using testing::ElementsAre;

// Tests the map of the rainbow run, for a player who has won every level.
struct RainbowRunIslandTest : IslandTest {
    RainbowRunIslandTest() {
        const int32_t last = Player().MaxLevel();
        Player().SetUnlockedLevel(last);
        Player().GetComponent<Tarrowby::Levels>()->operator[](last).SetScore(100);
    }
    ILevelProgressionManager &Worlds() { return *Player().GetComponent<ILevelProgressionManager>(); }
    // Returns the level numbers in the order of the buttons on the ring. The model is switched and
    // the level set before the island is built, so that the buttons are created for that level.
    std::vector<int32_t> RingAt(int32_t unlockedLevel) {
        Worlds().SwitchModel(WorldType::RAINBOW_RUN, true, false);
        Player().GetComponent<RainbowRun>()->SetUnlockedLevel(unlockedLevel);
        // Skips the trip to the island.
        Manager().DestroyPreviousAndBuildNewWorldType(WorldType::RAINBOW_RUN);
        EnterMap(WorldType::RAINBOW_RUN);
        std::vector<int32_t> ring;
        for (const Ref<LevelButton> &button : Island().Buttons())
            ring.push_back(button->LevelNum());
        return ring;
    }
    static bool HasPlayButton() { return SceneObject::Find("Play area/Play")->IsActiveInHierarchy(); }
};

TEST_F(RainbowRunIslandTest, TheNumbersGoRoundOnTheRingAndOnlyTheNewestCanBeTapped) {
    EXPECT_THAT(RingAt(1), ElementsAre(1, 2, 3, 4, 5));
    EXPECT_THAT(RingAt(6), ElementsAre(1, 2, 3, 4, 5, 6, 7, 8, 9, 10));
    // Each place keeps its last digit: the first holds 1, 11 or 21. At level 23 the ten buttons
    // run from 18, five below, to 27, four above, and begin with 21 at the first place.
    EXPECT_THAT(RingAt(23), ElementsAre(21, 22, 23, 24, 25, 26, 27, 18, 19, 20));
    for (const Ref<LevelButton> &button : Island().Buttons())
        EXPECT_EQ(button->Interactable, button->LevelNum() == 23);

    // Winning level 23 makes 24 the newest and moves the range to 19 to 28. Number 28 then takes
    // the place that 18 gives up, so the position is noted before the win.
    const Vector3 placeOf18 = ButtonOf(18).Position();
    EnterLevel();
    MatchGame::LevelPreWinEvent win;
    win.levelNumber = 23;
    win.isLevelingUp = true;
    Services::Event()->Dispatch(win);
    EnterMap(WorldType::RAINBOW_RUN);
    // Entering the map is not enough: the flow has to run to its end before the new numbers, the
    // newest button and the airship are in place.
    SecondsOf(Island().EnterFlow());
    EXPECT_EQ(ButtonOf(28).Position(), placeOf18);
    EXPECT_EQ(ButtonOf(24).ButtonState(), LevelButton::LevelButtonState::Available);
    EXPECT_TRUE(ButtonOf(24).Interactable);
    EXPECT_EQ(Island().Airship()->Position(), ButtonOf(24).Position());
    // The introduction has to be answered before the flow runs again, or the last check would find
    // the first greeting still open.
    Answer(CanvasViewType::RAINBOW_RUN_INTRO);
    SecondsOf(Island().EnterFlow());
    EXPECT_FALSE(Services::Popup()->Showing()) << "The player is greeted once";
}

TEST_F(RainbowRunIslandTest, TheTripWaitsForThePlayerAndAlwaysGivesThePlayButtonBack) {
    EnterMap();
    Worlds().SwitchModel(WorldType::RAINBOW_RUN, false, true);
    // However long the player waits, the island stays the old one. Input is blocked and the play
    // button hidden until the lift-off button is clicked.
    Step(900);
    EXPECT_EQ(Manager().CurrentIsland()->Type(), WorldType::DEFAULT);
    EXPECT_TRUE(IsInputBlocked());
    EXPECT_FALSE(HasPlayButton());

    // Another transition replaces the one that still waits for the player.
    Manager().TransitionToIsland(WorldType::DEFAULT);
    AwaitMap();
    EXPECT_TRUE(HasPlayButton());
    EXPECT_FALSE(IsInputBlocked());

    Manager().TransitionToIsland(WorldType::RAINBOW_RUN);
    // Gives the transition time to reach its lift-off button before the click.
    Step(300);
    SceneObject::Find("Transitions/To the rainbow run")
        ->GetComponent<DefaultToRainbowRunIslandTransitionFlow>()
        ->OnLiftOffButtonClicked();
    AwaitMap();
    EXPECT_EQ(Manager().CurrentIsland()->Type(), WorldType::RAINBOW_RUN);
    EXPECT_TRUE(HasPlayButton());

    // The way back needs no click, so 400 steps are enough to arrive.
    Worlds().SwitchModel(WorldType::DEFAULT, false, true);
    Step(400);
    EXPECT_EQ(Manager().CurrentIsland()->Type(), WorldType::DEFAULT);
    EXPECT_TRUE(HasPlayButton());
}

TEST_F(RainbowRunIslandTest, TheTrackerShowsWhatAWinHasChanged) {
    using enum RainbowRunTrackerView::ViewState;
    RingAt(1);
    auto &view = *SceneObject::Find("Run tracker")->GetComponent<RainbowRunTrackerView>();
    auto &model = *Norvex::ServiceRef<IAchievementModelManager>()->GetFirst<RainbowRunTrackerModel>();
    Step(300);
    EXPECT_EQ(view.CurrentView(), ONE_SCORE);
    EXPECT_TRUE(model.WeeklyIntroShown());

    const auto textOf = [&](const char *path) {
        return view.GetTransform()->Find(path)->GetComponent<Label>()->Text();
    };
    struct Case {
        int32_t record, wins;
        RainbowRunTrackerView::ViewState pose;
        std::string upper, lower;
    };
    // Without a record both numbers show the 3 wins. With a record of 9, 4 wins show 4 above and 9
    // below. With 10 wins the record is beaten, so both show 10 and the box appears.
    for (const Case &each :
         {Case{0, 3, ONE_SCORE, "3", "3"}, {9, 4, TWO_SCORES, "4", "9"}, {9, 10, ONE_SCORE_WITH_BOX, "10", "10"}}) {
        // A record comes about by ending a run with that score. The third case skips this, as its
        // record of 9 already stands.
        if (each.record > model.CurrentHighScore()) {
            model.SetCurrentScore(each.record);
            model.OnEnd();
            model.SetWeeklyIntroShown(true);
        }
        model.SetCurrentScore(each.wins);
        // The score is set directly instead of being won, so the flags that tell the view about a
        // change are set by hand.
        model.ScoreIncremented = true;
        model.NewHighScoreJustReached = model.NewHighScore();
        // The view must bear several updates, as on the way back from a level.
        for (const int frames : {5, 300}) {
            Services::Event()->Dispatch<WorldTypeChanged>();
            Step(frames);
        }
        EXPECT_EQ(view.CurrentView(), each.pose);
        EXPECT_EQ(textOf("Panel/Upper/Number"), each.upper);
        EXPECT_EQ(textOf("Panel/Lower/Number"), each.lower);
    }
    EXPECT_EQ(model.BestTextIndex(), 1);
}

}

}
