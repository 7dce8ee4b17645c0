#pragma once

#include "Game/Achievements/IAchievementModel.h"
#include "Game/Store/IStoreContext.h"

namespace Tarrowby {

struct OfferRequirements;

enum class OfferType : int32_t { NONE = -1, SIMPLE, PRE_LEVEL, DESP_BUY, STARTER_PACK_OFFER, TEAMS };

// One kind of offers, such as starter packs. Chooses which of them to show in a place such as the store.
class IOffer {
public:
    virtual ~IOffer() = default;
    // The most urgent offer for this location, or null. Valid until the configuration is read again.
    virtual const OfferRequirements *TryGetHighestPriorityOfferReqs(std::string_view location) = 0;
    // Called before the offer is shown: starts its timers.
    virtual void PrepareToShowOffer(std::string_view location, const OfferRequirements &requirements) = 0;
};

// The bundles that are offered to a player who has run out of moves.
class IDesperateBuyOffer {
public:
    virtual ~IDesperateBuyOffer() = default;
    virtual bool IsDesperateBuyOffer(std::string_view layoutId) const = 0;
};

class IOffersManager {
public:
    virtual ~IOffersManager() = default;
    // May be null.
    virtual IOffer *TryGetOffer(OfferType type) const = 0;
    // Restarts the cooldown that follows a purchase, with the length that the requirements with this key have.
    virtual void ResetOfferPurchaseCooldownFromRequirements(OfferType type, std::string_view requirementsKey) = 0;
    // The most urgent offer for this location, or null. The call starts the offer's timers, so the caller has to show
    // it.
    virtual const OfferRequirements *TryGetOfferReqsForLocation(std::string_view location) const = 0;
    // All offers that the store is to show.
    virtual std::vector<const OfferRequirements *> TryGetStoreOfferReqs() const = 0;
    // Counts the purchase, for offers that have a limit.
    virtual void TrackOfferPurchaseStats(const std::string &offerId) = 0;
};

}
