/*
 * Manages a set of board views of which one is current, moves between them behind a mask, and fits
 * them into the portrait or landscape area of the UI. Add fills viewMux, Select makes a view
 * current, and SelectTransition then moves to that view, so Select has to come first. The masks
 * work only once InitTransitionMask has built them. UpdateLayout acts only when the corners of the
 * area have changed.
 */
#include "MatchGame/Presentation/Levels/BoardSetView.h"

#include "MatchGame/Presentation/Completion.h"
#include "MatchGame/Simulator/BoardServices.h"

#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/TransformService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Scene/Instantiate.h"
#include "Hostside/Window/Screen.h"

namespace MatchGame {

void BoardSetView::OnCreated() {
    ComponentBehavior::OnCreated();
    FetchAreas();
}

void BoardSetView::OnDestroyed() {
    // The liquid masks hang below the transform of the transition mask, so they go first.
    liquidMasks.clear();
    transitionMask.reset();
    ComponentBehavior::OnDestroyed();
}

// --- Views ---

BoardView &BoardSetView::Add(const Vector3Int &size, const Vector2Int &offset) {
    BoardView &view = BoardView::Create(boardViewPrototype.Get(), size, boardParent.Get());
    viewMux.Add(&view);
    view.GetTransform()->SetLocalScale(Vector3::One);
    view.PlaceAt(offset);
    if (spreadMaskPrototype)
        Instantiate(spreadMaskPrototype, view.GetTransform())->SetConstraints(view);
    return view;
}

bool BoardSetView::Select(int32_t newIndex, bool transitioning) {
    const auto refuse = [](const std::string &reason) {
        BoardServices::Current().LogError("BoardSetView", "Select", reason);
        return false;
    };
    if (!ViewSelector())
        return refuse(Name() + ".ViewSelector is null");
    // An index may be accepted and still lead to no view, hence the second test.
    if (!viewMux.TrySelect(newIndex) || !CurrentBoardView())
        return refuse(Format("viewMux: Invalid Board Index: {0}", newIndex));
    if (transitioning)
        SetMasked(true);
    return true;
}

void BoardSetView::SelectTransition(const Action &onComplete, bool hidePriorView) {
    if (animator)
        animator->SetEnabled(false);
    // Copies onComplete, because the transition may end long after this function has returned and
    // the caller's reference is gone.
    const Action end(this, [this, onComplete, hidePriorView] {
        // If the prior view stays, so does the mask: a caller with several moves in a row, such as
        // Tour, takes it off at the end.
        if (hidePriorView)
            SetMasked(false);
        onComplete();
    });
    // With nothing to move, the end is reported at once, so that the caller doesn't wait forever.
    if (ViewSelector() && CurrentBoardView())
        ViewSelector()->Select(*CurrentBoardView(), *boardParent, end, hidePriorView);
    else
        end();
}

// Takes onComplete by value, since a coroutine keeps its own copy across each co_await, while a
// reference could dangle.
Routine BoardSetView::Tour(Action onComplete) {
    // Runs backwards so that the tour ends on the first board: with 3 views it visits 2, 1 and 0.
    // A view that can't be selected is left out.
    for (auto index = static_cast<int32_t>(viewMux.Members().size()) - 1; index >= 0; index--) {
        if (!Select(index, true))
            continue;
        Completion arrived;
        SelectTransition(arrived.Callback(), false);
        co_await arrived;
    }
    // The moves above didn't hide the views they left, so all but the first are hidden here.
    for (const Ref<BoardView> &view : viewMux.Members()) {
        if (view && view != viewMux.Members().front())
            view->Hide();
    }
    SetMasked(false);
    onComplete();
}

// --- Masks ---

void BoardSetView::InitTransitionMask(const Vector2Int &maskSize, const BoardView &boardView) {
    const auto optionsFor = [&](const Ref<SpriteMask> &mask, bool isInverse) {
        return BoardViewMask::Options{
            .spriteMask = mask.Get(), .gridSize = maskSize, .border = LIQUID_MASK_BORDER, .isInverse = isInverse};
    };
    transitionMask = std::make_unique<BoardViewMask>(nullptr, boardView, optionsFor(overLiquidTransitionMask, false));
    Transform &window = *transitionMask->Mask()->GetTransform();
    window.SetParent(uiTransformer ? uiTransformer.Get() : GetTransform(), false);
    // Moves the window back by half its size, with the border counted on both sides. If the border
    // were 1, a mask of 9 by 9 would measure 11 by 11 and move by (-5.5, -5.5).
    window.SetLocalPosition(Vector3(Vector2(maskSize + Vector2Int::One * (2 * LIQUID_MASK_BORDER)) / -2));

    liquidMasks.emplace_back(nullptr, boardView, optionsFor(underLiquidTransitionMask, false));
    liquidMasks.emplace_back(nullptr, boardView, optionsFor(liquidTransitionMask, true));
    for (const BoardViewMask &mask : liquidMasks) {
        // As children of the window at its origin, the liquid masks follow wherever it moves.
        mask.Mask()->GetTransform()->SetParent(&window, false);
        mask.Mask()->GetTransform()->SetLocalPosition(Vector3::Zero);
    }
    transitionMask->SetEnabled(false);
}

void BoardSetView::SetMasked(bool isMasked) {
    // Does nothing before InitTransitionMask, and spares a pass over all views if the state stays
    // the same.
    if (!transitionMask || transitionMask->IsEnabled() == isMasked)
        return;
    transitionMask->SetEnabled(isMasked);
    // The views must change together with the mask: they are clipped to it while it is on, and
    // drawn in full when it is off.
    SetMaskInteraction(isMasked ? SpriteMaskInteraction::VisibleInsideMask : SpriteMaskInteraction::None);
}

void BoardSetView::SetMaskInteraction(SpriteMaskInteraction interaction) {
    for (const Ref<BoardView> &view : viewMux.Members()) {
        if (view)
            view->SetMaskInteraction(interaction);
    }
}

// --- Layout ---

void BoardSetView::FetchAreas() {
    // OnCreated tries this first and UiBounds tries again, so the service may appear later. If
    // just one area is set, both are fetched anew.
    if (portraitUiRectTransform && landscapeUiRectTransform)
        return;
    if (const auto *places = Norvex::Services::Container().ResolveOpt<Norvex::TransformService>()) {
        portraitUiRectTransform = places->Get<RectTransform>(PORTRAIT_AREA);
        landscapeUiRectTransform = places->Get<RectTransform>(LANDSCAPE_AREA);
    }
}

RectTransform *BoardSetView::UiBounds() {
    FetchAreas();
    // A square window counts as landscape.
    return (Screen::Width() < Screen::Height() ? portraitUiRectTransform : landscapeUiRectTransform).Get();
}

Vector2 BoardSetView::OriginalTileWorldsSize() {
    // Measured at the first call and then kept, so later scaling doesn't change it.
    if (!originalTileWorldSize)
        originalTileWorldSize = TileWorldSize();
    return *originalTileWorldSize;
}

void BoardSetView::UpdateLayout() {
    const RectTransform *area = UiBounds();
    if (!area || !uiTransformer || viewMux.Members().empty() || !viewMux.Members().front())
        return;
    const std::array<Vector3, 4> corners = area->WorldCorners();
    // Stores the new corners while comparing with the old ones. The checks above return before
    // this, so a change isn't used up while a view or an area is still lacking.
    if (corners == std::exchange(uiPriorCorners, corners))
        return;

    const Vector3 &bottomLeft = corners[0];
    // Corner 2 lies opposite corner 0, so the difference holds the width and height of the area.
    const Vector3 size = corners[2] - bottomLeft;
    // The shorter side of the area decides. An area 6 wide and 10 high with an original size of 8
    // by 8 gives 6 / 8 = 0.75.
    const float scale = size.y > size.x ? size.x / OriginalWorldSize().x : size.y / OriginalWorldSize().y;
    uiTransformer->SetLocalScale({scale, scale, uiTransformer->LocalScale().z});
    uiTransformer->SetPosition(bottomLeft + Vector3(WorldSize() / 2));
}

void BoardSetView::Describe(TypeDescription<BoardSetView> type) {
    type.Base<ComponentBehavior>()
        .Fields<&BoardSetView::boardViewPrototype, &BoardSetView::boardParent, &BoardSetView::discreteViewSelector,
                &BoardSetView::contiguousViewSelector, &BoardSetView::animator,
                &BoardSetView::underLiquidTransitionMask, &BoardSetView::overLiquidTransitionMask,
                &BoardSetView::liquidTransitionMask, &BoardSetView::spreadMaskPrototype,
                &BoardSetView::portraitUiRectTransform, &BoardSetView::landscapeUiRectTransform,
                &BoardSetView::maxGridSize, &BoardSetView::uiTransformer>();
}
DESCRIBED_TYPE(BoardSetView, "MatchGame.BoardSetView")

}
