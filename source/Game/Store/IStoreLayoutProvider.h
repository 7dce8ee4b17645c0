#pragma once

#include "Game/Configuration/Economy/StoreProductLayout.h"

#include "Engine/Utilities/Future.h"

namespace Hostside {
class SceneObject;
}

// What the store shows, and in which order.
namespace Tarrowby {

class IStoreContext;
class StoreProductFactoryDefinition;
class StoreSectionFactoryDefinition;

enum class StoreLayoutDataSource : int32_t { STORE_LAYOUT_ASSET_BUNDLE_AND_CONFIG, DYNAMIC_STOREFRONT_AND_CRM };

struct StoreLayoutAttributes {
    std::string layoutId;
    StoreLayoutDataSource source = StoreLayoutDataSource::STORE_LAYOUT_ASSET_BUNDLE_AND_CONFIG;
    // The caller's name, for the log.
    std::string context;
    // The visit to the store, on which some products depend. May be null.
    std::shared_ptr<IStoreContext> storeContext = {};
};

// The place of a product or section in its list: the lowest priority comes first.
struct StoreContentEntry {
    bool Enabled = true;
    int32_t Priority = 0;

    void FromObject(const Value &value) {
        Norvex::ConfigReader(value).Read("enabled", Enabled).Read("priority", Priority);
    }
};
using StoreContent = Norvex::ConfigMap<StoreContentEntry>;

// One heading of the store, with the products under it.
class StoreSectionLayout final : public Norvex::IFromObject {
public:
    std::string ID;
    std::string sectionType;
    // Titles, colours and pictures by name, like the data of a product.
    Norvex::ConfigMap<std::string> Data;
    // Products by their ids.
    StoreContent Content;

    std::string TitleKey() const {
        const std::string *title = Data.Find("title");
        return title ? *title : std::string();
    }
    bool IsValid() const { return !ID.empty() && !sectionType.empty(); }

    void FromObject(const Value &value) override {
        Norvex::ConfigReader(value)
            .Read("id", ID)
            .Read("type", sectionType)
            .Read("data", Data, Norvex::As::ConvertedText)
            .Read("content", Content);
    }
};

using StoreProductLayoutPtr = std::shared_ptr<const StoreProductLayout>;

class IStoreLayoutProvider {
public:
    using Layouts = std::vector<StoreProductLayoutPtr>;

    virtual ~IStoreLayoutProvider() = default;

    virtual bool IsStoreDefinitionIdValid(const StoreLayoutAttributes &attributes) const = 0;
    virtual std::string GetDefaultStoreDefinitionId(const StoreLayoutAttributes &attributes) const = 0;

    // Whether a store would show the product now. The visit may be null.
    virtual bool IsOffered(const StoreProductLayoutPtr &product, const std::shared_ptr<IStoreContext> &visit) const = 0;
    // What a store shows at the moment, from top to bottom. If `attributes` has an unknown source, the future itself is
    // null.
    virtual std::shared_ptr<Norvex::Future<Layouts>>
    ConstructStoreFromDefinition(const StoreLayoutAttributes &attributes) = 0;
    virtual std::shared_ptr<Norvex::Future<StoreProductLayoutPtr>>
    GetStoreProductLayout(const StoreLayoutAttributes &attributes) = 0;

    // Finds the template that shows a type of products. An empty type is logged as an error.
    virtual bool TryGetStoreProductFactoryTemplate(std::string_view productType,
                                                   Ref<Hostside::SceneObject> &objectTemplate) const = 0;
    virtual bool TryGetStoreProductFactoryDefinition(std::string_view productType,
                                                     Ref<StoreProductFactoryDefinition> &definition) const = 0;
    virtual bool TryGetStoreSectionFactoryDefinition(std::string_view sectionType,
                                                     Ref<StoreSectionFactoryDefinition> &definition) const = 0;
};

}
