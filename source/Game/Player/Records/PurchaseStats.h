#pragma once

#include "Game/Player/StoredKey.h"

#include "Engine/State/UntypedDictionaryWrapper.h"

namespace Tarrowby {

struct CoinBalanceChanged;

// Neutral is who is under age.
enum class PayerType : int32_t { NonPayer, Lapsed, Active, Neutral };

// What the player has spent in all, and what kind of payer that makes them. Times are Unix seconds.
class PurchaseStats final : public Norvex::AbstractUntypedDictionaryWrapper {
public:
    static constexpr int32_t LAPSED_PAYER_DAYS = 14;

    explicit PurchaseStats(const Dictionary &stats) : AbstractUntypedDictionaryWrapper(stats, "purchaseStats") {}

    // For money; 0 for never.
    STORED_GETTER(LastPurchaseAt, "lastPurchaseAt", int64_t, 0, WriteBack);
    void SetLastPurchaseAt(int64_t value) const;
    STORED_KEY(LastPurchaseDollarSpent, "lastDollarAmountSpent", float, 0, WriteBack);
    STORED_KEY(LargestDollarsSpent, "largestDollarAmountSpent", float, 0, WriteBack);
    STORED_KEY(LargestCoinAmountPurchased, "largestCoinAmountPurchased", float, 0, WriteBack);
    STORED_KEY(LifetimeDollarPurchaseCount, "lifetimeDollarPurchases", int64_t, 0, WriteBack);
    STORED_KEY(LifetimeDollarsSpent, "lifetimeDollarsSpent", float, 0, WriteBack);
    STORED_KEY(LifetimeCoinsSpent, "lifetimeCoinsSpent", int32_t, 0, WriteBack);
    int32_t LifetimeCentsSpent() const;

    // While a level was played, and the unlocked level at the last of these purchases.
    STORED_KEY(TotalDollarsSpentInLevel, "totalDollarsSpentInLevel", float, 0, WriteBack);
    STORED_KEY(TotalCoinsSpentInLevel, "totalCoinsSpentInLevel", int64_t, 0, WriteBack);
    STORED_KEY(LastInLevelPurchaseLevel, "lastInLevelPurchaseLevel", int64_t, 0, WriteBack);

    STORED_KEY(TimestampOfLastPurchaseWithFreeUnlimitedLives, "timestampOfLastPurchaseWithFreeUnlimitedLives", int64_t,
               0, WriteBack);
    STORED_KEY(StampCardOverflow, "stampCardOverflow", int32_t, 0, WriteBack);
    STORED_KEY(StampCardTotalSpent, "stampCardTotalSpent", int32_t, 0, WriteBack);

    Tarrowby::PayerType PayerType() const;
    // With the days that the adverts have configured.
    Tarrowby::PayerType AdsPayerType() const;
    // Whatever the player's age.
    Tarrowby::PayerType GetPayerTypeWithLapsedDays(int32_t days) const;
    // For the tools: moves the last purchase in time.
    void SetPayerType(Tarrowby::PayerType value) const;
    // Stores the type for the backend and tells analytics and segments, as time alone changes it.
    void SnapshotPayerType() const;

    // As analytics want them.
    double DollarsSpentTrackable() const;
    std::string PayerTypeTrackable() const { return ToText(static_cast<int32_t>(PayerType())); }
    void PushGlobalParameters() const;

    // The statistics hand it on.
    void OnCoinsBalanceChanged(const CoinBalanceChanged &event) const;

private:
    Tarrowby::PayerType PayerTypeByAge(int32_t lapsedDays) const;
};

}
