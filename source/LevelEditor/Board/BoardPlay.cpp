/*
 * Runs a game on a copy of the edited board inside the editor. DoPlayMode ends the game before,
 * builds a PlayedBoard, shows it in the viewer and creates gestures for the inputs that its
 * simulator has. Entrance, swaps, taps and shuffles all follow one path: the input is injected
 * into the simulator, then ResolvePlayed turns the gestures off, resolves the board and turns them
 * on again. The member `played` is the shared state: it is null outside a game, and KillPlayMode
 * empties it before the edited board is shown again. The move ratings and the colour table read
 * the same played board.
 */
#include "LevelEditor/Board/BoardPlay.h"

#include "Engine/UI/Desktop/PexlarConsoleLogger.h"
#include "Engine/UI/Motion/Tween.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "Hostside/Animation/AnimationClip.h"
#include "Hostside/Frames/Console.h"
#include "LevelEditor/Board/BoardInspectorController.h"
#include "LevelEditor/Board/PlayedCopy.h"
#include "LevelEditor/Board/UserSettingsDefinitionBoardEditing.h"
#include "LevelEditor/MoveAI/MoveQualityTable.h"
#include "LevelEditor/MoveAI/QuietBoardServices.h"
#include "MatchGame/Board/RandomBlockModelFactory.h"
#include "MatchGame/Levels/LevelSimulator.h"

namespace LevelEditor {

using namespace MatchGame;

namespace {

// Gives animations their real durations, as somebody is watching. In the base class they take no time.
class PlayedBoardServices final : public QuietBoardServices {
public:
    using QuietBoardServices::QuietBoardServices;
    float DurationOf(const Norvex::TweenDefinition &tween) const override { return tween.Duration(); }
    float DurationOf(const Hostside::AnimationClip &clip) const override { return clip.Length(); }
};

// Makes one field for each value, typed after that value. The fold over the comma operator runs
// from left to right, so the order of the arguments is the order of the columns.
template <typename... Values>
Norvex::PexlarDataTableRow RowOf(const Values &...values) {
    auto row = std::make_shared<Norvex::PexlarDataTableItem>();
    (row->fields.push_back(std::make_shared<Norvex::GenericDataField<Values>>(values)), ...);
    return row;
}

}

// All that one game owns. The order of the members matters: the board holds a plain pointer to the
// services, and the services get the level of the copy. Members are destroyed in reverse, so the
// board goes first and the copy last.
struct BoardPlay::PlayedBoard {
    PlayedCopy copy;
    std::unique_ptr<BoardServices> services;
    std::shared_ptr<BoardController> board;
    // Whether a shuffle was requested during a cascade. The board is shuffled after the cascade.
    bool isShuffleDue = false;

