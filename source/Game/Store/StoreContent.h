#pragma once

#include "Game/Store/IStoreContext.h"
#include "Game/Store/IStoreLayoutProvider.h"
#include "Game/UI/Templates/FactoryProductDefinition.h"

#include "Engine/Store/StoreItem.h"

// A product or section of the store's shelves, as its validators and its view are told of it.
namespace Norvex {
class IEventModel;
}

namespace Tarrowby {

class IStoreItemProvider;

class StoreContentContext : public Norvex::IContext {
public:
    // What is sold, and where it stands. Both may be none.
    static IStoreItemProvider *StoreItemProvider();
    static IStoreLayoutProvider *StoreLayoutProvider();
    // What the catalogue sells under this id, for money or else for coins. Shared: it is not to be changed.
    static std::shared_ptr<Norvex::IPurchasableItem> FindItem(std::string_view productId);
    // Whether what a button shows costs something else by now, in a currency of the game. A tap on the old price buys
    // nothing: the screen shows the new one, and the next tap pays that. The item may be none.
    static bool HasNewPrice(const Norvex::IPurchasableItem *shown);
    // Whether it was for sale for such a currency, and the shelves have it no more. What is for money ends by itself.
    static bool IsGone(const Norvex::IPurchasableItem *shown, const StoreProductLayoutPtr &layout);

    // The visit to the store. May be none.
    std::shared_ptr<IStoreContext> StoreContext;
    // The event that it belongs to. May be none.
    Norvex::IEventModel *EventModel = nullptr;
    // It is hidden behind the "more" button.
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

// --- Designers' conditions. The context may be none. ---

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
    // Such as "StoreCoinPack".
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
