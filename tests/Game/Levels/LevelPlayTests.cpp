/*
 * Plays levels in the running game through simulated touches, events and popups, and checks board,
 * score, moves and level status along the way. Most tests drive one fixture, whose helpers turn
 * board cells into screen points, drag between them and step frames until the board is ready
 * again. A second fixture builds on it and swaps in a manager with a single power. Two tests play
 * the same seed on a bare simulator next to the game, and any difference in board, score or moves
 * fails them.
 */
#include "BoardPowers/ManagerModules.h"
#include "BoardPowers/Modules/ChargingModule.h"
#include "Game/GameFixture.h"
#include "Game/Hud/InLevelBoosterButton.h"
#include "Game/Levels/PostWinBoardMechanics.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Powers/BlindPowers.h"
#include "Game/Powers/PowerManagerService.h"
#include "Game/UI/BasicMessagePopup.h"
#include "MatchGame/Commands/FlowCommands.h"
#include "MatchGame/Levels/LevelGames.h"
#include "MatchGame/Levels/LevelSimulator.h"
#include "MatchGame/Mechanics/Matching/Match.h"
#include "MatchGame/Mechanics/Matching/Shuffle.h"

#include "Engine/Services/EventBroker.h"
#include "Engine/UI/Screens/CanvasEffect.h"
#include "Foundation/Format.h"
#include "Game/Events/BoosterEvents.h"
#include "Game/Events/EconomyEvents.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Window/Input.h"
#include "Hostside/Window/Screen.h"

using namespace Tarrowby;
using namespace MatchGame;
using Norvex::Services;

namespace {

// The whole game from its start, with the first level on the screen.
struct LevelPlayTest : GameTest {
    // Gets every test onto the first level before its body runs, so a test that needs another
    // level has to leave this one through GoTo.
    LevelPlayTest() { Play(); }

