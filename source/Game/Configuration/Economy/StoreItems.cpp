/*
 * Builds the store's items from configuration data and tells the type system how assets describe
 * them. FromObject and Describe of a class are a pair: they name the same keys, so a key changed
 * in one must be changed in the other. A money item can also be turned into the item that the
 * store front takes.
 */
#include "Game/Configuration/Economy/StoreItems.h"

#include "CommonSdk/Settings/ObjectEditor.h"
#include "Engine/Services/Configuration/FromItsText.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

constinit ProcessWide<std::optional<int64_t>> HardStoreItem::timeWhichAllElementsAreBound;

// Takes the symbol from the readable StorekitPrice, not from the number in price. FromObject
// doesn't fill StorekitPrice, so it must be set before this call.
std::string HardStoreItem::GetCurrencySymbol() const {
    return Kelvane::StorekitSdk::StorekitProduct::ParseCurrencySymbol(StorekitPrice);
}

std::shared_ptr<StoreItem> HardStoreItem::GenerateStoreItem() const {
    auto item = std::make_shared<StoreItem>(storekitSku, productType, Rewards);
    // The constructor got the device store's sku, so the game's own id has to be set separately.
    item->ProductId = ProductId;
    item->BundleID = BundleID;
    return item;
}

void HardStoreItem::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("sku", ProductId)
        .Read("storekitSku", storekitSku)
        .Read("price", price)
        .Read("discount", Discount)
        .Read("rewardValue", RewardValue)
        .Read("productType", productType)
        .Read("bundleID", BundleID)
        .Read("rewards", Rewards);
}

// The fields without a key are those whose member name is itself the key that FromObject reads.
void HardStoreItem::Describe(TypeDescription<HardStoreItem> type) {
    type.Field<&HardStoreItem::ProductId>("sku")
        .Fields<&HardStoreItem::storekitSku, &HardStoreItem::price>()
        .Field<&HardStoreItem::Discount>("discount")
        .Field<&HardStoreItem::RewardValue>("rewardValue")
        .Fields<&HardStoreItem::productType>()
        .Field<&HardStoreItem::BundleID>("bundleID")
        .Field<&HardStoreItem::Rewards>("rewards");
}

// The id is under "itemID" here, not "sku". No "rewardValue" is read, so RewardValue keeps what it
// had.
void SoftStoreItem::FromObject(const Value &value) {
    ConfigReader(value)
        .Read("itemID", ProductId)
        .Read("currency", Currency)
        .Read("discount", Discount)
        .ReadWith("cost", FromItsText(Cost))
        .Read("bundleID", BundleID)
        .Read("rewards", Rewards);
}

void SoftStoreItem::Describe(TypeDescription<SoftStoreItem> type) {
    type.Field<&SoftStoreItem::ProductId>("itemID")
        .Field<&SoftStoreItem::Currency>("currency")
        .Field<&SoftStoreItem::Discount>("discount")
        .Field<&SoftStoreItem::Cost>("cost", Kelvane::CommonSdk::ObjectEditorProperty{.MinValue = 0})
        .Field<&SoftStoreItem::BundleID>("bundleID")
        .Field<&SoftStoreItem::Rewards>("rewards");
}

DESCRIBED_TYPE(ScriptableHardStoreItem, "Tarrowby.ScriptableHardStoreItem")
DESCRIBED_TYPE(ScriptableSoftStoreItem, "Tarrowby.ScriptableSoftStoreItem")

}
