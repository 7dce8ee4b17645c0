/*
 * Plays levels of several boards with their controller and views, frame by frame, and checks the
 * order of events, the moves left and what is shown. Assemble connects the views and then records
 * the level's callbacks in a list; Begin also selects the first board. Moves are chosen by the
 * greedy player on the current board's rules and resolved through the level, after which the tests
 * step until an awaited event is in the list. Later parts put praise and hints on top of such a
 * level, and the last test runs the profiler on its own.
 */
#include "Game/Events/BoosterEvents.h"
#include "Game/Events/LevelFlowEvents.h"
#include "Game/GameFixture.h"
#include "Game/Levels/Help/HintController.h"
#include "Game/Levels/Help/SmartPlayerReinforcement.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Commands/GoalCommands.h"
#include "MatchGame/Levels/LevelGames.h"
#include "MatchGame/Levels/LevelSimulator.h"
#include "MatchGame/Presentation/Levels/BoardProfiler.h"
#include "MatchGame/Presentation/Levels/BoardSetView.h"
#include "MatchGame/Presentation/Levels/LevelController.h"
#include "MatchGame/Presentation/Views/GoalViews.h"
#include "MatchGame/Presentation/Views/TileViews.h"

#include "Engine/UI/Screens/CanvasEffect.h"
#include "Engine/UI/Screens/TransformService.h"
#include "Engine/UI/Views/Views.h"
#include "Foundation/Describe.h"
#include "Hostside/Canvas/TextField.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"

#include <gmock/gmock.h>

namespace MatchGame {

namespace {

using Norvex::Services;
using testing::ElementsAre;

// Instantiates the object anew at each call and returns a bare pointer to the component inside it.
template <typename T>
T *FromContent(const std::string &name) {
    return Instantiate(ContentLoader::Current().Load<SceneObject>(name))->template GetComponentInChildren<T>(true);
}

// Plays the levels in demos/boards. "Separate" has 12 moves, and 5 more after each board. Its boards ask for 9
// strawberries, for 3 crates and 6 strawberries, and for 12 lemons.
struct SeveralBoardsTest : Tarrowby::GameTest {
    // The level is declared first and would be destroyed last, after the event list and the views.
    // Letting go of it here means that its callbacks cannot write to a list that is gone.
    ~SeveralBoardsTest() override { level.reset(); }

    // Returns the loaded definition itself and no copy. Tests rely on this: what they change here
    // before Assemble is what the level is built from.
    static LevelDefinition &Design(const std::string &name) {
        return *ContentLoader::Current().Load<LevelDefinition>("demos/boards/" + name);
    }
    void Assemble(const std::string &name, const BoardInit &init = {}) {
        level = Design(name).CreateLevelController(seed, init);
        views = FromContent<BoardSetView>("demos/boards/BoardSet");
        goals = FromContent<BlockGoalViewSet>("board/views/Goals");
        dynamic_cast<Norvex::ComponentSetBinding &>(*level->settings.levelGoalSetBindingKey).Bind(goals);
        // Views have to be handed over before Assemble, which throws if the level has no board
        // views.
        level->Initialize(*views);
        level->Initialize(*goals);
        level->Assemble();
        level->onResolve.Add([this](bool) { events.push_back("resolved"); });
        level->onBoardComplete.Add([this] { events.push_back("complete"); });
        level->onAdvanceNextBoard.Add([this] { events.push_back("advanced"); });
    }
    void Begin(const std::string &name) {
        Assemble(name);
        level->SelectBoard(0, false);
    }
    Simulator &Rules(int32_t index) { return level->Boards()[index]->GetSimulator(); }
    // Changes the rules behind the level's back. The level takes notice at its next resolve, so a
    // move has to follow before "complete" is reported.
    void MeetGoals(int32_t index) {
        for (BlockGoal &goal : Rules(index).GetBlockGoalSet()->Goals())
            goal.count = 0;
    }
    // Returns without stepping, so the turn is still under way. This lets a test interrupt it or
    // look at single frames; Move is the variant that waits.
    MatchMaker::Move StartMove() {
        Simulator &board = level->CurrentBoard()->GetSimulator();
        const MatchMaker::Move move = player.ChooseMove(board).value();
        SimplePlayer::Make(move, board);
        level->Resolve("Test", [this](bool changed) { events.push_back(changed ? "changed" : "same"); });
        return move;
    }
    MatchMaker::Move Move() {
        // An old "resolved" in the list would end the wait below at once.
        events.clear();
        const MatchMaker::Move move = StartMove();
        StepUntil([&] { return std::ranges::count(events, "resolved") > 0; });
        return move;
    }
    // Gives up after 600 frames of 0.05 seconds, which is 30 seconds of game time. The condition
    // runs before each frame and again at the end, so it must bear repeated calls. A failed
    // assertion leaves only this function, and the test goes on.
    void StepUntil(const std::function<bool()> &isOver) {
        for (int frame = 0; frame < 600 && !isOver(); ++frame)
            Step(1, TimeSpan::FromSeconds(0.05));
        ASSERT_TRUE(isOver());
    }
    // Every active goal adds its text and a space, which is why the expected strings end in one.
    std::string ShownGoals() const {
        std::string text;
        for (const GoalView *goal : goals->GoalViews())
            text += goal->IsActive() ? goal->GetComponentInChildren<Label>(true)->Text() + ' ' : "";
        return text;
    }
    // One letter for each board in order, so "x.." means that only the first is visible.
    std::string ShownBoards() {
        std::string text;
        for (const BoardController *board : level->Boards())
            text += board->View().Host()->IsActiveSelf() ? 'x' : '.';
        return text;
    }

