/*
 * Measures with Google Benchmark how much processor time the board editor's own thread needs to
 * open a level, edit a cell, undo or redo, and draw a stroke. A desk sets up an offscreen window,
 * the editor's configuration and a crowded board, and each benchmark has its own. Open creates the
 * inspector, which has to exist before blocks are placed or edits undone. Measure then runs one
 * step per iteration, each with the frame that follows it, and reports the longest time besides
 * the average. The limits in the comments aren't checked by the code.
 */
#include "Foundation/ProcessState.h"
#include "Game/Levels/LevelDefinition.h"
#include "Hostside/Canvas/Canvas.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Device/Folders.h"
#include "Hostside/Frames/FrameLoop.h"
#include "Hostside/Scene/ContentLoader.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Scene/Template.h"
#include "Hostside/Window/Window.h"
#include "LevelEditor/Board/BoardInspectorController.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Fields/BlockSnapshotTaker.h"

#include <benchmark/benchmark.h>

#include <ctime>

// How long designers wait for the board editor. The board has 9x9 cells, with something on all layers.
namespace LevelEditor {

namespace {

// Counts the processor time of the calling thread in seconds. Time spent waiting, and work done by
// other threads, isn't included.
double TimeOfThread() {
    timespec time;
    clock_gettime(CLOCK_THREAD_CPUTIME_ID, &time);
    return double(time.tv_sec) + double(time.tv_nsec) / 1e9;
}

// Prepares all that lies outside of the measured time. Loading the templates and the level here
// keeps file reading out of the first Open as far as these assets go.
struct BoardDesk {
    BoardDesk() {
        Folders::SetRoot(std::filesystem::temp_directory_path() / "BoardEditorBenchmarks");
        config = ContentLoader::Current().Load<PexlarConfig>("pexlar/Config");
        PexlarConfig::SetInstance(config.Get());
        // The parts are initialized after the configuration has been set as the shared instance.
        for (const Ref<PexlarAbstractConfig> &part : config->configDB)
            part->Initialize();
        canvas = SceneObject::New("Canvas");
        canvas->AddComponent<Canvas>();
        canvas->AddComponent<EventSystem>();
        camera = ContentLoader::Current().Load<Template>("pexlar/SnapshotTaker");
        config->blockSnapshotTaker = Instantiate(camera->Root())->GetComponent<BlockSnapshotTaker>();
        model = ContentLoader::Current().Load<Template>("pexlar/inspectors/Board");
        FillBoard();
    }
    // The inspector exists only if Open was called. It is destroyed before the process state is
    // reset, while the members, the window among them, go after this body.
    ~BoardDesk() {
        if (inspector)
            DestroyImmediate(inspector->Host());
        ResetProcessState();
    }

    void FillBoard() {
        AssetLoader &assets = ContentLoader::Current();
        const auto original = assets.Load<Tarrowby::LevelDefinition>("levels/105");
        // Works on copies, because edits would otherwise change the loaded level that the content
        // loader hands out. The level's copy is pointed to the board's copy, which it doesn't own.
        level = CopyOf(*original);
        board = CopyOf(*original->boardStateDefinition);
        level->boardStateDefinition = board.get();
        board->definitions = {assets.Load<DataAsset>("board/legends/Belts"),
                              assets.Load<DataAsset>("board/legends/Hatches"), assets.Load<DataAsset>("board/Legend")};
        // Full layers of sugar, crates, belts, hatches, baskets and glaze, and one with some cake boxes.
        board->boardModel = {};
        // Each letter becomes a layer of nine rows with nine equal cells.
        for (const char letter : {'X', '3', '>', '$', '4', 'R'})
            board->boardModel.layers.emplace_back(9, std::string(9, letter));
        // Has four rows instead of nine. Its boxes stand in columns 0, 2, 4 and 6 of rows 0 and 2,
        // which makes eight.
        board->boardModel.layers.push_back({"V.V.V.V..", ".........", "V.V.V.V..", "........."});
        board->boardModel.tileRows.assign(9, std::string(9, '.'));
    }

    void Open() {
        // From the second call on, the former inspector is destroyed first, so the time to open a
        // level includes closing the one before.
        if (inspector)
            DestroyImmediate(inspector->Host());
        SceneObject *const object = Instantiate(model->Root(), canvas->GetTransform());
        static_cast<RectTransform *>(object->GetTransform())->Stretch();
        inspector = object->GetComponent<BoardInspectorController>();
        inspector->Initialize(level.get(), config.Get());
        // The frame belongs to opening, as the user sees the board only after it.
        Frame();
    }
    void Frame() { FrameLoop::Current().Step(TimeSpan::FromMilliseconds(16)); }

