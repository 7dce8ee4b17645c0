#pragma once

#include "Game/Store/IStoreContext.h"
#include "Game/Store/IStoreLayoutProvider.h"
#include "Game/UI/Templates/FactoryProductDefinition.h"

#include "Engine/Store/StoreItem.h"

// A product or section of the store, as its validators and its view get it.
namespace Norvex {
class IEventModel;
}

namespace Tarrowby {

class IStoreItemProvider;

class StoreContentContext : public Norvex::IContext {
public:
    // The catalogue and the layouts of the store. Both may be null.
    static IStoreItemProvider *StoreItemProvider();
    static IStoreLayoutProvider *StoreLayoutProvider();
    // Returns the catalogue's item with this id, or null. Looks among the items for money first, then among those for
    // coins and the like. The item is shared, so don't change it.
    static std::shared_ptr<Norvex::IPurchasableItem> FindItem(std::string_view productId);
    // Whether an item for coins or the like now costs something else than its button shows. A tap then buys nothing,
    // and only shows the new price. The item may be null.
    static bool HasNewPrice(const Norvex::IPurchasableItem *shown);
    // Whether an item for coins or the like is no longer on offer. Always false for items for money.
    static bool IsGone(const Norvex::IPurchasableItem *shown, const StoreProductLayoutPtr &layout);

    // The visit to the store. May be null.
    std::shared_ptr<IStoreContext> StoreContext;
    // The product's or section's live event. May be null.
    Norvex::IEventModel *EventModel = nullptr;
    // Whether the product is hidden until the player taps the "more" button.
    bool BlockedByMoreButton = false;
    bool DisabledByParentSection = false;

    const Dictionary &Data() const override { return data; }

private:
    Dictionary data;
};

class ProductContentContext final : public StoreContentContext {
public:
    StoreProductLayoutPtr ProductLayout;
    Ref<StoreProductFactoryDefinition> ProductDefinition;
    std::shared_ptr<Norvex::IPurchasableItem> Item;

    void Reset() { *this = {}; }
};

class SectionContentContext final : public StoreContentContext {
public:
    std::shared_ptr<const StoreSectionLayout> SectionLayout;
    Ref<StoreSectionFactoryDefinition> SectionDefinition;

    void Reset() { *this = {}; }
};

// --- Designers' conditions. The context may be null. ---

template <typename Context>
using ScriptableStoreValidator = Norvex::DataAssetValidator<const Context *>;

class AbstractStoreProductValidator : public ScriptableStoreValidator<ProductContentContext> {
public:
    static void Describe(TypeDescription<AbstractStoreProductValidator> type);
};

class AbstractStoreSectionValidator : public ScriptableStoreValidator<SectionContentContext> {
public:
    static void Describe(TypeDescription<AbstractStoreSectionValidator> type);
};

// --- Which template shows what, and when ---

class StoreProductFactoryDefinition final
    : public FactoryProductDefinition<const ProductContentContext *, AbstractStoreProductValidator> {
public:
    std::string Type() const override { return templateType; }

    static void Describe(TypeDescription<StoreProductFactoryDefinition> type);

private:
    // The type of products that the template shows, such as "StoreCoinPack".
    std::string templateType;
};

class StoreSectionFactoryDefinition final
    : public FactoryProductDefinition<const SectionContentContext *, AbstractStoreSectionValidator> {
public:
    std::string Type() const override { return templateType; }

    static void Describe(TypeDescription<StoreSectionFactoryDefinition> type);

private:
    std::string templateType;
};

}
