/*
 * Keeps the store's catalogue in two layers: definitions, which stay as they were added, and live
 * items, which carry the configuration's changes and the store's prices. Define fills both layers,
 * and each configuration entry replaces a live item with a changed copy of its definition. A
 * configuration that arrives before the items is held back until PopulateStoreItems has added
 * them. The handler at the end drives this: it loads the item assets after the app's start,
 * populates the catalogue, and fetches prices once the device's store is ready.
 */
#include "Game/Configuration/Economy/StoreConfig.h"

#include "Game/Events/CatalogueEvents.h"
#include "Game/Store/IStoreFeatures.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/Configuration/ConfigRootHandler.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Launch/RootProjectContext.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/Store/IStoreService.h"
#include "Engine/Store/StoreFrontEvents.h"
#include "Foundation/Format.h"
#include "Foundation/Json.h"

namespace Tarrowby {

using namespace Norvex;

// The default argument is evaluated where the function is called, so the log names the caller's
// place and not this helper.
static void ReportCatalogue(std::string_view message, CallSite site = std::source_location::current()) {
    Services::GetLogger<StoreConfig>().Error({message, site});
}

// Null both when no store service is registered and when it isn't initialised yet, so callers need
// a single check.
static const IStoreService *InitializedStore() {
    const IStoreService *store = Services::Container().ResolveOpt<IStoreService>();
    return store && store->Initialized() ? store : nullptr;
}

// Two decimals are always written: a price of 1.5 becomes "$1.50". This text stands until the
// device's store supplies a localized one.
static void PriceInDollars(HardStoreItem &item) { item.StorekitPrice = Format("${0:F2}", item.Price()); }

template <typename Item>
static bool FindStoreItem(const StoreConfig::Items<Item> &live, std::string_view id, std::shared_ptr<Item> &item) {
    const auto *found = live.Find(id);
    // A failed search also clears the caller's pointer, so no item from an earlier search is left
    // in it.
    item = found ? *found : nullptr;
    return found != nullptr;
}

// Puts a copy of the item's definition, with the entry's changes, on sale in place of the current item. Returns null
// for an id that is not defined.
template <typename Item>
static Item *OverrideStoreItem(const ConfigMap<Item> &definitions, StoreConfig::Items<Item> &live,
                               std::string_view idKey, const Value &entry) {
    std::string id;
    ConfigReader(entry).ReadRequired(idKey, id);
    const Item *definition = definitions.Find(id);
    if (!definition)
        return nullptr;
    // The copy is made from the definition and not from the live item, which is what drops earlier
    // changes. If a definition costs 100 and one configuration sets 90, a later entry for the item
    // without a cost brings back 100. Code that still holds the old object keeps it unchanged.
    Item &item = *(live[id] = definition->Clone());
    item.FromObject(entry);
    return &item;
}

bool StoreConfig::TryGetItem(std::string_view id, std::shared_ptr<HardStoreItem> &item) const {
    return FindStoreItem(hardStoreItemsDictionary, id, item);
}

bool StoreConfig::TryGetItem(std::string_view id, std::shared_ptr<SoftStoreItem> &item) const {
    return FindStoreItem(softStoreItemsDictionary, id, item);
}

void StoreConfig::SetSkus(std::vector<std::string> skus, std::vector<std::string> subscriptionSkus) {
    Skus = std::move(skus);
    SubscriptionSkus = std::move(subscriptionSkus);
}

// Adds the item to both layers, or to neither if its id is taken. The definition gets its dollar
// text before it is cloned, so the live item starts with a price to show.
bool StoreConfig::Define(const HardStoreItem &item) {
    if (hardStoreItemsDefinitions.contains(item.ProductId))
        return false;
    HardStoreItem &definition = hardStoreItemsDefinitions[item.ProductId] = item;
    PriceInDollars(definition);
    hardStoreItemsDictionary[item.ProductId] = definition.Clone();
    return true;
}

// Soft items have maps of their own, so an id may be used by both a hard and a soft item.
bool StoreConfig::Define(const SoftStoreItem &item) {
    if (softStoreItemsDefinitions.contains(item.ProductId))
        return false;
    softStoreItemsDefinitions[item.ProductId] = item;
    softStoreItemsDictionary[item.ProductId] = item.Clone();
    return true;
}

void StoreConfig::PopulateStoreItems(const std::vector<Ref<ScriptablePurchasableItem>> &storeItems) {
    for (const Ref<ScriptablePurchasableItem> &asset : storeItems) {
        // A missing asset, or one with another kind of item, gives two null casts and is passed
        // over without an error. item is therefore not null where the error is reported.
        const IPurchasableItem *item = asset ? &asset->Data() : nullptr;
        const auto *hard = dynamic_cast<const HardStoreItem *>(item);
        const auto *soft = dynamic_cast<const SoftStoreItem *>(item);
        if ((hard && !Define(*hard)) || (soft && !Define(*soft)))
            ReportCatalogue(Format("StoreConfig {0} already exists in {1} item dictionary, name: {2}", item->ProductId,
                                   hard ? "hard" : "soft", asset->Name()));
    }
    // Must be set before FromObject is called, which would otherwise put the configuration aside
    // again. The exchange empties storeConfigObject, so the held value is applied just once.
    populatedStoreItems = true;
    FromObject(std::exchange(storeConfigObject, Value()));
}

// A campaign sends its items again and again, so only a known id with another product is an error.
void StoreConfig::AddNewHardStoreItems(const std::vector<HardStoreItem> &items) {
    for (const HardStoreItem &item : items) {
        // When Define returns false the id is known to exist, so the lookup with [] can't insert
        // an empty definition. The same holds for soft items below.
        if (!Define(item) && hardStoreItemsDefinitions[item.ProductId].storekitSku != item.storekitSku)
            ReportCatalogue("StoreConfig AddNewHardStoreItems " + item.ProductId +
                            " already exists in hard item definitions dict, cannot add");
    }
    // Done once for the whole list, since new items carry only their dollar text. It also runs if
    // no item was new.
    UpdatePricesFromStoreService();
}

void StoreConfig::AddNewSoftStoreItems(const std::vector<SoftStoreItem> &items) {
    for (const SoftStoreItem &item : items) {
        // The cost takes the place of the product as the mark of a real conflict. No price update
        // follows, as soft items aren't priced by the device's store.
        if (!Define(item) && softStoreItemsDefinitions[item.ProductId].Cost != item.Cost)
            ReportCatalogue("StoreConfig AddNewSoftStoreItems " + item.ProductId +
                            " already exists in soft item definitions dict, cannot add");
    }
}

// Writes to the live items alone. An item that the configuration replaces later is back at its
// dollar price, and this has to run again.
void StoreConfig::UpdatePricesFromStoreService() {
    const IStoreService *store = InitializedStore();
    if (!store)
        return;
    for (const auto &[id, item] : hardStoreItemsDictionary) {
        // Where the store knows no price for the product, the text that the item already has
        // stays.
        if (std::string price = store->GetLocalizedPriceStringForSKU(item->storekitSku); !price.empty())
            item->StorekitPrice = std::move(price);
    }
    // Sent after each pass over a ready store, even if no price differs. Without a ready store
    // there is no event.
    Services::Event()->Dispatch<HardStoreItemPricesUpdatedEvent>();
}

void StoreConfig::ParseHardItem(const Value &entry) {
    // The entry may have changed the price, so the text is made again from the result. An id
    // without a definition is skipped silently. Called directly, this leaves the dollar price
    // until the next UpdatePricesFromStoreService.
    if (HardStoreItem *item = OverrideStoreItem(hardStoreItemsDefinitions, hardStoreItemsDictionary, "sku", entry))
        PriceInDollars(*item);
}

void StoreConfig::ParseSoftItem(const Value &entry) {
    OverrideStoreItem(softStoreItemsDefinitions, softStoreItemsDictionary, "itemID", entry);
}

void StoreConfig::FromObject(const Value &value) {
    const ConfigReader reader(value);
    if (!reader)
        return;
    // Only the latest configuration is kept while the items are missing. Earlier ones are
    // overwritten unread, and none is applied in part.
    if (!populatedStoreItems) {
        storeConfigObject = value;
        return;
    }
    reader.Read("iapDisabledPopupEnabled", iapDisabledPopupEnabled);
    bool isAnyHard = false;
    // The names of the entries play no role; the key inside decides. An entry with both "sku" and
    // "itemID" is treated as a hard item. Plain values such as iapDisabledPopupEnabled are no
    // sections and pass without an error.
    for (const auto &[name, entry] : value.AsDictionary()) {
        const ConfigReader item = reader.Section(name);
        if (item.Find("sku")) {
            ParseHardItem(entry);
            isAnyHard = true;
        } else if (item.Find("itemID")) {
            ParseSoftItem(entry);
        } else if (item) {
            ReportCatalogue("StoreConfig.FromObject " + Json::Stringify(Json::WithSortedKeys(entry)) +
                            " does not have sku nor itemID!");
        }
    }
    // One update after the loop restores the store's prices for all replaced items. A
    // configuration with soft items alone sends no price event.
    if (isAnyHard)
        UpdatePricesFromStoreService();
}

void StoreConfig::Describe(TypeDescription<StoreConfig> type) { type.Mark(ConfigRootAttribute{"store"}); }
DESCRIBED_TYPE(StoreConfig, "Tarrowby.StoreConfig")

// Loads the items once the app is initialised, and takes their prices from the device's store once that is ready.
class StoreConfigHandler final : public ConfigRootHandler<StoreConfig> {
public:
    static constexpr const char *STORE_ITEM_BUNDLE = "economy/storeitem";

