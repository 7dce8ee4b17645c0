#pragma once

#include "Game/Store/IPendingPurchases.h"

#include "Foundation/Types.h"
#include "GameServices/persist/Persistence.h"

namespace Tarrowby::State {

// They are kept on this device, beside the player's state and not in it.
class PendingPurchases final : public IPendingPurchases, public gs::persist::Persistable {
public:
    PendingPurchases();
    ~PendingPurchases() override;
    static void Describe(TypeDescription<PendingPurchases> type);

    std::optional<PendingStoreItem> Get(std::string_view sku) const override;
    std::vector<PendingStoreItem> Items() const override;
    bool Contains(std::string_view sku) const override { return texts.Has(sku); }
    bool HasConsumed(std::string_view sku) const override;
    void Add(std::string_view sku, const Dictionary &storeItem) override;
    void Add(std::string_view sku, const Dictionary &storeItem, const Dictionary &webBlob) override;
    void Consume(std::string_view sku, const std::string &receiptID) override;
    void Remove(std::string_view sku) override;

    // They cannot be listened to: adding or removing a listener throws a NotImplementedError.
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
    void Store(std::string_view sku, const PendingStoreItem &item);

    // The JSON of each.
    Dictionary texts;
    std::shared_ptr<gs::persist::PersistenceHandle> handle;
};

}