    // Looked up on each call instead of being kept, so a test reads whatever level is current at
    // that moment.
    ILevelDataPayload &Payload() { return *Norvex::ServiceRef<ILevelDataPayload>(); }
    // Leaves the current level for one that is played from a seed.
    void GoTo(int32_t level, int32_t seed) {
        // The handler must be in place before Play, because the seed is set when the level
        // definition arrives. It serves one dispatch only, so later levels are not bound to this
        // seed. The lambda copies the seed, as it runs outside this statement.
        Services::Event()->OnNextDispatch<LevelDefinitionSetEvent>(
            [=, this] { Levels().CurrentLevelSeed().Value = seed; });
        Player().SetUnlockedLevel(level);
        Leave();
        Play();
        // A failed ASSERT leaves only this helper, not the test that called it, so the test then
        // goes on in the wrong level.
        ASSERT_EQ(Payload().CurrentLevel(), level);
    }
    // Goes on to the same level after a loss, to the next one after a win.
    void GoOn(CanvasViewType::Id end) {
        // The end popup has to be answered first, since the popup before the level comes up only
        // after it. The board takes moves once StepUntilReady returns.
        Answer(end);
        Answer(CanvasViewType::PRE_LEVEL);
        StepUntilReady();
    }
    // Goes from cell to world to screen with the camera as it is now. A point computed before a
    // change of the window size is stale, so ask again after each change.
    Vector2 PointOf(const Vector2Int &cell) {
        return Camera::Main()->WorldToScreenPoint(Board().View().GetWorldPosition({cell, 0})).XY();
    }
    // Steps one frame after each phase, so that the game sees the touch begin, move and end
    // separately instead of all in one frame.
    void Drag(const Vector2 &from, const Vector2 &to) {
        Hostside::Input::PostTouch(TouchPhase::Began, from);
        Step();
        Hostside::Input::PostTouch(TouchPhase::Moved, to);
        Step();
        Hostside::Input::PostTouch(TouchPhase::Ended, to);
        Step();
    }
    // The player is created afresh with seed 1 on each call, so an unchanged board yields the same
    // move again. The move is taken from the simulator, but made with a real drag that passes
    // through the game's input checks.
    void MakeMove(SimplePlayer::Kind kind = SimplePlayer::Random) {
        const auto move = SimplePlayer(kind, 1).ChooseMove(Board().GetSimulator());
        ASSERT_TRUE(move);
        Drag(PointOf((*move)[0]), PointOf((*move)[1]));
    }
};

TEST_F(LevelPlayTest, ADragSwapsAndAfterTheLastMoveTheLevelBeginsAgain) {
    const int32_t moves = Moves().GetValue();
    EXPECT_EQ(moves, Payload().GetLevelDefinition()->MoveCount());
    // A drag of 19 pixels to the right must not count as a swap, so the state stays SWAP and no
    // move is spent.
    const Vector2 corner = PointOf({0, 0});
    Drag(corner, corner + Vector2(19, 0));
    EXPECT_EQ(State(), MatchGame::InputState::SWAP) << "Too short for a swap";

    MakeMove();
    EXPECT_EQ(State(), MatchGame::InputState::RESOLVING);
    StepUntilReady();
    EXPECT_EQ(Moves().GetValue(), moves - 1);
    EXPECT_GT(Score().GetValue(), 0);

    // Boosters that were held back now have their turn.
    Step(3);
    // Makes the next move the last one, without playing the level down to it.
    Moves().SetValue(1);
    MakeMove();
    GiveUp();
    Await(CanvasViewType::LOSE_LEVEL);
    EXPECT_EQ(Levels().LevelStatus(), LevelState::LOST);
    EXPECT_EQ(State(), MatchGame::InputState::DISABLED);
    // After a loss the same level starts over: still level 1, with the full number of moves from
    // the start of the test and a score of 0.
    GoOn(CanvasViewType::LOSE_LEVEL);
    EXPECT_EQ(Payload().CurrentLevel(), 1);
    EXPECT_EQ(Moves().GetValue(), moves);
    EXPECT_EQ(Score().GetValue(), 0);
}

TEST_F(LevelPlayTest, AFirstMoveCanWinAndOpensTheNextLevel) {
    // Seed 3 fixes the board on which the drag from (4, 2) to (3, 2) below makes a match. With
    // another seed, those cells would have to be chosen again.
    GoTo(1, 3);
    std::vector<std::string> ends;
    // Both win events write to one list, so the check below also proves that each came exactly
    // once and that both carry level 1, although the next level is about to open.
    Services::Event()->AddEventHandler<LevelPreWinEvent>(
        [&](LevelPreWinEvent &event) { ends.push_back(Format("{0} {1}", event.levelNumber, event.isLevelingUp)); });
    Services::Event()->AddEventHandler<LevelWinEvent>(
        [&](LevelWinEvent &event) { ends.push_back(Format("{0} {1}", event.levelNumber, event.isLevelingUp)); });
    // The first move takes a heart, and as it wins the level, the heart comes back.
    std::vector<int32_t> hearts;
    Services::Event()->AddEventHandler<HeartsChangedEvent>(
        [&](HeartsChangedEvent &event) { hearts.push_back(event.current); });
    // One piece is enough for each goal now, which lets a single move win the level.
    for (BlockGoal &goal : Board().GetSimulator().GetBlockGoalSet()->Goals())
        goal.count = 1;
    Drag(PointOf({4, 2}), PointOf({3, 2}));
    Await(CanvasViewType::WIN_LEVEL);
    EXPECT_EQ(Levels().LevelStatus(), LevelState::WON);
    EXPECT_THAT(ends, testing::ElementsAre("1 True", "1 True"));
    EXPECT_THAT(hearts, testing::ElementsAre(4, 5));
    // One move is spent, so MoveCount - 1 are left, and each is worth ScorePerMove at the end.
    // With 20 moves that makes 19 times ScorePerMove. It is a lower bound because the winning move
    // itself scores as well.
    EXPECT_GE(Score().GetValue(),
              MatchGame::LevelSimulator::ScorePerMove * (Payload().GetLevelDefinition()->MoveCount() - 1));
    GoOn(CanvasViewType::WIN_LEVEL);
    EXPECT_EQ(Payload().CurrentLevel(), 2);
}

TEST_F(LevelPlayTest, ALevelCanBeWonAndLeftInOtherWays) {
    // Each handler overwrites this text, so it tells how the latest level ended.
    std::string end;
    Services::Event()->AddEventHandler<LevelWinEvent>(
        [&](LevelWinEvent &event) { end = Format("{0} stars", event.stars); });
    Services::Event()->AddEventHandler<LevelLoseEvent>([&] { end = "lost"; });
    Services::Event()->AddEventHandler<LevelQuitEvent>([&] { end = "quit"; });

    // No move has been made yet, so leaving counts as quitting. After a move, further down, the
    // same Leave counts as a loss.
    Leave();
    EXPECT_EQ(end, "quit");
    // Asks to quit once more when the level has already been left. The next Play must still bring
    // up a level.
    Flow().QuitLevel();
    Play();
    MakeMove();
    StepUntilReady();
    Leave();
    EXPECT_EQ(end, "lost") << "It has cost a move";

    Play();
    const int32_t moves = Moves().GetValue();
    // No move has been made, so every move is still there to be turned into points. The score is
    // exact at once, before a single frame is stepped.
    Services::Event()->Dispatch<QuickWinLevel>();
    EXPECT_EQ(Score().GetValue(), moves * MatchGame::LevelSimulator::ScorePerMove);
    Await(CanvasViewType::WIN_LEVEL);
    // The level number stays at 1 while the win popup is open and rises when the player goes on.
    // Two wins therefore end at level 3.
    EXPECT_EQ(Payload().CurrentLevel(), 1);
    GoOn(CanvasViewType::WIN_LEVEL);

    WinLevelWithStars twoStars;
    twoStars.Stars = 2;
    Services::Event()->Dispatch(twoStars);
    Await(CanvasViewType::WIN_LEVEL);
    EXPECT_EQ(end, "2 stars");
    // The scores are indexed from 0, so index 1 is the one that belongs to two stars.
    EXPECT_EQ(Score().GetValue(), Payload().GetLevelDefinition()->modelPrototype.scores[1]) << "Whatever follows";
    GoOn(CanvasViewType::WIN_LEVEL);
    EXPECT_EQ(Payload().CurrentLevel(), 3);
}

TEST_F(LevelPlayTest, ATurnThatEndsBehindAPopupCounts) {
    // The quit popup opens while the last turn is still resolving, and 300 frames let that turn
    // finish behind it. Once the popup is declined, the loss must still be noticed, or the level
    // would stand there with no moves left.
    Moves().SetValue(1);
    MakeMove();
    Flow().QuitLevel();
    Await(CanvasViewType::QUIT_LEVEL_V2);
    Step(300);
    Answer(CanvasViewType::QUIT_LEVEL_V2, false);
    GiveUp();
    Await(CanvasViewType::LOSE_LEVEL);
}

TEST_F(LevelPlayTest, ATurnThatOutlastsAPopupIsWaitedFor) {
    Action goOn;
    // Holds the turn open: the command that ends resolving is caught and its continuation kept, so
    // the turn cannot finish until goOn is called.
    Board().Commands().SetPreProcessor<ResolveEnd>(
        [&](ResolveEnd &, BoardController &, const Action &resume) { goOn = resume; });
    MakeMove();
    Flow().QuitLevel();
    Answer(CanvasViewType::QUIT_LEVEL_V2, false);
    // Closing the popup must not hand the board back to the player while the turn is unfinished.
    // After 60 frames it still reads RESOLVING, not SWAP.
    Step(60);
    EXPECT_EQ(State(), MatchGame::InputState::RESOLVING);
    // Removes the hook before resuming, so that the end of a later turn is not caught as well.
    Board().Commands().SetPreProcessor<ResolveEnd>({});
    goOn();
    StepUntilReady();
}

TEST_F(LevelPlayTest, TheBoardTellsWhenItIsShuffledForLackOfMoves) {
    const Simulator &board = Board().GetSimulator();
    // The alert is the same command for both mechanics, and its sender makes the difference: one
    // from Match leaves the counter at 0, one from Shuffle raises it to 1.
    Board().ExecuteCommand<GenericAlert>({}, *board.GetMechanic<Match>(), 0u);
    EXPECT_EQ(Levels().NumNoMoveShuffle, 0);
    Board().ExecuteCommand<GenericAlert>({}, *board.GetMechanic<Shuffle>(), 0u);
    EXPECT_EQ(Levels().NumNoMoveShuffle, 1);
    // The notice to the player appears as a canvas effect, which must exist two frames later.
    Step(2);
    EXPECT_NE(Stage::Current().FindComponents<Norvex::CanvasEffect>().size(), 0);
}

TEST_F(LevelPlayTest, GoalsMovesAndLegalMovesDecideHowItStands) {
    // Sets moves and legal moves directly and asks the state manager for its verdict, so no turn
    // has to be played. The simulator stores the opposite flag, hence the negation.
    const auto check = [&](int32_t moves, bool hasLegalMove) {
        Moves().SetValue(moves);
        Board().GetSimulator().SetBoolData(Simulator::DataKey::NoLegalMoves, !hasLegalMove);
        return Levels().GetModule<LevelStateManager>()->CheckState();
    };
    EXPECT_EQ(check(1, true), LevelState::PLAYING);
    EXPECT_EQ(check(0, true), LevelState::LOST);
    EXPECT_EQ(check(1, false), LevelState::LOST);
    // While the purchase is under way, the verdict is put off: even with no moves and no legal
    // move the level goes on. Once it is complete, 0 moves lose again.
    Services::Event()->Dispatch<DesperateBuyPurchaseFlowStartEvent>();
    EXPECT_EQ(check(0, false), LevelState::PLAYING);
    Services::Event()->Dispatch<DesperateBuyPurchaseFlowCompleteEvent>();

    EXPECT_EQ(check(0, true), LevelState::LOST);
    // The check before this left the level with a legal move, so five new moves are all it needs
    // to go on. The callback must run and the status return to PLAYING.
    Moves().SetValue(5);
    bool goesOn = false;
    ReEnterGame again;
    again.Callback = [&] { goesOn = true; };
    Services::Event()->Dispatch(again);
    Step(30);
    EXPECT_TRUE(goesOn);
    EXPECT_EQ(Levels().LevelStatus(), LevelState::PLAYING);

    BlockGoalSet &goals = *Board().GetSimulator().GetBlockGoalSet();
    // Leaves 6 of 30 to collect, so (30 - 6) / 30 gives 80 percent.
    goals.Goals()[0].count = 6;
    EXPECT_EQ(Levels().GoalRatio(0), 80.0f) << "24 of 30 are there";
    // Reports the goals as complete by hand, though pieces are still to be collected. From here on
    // 0 moves win instead of losing, but a board without a legal move still loses.
    goals.onComplete.Invoke(true);
    EXPECT_EQ(check(0, true), LevelState::WON);
    EXPECT_EQ(check(1, false), LevelState::LOST);
}

TEST_F(LevelPlayTest, SwapsAreRefusedWhileTheBoardBelongsToSomethingElse) {
    struct Cutout final : Norvex::ITutorialCutout, Target {
        bool AllowInput(const Vector2 &point) const override { return (point - place).SqrMagnitude() < 1; }
        void Apply(std::span<Color32>, int32_t, int32_t, Color32) override {}
        Rect GetBoundingBox() override { return {}; }
        Vector2 place;
    };
    Cutout cutout;
    Norvex::ShowTutorialOverlay tutorial;
    // The event holds a plain pointer, so the cutout must outlive each dispatch of it.
    tutorial.cutouts.push_back(&cutout);
    Norvex::ResetTutorialComponents refresh;
    // A reset that merely refreshes the tutorial must leave the block in force, which the last
    // case checks.
    refresh.refreshing = true;

    const auto events = Services::Event();
    // Each pair takes the board away and gives it back. The second half must undo the first
    // completely, or the cases after it would pass for the wrong reason.
    const std::pair<std::function<void()>, std::function<void()>> cases[] = {
        {[&] { Flow().StateAnimator().SetBool(GameControllerState::PAUSED, true); },
         [&] { Flow().StateAnimator().SetBool(GameControllerState::PAUSED, false); }},
        {[&] { Services::Popup()->SetNextPopup(std::make_shared<BasicMessagePopupConfig>()); },
         [&] {
             // The popup needs some frames to go away before the board is free again.
             Services::Popup()->ClearPopups();
             Step(15);
         }},
        {[&] { events->Dispatch<BoosterInputEnableEvent>(); }, [&] { events->Dispatch<BoosterUseCanceledEvent>(); }},
        {[&] { events->Dispatch(tutorial); }, [&] { events->Dispatch<Norvex::HideTutorialOverlay>(); }},
        {[&] {
             events->Dispatch(tutorial);
             events->Dispatch(refresh);
         },
         [&] { events->Dispatch<Norvex::HideTutorialOverlay>(); }},
    };
    for (const auto &[begin, end] : cases) {
        begin();
        // The board does not change while swaps are refused, so each case tries the same move. A
        // refused drag leaves the state at SWAP, an accepted one would turn it to RESOLVING.
        MakeMove();
        EXPECT_EQ(State(), MatchGame::InputState::SWAP);
        end();
    }
    // The counterproof: with nothing in the way, the very same drag is accepted, so it was not the
    // move itself that was refused.
    MakeMove();
    EXPECT_EQ(State(), MatchGame::InputState::RESOLVING);
}

TEST_F(LevelPlayTest, WhatIsShownIsWhatTheRulesPlayAlone) {
    for (const int32_t number : {3, 9, 20}) {
        // The number serves as level and as seed, and the lone simulator below gets the same two,
        // so both start from the same board.
        GoTo(number, number);

        BoardInit init;
        init.seed = number;
        init.moveCount = Payload().GetLevelDefinition()->MoveCount();
        LevelSimulator alone(*Payload().GetLevelDefinition(), init);
        Simulator &board = *alone.CurrentBoard()->simulator;
        int32_t score = 0;
        // The bare simulator reports points only as they arise, so they are summed here. The
        // handler must be added before the entrance is resolved, or points from it would be
        // missing.
        board.onScoreDelta.Add([&](int32_t points, Queue &) { score += points; });
        // Repeats the entrance that the game plays when a level opens. The input is switched on,
        // resolved and switched off before the first comparison.
        board.InjectInput<GameEntranceInput>("Test", true);
        board.Resolve("Test", &board.CountingQueue());
        board.InjectInput<GameEntranceInput>("Test", false);

        // One player serves all six turns, so its random choices run on from turn to turn instead
        // of starting over.
        SimplePlayer player(SimplePlayer::Random, number);
        for (int turn = 0; turn < 6; ++turn) {
            // Compares at the start of a turn, so a difference is reported for the turn after the
            // one that caused it. After the sixth turn only score and moves are compared.
            ASSERT_EQ(DescribeBoard(Board().Board()), DescribeBoard(board.Board()))
                << "level " << number << " turn " << turn;
            // The move is chosen on the lone board before it is made there, then dragged on the
            // shown one. Both boards must be equal at this point, or the drag might not be legal.
            const auto move = player.ChooseMove(board);
            ASSERT_TRUE(move);
            SimplePlayer::Make(*move, board);
            board.Resolve("Test", &board.CountingQueue());
            Drag(PointOf((*move)[0]), PointOf((*move)[1]));
            // Changes of the window in the middle of a turn make no difference.
            Step(10);
            Screen::SetSize(turn % 2 ? Vector2Int(1280, 720) : Vector2Int(1080, 1920));
            StepUntilReady();
        }
        EXPECT_EQ(Score().GetValue(), score);
        EXPECT_EQ(Moves().GetValue(), board.CurrentMoveCount());
    }
}

// A power that any eight pieces charge, and that hits a cross in the middle of the board.
constexpr std::string_view samplePower = R"({
    "type": "PowerDefinition",
    "action": "#rounds",
    "modules": ["#events", "#cells", "#charge"],
    "#events": { "type": "EventsModuleDefinition" },
    "#cells": { "type": "GridKeysModuleDefinition" },
    "#charge": { "type": "ChargingModuleDefinition", "count": 8 },
    "#rounds": { "type": "ForLoopActionDefinition", "loopCount": -1, "action": "#round" },
    "#round": {
        "type": "PowerActionSequenceDefinition",
        "actions": ["#collect", "#wait", "#take", "#middle", "#row", "#column", "#resolve", "#empty", "#giveBack"]
    },
    "#collect": { "type": "OnBlockBreakActionDefinition" },
    "#wait": { "type": "WaitEventActionDefinition", "eventName": "powers/events/Autoplay" },
    "#take": { "type": "BlockPowerInputActionDefinition", "blockInput": true },
    "#middle": { "type": "PredefinedTargetActionDefinition" },
    "#row": {
        "type": "LineEffectorActionDefinition",
        "depthId": "board/depths/Pieces",
        "effectDefinition": "board/effects/Hit",
        "delayInterval": 40
    },
    "#column": {
        "type": "LineEffectorActionDefinition",
        "depthId": "board/depths/Pieces",
        "effectDefinition": "board/effects/Hit",
        "direction": [0, 1],
        "delayInterval": 40
    },
    "#resolve": { "type": "ResolveBoardActionDefinition" },
    "#empty": { "type": "ResetChargeActionDefinition" },
    "#giveBack": { "type": "BlockPowerInputActionDefinition" }
})";

