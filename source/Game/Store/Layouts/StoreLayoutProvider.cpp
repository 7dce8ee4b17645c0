/*
 * Builds the list of products and headings that a store shows, and looks up the definitions and
 * templates by which they are drawn. A request first picks a layout source, which hands its
 * layouts and the wanted store to a callback. There a short-lived Shelves walks through the
 * store's content, asks IsOffered about each product and collects those that pass, and the result
 * goes to the caller through a future. IsOffered in turn relies on the same definition lookup that
 * is open to callers, so the lists in Config affect both what is shown and how.
 */
#include "Game/Store/Layouts/StoreLayoutProvider.h"

#include "Game/Campaigns/ICRMv3Manager.h"
#include "Game/Campaigns/IStorefrontCampaigns.h"
#include "Game/Configuration/Economy/OffersConfig.h"
#include "Game/Store/Layouts/StoreLayoutSources.h"
#include "Game/Store/StoreItemTypes.h"
#include "Game/Store/StoreLayoutConfigs.h"
#include "Game/UI/Validators/ValidatorRules.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// Makes one source for each value of StoreLayoutDataSource that it knows. Their configurations are
// looked up here, once; SourceOf finds nothing for other values.
StoreLayoutProvider::StoreLayoutProvider(const Config &config) : config(config) {
    using enum StoreLayoutDataSource;
    sources[STORE_LAYOUT_ASSET_BUNDLE_AND_CONFIG] =
        std::make_unique<StoreLayoutAssetBundleAndConfigHelper>(FindConfig<StoreLayoutConfig>());
    sources[DYNAMIC_STOREFRONT_AND_CRM] =
        std::make_unique<DynamicStorefrontAndCRMHelper>(FindConfig<DynamicStorefrontConfig>());
}

StoreLayoutProvider::~StoreLayoutProvider() { EndLife(); }

// --- Stores ---

// Puts together the layouts of one store.
class StoreLayoutProvider::Shelves {
public:
    // Keeps references to the provider and the layouts, so it must not outlive the callback that
    // receives the layouts. The visit is held by a shared pointer and may be null.
    Shelves(const StoreLayoutProvider &provider, const StoreLayouts &layouts,
            const std::shared_ptr<IStoreContext> &storeContext)
        : provider(provider), layouts(layouts), storeContext(storeContext) {}

    // The template sale and the offers go above the store's own content, whatever priorities that
    // content has. Call it once per object, since it gives the collected list away.
    Layouts Fill(const StoreDefinition &store) {
        if (store.showsOffers) {
            AddTemplateSale();
            AddOffers();
        }
        StoreLayouts::ForEach(store.content, [this](const std::string &id) {
            // Sections are tried first: an id that names both a section and a product is shown as
            // the section.
            const auto section = layouts.sections.find(id);
            if (section != layouts.sections.end())
                AddSection(section->second);
            else
                AddProduct(id);
        });
        return std::move(shown);
    }

private:
    void AddTemplateSale() {
        // The cast also turns a null manager into null, so a missing service and a manager without
        // storefront campaigns both mean no sale.
        const auto campaigns = dynamic_cast<IStorefrontCampaigns *>(FindService<ICRMv3Manager>());
        const auto sale = campaigns ? campaigns->CurrentTemplateSale() : nullptr;
        if (sale)
            Add(sale->StoreProductLayout());
    }
    void AddOffers() {
        const IOffersManager *offers = FindService<IOffersManager>();
        for (const OfferRequirements *offer :
             offers ? offers->TryGetStoreOfferReqs() : std::vector<const OfferRequirements *>())
            Add(std::make_shared<OffersProductLayout>(offer->offersProductLayout));
    }
    void AddSection(const std::shared_ptr<const StoreSectionLayout> &section) {
        SectionContentContext context;
        context.StoreContext = storeContext;
        context.SectionLayout = section;
        // A section whose type has no definition is let through. The lookup must come before
        // IsDataValid, as it fills in the definition that is then asked.
        if (!section->IsValid() ||
            (provider.TryGetStoreSectionFactoryDefinition(section->sectionType, context.SectionDefinition) &&
             !context.SectionDefinition->IsDataValid(&context)))
            return;
        // Remembers where the section begins, because its heading is added only once some product
        // has passed. With 2 entries already there and 3 products added, the heading goes in at
        // index 2 and the products move to 3 to 5. If none passes, the size is still 2 and the
        // section leaves no trace.
        const size_t place = shown.size();
        StoreLayouts::ForEach(section->Content, [this](const std::string &id) { AddProduct(id); });
        if (shown.size() == place)
            return;
        // The heading is itself a product layout, so that one list can hold both. It goes straight
        // into the list, without the check in Add.
        const auto heading = std::make_shared<StoreProductLayout>();
        heading->productLayoutId = section->ID;
        heading->productType = NewStoreBundleType::STORE_BANNER;
        heading->layoutData = section->Data;
        shown.insert(shown.begin() + std::ptrdiff_t(place), heading);
    }
    void AddProduct(const std::string &id) {
        const auto product = layouts.products.find(id);
        // An unknown id costs the store only that one entry; the rest is still built.
        if (product != layouts.products.end())
            Add(product->second);
        else
            Services::GetLogger<StoreLayoutProvider>().Error("No layout of the store has the id {0}", id);
    }
    void Add(const StoreProductLayoutPtr &product) {
        if (provider.IsOffered(product, storeContext))
            shown.push_back(product);
    }

