#pragma once

#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Events/OrderedEvent.h"

namespace PuzzleGame {

// Lets the player pick up a block and drop it on any free cell.
class DragDropMechanic final : public Mechanic, public IInitialSetup {
public:
    // Takes the block off the board, and puts it back where it lies now.
    OrderedEvent<Block> onBeforeValidDrop, onValidDrop;

    void InitialSetup() override { draggedBlock = nullptr; }
    bool IsValidDrag(const Vector3Int &dragCell) const;
    void OnDrag(const Vector3Int &dragCell);
    void OnValidDrop(const Vector2Int &dropCell);
    void OnInvalidDrop() { draggedBlock = nullptr; }

    static void Describe(TypeDescription<DragDropMechanic> type);

private:
    // A block that can be picked up has all of them.
    std::vector<Ref<Trait>> traits;
    // Its default value is the layer to drop on.
    Ref<Trait> depth;
    Block draggedBlock;
};

}
