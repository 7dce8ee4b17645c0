#pragma once

#include "Game/Store/PurchaseContextWithItemAndOverriddenReward.h"
#include "Game/UI/PopupConfigs.h"
#include "Game/UI/Sprites/ImageExtensions.h"

#include "Engine/Services/BusHandlers.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Text/Label.h"

namespace Norvex {
struct PurchaseSuccessEvent;
struct PurchaseFailureEvent;
struct PurchasePendingEvent;
}

namespace Tarrowby {

class DualOffersDynamicRewardsLayout;
class HardStoreItem;
class RewardHolderView;
struct DualOffersBundleTheme;
struct HardPurchaseFailure;

// One of the two offers, with its contents, value and price. The player buys a product of the store, but gets the
// rewards that the event sets. A purchase left pending counts as failed.
class DualOffersSaleLayout final : public Component {
public:
    // Called when a purchase begins, when it ends, and when what was bought has been shown.
    Action PurchaseBeginCallback;
    Delegate<void(bool success)> PurchaseCompleteCallback;
    Action RewardsCompleteCallback;

    DualOffersSaleLayout();

    // Shows the offer. analyticsId is its name in analytics. An offer whose product the store doesn't have can't be
    // bought.
    void Setup(const Norvex::RewardModels &rewardModels, const DualOffersBundleTheme &theme, const std::string &sku,
               float valueTimes, const std::string &analyticsId, bool asksFirst, const std::string &eventId = {});
    void OnPurchaseButtonClicked();

    static void Describe(TypeDescription<DualOffersSaleLayout> type);

private:
    using PurchaseContext = PurchaseContextWithItemAndOverriddenReward;

    void ShowTheme(const DualOffersBundleTheme &theme);
    void ShowRewards(const Norvex::RewardModels &rewardModels) const;
    void BuildPurchaseContext(const Norvex::RewardModels &rewardModels, const std::string &sku,
                              const std::string &analyticsId, const std::string &eventId);
    const HardStoreItem *Item() const;

    void SetLoading(bool isLoading) const;
    void ConfirmPurchase();
    void CancelPurchase() const { SetLoading(false); }
    void OnRewardsComplete(bool success) const;

    void ListenToStore(bool listens);
    void OnPurchaseSuccess(Norvex::PurchaseSuccessEvent &event);
    void OnPurchasePending(Norvex::PurchasePendingEvent &event);
    void OnPurchaseFailure(Norvex::PurchaseFailureEvent &event);
    void OnPurchaseRefused(HardPurchaseFailure &event);
    void FailPurchaseFlow();

    std::vector<Ref<RewardHolderView>> rewards;
    Ref<Label> titleTextField, priceTextField, valueTextField;
    Ref<Image> titleBanner, themeFG, border, valueLabel;
    Ref<Label> valueLabelTextMat;
    Ref<DualOffersDynamicRewardsLayout> dualOffersDynamicRewardsLayout;
    Ref<SceneObject> loadingIcon;
    Ref<Button> buyButton;

    std::shared_ptr<PurchaseContext> purchaseContext;
    const std::shared_ptr<BasicYesNoPopupConfig> areYouSurePopupConfig = std::make_shared<BasicYesNoPopupConfig>();
    std::string themeKey;
    bool areYouSureOn = false;
    LatestSprite themeBackground;
    Norvex::BusHandlers handlers;
};

}
