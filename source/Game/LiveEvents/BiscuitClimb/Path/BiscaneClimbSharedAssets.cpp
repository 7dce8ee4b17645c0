/*
 * Looks up a tier's colour by its index.
 */
#include "Game/LiveEvents/BiscuitClimb/Path/BiscaneClimbSharedAssets.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

const Color &BiscaneClimbSharedAssets::GetTierColor(int32_t tierIndex) const {
    // With 3 colours, 0 to 2 are valid and 3 gives the default. An empty list makes
    // GetChampionColor ask for -1, which also ends here.
    return tierIndex >= 0 && size_t(tierIndex) < tierColor.size() ? tierColor[size_t(tierIndex)] : defaultColor;
}

void BiscaneClimbSharedAssets::Describe(TypeDescription<BiscaneClimbSharedAssets> type) {
    type.Base<DataAsset>().Fields<&BiscaneClimbSharedAssets::defaultColor, &BiscaneClimbSharedAssets::tierColor>();
}
DESCRIBED_TYPE(BiscaneClimbSharedAssets, "Tarrowby.BiscaneClimbSharedAssets")

}