    void Initialize(const Dictionary &config) override {
        ConfigRootHandler::Initialize(config);
        Data()->SetSkus(skus, subscriptionSkus);
        RootProjectContext::OnAppInitialized().Add(Delegate(this, &StoreConfigHandler::OnAppInitialized));
    }

    static void Describe(TypeDescription<StoreConfigHandler> type) {
        type.Base<ConfigRootHandler<StoreConfig>>()
            .Fields<&StoreConfigHandler::skus, &StoreConfigHandler::subscriptionSkus>();
    }

private:
    void OnAppInitialized() {
        // Removed first, so that the assets are loaded only once even if the event is raised
        // again.
        RootProjectContext::OnAppInitialized().Remove(Delegate(this, &StoreConfigHandler::OnAppInitialized));
        Services::Asset()
            ->LoadAllAssetsInBundle<ScriptablePurchasableItem>(STORE_ITEM_BUNDLE)
            ->WithValue(Delegate(this, &StoreConfigHandler::OnItemsLoaded));
    }
    void OnItemsLoaded(const std::vector<Ref<ScriptablePurchasableItem>> &items) {
        // With no items there is nothing to sell: the configuration stays on hold and
        // StoreItemsLoaded is not sent.
        if (items.empty())
            return;
        // Adds the items, then reads the configuration that has waited for them. If that fails, the store still loads.
        try {
            // What remains after an error depends on where it occurred. While items are being
            // added, the configuration stays on hold; while it is being applied, it has already
            // been taken out and isn't applied again from here.
            Data()->PopulateStoreItems(items);
        } catch (const Error &) {
            CaughtExceptionLogger::Error<StoreConfigHandler>();
        }
        Services::Event()->Dispatch<StoreItemsLoaded>();
        // A store that is ready may have sent its event before the items were loaded, so waiting
        // for the next one could last forever.
        if (InitializedStore())
            OnStoreInitialized();
        else
            Services::Event()->OnNextDispatch<StoreInitializedEvent>(this, &StoreConfigHandler::OnStoreInitialized);
    }
    void OnStoreInitialized() {
        // Prices come before the event, so its listeners find the store's prices in the items.
        Data()->UpdatePricesFromStoreService();
        Services::Event()->Dispatch<StoreConfigInitializedFromStore>();
    }

    std::vector<std::string> skus;
    std::vector<std::string> subscriptionSkus;
};
DESCRIBED_TYPE(StoreConfigHandler, "Tarrowby.StoreConfigHandler")

}
