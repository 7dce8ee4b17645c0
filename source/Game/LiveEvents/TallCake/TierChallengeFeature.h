#pragma once

#include "Engine/Assets/FeatureService.h"
#include "Foundation/Types.h"

namespace Tarrowby {

// The event with levels of its own in several tiers. The feature service has it while its content is on the device.
class TierChallengeFeature final : public Target, public Norvex::IFeature {
public:
    // Its world, for which the screen is loaded first if need be.
    void Show();
    // None, without starting a download, while it is not ready.
    static TierChallengeFeature *FindReady();

    static void Describe(TypeDescription<TierChallengeFeature> type);

private:
    void Open();

    bool isCanvasLoading = false;
    bool isCanvasLoaded = false;
};

}