// Plays levels with a single power. A test calls Bring before GoTo, so that the level starts with
// the new manager.
struct PowerPlayTest : LevelPlayTest {
    // Brings only this power along into every level from now on.
    void Bring(const Ref<BoardPowers::PowerDefinition> &power) {
        supply->key = supply->powerDefinition = power;
        definition->supplyDefinitions = {supply.get()};
        definition->modules = GamePowers().modules;
        definition->customModules.clear();
        for (const auto &custom : GamePowers().customModules) {
            // Modules meant for this power are taken over but tied to the supply of this fixture.
            // Those of other powers are dropped, as their supplies are not brought along.
            if (custom.supplyDefinition->powerDefinition == power)
                definition->customModules.push_back({supply.get(), custom.modules});
        }
        // SetManager is reached through the concrete service, hence the cast. It throws if another
        // kind of service is registered.
        auto &service = dynamic_cast<PowerManagerService &>(*Norvex::ServiceRef<IPowerManagerService>());
        service.SetManager(definition->Create());
    }
    BoardPowers::IPowerManager &Powers() { return *Norvex::ServiceRef<IPowerManagerService>()->Manager(); }
    // Fires a power the way an automatic player would, without touches. The status tells whether
    // it worked, and the name it reports is not needed.
    BoardPowers::PowerStatus UsePower() {
        std::string used;
        return Powers().Modules().GetModule<BoardPowers::SoakTesterModule>()->UsePowerIfAble(used);
    }
    // Mounts the text above as a file, so that it passes through the same loader as the game's own
    // content. The file extension is not part of the path.
    static Ref<BoardPowers::PowerDefinition> Sample() {
        ContentLoader::Current().Mount("sample", {{"Power.json", std::string(samplePower)}});
        return ContentLoader::Current().Load<BoardPowers::PowerDefinition>("sample/Power");
    }

