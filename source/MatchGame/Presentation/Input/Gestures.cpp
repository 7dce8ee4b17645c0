#include "MatchGame/Presentation/Input/Gestures.h"

#include "MatchGame/Presentation/Views/TileViews.h"

#include "Foundation/Time.h"
#include "Hostside/Device/Platform.h"
#include "Hostside/Physics/BoxCollider.h"
#include "Hostside/Window/Input.h"

#include <cmath>
#include <cstdlib>

namespace MatchGame {

namespace {

using Pointer = Hostside::Input;

// The first finger, or the mouse.
const Touch *FirstTouch() { return Pointer::Touches().empty() ? nullptr : &Pointer::Touches().front(); }

const Touch *NewTouch() {
    const Touch *touch = FirstTouch();
    return touch && touch->phase == TouchPhase::Began ? touch : nullptr;
}

template <typename T>
T *FindHit(const Ray &ray) {
    const auto hit = BoxCollider::Raycast(ray);
    return hit ? hit->collider->GetComponent<T>() : nullptr;
}

}

// Swaps

void SwapBlocks::Reset() {
    selectedTile = nullptr;
    startTile = nullptr;
}

TileView *SwapBlocks::FindTile(const Ray &ray) const {
    TileView *tile = FindHit<TileView>(ray);
    return tile && (!options.predicate || options.predicate(*tile)) ? tile : nullptr;
}

void SwapBlocks::Update() {
    const Touch *touch = FirstTouch();
    if (!camera || !touch)
        return Platform::IsWeb ? void() : Reset();
    if (touch->phase == TouchPhase::Began && !startTile) {
        startPosition = touch->position;
        startRay = camera->ScreenPointToRay(startPosition);
        startTile = FindTile(startRay);
    }
    if (!startTile)
        return;
    if (touch->phase == TouchPhase::Canceled)
        return Reset();
    // A quick flick may end in the frame in which it is first seen to move.
    if (!TrySwap(touch->position) && touch->phase == TouchPhase::Ended)
        TryTap(touch->position);
}

bool SwapBlocks::TrySwap(const Vector2 &position) {
    const Vector2 drag = position - startPosition;
    if (drag.SqrMagnitude() < options.reqMagnitude * options.reqMagnitude)
        return false;
    const Vector2 size = startTile->Size();
    Ray ray = startRay;
    if (std::abs(drag.y) > std::abs(drag.x))
        ray.origin.y += drag.y > 0 ? size.y : -size.y;
    else
        ray.origin.x += drag.x > 0 ? size.x : -size.x;
    const TileView *neighbor = FindTile(ray);
    if (!neighbor)
        return false;
    const DualVector2 cells{startTile->gridKey, neighbor->gridKey};
    Reset();
    onDetected(cells);
    return true;
}

void SwapBlocks::TryTap(const Vector2 &position) {
    const Ref<TileView> tile = options.handleTapInput ? FindTile(camera->ScreenPointToRay(position)) : nullptr;
    const Ref<TileView> chosen = selectedTile;
    const bool isTap = tile && tile == startTile;
    Reset();
    if (!isTap || (options.onTapPredicate && !options.onTapPredicate(tile->gridKey)))
        return;
    const Vector2Int cell = tile->gridKey;
    const Vector2Int way = chosen ? cell - chosen->gridKey : Vector2Int::Zero;
    const int distance = std::abs(way.x) + std::abs(way.y);
    if (chosen && distance == 0)
        return options.onTapDetected({}, 0);
    if (distance == 1)
        return options.onTapDetected({chosen->gridKey, cell}, 2);
    // Elsewhere nothing stays chosen once the finger is up.
    if (Platform::IsWeb)
        selectedTile = tile;
    options.onTapDetected({cell, cell}, 1);
}

// Taps

void TileTap::Update() {
    const Touch *touch = NewTouch();
    if (!camera || !touch)
        return;
    TileView *tile = FindHit<TileView>(camera->ScreenPointToRay(touch->position));
    if (!tile)
        onNonBoardTap();
    else if (!predicate || predicate(*tile))
        onDetected(tile->gridKey);
}

void DoubleTileTap::Update() {
    const Touch *touch = FirstTouch();
    if (!camera || !touch || touch->phase != TouchPhase::Ended)
        return;
    const Ref<TileView> tile = FindHit<TileView>(camera->ScreenPointToRay(touch->position));
    if (!tile)
        return;
    const int64_t now = Clock::Current().UnixMilliseconds();
    if (tile != lastTile || now - lastTime > maximumMilliseconds) {
        lastTile = tile;
        lastTime = now;
        return;
    }
    lastTile = nullptr;
    onDetected(tile->gridKey);
}

void TileHover::Update() {
    const TileView *tile = camera ? FindHit<TileView>(camera->ScreenPointToRay(Pointer::PointerPosition())) : nullptr;
    if (!tile || tile->gridKey == priorCell)
        return;
    priorCell = tile->gridKey;
    onDetected(tile->gridKey);
}

void ViewTap::Update() {
    const Touch *touch = NewTouch();
    if (!camera || !touch)
        return;
    const Ref<Norvex::View> hit = FindHit<Norvex::View>(camera->ScreenPointToRay(touch->position));
    if (hit && (!view || hit == view))
        onDetected(hit);
}

void GenericTapDetector::Update() {
    const Touch *touch = NewTouch();
    if (camera && touch)
        onDetected(camera->ScreenToWorldPoint(touch->position));
}

// Keys

void Keyboard::Update() {
    const bool wentDown = Pointer::WentDown(keyCode);
    if (wentDown || Pointer::WentUp(keyCode))
        onDetected(wentDown);
}

}
