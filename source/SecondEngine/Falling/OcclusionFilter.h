#pragma once

#include "SecondEngine/Core/Mechanic.h"
#include "SecondEngine/Events/OrderedEvent.h"

namespace PuzzleGame {

// Lets a hit through only when nothing lies in front of the block, on any of its cells.
class OcclusionFilter final : public Mechanic {
public:
    OrderedEvent<Vector3Int> tryBreakAt;

    void OnTryBreakAt(const Vector3Int &cell);

    static void Describe(TypeDescription<OcclusionFilter> type);

private:
    bool IsOccluded(const Block &block) const;

    Ref<Trait> widthTrait, heightTrait;
};

}
