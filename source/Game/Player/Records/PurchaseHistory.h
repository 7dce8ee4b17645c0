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

// The latest ones, the newest first. None are kept of a player who is under age.
class PurchaseHistory final : public StateComponent {
public:
    static constexpr size_t HISTORY_LIMIT = 20;
    // How many of them analytics and segments take the average of.
    static constexpr int32_t AVERAGED_PURCHASES = 10;

    PurchaseHistory() : StateComponent("purchaseHistory") {}
    void Initialize() override;
    void UpdateStateDictionary(const Dictionary &state) override { Initialize(); }

    // The context may be none.
    void TrackPurchase(const IHardPurchasableItem &item, const Norvex::IPurchaseContext *context);
    std::vector<PurchaseHistoryEntry> History() const;
    // A new one, which is not stored, where there is none.
    List HistoryList() const;
    void SetHistoryList(const List &list) const { Set("history", list); }

    // Of the latest that are not excluded; with a limit of 0, of all. 0 without any.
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

// The times of the last thirty days' purchases, under their prices in cents.
class PricePointHistory final : public StateComponent {
public:
    static constexpr int32_t HISTORY_LIMIT_DAYS = 30;

    PricePointHistory();
    void Initialize() override { TrimHistoryAndUpdateCachedValue(); }
    void UpdateStateDictionary(const Dictionary &state) override { TrimHistoryAndUpdateCachedValue(); }

    // Half a cent goes to the even neighbour.
    static int32_t PriceToCentValue(float price);
    // The start of today in UTC.
    static int64_t ActiveDateTimestamp();
    // That of the thirtieth day before, as far as the servers have told the time: what is older is deleted.
    static int64_t OldestTimestamp();

    void TrackPurchase(float price);
    void TrimHistoryAndUpdateCachedValue();
    // As of the last trimming: with today, and without it.
    int32_t TotalCentValue() const { return totalCents; }
    int32_t TotalLast30DayCentValue() const { return totalCents - centsOfToday; }

private:
    // What remains of the times.
    List Count(int32_t cents, const List &times);

    int32_t totalCents = 0;
    int32_t centsOfToday = 0;
};

}
