#pragma once

#include "Game/Configuration/Economy/StoreProductLayout.h"
#include "Game/Store/IStoreFeatures.h"

#include "Foundation/Signal.h"

namespace Tarrowby {

// When, where and to whom an offer may be made. Times are seconds; a limit of 0 is none.
struct OfferRequirements {
    bool enabled = false;
    int32_t minimumLevel = 0;
    // The player must have fewer coins than this.
    int32_t maxCoins = 0;
    int64_t startTime = 0;
    // The seconds from startTime; for a starter pack, from its first showing.
    int32_t duration = 0;
    // How long offers of the same kind rest after one was shown, and after one was bought.
    int32_t shownOfferDelay = 0;
    int32_t purchaseCooldown = 0;
    int32_t maxPurchaseCount = 0;
    // Below 1, the priority of the offer's kind counts.
    int32_t priority = 0;
    OfferType offerType = OfferType::NONE;
    // Thresholds in dollars: players who have spent more, in all or per purchase, get another of the layouts in
    // customData. Which threshold counts depends on the offer; 0 means a default.
    int32_t pivotDollarsAmount1 = 0;
    int32_t pivotDollarsAmount2 = 0;
    std::set<std::string> surfacingLocations;
    OffersProductLayout offersProductLayout;
    // Data that only this kind of offer understands.
    Dictionary customData;

    bool HasTimeRequirements() const { return startTime >= 1 && duration > 0; }
    bool HasTimeRemaining() const;
    bool IsValid() const;

    void FromObject(const Value &value);
};

struct StarterPackContainer {
    // The packs in their order: each is offered when the one before it has run out.
    std::vector<OfferRequirements> requirementsList;
    // The seconds between two showings of the pack: after levels, and in the offer of more moves.
    int64_t postGamePopupSurfacingDelay = 0;
    int64_t desperateBuySurfacingDelay = 0;
    // Whether the pack is still offered to a player who has bought it.
    bool ignorePurchased = false;

    void FromObject(const Value &value);
};

class OffersConfig final : public Norvex::AbstractConfigRoot {
public:
    // The offers by their ids. Of two with the same priority, the first wins.
    Norvex::ConfigMap<OfferRequirements> OfferRequirementsMap;
    Tarrowby::StarterPackContainer StarterPackContainer;
    Signal<OffersConfig> OffersConfigUpdated;

    // May be null. Valid until the configuration is read again.
    OfferRequirements *TryGetOfferRequirements(std::string_view offerId) {
        return offerId.empty() ? nullptr : OfferRequirementsMap.Find(offerId);
    }

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<OffersConfig> type);
};

}
