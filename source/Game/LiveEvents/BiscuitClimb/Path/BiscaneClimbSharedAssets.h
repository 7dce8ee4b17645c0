#pragma once

#include "Foundation/Asset.h"
#include "Foundation/Geometry.h"

namespace Tarrowby {

// The colours of the tiers, that of the champions' climb last.
class BiscaneClimbSharedAssets final : public DataAsset {
public:
    const Color &GetTierColor(int32_t tierIndex) const;
    const Color &GetChampionColor() const { return GetTierColor(int32_t(tierColor.size()) - 1); }

    static void Describe(TypeDescription<BiscaneClimbSharedAssets> type);

private:
    Color defaultColor = Color::White;
    std::vector<Color> tierColor;
};

}
