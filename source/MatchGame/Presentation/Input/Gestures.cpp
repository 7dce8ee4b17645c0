/*
 * Turns the pointer and key input of a frame into gestures on tiles, views, world points and keys.
 * In each frame a detector's Update reads a touch, button or key; those with a camera then turn
 * the screen point into a ray or a world point, filter what it hits and call back with a value.
 * SwapBlocks follows one press over several frames, and the double tap and the hover remember what
 * they saw last.
 */
#include "MatchGame/Presentation/Input/Gestures.h"

#include "MatchGame/Presentation/BoardController.h"
#include "MatchGame/Presentation/Characters/CharacterView.h"
#include "MatchGame/Presentation/ILevelManager.h"
#include "MatchGame/Presentation/Views/TileViews.h"

#include "Engine/Services/Services.h"
#include "Foundation/Time.h"
#include "Hostside/Canvas/EventSystem.h"
#include "Hostside/Physics/BoxCollider.h"
#include "Hostside/Window/Input.h"

#include <cmath>
#include <cstdlib>

namespace MatchGame {

namespace {

using Pointer = Hostside::Input;

// The first finger, or the mouse; null if nothing is pressed.
const Touch *FirstTouch() { return Pointer::Touches().empty() ? nullptr : &Pointer::Touches().front(); }

// Where the button went down (Began) or up (Ended) in this frame; nullopt if it didn't.
std::optional<Vector2> PlaceOfButton(int32_t buttonIndex, TouchPhase phase) {
    if (buttonIndex == 0) {
        const Touch *touch = FirstTouch();
        return touch && touch->phase == phase ? std::optional(touch->position) : std::nullopt;
    }
    // Counts on the key codes of the mouse buttons being consecutive: index 2 gives Mouse0 + 2.
    const auto button = static_cast<KeyCode>(static_cast<int32_t>(KeyCode::Mouse0) + buttonIndex);
    const bool hasChanged = phase == TouchPhase::Began ? Pointer::WentDown(button) : Pointer::WentUp(button);
    return hasChanged ? std::optional(Pointer::PointerPosition()) : std::nullopt;
}

template <typename T>
T *FindHit(const Ray &ray) {
    // Only the one hit that Raycast returns counts. If its collider has no T, the result is null
    // and no other collider is tried.
    const auto hit = BoxCollider::Raycast(ray);
    return hit ? hit->collider->GetComponent<T>() : nullptr;
}

// Returns what a tap at this point hits; null if something on a canvas takes the tap.
template <typename T>
T *FindTapped(const Camera &camera, const Vector2 &point) {
    return EventSystem::TakesTouchAt(point) ? nullptr : FindHit<T>(camera.ScreenPointToRay(point));
}

}

// --- Swaps ---

void SwapBlocks::Reset() {
    // A null startTile means that no press is being followed, so the rest of the current press is
    // ignored until the next Began.
    selectedTile = nullptr;
    startTile = nullptr;
}

// The start tile, the neighbour and the tapped tile are all looked up here, so a tile that the
// predicate refuses can take none of these roles.
TileView *SwapBlocks::FindTile(const Ray &ray) const {
    TileView *tile = FindHit<TileView>(ray);
    return tile && (!options.predicate || options.predicate(*tile)) ? tile : nullptr;
}

void SwapBlocks::Update() {
    const Touch *touch = FirstTouch();
    // Without a touch only the drag is dropped. The selected tile stays, since it must last from
    // one tap to the next.
    if (!camera || !touch) {
        startTile = nullptr;
        return;
    }
    if (touch->phase == TouchPhase::Began && !startTile) {
        startPosition = touch->position;
        // The ray is kept so that TrySwap can look for the neighbour from the place of the press,
        // however far the finger has moved since.
        startRay = camera->ScreenPointToRay(startPosition);
        startTile = FindTile(startRay);
        mayTap = options.handleTapInput && !EventSystem::TakesTouchAt(startPosition);
    }
    // Null if the press began on no accepted tile, or if it has already led to a swap. One press
    // thus gives at most one swap.
    if (!startTile)
        return;
    if (touch->phase == TouchPhase::Canceled)
        return LetGo();
    // Tries a swap even when the finger goes up: a quick flick may be over in the frame in which the finger first
    // moves.
    if (!TrySwap(touch->position) && touch->phase == TouchPhase::Ended)
        TryTap(touch->position);
}

bool SwapBlocks::TrySwap(const Vector2 &position) {
    const Vector2 drag = position - startPosition;
    // Compares squares, which spares a root. With a reqMagnitude of 20, a drag of (12, 16) gives
    // 144 + 256 = 400, which is just enough.
    if (drag.SqrMagnitude() < options.reqMagnitude * options.reqMagnitude)
        return false;
    const Vector2 size = startTile->Size();
    Ray ray = startRay;
    // The longer axis decides, and a tie goes to the horizontal one, so the ray never moves
    // diagonally. A drag of (10, -30) moves it down by the height of one tile.
    if (std::abs(drag.y) > std::abs(drag.x))
        ray.origin.y += drag.y > 0 ? size.y : -size.y;
    else
        ray.origin.x += drag.x > 0 ? size.x : -size.x;
    const TileView *neighbor = FindTile(ray);
    // The start tile is kept here, so the same press can still find a neighbour if the finger
    // turns another way.
    if (!neighbor)
        return false;
    // Taken before Reset clears startTile. As a local value, the cells also stay valid if the
    // callback destroys this object.
    const DualVector2 cells{startTile->gridKey, neighbor->gridKey};
    Reset();
    onDetected(cells);
    return true;
}

void SwapBlocks::TryTap(const Vector2 &position) {
    // A press that may not become a tap gives null here, and so ends in LetGo like a release
    // beside the start tile.
    const Ref<TileView> tile = mayTap ? FindTile(camera->ScreenPointToRay(position)) : nullptr;
    if (!tile || tile != startTile || (options.onTapPredicate && !options.onTapPredicate(tile->gridKey)) ||
        tile == selectedTile)
        return LetGo();
    const Ref<TileView> chosen = selectedTile;
    Reset();
    const Vector2Int cell = tile->gridKey;
    // From a chosen (2, 3), a tap on (3, 3) gives (1, 0) with a sum of 1, so both form a pair. A
    // tap on (3, 4) gives a sum of 2 and selects that tile instead. Without a chosen tile the sum
    // is 0.
    const Vector2Int way = chosen ? cell - chosen->gridKey : Vector2Int::Zero;
    if (std::abs(way.x) + std::abs(way.y) == 1)
        return options.onTapDetected({chosen->gridKey, cell}, 2);
    selectedTile = tile;
    options.onTapDetected({cell, cell}, 1);
}

void SwapBlocks::LetGo() {
    // Read before Reset clears it. The count of 0 is reported only if a selection really ends, not
    // for each failed press.
    const bool wasChosen = static_cast<bool>(selectedTile);
    Reset();
    if (wasChosen)
        options.onTapDetected({}, 0);
}

// --- Taps ---

void TileTap::Update() {
    const auto point = PlaceOfButton(buttonIndex, TouchPhase::Began);
    if (!camera || !point)
        return;
    TileView *tile = FindTapped<TileView>(*camera, *point);
    // Also the case when a canvas takes the press, since FindTapped returns null then. A tile that
    // the predicate refuses calls neither callback.
    if (!tile)
        onNonBoardTap();
    else if (!predicate || predicate(*tile))
        onDetected(tile->gridKey);
}

void DoubleTileTap::Update() {
    const auto point = PlaceOfButton(buttonIndex, TouchPhase::Ended);
    if (!camera || !point)
        return;
    const Ref<TileView> tile = FindTapped<TileView>(*camera, *point);
    if (!tile)
        return;
    const int64_t now = Clock::Current().UnixMilliseconds();
    // A late tap, or one on another tile, becomes the first of a new pair. With a limit of 300,
    // releases at 1000 and 1400 don't match, but a third at 1650 is 250 after the second and does.
    if (tile != lastTile || now - lastTime > maximumMilliseconds) {
        lastTile = tile;
        lastTime = now;
        return;
    }
    // Without this, a third quick tap would form another pair with the second.
    lastTile = nullptr;
    onDetected(tile->gridKey);
}

void TileHover::Update() {
    const TileView *tile = camera ? FindHit<TileView>(camera->ScreenPointToRay(Pointer::PointerPosition())) : nullptr;
    // Leaving the tiles keeps priorCell, so coming back to the same cell gives no new call.
    // Canvases aren't asked, so a tile beneath one is reported too.
    if (!tile || tile->gridKey == priorCell)
        return;
    priorCell = tile->gridKey;
    onDetected(tile->gridKey);
}

void ViewTap::Update() {
    const auto point = PlaceOfButton(buttonIndex, TouchPhase::Began);
    if (!camera || !point)
        return;
    const Ref<Norvex::View> hit = FindTapped<Norvex::View>(*camera, *point);
    if (hit && (!view || hit == view))
        onDetected(hit);
}

void CharacterViewTap::Update() {
    const auto point = PlaceOfButton(buttonIndex, TouchPhase::Began);
    const TileView *tile = camera && point ? FindTapped<TileView>(*camera, *point) : nullptr;
    const Norvex::ServiceRef<ILevelManager> levelManager;
    IBoardController *level = tile && levelManager ? levelManager->GetBoardController() : nullptr;
    const BoardController *board = level ? level->CurrentBoard() : nullptr;
    if (!board)
        return;
    // Searches the layers of the cell from the highest depth down to 0 and stops at the first
    // match, so a press calls back once at most. Blocks without a view are passed over.
    for (int depth = board->Board().Size().z - 1; depth >= 0; depth--) {
        const BlockModel *block = board->Board().TryGetBlockModel(Vector3Int(tile->gridKey, depth));
        const BlockView *shown = block ? board->TryGetBlockView(block->key) : nullptr;
        if (shown && (!view || shown->characterView == view))
            return onDetected(view.Get());
    }
}

void GenericTapDetector::Update() {
    const auto point = PlaceOfButton(buttonIndex, TouchPhase::Began);
    // Asks neither colliders nor canvases, so a press on a button of the UI counts as well.
    if (camera && point)
        onDetected(camera->ScreenToWorldPoint(*point));
}

// --- Keys ---

void Keyboard::Update() {
    const bool wentDown = Pointer::WentDown(keyCode);
    if (wentDown || Pointer::WentUp(keyCode))
        onDetected(wentDown);
}

}
