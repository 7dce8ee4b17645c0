#pragma once

#include <cstdint>
#include <string>

namespace Tarrowby {

struct OfferRequirements;

// How long the player can still buy an offer, and how often.
struct RemainingOffer {
    RemainingOffer() = default;
    // If requirements is null, the offer counts as over.
    RemainingOffer(const OfferRequirements *requirements, const std::string &offerId);
    static RemainingOffer OfStarterPack();

    bool IsSoldOut() const { return limit > 0 && purchases < 1; }
    // A text such as "2/3 available", for an offer with a limit.
    std::string PurchasesText() const;

    // The seconds until the offer's end; 0 or less after it.
    int64_t time = 0;
    // The seconds from the offer's start to its end.
    int64_t duration = 0;
    int32_t purchases = 0;
    // How often a player may buy the offer in all; 0 if there is no limit.
    int32_t limit = 0;
};

}
