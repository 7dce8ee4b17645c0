/*
 * Builds debug pages and canvas tools that inspect and change prices, the out-of-coins offer, the
 * purchase history and the store's test switches. Each tool's body runs to lay out its rows; the
 * callbacks given to the rows run later, so what they share is captured by copy or held in a
 * shared pointer. Rows that depend on another control carry a name, and that control lists the
 * name under refreshes.
 */
#include "Game/Configuration/Constants/Currencies.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Events/TrackedEvents.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/Records/PurchaseHistory.h"
#include "Game/Player/Stats.h"
#include "Game/Store/CurrencyLocalizationService.h"
#include "Game/Store/IPurchaseService.h"
#include "Game/Store/OutOfCoins/OutOfCoinsService.h"
#include "Game/Store/Simulation/SimulationStoreService.h"
#include "Game/Store/WebPayments/IPaymentLinksService.h"
#include "Game/UI/DebugTools/AbstractDebugMenuWidget.h"

#include "Engine/Store/IStoreService.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Culture.h"

#include <cmath>

// Debug tools for prices, purchases and offers.
namespace Tarrowby {

using namespace Norvex;

// --- The same prices in another country ---

// A text such as "United Kingdom - (GB)".
static std::string RegionLabel(const std::string &code) {
    // The code is part of the label, so two regions whose names are both unknown still get
    // different labels. The country choice relies on that when it turns a label back into a code.
    return Format("{0} - ({1})", RegionName(code).value_or("Unknown"), code.empty() ? "null" : code);
}

// Changes only the prices that are shown: the device's store charges its own prices.
static void OverrideHardStoreItemPriceStrings(const CurrencyLocalizationService &currency) {
    std::vector<std::shared_ptr<HardStoreItem>> items;
    // Without a catalogue the list stays empty and nothing is changed.
    if (const auto *catalogue = FindFeature<IStoreItemProvider>())
        catalogue->TryGetItems(items);
    // The text is worked out from the dollar price, not from the text already there, so applying
    // the overrides twice doesn't convert twice.
    for (const std::shared_ptr<HardStoreItem> &item : items)
        item->StorekitPrice = currency.LocaleCurrencyFormatter(item->Price());
}

// Editing the rate or the country only stores it in the service. The price texts of the items
// follow when one of the two buttons at the end is pressed.
MENU_TOOL(CurrencyLocalizationWidget, "Store/CurrencyLocalization") {
    using Currency = CurrencyLocalizationService;
    page.Text("This widget allows you to view your storekit's real currency country as well as the exchange rate from "
              "US dollars. You can also override both of those values below and then click the apply button to apply "
              "those overrides to the hard store items, which will only affect their visual price (not their actual "
              "price when buying).");
    const auto currency = page.First<Currency>();
    currency.Text("Real USD Exchange Rate: {0}",
                  [](const Currency &real) { return std::round(real.DebugExchangeRate() * 100) / 100; });
    currency.Text("Real Country: {0}", [](const Currency &real) { return RegionLabel(real.DebugCountry()); });
    currency.Number("Override USD Exchange Rate: ", &Currency::OverrideExchangeRate, &Currency::SetOverrideExchangeRate,
                    {.counts = EditCounts::AtEveryKey, .limit = 1000});

    // Maps each label to its code and, through CultureLess, keeps the labels sorted for the list.
    std::map<std::string, std::string, CultureLess> codes;
    for (const std::string &code : Regions())
        codes[RegionLabel(code)] = code;
    // The current country may be missing from Regions(), and the choice needs an entry for it. If
    // it is there already, the same label is written again and no duplicate arises.
    if (const Currency *now = currency.Get())
        codes[RegionLabel(now->OverrideCountry())] = now->OverrideCountry();
    std::vector<std::string> labels;
    for (const auto &[label, code] : codes)
        labels.push_back(label);
    // The setter takes its own copy of the map, because the local one is gone by the time a
    // country is chosen. The labels come from that same map, so at() finds each of them.
    currency.Choice(
        "Override Country: ", labels, [](const Currency &shown) { return RegionLabel(shown.OverrideCountry()); },
        [codes](Currency &shown, const std::string &label) { shown.SetOverrideCountry(codes.at(label)); });

    currency.Button("Reset Overrides",
                    [](Currency &shown) {
                        // The reset must come first, since the price texts are made from the
                        // override values. The page is then rebuilt to show the restored rate and
                        // country.
                        shown.ResetCurrencyValues();
                        OverrideHardStoreItemPriceStrings(shown);
                    },
                    {.then = AfterEdit::Rebuild});
    currency.Button("Apply Overrides", &OverrideHardStoreItemPriceStrings);
}

// --- The offer to a player who can't pay with his coins ---

static std::string RewardText(const RewardModel *reward) {
    // Without a reward both values are left blank, but the words "key:" and "quantity:" remain.
    return Format("key: {0} quantity: {1}", reward ? reward->Key : "", reward ? ToText(reward->Quantity) : "");
}

MENU_TOOL(OutOfCoinsWidget, "OutOfCoins") {
    using Offers = OutOfCoinsService;
    using Set = Offers::OutOfCoinsBundleSet;
    using Bundle = Offers::OutOfCoinsBundleData;
    page.Of<ICurrency>([] {
            const auto *inventory = FindFeature<Inventory>();
            return inventory ? inventory->GetCurrency(Store::Currencies::COINS) : nullptr;
        })
        .Number("Current Coins Balance", &ICurrency::Quantity, &ICurrency::SetQuantity, {.from = 0});
    // The cast gives null if the service is missing or is another implementation of the interface.
    // The debug overrides belong to the concrete class, so the interface alone wouldn't do.
    const auto offers = page.Of<Offers>([] { return dynamic_cast<Offers *>(FindFeature<IOutOfCoinsService>()); });
    offers.Number("Current Atv as Int", &Offers::GetAverageTransactionValueInt, &Offers::SetDebugOverrideAtv,
                  {.name = "atv", .from = 0});
    offers.Number("Current Dslp as Int", &Offers::GetDaysSinceLastPurchaseRoundedUp, &Offers::SetDebugOverrideDslp,
                  {.name = "dslp", .from = 0});
    // Both number rows show values that the reset changes, so they are refreshed by name.
    offers.Button("Reset current atv and dslp", &Offers::ResetDebugOverrides, {.refreshes = {"atv", "dslp"}});

    // Shared by the button that fills it and the rows that read it, and kept alive by their
    // callbacks after this body has returned. It is empty until a set has been generated.
    const auto made = std::make_shared<std::optional<Set>>();
    offers.Button("Generate All Bundle Data",
                  [made](const Offers &service) {
                      // If no set can be made, the previous one stays on show.
                      if (std::optional<Set> set = service.TryGenerateOutOfCoinsBundleSet())
                          *made = std::move(set);
                  },
                  {.refreshes = {"bundle"}});
    // Adds one row that reads a field of one bundle. The pointer to member picks the bundle within
    // whichever set is current when the row is drawn, so the rows needn't be built again after a
    // new set. The page is captured by reference because add is called only within this body; the
    // inner callback runs later and copies what it needs.
    const auto add = [&page, made](const std::string &label, Bundle Set::*bundle, std::string (*read)(const Bundle &)) {
        page.Text(label + ": {0}", [=] { return *made ? read((**made).*bundle) : "empty"; }, {.name = "bundle"});
    };
    // Three bundles with three rows each give nine rows, all named "bundle", so a single refresh
    // reaches them all.
    for (const auto &[name, bundle] : {std::pair<std::string, Bundle Set::*>("Anchor Bundle", &Set::AnchorBundleData),
                                       {"Dynamic Bundle 2", &Set::DynamicBundle2Data},
                                       {"Dynamic Bundle 3", &Set::DynamicBundle3Data}}) {
        add(name + " StorekitSku", bundle, [](const Bundle &data) { return data.StorekitSku; });
        add(name + " Reward", bundle, [](const Bundle &data) { return RewardText(&data.RewardModel); });
        // The bonus is optional; without one, RewardText gets null.
        add(name + " BonusReward", bundle,
            [](const Bundle &data) { return RewardText(data.BonusRewardModel ? &*data.BonusRewardModel : nullptr); });
    }
}

// --- What the player has paid ---

MENU_TOOL(PayerStatsWidget, "Store/Payer") {
    page.First<Stats>().Choice(
        "Payer Type", [](const Stats &stats) { return stats.Purchase().PayerType(); },
        [](const Stats &stats, PayerType type) { stats.Purchase().SetPayerType(type); }, {.name = "payerTypeDD"});
}

// Draws the table of purchases, one row for each entry, or a single line if there are none.
// PurchaseHistoryWidget adds it as a part with a name, so that the buttons can have it drawn
// again.
static void ListPurchases(const DebugFormOf<PurchaseHistory> &rows) {
    // A missing history is treated like an empty one.
    const auto purchases = rows.Get() ? rows.Get()->History() : std::vector<PurchaseHistoryEntry>();
    if (purchases.empty())
        return void(rows.Text("No purchase history found."));
    const auto titles = rows.Row();
    for (const char *title : {"Remove", "Price", "SKU", "Time since purchase"})
        titles.Title(title);
    // Read once, so that all rows are measured from the same moment.
    const int64_t now = DateTimeUtil::GetUnixTime();
    for (size_t i = 0; i < purchases.size(); ++i) {
        const int64_t time = purchases[i].Timestamp();
        const auto row = rows.Row();
        // The button remembers a position, not the entry. Once entry 0 is removed, the former
        // entry 1 has position 0, so the table must be drawn again before another removal, or the
        // wrong entry would go. The average changes as well.
        row.Button("Remove", [i](const PurchaseHistory &history) { history.DebugRemovePurchaseEntry(i); },
                   {.refreshes = {"purchaseAverage", "purchaseHistoryRoot"}});
        row.Text(Format("${0:F}", purchases[i].Price()));
        row.Text(purchases[i].Sku().value_or(""));
        // A time below 1 means that none was recorded; it shows as zero seconds instead of the
        // whole span since 1970.
        row.Text(TimeFormat::SecondsToStandardizedHumanReadable(time < 1 ? 0 : now - time));
    }
}

MENU_TOOL(PurchaseHistoryWidget, "PurchaseHistory") {
    constexpr double secondsPerDay = 86400;
    page.Text("Days since purchase is stored separately from the history because it was implemented much earlier.");
    page.First<Stats>().Number(
        "Days since purchase",
        [](const Stats &stats) {
            // Rounded to a tenth of a day: 100000 seconds are about 1.157 days, which becomes
            // 11.57, then 12, then 1.2.
            const int64_t seconds = DateTimeUtil::GetUnixTime() - stats.Purchase().LastPurchaseAt();
            return std::nearbyint(double(seconds) / secondsPerDay * 10) / 10;
        },
        [](const Stats &stats, double days) {
            // The reverse of the reading above: 1.5 days put the purchase 129600 seconds before
            // now. Negative days give a time in the future. The product is widened to 64 bits
            // because a million days, the limit below, are 86.4 billion seconds.
            stats.Purchase().SetLastPurchaseAt(DateTimeUtil::GetUnixTime() - int64_t(std::floor(days * secondsPerDay)));
        },
        {.from = -1e6, .to = 1e6, .counts = EditCounts::AtEveryKey});
    page.Text(Format("History limit is {0} (non-configurable)", PurchaseHistory::HISTORY_LIMIT));
    const auto history = page.First<PurchaseHistory>();
    history.Text("Average purchase price: ${0}",
                 [](const PurchaseHistory &all) { return all.CalculateAveragePurchasePriceUsd({}, {}, 0); },
                 {.name = "purchaseAverage"});
    // Empties what both the average and the table show, so both are refreshed.
    history.Button("Clear all history", &PurchaseHistory::DebugClearAllPurchaseHistory,
                   {.refreshes = {"purchaseAverage", "purchaseHistoryRoot"}});
    history.Part(&ListPurchases, "purchaseHistoryRoot");
}

// --- Testing purchases ---

MENU_TOOL(PaymentLinksDebugWidget, "Store/Payment Links") {
    page.First<IPaymentLinksService>().Switch("Use Payment Links", &IPaymentLinksService::UsePaymentLinks,
                                              &IPaymentLinksService::SetUsePaymentLinks);
}

template <typename T>
static T *FindStore() {
    // Null if there is no store service or if it is of another kind than T.
    return dynamic_cast<T *>(FindFeature<IStoreService>());
}

MENU_TOOL(SimulationStoreServiceConfig, "Store/SimulationStoreServiceConfig") {
    using Simulation = SimulationStoreService;
    // The three buttons need methods that only the simulated store has, hence the search by
    // concrete type.
    const auto store = page.Of<Simulation>(&FindStore<Simulation>);
    store.Button("ResetSimulationStorekitConfig", &Simulation::ResetSimulationStorekitConfig);
    store.Button("SetupForPurchaseFail", &Simulation::SetupForPurchaseFail);
    store.Button("SetupForConsumeFail", &Simulation::SetupForConsumeFail);
}

MENU_TOOL(StorePurchaseConfigWidget, "Store") {
    const auto store = page.First<IStoreService>();
    // Both switches can be used only where CAN_FAKE_PURCHASES is true.
    const auto isHeeded = [] { return IStoreService::CAN_FAKE_PURCHASES; };
    store.Switch("Purchases without the store", &IStoreService::AllowFakePurchasesOnDebugBuilds,
                 &IStoreService::SetAllowFakePurchasesOnDebugBuilds, {.name = "fakePurchaseCB", .usable = isHeeded});
    store.Switch("Fail purchases when they are granted", &IStoreService::FakePurchaseFulfillmentExceptionOnDebugBuilds,
                 &IStoreService::SetFakePurchaseFulfillmentExceptionOnDebugBuilds,
                 {.name = "purchaseConfirmationCB", .usable = isHeeded});

    // True from a press of the button below until the next StoreInitializedEvent. It is shared
    // because the event handler and the button both outlive this body.
    const auto isAwaited = std::make_shared<bool>(false);
    page.On<StoreInitializedEvent>(Action([page, isAwaited] {
        // Reads and clears the flag in one step, so each awaited event brings up one message, and
        // an initialization that wasn't requested here brings up none.
        if (std::exchange(*isAwaited, false))
            page.ShowModal("Store Reinitialized", "The store has been reinitialized.");
    }));
    page.Button("ReinitializeStore (StorekitManager)", [page, isAwaited] {
        // Looked up at the press, not when the page is built. With another kind of store the flag
        // stays false and only the explanation appears.
        auto *const manager = FindStore<StorekitManager>();
        if (!manager)
            return page.ShowModal("StorekitManager only", "The store is not a StorekitManager. Reinitialization is "
                                                          "only available for StorekitManager.");
        *isAwaited = true;
        // The flag is set before this call, so the event is recognized even if it is sent while
        // the call is still running.
        manager->ReinitializeStore();
    });
}

// --- Canvas tools ---

CANVAS_TOOL(PurchasableUiSeenDebugWidget) {
    // Starts at zero when the tool is built, so events from before that aren't counted.
    const auto counter = std::make_shared<int32_t>(0);
    const DebugRow label = page.Text("Purchasable Ui Seen This Session: {0}", [counter] { return *counter; });
    // The count must rise before the refresh, because the row reads the counter when it is
    // redrawn.
    page.On<PurchasableUiSeenEvent>(Action([counter, label] {
        ++*counter;
        label.Refresh();
    }));
}

// Works on the same setting of the store service as the second switch of the "Store" page.
CANVAS_TOOL(StoreDisableConsumptionDebugWidget) {
    page.First<IStoreService>().Switch("Fail purchases when they are granted",
                                       &IStoreService::FakePurchaseFulfillmentExceptionOnDebugBuilds,
                                       &IStoreService::SetFakePurchaseFulfillmentExceptionOnDebugBuilds,
                                       {.usable = [] { return IStoreService::CAN_FAKE_PURCHASES; }});
}

// The counterpart of the first switch of the "Store" page, with the same condition for its use.
CANVAS_TOOL(StoreFakePurchaseDebugWidget) {
    page.First<IStoreService>().Switch("Purchases without the store", &IStoreService::AllowFakePurchasesOnDebugBuilds,
                                       &IStoreService::SetAllowFakePurchasesOnDebugBuilds,
                                       {.usable = [] { return IStoreService::CAN_FAKE_PURCHASES; }});
}

}
