#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

// Small switches that have no root of their own.
class SmallFeatureConfig : public Norvex::AbstractConfigRoot {
public:
    // The pauses between requests to link a sign-in.
    struct CooldownConstants {
        int32_t signInPopupDays = 0;
        int32_t signInPopupCooldownMultiplier = 1;
        int32_t signInPopupMaxSurfaceCount = 0;
    };

    // From this share of the goals on, their bar has another colour.
    struct TopHudProgressBarConfig {
        bool enabled = false;
        int32_t colorSwapThresholdPercent = 66;
    };

    std::optional<CooldownConstants> cooldownConstants;
    // Layouts of a level's screen that are being tried out.
    bool levelTopHudABTest = false;
    bool levelCanvasABTest = false;
    TopHudProgressBarConfig levelTopHudProgressBarConfig;
    // Unlimited boosters come onto the board without their show.
    bool disableHourGlassAnimation = false;
    // Whether the social network is offered at all.
    bool facebookConnectEnabled = false;
    // Whether the store points to the terms of service.
    bool purchaseDisclaimerText = false;
    // Multiplies the number of pieces that charge a pet.
    float petChargeScale = 1;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<SmallFeatureConfig> type);
};

}
