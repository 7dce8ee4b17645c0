#pragma once

#include "Game/Store/IPurchaseContext.h"

#include "Engine/Store/StoreItem.h"
#include "Engine/UI/Binding/CoreBehaviour.h"
#include "Hostside/Canvas/GraphicEffects.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Scene/SceneObject.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class HardStoreItem;
class SoftStoreItem;

// A button that shows the price of an item, for money or for coins, and can buy it. The subclass ScalingBuyButton only
// shows the price.
class StoreProductPurchaseButton : public Norvex::CoreBehaviour, public IWendalPurchaseContextWithItem {
public:
    // The sprites for the button.
    static constexpr std::string_view BUYBUTTON_BLUE = "button_blue";
    static constexpr std::string_view BUYBUTTON_GREEN = "button_green";

    Button &BuyButton() const { return *buyButton; }

    // Sets the item that the button sells; null removes it.
    void Setup(std::shared_ptr<const Norvex::IPurchasableItem> newItem) { productData = std::move(newItem); }
    // Shows the price of the item. Without an item nothing changes.
    void UpdateView();
    void SetButtonColor(const Color &top, const Color &bottom);
    // Sets the material of the price's text. If useIt is false, the text gets its own material back.
    void SetPriceTextMaterial(Material *material, bool useIt);
    // Shows either the loading icon or the price.
    void SetLoadingIconVisible(bool visible) const;

    virtual void PurchaseRewards();

    std::string ProductId() const override { return productData ? productData->ProductId : ""; }
    std::optional<std::string> Id() const override { return {}; }
    std::optional<std::string> DisplayName() const override { return {}; }
    std::string PlacementID() const override { return placement; }

    static void Describe(TypeDescription<StoreProductPurchaseButton> type);

private:
    void BindAsSoftStoreItem(const SoftStoreItem &soft) const;
    void BindAsHardStoreItem(const HardStoreItem &hard) const;
    void ShowButtonSprite() const;
    void FindGradients();

    Ref<Label> priceText;
    Ref<Image> buttonImage;
    // If null, the coin is part of the text.
    Ref<Image> currencyImage;
    Ref<Button> backgroundButton;
    Ref<Button> buyButton;
    Ref<SceneObject> loadingIcon;
    std::string placement;

    std::shared_ptr<const Norvex::IPurchasableItem> productData;
    Ref<TwoColorGradient> buttonBaseGradient;
    Ref<TwoColorGradient> buttonFrameGradient;
    std::optional<Ref<Material>> defaultPriceTextMaterial;
};

// Only shows the price: the tile around it buys.
class ScalingBuyButton final : public StoreProductPurchaseButton {
public:
    void PurchaseRewards() override {}

    static void Describe(TypeDescription<ScalingBuyButton> type);
};

}
