#pragma once

#include "Engine/UI/Binding/ComponentSet.h"
#include "Engine/Utilities/Multiplexer.h"
#include "Hostside/Canvas/RectTransform.h"
#include "MatchGame/Presentation/Views/BoardFraming.h"
#include "MatchGame/Presentation/Views/BoardMask.h"
#include "MatchGame/Presentation/Views/BoardView.h"

#include <deque>

namespace MatchGame {

// Holds the views of a level's boards, fits them into the part of the screen that is theirs, and switches between them.
class BoardSetView final : public Norvex::ComponentBehavior {
public:
    // In tiles, around the masks of a transition.
    static constexpr int32_t LIQUID_MASK_BORDER = 15;
    // What the transform service calls the board's part of the screen.
    static constexpr const char *PORTRAIT_AREA = "board-container-portrait";
    static constexpr const char *LANDSCAPE_AREA = "board-container-landscape";

    // The boards lie side by side and slide; else they take each other's place.
    bool IsContiguous = false;

    // A view for a further board, so many tiles from the level's origin.
    BoardView &Add(const Vector3Int &size, const Vector2Int &offset);
    BoardView *CurrentBoardView() const { return viewMux.Current().Get(); }
    // False when there is no such view, or nothing to switch with.
    bool Select(int32_t newIndex, bool transitioning);
    // Brings the selected view into place.
    void SelectTransition(const Action &onComplete, bool hidePriorView);
    // Goes through all views from the last to the first, which alone stays.
    void Preview(const Action &onComplete) { StartRoutine(Tour(onComplete)); }

    // The window, in tiles, through which contiguous boards are seen while they slide.
    void InitTransitionMask(const Vector2Int &maskSize, const BoardView &boardView);
    // None before that.
    BoardViewMask *TransitionMask() const { return transitionMask.get(); }
    void SetMaskInteraction(SpriteMaskInteraction interaction);

    // The board's part of the screen as that is turned; none where nobody has said.
    RectTransform *UiBounds();
    // Happens in every frame.
    void UpdateLayout();
    // As it is now, and as it was when first asked for. These need a view.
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
    // Switched off before each transition.
    Ref<Animator> animator;
    Ref<SpriteMask> underLiquidTransitionMask;
    Ref<SpriteMask> overLiquidTransitionMask;
    Ref<SpriteMask> liquidTransitionMask;
    Ref<SpreadMaskController> spreadMaskPrototype;
    Ref<RectTransform> portraitUiRectTransform;
    Ref<RectTransform> landscapeUiRectTransform;
    // So many tiles fit along the shorter side of the area.
    int32_t maxGridSize = 9;
    // What is scaled and moved for that.
    Ref<Transform> uiTransformer;

    Norvex::Multiplexer<Ref<BoardView>> viewMux;
    std::unique_ptr<BoardViewMask> transitionMask;
    // They hang below that one.
    std::deque<BoardViewMask> liquidMasks;
    std::optional<Vector2> originalTileWorldSize;
    std::array<Vector3, 4> uiPriorCorners{};
};

}
