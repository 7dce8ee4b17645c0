#pragma once

#include "Game/Player/StateComponent.h"

#include <functional>

namespace Norvex {
class IPurchaseContext;
}

// The player's purchases for money, one by one. Prices are dollars, and times Unix seconds.
namespace Tarrowby {

class IHardPurchasableItem;

class PurchaseHistoryEntry final : public Norvex::AbstractUntypedDictionaryWrapper {
public:
    explicit PurchaseHistoryEntry(const Dictionary &entry) : AbstractUntypedDictionaryWrapper(entry) {}
    PurchaseHistoryEntry(const Dictionary &entry, const std::string &sku, float price, int64_t timestamp,
                         const StoredText &source);

    STORED_GETTER(Sku, "sku", StoredText, std::nullopt, LeaveMissing);
    STORED_GETTER(Price, "price", float, 0, LeaveMissing);
    STORED_GETTER(Timestamp, "ts", int64_t, 0, LeaveMissing);
    // Where the purchase was begun.
    STORED_GETTER(Source, "source", StoredText, std::nullopt, LeaveMissing);
};

// The latest purchases, the newest first. None are kept for a player who is under age.
class PurchaseHistory final : public StateComponent {
public:
    static constexpr size_t HISTORY_LIMIT = 20;
    // The number of purchases in the averages for analytics and segments.
    static constexpr int32_t AVERAGED_PURCHASES = 10;

    PurchaseHistory() : StateComponent("purchaseHistory") {}
    void Initialize() override;
    void UpdateStateDictionary(const Dictionary &state) override { Initialize(); }

    // The context may be null.
    void TrackPurchase(const IHardPurchasableItem &item, const Norvex::IPurchaseContext *context);
    std::vector<PurchaseHistoryEntry> History() const;
    // Returns the stored list, or a new one that is not stored.
    List HistoryList() const;
    void SetHistoryList(const List &list) const { Set("history", list); }

    // The average price of the latest purchases that are not excluded, or 0 if there are none. A limit of 0 takes all
    // of them.
    float CalculateAveragePurchasePriceUsd(const std::vector<std::string> &blacklistedSKUs,
                                           const std::vector<std::string> &blacklistedSources,
                                           int32_t historyLimit) const;
    int32_t CalculateAveragePurchasePriceCents(const std::vector<std::string> &blacklistedSKUs,
                                               const std::vector<std::string> &blacklistedSources,
                                               int32_t historyLimit) const;
    float GetAveragePurchasePriceNoPiggy() const;
    void PushGlobalParameters() const;

    void DebugRemovePurchaseEntry(size_t index) const;
    void DebugClearAllPurchaseHistory() const { SetHistoryList(List()); }

private:
    float AveragePrice(int32_t historyLimit, const std::function<bool(const PurchaseHistoryEntry &)> &isExcluded) const;
};

// Keeps the times of the purchases of the last thirty days, keyed by their prices in cents.
class PricePointHistory final : public StateComponent {
public:
    static constexpr int32_t HISTORY_LIMIT_DAYS = 30;

    PricePointHistory();
    void Initialize() override { TrimHistoryAndUpdateCachedValue(); }
    void UpdateStateDictionary(const Dictionary &state) override { TrimHistoryAndUpdateCachedValue(); }

    // The price in cents. Half a cent is rounded to the even neighbour.
    static int32_t PriceToCentValue(float price);
    // The start of today in UTC.
    static int64_t ActiveDateTimestamp();
    // The start of the day 30 days ago, by the time that the servers have told. Older purchases are deleted.
    static int64_t OldestTimestamp();

    void TrackPurchase(float price);
    void TrimHistoryAndUpdateCachedValue();
    // The totals as of the last TrimHistoryAndUpdateCachedValue, with and without today.
    int32_t TotalCentValue() const { return totalCents; }
    int32_t TotalLast30DayCentValue() const { return totalCents - centsOfToday; }

private:
    // Adds purchases at this price to the totals. Skips those that are too old, and returns the times of the others.
    List Count(int32_t cents, const List &times);

    int32_t totalCents = 0;
    int32_t centsOfToday = 0;
};

}
