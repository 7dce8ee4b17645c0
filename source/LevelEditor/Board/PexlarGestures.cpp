/*
 * Turns pointer events on the board into reports of cells. The constructors subscribe handlers to
 * the trigger's signals; a handler checks that the gesture may act, finds the tile under the
 * pointer through IsHit, and hands the result to Report. Gestures of two steps keep their first
 * cell in startTile. Report empties it before it calls the owner, so the next gesture starts
 * afresh.
 */
#include "LevelEditor/Board/PexlarGestures.h"

#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "LevelEditor/Workbench/KeysAndPointer.h"
#include "MatchGame/Presentation/Views/TileViews.h"

namespace LevelEditor {

void PexlarEventTrigger::Describe(TypeDescription<PexlarEventTrigger> type) { type.Base<Component>(); }
DESCRIBED_TYPE(PexlarEventTrigger, "LevelEditor.PexlarEventTrigger")

template <typename T>
bool PexlarBasesGesture<T>::IsHit(const PointerEvent &event, std::optional<Vector2Int> &tile) const {
    BoxCollider::Hit hit{};
    const bool isHit = PexlarUtils::IsBoardHit(event, camera.Get(), hit);
    // A hit on something without a TileView still returns true, with an empty tile.
    // PexlarSwapBlocksClickGesture relies on the difference.
    const auto *const view = isHit ? hit.collider->GetComponent<MatchGame::TileView>() : nullptr;
    tile = view ? std::optional(view->gridKey) : std::nullopt;
    return isHit;
}
// IsHit is defined only in this file, so a gesture that reports another type needs its own line
// here.
template class PexlarBasesGesture<Vector2Int>;
template class PexlarBasesGesture<DualVector2>;

// --- Taps ---

PexlarSingleTapGesture::PexlarSingleTapGesture(PexlarEventTrigger &eventTrigger, const Camera *camera,
                                               Callback onDetected)
    : PexlarBasesGesture(eventTrigger, camera, std::move(onDetected)) {
    eventTrigger.PointerClick.Add({this, &PexlarSingleTapGesture::OnClick});
}

void PexlarSingleTapGesture::OnClick(PointerEvent &event) {
    const auto tile = MayBegin(event) ? TileUnder(event) : std::nullopt;
    if (tile)
        Report(*tile);
}

PexlarDoubleTapGesture::PexlarDoubleTapGesture(PexlarEventTrigger &eventTrigger, const Camera *camera,
                                               Callback onDetected)
    : PexlarBasesGesture(eventTrigger, camera, std::move(onDetected)) {
    eventTrigger.PointerClick.Add({this, &PexlarDoubleTapGesture::OnClick});
}

void PexlarDoubleTapGesture::OnClick(PointerEvent &event) {
    // A click that may not begin a gesture, such as one with another button, drops the first tap.
    // A click beside the tiles, below, keeps it.
    if (!MayBegin(event))
        return startTile.reset();
    const auto tile = TileUnder(event);
    if (!tile)
        return;
    const int64_t now = Norvex::DateTimeUtil::GetUnixTimeInMilliseconds();
    // Taps on one tile at 1000 and 1250 ms are 250 ms apart and count. At 1000 and 1400 ms they
    // don't, and the later one becomes the first tap of a new pair.
    if (tile == startTile && now - lastTimeClicked <= MAX_TIME_BETWEEN_TAPS)
        return Report(*tile);
    startTile = tile;
    lastTimeClicked = now;
}

// --- Swaps ---

PexlarSwapBlocksGesture::PexlarSwapBlocksGesture(PexlarEventTrigger &eventTrigger, const Camera *camera,
                                                 Callback onDetected)
    : PexlarBasesGesture(eventTrigger, camera, std::move(onDetected)) {
    // The handlers are virtual, so this also subscribes the overrides of
    // PexlarSwapBlocksClickGesture.
    eventTrigger.PointerDown.Add({this, &PexlarSwapBlocksGesture::OnBoardPointerDown});
    eventTrigger.PointerUp.Add({this, &PexlarSwapBlocksGesture::OnBoardPointerUp});
    eventTrigger.PointerDrag.Add({this, &PexlarSwapBlocksGesture::OnBoardPointerDrag});
}

void PexlarSwapBlocksGesture::OnBoardPointerDown(PointerEvent &event) {
    startTile = MayBegin(event) ? TileUnder(event) : std::nullopt;
}

void PexlarSwapBlocksGesture::OnBoardPointerUp(PointerEvent &) { startTile.reset(); }

void PexlarSwapBlocksGesture::OnBoardPointerDrag(PointerEvent &event) {
    if (!Enabled() || !startTile)
        return;
    // From (2,3), the tile (3,3) is a neighbour, but the diagonal (3,4) isn't. Report empties
    // startTile, so one press yields at most one swap.
    if (const auto tile = TileUnder(event); IsSwap(tile))
        Report({*startTile, *tile});
}

void PexlarSwapBlocksClickGesture::OnBoardPointerDown(PointerEvent &event) {
    std::optional<Vector2Int> tile;
    // A press that hits nothing leaves the chosen tile as it is.
    if (!MayBegin(event) || !IsHit(event, tile))
        return;
    // With a tile chosen, a press on a neighbour swaps; any other hit, even on the same tile, only
    // drops the choice.
    if (IsSwap(tile))
        Report({*startTile, *tile});
    else
        startTile = startTile ? std::nullopt : tile;
}

void PexlarSwapBlocksClickGesture::OnBoardPointerUp(PointerEvent &event) {
    // The press has just chosen this tile. If it dropped the choice instead, startTile is empty
    // and nothing is reported.
    if (Enabled() && startTile && TileUnder(event) == startTile && breaksByTap(*startTile))
        Report({*startTile, *startTile});
}

PexlarDSwapGridPosGesture::PexlarDSwapGridPosGesture(PexlarEventTrigger &eventTrigger, const Camera *camera,
                                                     Callback onDetected)
    : PexlarBasesGesture(eventTrigger, camera, std::move(onDetected)) {
    eventTrigger.PointerClick.Add({this, &PexlarDSwapGridPosGesture::OnClick});
}

void PexlarDSwapGridPosGesture::OnClick(PointerEvent &event) {
    if (!MayBegin(event))
        return startTile.reset();
    const auto tile = TileUnder(event);
    if (!tile)
        return;
    // Unlike in the swaps, the second tile may be far away or the same one again.
    if (startTile)
        Report({*startTile, *tile});
    else
        startTile = tile;
}

}