    const StoreLayoutProvider &provider;
    const StoreLayouts &layouts;
    const std::shared_ptr<IStoreContext> storeContext;
    Layouts shown;
};

bool StoreLayoutProvider::IsOffered(const StoreProductLayoutPtr &product,
                                    const std::shared_ptr<IStoreContext> &visit) const {
    if (!product || !product->IsValid())
        return false;
    ProductContentContext context;
    context.StoreContext = visit;
    context.ProductLayout = product;
    context.Item = ProductContentContext::FindItem(product->storeProductId);
    // A type without a definition counts as offered; only a definition that is found can refuse
    // the product.
    return !TryGetStoreProductFactoryDefinition(product->productType, context.ProductDefinition) ||
           context.ProductDefinition->IsDataValid(&context);
}

IStoreLayoutSource *StoreLayoutProvider::SourceOf(const StoreLayoutAttributes &attributes) const {
    const auto found = sources.find(attributes.source);
    return found != sources.end() ? found->second.get() : nullptr;
}

bool StoreLayoutProvider::IsStoreDefinitionIdValid(const StoreLayoutAttributes &attributes) const {
    const IStoreLayoutSource *source = SourceOf(attributes);
    return source && source->HasStore(attributes.layoutId);
}

std::string StoreLayoutProvider::GetDefaultStoreDefinitionId(const StoreLayoutAttributes &attributes) const {
    const IStoreLayoutSource *source = SourceOf(attributes);
    return source ? source->DefaultStore() : "";
}

auto StoreLayoutProvider::ConstructStoreFromDefinition(const StoreLayoutAttributes &attributes)
    -> std::shared_ptr<Future<Layouts>> {
    IStoreLayoutSource *source = SourceOf(attributes);
    if (!source)
        return nullptr;
    const auto future = std::make_shared<Future<Layouts>>();
    // The callback copies the attributes and shares the future, so both are still there if it runs
    // after this method has returned.
    source->FindStore(attributes.layoutId,
                      {this, [this, future, attributes](const StoreLayouts &layouts, const StoreDefinition *store) {
                           if (store)
                               return future->SetValue(Shelves(*this, layouts, attributes.storeContext).Fill(*store));
                           Services::GetLogger<StoreLayoutProvider>().Error("There is no store {0} for {1}",
                                                                            attributes.layoutId, attributes.context);
                           // An unknown store still completes the future, with an empty list, so
                           // that nobody waits forever.
                           future->SetValue({});
                       }});
    return future;
}