    // Declared before the definition because that one keeps a plain pointer to it: members are
    // destroyed in reverse order, so the supply goes last.
    const Owned<BoardPowers::InfiniteSupplyDefinition> supply =
        CreateAsset<BoardPowers::InfiniteSupplyDefinition>("Sample");
    const Owned<BoardPowers::PowerManagerDefinition> definition =
        CreateAsset<BoardPowers::PowerManagerDefinition>("Powers");
};

TEST_F(PowerPlayTest, WhatPowersDoIsTheSameShownAndAlone) {
    // Each pet plays a level that has the pastry by which it charges.
    const std::pair<std::string, int32_t> cases[] = {
        {"Fox", 11}, {"Owl", 24}, {"Hedgehog", 37}, {"Frog", 58}, {"Cat", 79}};
    int acts = 0;
    for (const auto &[pet, number] : cases) {
        const auto power = ContentLoader::Current().Load<BoardPowers::PowerDefinition>("powers/" + pet);
        // Charges faster, so that each power acts soon.
        for (const Ref<BoardPowers::PowerModuleDefinition> &module : power->modules) {
            // Changes the loaded definition itself, so it must happen before Bring creates the
            // manager from it. The lone companion gets the same definition and charges at the same
            // pace.
            if (auto *charging = dynamic_cast<BoardPowers::ChargingModuleDefinition *>(module.Get()))
                charging->count = 3;
        }
        Bring(power);
        GoTo(number, number);
        BoardInit init;
        init.seed = number;
        // Uses the game's number of moves, which may be higher than the level's.
        init.moveCount = Moves().GetValue();
        LevelSimulator alone(*Payload().GetLevelDefinition(), init);
        Simulator &board = *alone.CurrentBoard()->simulator;
        int32_t score = 0;
        board.onScoreDelta.Add([&](int32_t points, Queue &) { score += points; });
        // Plays the same supply and definition without a view. The companion enters before the
        // entrance is resolved, so it sees the board from the very beginning.
        const BlindPower blind(*supply, *definition);
        const std::unique_ptr<IGameCompanion> companion = blind.Companions()();
        companion->Enter(board);
        board.InjectInput<GameEntranceInput>("Test", true);
        board.Resolve("Test", &board.CountingQueue());
        board.InjectInput<GameEntranceInput>("Test", false);

        SimplePlayer player(SimplePlayer::Random, number);
        // Stops early when the level is over, since a power can finish it in fewer than six turns.
        for (int turn = 0; turn < 6 && Levels().LevelStatus() == LevelState::PLAYING; ++turn) {
            ASSERT_EQ(DescribeBoard(Board().Board()), DescribeBoard(board.Board()))
                << power->Name() << " in level " << number << " turn " << turn;
            ASSERT_EQ(Score().GetValue(), score);
            ASSERT_EQ(Moves().GetValue(), board.CurrentMoveCount())
                << "A power costs no move: " << power->Name() << " turn " << turn;
            const auto move = player.ChooseMove(board);
            ASSERT_TRUE(move);
            SimplePlayer::Make(*move, board);
            board.Resolve("Test", &board.CountingQueue());
            // Taken after the move itself has resolved, so a higher count below can only come from
            // the power.
            const uint32_t resolves = board.ResolveCount();
            companion->OnMoveComplete(false);
            std::string used;
            companion->TryUse(used);
            // Adds 1 for a turn in which the lone power acted, else 0.
            acts += board.ResolveCount() != resolves;
            Drag(PointOf((*move)[0]), PointOf((*move)[1]));
            StepUntilReady();
            // Keeps trying until no power is able to act, which lets a running act finish as well.
            // The limit of 600 frames ends the loop even if the status does not settle.
            for (int frame = 0; frame < 600 && UsePower() != BoardPowers::PowerStatus::None; ++frame)
                Step();
            StepUntilReady();
        }
    }
    // Five pets with at most six turns each give up to 30 chances. Without this bound, the
    // comparison would also pass if no power had ever fired.
    EXPECT_GE(acts, 4) << "They have hardly acted";
}

