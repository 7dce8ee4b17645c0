#pragma once

#include "SecondEngine/Presentation/InputDetectors.h"

namespace PuzzleGame {

class CollectionContainerMechanic;
class DragDropMechanic;

// Detects a line that is drawn from block to block, also diagonally.
class LineDragDetector final : public InputDetector {
public:
    OrderedEvent<DualVector3Int> onDetected;
    OrderedEvent<> dragEnded;

    void Tick(const PuzzleGame::Tick &tick) override;
    void Set(const DualVector3Int &drag) { lastDrag = drag; }
    void SetEnd(bool hasEnded) { ended = hasEnded; }

    static void Describe(TypeDescription<LineDragDetector> type);

private:
    void OnUpdate() override;

    // The square of the distance from a block's middle within which the finger counts, in world units.
    float squareMagMax = 0.25f;
    bool ended = false;
    std::optional<DualVector3Int> lastDrag;
    Ref<BlockController> startBlock;
};

// Detects that a tile is dragged towards a neighbour.
class TileDragDetector final : public InputDetector {
public:
    OrderedEvent<DualVector3Int> onDetected;

    void Tick(const PuzzleGame::Tick &tick) override;
    void Set(const DualVector3Int &drag) { lastDrag = drag; }

    static void Describe(TypeDescription<TileDragDetector> type);

private:
    void OnUpdate() override;

    // The layer of the dragged tiles, given by the trait's default value. Null means layer 0.
    Ref<Trait> depth;
    std::optional<Vector2Int> startKey;
    Vector3 startPoint;
    std::optional<DualVector3Int> lastDrag;
};

// Detects that a block is picked up and dropped somewhere else. Gestures are noted in each frame, and take effect in
// the next tick.
class HoldDetector : public InputDetector {
public:
    void Tick(const PuzzleGame::Tick &tick) override;

    static void Describe(TypeDescription<HoldDetector> type);

protected:
    // Whether this block may be picked up.
    virtual bool MayHold(const BlockController &controller) const = 0;
    // Looks for a target where the finger has let go.
    virtual void FindDrop(const Vector2 &position) = 0;
    virtual void OnPickedUp(BlockController &) {}
    // Called after a drop, when the held block's view is already back where it was picked up.
    virtual void OnDropped(BlockController &held) = 0;
    // Puts a held block back, without any event.
    void PutBack();
    void OnDisabled() override { PutBack(); }

private:
    void OnUpdate() override;
    void SetHeld(bool isHeld) const;

    Ref<BlockController> held;
    // In world space: the block's position and the origin of the finger's ray at the start, and how far that origin has
    // moved.
    Vector3 startPosition, rayOrigin, way;
    bool started = false, updated = false, ended = false;
};

// Detects that a block is dropped on a tile.
class DragDropDetector final : public HoldDetector {
public:
    OrderedEvent<Vector3Int> onDrag;
    OrderedEvent<Vector2Int> onValidDrop;
    OrderedEvent<> onInvalidDrop;

    static void Describe(TypeDescription<DragDropDetector> type);

protected:
    bool MayHold(const BlockController &controller) const override;
    void FindDrop(const Vector2 &position) override;
    void OnPickedUp(BlockController &held) override { onDrag.Invoke(held.ViewCell()); }
    void OnDropped(BlockController &held) override;

private:
    Ref<DragDropMechanic> dragDropMechanic;
    Ref<Reference::TileView> dropTileView;
};

// Detects that a block is dragged out of one container and dropped into another one.
class CollectDragDropDetector final : public HoldDetector {
public:
    OrderedEvent<Ref<BlockController>, Ref<BlockController>> onValidDropForController;

    // Cancels the drag, without dropping the block into a container.
    void ForceDrop() { PutBack(); }

    static void Describe(TypeDescription<CollectDragDropDetector> type);

protected:
    bool MayHold(const BlockController &controller) const override;
    void FindDrop(const Vector2 &position) override;
    void OnDropped(BlockController &held) override;

private:
    Ref<CollectionContainerMechanic> collectionContainerMechanic;
    Ref<BlockDefinition> dragBlockDefinition, dropBlockDefinition;
    std::vector<Ref<BlockDefinition>> dropIgnoreBlockDefinitions;
    Ref<ContainerBlockController> dropContainerBlockController;
    Vector3 localHitPoint;
};

}
