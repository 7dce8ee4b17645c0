#pragma once

#include "Game/Store/IStoreLayoutProvider.h"
#include "Game/Store/StoreContent.h"

#include "Engine/Services/Launch/AssetInstaller.h"

#include <map>

namespace Tarrowby {

class IStoreLayoutSource;
struct StoreDefinition;
struct StoreLayouts;

// Puts stores together from the layouts of either source. What the validators of its type refuse at the moment is left
// out; a section is a row of its own above its products, and goes with the last of them.
class StoreLayoutProvider final : public IStoreLayoutProvider, public Target {
public:
    // How products and sections look, and when they are shown. Of two with one type the first counts.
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
    // The layout's id stands in place of a store's.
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

    // None where nobody knows layouts of this source.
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