std::shared_ptr<Future<StoreProductLayoutPtr>>
StoreLayoutProvider::GetStoreProductLayout(const StoreLayoutAttributes &attributes) {
    IStoreLayoutSource *source = SourceOf(attributes);
    if (!source)
        return nullptr;
    const auto future = std::make_shared<Future<StoreProductLayoutPtr>>();
    // Here layoutId names a product, not a store. The callback ignores the store and reads only
    // the products, so it doesn't matter whether one was found.
    source->FindStore("", [future, id = attributes.layoutId](const StoreLayouts &layouts, const StoreDefinition *) {
        const auto found = layouts.products.find(id);
        // Null for an unknown id. IsOffered isn't asked, so the product may be one that a store
        // would leave out now.
        future->SetValue(found != layouts.products.end() ? found->second : nullptr);
    });
    return future;
}

// --- Definitions ---

template <typename Definition>
static bool FindDefinition(const std::vector<Ref<Definition>> &definitions, std::string_view type,
                           std::string_view caller, Ref<Definition> &definition) {
    // Cleared first, so that a failed search can't leave the caller with an earlier definition.
    definition = nullptr;
    if (type.empty()) {
        Services::GetLogger<StoreLayoutProvider>().Error("StoreLayoutProvider {0} passed null or empty type!", caller);
        return false;
    }
    for (const Ref<Definition> &each : definitions) {
        // Empty slots in the list are skipped, and of two definitions with the same type the first
        // wins. A type that matches none gives false without a log entry.
        if (each && each->Type() == type) {
            definition = each;
            return true;
        }
    }
    return false;
}

bool StoreLayoutProvider::TryGetStoreProductFactoryDefinition(std::string_view productType,
                                                              Ref<StoreProductFactoryDefinition> &definition) const {
    return FindDefinition(config.productDefinitions, productType, "TryGetStoreProductFactoryDefinition", definition);
}

bool StoreLayoutProvider::TryGetStoreSectionFactoryDefinition(std::string_view sectionType,
                                                              Ref<StoreSectionFactoryDefinition> &definition) const {
    return FindDefinition(config.sectionDefinitions, sectionType, "TryGetStoreSectionFactoryDefinition", definition);
}

bool StoreLayoutProvider::TryGetStoreProductFactoryTemplate(std::string_view productType,
                                                            Ref<SceneObject> &objectTemplate) const {
    Ref<StoreProductFactoryDefinition> definition;
    // The definition is read only after the search has succeeded, as it is null otherwise. Without
    // an asset id nothing is loaded.
    objectTemplate =
        FindDefinition(config.productDefinitions, productType, "TryGetStoreProductFactoryTemplate", definition) &&
                !definition->Template().GUID().empty()
            ? Services::Asset()->LoadSync<SceneObject>(definition->Template())
            : nullptr;
    // Also false if the definition exists but no template came of it.
    return bool(objectTemplate);
}

// --- Descriptions ---

void StoreLayoutProvider::Config::Describe(TypeDescription<Config> type) {
    type.Fields<&Config::productDefinitions, &Config::sectionDefinitions>();
}
void StoreLayoutProvider::Describe(TypeDescription<StoreLayoutProvider> type) {
    type.Interface<IStoreLayoutProvider>().Constructor<const Config &>().Mark(
        ServiceConfigurationAttribute::Of<Config>());
}
DESCRIBED_TYPE(StoreLayoutProvider, "Tarrowby.StoreLayoutProvider")

void StoreLayoutProviderInstaller::SetConfigurationObject() {
    *Services().GetServiceConfigurationObject<IStoreLayoutProvider, StoreLayoutProvider::Config>() =
        storeLayoutProviderConfig;
}
// The field described here is what SetConfigurationObject copies into the service's Config.
void StoreLayoutProviderInstaller::Describe(TypeDescription<StoreLayoutProviderInstaller> type) {
    type.Base<AbstractServiceInstaller<IStoreLayoutProvider, StoreLayoutProvider>>()
        .Fields<&StoreLayoutProviderInstaller::storeLayoutProviderConfig>();
}
DESCRIBED_TYPE(StoreLayoutProviderInstaller, "Tarrowby.StoreLayoutProviderInstaller")

}
