#pragma once

#include "Game/Player/StoredKey.h"

#include "Engine/State/UntypedDictionaryWrapper.h"

namespace Tarrowby {

struct CoinBalanceChanged;

// Neutral is a player who is under age.
enum class PayerType : int32_t { NonPayer, Lapsed, Active, Neutral };

// What the player has spent in all, and what kind of payer that makes them. Times are Unix seconds.
class PurchaseStats final : public Norvex::AbstractUntypedDictionaryWrapper {
public:
    static constexpr int32_t LAPSED_PAYER_DAYS = 14;

    explicit PurchaseStats(const Dictionary &stats) : AbstractUntypedDictionaryWrapper(stats, "purchaseStats") {}

    // The last purchase for money; 0 for never.
    STORED_GETTER(LastPurchaseAt, "lastPurchaseAt", int64_t, 0, WriteBack);
    void SetLastPurchaseAt(int64_t value) const;
    STORED_KEY(LastPurchaseDollarSpent, "lastDollarAmountSpent", float, 0, WriteBack);
    STORED_KEY(LargestDollarsSpent, "largestDollarAmountSpent", float, 0, WriteBack);
    STORED_KEY(LargestCoinAmountPurchased, "largestCoinAmountPurchased", float, 0, WriteBack);
    STORED_KEY(LifetimeDollarPurchaseCount, "lifetimeDollarPurchases", int64_t, 0, WriteBack);
    STORED_KEY(LifetimeDollarsSpent, "lifetimeDollarsSpent", float, 0, WriteBack);
    STORED_KEY(LifetimeCoinsSpent, "lifetimeCoinsSpent", int32_t, 0, WriteBack);
    int32_t LifetimeCentsSpent() const;

    // What was spent while a level was played, and the highest unlocked level at the last such purchase.
    STORED_KEY(TotalDollarsSpentInLevel, "totalDollarsSpentInLevel", float, 0, WriteBack);
    STORED_KEY(TotalCoinsSpentInLevel, "totalCoinsSpentInLevel", int64_t, 0, WriteBack);
    STORED_KEY(LastInLevelPurchaseLevel, "lastInLevelPurchaseLevel", int64_t, 0, WriteBack);

    STORED_KEY(TimestampOfLastPurchaseWithFreeUnlimitedLives, "timestampOfLastPurchaseWithFreeUnlimitedLives", int64_t,
               0, WriteBack);
    STORED_KEY(StampCardOverflow, "stampCardOverflow", int32_t, 0, WriteBack);
    STORED_KEY(StampCardTotalSpent, "stampCardTotalSpent", int32_t, 0, WriteBack);

    Tarrowby::PayerType PayerType() const;
    // The payer type for adverts, which have their own number of days until a payer counts as lapsed.
    Tarrowby::PayerType AdsPayerType() const;
    // The payer type if a payer counts as lapsed after this many days. Never Neutral, even if the player is under age.
    Tarrowby::PayerType GetPayerTypeWithLapsedDays(int32_t days) const;
    // For the tools: moves the date of the last purchase so that the player gets this type.
    void SetPayerType(Tarrowby::PayerType value) const;
    // Stores the payer type for the backend, and tells analytics and segments. Also called without a purchase, since a
    // payer lapses with time.
    void SnapshotPayerType() const;

    // The values in the form that analytics wants.
    double DollarsSpentTrackable() const;
    std::string PayerTypeTrackable() const { return ToText(static_cast<int32_t>(PayerType())); }
    void PushGlobalParameters() const;

    // Called by Stats for every change of the coins.
    void OnCoinsBalanceChanged(const CoinBalanceChanged &event) const;

private:
    Tarrowby::PayerType PayerTypeByAge(int32_t lapsedDays) const;
};

}
