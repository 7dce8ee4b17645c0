#pragma once

#include "MatchGame/Presentation/Views/BoardView.h"

#include "Engine/UI/Motion/Tween.h"
#include "Hostside/Drawing/Texture.h"

#include <functional>

// A mask with the shape of a board, and the liquid that fills the board.
namespace MatchGame {

class BoardController;
class BoardModel;
class TileModel;

// A mask with one texel for each cell of the board, and of the frame around it if Options::border isn't 0. Texels are
// counted from the lower left corner, including the frame.
class BoardViewMask final {
public:
    struct Options {
        // The mask to use; null for a new one.
        SpriteMask *spriteMask = nullptr;
        // Returns whether the mask lets a tile through. If empty, all tiles are let through.
        std::function<bool(const TileModel &tile)> filter;
        // In cells; by default the board's.
        std::optional<Vector2Int> gridSize;
        // The width of the frame around the cells.
        int32_t border = 0;
        // Whether to let through exactly what the mask would hide otherwise: the frame, and the cells that `filter`
        // refuses.
        bool isInverse = false;
    };
    // If the board is null, all cells are let through.
    BoardViewMask(const BoardModel *board, const BoardView &view, const Options &options);
    ~BoardViewMask();
    BoardViewMask(const BoardViewMask &) = delete;
    BoardViewMask &operator=(const BoardViewMask &) = delete;

    bool Get(const Vector2Int &texel) const { return texture->GetPixel(texel.x, texel.y).a != 0; }
    // Changes one texel. This becomes visible with Apply.
    void Set(const Vector2Int &texel, bool isOn) {
        texture->SetPixel(texel.x, texel.y, isOn ? Color::White : Color::Clear);
    }
    void Apply() { texture->Apply(); }

    bool IsEnabled() const { return mask && mask->Host()->IsActiveInHierarchy(); }
    void SetEnabled(bool isEnabled);
    // Only sprites with a sorting order between these two are masked.
    void SetSortingOrderRange(int32_t back, int32_t front);
    // Null if the mask's object has been destroyed.
    SpriteMask *Mask() const { return mask.Get(); }
    const Vector2Int &GridSize() const { return gridSize; }

private:
    Vector2Int gridSize;
    Owned<Texture2D> texture;
    Owned<Sprite> sprite;
    Ref<SpriteMask> mask;
};

// The surface of a board's liquid, made by designers: a sprite that is only visible outside its mask.
class LiquidView final : public Component {
public:
    Ref<SpriteMask> spriteMask;
    // The mask that all boards of the level share during the transition from one to the next.
    Ref<SpriteMask> TransitionMask;

    // In the board's local space. Only the vertical movement is animated.
    void MoveTo(const Vector3 &position, bool animate, float timeScale, const Action &onComplete);
    int SortingOrder() const { return spriteRenderer->SortingOrder(); }
    void SetSortingOrder(int order) { spriteRenderer->SetSortingOrder(order); }
    // The size that the sprite had when this was first called.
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

// The liquid of one board, hidden at first. Get it by board.Part<LiquidController>(). Does nothing if the board's view
// has no template for it.
class LiquidController final : public Target {
public:
    explicit LiquidController(BoardController &board);
    ~LiquidController() override;

    // level is the liquid's height in rows. sortingOrder is added to that of the template.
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
