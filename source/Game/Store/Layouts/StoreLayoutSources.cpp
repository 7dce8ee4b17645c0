/*
 * Turns configuration values into stores, sections and products, and hands them to whoever looks
 * for a store. One source gathers layouts from all updates in a member and answers from that at
 * once. The other asks the campaigns for a list of products at each search and uses the list kept
 * from the configuration if nothing usable comes back. Both subscribe to their config in the
 * constructor and then run the handler themselves. What a callback receives are references into
 * these containers, so it has to copy what it wants to keep.
 */
#include "Game/Store/Layouts/StoreLayoutSources.h"

#include "Game/Campaigns/ICRMv3Manager.h"
#include "Game/Campaigns/IStorefrontCampaigns.h"
#include "Game/Store/StoreLayoutConfigs.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Json.h"

namespace Tarrowby {

using namespace Norvex;

void StoreDefinition::FromObject(const Value &value) {
    ConfigReader(value).Read("storeName", storeName).Read("showsOffers", showsOffers).Read("content", content);
}

// Catches errors, so that the other layouts are read all the same.
static bool TryReadLayout(const Value &layout, const std::function<void()> &read) {
    try {
        read();
        return true;
    } catch (const std::exception &) {
        // Has to be logged inside the catch block, since the current exception is gone after it.
        Services::GetLogger<IStoreLayoutSource>().Error(
            std::current_exception(), "A layout of the store can't be read: {0}", Json::Stringify(layout));
        return false;
    }
}

// Lower numbers come first: priorities 20, 10, 10 run as second, third, first entry. The list
// holds pointers to the keys of the content, so the action must not remove entries from it.
void StoreLayouts::ForEach(const StoreContent &content, Delegate<void(const std::string &id)> action) {
    std::vector<std::pair<int32_t, const std::string *>> order;
    for (const auto &[id, entry] : content) {
        if (entry.Enabled)
            order.emplace_back(entry.Priority, &id);
    }
    // Compares the priority alone. Comparing whole pairs would order equal priorities by the
    // addresses of their ids.
    std::ranges::stable_sort(order, {}, [](const auto &entry) { return entry.first; });
    for (const auto &[priority, id] : order)
        action(*id);
}

// --- Configuration root "storeLayout" ---

StoreLayoutAssetBundleAndConfigHelper::StoreLayoutAssetBundleAndConfigHelper(StoreLayoutConfig *config)
    : config(config) {
    if (!config)
        return;
    config->ConfigUpdated.Add(Delegate(this, &StoreLayoutAssetBundleAndConfigHelper::OnConfigUpdated));
    // The event only tells of later updates, so what the config already holds is read here.
    OnConfigUpdated();
}

// Adds to the layouts of earlier updates instead of starting afresh, so an update needs to bring
// only what changes. Objects that aren't dictionaries count as empty.
void StoreLayoutAssetBundleAndConfigHelper::OnConfigUpdated() {
    for (const Value &object : config->GetConfigObjects()) {
        for (const auto &[name, layout] : object.IsDictionary() ? object.AsDictionary() : Dictionary())
            TryReadLayout(layout, [&] { Apply(layout); });
    }
    // The layouts are kept in the member now, so the raw objects are no longer needed.
    config->ClearConfigObjects();
}

// A layout replaces an earlier one with the same id.
void StoreLayoutAssetBundleAndConfigHelper::Apply(const Value &layout) {
    const ConfigReader reader(layout);
    std::string type;
    reader.Read("layoutType", type);
    if (type == "storeDefinition") {
        const auto store = ConfigReader::To<StoreDefinition>(layout);
        // Stored only after the whole layout was read. If reading throws, the earlier store with
        // this name stays.
        layouts.definitions[store.storeName] = store;
    } else if (type == "storeSectionLayout") {
        const auto section = std::make_shared<StoreSectionLayout>();
        section->FromObject(layout);
        // Puts a new object in place of the old one, so whoever still holds the old section keeps
        // it unchanged.
        layouts.sections[section->ID] = section;
    } else if (type == "storeProductLayout") {
        const auto product = std::make_shared<StoreProductLayout>();
        product->FromObject(layout);
        layouts.products[product->productLayoutId] = product;
    } else {
        // Unknown types are only logged, so the remaining layouts are still applied.
        Services::GetLogger<StoreLayoutAssetBundleAndConfigHelper>().Error(
            "A layout of the store has no known type: {0}", Json::Stringify(layout));
    }
}

std::string StoreLayoutAssetBundleAndConfigHelper::DefaultStore() const {
    return layouts.definitions.empty() ? std::string() : layouts.definitions.begin()->first;
}

void StoreLayoutAssetBundleAndConfigHelper::FindStore(const std::string &id, Callback callback) {
    // Answers before returning. The pointer leads into the member, which the next update may
    // change.
    callback(layouts, layouts.definitions.Find(id));
}

// --- From campaigns ---

DynamicStorefrontAndCRMHelper::DynamicStorefrontAndCRMHelper(DynamicStorefrontConfig *config) : config(config) {
    if (!config)
        return;
    config->ConfigUpdated.Add(Delegate(this, &DynamicStorefrontAndCRMHelper::OnConfigUpdated));
    OnConfigUpdated();
}

// Replaces the whole fallback, so products missing from the new list are gone, unlike with the
// other source.
void DynamicStorefrontAndCRMHelper::OnConfigUpdated() { fallback = Read(config->FallbackConfigObject); }

// Makes one store out of a list of products. The store exists even if the list is empty or no list
// at all, so callers look at the products to see whether there is anything to show.
StoreLayouts DynamicStorefrontAndCRMHelper::Read(const Value &products) {
    StoreLayouts layouts;
    StoreDefinition &store = layouts.definitions[std::string(FALLBACK)];
    store.storeName = FALLBACK;
    store.showsOffers = true;
    for (const Value &object : products.IsList() ? products.AsList() : List()) {
        const auto product = std::make_shared<StoreProductLayout>();
        // The product is checked only after it was read without an error. Either failure skips
        // just this entry.
        if (!TryReadLayout(object, [&] { product->FromObject(object); }) || !product->IsValid())
            continue;
        // The number of products accepted so far becomes the priority. With distinct ids they get
        // 0, 1, 2 and so on, which keeps the order of the list, and a skipped entry leaves no gap.
        store.content[product->productLayoutId] = {.Enabled = true, .Priority = int32_t(store.content.size())};
        layouts.products[product->productLayoutId] = product;
    }
    return layouts;
}

void DynamicStorefrontAndCRMHelper::FindStore(const std::string &, Callback callback) {
    const auto answer = [this, callback = std::move(callback)](const Value &definition) {
        const StoreLayouts own = definition.IsNull() ? StoreLayouts() : Read(definition);
        // A campaign whose products are all unreadable or invalid is treated like no campaign. The
        // layouts read here live only until the callback returns.
        const StoreLayouts &layouts = own.products.empty() ? fallback : own;
        callback(layouts, layouts.definitions.Find(FALLBACK));
    };
    // Null both if there is no manager and if the manager doesn't offer storefronts. Either way
    // the fallback is the answer.
    const auto campaigns = dynamic_cast<IStorefrontCampaigns *>(Services::Container().ResolveOpt<ICRMv3Manager>());
    if (campaigns)
        campaigns->FindStorefront({this, answer});
    else
        answer({});
}

}
