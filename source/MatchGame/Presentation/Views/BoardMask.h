#pragma once

#include "MatchGame/Presentation/Views/BoardView.h"

#include "Engine/UI/Motion/Tween.h"
#include "Hostside/Drawing/Texture.h"

#include <functional>

// What is cut to the shape of a board: a mask of its cells, and the liquid that fills them.
namespace MatchGame {

class BoardController;
class BoardModel;
class TileModel;

// A mask of one texel for each cell. Texels are counted from the lower left of the frame around the cells.
class BoardViewMask final {
public:
    struct Options {
        // One that the scene has; else a new one.
        SpriteMask *spriteMask = nullptr;
        // The tiles that the mask lets through; without it, all.
        std::function<bool(const TileModel &tile)> filter;
        // In cells; else that of the board.
        std::optional<Vector2Int> gridSize;
        // How wide the frame is.
        int32_t border = 0;
        // The frame and what the filter refuses are on, the rest is off.
        bool isInverse = false;
    };
    // Without a board all cells are let through.
    BoardViewMask(const BoardModel *board, const BoardView &view, const Options &options);
    ~BoardViewMask();
    BoardViewMask(const BoardViewMask &) = delete;
    BoardViewMask &operator=(const BoardViewMask &) = delete;

    bool Get(const Vector2Int &texel) const { return texture->GetPixel(texel.x, texel.y).a != 0; }
    // Seen once Apply has been called.
    void Set(const Vector2Int &texel, bool isOn) {
        texture->SetPixel(texel.x, texel.y, isOn ? Color::White : Color::Clear);
    }
    void Apply() { texture->Apply(); }

    bool IsEnabled() const { return mask && mask->Host()->IsActiveInHierarchy(); }
    void SetEnabled(bool isEnabled);
    // It acts on what is sorted between the two.
    void SetSortingOrderRange(int32_t back, int32_t front);
    // None once its object has been destroyed.
    SpriteMask *Mask() const { return mask.Get(); }
    const Vector2Int &GridSize() const { return gridSize; }

private:
    Vector2Int gridSize;
    Owned<Texture2D> texture;
    Owned<Sprite> sprite;
    Ref<SpriteMask> mask;
};

// The surface of a board's liquid, as designers draw it: a sprite that is seen only outside its mask.
class LiquidView final : public Component {
public:
    Ref<SpriteMask> spriteMask;
    // That of the level, while it moves from one board to the next.
    Ref<SpriteMask> TransitionMask;

    // In the board's space. Only the height takes time.
    void MoveTo(const Vector3 &position, bool animate, float timeScale, const Action &onComplete);
    int SortingOrder() const { return spriteRenderer->SortingOrder(); }
    void SetSortingOrder(int order) { spriteRenderer->SetSortingOrder(order); }
    // As it was at the first call.
    Vector3 FullSpriteSize() const;

    static void Describe(TypeDescription<LiquidView> type);

protected:
    void OnUpdate() override;

private:
    Ref<SpriteRenderer> spriteRenderer;
    Norvex::PlaneTween tween;
    float unitsPerSecond = 1;
    mutable std::optional<Vector3> fullSpriteSize;
};

// The liquid of one board, where its view has a template for it: board.Part<LiquidController>(). It starts hidden.
class LiquidController final : public Target {
public:
    explicit LiquidController(BoardController &board);
    ~LiquidController() override;

    // Up to a level, counted in rows. The sorting order is counted from that of the template.
    void Show(float level, int32_t sortingOrder, bool animate, const Action &onComplete = {});
    void SetDepth(float level, bool animate, const Action &onComplete = {}, float timeScale = 1);
    void Hide(const Action &onComplete = {});
    void SetTransitionMask(SpriteMask *transitionMask);

    float CurrentLevel() const { return currentLevel; }

private:
    void SetActive(bool isActive);

    const Ref<BoardView> boardView;
    Ref<LiquidView> view;
    std::optional<BoardViewMask> mask;
    float currentLevel = -1;
};

}
