#pragma once

#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/Store/OutOfCoins/OutOfCoinsService.h"
#include "Game/UI/BasePopup.h"
#include "Game/UI/CanvasViewType.h"
#include "Game/UI/Sequences/ScriptablePopupSequencer.h"

#include "Engine/Services/BusHandlers.h"
#include "Hostside/Animation/Animator.h"

namespace Norvex {
struct ApplicationPauseEvent;
}

namespace Tarrowby {

class OutOfCoinsSaleLayout;

struct OutOfCoinsPopupConfig : Norvex::PopupConfig {
    OutOfCoinsPopupConfig() { type = CanvasViewType::OUT_OF_COINS_POPUP; }
    static void Describe(TypeDescription<OutOfCoinsPopupConfig> type);

    OutOfCoinsService::OutOfCoinsBundleData AnchorBundleData;
    OutOfCoinsService::OutOfCoinsBundleData DynamicBundle2Data;
    OutOfCoinsService::OutOfCoinsBundleData DynamicBundle3Data;
    // Called after the popup has closed, by a purchase or by the exit button.
    Action PurchaseAndRewardsSuccess;
    Action PopupExit;
    // Where the coins ran out, such as "desperateBuy". Each context has cooldowns of its own in the player's state.
    std::string Context;
    std::shared_ptr<IStoreContext> StoreContext;
    // Whether the bundles come in with an animation. Reset at the first opening, so they do that only once.
    bool WillAnimate = false;
    bool ForcedPopup = false;
};

// Three bundles of coins, side by side, for a player who cannot pay for more moves. He buys one, goes on to the whole
// store, or leaves.
class OutOfCoinsPopup final : public BasePopup<OutOfCoinsPopupConfig>,
                              public IOutOfCoinsPopup,
                              public IPopUpDataSource {
public:
    enum class PopupCompleteCondition : int32_t { NONE = -1, PURCHASE_AND_REWARDS_SUCCESS, EXIT_BUTTON };

    static constexpr std::string_view APPEAR_TRIGGER = "Appear";
    static constexpr std::string_view OUT_OF_COINS_ANI_CHEF_START_STATE = "OutOfCoins_Ani_Chef_Start";

    bool ForcedPopup() const { return forcedPopup; }
    void RefreshDisplayedOffers() override;

    void Display() override;
    void OnShowComplete() override;
    void OnHideComplete() override;
    void Close() override;

    void OnExitButton();
    void OnOpenStoreButton();
    // Called by the clip with which the popup appears.
    void ChefRuloAppearStart() const;
    void DoAllSaleLayoutRoutine();

    std::string GetPopupCd(std::string_view) const override { return "OutOfCoinsPopup"; }
    Value GetStoreItems() const override;

    static void Describe(TypeDescription<OutOfCoinsPopup> type);

protected:
    bool Setup() override;
    // Does the same as the exit button.
    void OnAndroidBackButton() override;

private:
    using Layouts = std::array<OutOfCoinsSaleLayout *, 3>;

    // The parts of the popup that show the bundles, and the bundles themselves. The anchor bundle comes first.
    Layouts SaleLayouts() const;
    std::array<const OutOfCoinsService::OutOfCoinsBundleData *, 3> Bundles() const;
    void ResetChef() const;
    void RefreshPaymentChoice() const;
    void OnSaleLayoutPurchaseAndRewardsSuccess();
    void OnStorePopupSequenceComplete();
    void OnApplicationPauseEvent(Norvex::ApplicationPauseEvent &event);

    Routine AllOfferSaleLayoutRoutine();
    Routine BonusRoutine() const;
    Routine StrikePriceRoutine() const;

    Ref<OutOfCoinsSaleLayout> anchorBundleOutOfCoinsSaleLayout;
    Ref<OutOfCoinsSaleLayout> dynamicBundle2OutOfCoinsSaleLayout;
    Ref<OutOfCoinsSaleLayout> dynamicBundle3OutOfCoinsSaleLayout;
    Ref<Animator> chefRuloRigAnimator;
    Ref<ScriptablePopupSequencer> storeScriptablePopupSequencer;

    PopupCompleteCondition popupCompleteCondition = PopupCompleteCondition::NONE;
    bool forcedPopup = false;
    Routine allSaleLayoutRoutine;
    Routine bonusRoutine;
    Routine strikePriceRoutine;
    Norvex::BusHandlers handlers;
};

}
