/*
 * Forgets the purchase counts of expired offers, and finds out whether the player pays on the web.
 * Both work directly on the player's state and take their settings from the configuration service,
 * which may be missing.
 */
#include "Game/Player/Records/OfferRecords.h"

#include "Game/Configuration/Economy/OffersConfig.h"
#include "Game/Configuration/Economy/PaymentLinkConfig.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/Services.h"
#include "Foundation/TimeLeft.h"

namespace Tarrowby {

using namespace Norvex;

void OfferData::Initialize() {
    RemoveExpiredOfferIds();
    if (OffersConfig *offers = Services::Config()->Get<OffersConfig>())
        offers->OffersConfigUpdated.Add(Delegate(this, &OfferData::RemoveExpiredOfferIds));
}

void OfferData::RemoveExpiredOfferIds() const {
    for (const std::string &offerId : StoredKeysOf(PurchaseStatsData())) {
        // An expiration of 0 has to be tested first, or entries without an end would count as long
        // expired. An entry with one second left stays; with 0 or less it goes.
        if (const int64_t expiration = GetPurchaseStatsEntry(offerId).Expiration();
            expiration != 0 && SecondsLeft(expiration) < 1)
            PurchaseStatsData().Remove(offerId);
    }
}

const PaymentLinkConfig *PaymentLinkData::Config() {
    const auto service = Services::Config();
    return service ? service->Get<PaymentLinkConfig>() : nullptr;
}

bool PaymentLinkData::UsePaymentLinks() const {
    const PaymentLinkConfig *config = Config();
    // Without a configuration the default is 0, and this too is written back, so a configuration
    // that arrives later doesn't change the answer.
    return ReadStored<int32_t>(dict, "usePaymentLinks", config && config->ToggleDefault, IfMissing::WriteBack) == 1;
}

}
