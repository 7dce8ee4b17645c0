/*
 * Draws labels, arrows and icons over the cells of the board, as the configured overlay entries
 * ask for. RedrawBoardElementOverlays clears the mounts, then goes through the entries in order
 * and finds each drawing function by its name. These functions look up the cells in the board
 * model and get one overlay object per cell from CreateBoardElementOverlay, mostly by way of
 * Write. The map of used cells is passed from entry to entry, so a later entry reuses the object
 * of an earlier one on the same cell. Functions that respect priorities ask ShouldShowGridKey
 * before they draw.
 */
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "Hostside/Scene/Instantiate.h"
#include "LevelEditor/Board/BoardEditingUtil.h"
#include "LevelEditor/Board/BoardOverlayManager.h"
#include "LevelEditor/Board/Checks/HouseRules.h"
#include "LevelEditor/Configuration/PexlarConfig.h"
#include "LevelEditor/Workbench/SceneTree.h"
#include "MatchGame/Board/PortalKey.h"
#include "MatchGame/Mechanics/Movers/ConveyorBelt.h"

#include <algorithm>

// The drawing functions of the overlays that the configuration lists.
namespace LevelEditor {

namespace {

using Direction = MatchGame::Directions::Key;
using Overlays = BoardOverlayManager;

// The angle at which an arrow points in this direction. At 0 it points right.
float AngleOf(Direction direction) {
    // Directions other than N, S and W end at 0, so E needs no case of its own.
    return direction == Direction::N   ? 90.0f
           : direction == Direction::S ? -90.0f
           : direction == Direction::W ? 180.0f
                                       : 0.0f;
}
// The angle for a piece of a path by its name, such as "Left". A turn such as "LeftDown" gets the angle between both
// directions.
float AngleOfPiece(std::string_view name) {
    // Names are compared as a whole, so the order of the rows does not matter. Both spellings of a
    // turn have the same angle: RightUp and UpRight lie between 0 and 90, at 45.
    constexpr std::pair<std::string_view, float> angles[] = {{"RightUp", 45},    {"UpRight", 45},    {"LeftUp", 135},
                                                             {"UpLeft", 135},    {"RightDown", -45}, {"DownRight", -45},
                                                             {"LeftDown", -135}, {"DownLeft", -135}, {"Right", 0},
                                                             {"Left", 180},      {"Up", 90},         {"Down", -90}};
    const auto known = std::ranges::find(angles, name, &std::pair<std::string_view, float>::first);
    // An unknown name gets 0 and so looks the same as "Right".
    return known == std::end(angles) ? 0 : known->second;
}

}

// Connects the function names that the configuration stores with the functions here. A new drawing
// function has to be entered in this table, or an entry that names it without a namespace ends
// with the error "There is no overlay".
const std::map<std::string_view, Overlays::Member> Overlays::members{
    {"DoOverlayTileGravity", &Overlays::DoOverlayTileGravity},
    {"DoOverlayTileFallThrough", &Overlays::DoOverlayTileFallThrough},
    {"DoOverlayTileSpawnZone", &Overlays::DoOverlayTileSpawnZone},
    {"DoOverlayTileSeekerPriority", &Overlays::DoOverlayTileSeekerPriority},
    {"DoOverlayNoShuffle", &Overlays::DoOverlayNoShuffle},
    {"DoOverlayLayerAndVariant", &Overlays::DoOverlayLayerAndVariant},
    {"DoOverlayPortalId", &Overlays::DoOverlayPortalId},
    {"DoOverlaySequenceId", &Overlays::DoOverlaySequenceId},
    {"DoOverlayPieceSwapper", &Overlays::DoOverlayPieceSwapper},
    {"DoOverlayAbstractsBlock", &Overlays::DoOverlayAbstractsBlock},
    {"DoOverlayDirBlock", &Overlays::DoOverlayDirBlock},
    {"DoOverlayRabbitType", &Overlays::DoOverlayRabbitType},
    {"DoOverlayConveyorBeltConfig", &Overlays::DoOverlayConveyorBeltConfig}};

void Overlays::RedrawBoardElementOverlays(const BoardElementOverlayContext &context) {
    // Entries with mutex share the first map, the others the second. Both start empty at each
    // redraw, because the objects of the last redraw are destroyed along with the other children
    // of the mounts.
    UsedGridKeys exclusive, common;
    const auto mountOf = [&](std::string_view name) { return boardElementsOverlay->Find(std::string(name)); };
    // Several entries draw into the common mount, so it is cleared once before the loop. Clearing
    // it for each entry would remove the labels of the entries before.
    if (Transform *const mount = mountOf(COMMON_BLOCK_ELEMENT_OVERLAY_MOUNTNAME))
        PexlarUtils::DestroyChildrenImmediate(*mount);
    for (const OverlayEntry &entry : boardInspectorConfig->overlaySettings.overlayEntries) {
        Transform *const mount = mountOf(entry.mutex ? entry.func.funcName : COMMON_BLOCK_ELEMENT_OVERLAY_MOUNTNAME);
        if (entry.mutex) {
            // Done before the test of enableOverlay, so that an overlay that has just been turned
            // off loses its old labels and its mount is hidden.
            PexlarUtils::DestroyChildrenImmediate(*mount);
            mount->Host()->SetActive(entry.enableOverlay);
        }
        if (!entry.enableOverlay || !entry.func.IsValid())
            continue;
        // The context is shared by all entries, so each one gets a copy in which only funcData is
        // its own.
        BoardElementOverlayContext own = context;
        own.funcData = entry.funcData;
        UsedGridKeys &used = entry.mutex ? exclusive : common;
        PexlarError result;
        const auto member = members.find(entry.func.funcName);
        if (entry.func.HasNamespace()) {
            // The arguments of the static call are boxed shared values, so the map is moved into
            // shared storage for the call and moved back afterwards. Without the move back, later
            // entries would not know which cells are taken and would put second objects on them.
            const auto shared = std::make_shared<UsedGridKeys>(std::move(used));
            result =
                entry.func.ExecuteStatic({Value::Box(std::make_shared<BoardElementOverlayContext>(own)), ToValue(mount),
                                          Value::Box(shared), Value::Box(std::make_shared<OverlayEntry>(entry))});
            used = std::move(*shared);
        } else if (member != members.end())
            (this->*member->second)({own, *mount, used, entry});
        else
            result.SetException("There is no overlay " + entry.func.funcName);
        // Reported for each entry on its own, so an unknown name does not keep the following
        // overlays from being drawn.
        result.ShowNotification(*PexlarConfig::Instance());
    }
}

// A free cell can always be drawn on. On a used one an equal priority is enough, so among equals
// the later one wins: if the cell has priority 2, entries with 2 or 3 may draw and one with 1 may
// not.
bool Overlays::ShouldShowGridKey(const Vector2Int &gridKey, const UsedGridKeys &usedGridKeys, int32_t priority) {
    const auto present = usedGridKeys.find(MatchGame::GridToHashKey(gridKey));
    return present == usedGridKeys.end() || priority >= present->second->curPriority;
}

BoardElementOverlay &Overlays::CreateBoardElementOverlay(const Vector2Int &gridKey, UsedGridKeys &usedGridKeys,
                                                         Transform &mount, const OverlayEntry &entry) {
    // operator[] adds an empty Ref for a cell that is not in the map yet. As this is a reference
    // into the map, the new object is stored there by the assignment below.
    Ref<BoardElementOverlay> &overlay = usedGridKeys[MatchGame::GridToHashKey(gridKey)];
    if (!overlay) {
        // Runs once per cell. The template, the mount and the first text colour come from the
        // entry that touches the cell first; a later entry has to set the colours itself if it
        // wants others.
        overlay = Instantiate(entry.overlayTemplate, &mount);
        overlay->textMP->Host()->SetActive(true);
        overlay->textMP->SetColor(entry.color());
        overlay->textMP->SetText("");
    }
    // A cell is one unit wide, so cell (3, 2) lies at x 3 and y 2 of the mount. Depth and priority
    // are taken from the latest entry even if its priority is lower, so a caller that must respect
    // priorities has to ask ShouldShowGridKey first.
    overlay->GetTransform()->SetLocalPosition({float(gridKey.x), float(gridKey.y), entry.zPos});
    overlay->curPriority = entry.priority;
    return *overlay;
}

// Replaces the text of the cell without looking at priorities. A sprite that is already shown
// there stays as it is.
BoardElementOverlay &Overlays::Write(const Drawing &drawing, const Vector2Int &gridKey, std::string_view text) {
    BoardElementOverlay &overlay =
        CreateBoardElementOverlay(gridKey, drawing.usedGridKeys, drawing.mount, drawing.entry);
    overlay.textMP->SetText(text);
    // An arrow on this cell may have hidden the text, so it is shown again.
    overlay.textMP->Host()->SetActive(true);
    return overlay;
}

// --- Tiles ---

void Overlays::DoOverlayTileModel(const Drawing &drawing,
                                  const std::function<std::string(const MatchGame::TileModel &tile)> &textOf) {
    // An empty text means no label. Such tiles are skipped before Write, which would otherwise
    // create an object for them or wipe the label of an earlier entry.
    for (const MatchGame::TileModel &tile : drawing.context.boardModel->Tiles()) {
        const std::string text = textOf(tile);
        if (!text.empty())
            Write(drawing, tile.gridKey, text);
    }
}

void Overlays::DrawArrow(const Drawing &drawing, const Vector2Int &gridKey, Direction direction) {
    constexpr float size = 1.2f;
    // Write creates or finds the object and empties its text, but also activates the text. The
    // text must therefore be hidden after this call, not before it.
    BoardElementOverlay &overlay = Write(drawing, gridKey, "");
    overlay.textMP->Host()->SetActive(false);
    overlay.sprite->Host()->SetActive(true);
    overlay.sprite->SetSprite(drawing.entry.icon());
    overlay.sprite->GetTransform()->SetLocalEulerAngles({0, 0, AngleOf(direction)});
    overlay.sprite->GetTransform()->SetLocalScale({size, size, 1});
}

void Overlays::DoOverlayTileGravity(const Drawing &drawing) {
    for (const MatchGame::TileModel &tile : drawing.context.boardModel->Tiles()) {
        if (!tile.isEmpty)
            DrawArrow(drawing, tile.gridKey, tile.gravity);
    }
}

void Overlays::DoOverlayTileFallThrough(const Drawing &drawing) {
    for (const MatchGame::TileModel &tile : drawing.context.boardModel->Tiles()) {
        // Marks the empty tiles whose canFallThrough is off, not those that let something through.
        // The arrow shows the gravity of the tile.
        if (tile.isEmpty && !tile.canFallThrough)
            DrawArrow(drawing, tile.gridKey, tile.gravity);
    }
}

void Overlays::DoOverlayTileSpawnZone(const Drawing &drawing) {
    DoOverlayTileModel(drawing, [](const MatchGame::TileModel &tile) {
        // Zones count from 1: zone 3 gives "z3", while 0 and below give an empty text and so no
        // label.
        return tile.spawnZone >= 1 ? Format("z{0}", tile.spawnZone) : "";
    });
}

void Overlays::DoOverlayTileSeekerPriority(const Drawing &drawing) {
    const auto &ids = drawing.context.boardModel->Definition().tileMetaDataIds;
    // The id is recognised by a part of its name, regardless of upper and lower case. If several
    // ids match, the first in the board definition's list is used.
    const auto id = std::ranges::find_if(ids, [](const Ref<MatchGame::TileMetaDataId> &known) {
        return known && ToLower(known->Name()).find("seekerbreakerpriority") != std::string::npos;
    });
    if (id == ids.end())
        return;
    DoOverlayTileModel(drawing, [&](const MatchGame::TileModel &tile) {
        // The tile's entry is found by the identity of the id object, not by its name. Tiles
        // without such an entry get no label.
        const auto data = std::ranges::find(tile.metaData, id->Get(), &MatchGame::TileModel::MetaData::id);
        return data == tile.metaData.end() ? "" : Format("sp{0}", data->GetValue("priority"));
    });
}

// --- Blocks ---

void Overlays::_DoOverlayDataField(const Drawing &drawing, DataFieldKey key, std::string_view prefix, bool showAsFlag,
                                   const std::function<std::string(int32_t value)> &textOf) {
    const BoardModel &board = *drawing.context.boardModel;
    // Layers go from top to bottom, and ShouldShowGridKey lets an equal priority draw again. If
    // two blocks on a cell have the field, the label of the lower one is therefore what remains.
    for (int32_t layer = board.Size().z - 1; layer >= 0; layer--) {
        for (const Vector2Int &gridKey : MatchGame::GridCells(board.GridSize())) {
            const MatchGame::BlockModel *const block = board.GetBlockModel(gridKey, layer, true);
            if (!block || !block->HasDataField(key, true) ||
                !ShouldShowGridKey(gridKey, drawing.usedGridKeys, drawing.entry.priority))
                continue;
            const int32_t value = block->GetDataField(key, true);
            // As a flag, a value below 1 means "not set", although the field exists.
            if (showAsFlag && value < 1)
                continue;
            // With the prefix "s:" and the value 4 the text is "s:4". A flag shows only its
            // prefix, such as "NS". The result of textOf replaces prefix and number together,
            // unless it is empty; then the usual text is taken.
            std::string text = !showAsFlag && textOf ? textOf(value) : "";
            if (text.empty())
                text = std::string(prefix) + (showAsFlag ? "" : std::to_string(value));
            Write(drawing, gridKey, text);
        }
    }
}

void Overlays::DoOverlayNoShuffle(const Drawing &drawing) {
    // Tiles come first. If a block on the same cell has the flag too, the second pass has the same
    // priority and replaces "NSt" with "NS".
    DoOverlayTileModel(drawing, [](const MatchGame::TileModel &tile) { return tile.noShuffle ? "NSt" : ""; });
    _DoOverlayDataField(drawing, DataFieldKey::NoShuffle, "NS", true);
}
void Overlays::DoOverlayPortalId(const Drawing &drawing) {
    const HouseRules::Names &names = HouseRules::Current().names;
    drawing.context.boardModel->ForEachBlock([&](const MatchGame::BlockModel &block) {
        const std::string_view name = block.name.Text();
        // Portals are recognised by parts of their block name, which the current house rules
        // define. Inlets and outlets get the same kind of label, so that the two sides of a pair
        // can be matched by eye.
        const bool isPortal = name.find(names.portalInlet) != name.npos || name.find(names.portalOutlet) != name.npos;
        if (!isPortal || !ShouldShowGridKey(block.GridKey(), drawing.usedGridKeys, drawing.entry.priority))
            return;
        const MatchGame::PortalKey key(block);
        // Variants are shown counted from 1, and the id only if it is not 0: variant 0 with id 0
        // gives "p:1", variant 1 with id 3 gives "p:2.3".
        const std::string sign = Format("p:{0}", key.variantIndex + 1);
        Write(drawing, block.GridKey(), key.id == 0 ? sign : Format("{0}.{1}", sign, key.id));
    });
}
void Overlays::DoOverlaySequenceId(const Drawing &drawing) {
    _DoOverlayDataField(drawing, DataFieldKey::SequenceId, "s:");
}
void Overlays::DoOverlayPieceSwapper(const Drawing &drawing) {
    _DoOverlayDataField(drawing, DataFieldKey::OrderId, "o:");
}

void Overlays::DoOverlayAbstractsBlock(const Drawing &drawing) {
    const auto configs = PexlarUtils::GetSubAssetMap<MatchGame::AbstractsConfig>(drawing.context.boardStateDef);
    // Only the first configuration in the map is asked. "n/a" means that the board state has none,
    // "abd_?" that the configuration returns no blocker for this id. A blocker with an empty name
    // falls back to the bare number.
    _DoOverlayDataField(drawing, DataFieldKey::AbstractsId, "", false, [&](int32_t value) -> std::string {
        if (configs.empty())
            return "n/a";
        const Ref<MatchGame::AbstractsBlockerDefinition> blocker =
            configs.begin()->second->GetAbstractsBlockerDefinition(value);
        return blocker ? blocker->Name() : "abd_?";
    });
}

void Overlays::DoOverlayLayerAndVariant(const Drawing &drawing) {
    const BoardModel &board = *drawing.context.boardModel;
    for (int32_t layer = board.Size().z - 1; layer >= 0; layer--) {
        for (const Vector2Int &gridKey : MatchGame::GridCells(board.GridSize())) {
            const MatchGame::BlockModel *const block = board.GetBlockModel(gridKey, layer, true);
            // A block on layer 2 with variant 1 gives "2,1". As equal priorities draw again on the
            // way down, a cell ends up with the label of its lowest block that is not on a hidden
            // layer. Hiding lower layers brings out the labels of those above.
            if (block && !drawing.context.IsHideLayer(layer) &&
                ShouldShowGridKey(gridKey, drawing.usedGridKeys, drawing.entry.priority))
                Write(drawing, gridKey, Format("{0},{1}", layer, block->VariantIndex()));
        }
    }
}

// --- Paths ---

// Returns the block definition that the overlay's funcData names first; null if its layer is hidden.
static const MatchGame::BlockDefinition *ShownKind(const Overlays::BoardElementOverlayContext &context) {
    const auto &kinds = context.boardModel->Definition().blockDefinitions;
    // Without funcData no definition matches, so the result is null, just as for a name that the
    // board definition does not list. Callers have to test for null.
    const auto kind = std::ranges::find_if(kinds, [&](const Ref<MatchGame::BlockDefinition> &known) {
        return known && !context.funcData.empty() && known->Name() == context.funcData.front();
    });
    return kind == kinds.end() || context.IsHideLayer((*kind)->DefaultDepth()) ? nullptr : kind->Get();
}

void Overlays::DoOverlayDirBlock(const Drawing &drawing) {
    const BoardElementOverlayContext &context = drawing.context;
    const BoardModel &board = *context.boardModel;
    const MatchGame::BlockDefinition *const kind = ShownKind(context);
    if (!kind)
        return;
    // Only the presence of a second funcData entry counts, its content is not read. It turns the
    // icons of this overlay round.
    const float turn = context.funcData.size() > 1 ? 180.0f : 0.0f;
    board.ForEachBlock([&](const MatchGame::BlockModel &block) {
        // Blocks without variants are left out here because variants[0] is read below for the
        // angle.
        if (block.name != kind->Id() || block.variants.empty() ||
            !ShouldShowGridKey(block.GridKey(), drawing.usedGridKeys, drawing.entry.priority))
            return;
        BoardElementOverlay &overlay =
            CreateBoardElementOverlay(block.GridKey(), drawing.usedGridKeys, drawing.mount, drawing.entry);
        // Write finds the object just created through the map of used cells, so the "X" and the
        // icon belong to the same overlay.
        if (block.GetDataField(DataFieldKey::Origin, true) > 0)
            Write(drawing, block.GridKey(), "X");
        overlay.sprite->Host()->SetActive(true);
        overlay.sprite->SetSprite(drawing.entry.icon());
        overlay.sprite->SetColor(drawing.entry.color());
        // A piece "LeftDown" has -135. With the half turn of a second funcData entry it becomes
        // 45.
        overlay.sprite->GetTransform()->SetLocalEulerAngles({0, 0, AngleOfPiece(block.variants[0].name.Text()) + turn});
    });
}

namespace {

// Tells for a belt piece, by the name of its variant, which kind of picture its end needs and how
// that picture is turned and mirrored.
struct BeltEnd {
    std::string_view piece;
    bool isCorner;
    float angle;
    // Horizontal scale, which takes effect before the turn; -1 mirrors the picture. For
    // "RightDown" the corner that leads right and then up is mirrored to left and then up, and the
    // turn by 180 makes it right and then down.
    float width;
};
// The pictures of straight ends lead to the right, those of corners lead right and then up.
constexpr BeltEnd beltEnds[] = {{"Right", false, 0, 1},     {"Left", false, 180, 1},      {"Up", false, 90, 1},
                                {"Down", false, -90, 1},    {"RightDown", true, 180, -1}, {"LeftDown", true, 180, 1},
                                {"DownLeft", true, 90, -1}, {"UpLeft", true, 90, 1},      {"DownRight", true, -90, 1},
                                {"LeftUp", true, 0, -1},    {"UpRight", true, -90, -1},   {"", true, 0, 1}};

}

void Overlays::DrawBeltEnd(const Drawing &drawing, const MatchGame::BlockDefinition &belt, const Vector2Int &gridKey,
                           bool isFinish, int32_t index) {
    const OverlayEntry &entry = drawing.entry;
    // Both ends of a link show the same number, counted from 1: the link with index 0 gets "1".
    BoardElementOverlay &overlay = Write(drawing, gridKey, std::to_string(index + 1));
    // Set on each draw, since a new overlay starts with the text colour of the entry. The colour
    // of the link is carried by the sprite alone.
    overlay.textMP->SetColor(Color::White);
    overlay.sprite->Host()->SetActive(true);
    const MatchGame::BlockModel *const block =
        drawing.context.boardModel->TryGetBlockModel(Vector3Int(gridKey, belt.DefaultDepth()));
    // A link stores only cells, so the cell may be empty or hold another kind of block by now.
    // Then there is no piece, and the end is drawn in black with the straight picture.
    const MatchGame::Variant *const piece = block && block->name == belt.Id() ? block->TryGetPrimaryVariant() : nullptr;
    // The icons are ordered as straight start, straight finish, corner start, corner finish. If
    // the entry has fewer icons, the sprite is set to null instead of reading past the end of the
    // list.
    const auto iconAt = [&](size_t i) { return i < entry.icons.size() ? entry.icons[i].Get() : nullptr; };
    if (!piece) {
        overlay.sprite->SetColor(Color::Black);
        return overlay.sprite->SetSprite(iconAt(isFinish));
    }
    // The last row has an empty piece and matches every name, so the search always finds something
    // and may be dereferenced directly. It must stay last. A piece that is not listed, such as
    // "RightUp", gets the corner without turn or mirroring.
    const BeltEnd &end = *std::ranges::find_if(
        beltEnds, [&](const BeltEnd &known) { return known.piece.empty() || known.piece == piece->name.Text(); });
    // A corner at the finish gives 1 * 2 + 1 = 3, a straight start 0.
    overlay.sprite->SetSprite(iconAt(size_t(end.isCorner) * 2 + isFinish));
    overlay.sprite->SetColor(entry.GetColor(index));
    overlay.sprite->GetTransform()->SetLocalScale({end.width, 1, 1});
    overlay.sprite->GetTransform()->SetLocalEulerAngles({0, 0, end.angle});
}

// Marks both ends of each link between belts. Each link has its own number and colour.
void Overlays::DoOverlayConveyorBeltConfig(const Drawing &drawing) {
    const MatchGame::BoardStateDefinition *const state = drawing.context.boardStateDef;
    const MatchGame::BlockDefinition *const belt = ShownKind(drawing.context);
    const MatchGame::ConveyorBeltConfigDefinition *belts = nullptr;
    // A board state may hold belt configurations with other board ids, so only one with the same
    // id is taken. If several match, the last one wins.
    for (const auto &[name, config] : PexlarUtils::GetSubAssetMap<MatchGame::ConveyorBeltConfigDefinition>(state)) {
        if (BoardEditingUtil::GetBoardId(config.Get()) == BoardEditingUtil::GetBoardId(state))
            belts = config.Get();
    }
    // Without a shown belt kind or a matching configuration the loop does not run at all. A cell
    // that belongs to two links has one overlay, so it keeps the number and colour of the later
    // link.
    for (size_t i = 0; belt && belts && i < belts->data.size(); i++) {
        DrawBeltEnd(drawing, *belt, belts->data[i].fromGridKey, false, int32_t(i));
        DrawBeltEnd(drawing, *belt, belts->data[i].toGridKey, true, int32_t(i));
    }
}

// Labels each block of the shown kind with its spawn zone, except blocks of a single cell.
void Overlays::DoOverlayRabbitType(const Drawing &drawing) {
    const MatchGame::BlockDefinition *const kind = ShownKind(drawing.context);
    if (!kind)
        return;
    drawing.context.boardModel->ForEachBlock([&](const MatchGame::BlockModel &block) {
        const Vector2Int size = block.GridSize();
        if (block.name != kind->Id() || block.variants.empty() || size == Vector2Int::One ||
            !ShouldShowGridKey(block.GridKey(), drawing.usedGridKeys, drawing.entry.priority))
            return;
        const int32_t zone = block.GetDataField(DataFieldKey::SpawnZone, false);
        // Only blocks larger than one cell in both directions get the long form: variant 1 with
        // zone 3 and next zone 4 gives "V:3,4", variant 0 "H:3,4". A block of 1 by 2 cells shows
        // just "3".
        Write(drawing, block.GridKey(),
              size.x > 1 && size.y > 1
                  ? Format("{0}:{1},{2}", block.VariantIndex() != 0 ? "V" : "H", zone,
                           MatchGame::GetDataField(block.variants[0].dataFields, DataFieldKey::NextSpawnZone))
                  : std::to_string(zone));
    });
}

}
