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

// What the player does with a finger on the board. What it means is the affair of whoever owns the gesture.
namespace MatchGame {

class CharacterView;
class TileView;

// Looks for one gesture in every frame while it is enabled, and tells a value when it has been made.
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

// One that is made at a place which a camera sees.
template <typename T>
class TouchDetector : public Detector<T> {
public:
    TouchDetector(Camera *camera, Norvex::IUpdater *updater, typename Detector<T>::Callback onDetected)
        : Detector<T>(updater, std::move(onDetected)), camera(camera) {}

protected:
    const Ref<Camera> camera;
};

// A piece is dragged towards a neighbour: the cells of both. A press and release on one tile is a tap.
class SwapBlocks final : public TouchDetector<DualVector2> {
public:
    struct Options {
        // How far the finger goes before it counts, in pixels of the screen.
        float reqMagnitude = 20;
        // Tiles that it refuses are as good as no tiles.
        std::function<bool(TileView &tile)> predicate;
        bool handleTapInput = false;
        std::function<bool(const Vector2Int &gridKey)> onTapPredicate;
        // A tap chooses a piece, and gives its cell twice and a 1. A tap on its neighbour makes a pair and a 2. One on
        // the same cell, or a press that comes to nothing, lets go of it with a 0.
        Delegate<void(const DualVector2 &cells, int32_t count)> onTapDetected;
    };

    SwapBlocks(Camera *camera, Norvex::IUpdater *updater, Callback onDetected, Options options)
        : TouchDetector(camera, updater, std::move(onDetected)), options(std::move(options)) {}

    // Forgets what has begun.
    void Reset();

protected:
    void Update() override;

private:
    TileView *FindTile(const Ray &ray) const;
    // Both tell of the gesture last: who hears of it may end the level, and this with it.
    bool TrySwap(const Vector2 &position);
    void TryTap(const Vector2 &position);
    void LetGo();

    const Options options;
    // Chosen by an earlier tap.
    Ref<TileView> selectedTile;
    Ref<TileView> startTile;
    Vector2 startPosition;
    Ray startRay;
};

// In what follows, button 0 is a finger or the first button of the mouse; 1 and 2 are its others.

// The cell of a tile that is pressed.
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

// The cell of a tile on which the finger goes up twice in a short time.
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
    // None when the next tap is a first one.
    Ref<TileView> lastTile;
    int64_t lastTime = 0;
};

// The cell under the pointer whenever that is another one, pressed or not.
class TileHover final : public TouchDetector<Vector2Int> {
public:
    using TouchDetector::TouchDetector;

protected:
    void Update() override;

private:
    std::optional<Vector2Int> priorCell;
};

// A view that is pressed; without one, any view.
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

// A character whose block stands on the tile that is pressed; without one, any tile with a block that is shown.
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

// The point of the world that is pressed.
class GenericTapDetector final : public TouchDetector<Vector3> {
public:
    GenericTapDetector(int32_t buttonIndex, Camera *camera, Norvex::IUpdater *updater, Callback onDetected)
        : TouchDetector(camera, updater, std::move(onDetected)), buttonIndex(buttonIndex) {}

protected:
    void Update() override;

private:
    const int32_t buttonIndex;
};

// True when the key goes down, false when it goes up.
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
