/*
 * Checks the root canvas of a running level: which booster buttons beckon after a turn, and what
 * its developer commands do to the moves and the outcome. The fixture starts level 12 in its
 * constructor, so a test that replaces a service does so while the canvas is already up.
 */
#include "Game/Events/BoosterEvents.h"
#include "Game/GameFixture.h"
#include "Game/Hud/InLevelBoosterButton.h"
#include "Game/Hud/LevelCanvasView.h"

#include "Engine/UI/Screens/IUserInterfaceService.h"

namespace Tarrowby {
namespace {

class LevelCanvasTest : public GameTest {
protected:
    // Plays level 12, in which all in-game boosters can be used.
    LevelCanvasTest() {
        Player().SetUnlockedLevel(12);
        Play();
    }

    LevelCanvasView &View() {
        // The cast is to a reference, so it throws std::bad_cast if another canvas is the root,
        // for example once a level has ended.
        return dynamic_cast<LevelCanvasView &>(
            *Norvex::ServiceRef<Norvex::IUserInterfaceService>()->CurrentRootCanvasView());
    }
};

TEST_F(LevelCanvasTest, TheSuggestedBoosterBeckonsInBothLayoutsUntilTheNextTurn) {
    struct Suggestions : ISuggestedBoosterManager {
        void ClearSuggestedBoosters() override {}
        const Counts &BoostersSuggested() const override { return none; }
        const Counts &BoostersUsed() const override { return none; }
        Counts none;
        std::string GetSuggestedBooster(std::string_view, const Parameters &) override { return answer; }
        std::string answer = "SpoonBooster";
    };
    const auto suggestions = std::make_shared<Suggestions>();
    // The container shares ownership, while the test keeps its own pointer to change the answer
    // between turns.
    Norvex::Services::Container().BindInstance<ISuggestedBoosterManager>(suggestions);
    // Resolving the board ends a turn, and the thirty steps give the animators time to reach their
    // state before it is read.
    const auto beckoningAfterTurn = [&] {
        Board().Resolve("test");
        Step(30);
        std::vector<std::string> names;
        for (const InLevelBoosterButton *button : View().GetComponentsInChildren<InLevelBoosterButton>())
            if (button->GetComponent<Animator>()->CurrentState().Is("Suggested"))
                names.push_back(button->BoosterName());
        return names;
    };
    // The name comes twice because the button exists once in each layout, and both have to beckon
    // whichever is seen.
    EXPECT_THAT(beckoningAfterTurn(), testing::ElementsAre("SpoonBooster", "SpoonBooster"));
    suggestions->answer.clear();
    EXPECT_THAT(beckoningAfterTurn(), testing::IsEmpty());
}

TEST_F(LevelCanvasTest, DevelopersChangeTheMovesAndEndTheLevel) {
    Moves().SetValue(1);
    View().AddMove();
    // The moves go from 1 to 2, then back to 1 with the first ConsumeMove. The second leaves them
    // at 1, so the last move is not taken this way.
    EXPECT_EQ(Moves().GetValue(), 2);
    View().ConsumeMove();
    View().ConsumeMove();
    EXPECT_EQ(Moves().GetValue(), 1);
    // Losing and passing through both screens begins a new level, which the win below needs.
    View().Lose();
    GiveUp();
    Answer(CanvasViewType::LOSE_LEVEL);
    Answer(CanvasViewType::PRE_LEVEL);
    StepUntilReady();

    int wins = 0;
    // Two wins are asked for, one by the event of the debug menu and one by a direct call, yet
    // QuickWinLevel may come only once.
    Norvex::Services::Event()->AddEventHandler<MatchGame::QuickWinLevel>([&] { ++wins; });
    Norvex::Services::Event()->Dispatch<MatchGame::DebugMenuQuickWinLevel>();
    View().QuickWin();
    EXPECT_EQ(wins, 1);
    Await(CanvasViewType::WIN_LEVEL);
}

}
}
