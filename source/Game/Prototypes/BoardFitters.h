#pragma once

#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Drawing/SpriteMask.h"
#include "Hostside/Drawing/Texture.h"
#include "SecondEngine/Presentation/BoardController.h"

namespace Tarrowby {

// A rectangle of the interface, in the world.
struct ConstraintArea {
    Vector2 min, max;

    explicit ConstraintArea(const RectTransform &constraint);
    Vector2 Center() const { return (min + max) / 2; }
    Vector2 Size() const;
};

// Zooms the main camera so that a board fills a rectangle of the interface, and moves the board there. Smaller boards
// keep the size of their tiles.
class CameraViewFitter final : public Component {
public:
    void ConstrainToRectTransform();

    static void Describe(TypeDescription<CameraViewFitter> type);

private:
    Routine Fit();
    float Zoom(const ConstraintArea &area, const Vector2Int &tiles) const;

    // The rectangle has room for so many.
    Vector2Int maxTileSize{9, 9};
    // More tiles as a margin.
    Vector2 boardSizeOffset;
    Ref<RectTransform> constraint;
    Ref<Transform> boardView;
    Ref<PuzzleGame::Reference::BoardController> boardController;

    Routine fit;
};

}

namespace Tarrowby::MiniGames {

// A mask with one texel for each cell of a board, which begins at (0, 0).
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

// Lets the blocks of a board be seen only inside it, and keeps it in the middle of a rectangle of the interface.
class BoardView final : public Component {
public:
    void FitBoardToConstraint();

    static void Describe(TypeDescription<BoardView> type);

protected:
    void OnStart() override;
    void OnUpdate() override;

private:
    // Without one the board stays where it is.
    Ref<RectTransform> constraint;
    Ref<PuzzleGame::Reference::BoardController> boardController;
    Ref<BoardViewMask> boardViewMask;
    // New blocks wait on cells with it.
    Ref<PuzzleGame::Trait> spawnerTrait;
};

}
