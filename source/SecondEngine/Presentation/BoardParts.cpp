/*
 * Small helpers around the board: they choose a camera, fit the board into a rectangle of the
 * interface, log the result of a game, count slow frames and pass on wins and losses. The
 * components don't call each other. They are driven by the engine's callbacks and by the methods
 * that Describe() marks as handlers.
 */
#include "SecondEngine/Presentation/BoardParts.h"

#include "Foundation/Describe.h"
#include "Hostside/Drawing/LineRenderer.h"
#include "Hostside/Frames/Console.h"
#include "Hostside/Frames/FrameTime.h"
#include "SecondEngine/Events/Handlers.h"

namespace PuzzleGame {

void CameraProvider::Describe(TypeDescription<CameraProvider> type) {
    type.Base<Component>().Fields<&CameraProvider::cam>();
}
DESCRIBED_TYPE(CameraProvider, "PuzzleGame.CameraProvider")
void BoardViewFitter::Describe(TypeDescription<BoardViewFitter> type) {
    type.Base<Component>()
        .Fields<&BoardViewFitter::maxTileSize, &BoardViewFitter::boardSizeOffset, &BoardViewFitter::constraint,
                &BoardViewFitter::boardView, &BoardViewFitter::boardController>()
        .Mark(Handlers<&BoardViewFitter::ConstrainToRectTransform>());
}
DESCRIBED_TYPE(BoardViewFitter, "PuzzleGame.BoardViewFitter")
void RectTransChangedEvent::Describe(TypeDescription<RectTransChangedEvent> type) {
    type.Base<Component>().Fields<&RectTransChangedEvent::onRectTransformChanged>();
}
DESCRIBED_TYPE(RectTransChangedEvent, "PuzzleGame.RectTransChangedEvent")
void GameOverLogger::Describe(TypeDescription<GameOverLogger> type) {
    type.Base<Component>().Mark(
        Handlers<&GameOverLogger::OnUpdateScore, &GameOverLogger::OnUpdateTime, &GameOverLogger::OnGameOver>());
}
DESCRIBED_TYPE(GameOverLogger, "PuzzleGame.GameOverLogger")
void PerformanceMonitor::Describe(TypeDescription<PerformanceMonitor> type) {
    type.Base<Component>().Fields<&PerformanceMonitor::maxFrameTime, &PerformanceMonitor::lateCountLabel>();
}
DESCRIBED_TYPE(PerformanceMonitor, "PuzzleGame.PerformanceMonitor")

void CameraProvider::OnCreated() { camera = cam ? cam : Ref<Hostside::Camera>(Hostside::Camera::Main()); }

void BoardViewFitter::ConstrainToRectTransform() {
    const std::array<Vector3, 4> corners = constraint->WorldCorners();
    const Vector3 &from = corners[0], &to = corners[2];
    const Vector2Int tiles = boardController ? boardController->VisibleSize() : Vector2Int();
    const float width = float(tiles.x), height = float(tiles.y);
    // How much of the area the board fills: the tiles on its longer side, divided by maxTileSize. A side where
    // maxTileSize is 0 doesn't count.
    const bool isByHeight = maxTileSize.y >= 1 && (maxTileSize.x < 1 || tiles.x <= tiles.y);
    // With room for 9 by 9 tiles, a board of 6 by 4 is measured by its width and gets 6 / 9 of the
    // area. Without a margin, its tiles are then as wide as those of a full board.
    const float part = isByHeight           ? height / float(maxTileSize.y)
                       : maxTileSize.x >= 1 ? width / float(maxTileSize.x)
                                            : 1;
    // The smaller scale is taken, so that the board fits in both directions. The margin counts as
    // extra tiles: 9 tiles and a margin of 1 divide the width by 10.
    const float scale = std::min(part * std::abs(to.x - from.x) / (boardSizeOffset.x + width),
                                 part * std::abs(to.y - from.y) / (boardSizeOffset.y + height));
    boardView->SetLocalScale(Vector3::One * scale);
    // The view's origin goes half a board left of and below the centre. In a rectangle from 0 to
    // 10, 6 tiles at scale 1 reach from 2 to 8.
    boardView->SetPosition({(from.x + to.x) / 2 - width / 2 * scale, (from.y + to.y) / 2 - height / 2 * scale, 0});
}

void DrawDebugLine(const Vector3 &from, const Vector3 &to, const Color &color, float seconds) {
    LineRenderer &line = *SceneObject::New("Line")->AddComponent<LineRenderer>();
    line.SetPositions({from, to});
    line.SetColorGradient(Gradient(color, color));
    line.SetWidthMultiplier(0.05f);
    // Callers get no handle to the line, so its removal has to be scheduled here.
    Destroy(line.Host(), seconds);
}

void GameOverLogger::OnGameOver() { Console::Log(Format("Game over: score {0} time {1}", score, time)); }

void PerformanceMonitor::OnUpdate() {
    // The time is cut to whole milliseconds before it is compared. With a limit of 0.015, a frame
    // of 15.9 ms still passes and one of 16 ms counts.
    if (std::floor(FrameTime::UnscaledDelta() * 1000) <= maxFrameTime * 1000)
        return;
    ++lateCount;
    if (lateCountLabel)
        lateCountLabel->SetText(ToText(lateCount));
}

}

namespace PuzzleGame::Reference {

void GameController::Describe(TypeDescription<GameController> type) {
    type.Base<Component>().Fields<&GameController::won, &GameController::lost>().Mark(
        Handlers<&GameController::Win, &GameController::Lose>());
}
DESCRIBED_TYPE(GameController, "Reference.GameController")

}
