#pragma once

#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/EventKit/Level/LossAversionConfig.h"

namespace Tarrowby {

// The popup that sells more moves to a player who has run out of them. Times are seconds.
class DesperateBuyConfig final : public Norvex::AbstractConfigRoot {
public:
    // The offers by their number within a level: "0" is the first one.
    Norvex::ConfigMap<SoftStoreItem> Tiers;
    // The bonus rewards, by the number of attempts at the level. Each holds until the next entry.
    std::map<int32_t, Norvex::RewardModel> AttemptOffersDict;
    // The reduced price of the first offer, in coins. Only a player who has fewer coins than this gets it, and so must
    // buy some first.
    int32_t SaleThreshold = 16;
    // A level counts as nearly won when at most this share of its goals is left; 1 means all of them.
    float MinRemainingPercent = 1;

    bool canBundleAppearInDBScreen = false;
    bool canBundleAppearInLCScreen = false;
    bool canAdsBlockBundles = false;
    // True shows the button for an advert beside the one for coins, false instead of it.
    bool canShowStandardButtonWithAds = false;
    // Whether the bundle for money brings the moves with it.
    bool MovesInBundleIntegration = false;
    // Whether a player who takes the advert, or buys the bundle, still counts as having ignored the offer.
    bool optionalAdIncrementsIgnores = true;
    bool bundleIncrementsIgnores = false;

    // Whether added moves are shown with the short animation.
    bool useShortDBAddSequence = false;
    bool useShortDBDelayXButton = false;
    float shortDBXButtonDelayTime = 0;
    bool useShortDBAddVfx2 = false;

    bool useAltXAndPreviewButtonLayout = false;
    // The delays before these parts are shown.
    float centerDBAreaDelaySeconds = 0;
    float topDBAreaDelaySeconds = 0;
    float bottomDBAreaDelaySeconds = 0;

    Tarrowby::LossAversionConfig LossAversionConfig;

    // Whether the tier gives moves. A tier without moves can't be bought.
    static bool BringsMoves(const SoftStoreItem &tier);
    void FromObject(const Value &value) override;
    void Check() const override;
    static void Describe(TypeDescription<DesperateBuyConfig> type);

private:
    void ReadAttemptOffers(const Value &offers);
};

}