TEST_F(PowerPlayTest, TheBoardIsThePowersUntilItHasActed) {
    Bring(Sample());
    GoTo(3, 3);
    const auto &state = *Powers().Modules().GetModule<BoardPowers::GameStateModule>();
    const BoardPowers::IActionablePower &power = *Powers().ActivePowers().at(0);
    EXPECT_TRUE(state.IsInputValid(&power));
    EXPECT_EQ(UsePower(), BoardPowers::PowerStatus::None) << "It is not charged";

    // In the middle of a turn, the power must wait.
    MakeMove();
    EXPECT_FALSE(state.IsInputValid(&power));
    power.Modules().GetModule<BoardPowers::ChargingModule>()->Set(1, false);
    StepUntilReady();
    MakeMove();
    StepUntilReady();
    // Recording starts only now, after the ordinary turns. The act must then report exactly two
    // changes: input taken away, then given back.
    std::vector<bool> changes;
    Services::Event()->AddEventHandler<PowerChangeInputEvent>(
        [&](PowerChangeInputEvent &event) { changes.push_back(event.isValid); });
    InLevelBoosterButton &booster = *Stage::Current().FindComponents<InLevelBoosterButton>().at(0);
    booster.ToggleBoosterButtonOn(true);
    // Aiming a booster puts the state above POWER, so the comparison relies on the order of the
    // enum values. Firing the power must push the booster aside.
    EXPECT_GT(State(), MatchGame::InputState::POWER);
    EXPECT_EQ(UsePower(), BoardPowers::PowerStatus::Fired);
    EXPECT_FALSE(booster.PutAway()) << "It has gone back by itself";
    EXPECT_EQ(State(), MatchGame::InputState::POWER);
    EXPECT_FALSE(state.IsInputValid(&power));
    EXPECT_TRUE(Board().GetSimulator().GetBoolData(Simulator::DataKey::PowerActing));

    // A popup interrupts play while the power acts.
    Flow().QuitLevel();
    Await(CanvasViewType::QUIT_LEVEL_V2);
    // The popup outranks the power: DISABLED replaces POWER while it is open, and the act goes on
    // after it is declined.
    EXPECT_EQ(State(), MatchGame::InputState::DISABLED);
    Answer(CanvasViewType::QUIT_LEVEL_V2, false);
    // Until the act is over, SWAP must not show up in any frame, or the player could move in the
    // middle of it. The 600 frames keep a stuck act from hanging the test.
    for (int frame = 0; frame < 600 && state.IsPowerActive(); ++frame) {
        EXPECT_NE(State(), MatchGame::InputState::SWAP);
        Step();
    }
    StepUntilReady();
    EXPECT_THAT(changes, testing::ElementsAre(false, true));
    EXPECT_FALSE(Board().GetSimulator().GetBoolData(Simulator::DataKey::PowerActing));

    // The power has finished and the board is free, yet once the flow after a win begins, it may
    // no longer be used.
    Services::Event()->Dispatch<PostWinLevelFlow>();
    EXPECT_FALSE(state.IsInputValid(&power));
}

