#include "Game/Configuration/Economy/StoreItems.h"

#include "Engine/Services/Configuration/FromItsText.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

DESCRIBED_ENUM(StorekitProductType, "Tarrowby.StorekitProductType", {"Consumable", StorekitProductType::Consumable},
               {"NonConsumable", StorekitProductType::NonConsumable},
               {"Subscription", StorekitProductType::Subscription}, {"Unknown", StorekitProductType::Unknown})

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

void HardStoreItem::Describe(TypeDescription<HardStoreItem> type) {
    type.Field<&HardStoreItem::ProductId>("sku")
        .Field<&HardStoreItem::storekitSku>("storekitSku")
        .Field<&HardStoreItem::price>("price")
        .Field<&HardStoreItem::Discount>("discount")
        .Field<&HardStoreItem::RewardValue>("rewardValue")
        .Field<&HardStoreItem::productType>("productType")
        .Field<&HardStoreItem::BundleID>("bundleID")
        .Field<&HardStoreItem::Rewards>("rewards");
}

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
        .Field<&SoftStoreItem::Cost>("cost")
        .Field<&SoftStoreItem::BundleID>("bundleID")
        .Field<&SoftStoreItem::Rewards>("rewards");
}

void ScriptablePurchasableItem::Describe(TypeDescription<ScriptablePurchasableItem> type) { type.Base<DataAsset>(); }
DESCRIBED_TYPE(ScriptablePurchasableItem, "Tarrowby.ScriptablePurchasableItem")

template <std::derived_from<IPurchasableItem> Item>
void ScriptableStoreItem<Item>::Describe(TypeDescription<ScriptableStoreItem> type) {
    type.template Base<ScriptablePurchasableItem>().template Field<&ScriptableStoreItem::TypedData>("data");
}
template class ScriptableStoreItem<HardStoreItem>;
template class ScriptableStoreItem<SoftStoreItem>;
DESCRIBED_TYPE(ScriptableStoreItem<HardStoreItem>, "Tarrowby.ScriptableHardStoreItem")
DESCRIBED_TYPE(ScriptableStoreItem<SoftStoreItem>, "Tarrowby.ScriptableSoftStoreItem")

}
