/*
 * Turns a live board back into rows of letters by comparing it cell by cell with a live copy of
 * the original. WholeOf brings blocks and tiles into a comparable form, and EntryFor finds or
 * makes the legend entry for a changed block. Draw leaves the original as it is, while Resize
 * replaces it through BeginWith. The members original, originalModel and known describe the same
 * board, so they have to be replaced together.
 */
#include "LevelEditor/Board/BoardDrawing.h"

#include "Foundation/Text.h"
#include "MatchGame/Board/BoardLegend.h"
#include "MatchGame/Effects/BreakActionDefinition.h"
#include "MatchGame/Effects/EffectorDefinition.h"
#include "MatchGame/Simulator/BoardServices.h"

#include <algorithm>

namespace LevelEditor {

using namespace MatchGame;

BoardDrawing::BoardDrawing(const BoardStateDefinition &state, const BoardServices *services)
    : definition(state.boardDefinition), colorFactory(state.colorFactory),
      definitions(std::make_shared<const DefinitionSet>(state.definitions)) {
    definition->Prepare(*(services ? *services : BoardServices::Current()).Configuration());
    for (const Ref<DataAsset> &asset : definitions->GetList()) {
        if (const auto *const legend = dynamic_cast<const BoardLegend *>(asset.Get()))
            legend->AddTo(legends);
    }
    // BeginWith creates blocks on the scratch board to read the legend entries, so this board has
    // to exist before the next line.
    scratch = std::make_unique<BoardModel>(StoredBoard::Empty({1, 1, 1}), *definition, colorFactory, definitions, 0);
    BeginWith(state.boardModel);
}

// Makes this board the one that later drawings are compared with. The old contents of known point
// into the former original and have to go with it.
void BoardDrawing::BeginWith(StoredBoard board) {
    original = std::move(board);
    originalModel = CreateBoardModel();
    known.clear();
    // The board's own letters come first because EntryFor takes the first match, so they are
    // preferred to equal entries of the shared legends.
    for (const auto &[letter, entry] : original.blocks)
        known.push_back({WholeOf(entry), &entry});
    // A letter that the board explains itself hides the shared entry with the same letter.
    // CreateBoardModel follows the same rule, as insert doesn't replace existing keys.
    for (const auto &[letter, entry] : legends.blocks) {
        if (!original.blocks.contains(letter))
            known.push_back({WholeOf(entry), &entry});
    }
}

std::unique_ptr<BoardModel> BoardDrawing::CreateBoardModel(const StoredBoard &board, int32_t depth) const {
    StoredBoard complete = board;
    complete.blocks.insert(legends.blocks.begin(), legends.blocks.end());
    complete.tiles.insert(legends.tiles.begin(), legends.tiles.end());
    // A stored board without any block has no layers, but a live board needs at least one.
    complete.layers.resize(std::max({complete.layers.size(), size_t(depth), size_t(1)}));
    return std::make_unique<BoardModel>(complete, *definition, colorFactory, definitions, 0);
}

// --- Blocks and tiles ---

StoredBlock BoardDrawing::WholeOf(const BoardModel &board, const BlockModel &block) {
    StoredBlock whole;
    // Assigns the BlockData part alone. The contained blocks and the overrides aren't in it and
    // are filled in below.
    static_cast<BlockData &>(whole) = board.Store(block);
    for (BlockVariantData &variant : whole.variants) {
        // The hit points alone decide which stage of a serial look is shown, so its display flag is ignored.
        if (variant.variantDefinition->displayType == DisplayType::Serial)
            variant.displayFlag = 0;
    }
    // Sorted, so that blocks are equal if their data fields differ only in order.
    std::ranges::sort(whole.dataFields, {}, &BlockDataField::key);
    for (const BlockModel &contained : block.GetContainedBlocks())
        whole.containedBlocks.push_back(board.Store(contained));
    whole.useOverrideBreakAction = block.useOverrideBreakAction;
    // The stored form has pointers to non-const definitions. The cast only makes the types fit, as
    // nothing here writes through them.
    whole.overrideBreakAction = const_cast<BreakActionDefinition *>(block.overrideBreakAction);
    whole.useOverrideBreakEffector = block.useOverrideBreakEffector;
    whole.overrideBreakEffector = const_cast<EffectorDefinition *>(block.overrideBreakEffector);
    return whole;
}

TileData BoardDrawing::WholeOf(const TileModel &tile) {
    TileData data;
    static_cast<TileSettings &>(data) = tile;
    data.spawnerFactory = const_cast<BlockModelFactoryDefinition *>(tile.spawnerFactory);
    for (const TileModel::MetaData &metaData : tile.metaData)
        data.metaData.push_back(
            {const_cast<TileMetaDataId *>(metaData.id), {metaData.values.begin(), metaData.values.end()}});
    return data;
}

StoredBlock BoardDrawing::WholeOf(const StoredBlock &entry) {
    // An entry without a definition gives the same value that Draw uses for a cell without a
    // block.
    if (!entry.blockDefinition)
        return {};
    // The defaults of an entry become visible only in a live block, so one is created on the
    // scratch board and read back. It is freed after its data has been copied.
    StoredBlock whole = WholeOf(*scratch, entry.blockDefinition->CreateModel(entry, *scratch));
    scratch->FreeBlocks();
    return whole;
}

const StoredBlock &BoardDrawing::EntryFor(const StoredBlock &whole) {
    const auto same = std::ranges::find(known, whole, &Known::whole);
    if (same != known.end())
        return *same->entry;
    // A deque keeps references to its elements valid when more are added at the end. The pointers
    // in known rely on that, and a vector would break them when it grows.
    known.push_back({whole, &newEntries.emplace_back(Shorten(whole))});
    return *known.back().entry;
}

// Drops values one after the other and checks each time that the entry still gives the same whole
// block. Each try starts from what the earlier ones have left, so the result depends on their
// order.
StoredBlock BoardDrawing::Shorten(const StoredBlock &whole) {
    StoredBlock entry = whole;
    // Keeps a change of the entry only if the entry still describes the same block.
    const auto tryTo = [&](auto &&change) {
        StoredBlock shorter = entry;
        change(shorter);
        if (WholeOf(shorter) == whole)
            entry = std::move(shorter);
    };
    const auto shortenLayers = [&](auto layers) {
        // None of the changes adds or removes a layer, so the index stays valid for every copy
        // that tryTo makes.
        for (size_t i = 0; i < (entry.*layers).size(); i++) {
            // Each value has its own try, so a layer that needs its display flag can still lose
            // its data fields or its index.
            tryTo([&](StoredBlock &block) { (block.*layers)[i].displayFlag = 0; });
            tryTo([&](StoredBlock &block) { (block.*layers)[i].dataFields.clear(); });
            tryTo([&](StoredBlock &block) { (block.*layers)[i].variantIndex = 0; });
        }
    };
    for (size_t i = 0; i < entry.variants.size(); i++)
        tryTo([&](StoredBlock &block) { block.variants[i].variantDefinition = nullptr; });
    shortenLayers(&StoredBlock::variants);
    shortenLayers(&StoredBlock::modifiers);
    tryTo([](StoredBlock &block) { block.dataFields.clear(); });
    return entry;
}

// --- Drawing and resizing boards ---

namespace {

using Rows = std::vector<std::string>;

// Also true for a list without rows, which lets Draw drop layers that have none.
bool IsEmpty(const Rows &rows) {
    return std::ranges::all_of(rows,
                               [](const std::string &row) { return row.find_first_not_of('.') == std::string::npos; });
}

// Adds empty rows at the end if the board would otherwise be smaller than size.
void KeepSize(StoredBoard &board, const Vector2Int &size) {
    if (board.Size().XY() == size)
        return;
    // The longest list needs the fewest new rows, and the tile rows win a tie. If it has 3 rows
    // and the size is 5 by 7, it gets 4 rows of five dots.
    Rows *longest = &board.tileRows;
    for (Rows &layer : board.layers) {
        if (layer.size() > longest->size())
            longest = &layer;
    }
    longest->resize(size_t(size.y), std::string(size_t(size.x), '.'));
}

}

// The board must have the same width and height as the original, since its tiles are looked up
// there without a check. It may have more layers.
StoredBoard BoardDrawing::Draw(const BoardModel &board) {
    // Starting from a copy means that cells which aren't set below keep their letters.
    StoredBoard drawn = original;
    bool hasChanged = false;
    for (const Vector3Int &cubeKey : CubeCells(board.Size())) {
        const BlockModel *const now = board.GetBlockModel(cubeKey, true);
        const BlockModel *const before =
            originalModel->HasKey(cubeKey) ? originalModel->GetBlockModel(cubeKey, true) : nullptr;
        if (!now && !before)
            continue;
        const StoredBlock whole = now ? WholeOf(board, *now) : StoredBlock();
        if (now && before && whole == WholeOf(*originalModel, *before))
            continue;
        drawn.SetBlock(cubeKey, now ? &EntryFor(whole) : nullptr, &legends);
        hasChanged = true;
    }
    // Tiles are compared without a change of hasChanged, which concerns the layers of blocks
    // alone. A tile with nothing but default values is set to null instead of getting an entry.
    for (const TileModel &tile : board.Tiles()) {
        const TileData whole = WholeOf(tile);
        if (whole != WholeOf(originalModel->GetTileModel(tile.gridKey)))
            drawn.SetTile(tile.gridKey, whole == TileData() ? nullptr : &whole, &legends);
    }
    // Empty layers at the top go only if a block has changed, so an unedited board keeps the
    // layers it was stored with. Layers below a filled one stay, as their place in the list is
    // their height.
    while (hasChanged && !drawn.layers.empty() && IsEmpty(drawn.layers.back()))
        drawn.layers.pop_back();
    KeepSize(drawn, board.GridSize());
    return drawn;
}

namespace {

// Resizes rows, which are listed from the top down. Empty rows at the bottom may be left out of the list.
void ResizeRows(Rows &rows, int32_t height, const Vector2Int &delta, bool atOrigin, int32_t newWidth) {
    // A row "ab" that grows by 2 becomes "..ab" at the origin and "ab.." otherwise. A row "abc"
    // that shrinks by 1 becomes "bc" at the origin and "ab" otherwise.
    for (std::string &row : rows) {
        // One letter stands for one cell but can take several bytes in UTF-8, so columns are
        // counted in UTF-32.
        std::u32string letters = ToUtf32(row);
        if (atOrigin && delta.x > 0)
            letters.insert(0, size_t(delta.x), U'.');
        else if (atOrigin)
            letters.erase(0, size_t(-delta.x));
        letters.resize(size_t(newWidth), U'.');
        row = ToUtf8(letters);
    }
    // A list without rows stays that way, and KeepSize adds the height where it is needed.
    if (rows.empty())
        return;
    const std::string empty(size_t(newWidth), '.');
    // The top row is the first in the list, so a change at the top moves all rows, while a change
    // at the bottom concerns the end. Rows added at the bottom may be left out. When a height of 6
    // loses 2 at the bottom, a list of 5 rows is cut to 4, but one of 3 rows stays.
    if (!atOrigin && delta.y > 0)
        rows.insert(rows.begin(), size_t(delta.y), empty);
    else if (!atOrigin)
        rows.erase(rows.begin(), rows.begin() + std::min(rows.size(), size_t(-delta.y)));
    else if (std::ssize(rows) > height + delta.y)
        rows.resize(size_t(height + delta.y));
}

// A block reaches to the right and down from its cubeKey, so its far corner decides. A block of 2
// by 2 at (3, 4) needs the cell (4, 3).
bool Fits(const BoardModel &board, const BlockModel &block) {
    const Vector2Int size = block.GridSize();
    return board.HasKey(block.cubeKey + Vector3Int(size.x - 1, 1 - size.y));
}

// Returns the tile where blocks that fall this way enter the column or row: the first that is no hole.
TileModel *EntryOf(const BoardModel &board, const Vector2Int &way, int32_t line) {
    // If blocks fall down in column 2 of a board with a height of 8, the search starts at (2, 7)
    // and goes down. If the line has nothing but holes, it leaves the board and the result is
    // null.
    const Vector2Int size = board.GridSize();
    Vector2Int cell =
        way.x == 0 ? Vector2Int(line, way.y < 0 ? size.y - 1 : 0) : Vector2Int(way.x < 0 ? size.x - 1 : 0, line);
    TileModel *tile = board.TryGetTileModel(cell);
    while (tile && tile->isEmpty)
        tile = board.TryGetTileModel(cell += way);
    return tile;
}

// New tiles get the gravity of the tiles beside them. New tiles above a hole become holes too, as nothing could feed
// them.
void ContinueTiles(const BoardModel &before, const Vector2Int &shift, const BoardModel &resized) {
    const Vector2Int last = before.GridSize() - Vector2Int::One;
    for (TileModel &tile : resized.Tiles()) {
        // Where the tile was before the resize. Clamping this gives the nearest old tile, and if
        // the two are the same, the tile isn't new and keeps its settings.
        const Vector2Int former = tile.gridKey - shift;
        const TileModel &beside =
            before.GetTileModel({std::clamp(former.x, 0, last.x), std::clamp(former.y, 0, last.y)});
        if (beside.gridKey == former)
            continue;
        tile.gravity = beside.gravity;
        // With an old height of 5, a new tile at (2, 5) becomes a hole if (2, 4) is one. A new
        // tile at (-1, 5) doesn't, because its column is new, too.
        tile.isEmpty = beside.isEmpty && former.x == beside.gridKey.x && former.y > last.y;
    }
}

// Moves spawners to the board's new edge. New columns and rows get the spawners of their neighbours.
void FeedFromEdge(const BoardModel &before, const Vector2Int &shift, const BoardModel &resized) {
    using enum Directions::Key;
    for (const Directions::Key direction : {S, N, E, W}) {
        const Vector2Int way = Directions::GetVector(direction);
        // Lines are columns if blocks fall vertically and rows if they fall sideways, so this
        // picks the coordinate that numbers them.
        const auto across = way.x == 0 ? &Vector2Int::x : &Vector2Int::y;
        for (int32_t line = 0; line < resized.GridSize().*across; line++) {
            const int32_t former = line - shift.*across;
            const int32_t nearest = std::clamp(former, 0, before.GridSize().*across - 1);
            const TileModel *const fed = EntryOf(before, way, nearest);
            TileModel *const entry = EntryOf(resized, way, line);
            // An entry that already has a spawner is left alone. This also covers lines whose
            // entry is still the same tile.
            if (!fed || !fed->spawnerFactory || fed->spawnerDirection != direction || !entry || entry->spawnerFactory)
                continue;
            // The tile that had the spawner, at its new place. It is null for a new line, whose
            // neighbour keeps its own spawner, and for a tile that has been cut off.
            TileModel *const moved = former == nearest ? resized.TryGetTileModel(fed->gridKey + shift) : nullptr;
            // Only spawners at the very edge move. One that stands further in, with holes between it and the edge,
            // stays.
            if (moved && before.TryGetTileModel(fed->gridKey - way))
                continue;
            entry->spawnerFactory = fed->spawnerFactory;
            entry->spawnerDirection = direction;
            // Without this, the spawner would stay inside the board as well as at the new edge.
            if (moved) {
                moved->spawnerFactory = nullptr;
                moved->spawnerDirection = S;
            }
        }
    }
}

}

// Works in three passes that each end with BeginWith: first the rows are resized, then blocks that
// reach over the edge are removed, and last the tiles and spawners are adapted.
void BoardDrawing::Resize(const BoardModel &board, const Vector3Int &delta, bool atOrigin) {
    const Vector3Int size = board.Size(), newSize = size + delta;
    // Draws first, so that edits made since the last drawing are part of the rows to be resized.
    StoredBoard resized = Draw(board);
    const size_t tileRows = resized.tileRows.size();
    // Layers are only removed here. Added ones would be empty, and CreateBoardModel makes them
    // from its depth.
    resized.layers.resize(std::min(resized.layers.size(), size_t(newSize.z)));
    if (delta.XY() != Vector2Int::Zero) {
        for (Rows &layer : resized.layers)
            ResizeRows(layer, size.y, delta.XY(), atOrigin, newSize.x);
        ResizeRows(resized.tileRows, size.y, delta.XY(), atOrigin, newSize.x);
    }
    KeepSize(resized, newSize.XY());
    BeginWith(std::move(resized));

    resized = original;
    // Walks over the live board but changes the copy of the rows, so the blocks stay in place
    // during the loop.
    originalModel->ForEachBlock([&](const BlockModel &block) {
        if (!Fits(*originalModel, block))
            resized.SetBlock(block.cubeKey, nullptr, &legends);
    });
    BeginWith(std::move(resized));
    if (delta.XY() == Vector2Int::Zero)
        return;

    // What has to be added to an old cell to get its new one. Changes at the right or the top
    // leave the coordinates as they are.
    const Vector2Int shift = atOrigin ? delta.XY() : Vector2Int::Zero;
    // Tiles are changed on a separate live board, since Draw finds the changes by comparing with
    // originalModel.
    const std::unique_ptr<BoardModel> fed = CreateBoardModel();
    ContinueTiles(board, shift, *fed);
    FeedFromEdge(board, shift, *fed);
    resized = Draw(*fed);
    // Drawing may have added tile rows. Those at the end that hold only dots are dropped again,
    // but not below the count from before the resize.
    while (resized.tileRows.size() > tileRows && IsEmpty({resized.tileRows.back()}))
        resized.tileRows.pop_back();
    KeepSize(resized, newSize.XY());
    BeginWith(std::move(resized));
}

}