    // Places a block, as a click does or a part of a stroke.
    void Place(const char *block, const Vector2Int &cell, BoardDragState state = BoardDragState::None) {
        // Sets the palette's brush and calls the edit directly, so finding the cell under the
        // pointer isn't part of the measured time.
        GridCellInfo &brush = inspector->Palette().Brush();
        brush.cellTypePlacement = GridCellInfo::ECellType::Block;
        brush.selectedBlockData->blockDefinition = ContentLoader::Current().Load<MatchGame::BlockDefinition>(block);
        brush.selectedBlockData->variants = {{.displayFlag = 1, .hp = 1}};
        brush.gridPos = brush.logicalGridPos = cell;
        brush.dragState = state;
        inspector->Edits().EditBoardElement(brush, BoardInspectorController::ESelectMode::Place);
    }

    // Declared first, so the window is there before the constructor's body runs and is destroyed
    // after the other members.
    Window window{{.size = {1600, 1000}, .isOffscreen = true}};
    Ref<PexlarConfig> config;
    Ref<SceneObject> canvas;
    Ref<Template> camera;
    Ref<Template> model;
    // Must stay above level, which points to it: members are destroyed in reverse order, so the
    // level goes first.
    Owned<MatchGame::BoardStateDefinition> board;
    Owned<Tarrowby::LevelDefinition> level;
    Ref<BoardInspectorController> inspector;
};

template <typename Step>
void Measure(benchmark::State &state, Step step) {
    double longest = 0;
    for (auto _ : state) {
        const double start = TimeOfThread();
        step();
        const double time = TimeOfThread() - start;
        longest = std::max(longest, time);
        // Required by UseManualTime, with which the benchmarks are registered. The value is in
        // seconds, while the counter below is in milliseconds.
        state.SetIterationTime(time);
    }
    state.counters["longestMs"] = longest * 1e3;
}

// Opening a level should take at most 150 ms.
void OpenLevel(benchmark::State &state) {
    BoardDesk desk;
    Measure(state, [&] { desk.Open(); });
}
BENCHMARK(OpenLevel)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(10);

// An edit should take at most 8 ms, with its frame and the state for undo.
void EditBoard(benchmark::State &state) {
    BoardDesk desk;
    desk.Open();
    int count = 0;
    Measure(state, [&] {
        // Goes through columns 2 to 6 of row 4 and switches between two blocks. As five is odd, a
        // cell gets the other block on the next pass: column 2 gets an oven at count 0 and a crate
        // at count 5. So no edit repeats what is already there.
        desk.Place(count % 2 ? "board/blocks/crate/Crate" : "board/blocks/oven/Oven", {2 + count % 5, 4});
        desk.Frame();
        ++count;
    });
}
BENCHMARK(EditBoard)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(50);

// An undo or redo should take at most 16 ms.
void UndoAndRedo(benchmark::State &state) {
    BoardDesk desk;
    desk.Open();
    // Gives the first undo something to take back.
    desk.Place("board/blocks/crate/Crate", {4, 4});
    int count = 0;
    Measure(state, [&] {
        // Even counts undo and odd ones redo, so the same edit goes back and forth and the history
        // doesn't run out.
        count++ % 2 ? desk.inspector->OnRedo() : desk.inspector->OnUndo();
        desk.Frame();
    });
}
BENCHMARK(UndoAndRedo)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(50);

// Frames in which a stroke reaches another cell: none may take 16 ms.
void Stroke(benchmark::State &state) {
    BoardDesk desk;
    desk.Open();
    desk.Place("board/blocks/crate/Crate", {0, 0});
    int cell = 0;
    Measure(state, [&] {
        ++cell;
        // Goes along the rows, from {1, 0} to {4, 4} at the 40th iteration. More than 80
        // iterations would leave the board of 9x9 cells.
        desk.Place("board/blocks/crate/Crate", {cell % 9, cell / 9}, BoardDragState::Dragging);
        desk.Frame();
    });
}
BENCHMARK(Stroke)->Unit(benchmark::kMillisecond)->UseManualTime()->Iterations(40);

}

}
