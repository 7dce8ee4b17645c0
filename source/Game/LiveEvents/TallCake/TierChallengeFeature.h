#pragma once

#include "Engine/Assets/FeatureService.h"
#include "Foundation/Types.h"

namespace Tarrowby {

// The event with levels of its own in several tiers. It is registered in the feature service while its content is on
// the device.
class TierChallengeFeature final : public Target, public Norvex::IFeature {
public:
    // Leads into the challenge's world, and loads its screen first if need be.
    void Show();
    // Null while the feature isn't ready. Starts no download.
    static TierChallengeFeature *FindReady();

    static void Describe(TypeDescription<TierChallengeFeature> type);

private:
    void Open();

    bool isCanvasLoading = false;
    bool isCanvasLoaded = false;
};

}
