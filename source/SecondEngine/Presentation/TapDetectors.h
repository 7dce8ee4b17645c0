#pragma once

#include "SecondEngine/Presentation/InputDetectors.h"

namespace PuzzleGame {

// Reports a block as soon as it is pressed, without waiting for the release.
class BlockTouchDetector final : public TapDetector {
public:
    OrderedEvent<Vector3Int> onDetected;

    void Tick(const PuzzleGame::Tick &tick) override;
    // Acts as if this cell had been touched. Its z is ignored: the field `depth` gives the layer.
    void Set(const Vector3Int &cell);

    static void Describe(TypeDescription<BlockTouchDetector> type);

private:
    void OnUpdate() override;

    Ref<Trait> depth;
    std::optional<Vector3Int> lastTappedCell;
};

// Detects a press on a cell of the board, with a block or without.
class TileTapDetector final : public TapDetector {
public:
    OrderedEvent<Vector3Int> OnDetected;

    void Tick(const PuzzleGame::Tick &tick) override;
    void Set(const Vector3Int &cell) { lastTappedTile = Vector2Int(cell.x, cell.y); }
    void Reset() { lastTappedTile.reset(); }

    static void Describe(TypeDescription<TileTapDetector> type);

protected:
    void OnEnabled() override { Reset(); }

private:
    void OnUpdate() override;

    // Its DefaultValue is the layer of the detected cell. If `depth` is null, that is layer 0.
    Ref<Trait> depth;
    std::optional<Vector2Int> lastTappedTile;
};

// Detects a press on the view of a block of one kind.
class ControllerTapDetector final : public TapDetector {
public:
    OrderedEvent<Ref<BlockController>> onDetected;

    void Tick(const PuzzleGame::Tick &tick) override;

    static void Describe(TypeDescription<ControllerTapDetector> type);

private:
    void OnUpdate() override;

    Ref<BlockDefinition> tapBlockDefinition;
    Ref<BlockController> lastTappedBlockController;
};

// Detects two taps on neighbours, which swap them like a drag. A second tap on the same block deselects it.
class BlockDoubleTapDetector final : public TapDetector {
public:
    // Raised when the first block is chosen, and when it is deselected.
    OrderedEvent<Vector3Int> onFirstDetected;
    OrderedEvent<> onFirstDetectedCancel;
    OrderedEvent<DualVector3Int> onDetected;

    void Tick(const PuzzleGame::Tick &tick) override;
    void Set(const DualVector3Int &drag) { lastDrag = drag; }
    void CancelFirstDetect();

    static void Describe(TypeDescription<BlockDoubleTapDetector> type);

protected:
    void OnDisabled() override;

private:
    void OnUpdate() override;
    void OnTap(const Vector3Int &cell);

    std::optional<Vector3Int> firstTap, pendingFirstDetected;
    bool pendingFirstDetectedCancel = false;
    std::optional<DualVector3Int> lastDrag;
};

}
