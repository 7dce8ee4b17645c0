/*
 * Drives the board inspector through real frames and checks what happens when a level is played
 * inside it. The fixture sets the shared configuration, folder and seed before it opens level 057,
 * and the tests then change tools, make moves or edits and step frames until the board rests.
 * Playing has its own board controller, which exists in play mode and is gone after another tool
 * is chosen, so the edited board can be compared before and after. One seed serves the editor, the
 * players and the simulator, which makes cascades repeatable and lets boards be compared as text.
 */
#include "LevelEditor/Board/BoardInspectorController.h"

#include "Game/Levels/LevelDefinition.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/StageFixture.h"
#include "LevelEditor/Board/LevelWinRate.h"
#include "LevelEditor/Board/UserSettingsDefinitionBoardEditing.h"
#include "LevelEditor/Files/AssetStore.h"
#include "LevelEditor/Files/SubAssets.h"
#include "LevelEditor/FrozenLevels.h"
#include "MatchGame/Levels/BaseBoardServices.h"
#include "MatchGame/Levels/LevelSimulator.h"

#include <gtest/gtest.h>

namespace LevelEditor {

namespace {

using namespace MatchGame;
using Mode = SelectionMenuManager::ESelectMode;

// The board editor of the workbench.
struct BoardPlayTest : FrozenLevels, StageTest {
    // Everything that the editor reads must be set before Open, which initialises it: the folder,
    // the configuration and the seed.
    BoardPlayTest() {
        Folders::SetRoot(testing::TempDir() + "BoardPlay");
        PexlarConfig::SetInstance(config.Get());
        config->GetConfig<PexlarConfigBoardInspector>()->Initialize();
        UserSettingsDefinitionBoardEditing::Instance().boardInspectorSeedOverride = seed;
        canvas->AddComponent<Canvas>();
        Open();
    }
    // Destroys the canvas with the editor under it while the configuration and services, which are
    // members, still exist.
    ~BoardPlayTest() override { DestroyImmediate(canvas.Get()); }

    // Makes a new editor without destroying an earlier one, so a test that opens the level again
    // must destroy the old host first.
    void Open() {
        editor = Instantiate(ContentLoader::Current().Load<BoardInspectorController>("pexlar/inspectors/Board").Get(),
                             canvas->GetTransform());
        editor->Initialize(ContentLoader::Current().Load<Tarrowby::LevelDefinition>("levels/057").Get(), config.Get());
        Step(3);
    }

    // Edits through the palette's own brush, as a user would, so the brush keeps this block and
    // cell afterwards.
    void Place(const Ref<BlockDefinition> &block, const Vector2Int &cell) {
        GridCellInfo &brush = editor->Palette().Brush();
        brush.cellTypePlacement = GridCellInfo::ECellType::Block;
        brush.selectedBlockData->blockDefinition = block;
        brush.selectedBlockData->variants = {{.displayFlag = 1, .hp = 1}};
        brush.gridPos = brush.logicalGridPos = cell;
        EXPECT_TRUE(editor->Edits().EditBoardElement(brush, Mode::Place).NoError());
    }
    // Valid in play mode only, since the pointer is null when no board is being played.
    BoardController &Played() { return *editor->playableBoardController(); }
    // The limit of 2000 frames turns a cascade that never ends into a failure instead of a hang.
    // The assertion leaves just this function, not the test that called it.
    void StepUntilRest() {
        for (int frames = 0; frames < 2000 && Played().ResolveCount() > 0; ++frames)
            Step();
        ASSERT_EQ(Played().ResolveCount(), 0);
    }
    // Always begins the same cascade on the same board.
    void BeginCascade() {
        // A new player for each call, because one that had already chosen moves might go on to a
        // different one.
        SimplePlayer player(SimplePlayer::Greedy, seed);
        StepUntilRest();
        const auto cells = player.ChooseMove(Played().GetSimulator());
        ASSERT_TRUE(cells);
        editor->Play().HandleSwapGesture({(*cells)[0], (*cells)[1]});
        Step(10);
        // Makes sure that the caller really is in the middle of a cascade; on a board at rest, the
        // tests that interrupt one would prove nothing.
        ASSERT_GT(Played().ResolveCount(), 0);
    }

