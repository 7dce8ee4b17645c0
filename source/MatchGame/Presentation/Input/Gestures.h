#pragma once

#include "MatchGame/Simulator/InputValues.h"

#include "Engine/Services/IUpdateReceiver.h"
#include "Foundation/Object.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Window/KeyCode.h"

#include <functional>
#include <optional>

namespace Norvex {
class View;
}

// Detects what the player does with a finger on the board. The owner of a gesture decides what it means.
namespace MatchGame {

class CharacterView;
class TileView;

// Looks for one gesture in every frame while it is enabled, and calls back with its value.
template <typename T>
class Detector : public Target {
public:
    using Callback = Delegate<void(const T &value)>;

    Detector(Norvex::IUpdater *updater, Callback onDetected) : onDetected(std::move(onDetected)) {
        SetUpdater(updater);
    }

    bool IsEnabled() const { return isEnabled; }
    void SetEnabled(bool enabled) {
        if (isEnabled == enabled)
            return;
        Listen(false);
        isEnabled = enabled;
        Listen(true);
    }
    void SetUpdater(Norvex::IUpdater *newUpdater) {
        Listen(false);
        updater = newUpdater;
        Listen(true);
    }

protected:
    virtual void Update() = 0;

    const Callback onDetected;

private:
    void TryUpdate(float) {
        if (isEnabled)
            Update();
    }
    void Listen(bool listens) {
        if (!updater || !isEnabled)
            return;
        const Norvex::IUpdater::Callback callback(this, &Detector::TryUpdate);
        listens ? updater->Subscribe(callback) : updater->Unsubscribe(callback);
    }

    Norvex::IUpdater *updater = nullptr;
    bool isEnabled = true;
};

// The base of gestures on something that the camera sees.
template <typename T>
class TouchDetector : public Detector<T> {
public:
    TouchDetector(Camera *camera, Norvex::IUpdater *updater, typename Detector<T>::Callback onDetected)
        : Detector<T>(updater, std::move(onDetected)), camera(camera) {}

protected:
    const Ref<Camera> camera;
};

// Detects a drag from a piece towards a neighbour, and gives both cells. Can also detect taps: a press and release on
// one tile.
class SwapBlocks final : public TouchDetector<DualVector2> {
public:
    struct Options {
        // How far the finger must move for a swap, in pixels of the screen.
        float reqMagnitude = 20;
        // Tiles for which the predicate returns false are ignored.
        std::function<bool(TileView &tile)> predicate;
        bool handleTapInput = false;
        std::function<bool(const Vector2Int &gridKey)> onTapPredicate;
        // Called with two cells and the number of selected pieces. A tap on a piece selects it: then both cells are its
        // own, and the count is 1. A tap on a neighbour gives the cells of both pieces, and a count of 2. A tap on the
        // selected piece, or a press that leads to nothing, ends the selection with a count of 0.
        Delegate<void(const DualVector2 &cells, int32_t count)> onTapDetected;
    };

    SwapBlocks(Camera *camera, Norvex::IUpdater *updater, Callback onDetected, Options options)
        : TouchDetector(camera, updater, std::move(onDetected)), options(std::move(options)) {}

    // Forgets the selected tile and a drag that has begun.
    void Reset();

protected:
    void Update() override;

private:
    TileView *FindTile(const Ray &ray) const;
    // These functions call callbacks only at their end, since a callback may end the level and destroy this object.
    bool TrySwap(const Vector2 &position);
    void TryTap(const Vector2 &position);
    void LetGo();

    const Options options;
    // Selected by an earlier tap.
    Ref<TileView> selectedTile;
    Ref<TileView> startTile;
    Vector2 startPosition;
    Ray startRay;
    // Whether the press may become a tap. If it has hit something on a canvas, it may only become a swap.
    bool mayTap = false;
};

// For all gestures below, buttonIndex 0 is a finger or the first mouse button; 1 and 2 are the other mouse buttons.

// Detects a press on a tile, and gives its cell.
class TileTap final : public TouchDetector<Vector2Int> {
public:
    TileTap(int32_t buttonIndex, Camera *camera, Norvex::IUpdater *updater, Callback onDetected,
            Action onNonBoardTap = {}, std::function<bool(TileView &tile)> predicate = {})
        : TouchDetector(camera, updater, std::move(onDetected)), buttonIndex(buttonIndex),
          onNonBoardTap(std::move(onNonBoardTap)), predicate(std::move(predicate)) {}

protected:
    void Update() override;

private:
    const int32_t buttonIndex;
    const Action onNonBoardTap;
    const std::function<bool(TileView &tile)> predicate;
};

// Detects that the finger goes up twice on a tile in a short time, and gives its cell.
class DoubleTileTap final : public TouchDetector<Vector2Int> {
public:
    DoubleTileTap(int32_t buttonIndex, int64_t maximumMilliseconds, Camera *camera, Norvex::IUpdater *updater,
                  Callback onDetected)
        : TouchDetector(camera, updater, std::move(onDetected)), buttonIndex(buttonIndex),
          maximumMilliseconds(maximumMilliseconds) {}

protected:
    void Update() override;

private:
    const int32_t buttonIndex;
    const int64_t maximumMilliseconds;
    // The tile of the last tap; null if the next tap counts as the first of two.
    Ref<TileView> lastTile;
    int64_t lastTime = 0;
};

// Gives the cell under the pointer whenever it changes, pressed or not.
class TileHover final : public TouchDetector<Vector2Int> {
public:
    using TouchDetector::TouchDetector;

protected:
    void Update() override;

private:
    std::optional<Vector2Int> priorCell;
};

// Detects a press on the given view, or on any if that is null.
class ViewTap final : public TouchDetector<Ref<Norvex::View>> {
public:
    ViewTap(int32_t buttonIndex, Ref<Norvex::View> view, Camera *camera, Norvex::IUpdater *updater, Callback onDetected)
        : TouchDetector(camera, updater, std::move(onDetected)), buttonIndex(buttonIndex), view(std::move(view)) {}

protected:
    void Update() override;

private:
    const int32_t buttonIndex;
    const Ref<Norvex::View> view;
};

// Detects a press on the tile of the given character's block; if the character is null, on any tile with a visible
// block.
class CharacterViewTap final : public TouchDetector<Ref<Norvex::View>> {
public:
    CharacterViewTap(int32_t buttonIndex, Ref<CharacterView> view, Camera *camera, Norvex::IUpdater *updater,
                     Callback onDetected)
        : TouchDetector(camera, updater, std::move(onDetected)), buttonIndex(buttonIndex), view(std::move(view)) {}

protected:
    void Update() override;

private:
    const int32_t buttonIndex;
    const Ref<CharacterView> view;
};

// Detects a press anywhere, and gives the point in the world.
class GenericTapDetector final : public TouchDetector<Vector3> {
public:
    GenericTapDetector(int32_t buttonIndex, Camera *camera, Norvex::IUpdater *updater, Callback onDetected)
        : TouchDetector(camera, updater, std::move(onDetected)), buttonIndex(buttonIndex) {}

protected:
    void Update() override;

private:
    const int32_t buttonIndex;
};

// Gives true when the key goes down, and false when it goes up.
class Keyboard final : public Detector<bool> {
public:
    Keyboard(KeyCode keyCode, Norvex::IUpdater *updater, Callback onDetected)
        : Detector(updater, std::move(onDetected)), keyCode(keyCode) {}

protected:
    void Update() override;

private:
    const KeyCode keyCode;
};

}
