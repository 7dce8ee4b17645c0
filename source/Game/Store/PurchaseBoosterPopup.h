#pragma once

#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/Store/IPurchaseContext.h"
#include "Game/Store/IStoreContext.h"
#include "Game/UI/BasePopup.h"
#include "Game/UI/CanvasViewType.h"
#include "Game/UI/PopupConfigs.h"

#include "Engine/Services/BusHandlers.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

// The context is an IStoreContext whose EntryPoint() is the name of the booster for sale.
struct PurchaseBoosterPopupConfig : Norvex::PopupConfig, IPopupConfigWithContext {
    PurchaseBoosterPopupConfig() { type = CanvasViewType::PURCHASE_BOOSTER; }
    std::shared_ptr<Norvex::IContext> Context() const override { return context; }
    void SetContext(std::shared_ptr<Norvex::IContext> value) override { context = std::move(value); }
    // May be null.
    IStoreContext *StoreContext() const { return dynamic_cast<IStoreContext *>(context.get()); }
    std::string BoosterName() const { return StoreContext() ? StoreContext()->EntryPoint() : ""; }
    static void Describe(TypeDescription<PurchaseBoosterPopupConfig> type);

private:
    std::shared_ptr<Norvex::IContext> context;
};

// Sells a booster that the player has run out of. If he lacks the coins, he can buy them in the store first, and then
// gets the booster.
class PurchaseBoosterPopup final : public BasePopup<PurchaseBoosterPopupConfig>, public IWendalPurchaseContextWithItem {
public:
    struct PurchaseBoosterPopupData {
        static void Describe(TypeDescription<PurchaseBoosterPopupData> type);

        Ref<ScriptableSoftStoreItem> storeItem;
        // What is sold during a happy hour; may be null.
        Ref<ScriptableSoftStoreItem> happyHourStoreItem;
        std::string boosterNameText;
        Ref<Sprite> backgroundSprite;
        std::string description;
        // Replace backgroundSprite and description in levels with tappable breakers, if they are set.
        Ref<Sprite> newMechanicsBackgroundSprite;
        std::string newMechanicsDescription;
    };

    void Display() override;
    void OnHideComplete() override;
    // Buys the booster, and closes the popup without waiting for the purchase.
    void Affirmative() override;
    // Closes the popup, and keeps the store from opening after it.
    void CloseButton();

    std::string ProductId() const override { return productId; }
    void OnComplete(bool success) override;
    std::optional<std::string> Id() const override { return {}; }
    std::optional<std::string> DisplayName() const override { return boosterNameText->Text(); }
    std::string PlacementID() const override;

    static void Describe(TypeDescription<PurchaseBoosterPopup> type);

protected:
    bool Setup() override;

private:
    void RefreshDataBinding(const PurchaseBoosterPopupData &data);
    std::string FindStoreItemId() const;

    void PurchaseBooster();
    void OnInsufficientFunds();
    void PurchaseBoosterWithContext();
    int32_t BoosterCount() const;

    std::vector<PurchaseBoosterPopupData> popupDataList;
    Ref<Label> boosterNameText;
    Ref<Label> boosterAmountText;
    Ref<Label> descriptionText;
    Ref<Label> costText;
    Ref<Label> preSaleCostText;
    Ref<Image> backgroundImage;
    Ref<SceneObject> saleSection;

    std::string boosterName;
    std::string productId;
    // How many of the boosters the player had when his coins didn't suffice.
    int32_t boosterInventoryCount = 0;
    const PurchaseBoosterPopupData *activeDataSet = nullptr;
    // The item for sale, with the price that the popup shows. A happy hour may have an item of its own.
    std::shared_ptr<const SoftStoreItem> soldItem;
    Norvex::BusHandlers handlers;
};

}