    PlayedBoard(const EditedFile &file, int32_t seed, bool useRuntimeColors) : copy(file) {
        constexpr int32_t movesWithoutLevel = 30;
        const AbstractLevelDefinition *const level = copy.Level();
        services = std::make_unique<PlayedBoardServices>(BoardServices::Current(), level, useRuntimeColors);
        BoardInit init;
        init.seed = seed;
        init.services = services.get();
        // A board without a level, or a level with a move count of 0 or less, gets 30 moves. A
        // level with 12 moves keeps its 12.
        init.moveCount = level && level->MoveCount() > 0 ? level->MoveCount() : movesWithoutLevel;
        if (level)
            init.gameMode = level->GameMode();
        board = BoardController::Create(copy.Board(), init);
        // The overrides need a simulator, so they can be applied only once the board has been
        // created.
        LevelSimulator::ApplyPropertyOverrides(board->GetSimulator());
    }
};

// --- Playing ---

void BoardPlay::Begin() {
    MoveQualityTable::SetupHeaders(*aiDataTable);
    // One width for each of the five labels below. ShowRuntimeColorWeights fills its rows in this
    // same order of columns.
    const std::vector<int> colorWidths{76, 108, 132, 132, 156};
    runtimeColorDataTable->SetHeaderLabels(
        {"Color", "Base Color", "Base Color (%)", "Dynamic Color", "Dynamic Color (%)"}, &colorWidths);
}

// The pointer is borrowed from `played`, so callers must not keep it beyond the end of the game.
BoardController *BoardPlay::playableBoardController() const { return played ? played->board.get() : nullptr; }

// The logger is optional. Without one, messages are dropped.
void BoardPlay::LogToConsole(const std::string &text) {
    if (consoleLogger)
        consoleLogger->NewLine(text);
}

// Reaches the gestures of the running game. Those that KillPlayMode has moved to formerGestures
// are no longer in this list, so they can't be turned on again from here.
void BoardPlay::SetBoardInputEnabled(bool enabled) {
    for (const auto &gesture : gestureDetectors)
        gesture->SetEnabled(enabled);
}

void BoardPlay::DoPlayMode() {
    if (!inspector->HasBoard() || inspector->InEmbeddedConfigWorkflow())
        return;
    // Ends a game that may still be running, so `played` is null from here on. If a later step
    // fails, no old game is left behind.
    KillPlayMode(false);
    inspector->SetSaveUndoEnabled(false);
    inspector->ToolBar().ShowPlayButtons(true);
    // PlayedBoard is built from the file, so the definitions are synced before the copy is taken.
    // If this fails, nothing is played.
    const PexlarError result = inspector->SyncDefinitions();
    if (!result.NoError())
        return result.ShowNotification(*editorConfig);
    const UserSettingsDefinitionBoardEditing &user = UserSettingsDefinitionBoardEditing::Instance();
    const int32_t seed = user.GetRandomSeed();
    LogToConsole(Format("Board Seed: {0}", seed));
    // The constructor of PlayedBoard loads and creates everything, and may throw. The assignment
    // then doesn't happen and `played` stays null.
    try {
        played = std::make_shared<PlayedBoard>(*inspector->FileOfAsset(), seed, user.useRuntimeColorsPlayMode);
    } catch (const std::exception &error) {
        return inspector->TellProblem("The board can't be played", error);
    }
    inspector->editorBoardController()->View().Host()->SetActive(false);
    Host()->SetActive(true);
    inspector->Viewer().ActivateBoardController(played->board, true, BoardOverlayManager::PlayMode);
    CreateGestures();
    Simulator &simulator = played->board->GetSimulator();
    // The entrance input is true just for the first cascade. The callback below sets it back to
    // false once that cascade has been resolved.
    simulator.InjectInput<GameEntranceInput>(ENTERING_CONTEXT, true);
    ResolvePlayed(ENTERING_CONTEXT,
                  [this] { played->board->GetSimulator().InjectInput<GameEntranceInput>(ENTERING_CONTEXT, false); });
    ShowRuntimeColorWeights(played->copy.Board());
}

void BoardPlay::CreateGestures() {
    PexlarEventTrigger &trigger = *inspector->Viewer().EventTriggerComp();
    const Camera *const camera = inspector->Viewer().BoardCamera();
    const Simulator &simulator = played->board->GetSimulator();
    // The type_identity argument carries the type of the gesture, as the call can then deduce it.
    // Arguments in `more` are passed on to the constructor of that gesture.
    const auto add = [&]<typename Gesture>(std::type_identity<Gesture>, auto onDetected, auto... more) {
        gestureDetectors.push_back(
            std::make_unique<Gesture>(trigger, camera, typename Gesture::Callback(this, onDetected), more...));
    };
    gestureDetectors.clear();
    // A gesture is created only if the simulator has the matching input, so a board whose game has
    // no swaps gets no swap gestures.
    if (simulator.GetInput<SwapInput>()) {
        const auto swap = [this](const DualVector2 &cells) { HandleSwapGesture(cells); };
        add(std::type_identity<PexlarSwapBlocksGesture>(), swap);
        // Both swap gestures end in HandleSwapGesture. This one also gets a test for a cell: it is
        // true if the block at the default depth has BreakableTap set, and false if there is no
        // block.
        add(std::type_identity<PexlarSwapBlocksClickGesture>(), swap, [this](const Vector2Int &cell) {
            const BoardModel &board = played->board->Board();
            BlockModel *const block = board.TryGetBlockModel(Vector3Int(cell, boardInspectorConfig->DefaultDepth()));
            return block && board.GetBool(*block, Properties::Key::BreakableTap);
        });
    }
    if (simulator.GetInput<DoubleTapInput>())
        add(std::type_identity<PexlarDoubleTapGesture>(), [this](const Vector2Int &cell) {
            played->board->GetSimulator().InjectInput<DoubleTapInput>(DOUBLE_TAP_CONTEXT, cell);
            ResolvePlayed(DOUBLE_TAP_CONTEXT);
        });
    if (simulator.GetInput<SingleTapInput>())
        add(std::type_identity<PexlarSingleTapGesture>(), [this](const Vector2Int &cell) {
            played->board->GetSimulator().InjectInput<SingleTapInput>(SINGLE_TAP_CONTEXT, cell);
            ResolvePlayed(SINGLE_TAP_CONTEXT);
        });
}

void BoardPlay::HandleSwapGesture(const DualVector2 &cells) {
    if (!played)
        return;
    played->board->GetSimulator().InjectInput<SwapInput>(SWAP_CONTEXT, cells);
    ResolvePlayed(SWAP_CONTEXT);
}

// Resolves the played board, and then calls onComplete, unless the board is gone by then.
void BoardPlay::ResolvePlayed(std::string_view context, std::function<void()> onComplete) {
    // Shared by the normal end and the failed one, so that input comes back either way. The
    // shuffle flag is cleared before the shuffle starts, as that shuffle resolves the board
    // through this method again.
    const auto goOn = [this] {
        SetBoardInputEnabled(true);
        inspector->Viewer().RefreshMoveCountText(true);
        if (std::exchange(played->isShuffleDue, false))
            ShuffleBoardPlayMode();
    };
    // Input goes off before Resolve is called, so that the callback, whenever it comes, has the
    // last word and turns it on.
    SetBoardInputEnabled(false);
    try {
        // onComplete must run before goOn. A shuffle that was waiting starts in goOn and sets
        // ForceShuffle. If onComplete of an earlier shuffle came later, it would clear the flag
        // for the new one.
        played->board->Resolve(context, IBoardController::ResolveCallback(this, [goOn, onComplete](bool) {
                                   if (onComplete)
                                       onComplete();
                                   goOn();
                               }));
    } catch (const std::exception &error) {
        editorConfig->ShowNotifyAutohide("Exception occurred while playing");
        Console::Error(error.what());
        goOn();
    }
}

void BoardPlay::KillPlayMode(bool delayGestureDispose) {
    if (!gestureDetectors.empty()) {
        SetBoardInputEnabled(false);
        // Taking the gestures out empties the member at once. Without the delay they are destroyed
        // at the end of this block. With it they move to formerGestures, which EndFrame clears.
        Gestures former = std::exchange(gestureDetectors, {});
        if (delayGestureDispose)
            formerGestures = std::move(former);
    }
    inspector->ToolBar().ShowPlayButtons(false);
    Host()->SetActive(false);
    if (!played)
        return;
    // From here on, the level's own moves are shown. The played board lives until the viewer shows the edited one.
    const std::shared_ptr<PlayedBoard> former = std::exchange(played, nullptr);
    // Releases the views of the goals, so that they can show the goals of the edited board again.
    former->board->blockGoalViewSets.clear();
    inspector->ShowBoardAfterPlay();
    inspector->Overlays().FadeLayersAnew();
    inspector->Overlays().OnBoardElementOverlayUpdate(-1);
}

// DoPlayMode would end the old game too, but only after its own checks. Ending it here makes sure
// that it is over even if no new one can start.
void BoardPlay::OnRestartPlaymode() {
    KillPlayMode(false);
    DoPlayMode();
}

void BoardPlay::ShuffleBoardPlayMode() {
    if (!played)
        return;
    // A cascade is still running, so the request is only noted, and ResolvePlayed picks it up at
    // the end. Several requests during one cascade lead to a single shuffle.
    if (played->board->ResolveCount() > 0) {
        played->isShuffleDue = true;
        return;
    }
    Simulator &simulator = played->board->GetSimulator();
    simulator.InjectInput<ShuffleInput>(SHUFFLE_CONTEXT, true);
    simulator.SetBoolData(Simulator::DataKey::ForceShuffle, true);
    ResolvePlayed(SHUFFLE_CONTEXT,
                  [this] { played->board->GetSimulator().SetBoolData(Simulator::DataKey::ForceShuffle, false); });
}

// --- Ratings of moves ---

void BoardPlay::CalculateMoveQuality() {
    if (!played)
        return;
    const BoardGoalSetting &goals = boardInspectorConfig->goalSettings;
    if (!goals.availableBoardMovesHelperDefinition || !goals.defaultMoveAISettings)
        return LogToConsole("MoveAI not available; please modify board inspector config");
    // Created at the first use and kept for later calls, also across games.
    if (!availableBoardMovesHelper)
        availableBoardMovesHelper = goals.availableBoardMovesHelperDefinition->Create();
    const AbstractLevelDefinition *const level = played->copy.Level();
    const std::string gameMode = level ? level->GameMode() : "";
    const std::unique_ptr<MoveAI> ai = goals.CreateMoveAI(gameMode);
    const MoveAISettings *const aiSettings = goals.GetMoveAISettings(gameMode);
    // The quality Random is replaced by the default quality of the settings, if there are settings
    // for this game mode.
    if (ai->AiQuality == MoveAISettings::AIQuality::Random && aiSettings)
        ai->AiQuality = aiSettings->defaultAiQuality;
    Simulator &simulator = played->board->GetSimulator();
    ai->Setup(simulator, -1);
    std::vector<MoveAI::Move> moves = availableBoardMovesHelper->FindBlocks(simulator.Board());
    MoveAI::LevelProgressInfo progress;
    std::vector<MoveAI::MoveQualityInfo> qualities;
    // The ratings are what is wanted here. The best move itself isn't played.
    if (!ai->GetBestMove(moves, *played->board, progress, &qualities))
        return LogToConsole("No available moves");
    MoveQualityTable::Show(*aiDataTable, qualities);
    aiDataTable->HorzScrollbarCallback(0);
    LogToConsole(Format("potential moves: {0} ({1})", qualities.size(), Convert<std::string>(Value(ai->AiQuality))));
}

// --- Colours ---

void BoardPlay::ShowRuntimeColorWeights(const BoardStateDefinition &state) {
    const bool isEnabled = UserSettingsDefinitionBoardEditing::Instance().useRuntimeColorsPlayMode;
    LogToConsole(Format("RuntimeColorSystem Enabled: {0}", isEnabled ? "True" : "False"));
    if (isEnabled)
        LogToConsole("Level Runtime Color Ratios: " + state.runtimeColorInfo.ToString());
    BoardModel &board = played->board->Board();
    // With another kind of factory there are no weights to show, and the table is replaced by an
    // empty one.
    auto *const factory = dynamic_cast<RandomBlockModelFactory *>(board.ColorFactory());
    std::vector<Norvex::PexlarDataTableRow> rows;
    if (factory) {
        int32_t totalWeight = 0, totalDynamicWeight = 0;
        for (const RandomBlockModelFactory::Entry &entry : factory->Entries()) {
            totalWeight += entry.weight;
            // A negative dynamic weight counts as 0 in the total and in its share, while its own
            // column shows it as it is. Weights of -1 and 4 give a total of 4, and shares of 0.00%
            // and 100.00%.
            totalDynamicWeight += std::max(entry.dynamicWeight, 0);
        }
        // Weights of 3 and 1 have a total of 4 and give 75.00% and 25.00%. A total of 0 gives
        // 0.00% instead of a division by zero.
        const auto shareOf = [](int32_t weight, int32_t total) {
            return Format("{0:N2}%", total > 0 ? 100.0F * float(weight) / float(total) : 0);
        };
        for (const RandomBlockModelFactory::Entry &entry : factory->Entries()) {
            const ColorSet::Color *const color =
                board.Definition().colorSet->GetColor(entry.block->FirstVariantIndex());
            rows.push_back(RowOf(color ? color->name : std::string(), std::to_string(entry.weight),
                                 shareOf(entry.weight, totalWeight), std::to_string(entry.dynamicWeight),
                                 shareOf(std::max(entry.dynamicWeight, 0), totalDynamicWeight)));
        }
    }
    runtimeColorDataTable->DataSource()->Replace(std::move(rows));
}

void BoardPlay::Describe(TypeDescription<BoardPlay> type) {
    type.Base<Component>()
        .Fields<&BoardPlay::consoleLogger, &BoardPlay::aiDataTable, &BoardPlay::runtimeColorDataTable>()
        .Methods<&BoardPlay::ShuffleBoardPlayMode, &BoardPlay::CalculateMoveQuality>();
}
DESCRIBED_TYPE(BoardPlay, "LevelEditor.BoardPlay")

}
