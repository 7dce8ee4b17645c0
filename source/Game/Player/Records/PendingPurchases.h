#pragma once

#include "Engine/Store/PendingPurchases.h"
#include "Foundation/Types.h"
#include "GameServices/persist/Persistence.h"

namespace Tarrowby::State {

// Keeps pending purchases on this device, and also in the player's state: the store may report the payment on another
// of his devices.
class PendingPurchases final : public Norvex::PendingPurchaseTexts, public gs::persist::Persistable, public Target {
public:
    PendingPurchases();
    ~PendingPurchases() override;
    static void Describe(TypeDescription<PendingPurchases> type);

    std::optional<Norvex::PendingStoreItem> Get(std::string_view sku) const override;
    void Add(std::string_view sku, const std::shared_ptr<Norvex::StoreItem> &storeItem) override;
    using PendingPurchaseTexts::Add;
    void Consume(std::string_view sku, const std::string &receiptID) override;
    void Remove(std::string_view sku) override;
    void WhenKnown(std::string_view sku, const Action &callback) override;

    // There are never any listeners: adding or removing one throws a NotImplementedError.
    int32_t ListenerCount() const { return 0; }
    template <typename... Argument>
    void AddListener(const Delegate<void(Argument...)> &) {
        throw NotImplementedError("AddListener");
    }
    template <typename... Argument>
    void RemoveListener(const Delegate<void(Argument...)> &) {
        throw NotImplementedError("RemoveListener");
    }

    uint32_t PersistableVersion() const override { return 0; }
    void Recover(const std::string &key, uint32_t storedVersion, const Dictionary &data) override;
    Dictionary Persist(const std::string &key) override { return Value(texts).Clone().AsDictionary(); }

private:
    Dictionary Texts() const override { return texts; }
    void Save() override { handle->Persist(); }
    void Flush() override { handle->Persist(); }
    void OnStateChanged();

    Dictionary texts;
    std::shared_ptr<gs::persist::PersistenceHandle> handle;
};

}
