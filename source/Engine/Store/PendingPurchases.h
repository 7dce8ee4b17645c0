#pragma once

#include "Engine/State/PersistableStateHandler.h"
#include "Engine/Store/IPendingPurchases.h"

namespace Norvex {

// Keeps pending purchases as JSON texts. Subclasses decide where these are stored.
class PendingPurchaseTexts : public IPendingPurchases {
public:
    std::optional<PendingStoreItem> Get(std::string_view sku) const override { return Read(Texts(), sku); }
    std::vector<PendingStoreItem> Items() const override;
    bool Contains(std::string_view sku) const override { return Texts().Has(sku); }
    bool HasConsumed(std::string_view sku) const override;
    void Add(std::string_view sku, const std::shared_ptr<StoreItem> &storeItem) override {
        Add(sku, storeItem, nullptr);
    }
    void Add(std::string_view sku, const std::shared_ptr<StoreItem> &storeItem, const Dictionary &webBlob) override;
    void Consume(std::string_view sku, const std::string &receiptID) override;
    void Remove(std::string_view sku) override;
    bool Write() override;

protected:
    std::optional<PendingStoreItem> Read(const Dictionary &texts, std::string_view sku) const;
    virtual Dictionary Texts() const = 0;
    // Called after each change.
    virtual void Save() = 0;
    // Puts the texts into the client store at once, so that WriteClientStore() writes them.
    virtual void Flush() = 0;

private:
    void Store(std::string_view sku, const PendingStoreItem &item);
};

// Stored on this device only, apart from the player's state.
class PendingPurchases final : public PersistableStateHandler, public PendingPurchaseTexts {
public:
    static void Describe(TypeDescription<PendingPurchases> type);

private:
    Dictionary Texts() const override { return state; }
    void Save() override { SaveAndNotifyListeners(); }
    void Flush() override { OnLateUpdate(); }
};

}
