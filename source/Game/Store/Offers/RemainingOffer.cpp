/*
 * Takes a snapshot of how long an offer still runs and how many purchases are left. The values are
 * worked out once and do not count down, so a caller needs a new object for fresh ones. The
 * starter pack takes its times from its timebox and leaves the limit at 0, so IsSoldOut stays
 * false for it.
 */
#include "Game/Store/Offers/RemainingOffer.h"

#include "Game/Player/Records/OfferRecords.h"
#include "Game/Player/User.h"
#include "Game/Store/Offers/Offers.h"
#include "Game/Store/Products/OfferBundles.h"

#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Format.h"
#include "Foundation/Lenient.h"
#include "Foundation/TimeLeft.h"

namespace Tarrowby {

using Norvex::ServiceRef;

RemainingOffer::RemainingOffer(const OfferRequirements *requirements, const std::string &offerId) {
    if (!requirements)
        return;
    time = SecondsLeft(requirements->startTime + requirements->duration);
    duration = requirements->duration;
    // A negative maximum becomes 0 and so counts as no limit.
    limit = std::max(requirements->maxPurchaseCount, 0);
    // With a limit of 3, one purchase leaves 2; four purchases would give -1, which is raised to
    // 0.
    if (limit > 0)
        purchases = std::max(
            limit - ServiceRef<User>()->GetComponent<OfferData>()->GetPurchaseStatsEntry(offerId).PurchaseCount(), 0);
}

RemainingOffer RemainingOffer::OfStarterPack() {
    const auto timebox = ServiceRef<Norvex::ITimeboxService>()->GetEvent(StarterPackOffer::TIMEBOX_ID);
    RemainingOffer remaining;
    if (timebox->EndTime() > 0)
        remaining.time = SecondsLeft(timebox->EndTime());
    // Without an active event or a readable duration, the duration stays 0.
    if (timebox->IsActive())
        remaining.duration = Lenient<int32_t>(timebox->Data(), "duration").value_or(0);
    return remaining;
}

std::string RemainingOffer::PurchasesText() const {
    const auto texts = Norvex::Services::Translation();
    return limit == 1
               ? texts->Translate(ProductBundleLargeOffer::OFFERS_ONLY_ONE_AVAILABLE_KEY)
               : Format("{0}/{1} {2}", purchases, limit, texts->Translate(ProductBundleLargeOffer::AVAILABLE_KEY));
}

}
