/*
 * Records the player's purchases in two ways and derives spending figures from them.
 * PurchaseHistory keeps a list of single purchases, newest first, and averages their prices.
 * PricePointHistory keeps a list of purchase times for each price in cents, and sums up what was
 * spent in the last days. After a change, both pass their figures on to the segmentation and to
 * analytics.
 */
#include "Game/Player/Records/PurchaseHistory.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/Player/PurchaseMathUtil.h"
#include "Game/Player/Records/PiggyBankProducts.h"
#include "Game/Player/Segmentation/StateSegmentationManager.h"
#include "Game/Store/IHardPurchasableItem.h"
#include "Game/Store/IPurchaseContext.h"

#include "ComplianceSdk/IComplianceService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/LastHeardTime.h"
#include "Foundation/Math.h"
#include "GameServices/Client.h"
#include "GameServices/analytics/Analytics.h"

namespace Tarrowby {

using namespace Norvex;

// Writes the fields into the given dictionary, which TrackPurchase then puts into the history as
// it is.
PurchaseHistoryEntry::PurchaseHistoryEntry(const Dictionary &entry, const std::string &sku, float price,
                                           int64_t timestamp, const StoredText &source)
    : PurchaseHistoryEntry(entry) {
    Set("sku", sku);
    Set("price", price);
    Set("ts", timestamp);
    WriteStored<StoredText>(dict, "source", source);
}

void PurchaseHistory::Initialize() {
    const ServiceRef<Kelvane::ComplianceSdk::IComplianceService> compliance;
    // The history is emptied before the push below, so that the averages sent for a player under
    // age are 0.
    if (compliance && compliance->ComplianceState()->UnderAge())
        SetHistoryList(List());
    PushGlobalParameters();
}

void PurchaseHistory::TrackPurchase(const IHardPurchasableItem &item, const IPurchaseContext *context) {
    // For a player under age the purchase isn't recorded, and earlier ones are deleted as well.
    if (IAgeGateService::IsKnownToBeUnderAge())
        return SetHistoryList(List());
    // A null context, or one that has no source id, gives null here, and the entry is stored
    // without a source.
    const auto *source = dynamic_cast<const IPurchaseSourceId *>(context);
    const PurchaseHistoryEntry entry(Dictionary(), item.StorekitSku(), item.Price(), DateTimeUtil::GetUnixTime(),
                                     source ? source->SourceId() : std::nullopt);
    const List history = HistoryList();
    history.Insert(0, entry.StateData());
    // The newest entry is at the front, so the oldest ones are cut from the end. The loop also
    // shortens a stored list that is several entries too long.
    while (history.Count() > HISTORY_LIMIT)
        history.RemoveAt(history.Count() - 1);
    // Has to come before the push of the parameters, which reads the averages from the stored
    // history. It is also needed because HistoryList may have returned a new list that isn't part
    // of the state.
    SetHistoryList(history);
    using Segments = StateSegmentationManager;
    Segments::Push(&Segments::AverageCentSpent, &Segments::AverageCentSpentNoPiggy);
    PushGlobalParameters();
}

std::vector<PurchaseHistoryEntry> PurchaseHistory::History() const {
    std::vector<PurchaseHistoryEntry> entries;
    for (const Value &entry : HistoryList()) {
        if (entry.IsDictionary())
            entries.emplace_back(entry.AsDictionary());
    }
    return entries;
}

// If nothing is stored, the caller gets an empty list that isn't attached to the state: changes to
// it are lost unless SetHistoryList stores it.
List PurchaseHistory::HistoryList() const {
    const List stored = GetList("history", false);
    return stored ? stored : List();
}

// The limit counts only the entries that aren't excluded. With a limit of 2 and the prices 5
// (excluded), 3, 1 and 9, newest first, the result is (3 + 1) / 2 = 2. A limit of 0 is never
// reached, so it averages the whole history. Without a matching entry the result is 0.
float PurchaseHistory::AveragePrice(int32_t historyLimit,
                                    const std::function<bool(const PurchaseHistoryEntry &)> &isExcluded) const {
    float sum = 0;
    int32_t count = 0;
    for (const PurchaseHistoryEntry &entry : History()) {
        if (isExcluded(entry))
            continue;
        sum += entry.Price();
        if (++count == historyLimit)
            break;
    }
    return count > 0 ? sum / static_cast<float>(count) : 0;
}

float PurchaseHistory::CalculateAveragePurchasePriceUsd(const std::vector<std::string> &blacklistedSKUs,
                                                        const std::vector<std::string> &blacklistedSources,
                                                        int32_t historyLimit) const {
    const auto isIn = [](const auto &names, const StoredText &name) {
        // An entry without a name is on no list. One match, by SKU or by source, is enough to
        // exclude the entry.
        return name && std::ranges::count(names, *name);
    };
    return AveragePrice(historyLimit, [&](const PurchaseHistoryEntry &entry) {
        return isIn(blacklistedSKUs, entry.Sku()) || isIn(blacklistedSources, entry.Source());
    });
}

int32_t PurchaseHistory::CalculateAveragePurchasePriceCents(const std::vector<std::string> &blacklistedSKUs,
                                                            const std::vector<std::string> &blacklistedSources,
                                                            int32_t historyLimit) const {
    return PricePointHistory::PriceToCentValue(
        CalculateAveragePurchasePriceUsd(blacklistedSKUs, blacklistedSources, historyLimit));
}

float PurchaseHistory::GetAveragePurchasePriceNoPiggy() const {
    return CalculateAveragePurchasePriceUsd(PiggyBankProducts::Skus(), PiggyBankProducts::Sources(),
                                            AVERAGED_PURCHASES);
}

void PurchaseHistory::PushGlobalParameters() const {
    Services::Client()->Analytics().PushGlobalParameter(
        {{"avgCentSpent", CalculateAveragePurchasePriceCents({}, {}, AVERAGED_PURCHASES)},
         {"avgCentSpentNoPiggy", 100 * GetAveragePurchasePriceNoPiggy()}});
}

// The index is that of the stored list, where 0 is the newest purchase.
void PurchaseHistory::DebugRemovePurchaseEntry(size_t index) const { HistoryList().RemoveAt(index); }

int32_t PricePointHistory::PriceToCentValue(float price) { return MathUtility::FloatToIntNoDecimal(price); }

PricePointHistory::PricePointHistory() : StateComponent("pricePointHistory") {
    // The totals depend on the current time, so they are counted again once the server's time is
    // known.
    ServersTime::BecameKnown().Add({this, [this](TimeSpan) { TrimHistoryAndUpdateCachedValue(); }});
}

// The integer division drops the seconds since midnight UTC: 90000 / 86400 is 1, which gives
// 86400.
static int64_t StartOfDay(int64_t seconds) { return seconds / 86400 * 86400; }
int64_t PricePointHistory::ActiveDateTimestamp() { return StartOfDay(DateTimeUtil::GetUnixTime()); }
int64_t PricePointHistory::OldestTimestamp() {
    // LastHeardTime is in milliseconds, the stored times are in seconds. As the limit starts at
    // midnight, the period covers the full number of days before today, plus today so far.
    return StartOfDay(LastHeardTime::Now() / 1000) - HISTORY_LIMIT_DAYS * 86400;
}

void PricePointHistory::TrackPurchase(float price) {
    // The price in cents is the key, so purchases at the same price share one list of times.
    GetList(ToText(PriceToCentValue(price)), true).Insert(0, TimeFormat::NowCached());
    TrimHistoryAndUpdateCachedValue();
}

void PricePointHistory::TrimHistoryAndUpdateCachedValue() {
    // Count adds to both totals, so they must start from 0 at each run, or earlier purchases would
    // be counted twice.
    totalCents = centsOfToday = 0;
    std::vector<std::string> noPrices;
    for (const auto &[key, times] : dict) {
        const std::optional<int32_t> cents = TryParse<int32_t>(key);
        if (!cents)
            noPrices.emplace_back(key);
        else if (times.IsList())
            times = Count(*cents, times.AsList());
    }
    for (const std::string &key : noPrices)
        dict.Remove(key);

    using Segments = StateSegmentationManager;
    // The pushes come after the loop, when the totals are complete.
    Segments::Push(&Segments::TotalCentsSpentD30, &Segments::TotalCentsSpentLastD30);
    Services::Client()->Analytics().PushGlobalParameter(
        {{"totalCentSpentD30", TotalCentValue()}, {"totalCentSpentLastD30", TotalLast30DayCentValue()}});
}

// Returns the times that are still recent enough and adds their price to the totals. At 499 cents,
// with one time from yesterday, one from today and one before the limit, it keeps two, and adds
// 998 to totalCents and 499 to centsOfToday.
List PricePointHistory::Count(int32_t cents, const List &times) {
    const List kept;
    for (const Value &entry : times) {
        // An entry that isn't a whole number is dropped like one that is too old.
        const std::optional<int64_t> time = entry.IsInteger() ? TryConvert<int64_t>(entry) : std::nullopt;
        if (!time || *time < OldestTimestamp())
            continue;
        kept.Add(entry);
        totalCents += cents;
        centsOfToday += *time >= ActiveDateTimestamp() ? cents : 0;
    }
    return kept;
}

}
