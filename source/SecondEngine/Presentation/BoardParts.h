#pragma once

#include "Hostside/Canvas/RectTransform.h"
#include "Hostside/Drawing/Camera.h"
#include "Hostside/Text/Label.h"
#include "SecondEngine/Presentation/BoardController.h"

namespace PuzzleGame {

// The camera through which the player touches the board: the one that is named, or the main one.
class CameraProvider final : public Component {
public:
    Hostside::Camera *Camera() const { return camera.Get(); }
    void SetCamera(Hostside::Camera *newCamera) { camera = newCamera; }

    static void Describe(TypeDescription<CameraProvider> type);

protected:
    void OnCreated() override;

private:
    Ref<Hostside::Camera> cam, camera;
};

// Scales and centres a board in a rectangle of the interface, which has room for maxTileSize columns and rows. A
// smaller board fills less of it, instead of getting larger tiles.
class BoardViewFitter final : public Component {
public:
    void ConstrainToRectTransform();

    static void Describe(TypeDescription<BoardViewFitter> type);

private:
    // How many tiles the rectangle has room for.
    Vector2Int maxTileSize{9, 9};
    // The margin, in tiles.
    Vector2 boardSizeOffset;
    Ref<RectTransform> constraint;
    Ref<Transform> boardView;
    Ref<Reference::BoardController> boardController;
};

class RectTransChangedEvent final : public Component {
public:
    // Also raised at the start.
    OrderedEvent<> onRectTransformChanged;

    static void Describe(TypeDescription<RectTransChangedEvent> type);

protected:
    void OnStart() override { onRectTransformChanged.Invoke(); }
    void OnRectSizeChanged() override { onRectTransformChanged.Invoke(); }
};

class GameOverLogger final : public Component {
public:
    void OnUpdateScore(int32_t newScore) { score = newScore; }
    void OnUpdateTime(int32_t newTime) { time = newTime; }
    void OnGameOver();

    static void Describe(TypeDescription<GameOverLogger> type);

private:
    int32_t score = 0, time = 0;
};

// A line in the world that designers see for some seconds.
void DrawDebugLine(const Vector3 &from, const Vector3 &to, const Color &color, float seconds);

// Counts the frames that took too long.
class PerformanceMonitor final : public Component {
public:
    int32_t LateCount() const { return lateCount; }

    static void Describe(TypeDescription<PerformanceMonitor> type);

private:
    void OnUpdate() override;

    // In seconds.
    float maxFrameTime = 0.015f;
    Ref<Label> lateCountLabel;
    int32_t lateCount = 0;
};

}

namespace PuzzleGame::Reference {

// Calls what designers have wired to the end of a level.
class GameController final : public Component {
public:
    EventList won, lost;

    void Win() { won.Invoke(); }
    void Lose() { lost.Invoke(); }

    static void Describe(TypeDescription<GameController> type);
};

}
