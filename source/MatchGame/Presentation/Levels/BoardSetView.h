#pragma once

#include "Engine/UI/Binding/ComponentSet.h"
#include "Engine/Utilities/Multiplexer.h"
#include "Hostside/Canvas/RectTransform.h"
#include "MatchGame/Presentation/Views/BoardFraming.h"
#include "MatchGame/Presentation/Views/BoardMask.h"
#include "MatchGame/Presentation/Views/BoardView.h"

#include <deque>

namespace MatchGame {

// Holds the views of a level's boards, fits them into the board's area of the screen, and switches between them.
class BoardSetView final : public Norvex::ComponentBehavior {
public:
    // The width of the frame around masks, in tiles.
    static constexpr int32_t LIQUID_MASK_BORDER = 15;
    // The names of the board's area of the screen in the transform service.
    static constexpr const char *PORTRAIT_AREA = "board-container-portrait";
    static constexpr const char *LANDSCAPE_AREA = "board-container-landscape";

    // Whether the boards lie side by side and slide. Otherwise each takes the previous one's place.
    bool IsContiguous = false;

    // Adds a view for a further board, at an offset from the level's origin in tiles.
    BoardView &Add(const Vector3Int &size, const Vector2Int &offset);
    BoardView *CurrentBoardView() const { return viewMux.Current().Get(); }
    // Selects the view with this index. Returns false if there is none, or if the BoardViewSelector is missing.
    bool Select(int32_t newIndex, bool transitioning);
    // Moves the selected view into place.
    void SelectTransition(const Action &onComplete, bool hidePriorView);
    // Shows all views from the last to the first, and then hides all but the first.
    void Preview(const Action &onComplete) { StartRoutine(Tour(onComplete)); }

    // Creates the window through which contiguous boards are seen while they slide. Its size is in tiles.
    void InitTransitionMask(const Vector2Int &maskSize, const BoardView &boardView);
    // Null before InitTransitionMask.
    BoardViewMask *TransitionMask() const { return transitionMask.get(); }
    void SetMaskInteraction(SpriteMaskInteraction interaction);

    // The board's area of the screen for the current orientation; null if there is none.
    RectTransform *UiBounds();
    // Fits the boards into UiBounds whenever that area has changed. Called in every frame.
    void UpdateLayout();
    // The size of a tile in the world: its current size, and its size at the first call. There must be a board's view.
    Vector2 TileWorldSize() const { return viewMux.Members().at(0)->TileWorldSize(); }
    Vector2 OriginalTileWorldsSize();
    Vector2 WorldSize() const { return TileWorldSize() * static_cast<float>(maxGridSize); }
    Vector2 OriginalWorldSize() { return OriginalTileWorldsSize() * static_cast<float>(maxGridSize); }

    static void Describe(TypeDescription<BoardSetView> type);

protected:
    void OnCreated() override;
    void OnUpdate() override { UpdateLayout(); }
    void OnDestroyed() override;

private:
    BoardViewSelector *ViewSelector() const {
        return (IsContiguous ? contiguousViewSelector : discreteViewSelector).Get();
    }
    Routine Tour(Action onComplete);
    void SetMasked(bool isMasked);
    void FetchAreas();

    Ref<BoardView> boardViewPrototype;
    Ref<Transform> boardParent;
    Ref<BoardViewSelector> discreteViewSelector;
    Ref<BoardViewSelector> contiguousViewSelector;
    // The animator that discreteViewSelector uses. Disabled before each transition; that selector enables it again.
    Ref<Animator> animator;
    Ref<SpriteMask> underLiquidTransitionMask;
    Ref<SpriteMask> overLiquidTransitionMask;
    Ref<SpriteMask> liquidTransitionMask;
    Ref<SpreadMaskController> spreadMaskPrototype;
    Ref<RectTransform> portraitUiRectTransform;
    Ref<RectTransform> landscapeUiRectTransform;
    // How many tiles fit along the shorter side of the area.
    int32_t maxGridSize = 9;
    // The object that is scaled and moved to fit the boards into the area.
    Ref<Transform> uiTransformer;

    Norvex::Multiplexer<Ref<BoardView>> viewMux;
    std::unique_ptr<BoardViewMask> transitionMask;
    // The masks for the liquid and for what is under it. They are children of transitionMask, so they are switched on
    // and off with it.
    std::deque<BoardViewMask> liquidMasks;
    std::optional<Vector2> originalTileWorldSize;
    std::array<Vector3, 4> uiPriorCorners{};
};

}
