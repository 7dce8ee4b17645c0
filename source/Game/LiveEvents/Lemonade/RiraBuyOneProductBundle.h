#pragma once

#include "Game/LiveEvents/Lemonade/RiraProductBundle.h"
#include "Game/UI/PopupConfigs.h"

#include "Hostside/Animation/Animator.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

class RewardHolderView;

// The offer of a single drink: its rewards, its price, and the button that buys it.
class RiraBuyOneProductBundle final : public RiraProductBundle {
public:
    Delegate<void(bool success, RiraBuyOneProductBundle &bundle)> PurchaseCompleteCallback;
    Delegate<void(RiraBuyOneProductBundle &bundle)> RewardsCompleteCallback;
    // Called after the bought drink has been drunk.
    Action FinalRewardAnimationCompleteCallback;

    RiraBuyOneProductBundle();

    ClipPlayer *AnimationComponent() const { return animationComponent.Get(); }
    // The callback for the end of the purchase; empty while no purchase is prepared.
    Delegate<void(bool success)> OnComplete() const;

    void Bind() override;
    // Shows the rewards, and hides the slots that are left over.
    void BindRewards(const Norvex::RewardModels &rewards) const;
    // Shows an icon in place of the price, and disables the button meanwhile.
    void ShowLoadingIcon(bool isLoading) const;

    void OnPurchaseButtonPressed();
    void OnPurchaseConfirmed(bool confirmed);
    // Called by the drink's clip.
    void OnDrinkAnimationComplete();

    static void Describe(TypeDescription<RiraBuyOneProductBundle> type);

private:
    void OnPurchaseAttempt(bool success) override;
    void OnRewardsComplete() override;

    // Counts from 0.
    int32_t buyOneOfferIndex = 0;
    Ref<Button> buyButton;
    std::vector<Ref<RewardHolderView>> rewardHolderViews;
    Ref<SceneObject> loadingIcon;
    Ref<Label> priceText;
    Ref<ClipPlayer> animationComponent;
    // Designers can set these two fields, but no code reads them yet.
    bool hideRewardFlow = false;
    Ref<Animator> animator;

    const std::shared_ptr<BasicYesNoPopupConfig> areYouSurePopupConfig = std::make_shared<BasicYesNoPopupConfig>();
    // Whether this drink is drunk alone, after its purchase. If all are drunk together, OnDrinkAnimationComplete does
    // nothing.
    bool isDrunkAlone = false;
};

}
