/*
 * Turns pictures into level files. Generate copies a template once for each picture, waits a
 * frame, then hands each copy with its picture to Process, which opens the file, has Carve reshape
 * the board, and saves. Carve fits the board to the picture, removes what lies under black pixels
 * and trims the blank margins, all on a WorkingBoard. Spawners come off before the first change
 * and go back after the last, so they don't depend on which tiles remain.
 */
#include "LevelEditor/Generators/GanLevelGenerator.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Format.h"
#include "LevelEditor/Configuration/PexlarConfigMain.h"
#include "LevelEditor/Files/AssetOperations.h"
#include "LevelEditor/Files/EditedFile.h"
#include "LevelEditor/Files/PexlarAssetDatabase.h"
#include "LevelEditor/Files/TreeNode.h"
#include "LevelEditor/Generators/GeneratedFolder.h"

#include <algorithm>

namespace LevelEditor {

using namespace MatchGame;
using Database = PexlarAssetDatabase;

static void LogShapeProblem(std::string_view problem) {
    Norvex::Services::GetLogger<GanLevelGenerator>().Error("{0}", problem);
}

// --- Levels ---

Routine GanLevelGenerator::Generate(const Component &, std::shared_ptr<TreeNode> node,
                                    std::vector<LayoutTexture> levelDatas, std::string levelTemplateName,
                                    std::string baseName) {
    const PexlarConfigBoardInspector *const config = PexlarConfigBoardInspector::Current();
    const AssetTypeInfo *const type = config ? config->LevelAssetTypeInfo() : nullptr;
    if (!type || !type->DefaultTemplate()) {
        LogShapeProblem("Can't find level asset type info; please ensure levelDefinitionTypeName is assigned in board "
                        "inspector config");
        co_return;
    }
    // Lives in the coroutine until that ends, also across the wait below, so it covers both the
    // copying and the carving.
    const GeneratedFolder::QuietProject quiet;
    Ref<DataAsset> model = type->DefaultTemplate();
    for (const Ref<DataAsset> &each : type->assetTemplates) {
        if (each && !levelTemplateName.empty() && each->Name() == levelTemplateName) {
            model = each;
            break;
        }
    }
    if (baseName.empty())
        baseName = DEFAULT_NAME;
    // Each path is kept with its own picture. If the copy for picture 1 of 0 to 2 fails, levels 0
    // and 2 remain, and level 2 still gets picture 2.
    std::vector<std::pair<std::string, LayoutTexture>> dupLevels;
    for (size_t i = 0; i < levelDatas.size(); i++) {
        const std::string path = CreateDuplicateLevelAsset(*node, Format("{0}-{1}", baseName, i), *model);
        if (!path.empty())
            dupLevels.emplace_back(path, levelDatas[i]);
    }
    co_await NextFrame();
    for (const auto &[path, layout] : dupLevels) {
        const Ref<Level> level = InitializeLevelAsset(path);
        if (level && layout)
            Process(*level, *layout);
    }
}

std::string GanLevelGenerator::CreateDuplicateLevelAsset(const TreeNode &nodeAtPathToAdd, const std::string &newName,
                                                         const DataAsset &level, bool subAsset) {
    const PexlarError result = PexlarUtils::DuplicateAsset(nodeAtPathToAdd, newName, &level, subAsset);
    return result.NoError() ? PexlarUtils::GetFilePath(nodeAtPathToAdd, newName) : "";
}

Ref<GanLevelGenerator::Level> GanLevelGenerator::InitializeLevelAsset(const std::string &createdLevelPath) {
    return Database::LoadAssetAtPath<Level>(createdLevelPath);
}

void GanLevelGenerator::Process(const Level &def, const Texture2D &layoutTexture) {
    // The parameter gives only the path and the name for messages. The board that changes belongs
    // to the main object of the opened file, and Save writes it back.
    EditedFile file(Database::GetAssetPath(&def));
    const auto *const level = dynamic_cast<const Level *>(file.Main().Get());
    const Ref<BoardStateDefinition> state = level ? level->ActiveBoardState() : nullptr;
    if (!state)
        return LogShapeProblem("Failed to find boardModel in level " + def.Name() + ".");
    Carve(*state, layoutTexture, *PexlarConfigBoardInspector::Current());
    if (const AssetFile::Outcome outcome = file.Save(); !outcome.IsSaved())
        LogShapeProblem(outcome.problem);
}

// --- Boards ---

bool GanLevelGenerator::IsBlank(const Color &pixel) {
    // Limit for the squared distance from opaque black (0, 0, 0, 1). Transparent black is at
    // distance 1, so it isn't blank, and a single colour step of 1/255 already gives about
    // 0.000015, which is far above the limit.
    constexpr float nearly = 9.99999944e-11f;
    const float alpha = pixel.a - 1;
    return pixel.r * pixel.r + pixel.g * pixel.g + pixel.b * pixel.b + alpha * alpha < nearly;
}

// Resizes the board. New cells get copies of the blocks at the edge beside them. If the new size isn't allowed, the
// board stays as it is.
static void ResizeTo(const Vector2Int &size, WorkingBoard &working, const PexlarConfigBoardInspector &config) {
    BoardModel &board = working.Board();
    const Vector2Int before = board.GridSize();
    if (!working.Editor().Resize(size - before, false, config.minBoardSize, config.maxBoardSize).NoError())
        return;
    for (const Vector2Int &cell : GridCells(size)) {
        // For a cell that was there before, this is the cell itself, and the loop below does
        // nothing. If the board was 9 by 9, the new cell (10, 4) copies from (8, 4), and (10, 10)
        // from the corner (8, 8).
        const Vector2Int edge(std::min(cell.x, before.x - 1), std::min(cell.y, before.y - 1));
        for (int32_t depth = 0; edge != cell && depth < board.Size().z; depth++) {
            const Vector3Int source(edge.x, edge.y, depth);
            const BlockModel *const block = board.HasBlockModel(source) ? board.GetBlockModel(source) : nullptr;
            if (!block || block->GridSize() != Vector2Int::One)
                continue;
            const StoredBlock whole = BoardDrawing::WholeOf(board, *block);
            working.Place({cell.x, cell.y, depth}, whole.blockDefinition->CreateModel(whole, board));
        }
    }
}

void GanLevelGenerator::Carve(BoardStateDefinition &state, const Texture2D &layout,
                              PexlarConfigBoardInspector &config) {
    WorkingBoard working(state, config);
    BoardModel &board = working.Board();
    // Has to come before ResizeTo and the removals, as a tile that goes would take its spawner
    // with it.
    const WorkingBoard::Spawners spawners = working.TakeSpawners();
    ResizeTo(layout.Size(), working, config);
    const auto isGone = [&](const Vector2Int &cell) {
        // Cells outside the picture are never gone. There can be some if ResizeTo couldn't give
        // the board the size of the picture.
        return IsInside(cell, layout.Size()) && IsBlank(layout.GetPixel(cell.x, cell.y));
    };
    std::vector<Vector3Int> blocks;
    // Only collects the keys. The removal follows in a loop of its own, so the board doesn't
    // change while ForEachBlock walks it.
    board.ForEachBlock([&](const BlockModel &block) {
        if (isGone(block.GridKey()))
            blocks.push_back(block.cubeKey);
    });
    const auto tell = [](std::string_view what, const PexlarError &error) {
        const bool isTile = error.errorType == PexlarError::ErrorType::NoTileExists;
        if (!error.NoError())
            LogShapeProblem(Format("Failed to remove {0} model {1}", what, isTile ? "NoTileExists" : "NoObjectExists"));
    };
    for (const Vector3Int &cell : blocks) {
        PexlarError error(PexlarError::ErrorContext::RemoveElement);
        working.Editor().RemoveBlockModel(cell.z, cell.XY(), error);
        tell("block", error);
    }
    for (const Vector2Int &cell : GridCells(board.GridSize())) {
        if (!isGone(cell))
            continue;
        PexlarError error(PexlarError::ErrorContext::RemoveElement);
        working.Editor().RemoveTile(cell, 0, error);
        tell("tile", error);
    }
    // Trims only now, as isGone needs cells and pixels to have the same coordinates, and cutting a
    // margin at the left or bottom shifts the cells.
    TryResizeBoard(layout, working.Editor(), config);
    working.PlaceSpawners(spawners);
    working.Keep();
}

// The count rises only after a wholly blank column, so the column that stops the walk isn't
// counted. If columns 0, 1 and 8 of 9 are blank, start 0 with increment 1 gives 2, and start 8
// with increment -1 gives 1. A blank picture gives its full width from either end.
int GanLevelGenerator::CountEmptyColumns(int start, int increment, const Texture2D &layout) {
    int count = 0;
    for (int x = start; x >= 0 && x < layout.Width(); x += increment, count++) {
        for (int y = 0; y < layout.Height(); y++) {
            if (!IsBlank(layout.GetPixel(x, y)))
                return count;
        }
    }
    return count;
}

int GanLevelGenerator::CountEmptyRows(int start, int increment, const Texture2D &layout) {
    int count = 0;
    for (int y = start; y >= 0 && y < layout.Height(); y += increment, count++) {
        for (int x = 0; x < layout.Width(); x++) {
            if (!IsBlank(layout.GetPixel(x, y)))
                return count;
        }
    }
    return count;
}

void GanLevelGenerator::TryResizeBoard(const Texture2D &layout, BoardModelEditor &editor,
                                       const PexlarConfigBoardInspector &config) {
    // Left and bottom margins here, right and top ones in the next line. Both are counted in the
    // picture, so the first Resize can't disturb the second. With 2 blank columns at the left and
    // 1 at the right, a board 9 wide becomes 7 and then 6 wide, if the limits allow it.
    const Vector2Int before(CountEmptyColumns(0, 1, layout), CountEmptyRows(0, 1, layout));
    const Vector2Int behind(CountEmptyColumns(layout.Width() - 1, -1, layout),
                            CountEmptyRows(layout.Height() - 1, -1, layout));
    if (before != Vector2Int::Zero)
        editor.Resize(Vector2Int::Zero - before, true, config.minBoardSize, config.maxBoardSize);
    if (behind != Vector2Int::Zero)
        editor.Resize(Vector2Int::Zero - behind, false, config.minBoardSize, config.maxBoardSize);
}

}