    static constexpr int32_t seed = 1234;
    const BaseBoardServices services;
    const Ref<PexlarConfig> config = ContentLoader::Current().Load<PexlarConfig>("pexlar/Config");
    const Ref<SceneObject> canvas = SceneObject::New("Canvas");
    Ref<BoardInspectorController> editor;
};

}

TEST_F(BoardPlayTest, ThePlayedBoardGoesAsTheRulesPlayTheLevel) {
    editor->SetMode(Mode::Play);
    StepUntilRest();

    const auto level = ContentLoader::Current().Load<Tarrowby::LevelDefinition>("levels/057");
    // Plays the same level with the same seed, without an editor or frames, as the measure for the
    // played board.
    LevelSimulator alone(*level, {.seed = seed, .moveCount = level->MoveCount()});
    Simulator &rules = *alone.CurrentBoard()->simulator;
    const auto resolve = [&] { rules.Resolve("Test", &rules.CountingQueue()); };
    rules.InjectInput<GameEntranceInput>("Test", true);
    resolve();
    rules.InjectInput<GameEntranceInput>("Test", false);
    EXPECT_EQ(DescribeBoard(Played().Board()), DescribeBoard(rules.Board()));

    SimplePlayer player(SimplePlayer::Greedy, seed);
    for (int32_t move = 0; move < 3; ++move) {
        // The move is chosen once, on the simulator's board, and made on both. A difference
        // between the boards thus comes from how they play it, not from the choice.
        const auto cells = player.ChooseMove(rules);
        ASSERT_TRUE(cells);
        SimplePlayer::Make(*cells, rules);
        resolve();
        editor->Play().HandleSwapGesture({(*cells)[0], (*cells)[1]});
        StepUntilRest();
        EXPECT_EQ(DescribeBoard(Played().Board()), DescribeBoard(rules.Board()));
    }
    EXPECT_EQ(Played().GetCurrentMoveCount(), level->MoveCount() - 3);
}

TEST_F(BoardPlayTest, PlayCanBeLeftAndBegunAnewInMidCascade) {
    const StoredBoard before = editor->Editor().Store();
    editor->SetMode(Mode::Play);
    const std::string atFirst = DescribeBoard(Played().Board());
    BeginCascade();
    editor->Play().OnRestartPlaymode();
    // Restarting must bring back the first board even though pieces were still moving.
    EXPECT_EQ(DescribeBoard(Played().Board()), atFirst);
    BeginCascade();
    editor->SetMode(Mode::Place);
    EXPECT_EQ(editor->playableBoardController(), nullptr);
    // Gives anything left over from the cascade two minutes' worth of 60 frames per second divided
    // by sixty, that is 120 frames, to reach the edited board, which must stay unchanged.
    Step(120);
    EXPECT_EQ(editor->Editor().Store().layers, before.layers);
    EXPECT_FALSE(editor->Dirty());

    editor->SetMode(Mode::Play);
    BeginCascade();
    // Now the whole editor goes in mid-cascade, and the frames after it must run without it.
    DestroyImmediate(canvas.Get());
    Step(120);
}

TEST_F(BoardPlayTest, WhereTheBoardCannotBePlayedSavingRestsUntilAnotherToolIsChosen) {
    using Buttons = SaveUndoHelper::State;
    PexlarFuncRPC &synchronise = config->GetConfig<PexlarConfigBoardInspector>()->rpcDefs.SyncDefinitionsCallback;
    // The reference leads into the configuration that the editor uses, so a function name that
    // doesn't exist keeps the board from being made. The working one is kept to be put back below.
    const PexlarFuncRPC works = std::exchange(synchronise, {.funcName = "Missing"});
    editor->SetMode(Mode::Play);
    EXPECT_EQ(editor->playableBoardController(), nullptr);
    editor->OtherData().OnRCWEnableToggle(true);
    EXPECT_EQ(editor->saveUndoInstance->ButtonStates(), Buttons::All_Off);
    synchronise = works;
    editor->Play().OnRestartPlaymode();
    EXPECT_NE(editor->playableBoardController(), nullptr);
    // The board can be played again, but saving stays off as long as the play tool is chosen.
    EXPECT_EQ(editor->saveUndoInstance->ButtonStates(), Buttons::All_Off);
    editor->SetMode(Mode::Place);
    EXPECT_EQ(editor->saveUndoInstance->ButtonStates(), Buttons::Save | Buttons::Undo);
}

TEST_F(BoardPlayTest, ALevelOpensWithTheToolAndTabOfTheLastOne) {
    using Tab = BoardInspectorController::EMainTabs;
    UserSettingsDefinitionBoardEditing::Instance().restoreState = true;
    for (const Tab tab : {Tab::ObjectPicker, Tab::XRay, Tab::Goals}) {
        for (const Mode mode : {Mode::Remove, Mode::Play}) {
            // Tab and tool are chosen in the old editor, which is then destroyed, so the new one
            // can know them only from the user settings. Three tabs and two tools make six rounds.
            editor->MainTabSelect(tab);
            editor->SetMode(mode);
            DestroyImmediate(editor->Host());
            Open();
            EXPECT_EQ(editor->SelectMode(), mode);
            EXPECT_EQ(Tab(editor->GetComponentInChildren<Norvex::DesktopTabs>(true)->SelectedTabIndex()), tab);
        }
    }
}

TEST_F(BoardPlayTest, WhatIsHiddenWhilePlayingIsHiddenAfterwards) {
    editor->SetMode(Mode::Play);
    editor->Overlays().ToggleLayer("2");
    editor->SetMode(Mode::Place);
    // The overlay takes the layer as text and the settings keep it as a number. Comparing the
    // whole list also shows that no other layer was hidden.
    EXPECT_EQ(UserSettingsDefinitionBoardEditing::Instance().boardInspectorSettings.hideLayers, std::vector{2});
}

TEST_F(BoardPlayTest, AShuffleWaitsForTheCascade) {
    editor->SetMode(Mode::Play);
    BeginCascade();
    editor->Play().ShuffleBoardPlayMode();
    StepUntilRest();
    const std::string shuffled = DescribeBoard(Played().Board());
    // Plays the same cascade again without a shuffle. If the shuffle had been lost in mid-cascade,
    // both boards would be the same at the end.
    editor->Play().OnRestartPlaymode();
    BeginCascade();
    StepUntilRest();
    EXPECT_NE(DescribeBoard(Played().Board()), shuffled);
}

// Some blocks add assets to the board's file, which must be removed with the block.
TEST_F(BoardPlayTest, EachBlockCanBePlacedPlayedAndTakenBack) {
    // Adds the names of the assets inside the board's file to the description, so that an asset
    // left behind shows even when the board looks the same.
    const auto describe = [&] {
        std::string parts = DescribeBoard(editor->editorBoardController()->Board());
        for (const std::string &part : PexlarUtils::GetSubAssetNameSet<DataAsset>(editor->BoardState()))
            parts += "\n" + part;
        return parts;
    };
    const std::string before = describe();
    for (const BlockDefInfo &info : config->GetConfig<PexlarConfigBoardInspector>()->blockDefinitions) {
        SCOPED_TRACE(info.definition->Name());
        Place(info.definition, {3, 5});
        EXPECT_NE(describe(), before);
        editor->SetMode(Mode::Play);
        ASSERT_NE(editor->playableBoardController(), nullptr);
        StepUntilRest();
        editor->SetMode(Mode::Place);
        // One undo must take back the block and its assets together, after a round of playing in
        // between. The next block then starts from the same board.
        editor->OnUndo();
        EXPECT_EQ(describe(), before);
    }
}

// With collectAll, a goal asks for all of its blocks on the board, so its count must include the crate that this test
// places.
TEST_F(BoardPlayTest, GoalsAreCountedAnewBeforeTheLevelIsPlayed) {
    std::vector<BlockGoal> &goals = editor->BoardState()->blockGoalSet.Goals();
    // Set directly in the data, so the count isn't brought up to date until the win rate is asked
    // for.
    goals[1].collectAll = true;
    Place(ContentLoader::Current().Load<BlockDefinition>("board/blocks/crate/Crate"), {3, 4});
    editor->ToolBar().OnWinRate();
    EXPECT_EQ(goals[1].count, 9);
    // The simulator of the edited board must have the new count too, not just the stored goals.
    EXPECT_EQ(editor->editorBoardController()->GetSimulator().GetBlockGoalSet()->Goals()[1].count, 9);
}

TEST_F(BoardPlayTest, AnEditEndsTheGamesThatTellHowHardTheLevelIs) {
    auto &winRate = *editor->GetComponentInChildren<LevelWinRate>(true);
    editor->ToolBar().OnWinRate();
    // Waits for the first finished games and gives up after 60,000 rounds of at least 5 ms, which
    // is five minutes.
    for (int frames = 0; frames < 60'000 && winRate.Result().games == 0; ++frames) {
        std::this_thread::sleep_for(std::chrono::milliseconds(5));
        Step();
    }
    EXPECT_TRUE(winRate.IsRunning());
    // A copy, so the number of games and the hash belong together while more games are played.
    const LevelGames first = winRate.Result();
    ASSERT_GT(first.games, 0);
    const auto level = ContentLoader::Current().Load<Tarrowby::LevelDefinition>("levels/057");
    // Playing the same number of games directly must give the same hash, which shows that the
    // editor's result comes from the same games.
    EXPECT_EQ(PlayGames(*level, SimplePlayer::Greedy, first.games, 1).hash, first.hash);

    editor->Size().ResizeBoard("-Right");
    EXPECT_TRUE(editor->Dirty());
    EXPECT_FALSE(winRate.IsRunning());
}

}
