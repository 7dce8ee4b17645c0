#pragma once

#include "Game/Pets/Costumes/PetProducts.h"
#include "Game/UI/BasePopup.h"
#include "Game/UI/PlainPopupConfigs.h"

// Popups with the product of the running sale of clothes. They don't open without a sale. They close when it ends, or
// when the player has got the clothes and comes back from trying them on.
namespace Tarrowby {

template <typename Config, typename Product>
class PetSalePopup : public BasePopup<Config> {
public:
    void OnHideComplete() override;

protected:
    // The context names this popup in the log. Only the layout with the productLayoutId is shown.
    PetSalePopup(std::string_view context, std::string_view productLayoutId)
        : context(context), productLayoutId(productLayoutId) {}

    bool Setup() override;
    void OnPopupClosedEvent(Norvex::PopupClosedEvent &event) override;

    Ref<Product> product;

private:
    void OnLayout(const StoreProductLayoutPtr &layout) const;
    void CloseWhenOver();

    const std::string_view context;
    const std::string_view productLayoutId;
};

class PetCostumeSalePopup final : public PetSalePopup<PetCostumeSalePopupConfig, ProductPetCollection> {
public:
    PetCostumeSalePopup() : PetSalePopup("PetCostumeSalePopup", "pet_collection_item") {}
    static void Describe(TypeDescription<PetCostumeSalePopup> type);
};

class PetBundlePopup final : public PetSalePopup<PetBundlePopupConfig, ProductBundlePetCollection> {
public:
    PetBundlePopup() : PetSalePopup("PetBundlePopup", "pet_collection_bundle_item") {}
    static void Describe(TypeDescription<PetBundlePopup> type);
};

}
