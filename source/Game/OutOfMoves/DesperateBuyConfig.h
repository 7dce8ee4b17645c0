#pragma once

#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/EventKit/Level/LossAversionConfig.h"

namespace Tarrowby {

// The popup that sells more moves to a player who has run out of them. Times are seconds.
class DesperateBuyConfig final : public Norvex::AbstractConfigRoot {
public:
    // "0" is the first offer in a level, "1" the next.
    Norvex::ConfigMap<SoftStoreItem> Tiers;
    // What is thrown in from this attempt on.
    std::map<int32_t, Norvex::RewardModel> AttemptOffersDict;
    // Who has fewer coins at the first offer gets it for so many.
    int32_t SaleThreshold = 16;
    // With at most this share of its goals open, a level is nearly won.
    float MinRemainingPercent = 1;

    bool canBundleAppearInDBScreen = false;
    bool canBundleAppearInLCScreen = false;
    bool canAdsBlockBundles = false;
    // The button for an advert stands beside that for coins, and not in its place.
    bool canShowStandardButtonWithAds = false;
    // The bundle for money brings the moves with it.
    bool MovesInBundleIntegration = false;
    // Whether who takes these still counts as having ignored the popup.
    bool optionalAdIncrementsIgnores = true;
    bool bundleIncrementsIgnores = false;

    // The short animation of the moves that are added.
    bool useShortDBAddSequence = false;
    bool useShortDBDelayXButton = false;
    float shortDBXButtonDelayTime = 0;
    bool useShortDBAddVfx2 = false;

    bool useAltXAndPreviewButtonLayout = false;
    // Until these parts are shown.
    float centerDBAreaDelaySeconds = 0;
    float topDBAreaDelaySeconds = 0;
    float bottomDBAreaDelaySeconds = 0;

    Tarrowby::LossAversionConfig LossAversionConfig;

    // Nobody may pay for a tier that doesn't.
    static bool BringsMoves(const SoftStoreItem &tier);
    void FromObject(const Value &value) override;
    void Check() const override;
    static void Describe(TypeDescription<DesperateBuyConfig> type);

private:
    void ReadAttemptOffers(const Value &offers);
};

}
