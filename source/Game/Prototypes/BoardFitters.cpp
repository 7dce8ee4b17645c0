/*
 * Fits boards into rectangles of the interface and masks what lies outside their cells.
 * CameraViewFitter measures the rectangle at a camera size of 1, derives the zoom from it, and
 * then sets the camera and the board's position in one routine over several frames. BoardView
 * fills its mask once at the start and repositions the board on each update while it has a
 * constraint. The mask needs StartMask, then SetMask, then EndMask, since the first creates the
 * texture and the last applies the pixels.
 */
#include "Game/Prototypes/BoardFitters.h"

#include "Engine/UI/Layout/CameraService.h"
#include "Foundation/Describe.h"
#include "Hostside/Drawing/Camera.h"
#include "SecondEngine/Events/Handlers.h"

#include <cmath>

namespace Tarrowby {

void CameraViewFitter::Describe(TypeDescription<CameraViewFitter> type) {
    using Self = CameraViewFitter;
    type.Base<Component>()
        .Fields<&Self::maxTileSize, &Self::boardSizeOffset, &Self::constraint, &Self::boardView,
                &Self::boardController>()
        .Mark(PuzzleGame::Handlers<&Self::ConstrainToRectTransform>());
}
DESCRIBED_TYPE(CameraViewFitter, "Tarrowby.CameraViewFitter")

ConstraintArea::ConstraintArea(const RectTransform &constraint) {
    const std::array<Vector3, 4> corners = constraint.WorldCorners();
    // Corners 0 and 2 lie diagonally opposite, so two points describe the rectangle as long as it
    // is not rotated.
    min = corners[0].XY();
    max = corners[2].XY();
}

Vector2 ConstraintArea::Size() const { return {std::abs(max.x - min.x), std::abs(max.y - min.y)}; }

void CameraViewFitter::ConstrainToRectTransform() {
    // A request during a running fit is dropped, so two routines do not change the camera size in
    // turn.
    if (fit.IsOver())
        fit = StartRoutine(Fit());
}

float CameraViewFitter::Zoom(const ConstraintArea &area, const Vector2Int &tiles) const {
    // The longer side of the board decides, and a square board goes by height. A limit below 1
    // switches its direction off, which also avoids a division by zero.
    const bool isByHeight = maxTileSize.y >= 1 && (maxTileSize.x < 1 || tiles.y >= tiles.x);
    const float part = isByHeight           ? float(tiles.y) / float(maxTileSize.y)
                       : maxTileSize.x >= 1 ? float(tiles.x) / float(maxTileSize.x)
                                            : 1;
    // The result is the size of a tile at camera size 1. For limits of 9, no margin and a
    // rectangle of 1.8 by 1.8, a 9 by 9 board gives 1.8 / 9 = 0.2. A 6 by 7 board takes 7/9 of the
    // rectangle, and the smaller of 1.4 / 6 and 1.4 / 7 is 0.2 again.
    const float zoom = std::min(part * area.Size().x / (boardSizeOffset.x + float(tiles.x)),
                                part * area.Size().y / (boardSizeOffset.y + float(tiles.y)));
    // An empty board or rectangle gives 0 or NaN. Both fail the comparison, so Fit can divide by
    // the result.
    return zoom > 0 ? zoom : 1;
}

Routine CameraViewFitter::Fit() {
    // The rectangle is measured at this fixed size, so the result does not depend on an earlier
    // fit.
    Norvex::ICameraService::Main()->SetOrthographicSize(1);
    // Waits until the interface has been laid out for the new size.
    co_await NextFrame();
    co_await NextFrame();
    const ConstraintArea area(*constraint);
    const Vector2Int tiles = boardController ? boardController->VisibleSize() : Vector2Int();
    const float zoom = Zoom(area, tiles);
    // Makes a tile one world unit large: a zoom of 0.2 gives a camera size of 5.
    Norvex::ICameraService::Main()->SetOrthographicSize(1 / zoom);
    // The centre was measured at size 1 and grows with the camera, about the world origin. With
    // zoom 0.2, centre (0.1, 0.3) becomes (0.5, 1.5), and a 9 by 9 board starts at (-4, -3).
    boardView->SetPosition(Vector3(area.Center() / zoom - Vector2(tiles) / 2, 0));
    co_await NextFrame();
}

}

namespace Tarrowby::MiniGames {

void BoardViewMask::Describe(TypeDescription<BoardViewMask> type) {
    type.Base<Component>().Fields<&BoardViewMask::spriteMask>();
}
DESCRIBED_TYPE(BoardViewMask, "MiniGames.BoardViewMask")
void BoardView::Describe(TypeDescription<BoardView> type) {
    type.Base<Component>()
        .Fields<&BoardView::constraint, &BoardView::boardController, &BoardView::boardViewMask,
                &BoardView::spawnerTrait>();
}
DESCRIBED_TYPE(BoardView, "MiniGames.BoardView")

void BoardViewMask::StartMask(const Vector2Int &gridSize) {
    spriteMask->SetAlphaCutoff(1);
    texture = Texture2D::Create(gridSize.x, gridSize.y, "BoardViewMask");
    // One pixel stands for one cell, and point filtering keeps neighbouring cells from blending at
    // their edges.
    texture->SetFilter(FilterMode::Point);
    for (int y = 0; y < gridSize.y; ++y) {
        for (int x = 0; x < gridSize.x; ++x)
            texture->SetPixel(x, y, Color::Clear);
    }
    sprite = Sprite::Create(texture.get(), {{}, Vector2(gridSize)}, Vector2::Zero, 1);
    spriteMask->SetSprite(sprite.get());
}

void BoardView::OnStart() {
    const PuzzleGame::BoardSimulator &simulator = boardController->Simulator();
    const Vector3Int size = simulator.BoardSpace().BoardBounds().Size();
    boardViewMask->StartMask({size.x, size.y});
    for (const Vector3Int &cell : simulator.Cells()) {
        // Cells of different layers share a pixel, so one cell without the trait is enough to show
        // that column of layers.
        if (!simulator.IsCellTraitBool(cell, spawnerTrait))
            boardViewMask->SetMask({cell.x, cell.y});
    }
    boardViewMask->EndMask();
}

void BoardView::OnUpdate() {
    if (constraint)
        FitBoardToConstraint();
}

// Needs a constraint; OnUpdate checks for it before the call.
void BoardView::FitBoardToConstraint() {
    const ConstraintArea area(*constraint);
    const Vector2 tiles(boardController->VisibleSize());
    const float fitting = std::min(area.Size().x / tiles.x, area.Size().y / tiles.y);
    // A rectangle without width or height gives 0, which must not become a divisor below.
    const float tile = fitting > 0 ? fitting : 1;
    GetTransform()->SetPosition(Vector3(area.Center() / tile - tiles / 2 / tile, 0));
}

}
