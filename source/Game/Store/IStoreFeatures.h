#pragma once

#include "Game/Achievements/IAchievementModel.h"
#include "Game/Store/IStoreContext.h"

namespace Tarrowby {

struct OfferRequirements;

enum class OfferType : int32_t { NONE = -1, SIMPLE, PRE_LEVEL, DESP_BUY, STARTER_PACK_OFFER, TEAMS };

// One kind of offers. It decides which of them may be made where.
class IOffer {
public:
    virtual ~IOffer() = default;
    // The most urgent one for this place; may be none. It is good until the configuration is read again.
    virtual const OfferRequirements *TryGetHighestPriorityOfferReqs(std::string_view location) = 0;
    // It is going to be shown there: from now on its times run.
    virtual void PrepareToShowOffer(std::string_view location, const OfferRequirements &requirements) = 0;
};

// The bundles beside the offer of more moves.
class IDesperateBuyOffer {
public:
    virtual ~IDesperateBuyOffer() = default;
    virtual bool IsDesperateBuyOffer(std::string_view layoutId) const = 0;
};

class IOffersManager {
public:
    virtual ~IOffersManager() = default;
    // May be none.
    virtual IOffer *TryGetOffer(OfferType type) const = 0;
    // The wait after a purchase begins anew, for as long as these requirements say.
    virtual void ResetOfferPurchaseCooldownFromRequirements(OfferType type, std::string_view requirementsKey) = 0;
    // The most urgent offer for this place, which is to be shown there; may be none.
    virtual const OfferRequirements *TryGetOfferReqsForLocation(std::string_view location) const = 0;
    // All that the store is to show.
    virtual std::vector<const OfferRequirements *> TryGetStoreOfferReqs() const = 0;
    // Counts a purchase of an offer that can be bought only so often.
    virtual void TrackOfferPurchaseStats(const std::string &offerId) = 0;
};

}
