#pragma once

#include "Game/Achievements/IAchievementModel.h"
#include "Game/Store/IStoreContext.h"

namespace Tarrowby {

class IStoreService {
public:
    virtual ~IStoreService() = default;
    virtual bool Initialized() const = 0;
    // In the player's currency. May be empty.
    virtual std::string GetLocalizedPriceStringForSKU(const std::string &sku) const = 0;
};

enum class OfferType : int32_t { NONE = -1, SIMPLE, PRE_LEVEL, DESP_BUY, STARTER_PACK_OFFER, TEAMS };

class IOffer {
public:
    virtual ~IOffer() = default;
    // Whether it may be made at this place.
    virtual bool HasOfferReqs(std::string_view location) const = 0;
    virtual void PrepareForShowing(std::string_view location) = 0;
};

class IOffersManager {
public:
    virtual ~IOffersManager() = default;
    // May be none.
    virtual IOffer *TryGetOffer(OfferType type) const = 0;
};

}
