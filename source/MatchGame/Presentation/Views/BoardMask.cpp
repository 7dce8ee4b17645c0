/*
 * Turns a board's cells into a small texture, shows it through a sprite mask, and uses such a mask
 * to confine the liquid. The liquid's mask is inverted: it covers the frame, empty tiles and tiles
 * without liquid, and the liquid's sprite is visible only outside it. LiquidController converts
 * levels in rows to positions and keeps view and mask active together, while LiquidView moves
 * itself with a tween that its updates advance.
 */
#include "MatchGame/Presentation/Views/BoardMask.h"

#include "MatchGame/Presentation/BoardController.h"

#include "Foundation/Describe.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Scene/Instantiate.h"

namespace MatchGame {

// --- Masks ---

BoardViewMask::BoardViewMask(const BoardModel *board, const BoardView &view, const Options &options)
    : gridSize(options.gridSize ? *options.gridSize : board->GridSize()), mask(options.spriteMask) {
    // Without a board, options.gridSize must be set, since the default size is read from the
    // board.
    if (!mask) {
        mask = SceneObject::New("BoardViewMask")->AddComponent<SpriteMask>();
        mask->SetAlphaCutoff(1);
    }
    const Vector2Int frame(options.border, options.border);
    const Vector2Int size = gridSize + frame * 2;
    texture = Texture2D::Create(size.x, size.y, "BoardViewMask");
    texture->SetFilter(FilterMode::Point);
    for (int y = 0; y < size.y; ++y) {
        for (int x = 0; x < size.x; ++x) {
            // Shifts the frame away: with a border of 15, texel (15, 15) is cell (0, 0), and texel
            // (14, 15) lies outside the grid.
            const Vector2Int cell = Vector2Int(x, y) - frame;
            const bool isInside = IsInside(cell.x, gridSize.x) && IsInside(cell.y, gridSize.y);
            const TileModel *tile = board && isInside ? board->TryGetTileModel(cell) : nullptr;
            const bool passes = isInside && (!board || (tile && (!options.filter || options.filter(*tile))));
            // The comparison flips the result for an inverse mask: a frame texel has passes ==
            // false and is therefore on, while an accepted tile is off.
            Set({x, y}, passes != options.isInverse);
        }
    }
    Apply();
    // One pixel per unit and a pivot in the lower left corner make each texel one unit wide,
    // counted from the mask's position.
    sprite = Sprite::Create(texture.get(), {{}, Vector2(size)}, Vector2::Zero, 1);
    mask->SetSprite(sprite.get());

    Transform &place = *mask->GetTransform();
    place.SetParent(view.GetTransform()->Parent());
    place.SetLocalScale(Vector3::One);
    // Cells have their centres at whole positions, so cell 0 begins at -0.5. With a border of 15
    // the mask starts at -15.5, and texel 15 covers -0.5 to 0.5.
    const float half = static_cast<float>(options.border) + 0.5f;
    place.SetLocalPosition(view.GetTransform()->LocalPosition() - Vector3(half, half));
}

BoardViewMask::~BoardViewMask() {
    // This also destroys a mask that came from Options::spriteMask; passing one in hands over its
    // object.
    if (mask)
        Destroy(mask->Host());
}

void BoardViewMask::SetEnabled(bool isEnabled) {
    if (mask)
        mask->Host()->SetActive(isEnabled);
}

void BoardViewMask::SetSortingOrderRange(int32_t back, int32_t front) {
    if (!mask)
        return;
    mask->SetHasRange(true);
    mask->SetOrderRange(back, front);
}

// --- Liquid ---

void LiquidView::MoveTo(const Vector3 &position, bool animate, float timeScale, const Action &onComplete) {
    Transform &transform = *GetTransform();
    const Vector3 from(position.x, animate ? transform.LocalPosition().y : position.y, position.z);
    transform.SetLocalPosition(from);
    // An earlier movement would otherwise keep pulling the view towards its old target.
    tween.Stop();
    if (!animate)
        return onComplete();
    // Rising from 2 to 5 at 1 unit per second and a timeScale of 2 takes 1.5 seconds. The minimum
    // keeps the duration positive when the height doesn't change.
    tween.duration = std::max(0.001f, std::abs(from.y - position.y) / unitsPerSecond / timeScale);
    tween.Activate(transform, from, position, {.onComplete = onComplete});
}

Vector3 LiquidView::FullSpriteSize() const {
    if (!fullSpriteSize)
        fullSpriteSize = spriteRenderer->Bounds().Size();
    return *fullSpriteSize;
}

void LiquidView::OnUpdate() { tween.Step(FrameTime::Delta()); }

void LiquidView::Describe(TypeDescription<LiquidView> type) {
    using Self = LiquidView;
    type.Base<Component>().Fields<&Self::spriteMask, &Self::spriteRenderer, &Self::tween, &Self::unitsPerSecond>();
}
DESCRIBED_TYPE(LiquidView, "MatchGame.LiquidView")

LiquidController::LiquidController(BoardController &board) : boardView(&board.View()) {
    // View and mask are created together or not at all, so the other methods test only the view
    // before using the mask.
    if (!boardView->liquidViewPrototype)
        return;
    view = Instantiate(boardView->liquidViewPrototype, boardView->GetTransform());
    // The mask has a wide frame, which hides the parts of the sprite beside the board.
    mask.emplace(&board.Board(), *boardView,
                 BoardViewMask::Options{.spriteMask = view->spriteMask.Get(),
                                        .filter = [](const TileModel &tile) { return !tile.isEmpty && !tile.noLiquid; },
                                        .border = 15,
                                        .isInverse = true});
    // As a child of the board's view, no longer its sibling, the mask goes along when the view
    // gets another parent.
    mask->Mask()->GetTransform()->SetParent(boardView->GetTransform());
    SetActive(false);
}

LiquidController::~LiquidController() {
    EndLife();
    if (view)
        Destroy(view->Host());
}

void LiquidController::SetActive(bool isActive) {
    if (!view)
        return;
    view->Host()->SetActive(isActive);
    mask->SetEnabled(isActive);
}

void LiquidController::Show(float level, int32_t sortingOrder, bool animate, const Action &onComplete) {
    SetActive(true);
    if (view) {
        // Starts from the template's order, not the view's, so repeated calls don't add up: 10 in
        // the template and 5 here give 15 each time.
        const int32_t order = boardView->liquidViewPrototype->SortingOrder() + sortingOrder;
        view->SetSortingOrder(order);
        mask->SetSortingOrderRange(order, order + 1);
    }
    SetDepth(level, animate, onComplete);
}

void LiquidController::SetDepth(float level, bool animate, const Action &onComplete, float timeScale) {
    // Completes at once, so that callers waiting for the liquid continue on boards without it.
    if (!view)
        return onComplete();
    // Holds the target from the start of the movement, not the height currently seen.
    currentLevel = level;
    const Vector2 tile = boardView->TileSize();
    // Centres the liquid across the columns: 9 columns give (9 - 1) / 2 = 4, the middle one.
    const float middle = (static_cast<float>(boardView->Dimensions().x) - 1) / 2;
    view->MoveTo({middle * tile.x, level * tile.y, 0}, animate, timeScale, onComplete);
}

void LiquidController::Hide(const Action &onComplete) {
    // Puts the surface one row below row 0, from where the next animated Show rises.
    SetDepth(-1, false);
    SetActive(false);
    onComplete();
}

void LiquidController::SetTransitionMask(SpriteMask *transitionMask) {
    if (view)
        view->TransitionMask = transitionMask;
}

}
