/*
 * Checks how the chef beside the board reacts to moves, combos, cascades and the start of a level.
 * His animator is switched off, so the triggers set by his controller stay pending, and the
 * fixture reads them as text. A test sends an event or shows a command, then compares what he was
 * told since the last reading.
 */
#include "Game/Events/HudEvents.h"
#include "Game/GameFixture.h"
#include "Game/Levels/Chef/GameboardUIAvatarController.h"
#include "MatchGame/Board/BlockDefinition.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Mechanics/Matching/MatchCombos.h"

#include "Hostside/Animation/Animator.h"
#include "Hostside/Scene/ContentLoader.h"

namespace Tarrowby {
namespace {

using Norvex::Services;

// The chef stands still, so that the test can see what he is told to do.
struct ChefTest : GameTest {
    ChefTest() {
        Player().SetUnlockedLevel(12);
        Play();
        Body().SetEnabled(false);
        // Throws away what the start of the level told him, so that the tests begin with nothing
        // pending.
        Told();
    }
    static GameboardUIAvatarController &Chef() {
        return *SceneObject::Find("Chef")->GetComponent<GameboardUIAvatarController>();
    }
    static Animator &Body() { return *Chef().GetComponent<Animator>(); }
    // Reading also resets the triggers, so each is reported once. Several are joined without a
    // gap.
    static std::string Told() {
        std::string told;
        for (const std::string &trigger : Body().PendingTriggers()) {
            told += trigger;
            Body().ResetTrigger(trigger);
        }
        return told;
    }
    // Takes no step in between: the reaction has to come while the event is being sent.
    template <typename Event>
    static std::string After(Event event = {}) {
        Services::Event()->Dispatch(event);
        return Told();
    }
    std::string AfterCombo(const char *first, const char *second) {
        combo.block0 = ContentLoader::Current().Load<MatchGame::BlockDefinition>(first);
        combo.block1 = ContentLoader::Current().Load<MatchGame::BlockDefinition>(second);
        Board().ExecuteCommand<MatchGame::MadeCombo>({}, MatchGame::DualVector2{{2, 2}, {2, 3}}, combo, 0u);
        Step(2);
        return Told();
    }

    MatchGame::Combo combo;
};

TEST_F(ChefTest, HeJudgesTheGoalsByTheMovesThatAreLeft) {
    const int32_t goalsAtStart = Levels().GameStartGoalCount();
    std::vector<MatchGame::BlockGoal> &goals = Board().GetSimulator().GetBlockGoalSet()->Goals();
    // Rounded up, so 25 moves would give 13.
    const int32_t half = (Board().GetCurrentMoveCount() + 1) / 2;
    struct Case {
        int32_t movesLeft;
        int32_t percentOfGoalsLeft;
        const char *trigger;
    };
    // The order matters, since all cases run on the same chef. He speaks up at certain numbers of
    // moves only: with 40 % left, 5 moves set a trigger and 4 do not. At half the moves 40 % makes
    // him hopeful, but 60 % leaves him silent.
    for (const auto &[movesLeft, percentOfGoalsLeft, trigger] : {Case{half, 40, "hopeful"},
                                                                 {8, 60, "worried"},
                                                                 {5, 60, "worried"},
                                                                 {5, 40, "low_moves"},
                                                                 {4, 40, ""},
                                                                 {half, 60, ""}}) {
        // The first goal carries all that is left and the others are cleared, so the sum is the
        // wanted share. Of 50 goals, 40 % would be 20.
        for (MatchGame::BlockGoal &goal : goals)
            goal.count = 0;
        goals.front().count = goalsAtStart * percentOfGoalsLeft / 100;
        MatchGame::LevelMoveConsume move;
        move.value = movesLeft;
        EXPECT_EQ(After(move), trigger) << movesLeft << " moves, " << percentOfGoalsLeft << " %";
    }
}

TEST_F(ChefTest, HeCheersCombosAndCascadesAndGoesBackToHisLastMood) {
    EXPECT_EQ(After<GameboardAvatarPreviousIdleEvent>(), "neutral_idle");
    EXPECT_EQ(AfterCombo("board/blocks/bomb/Bomb", "board/blocks/rainbow/Rainbow"), "combo");
    EXPECT_EQ(After<GameboardAvatarPreviousIdleEvent>(), "neutral_idle") << "That left his mood as it was";
    EXPECT_EQ(AfterCombo("board/blocks/rainbow/Rainbow", "board/blocks/rainbow/Rainbow"), "rainbows");
    // Two rainbows do change his mood, unlike the combo before, so going back to idle now gives
    // another trigger.
    EXPECT_EQ(After<GameboardAvatarPreviousIdleEvent>(), "excited");

    std::string told;
    for (const int32_t count : {2, 3, 4}) {
        Board().ExecuteCommand<MatchGame::Cascade>({}, count, 0u);
        Step(2);
        told += Told() + ";";
    }
    // The semicolons part the three cascades: a count of 2 gives nothing, 3 a cheer, and 4 nothing
    // more.
    EXPECT_EQ(told, ";cascade;;");
}

TEST_F(ChefTest, TimersDontWaitForHimWhereHeDoesNotCome) {
    int entrances = 0;
    Services::Event()->AddEventHandler<GameboardUIAvatarEntranceComplete>([&] { ++entrances; });
    MatchGame::LevelLoadComplete loaded;
    // At this difficulty he stays away. His entrance is reported as complete while the event is
    // still being sent, so whoever waits for it can go on.
    loaded.difficultyIndicator = 4;
    Services::Event()->Dispatch(loaded);
    EXPECT_GT(entrances, 0);
    EXPECT_EQ(Told(), "");

    loaded.difficultyIndicator = 1;
    entrances = 0;
    Services::Event()->Dispatch(loaded);
    // Here he does come, so the report must wait until he has arrived, some frames later.
    EXPECT_EQ(entrances, 0);
    Step(60);
    EXPECT_GT(entrances, 0);
}

}
}
