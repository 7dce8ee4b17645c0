#pragma once

#include "Game/Rewards/Flows/RewardItem.h"
#include "Game/UI/BasePopup.h"
#include "Game/UI/CanvasViewType.h"

#include "Engine/Services/BusHandlers.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Text/Label.h"

namespace Norvex {
struct PurchaseFailureEvent;
struct PurchasePendingEvent;
struct PurchaseSuccessEvent;
}

namespace Tarrowby {

class TemplateSaleAction;

struct TemplateSalePopupConfig : Norvex::PopupConfig {
    TemplateSalePopupConfig() { type = CanvasViewType::TEMPLATE_SALE_POPUP; }
    // Whether the player is no child. Checked again if the popup has waited for its turn.
    bool Valid() const override;
    static void Describe(TypeDescription<TemplateSalePopupConfig> type);

    std::shared_ptr<Tarrowby::TemplateSaleAction> TemplateSaleAction;
};

// Shows the sale in the popup for the template "brokenGlass".
struct BrokenGlassTemplateSalePopupConfig final : TemplateSalePopupConfig {
    BrokenGlassTemplateSalePopupConfig() { type = CanvasViewType::BROKENGLASS_TEMPLATE_SALE_POPUP; }
    static void Describe(TypeDescription<BrokenGlassTemplateSalePopupConfig> type);
};

// A campaign's sale. The campaign chooses texts, colours and pictures, and is told of the player's clicks. Every part
// but the button is optional.
class TemplateSalePopup final : public BasePopup<TemplateSalePopupConfig> {
public:
    bool Shows(const TemplateSaleAction &action) const { return templateSaleAction.get() == &action; }
    void Close() override;
    void OnHideComplete() override;
    void OnCancelButtonClicked();
    void OnPurchaseButtonClicked();

    static void Describe(TypeDescription<TemplateSalePopup> type);

protected:
    bool Setup() override;
    void OnAndroidBackButton() override { OnCancelButtonClicked(); }

private:
    void SetupTexts();
    void SetupRewards();
    void SetupColors() const;
    void SetupPictures();
    void SetupTimer();
    void UpdateBadgeTimer();

    void ListenToStore(bool listens);
    void OnTemplateSalePurchaseSuccessEvent(Norvex::PurchaseSuccessEvent &event);
    void OnPurchasePending(Norvex::PurchasePendingEvent &event);
    void OnPurchaseFailed(Norvex::PurchaseFailureEvent &event);
    void OnTemplateSalePurchaseFailureEvent();

    Ref<Label> title, subtext, price, badgeText, purchaseAvailabilityText, timer;
    Ref<Image> badge, banner, border, background, character, characterBackground;
    Ref<SceneObject> timerParentObj;
    Ref<Transform> purchaseButtonTransform, xButtonTransform;
    Ref<Button> purchaseButton;
    // One for each reward slot.
    std::vector<Ref<SceneObject>> rewardContainers;
    std::vector<Ref<RewardItem>> rewardItems;
    std::vector<Ref<Component>> rewardStarBurst;
    Ref<SceneObject> rewardStarBurstVfx;
    // The key of the text with the number of purchases that are left, and the limit.
    std::string availableLocKey = "crm_purchase_available";

    std::shared_ptr<TemplateSaleAction> templateSaleAction;
    bool cancelButtonClicked = false;
    Norvex::BusHandlers handlers;
};

}