// Cancels the aiming of a power that needs one tapped cell, and of one that swaps two cells.
TEST_F(PowerPlayTest, WhoeverAimsAPowerMayThinkBetterOfIt) {
    ContentLoader &content = ContentLoader::Current();
    const auto tap = content.Load<Norvex::EventDefinition>("powers/events/Tap");
    const auto pet = content.Load<BoardPowers::PowerViewId>("powers/views/Pet");
    for (const auto &[name, number] : {std::pair("Hedgehog", 37), std::pair("Cat", 79)}) {
        Bring(content.Load<BoardPowers::PowerDefinition>("powers/" + std::string(name)));
        GoTo(number, number);
        const BoardPowers::IActionablePower &power = *Powers().ActivePowers().at(0);
        auto &charging = *power.Modules().GetModule<BoardPowers::ChargingModule>();
        // Sends the tap straight to the pet's view, so its place on the screen does not matter.
        // The 30 frames let the aiming begin or end.
        const auto tapPet = [&] {
            power.GetActiveView(*pet)->GetComponent<Norvex::EventBroker>()->HandleEvent(*tap);
            Step(30);
        };
        // Fills the charge directly, without having to play turns for it.
        charging.Set(0, true);
        tapPet();
        EXPECT_EQ(State(), MatchGame::InputState::POWER);
        // A second tap takes the aim back, and the charge must survive that, or changing one's
        // mind would cost the power.
        tapPet();
        EXPECT_EQ(State(), MatchGame::InputState::SWAP) << "It is put away";
        EXPECT_TRUE(charging.IsFull());

        const std::string before = DescribeBoard(Board().Board());
        const int32_t moves = Moves().GetValue();
        tapPet();
        Flow().QuitLevel();
        Await(CanvasViewType::QUIT_LEVEL_V2);
        // A drag while the popup is open must reach neither the board nor the aimed power.
        // Afterwards the aim still stands and the board reads as before.
        MakeMove();
        Answer(CanvasViewType::QUIT_LEVEL_V2, false);
        Step(30);
        EXPECT_EQ(State(), MatchGame::InputState::POWER);
        EXPECT_EQ(DescribeBoard(Board().Board()), before) << "That was meant for the popup";

        // Turns the window to the other orientation, whichever it has now, because the first pass
        // leaves it changed for the second.
        Screen::SetSize(Screen::Size().x < Screen::Size().y ? Vector2Int(1280, 720) : Vector2Int(1080, 1920));
        Step(30);
        // One drag between two cells serves both kinds of power. It spends the charge and changes
        // the board, but the number of moves stays the same.
        MakeMove();
        StepUntilReady();
        EXPECT_NE(DescribeBoard(Board().Board()), before);
        EXPECT_FALSE(charging.IsFull());
        EXPECT_EQ(Moves().GetValue(), moves);

        // Aims the power again, so that the next level is entered in this state.
        charging.Set(0, true);
        tapPet();
        EXPECT_EQ(State(), MatchGame::InputState::POWER);
    }
    // Leaves with the last power still aimed, and GoTo checks that the next level is reached all
    // the same.
    GoTo(80, 80);
}