    static constexpr int32_t seed = 5;
    std::shared_ptr<LevelController> level;
    Ref<BoardSetView> views;
    BlockGoalViewSet *goals = nullptr;
    SimplePlayer player{SimplePlayer::Greedy, 1};
    std::vector<std::string> events;
};

TEST_F(SeveralBoardsTest, ThePreviewGoesFromTheLastBoardToTheFirst) {
    Assemble("Separate");
    EXPECT_EQ(level->BoardIndex(), -1);
    EXPECT_EQ(ShownBoards(), "...");
    std::vector<std::string> toured;
    level->Preview();
    // The condition also takes notes: it adds each view's name at its first appearance, and so
    // keeps the order of the tour.
    StepUntil([&] {
        if (const BoardView *view = views->CurrentBoardView(); view && !std::ranges::count(toured, view->Name()))
            toured.push_back(view->Name());
        return level->PreviewCompleted();
    });
    EXPECT_THAT(toured, ElementsAre("Board 1", "Board 0")) << "The last one is there at once";
    EXPECT_EQ(ShownBoards(), "x..");
    EXPECT_EQ(level->BoardIndex(), 0);
    EXPECT_EQ(level->GetCurrentMoveCount(), 12);
    // Goals of the same kind are added up over the boards: 9 + 6 strawberries, 3 crates and 12
    // lemons.
    EXPECT_EQ(ShownGoals(), "15 3 12 ");

    level.reset();
    // The test never clears its reference to the views. It turns false because the views go with
    // the level, which is checked after one more frame.
    Step();
    EXPECT_FALSE(views);
}

TEST_F(SeveralBoardsTest, PlayMovesOnPastEveryBoardThatIsComplete) {
    Design("Separate")
        .boardSimulatorPrototypes[0]
        .blockGoalSet.Goals()
        .emplace_back(ContentLoader::Current().Load<BlockDetector>("board/blocks/piece/goals/Plum"), 1);
    Begin("Separate");
    Move();
    EXPECT_THAT(events, ElementsAre("changed", "resolved"));
    MeetGoals(0);
    MeetGoals(1);
    Move();
    // A single move finishes both boards. Each reports its completion before the callback is
    // answered, but the level advances just once, from board 0 to board 2.
    EXPECT_THAT(events, ElementsAre("complete", "complete", "changed", "resolved", "advanced"));
    EXPECT_EQ(ShownBoards(), "..x");
    EXPECT_EQ(level->CurrentBoard()->GetCurrentMoveCount(), 12 - 2 + 5 + 5);
    EXPECT_FALSE(level->GoalsAreMet());

    // An index past the end stays with the last board, yet still grants the 5 extra moves: 20 + 5
    // = 25.
    level->SelectBoard(7, true);
    EXPECT_EQ(ShownBoards(), "..x");
    EXPECT_EQ(level->GetCurrentMoveCount(), 25);

    MeetGoals(2);
    Move();
    // The last board reports neither "complete" nor "advanced", as no board follows it. Its end
    // shows in GoalsAreMet.
    EXPECT_THAT(events, ElementsAre("changed", "resolved"));
    EXPECT_TRUE(level->GoalsAreMet());
}

TEST_F(SeveralBoardsTest, EveryResolveIsAnsweredOnce) {
    Assemble("Separate");
    level->Resolve("Test", [this](bool changed) { events.push_back(changed ? "changed" : "same"); });
    // The answer comes without a step, and the exchange empties the list for the next part.
    EXPECT_THAT(std::exchange(events, {}), ElementsAre("same")) << "No board is selected";

    level->SelectBoard(0, false);
    StartMove();
    // The first turn is still running here. Its callback is answered with false at once, so that
    // no caller waits in vain.
    level->Resolve("Test", [this](bool) { events.push_back("second"); });
    EXPECT_EQ(events.at(0), "same") << "The second takes its place";
    StepUntil([&] { return std::ranges::count(events, "resolved") == 2; });
    EXPECT_THAT(events, testing::UnorderedElementsAre("same", "second", "resolved", "resolved"));

    MeetGoals(level->BoardIndex());
    // Releases the level from within its own event, while it is still in the middle of a turn.
    // From here on the test may only ask whether the level is still there.
    level->onBoardComplete.Add([this] { level.reset(); });
    StartMove();
    StepUntil([&] { return !level; });
}

TEST_F(SeveralBoardsTest, PiecesFlyToTheGoalOfTheirKind) {
    Begin("Separate");
    // The goal's index counts within its own board and must find its place in the level's list:
    // goal 1 of board 1 is strawberries, shown first. Every round starts from "15 3 12 " again,
    // since the command changes what is shown and not the rules.
    for (const auto &[board, goal, shown] : {std::tuple(1, 0, "15 2 12 "), {1, 1, "14 3 12 "}, {2, 0, "15 3 11 "}}) {
        level->SelectBoard(board, false);
        // For a while the old and the new board are both visible, so this waits until the change
        // is over.
        StepUntil([&] { return std::ranges::count(ShownBoards(), 'x') == 1; });
        level->CurrentBoard()->ExecuteCommand<CollectDoober>({}, goal, "", Vector2Int(), Vector2Int::One, 1, nullptr,
                                                             0u, false, nullptr, false);
        Step();
        EXPECT_EQ(ShownGoals(), shown);
    }
}

TEST_F(SeveralBoardsTest, AContiguousLevelPlaysAsItIsSimulated) {
    // Has to be set before the level and its simulation are made, so that both scores are
    // multiplied alike.
    Design("Contiguous").prototype.scoreMultiplier = 1.25f;
    Begin("Contiguous");
    LevelSimulator simulated(Design("Contiguous"), {.seed = seed, .moveCount = 15});
    EXPECT_EQ(views->TransitionMask()->GridSize(), Vector2Int(9, 7));
    const auto piecesOnTop = [&] { return Rules(0).Board().CountBlocksWithName(NameId("Piece")); };

    for (int turn = 0; turn < 20 && !level->GoalsAreMet(); turn++) {
        Simulator &board = *simulated.CurrentBoard()->simulator;
        // The move is played out in the level first and then repeated in the simulation. Both
        // started from the same seed, so the boards must agree after each turn.
        SimplePlayer::Make(Move(), board);
        simulated.SetCurrentMoveCount(simulated.GetCurrentMoveCount() - 1);
        simulated.Resolve("Test", {}, &board.CountingQueue());
        // Comparing both boards in every turn stops the test at the first one that differs, and
        // not at the end, where the cause would be hard to find.
        for (int32_t index : {0, 1})
            ASSERT_EQ(DescribeBoard(Rules(index).Board()), DescribeBoard(simulated.Boards()[index].simulator->Board()));
    }
    EXPECT_TRUE(level->GoalsAreMet());
    EXPECT_LT(piecesOnTop(), 35) << "The lower board is refilled from it";
    EXPECT_EQ(level->GetCurrentMoveCount(), simulated.GetCurrentMoveCount());
    EXPECT_EQ(level->TryGetComponent<IntGoal>(level->settings.scoreBindingKey)->Count(), simulated.GetCurrentScore());
}

TEST_F(SeveralBoardsTest, ADeltaIsAppliedOnceByTheRulesOrByTheLevel) {
    const auto delta = std::make_shared<Tuning::LevelDelta>();
    delta->moveAdjustment = 2;
    delta->board.emplace(2);
    // The second board has two goals, crates and strawberries. The rules leave the 3 crates alone
    // and set the strawberries from 6 to 4.
    delta->board->at(1).objectiveCounts = {{-1, 4}};
    const auto totals = [&] {
        return std::array{Rules(0).TotalGoalCount(false), Rules(1).TotalGoalCount(false),
                          Rules(2).TotalGoalCount(false)};
    };
    Assemble("Separate", {.tuningData = {delta}});
    EXPECT_THAT(totals(), ElementsAre(9, 3 + 4, 12)) << "To the rules -1 means unchanged";
    EXPECT_EQ(level->GetCurrentMoveCount(), 14);

    level = Design("Separate").CreateLevelController(seed, {});
    // Given to the level instead, the same delta turns the -1 into a count of 1, hence 1 + 4.
    level->TuningDatas = {delta};
    // Without views it must throw, but the attempt does no lasting harm: the same level is
    // initialized and assembled right after.
    EXPECT_THROW(level->Assemble(), InvalidOperationError);
    level->Initialize(*FromContent<BoardSetView>("demos/boards/BoardSet"));
    level->Assemble();
    EXPECT_THAT(totals(), ElementsAre(9, 1 + 4, 12));
}

TEST_F(SeveralBoardsTest, TheBoardsAreFittedIntoTheirArea) {
    Begin("Separate");
    auto *area = SceneObject::New("Area")->AddComponent<RectTransform>();
    // One area serves under both names, so the result does not depend on which orientation is in
    // use. It is registered after the level has begun, so the view has to follow it from then on.
    for (const char *name : {BoardSetView::PORTRAIT_AREA, BoardSetView::LANDSCAPE_AREA})
        Norvex::ServiceRef<Norvex::TransformService>()->Register(name, *area);
    // Turning the area on its side exchanges the two offsets of the middle, while the tiles keep
    // their size of 2.
    for (const auto &[size, middle] : {std::pair(Vector2(16, 24), Vector2(0, -4)), {{24, 16}, {-4, 0}}}) {
        area->SetSizeDelta(size);
        Step();
        EXPECT_EQ(views->TileWorldSize(), Vector2(2, 2));
        EXPECT_EQ(level->CurrentBoard()->View().WorldCenterPosition().XY(), middle);
    }
}

// --- Praise and hints ---

struct ManagerOfSeveralBoards final : ILevelManager {
    SceneObject *LevelRoot() const override { return nullptr; }
    IBoardController *GetBoardController() const override { return level; }
    // The answer is the same whatever the level does, so between two boards the help still
    // believes that play goes on.
    LevelState LevelStatus() const override { return LevelState::PLAYING; }
    void LoadLevel(const Action &) override {}
    static void Describe(TypeDescription<ManagerOfSeveralBoards> type) { type.Interface<ILevelManager>(); }
    // Only borrowed. The fixture owns the level.
    IBoardController *level = nullptr;
};

// The game's own level manager plays no levels of several boards, so the services get one that does, and an event bus
// of their own.
struct HelpOnSeveralBoardsTest : SeveralBoardsTest {
    // No board is selected yet, so a test can create its listeners first. They must come after
    // these bindings, or they would listen on another event bus.
    HelpOnSeveralBoardsTest() {
        Assemble("Separate");
        manager->level = level.get();
        Services::Container().BindInstance<ILevelManager>(manager);
        Services::Container().BindInstance<Norvex::EventService>(std::make_shared<Norvex::EventService>());
    }
    const std::shared_ptr<ManagerOfSeveralBoards> manager = std::make_shared<ManagerOfSeveralBoards>();
};

TEST_F(HelpOnSeveralBoardsTest, PraiseIsGivenOnALaterBoard) {
    // Never called by name, but it has to exist before the events below are sent, and to live
    // until the effect is counted.
    const Tarrowby::SmartPlayerReinforcementService praise;
    Services::Event()->Dispatch<LevelLoadComplete>();
    level->SelectBoard(1, false);
    const auto shown = [] { return Stage::Current().FindComponents<Norvex::CanvasEffect>().size(); };
    const size_t before = shown();
    Combo combo;
    combo.block0 = combo.block1 = ContentLoader::Current().Load<BlockDefinition>("board/blocks/bomb/Bomb");
    level->CurrentBoard()->ExecuteCommand<MadeCombo>({}, DualVector2{{2, 2}, {2, 3}}, combo, 0u);
    Step(10);
    EXPECT_EQ(shown(), before + 1);
}

TEST_F(HelpOnSeveralBoardsTest, HintsRestBetweenTwoBoardsAndGoOnWithTheNext) {
    Tarrowby::HintControllerServiceInstaller::Config config;
    for (const char *name : {"help/Moves", "help/Combos"})
        config.hintModules.push_back(ContentLoader::Current().Load<Tarrowby::AbstractHintModuleDefinition>(name));
    const Tarrowby::HintController hints(config, *Services::Event(), *manager);
    // The level reports through callbacks while the hints listen on the event bus, so these two
    // lines carry the news across.
    level->onBoardComplete.Add([] { Services::Event()->Dispatch<Tarrowby::BoardComplete>(); });
    level->onAdvanceNextBoard.Add([] { Services::Event()->Dispatch<Tarrowby::AdvanceNextBoard>(); });
    const auto blink = ContentLoader::Current().Load<Norvex::AnimatorViewParameter>("board/views/triggers/Blink");
    // Asks for the current board at each call, so the same check serves for the second board
    // later.
    const auto isHinted = [&] {
        return std::ranges::any_of(level->CurrentBoard()->View().blockViewMap,
                                   [&](const auto &entry) { return entry.second->IsAnimationActive(*blink); });
    };
    Services::Event()->Dispatch<LevelLoadComplete>();
    level->SelectBoard(0, false);
    Services::Event()->Dispatch<Tarrowby::PreGameBoostersFlowComplete>();
    StepUntil(isHinted);

    MeetGoals(0);
    StartMove();
    // Stops at the very frame in which the second board becomes current, when hints must still
    // rest. They come back only after "advanced" has been recorded.
    StepUntil([&] { return level->BoardIndex() == 1; });
    EXPECT_TRUE(hints.TriggerHintsDisabled());
    StepUntil(isHinted);
    EXPECT_EQ(events.back(), "advanced");

    BoardController &board = *level->CurrentBoard();
    const BlockDefinition &bomb = *board.Board().GetBlockDefinition(NameId("Bomb"));
    for (int32_t x : {2, 3})
        board.Board().SetBlockModel({x, 3, 1}, &bomb.CreateModel(0, board.Board()));
    // The bombs were put straight into the model, which leaves the views behind, so they have to
    // be brought up to date before the turn.
    board.SyncBlockViewsWithModel();
    Step();
    const auto effects = [&] { return board.View().GetComponentsInChildren<ParticleSystem>().size(); };
    const size_t before = effects();
    level->Resolve("Test");
    Step(5);
    EXPECT_GT(effects(), before) << "A combo sparkles after a turn on this board too";
}

// --- The profiler ---

using BoardProfilerTest = Tarrowby::GameTest;

TEST_F(BoardProfilerTest, CountsSlowWindowsAndGoesRoundItsBoards) {
    SceneObject *scene = Instantiate(ContentLoader::Current().Load<SceneObject>("demos/boards/Profiler"));
    auto &profiler = *scene->GetComponentInChildren<BoardProfiler>();
    const auto partAt = [&](const char *path) { return scene->GetTransform()->Find(path)->Host(); };
    const Label &caption = *partAt("Hud/Readings/Figures")->GetComponent<Label>();
    TextField &minimum = *partAt("Hud/Settings/Minimum/Field")->GetComponent<TextField>();
    // Ten frames of 1/16 second make a rate of 16. All the durations here are powers of two, which
    // floating point holds exactly, so the figures come out whole.
    Step(10, TimeSpan::FromSeconds(0.0625));
    EXPECT_THAT(caption.Text(), testing::EndsWith("\nMisses: 1\nFramerate: 16 \nSlowest: 16"));
    minimum.SetText("40");
    // An emptied field must not count as a minimum of 0, or the next window, at a rate of 32,
    // would not be a miss. The slowest rate stays 16.
    minimum.SetText("");
    Step(10, TimeSpan::FromSeconds(0.03125));
    EXPECT_THAT(caption.Text(), testing::EndsWith("\nMisses: 2\nFramerate: 32 \nSlowest: 16"));
    // These four frames leave a window unfinished. Reset has to drop them too, or they would spoil
    // the 64 that is expected next.
    Step(4);
    profiler.Reset();
    Step(10, TimeSpan::FromSeconds(0.015625));
    EXPECT_THAT(caption.Text(), testing::EndsWith("\nMisses: 0\nFramerate: 64 \nSlowest: 64"));

    const std::string first = DescribeBoard(profiler.Board()->Board());
    profiler.LoadPrevious();
    EXPECT_NE(DescribeBoard(profiler.Board()->Board()), first);
    profiler.LoadNext();
    // Going back and forth yields the same description, so a board has to be set up identically
    // each time it is loaded.
    EXPECT_EQ(DescribeBoard(profiler.Board()->Board()), first);
}

}

}
