#pragma once

#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Events/OrderedEvent.h"

namespace PuzzleGame {

// Lets the player pick up a block and drop it on any free cell.
class DragDropMechanic final : public Mechanic, public IInitialSetup {
public:
    // Raised before and after a drop. They are wired to take the block off the board, and to put it onto its new cell.
    OrderedEvent<Block> onBeforeValidDrop, onValidDrop;

    void InitialSetup() override { draggedBlock = nullptr; }
    bool IsValidDrag(const Vector3Int &dragCell) const;
    void OnDrag(const Vector3Int &dragCell);
    void OnValidDrop(const Vector2Int &dropCell);
    void OnInvalidDrop() { draggedBlock = nullptr; }

    static void Describe(TypeDescription<DragDropMechanic> type);

private:
    // A block that can be picked up has all of these.
    std::vector<Ref<Trait>> traits;
    // The default value of this trait is the layer that blocks are dropped on. Without a trait, it is layer 0.
    Ref<Trait> depth;
    Block draggedBlock;
};

}
