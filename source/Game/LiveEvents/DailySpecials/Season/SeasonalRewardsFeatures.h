#pragma once

#include "Engine/Assets/FeatureService.h"
#include "Foundation/Types.h"

// These types only mark that the content of the events is on the device.
namespace Tarrowby {

struct DailySpecialV2Feature final : Norvex::IFeature {
    static void Describe(TypeDescription<DailySpecialV2Feature> type);
};
struct SeasonalRewardsFeature final : Norvex::IFeature {
    static void Describe(TypeDescription<SeasonalRewardsFeature> type);
};

}
