/*
 * Opens a popup on the running sale of clothes, fills its product tile from the sale's layout, and
 * closes it once there is nothing left to sell. Setup requests the layout and starts a repeated
 * check through SecondTicker. OnLayout sets up and binds the tile when a matching layout comes,
 * and OnHideComplete ends the check and unbinds the tile.
 */
#include "Game/Pets/Costumes/PetSalePopups.h"

#include "Game/Pets/PetPopupConfigs.h"
#include "Game/Pets/Wardrobe/WardrobeModule.h"
#include "Game/Store/StoreContext.h"

#include "Engine/Services/SecondTicker.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

template <typename Config, typename Product>
bool PetSalePopup<Config, Product>::Setup() {
    const std::optional<CostumeSale> sale = CostumeSale::Running();
    // A sale with an empty layout id has nothing to request, so it counts as no sale.
    if (!sale || sale->LayoutId().empty())
        return false;
    sale->RequestLayout(std::string(context),
                        {this, [this](const StoreProductLayoutPtr &layout) { OnLayout(layout); }});
    Norvex::SecondTicker::Follow({this, &PetSalePopup::CloseWhenOver});
    return true;
}

template <typename Config, typename Product>
void PetSalePopup<Config, Product>::OnLayout(const StoreProductLayoutPtr &layout) const {
    // Other layouts leave the tile as it is: the bundle popup, for example, ignores
    // "pet_collection_item".
    if (!layout || layout->productLayoutId != productLayoutId)
        return;
    ProductContentContext content;
    content.StoreContext = std::make_shared<StoreContext>();
    content.ProductLayout = layout;
    product->Setup(content);
    product->ValidateAndBind();
}

template <typename Config, typename Product>
void PetSalePopup<Config, Product>::OnPopupClosedEvent(Norvex::PopupClosedEvent &event) {
    BasePopup<Config>::OnPopupClosedEvent(event);
    // Coming back from the wardrobe runs the check at once, without waiting for the next tick.
    if (dynamic_cast<const PetCollectionPopupConfig *>(event.PopupConfig.get()))
        CloseWhenOver();
}

// Doesn't close under another popup, such as the one that shows the clothes, nor during a payment.
template <typename Config, typename Product>
void PetSalePopup<Config, Product>::CloseWhenOver() {
    const WardrobeModule *wardrobe = WardrobeModule::Find();
    const WearableCollectionDefinition *collection = product->Collection();
    // Stays false while the tile has no collection yet; until then only the end of the sale can
    // close the popup.
    const bool hasIt = wardrobe && collection && wardrobe->Has(*collection);
    if (Norvex::Services::Popup()->CurrentPopup() == this && !Product::IsInputBlocked() &&
        (hasIt || !CostumeSale::Running()))
        this->Close();
}

template <typename Config, typename Product>
void PetSalePopup<Config, Product>::OnHideComplete() {
    // Names the same object and method that Setup gave to Follow.
    Norvex::SecondTicker::Leave({this, &PetSalePopup::CloseWhenOver});
    product->Unbind();
    BasePopup<Config>::OnHideComplete();
}

void PetCostumeSalePopup::Describe(TypeDescription<PetCostumeSalePopup> type) {
    type.Base<BasePopup<PetCostumeSalePopupConfig>>().Fields<&PetCostumeSalePopup::product>();
}
void PetBundlePopup::Describe(TypeDescription<PetBundlePopup> type) {
    type.Base<BasePopup<PetBundlePopupConfig>>().Fields<&PetBundlePopup::product>();
}
DESCRIBED_TYPE(PetCostumeSalePopup, "Tarrowby.PetCostumeSalePopup")
DESCRIBED_TYPE(PetBundlePopup, "Tarrowby.PetBundlePopup")

}
