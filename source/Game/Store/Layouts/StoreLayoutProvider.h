#pragma once

#include "Game/Store/IStoreLayoutProvider.h"
#include "Game/Store/StoreContent.h"

#include "Engine/Services/Launch/AssetInstaller.h"

#include <map>

namespace Tarrowby {

class IStoreLayoutSource;
struct StoreDefinition;
struct StoreLayouts;

// Puts the stores together from layouts, which come from one of two sources. Leaves out products that the validators of
// their type refuse at the moment. Sections that aren't empty get a heading.
class StoreLayoutProvider final : public IStoreLayoutProvider, public Target {
public:
    // How products and sections look, and when they are shown. Of two definitions for one type the first counts.
    struct Config {
        std::vector<Ref<StoreProductFactoryDefinition>> productDefinitions;
        std::vector<Ref<StoreSectionFactoryDefinition>> sectionDefinitions;
        static void Describe(TypeDescription<Config> type);
    };

    explicit StoreLayoutProvider(const Config &config);
    ~StoreLayoutProvider() override;
    static void Describe(TypeDescription<StoreLayoutProvider> type);

    bool IsStoreDefinitionIdValid(const StoreLayoutAttributes &attributes) const override;
    std::string GetDefaultStoreDefinitionId(const StoreLayoutAttributes &attributes) const override;
    bool IsOffered(const StoreProductLayoutPtr &product, const std::shared_ptr<IStoreContext> &visit) const override;
    std::shared_ptr<Norvex::Future<Layouts>>
    ConstructStoreFromDefinition(const StoreLayoutAttributes &attributes) override;
    // Finds the layout of one product. Here, attributes.layoutId is the id of that layout, not of a store.
    std::shared_ptr<Norvex::Future<StoreProductLayoutPtr>>
    GetStoreProductLayout(const StoreLayoutAttributes &attributes) override;

    bool TryGetStoreProductFactoryTemplate(std::string_view productType,
                                           Ref<SceneObject> &objectTemplate) const override;
    bool TryGetStoreProductFactoryDefinition(std::string_view productType,
                                             Ref<StoreProductFactoryDefinition> &definition) const override;
    bool TryGetStoreSectionFactoryDefinition(std::string_view sectionType,
                                             Ref<StoreSectionFactoryDefinition> &definition) const override;

private:
    class Shelves;

    // Null for an unknown source.
    IStoreLayoutSource *SourceOf(const StoreLayoutAttributes &attributes) const;

    const Config config;
    std::map<StoreLayoutDataSource, std::unique_ptr<IStoreLayoutSource>> sources;
};

class StoreLayoutProviderInstaller final
    : public Norvex::AbstractServiceInstaller<IStoreLayoutProvider, StoreLayoutProvider> {
public:
    static void Describe(TypeDescription<StoreLayoutProviderInstaller> type);

private:
    void SetConfigurationObject() override;

    StoreLayoutProvider::Config storeLayoutProviderConfig;
};

}
