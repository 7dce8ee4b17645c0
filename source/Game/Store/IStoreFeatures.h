#pragma once

#include "Game/Achievements/IAchievementModel.h"
#include "Game/Store/IStoreContext.h"

namespace Tarrowby {

struct OfferRequirements;

enum class OfferType : int32_t { NONE = -1, SIMPLE, PRE_LEVEL, DESP_BUY, STARTER_PACK_OFFER, TEAMS };

class IOffer {
public:
    virtual ~IOffer() = default;
    // Whether it may be made at this place.
    virtual bool HasOfferReqs(std::string_view location) const = 0;
    virtual void PrepareForShowing(std::string_view location) = 0;
};

// The bundles beside the offer of more moves.
class IDesperateBuyOffer : public IOffer {
public:
    virtual bool IsDesperateBuyOffer(std::string_view layoutId) const = 0;
};

class IOffersManager {
public:
    virtual ~IOffersManager() = default;
    // May be none.
    virtual IOffer *TryGetOffer(OfferType type) const = 0;
    // The wait after a purchase begins anew, for as long as these requirements say.
    virtual void ResetOfferPurchaseCooldownFromRequirements(OfferType type, std::string_view requirementsKey) = 0;
    // Counts a purchase of an offer that can be bought only so often.
    virtual void TrackOfferPurchaseStats(const std::string &) {}
    // Of the offer that is made at this place; may be none.
    virtual const OfferRequirements *TryGetOfferReqsForLocation(std::string_view location) const = 0;
};

}
