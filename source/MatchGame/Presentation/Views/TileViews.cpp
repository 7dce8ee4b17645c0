/*
 * Builds the tile and border objects of a board from its model, then looks them up and plays
 * effects on them. TileSetController::Sync drives it: it clears the old objects, creates a tile
 * for each filled cell and passes the tile to TileBorderBuilder, which appends its pieces to the
 * shared list of borders. Clips later find their tile through the grid, while border effects go
 * through that list. An effect has to be selected before it can be toggled, so Sync ends by
 * selecting the first one.
 */
#include "MatchGame/Presentation/Views/TileViews.h"

#include "MatchGame/Presentation/BoardController.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Scene/Instantiate.h"

namespace MatchGame {

// --- Tiles ---

void TileView::SetMaskInteraction(SpriteMaskInteraction interaction) {
    for (Renderer *renderer : GetComponentsInChildren<Renderer>(true))
        renderer->SetMaskInteraction(interaction);
}

void TileView::PlayClip(AnimationClip &clip) {
    if (!animation || !animation->DefaultClip())
        return Console::Error("Tile animation clip is null");
    // Blend gets only the name, so the clip must have been added under it. If the name is already
    // known, this clip isn't added and the earlier one plays.
    if (!animation->State(clip.Name()))
        animation->AddClip(&clip);
    animation->Blend(clip.Name());
}

// --- Border ---

void BorderView::SetActiveBorderEffect(int32_t index) {
    if (!IsInside(index, static_cast<int>(borderEffects.size())))
        return;
    // Must come before the assignment: afterwards nothing here refers to the old effect, and it
    // would stay on.
    ToggleActiveBorderEffect(false);
    activeBorderEffect = borderEffects[index];
}

void BorderView::ToggleActiveBorderEffect(bool on) {
    if (activeBorderEffect)
        activeBorderEffect->Host()->SetActive(on);
}

// Looks at the eight cells around the tile. A tile without neighbours gets four pieces, and the
// one on top is LEFT_CORNER + RIGHT_CORNER + TOP = 256 + 512 + 1 = 769.
std::vector<uint16_t> TileBorderBuilder::FindPieces(const Vector2Int &gridKey, const IsEmpty &isEmpty) {
    if (isEmpty(gridKey))
        return {};
    // How one end of a border piece looks: with the bevel if the diagonal neighbour there isn't empty; else with the
    // corner if the next cell in this direction is empty; else straight.
    struct End {
        Vector2Int direction;
        Mark bevel;
        Mark corner;
    };
    struct Side {
        Vector2Int direction;
        Mark straight;
        std::array<End, 2> ends;
    };
    // The ends of a side lie along the other axis: top and bottom end at the left and right, left
    // and right end at the top and bottom. The y coordinate grows upwards.
    static constexpr std::array<End, 2> leftAndRight{
        {{{-1, 0}, LEFT_BEVEL, LEFT_CORNER}, {{1, 0}, RIGHT_BEVEL, RIGHT_CORNER}}};
    static constexpr std::array<End, 2> topAndBottom{
        {{{0, 1}, TOP_BEVEL, TOP_CORNER}, {{0, -1}, BOTTOM_BEVEL, BOTTOM_CORNER}}};
    static constexpr std::array<Side, 4> sides{{{{0, 1}, TOP, leftAndRight},
                                                {{0, -1}, BOTTOM, leftAndRight},
                                                {{-1, 0}, LEFT, topAndBottom},
                                                {{1, 0}, RIGHT, topAndBottom}}};
    std::vector<uint16_t> pieces;
    for (const Side &side : sides) {
        if (!isEmpty(gridKey + side.direction))
            continue;
        int piece = 0;
        for (const End &end : side.ends) {
            // For the top side of cell (2, 2), the left end looks at the diagonal (1, 3) first,
            // and at the neighbour (1, 2) only if that is empty.
            if (!isEmpty(gridKey + side.direction + end.direction))
                piece += end.bevel;
            else
                piece += isEmpty(gridKey + end.direction) ? end.corner : side.straight;
        }
        const bool isStraight = piece == 2 * side.straight;
        pieces.push_back(static_cast<uint16_t>(isStraight ? piece : piece + side.straight));
    }
    return pieces;
}

// Finds templates by their name, which is the piece's number in decimal digits, such as "769". If
// several templates share a name, each is instantiated. The pieces are appended, so the caller
// must empty the list before a rebuild.
void TileBorderBuilder::BuildBorder(const Vector2Int &gridKey, Transform *parent, const IsEmpty &isEmpty,
                                    std::vector<Ref<BorderView>> &borders) const {
    for (uint16_t piece : FindPieces(gridKey, isEmpty)) {
        const std::string name = std::to_string(piece);
        for (const Ref<BorderView> &prototype : tileBorders) {
            if (prototype && prototype->Name() == name)
                borders.push_back(Instantiate(prototype, parent));
        }
    }
}

// --- All tiles of a board ---

void TileSetController::Sync() {
    Clear();
    const BoardModel &model = board.Board();
    const BoardView &view = board.View();
    const TileBorderBuilder *builder = board.Definition().tileBorderBuilder.Get();
    // The border builder also asks about cells beyond the edge of the board. A cell without a
    // model has to count as empty, or the outer tiles would get no border there.
    const auto isEmpty = [&](const Vector2Int &gridKey) {
        const TileModel *tile = model.TryGetTileModel(gridKey);
        return !tile || tile->isEmpty;
    };
    tiles = Grid<Ref<TileView>>(model.GridSize());
    for (const Vector2Int &gridKey : GridCells(model.GridSize())) {
        // Gives a checkerboard: (2, 2) has the sum 4 and is light, (2, 3) has 5 and is dark.
        const Ref<TileView> &prototype = (gridKey.x + gridKey.y) % 2 != 0 ? view.darkTile : view.lightTile;
        // Without a template the cell gets no border or gravity mark either, since both are
        // attached to the tile.
        if (isEmpty(gridKey) || !prototype)
            continue;
        TileView *tile = Instantiate(prototype, view.GetTransform());
        tile->SetName("Tile" + CellText(gridKey));
        tile->gridKey = gridKey;
        tile->GetTransform()->SetLocalPosition(view.GetLocalPosition(gridKey, -1));
        tiles[gridKey] = tile;
        MarkGravity(*tile, model.GetTileModel(gridKey).gravity);
        if (builder)
            builder->BuildBorder(gridKey, tile->View(), isEmpty, borders);
    }
    // Has to follow the loop, as it reaches only the pieces that are in the list by then. The
    // effect is selected but not switched on.
    SetBorderEffect(0);
}

void TileSetController::MarkGravity(TileView &tile, Directions::Key gravity) const {
    const Vector2 way = Directions::GetVector(gravity);
    // Gravity towards S gets no mark. A zero vector has no angle to turn the mark to.
    if (!board.View().gravityMark || gravity == Directions::Key::S || way == Vector2::Zero)
        return;
    const Norvex::View *mark = Instantiate(board.View().gravityMark, tile.View());
    // The template must point up, along positive y, when it isn't rotated. A way of (0, 1) gives 0
    // degrees, (1, 0) gives -90 and (-1, 0) gives 90.
    mark->GetTransform()->SetLocalRotation(Quaternion::Euler(0, 0, std::atan2(-way.x, way.y) * Math::DegreesPerRadian));
}

void TileSetController::Clear() {
    for (const Ref<TileView> &tile : tiles) {
        if (tile)
            Destroy(tile->Host());
    }
    // Drops the references along with the objects, so GetTileView returns null until the next
    // Sync. The border pieces are children of the tiles' View(), so their list is just emptied.
    // The tile selector is kept.
    tiles = {};
    borders.clear();
}

TileView *TileSetController::GetTileView(const Vector2Int &gridKey) const {
    // The check lets callers pass keys outside the grid, which also give null.
    return tiles.HasKey(gridKey) ? tiles[gridKey].Get() : nullptr;
}

// Asks the hierarchy instead of the grid, so it doesn't depend on the tile's gridKey.
bool TileSetController::Owns(const TileView &tile) const {
    return tile.GetTransform()->IsChildOf(board.View().GetTransform());
}

void TileSetController::Play(const Vector2Int &gridKey, AnimationClip &clip) {
    if (TileView *tile = GetTileView(gridKey))
        tile->PlayClip(clip);
}

void TileSetController::SetTileSelectorPosition(const std::optional<Vector2Int> &gridKey) {
    const BoardView &view = board.View();
    // The marker is created at the first selection and then reused. Hiding it before that creates
    // nothing.
    if (!tileSelectorView && gridKey && view.tileSelector)
        tileSelectorView = Instantiate(view.tileSelector, view.GetTransform());
    if (!tileSelectorView)
        return;
    if (!gridKey)
        return tileSelectorView->Hide();
    // Moved before it is shown, so it doesn't appear at the previous cell.
    tileSelectorView->SetLocalPosition(view.GetLocalPosition(*gridKey, -1));
    tileSelectorView->Show();
}

void TileSetController::SetBorderEffect(int32_t index) {
    for (const Ref<BorderView> &border : borders) {
        if (border)
            border->SetActiveBorderEffect(index);
    }
}

void TileSetController::ToggleBorderEffects(bool on) {
    for (const Ref<BorderView> &border : borders) {
        if (border)
            border->ToggleActiveBorderEffect(on);
    }
}

void TileView::Describe(TypeDescription<TileView> type) {
    type.Base<Component>().Fields<&TileView::view, &TileView::animation>();
}
void BorderView::Describe(TypeDescription<BorderView> type) {
    // The active effect isn't described, because it is chosen at run time from this list.
    type.Base<Norvex::View>().Fields<&BorderView::borderEffects>();
}
void TileBorderBuilder::Describe(TypeDescription<TileBorderBuilder> type) {
    type.Base<DataAsset>().Fields<&TileBorderBuilder::tileBorders>();
}

DESCRIBED_TYPE(TileView, "MatchGame.TileView")
DESCRIBED_TYPE(BorderView, "MatchGame.BorderView")
DESCRIBED_TYPE(TileBorderBuilder, "MatchGame.TileBorderBuilder")

}
