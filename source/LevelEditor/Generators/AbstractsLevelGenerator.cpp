/*
 * Makes variants of a level that contains placeholder blocks, as new files in a folder beside it.
 * GenerateLevels checks the level and asks for the folder; once that is ready, Init, the config,
 * the path and StartGenerating follow in that order. StartGenerating prepares a temporary copy
 * without definitions, and the routine ProcessLevel duplicates it for one combination after
 * another, fills in real blocks and derives mirrored or turned copies. The run's state is kept in
 * members, so there is one run at a time, and EndRun has to close it on success and on failure.
 */
#include "LevelEditor/Generators/AbstractsLevelGenerator.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Format.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Files/AssetStore.h"
#include "LevelEditor/Files/EditedFile.h"
#include "LevelEditor/Files/SubAssets.h"
#include "MatchGame/Mechanics/Movers/ConveyorBelt.h"

#include <algorithm>

namespace LevelEditor {

using namespace MatchGame;
using Database = PexlarAssetDatabase;

static void LogProblem(std::string_view problem) {
    // The text is passed as an argument and not as the format, so braces in a file name or an
    // exception's message aren't taken for parameters.
    Norvex::Services::GetLogger<AbstractsLevelGenerator>().Error("{0}", problem);
}

// Returns false if the step fails, and logs why.
template <typename F>
static bool Try(const F &step) {
    // If an exception left StartGenerating or ProcessLevel, EndRun would be skipped: isRunning
    // would stay true and GenerateLevels would refuse later requests. The callers get false
    // instead and end the run themselves.
    try {
        step();
        return true;
    } catch (const std::exception &error) {
        LogProblem(error.what());
        return false;
    }
}

// --- Generation run ---

void AbstractsLevelGenerator::GenerateLevels(const Level &level) {
    PexlarConfig &workbench = *PexlarConfig::Instance();
    if (isRunning) {
        workbench.ShowNotifyAutohide("Levels are being generated already");
        return;
    }
    const std::string path = Database::GetAssetPath(&level);
    const Ref<const Level> saved = Database::LoadAssetAtPath<Level>(path);
    const auto configs = PexlarUtils::GetSubAssetMap<AbstractsConfig>(saved.Get());
    // The run follows a single config, so a level with none or with several is turned down before
    // a folder is opened.
    if (configs.size() != 1) {
        workbench.ShowNotifyAutohide("Need 1 Abstracts Config defined!");
        return;
    }
    // Cuts the extension off at the last dot: "Levels/Cave.json" gives "Levels/Cave_generated".
    const std::string folder = path.substr(0, path.rfind('.')) + "_generated";
    // This can run after GenerateLevels has returned, so it captures the level, the config and the
    // folder by value.
    const auto start = [this, saved, config = configs.begin()->second, folder](bool isReady) {
        // isRunning is tested again because it turns true only in StartGenerating: two requests
        // can both pass the first test while their folders are being opened.
        if (!isReady || isRunning || !saved)
            return;
        // Init has to come first. It calls Cleanup, which would wipe the config and the path if
        // they were set already.
        Init(*saved);
        CurrentAbstractsConfig = config;
        GeneratedPath = folder;
        StartGenerating();
    };
    GeneratedFolder::Open(folder, GetTransform())->WithValue({this, start});
}

void AbstractsLevelGenerator::Init(const Level &level) {
    Cleanup();
    LevelDefinition = &level;
}

// Runs before a run, through Init, as well as after it. It leaves isRunning alone, which is for
// EndRun to turn off.
void AbstractsLevelGenerator::Cleanup() {
    LevelDefinition = nullptr;
    CurrentAbstractsConfig = nullptr;
    CurrentABDs.clear();
    strippedLevel = nullptr;
    generatedLevelCount = total = 0;
    GeneratedPath.clear();
    quiet.reset();
}

void AbstractsLevelGenerator::StartGenerating() {
    // Returns before isRunning is set, so there is no run to end here.
    if (!LevelDefinition)
        return LogProblem("Tried generating Levels but levelDefinition was null.");
    // Held until Cleanup resets it, so it spans all files that the run writes.
    quiet = std::make_unique<GeneratedFolder::QuietProject>();
    isRunning = true;
    const std::string name = Format(STRIPPED_LEVEL_PREFIX, LevelDefinition->Name());
    // Generated levels are copied from this duplicate, so the definitions need removing just once
    // and the user's level keeps its own.
    strippedLevel = CreateDuplicateLevelAsset(name, *LevelDefinition);
    if (!strippedLevel) {
        LogProblem("Failed to find level " + name + ".");
        return EndRun();
    }
    const bool isPrepared = Try([&] {
        FindABDsUsedInLevel(*strippedLevel);
        StripABDsFromLevel(*strippedLevel);
    });
    if (!isPrepared)
        return EndRun();
    StartRoutine(ProcessLevel());
}

// Blocks are replaced first, so that the copies start from the finished board. Each copy is made
// from that same level and not from another copy: with all five options on, one combination gives
// 6 levels, none of them both mirrored and turned.
void AbstractsLevelGenerator::MakeLevels(const Level &generated, const BlockCombo &combo) {
    ReplaceBlocks(generated, combo);
    const AbstractsConfig &config = *CurrentAbstractsConfig;
    if (config.mirrorHorizontally)
        CreateAndMirror(generated, Mirror::Horizontal);
    if (config.mirrorVertically)
        CreateAndMirror(generated, Mirror::Vertical);
    if (config.rotate90)
        CreateAndRotate(generated, AbstractsConfig::DEGREES_90);
    if (config.rotate180)
        CreateAndRotate(generated, AbstractsConfig::DEGREES_180);
    if (config.rotate270)
        CreateAndRotate(generated, AbstractsConfig::DEGREES_270);
}

// Ends the run, also after an error: deletes the temporary level, and lets the project's trees show the new files.
void AbstractsLevelGenerator::EndRun() {
    // The exchange lets one call through per run. OnDestroyed can therefore call this when nothing
    // is running or when ProcessLevel has ended the run.
    if (!std::exchange(isRunning, false))
        return;
    // Has to happen before Cleanup, which drops the reference. It is null if the duplicate
    // couldn't be made.
    if (strippedLevel)
        Database::MoveAssetToTrash(Database::GetAssetPath(strippedLevel.Get()));
    Cleanup();
}

Routine AbstractsLevelGenerator::ProcessLevel() {
    BlockCombos combos = GetBlockCombosToProcess(CurrentAbstractsConfig->generatePartialCombos);
    // The cap limits combinations, not files: mirrored and turned copies raise total but not
    // generatedLevelCount. With a cap of 10 and one mirror option on, up to 20 levels are made.
    const int32_t cap = Config().abstractsLevelsSettings.maxGeneratedLevels;
    if (combos.Count() > cap)
        Norvex::Services::GetLogger<AbstractsLevelGenerator>().Info(
            "The number of base levels ({0}) to generate exceeds cap ({1}). Will truncate.", combos.Count(), cap);
    // If no placeholder in the level has a definition, there are no combinations, and the notice
    // below reports 0.
    while (const std::optional<BlockCombo> combo = combos.Next()) {
        const std::string name = GetGeneratedLevelName(*LevelDefinition, *combo, ++generatedLevelCount);
        const Ref<Level> generated = CreateDuplicateLevelAsset(name, *strippedLevel);
        if (!generated) {
            LogProblem("Failed to find level " + name + ".");
            EndRun();
            co_return;
        }
        total++;
        // Waits a frame for each combination, so that a long run doesn't hold up the editor from
        // start to end.
        co_await NextFrame();
        if (!Try([&] { MakeLevels(*generated, *combo); })) {
            EndRun();
            co_return;
        }
        if (generatedLevelCount >= cap)
            break;
    }
    // total is read before EndRun, whose Cleanup sets it to 0.
    PexlarConfig::Instance()->ShowNotifyAutohide(Format("Completed Generating levels ({0})", total), 5);
    EndRun();
}

// --- Files ---

std::string AbstractsLevelGenerator::GetGeneratedLevelName(const Level &level, const BlockCombo &combo,
                                                           int32_t levelNum) {
    // For the level "Cave" with the blocks Rock and Ice as number 3, the name is
    // "Cave_Rock_Ice_3". The number keeps names apart when two forms use the same block with
    // different data.
    std::string blocks;
    for (const AbstractsBlockInfo &form : combo)
        blocks += (form.blockData.blockDefinition ? form.blockData.blockDefinition->Name() : "") + "_";
    return Format(GENERATED_LEVEL_PREFIX, level.Name(), blocks, levelNum);
}

Ref<AbstractsLevelGenerator::Level> AbstractsLevelGenerator::CreateDuplicateLevelAsset(const std::string &newName,
                                                                                       const Level &level) const {
    const std::string path = Format(ASSET_FULL_PATH, GeneratedPath, newName);
    return Database::CopyAsset(Database::GetAssetPath(&level), path) ? Database::LoadAssetAtPath<Level>(path) : nullptr;
}

// A level's file can hold several board states. The action runs on each of them before a single
// save. If it throws, Save isn't reached and the exception goes on to the Try in ProcessLevel; a
// failed save is logged and the run continues.
void AbstractsLevelGenerator::ProcessLevelAction(const Level &level, const LevelAction &action) {
    EditedFile file(Database::GetAssetPath(&level));
    for (const EditedFile::Part &part : file.Parts()) {
        if (auto *const state = dynamic_cast<BoardStateDefinition *>(part.asset.Get()))
            action(*state);
    }
    if (const AssetFile::Outcome outcome = file.Save(); !outcome.IsSaved())
        LogProblem(outcome.problem);
}

void AbstractsLevelGenerator::StripABDsFromLevel(const Level &level) {
    EditedFile file(Database::GetAssetPath(&level));
    // Loops over a copy of the list, because Remove takes parts out of the file meanwhile.
    for (const EditedFile::Part &part : std::vector(file.Parts())) {
        if (dynamic_cast<const AbstractsBlockerDefinition *>(part.asset.Get()) ||
            dynamic_cast<const AbstractsConfig *>(part.asset.Get()))
            file.Remove(*part.asset);
    }
    if (const AssetFile::Outcome outcome = file.Save(); !outcome.IsSaved())
        LogProblem(outcome.problem);
}

// --- Placeholders ---

namespace {

// Returns cells instead of block pointers, as ReplaceBlocks removes and places blocks while it
// goes through the result.
std::vector<Vector3Int> FindPlaceholders(const BoardModel &board) {
    std::vector<Vector3Int> cells;
    for (const BlockModel *const block : board.GetBlocksWithName(NameId(AbstractsLevelGenerator::ABSTRACTS_BLOCK)))
        cells.push_back(block->cubeKey);
    return cells;
}

// A placeholder without the field counts as one with id 1.
int32_t AbstractsIdOf(const BlockModel &placeholder) {
    constexpr auto key = BlockDataField::Key::AbstractsId;
    return placeholder.HasDataField(key) ? placeholder.GetDataField(key, false) : 1;
}

// Goals that differ just in their count are different goals, and both are kept.
bool IsSame(const BlockGoal &a, const BlockGoal &b) {
    return a.blockDetector == b.blockDetector && a.count == b.count && a.collectAll == b.collectAll;
}

}

void AbstractsLevelGenerator::FindABDsUsedInLevel(const Level &level) {
    CurrentABDs.clear();
    // Opened for reading only: neither Save nor the board's Keep is called.
    EditedFile file(Database::GetAssetPath(&level));
    for (const EditedFile::Part &part : file.Parts()) {
        auto *const state = dynamic_cast<BoardStateDefinition *>(part.asset.Get());
        if (!state)
            continue;
        if (!state->boardDefinition) {
            LogProblem("Failed to find boardModel in level " + level.Name() + ".");
            continue;
        }
        WorkingBoard working(*state, Config());
        for (const Vector3Int &cell : FindPlaceholders(working.Board())) {
            const int32_t id = AbstractsIdOf(*working.Board().GetBlockModel(cell));
            const Ref<AbstractsBlockerDefinition> definition =
                CurrentAbstractsConfig->GetAbstractsBlockerDefinition(id);
            // Placeholders with the same id share one entry, so within a level they all get the
            // same form. The order here decides the order of the combinations: cells with ids 2,
            // 1, 2 give the entries 2, 1, and the forms of id 1 then change fastest.
            if (definition && !std::ranges::count(CurrentABDs, id, &ABDs::value_type::first))
                CurrentABDs.emplace_back(id, definition);
        }
    }
}

void AbstractsLevelGenerator::ReplaceBlocks(const Level &generatedLevel, const BlockCombo &combo) const {
    ProcessLevelAction(generatedLevel, [&](BoardStateDefinition &state) {
        if (state.boardDefinition)
            ReplaceBlocks(state, combo);
        else
            LogProblem("Failed to find boardModel in level " + generatedLevel.Name() + ".");
    });
}

void AbstractsLevelGenerator::ReplaceBlocks(BoardStateDefinition &state, const BlockCombo &combo) const {
    WorkingBoard working(state, Config());
    BoardModel &board = working.Board();
    for (const Vector3Int &cell : FindPlaceholders(board)) {
        const BlockModel *const placeholder = board.GetBlockModel(cell, true);
        // A larger block may have replaced this placeholder.
        if (!placeholder || placeholder->name != NameId(ABSTRACTS_BLOCK))
            continue;
        // There is no form if a partial combination leaves this id out or if the id has no
        // definition. The placeholder is removed all the same, so its cell stays empty.
        const auto form = std::ranges::find(combo, AbstractsIdOf(*placeholder), &AbstractsBlockInfo::abdOwnerId);
        // The placeholder is removed first, as the new block may stand on the same layer.
        board.SetBlockModel(cell, nullptr);
        if (form == combo.end() || !form->blockData.blockDefinition)
            continue;
        const BlockDefinition &definition = *form->blockData.blockDefinition;
        // The block goes to its own default depth, whichever layer the placeholder was on. One
        // that doesn't fit is logged, and the remaining cells are still filled.
        if (!working.Place({cell.x, cell.y, definition.DefaultDepth()}, definition.CreateModel(form->blockData, board)))
            LogProblem(Format("{0} doesn't fit where a placeholder of {1} stands", definition.Name(),
                              LevelDefinition->Name()));
        // This is reached for each placeholder, so goals that are present already are skipped:
        // three placeholders whose form brings the same goal add it once.
        std::vector<BlockGoal> &goals = state.blockGoalSet.Goals();
        for (const BlockGoal &goal : form->goalsToAdd) {
            if (std::ranges::none_of(goals, [&](const BlockGoal &present) { return IsSame(present, goal); }))
                goals.push_back(goal);
        }
    }
    working.Keep();
    // In the level's file, letters stand for blocks. Those for placeholders are no longer needed.
    std::erase_if(state.boardModel.blocks, [](const auto &letter) {
        return letter.second.blockDefinition && letter.second.blockDefinition->Name() == ABSTRACTS_BLOCK;
    });
}

// --- Mirrored and turned levels ---

void AbstractsLevelGenerator::CreateAndMirror(const Level &levelToCopy, Mirror mirror) {
    CreateChanged(levelToCopy,
                  Format(MIRROR_POSTFIX, levelToCopy.Name(), mirror == Mirror::Horizontal ? "Horizontal" : "Vertical"),
                  [&](BoardStateDefinition &state) { MirrorBoard(state, mirror, Config()); });
}

void AbstractsLevelGenerator::CreateAndRotate(const Level &levelToCopy, int32_t rotation) {
    CreateChanged(levelToCopy, Format(ROTATE_POSTFIX, levelToCopy.Name(), rotation),
                  [&](BoardStateDefinition &state) { RotateBoard(state, rotation, Config()); });
}

void AbstractsLevelGenerator::CreateChanged(const Level &levelToCopy, const std::string &name,
                                            const LevelAction &action) {
    total++;
    if (const Ref<Level> copy = CreateDuplicateLevelAsset(name, levelToCopy))
        ProcessLevelAction(*copy, action);
    else
        LogProblem("Failed to find level " + name + ".");
}

Vector2Int AbstractsLevelGenerator::GetBoardPositionAfterMirroring(const Vector2Int &position,
                                                                   const Vector2Int &boardSize,
                                                                   const Vector2Int &pieceSizeDelta, Mirror mirror) {
    // The far edge of a piece becomes its near edge, hence the delta, which is the piece's size
    // less one. On a board 9 wide, a piece 2 wide at x = 2 covers 2 and 3. These become 6 and 5,
    // so its new corner is 9 - 1 - 2 - 1 = 5. Vertically the delta is added, because y grows to
    // the north and the corner is the piece's highest row.
    if (mirror == Mirror::Horizontal)
        return {boardSize.x - 1 - position.x - pieceSizeDelta.x, position.y};
    return {position.x, boardSize.y - 1 - position.y + pieceSizeDelta.y};
}

// The cell to which a position moves when the board is turned. Quarter turns swap the board's width and height, so each
// angle has its own formula.
Vector2Int AbstractsLevelGenerator::GetBoardPositionAfterRotation(const Vector2Int &position,
                                                                  const Vector2Int &boardSize,
                                                                  const Vector2Int &pieceSizeDelta, int32_t rotation) {
    // Take a board 5 wide and 3 high with a piece at (1, 2) that is 2 wide and 1 high, so its
    // delta is (1, 0). A turn by 90 degrees gives (2, 3), by 180 degrees (2, 0) and by 270 degrees
    // (0, 2). boardSize is the size before the turn in each case.
    switch (rotation) {
    case AbstractsConfig::DEGREES_90:
        return {position.y - pieceSizeDelta.y, boardSize.x - 1 - position.x};
    case AbstractsConfig::DEGREES_180:
        return {boardSize.x - 1 - position.x - pieceSizeDelta.x, boardSize.y - 1 - position.y + pieceSizeDelta.y};
    case AbstractsConfig::DEGREES_270:
        return {boardSize.y - 1 - position.y, position.x + pieceSizeDelta.x};
    default:
        // Other angles send every cell to the same place, so callers must pass one of the three
        // constants.
        return Vector2Int::Zero;
    }
}

// Updates the links between belts, as their cells have moved.
static void FixupConfigs(BoardStateDefinition &state, const WorkingBoard::NewCell &newCell) {
    for (const Ref<DataAsset> &definition : state.definitions) {
        auto *const belts = dynamic_cast<ConveyorBeltConfigDefinition *>(definition.Get());
        if (!belts)
            continue;
        // A definition that isn't edited with this level may serve others, whose belts haven't
        // moved, so it is logged and left alone. One without an identifier is updated.
        if (!AssetStore::Current().EditedWith(*belts) && !belts->Identifier().empty()) {
            LogProblem(belts->Identifier() + " belongs to other levels too, and its links stay as they are");
            continue;
        }
        for (ConveyorBeltData &link : belts->data) {
            // The ends of a link are single cells, so there is no piece size to allow for.
            link.fromGridKey = newCell(link.fromGridKey, Vector2Int::Zero);
            link.toGridKey = newCell(link.toGridKey, Vector2Int::Zero);
        }
    }
}

// Adapts a mirror or rotate call to what Rearrange expects. The result refers to config and board,
// so it must not outlive them; turn is copied into it.
template <typename F>
static WorkingBoard::NewBlock TurnedBy(PexlarConfigBoardInspector &config, const BoardModel &board, F turn) {
    return [&config, &board, turn](BlockModel &block) -> BlockModel & {
        const BlockDefInfo *const info = config.FindBlockDefInfo(board.GetBlockDefinition(block.name));
        // Blocks without a transformator are returned as they are: they change cells but aren't
        // turned themselves.
        if (!info || !info->blockTransformator)
            return block;
        // The transformator belongs to the block's definition and not to the single block, so it
        // is initialized again for each block.
        info->blockTransformator->Initialize();
        return turn(*info->blockTransformator, block);
    };
}

void AbstractsLevelGenerator::MirrorBoard(BoardStateDefinition &state, Mirror mirror,
                                          PexlarConfigBoardInspector &config) {
    WorkingBoard working(state, config);
    BoardModel &board = working.Board();
    const Vector2Int size = board.GridSize();
    const auto newCell = [&](const Vector2Int &cell, const Vector2Int &pieceDelta) {
        return GetBoardPositionAfterMirroring(cell, size, pieceDelta, mirror);
    };
    // Mirroring from top to bottom would leave the spawners at the bottom, so they are moved to the top again.
    const bool movesSpawners = mirror == Mirror::Vertical;
    // The spawners are taken off before Rearrange, so that they aren't moved along with the other
    // blocks.
    const WorkingBoard::Spawners spawners = movesSpawners ? working.TakeSpawners() : WorkingBoard::Spawners();
    working.Rearrange(size, newCell,
                      TurnedBy(config, board, [&](BlockTransformator &by, BlockModel &block) -> BlockModel & {
                          return by.Mirror(board, block, mirror);
                      }));
    if (movesSpawners)
        working.PlaceSpawners(spawners);
    FixupConfigs(state, newCell);
    working.Keep();
}

void AbstractsLevelGenerator::RotateBoard(BoardStateDefinition &state, int32_t rotation,
                                          PexlarConfigBoardInspector &config) {
    WorkingBoard working(state, config);
    BoardModel &board = working.Board();
    // A copy of the size from before the turn. newCell is used again in FixupConfigs, after
    // Rearrange has given the board its new size, and the formulas need the old one.
    const Vector2Int size = board.GridSize();
    const auto newCell = [&](const Vector2Int &cell, const Vector2Int &pieceDelta) {
        return GetBoardPositionAfterRotation(cell, size, pieceDelta, rotation);
    };
    // Unlike mirroring, each angle would move the spawners away from the top, so they are taken
    // off in all cases and placed again on the turned board.
    const WorkingBoard::Spawners spawners = working.TakeSpawners();
    // A board 5 wide and 3 high becomes 3 wide and 5 high after a quarter turn, and keeps its size
    // after a half turn.
    const Vector2Int newSize = rotation == AbstractsConfig::DEGREES_180 ? size : Vector2Int(size.y, size.x);
    working.Rearrange(newSize, newCell,
                      TurnedBy(config, board, [&](BlockTransformator &by, BlockModel &block) -> BlockModel & {
                          return by.Rotate(board, block, rotation);
                      }));
    working.PlaceSpawners(spawners);
    FixupConfigs(state, newCell);
    working.Keep();
}

void AbstractsLevelGenerator::Describe(TypeDescription<AbstractsLevelGenerator> type) {
    type.Base<Component>().Interface<IAbstractsLevelGenerator>();
}
DESCRIBED_TYPE(AbstractsLevelGenerator, "LevelEditor.AbstractsLevelGenerator")

}
