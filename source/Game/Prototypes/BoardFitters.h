#pragma once

#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Drawing/SpriteMask.h"
#include "Hostside/Drawing/Texture.h"
#include "SecondEngine/Presentation/BoardController.h"

namespace Tarrowby {

// A rectangle of the interface, in world coordinates.
struct ConstraintArea {
    Vector2 min, max;

    explicit ConstraintArea(const RectTransform &constraint);
    Vector2 Center() const { return (min + max) / 2; }
    Vector2 Size() const;
};

// Fits a board into a rectangle of the interface, by zooming the main camera and moving the board. A board with
// maxTileSize columns and rows fills the rectangle; on smaller boards the tiles have the same size.
class CameraViewFitter final : public Component {
public:
    void ConstrainToRectTransform();

    static void Describe(TypeDescription<CameraViewFitter> type);

private:
    Routine Fit();
    float Zoom(const ConstraintArea &area, const Vector2Int &tiles) const;

    // The number of tiles for which the rectangle has room.
    Vector2Int maxTileSize{9, 9};
    // The margin in tiles.
    Vector2 boardSizeOffset;
    Ref<RectTransform> constraint;
    Ref<Transform> boardView;
    Ref<PuzzleGame::Reference::BoardController> boardController;

    Routine fit;
};

}

namespace Tarrowby::MiniGames {

// A mask that shows only the cells passed to SetMask. The board's cells must begin at (0, 0).
class BoardViewMask final : public Component {
public:
    void StartMask(const Vector2Int &gridSize);
    void SetMask(const Vector2Int &position) { texture->SetPixel(position.x, position.y, Color::White); }
    void EndMask() { texture->Apply(); }

    static void Describe(TypeDescription<BoardViewMask> type);

private:
    Ref<SpriteMask> spriteMask;
    Owned<Texture2D> texture;
    Owned<Sprite> sprite;
};

// Shows the blocks of a board only within the board, and keeps the board in the middle of a rectangle of the interface.
class BoardView final : public Component {
public:
    void FitBoardToConstraint();

    static void Describe(TypeDescription<BoardView> type);

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    // Without this rectangle the board stays where it is.
    Ref<RectTransform> constraint;
    Ref<PuzzleGame::Reference::BoardController> boardController;
    Ref<BoardViewMask> boardViewMask;
    // New blocks wait on cells with this trait.
    Ref<PuzzleGame::Trait> spawnerTrait;
};

}
