/*
 * Works out what kind of payer the player is, and passes purchase values on to analytics and
 * segments. The type is derived at each call from the stored time of the last purchase, the clock
 * and the age gate. A new purchase time goes through SetLastPurchaseAt, which then takes a fresh
 * snapshot of the type. Spent coins take a separate path, from balance changes into a lifetime
 * sum.
 */
#include "Game/Player/Records/PurchaseStats.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/Adverts/IVideoAdsSettings.h"
#include "Game/Events/StoreEvents.h"
#include "Game/Player/Records/PurchaseHistory.h"
#include "Game/Player/Segmentation/StateSegmentationManager.h"

#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "GameServices/Client.h"
#include "GameServices/analytics/Analytics.h"

namespace Tarrowby {

using namespace Norvex;

static void PushPurchaseParameters(const Dictionary &parameters) {
    Services::Client()->Analytics().PushGlobalParameter(parameters);
}

void PurchaseStats::SetLastPurchaseAt(int64_t value) const {
    Set("lastPurchaseAt", value);
    PushPurchaseParameters({{"lastPurchaseAt", value}});
    // Must follow the Set above, because the payer type is derived from the stored time.
    SnapshotPayerType();
}

int32_t PurchaseStats::LifetimeCentsSpent() const {
    return PricePointHistory::PriceToCentValue(LifetimeDollarsSpent());
}

PayerType PurchaseStats::PayerType() const { return PayerTypeByAge(LAPSED_PAYER_DAYS); }

PayerType PurchaseStats::AdsPayerType() const {
    const auto *adverts = Services::Config()->Get<IVideoAdsSettings>();
    // Without settings, or with fewer than 1 day in them, the usual 14 days apply.
    return PayerTypeByAge(adverts && adverts->LapsedPayerDays() >= 1 ? adverts->LapsedPayerDays() : LAPSED_PAYER_DAYS);
}

PayerType PurchaseStats::PayerTypeByAge(int32_t lapsedDays) const {
    return IAgeGateService::IsKnownToBeUnderAge() ? PayerType::Neutral : GetPayerTypeWithLapsedDays(lapsedDays);
}

PayerType PurchaseStats::GetPayerTypeWithLapsedDays(int32_t days) const {
    // 0 means never. Without this check, the subtraction below would make such a player Lapsed.
    if (LastPurchaseAt() == 0)
        return PayerType::NonPayer;
    // Exactly 14 days, or 1209600 seconds, still count as Active; one second more is Lapsed. The
    // cast keeps the product from overflowing 32 bits.
    const bool hasLapsed = DateTimeUtil::GetUnixTime() - LastPurchaseAt() > int64_t(days) * 86400;
    return hasLapsed ? PayerType::Lapsed : PayerType::Active;
}

// For Lapsed, the extra 60 seconds take the date past the strict limit of
// GetPayerTypeWithLapsedDays. Neutral depends on age and not on a date, so it only takes a new
// snapshot.
void PurchaseStats::SetPayerType(Tarrowby::PayerType value) const {
    if (value == PayerType::NonPayer)
        SetLastPurchaseAt(0);
    else if (value == PayerType::Lapsed)
        SetLastPurchaseAt(TimeFormat::NowCached() - LAPSED_PAYER_DAYS * 86400 - 60);
    else if (value == PayerType::Active)
        SetLastPurchaseAt(TimeFormat::NowCached());
    else
        SnapshotPayerType();
}

void PurchaseStats::SnapshotPayerType() const {
    WriteStored(dict, "payerType", PayerType());
    PushPurchaseParameters({{"payerType", PayerTypeTrackable()}, {"lifetimeDollarsSpent", DollarsSpentTrackable()}});
    using Segments = StateSegmentationManager;
    // LTV and LTVCents belong here too, since their minimum for payers depends on LastPurchaseAt.
    Segments::Push(&Segments::LastPurchaseAt, &Segments::PayerType, &Segments::LTV, &Segments::LTVCents);
}

// Rounds to whole cents in double to drop the float's error: a stored 4.99 is about 4.9899998,
// which gives 499 cents and then 4.99.
double PurchaseStats::DollarsSpentTrackable() const { return std::nearbyint(LifetimeDollarsSpent() * 100.0) / 100; }

void PurchaseStats::PushGlobalParameters() const {
    PushPurchaseParameters({{"lastPurchaseAt", LastPurchaseAt()},
                            {"payerType", PayerTypeTrackable()},
                            {"lifetimeDollarsSpent", DollarsSpentTrackable()},
                            {"lifetimeCoinsSpent", LifetimeCoinsSpent()}});
}

void PurchaseStats::OnCoinsBalanceChanged(const CoinBalanceChanged &event) const {
    if (event.CurrentBalance >= event.PreviousBalance)
        return;
    // A fall from 500 to 380 coins adds 120. The sum is stored before the pushes, so that they
    // report the new value.
    SetLifetimeCoinsSpent(LifetimeCoinsSpent() + event.PreviousBalance - event.CurrentBalance);
    StateSegmentationManager::Push(&StateSegmentationManager::LTVCoins);
    PushPurchaseParameters({{"lifetimeCoinsSpent", LifetimeCoinsSpent()}});
}

DESCRIBED_ENUM(PayerType, "Tarrowby.PayerType", {"NonPayer", PayerType::NonPayer}, {"Lapsed", PayerType::Lapsed},
               {"Active", PayerType::Active}, {"Neutral", PayerType::Neutral})

}