TEST_F(PowerPlayTest, ALevelMayEndAtAnyStepOfAnAct) {
    Bring(ContentLoader::Current().Load<BoardPowers::PowerDefinition>("powers/Owl"));
    GoTo(24, 24);
    for (const int frames : {1, 20, 50, 80}) {
        Powers().ActivePowers().at(0)->Modules().GetModule<BoardPowers::ChargingModule>()->Set(0, true);
        EXPECT_EQ(UsePower(), BoardPowers::PowerStatus::Fired);
        Step(frames);
        // The remainder is 0 for 20 and 80, which win the level in the middle of the act. For 1
        // and 50 it is 1 and 10, so those leave and play again.
        if (frames % 20 == 0) {
            Services::Event()->Dispatch<QuickWinLevel>();
            GoOn(CanvasViewType::WIN_LEVEL);
        } else {
            Leave();
            Play();
        }
        // Neither the charge nor the unfinished act may carry over: no power is able to fire, and
        // an ordinary turn must run to its end.
        EXPECT_EQ(UsePower(), BoardPowers::PowerStatus::None);
        MakeMove();
        StepUntilReady();
    }
}

TEST_F(LevelPlayTest, MovesAreAddedAtOnceOrCountedUp) {
    int signals = 0;
    Services::Event()->AddEventHandler<LastFiveMovesTriggered>([&] { ++signals; });
    GameMoves &moves = Moves();
    moves.SetValue(20);
    AddMoves gift;
    gift.Value = 3;
    // Without a context the gift counts at once: 20 + 3 = 23, before any frame is stepped.
    Services::Event()->Dispatch(gift);
    EXPECT_EQ(moves.GetValue(), 23);

    gift.Context = AddMovesContext::CoinFlip;
    // The second gift arrives before the first has begun to count. After two frames the value is
    // still 23, and later it is 23 + 3 + 3 = 29, so neither replaces the other.
    Services::Event()->Dispatch(gift);
    Services::Event()->Dispatch(gift);
    Step(2);
    EXPECT_EQ(moves.GetValue(), 23);
    Step(90);
    EXPECT_EQ(moves.GetValue(), 29) << "Both have counted";

    // Drops to the blink value twice, but the signal must come once. Raising the moves in between
    // does not set it off again.
    for (int time = 0; time < 2; ++time) {
        moves.SetValue(GameMoves::BLINK_AT_VALUE + 1);
        moves.DecrementMoves();
    }
    EXPECT_EQ(signals, 1);
}

TEST_F(LevelPlayTest, TheBoardStaysInSightOnEveryScreen) {
    // Upright, wide and square windows, each tried in turn on the same running level.
    for (const Vector2Int size : {Vector2Int(1080, 1920), {1280, 720}, {800, 800}}) {
        Screen::SetSize(size);
        Step(2);
        // Cells count from 0, so the last one is the grid size less one: (8, 8) on a grid of 9 by
        // 9. The first and last cell are opposite corners and stand for the whole board.
        const Vector2Int last = Board().Board().GridSize() - Vector2Int(1, 1);
        for (const Vector2 point : {PointOf({0, 0}), PointOf(last)}) {
            EXPECT_TRUE(point.x > 0 && point.x < size.x) << point.x;
            EXPECT_TRUE(point.y > 0 && point.y < size.y) << point.y;
        }
    }
}

}
