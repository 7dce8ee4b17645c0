/*
 * Looks up the block on the cell of a break request and passes the request on through its own
 * event if that block is uncovered; a request for an empty cell ends here.
 */
#include "SecondEngine/Falling/OcclusionFilter.h"

#include "Foundation/Describe.h"
#include "SecondEngine/Core/BoardSimulator.h"
#include "SecondEngine/Events/Handlers.h"

namespace PuzzleGame {

void OcclusionFilter::Describe(TypeDescription<OcclusionFilter> type) {
    type.Base<Mechanic>()
        .Fields<&OcclusionFilter::widthTrait, &OcclusionFilter::heightTrait, &OcclusionFilter::tryBreakAt>()
        .Mark(Handlers<&OcclusionFilter::OnTryBreakAt>());
}
DESCRIBED_TYPE(OcclusionFilter, "PuzzleGame.OcclusionFilter")

void OcclusionFilter::OnTryBreakAt(const Vector3Int &cell) {
    const Block block = Simulator().GetBlock(cell);
    if (block && !IsOccluded(block))
        tryBreakAt.Invoke(cell);
}

// Whether anything lies in front of the block, on any of its cells.
bool OcclusionFilter::IsOccluded(const Block &block) const {
    const Vector3Int first = block.Cell();
    const int32_t width = block.GetTraitValue(widthTrait), height = block.GetTraitValue(heightTrait);
    for (int32_t x = 0; x < width; ++x) {
        for (int32_t y = 0; y < height; ++y) {
            // A smaller z is nearer the front. With z starting at 0, a block 2 wide and 1 high at
            // (3, 4, 2) is tested at z 0 and 1, for both x 3 and x 4.
            for (int32_t z = BoardBounds().min.z; z < first.z; ++z) {
                if (Simulator().GetBlock({first.x + x, first.y + y, z}))
                    return true;
            }
        }
    }
    return false;
}

}
