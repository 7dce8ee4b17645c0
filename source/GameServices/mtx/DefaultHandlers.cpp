/*
 * Spreads operations on a bundle over a handler for single items, and supplies handlers that
 * refuse all items and purchases. DefaultBundleHandler checks or gives a dictionary's entries one
 * by one and leaves the record of gifts to the ItemHandler. The Describe methods declare each
 * class's constructor, and the DESCRIBED_TYPE lines at the end give the classes their names.
 */
#include "Foundation/Describe.h"
#include "Foundation/Lenient.h"
#include "GameServices/crm/v3/PendingPurchase.h"
#include "GameServices/data/Data.h"
#include "GameServices/mtx/BundleHandler.h"
#include "GameServices/mtx/ItemHandler.h"
#include "GameServices/mtx/StorekitHandler.h"

// The handlers for items and purchases until the game binds its own.
namespace gs::mtx {

class DefaultBundleHandler final : public BundleHandler {
public:
    explicit DefaultBundleHandler(ItemHandler &itemHandler) : itemHandler(itemHandler) {}

    bool IsValid(const Dictionary &items) override {
        for (const auto &[id, value] : items) {
            const Dictionary entry = data::Data::As(value);
            // One bad entry rejects the whole bundle. Callers should check this before GiveItems,
            // which doesn't undo what it has given when a later entry fails.
            if (!Lenient<int32_t>(entry, "amount") || !itemHandler.IsValid(id, DictionaryAt(entry, "data")))
                return false;
        }
        // An empty bundle counts as valid.
        return true;
    }

    void GiveItems(const Dictionary &items, bool isGift) override {
        for (const auto &[id, entry] : items)
            itemHandler.GiveItem(id, data::Data::Get<int32_t>(entry, "amount"), isGift,
                                 DictionaryAt(entry.AsDictionary(), "data"));
    }

    void GiveGift(std::string_view id, const Dictionary &items) override {
        // The whole bundle is a single gift under one id, so its items aren't tracked separately.
        itemHandler.GiveGift(id, [&] { GiveItems(items, true); });
    }
    bool HasGivenGift(std::string_view id) override { return itemHandler.HasGivenGift(id); }
    void ForgetGift(std::string_view id) override { itemHandler.ForgetGift(id); }

    static void Describe(TypeDescription<DefaultBundleHandler> type) { type.Constructor<ItemHandler &>(); }

private:
    // Not owned, so the item handler must outlive this object.
    ItemHandler &itemHandler;
};

// Since no item is valid here, a DefaultBundleHandler on top of it accepts only empty bundles.
class NullItemHandler final : public ItemHandler {
public:
    bool IsValid(std::string_view, const Dictionary &) override { return false; }
    void GiveItem(std::string_view, int32_t, bool, const Dictionary &) override {}

    static void Describe(TypeDescription<NullItemHandler> type) { type.Constructor<>(); }
};

class NullStorekitHandler final : public StorekitHandler {
public:
    bool IsReady() override { return false; }
    bool IsValid(std::string_view) override { return false; }
    OptionalText GetPrice(std::string_view) override { return {}; }
    void StartPurchase(const std::shared_ptr<crm::v3::PendingPurchase> &purchase) override {
        // Cancelling at once gives the purchase an outcome, where doing nothing would leave it
        // pending.
        purchase->Cancel("unimplemented");
    }

    static void Describe(TypeDescription<NullStorekitHandler> type) { type.Constructor<>(); }
};

DESCRIBED_TYPE(DefaultBundleHandler, "gs.mtx.DefaultBundleHandler")
DESCRIBED_TYPE(NullItemHandler, "gs.mtx.NullItemHandler")
DESCRIBED_TYPE(NullStorekitHandler, "gs.mtx.NullStorekitHandler")

}
