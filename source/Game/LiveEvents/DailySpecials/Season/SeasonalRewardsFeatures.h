#pragma once

#include "Engine/Assets/FeatureService.h"
#include "Foundation/Types.h"

// These features do nothing. That they exist tells that the content of their events is on the device.
namespace Tarrowby {

struct DailySpecialV2Feature final : Norvex::IFeature {
    static void Describe(TypeDescription<DailySpecialV2Feature> type);
};
struct SeasonalRewardsFeature final : Norvex::IFeature {
    static void Describe(TypeDescription<SeasonalRewardsFeature> type);
};

}
