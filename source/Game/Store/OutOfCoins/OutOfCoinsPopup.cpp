/*
 * Runs the popup from its opening to its outcome. Setup fills the three layouts and starts
 * listening for pauses. The exit button and a completed purchase each record their outcome, stamp
 * a cooldown and close the popup; once it is hidden, OnHideComplete calls the callback for that
 * outcome. The override of the free lives must be on while the popup is in front and off while the
 * store is open or the popup is closed. The bonus and strike price animations run in routines of
 * their own.
 */
#include "Game/Store/OutOfCoins/OutOfCoinsPopup.h"

#include "Game/Player/Records/OutOfMovesRecords.h"
#include "Game/Player/User.h"
#include "Game/Store/FreeUnlimitedLivesOnPurchaseHelper.h"
#include "Game/Store/OutOfCoins/OutOfCoinsSaleLayout.h"
#include "Game/Store/WebPayments/PaymentLinkExtraCoins.h"
#include "Game/Store/WebPayments/PaymentLinkToggle.h"

#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// The argument tells whether the override is in force, not whether free lives are given: true
// turns them off, false returns to the normal setting.
static void OverrideFreeLives(bool isOverridden) {
    const ServiceRef<FreeUnlimitedLivesOnPurchaseHelper> lives;
    if (!lives)
        return;
    if (isOverridden)
        lives->OverrideFreeUnlimitedLivesEnabled(false);
    else
        lives->ResetOverride();
}

// The caller picks which time of the context's entry is set. It is saved at once, which matters on
// a pause, after which the app may not come back.
static void Stamp(const std::string &context, void (OutOfCoinsUserData::ForcePopupEntry::*setTime)(int64_t) const) {
    const ServiceRef<User> user;
    const auto entry = user->GetComponent<OutOfCoinsUserData>()->GetOutOfCoinsForcePopupEntry(context);
    (entry.*setTime)(DateTimeUtil::LocalTimestampMilliseconds());
    user->ApplyChanges();
}

// The order must match Bundles(), since Setup pairs the two by index. A swap in just one of them
// would show a bundle in the wrong place.
OutOfCoinsPopup::Layouts OutOfCoinsPopup::SaleLayouts() const {
    return {anchorBundleOutOfCoinsSaleLayout.Get(), dynamicBundle2OutOfCoinsSaleLayout.Get(),
            dynamicBundle3OutOfCoinsSaleLayout.Get()};
}

// Points into the popup's config without copying, so the pointers are good only as long as that
// config.
std::array<const OutOfCoinsService::OutOfCoinsBundleData *, 3> OutOfCoinsPopup::Bundles() const {
    return {&Config().AnchorBundleData, &Config().DynamicBundle2Data, &Config().DynamicBundle3Data};
}

// --- Opening ---

bool OutOfCoinsPopup::Setup() {
    // Clears the outcome of an earlier opening, which would otherwise let OnHideComplete run the
    // wrong callback.
    popupCompleteCondition = PopupCompleteCondition::NONE;
    OverrideFreeLives(true);
    if (chefRuloRigAnimator)
        chefRuloRigAnimator->SetEnabled(true);
    forcedPopup = Config().ForcedPopup;
    for (size_t i = 0; i < 3; ++i)
        SaleLayouts()[i]->Setup(*Bundles()[i], Config().WillAnimate,
                                Delegate(this, &OutOfCoinsPopup::OnSaleLayoutPurchaseAndRewardsSuccess), forcedPopup);
    // The flag is cleared only after the layouts have received it. At the next Setup with the same
    // config they show their bonus at once.
    if (std::exchange(Config().WillAnimate, false))
        ResetChef();
    RefreshPaymentChoice();
    handlers.Add<ApplicationPauseEvent>(this, &OutOfCoinsPopup::OnApplicationPauseEvent);
    return true;
}

// Puts the rig back to its start state, ready for the trigger that ChefRuloAppearStart sets.
// Advancing by 0 applies that state without playing any of it.
void OutOfCoinsPopup::ResetChef() const {
    if (!chefRuloRigAnimator)
        return;
    chefRuloRigAnimator->Rebind();
    chefRuloRigAnimator->Play(OUT_OF_COINS_ANI_CHEF_START_STATE);
    chefRuloRigAnimator->Advance(0);
}

void OutOfCoinsPopup::Display() {
    BasePopup::Display();
    RefreshPaymentChoice();
}

void OutOfCoinsPopup::OnShowComplete() {
    BasePopup::OnShowComplete();
    RefreshPaymentChoice();
}

// Runs in Setup, Display and OnShowComplete, so a change in the service between these steps still
// reaches the toggle.
void OutOfCoinsPopup::RefreshPaymentChoice() const {
    const auto toggle = GetComponentInChildren<PaymentLinkToggle>(true);
    if (!toggle)
        return;
    toggle->Host()->SetActive(PaymentLinkToggle::IsPaymentLinkEnabled());
    toggle->RefreshFromService();
}

void OutOfCoinsPopup::RefreshDisplayedOffers() {
    for (OutOfCoinsSaleLayout *layout : SaleLayouts())
        layout->RefreshPaymentLinkVisuals();
}

// --- What the player does ---

void OutOfCoinsPopup::OnExitButton() {
    // Must be set before Close, because OnHideComplete reads it to choose the callback.
    popupCompleteCondition = PopupCompleteCondition::EXIT_BUTTON;
    Stamp(Config().Context, &OutOfCoinsUserData::ForcePopupEntry::SetCooldownXTs);
    Close();
}

void OutOfCoinsPopup::OnAndroidBackButton() {
    // Does nothing while another popup, such as the store, is on top. Once hiding has begun, a
    // second press must not stamp the cooldown again.
    if (Services::Popup()->CurrentPopup() != this || Hiding())
        return;
    OnExitButton();
    DispatchAndroidBackButtonEvent();
}

// Reached in two ways: a layout reports its rewards as given, or the store has sold the reward
// that was wanted.
void OutOfCoinsPopup::OnSaleLayoutPurchaseAndRewardsSuccess() {
    popupCompleteCondition = PopupCompleteCondition::PURCHASE_AND_REWARDS_SUCCESS;
    Stamp(Config().Context, &OutOfCoinsUserData::ForcePopupEntry::SetCooldownPurchaseTs);
    Close();
}

void OutOfCoinsPopup::OnApplicationPauseEvent(ApplicationPauseEvent &event) {
    // Only the start of a pause is stamped, not the return. The popup stays open.
    if (event.paused)
        Stamp(Config().Context, &OutOfCoinsUserData::ForcePopupEntry::SetCooldownQuitTs);
}

void OutOfCoinsPopup::OnOpenStoreButton() {
    OverrideFreeLives(false);
    storeScriptablePopupSequencer->Execute(Delegate(this, &OutOfCoinsPopup::OnStorePopupSequenceComplete),
                                           Config().StoreContext);
}

void OutOfCoinsPopup::OnStorePopupSequenceComplete() {
    // If the popup was closed in the meantime, Close has already lifted the override. Setting it
    // again here would leave it on with nothing to reset it.
    if (!IsOpen())
        return;
    OverrideFreeLives(true);
    // Without a context or the wanted reward, the popup stays open and the player can still choose
    // a bundle.
    if (Config().StoreContext && Config().StoreContext->TargetRewardBought())
        OnSaleLayoutPurchaseAndRewardsSuccess();
}

// --- Closing ---

void OutOfCoinsPopup::Close() {
    BasePopup::Close();
    // From here on, a pause no longer counts as quitting from this popup.
    handlers.Remove();
    OverrideFreeLives(false);
}

void OutOfCoinsPopup::OnHideComplete() {
    BasePopup::OnHideComplete();
    if (chefRuloRigAnimator)
        chefRuloRigAnimator->SetEnabled(false);
    // The callbacks wait until the popup is hidden. A close without a recorded outcome calls
    // neither of them.
    switch (popupCompleteCondition) {
    case PopupCompleteCondition::EXIT_BUTTON:
        return Config().PopupExit();
    case PopupCompleteCondition::PURCHASE_AND_REWARDS_SUCCESS:
        return Config().PurchaseAndRewardsSuccess();
    case PopupCompleteCondition::NONE:
        Services::GetLogger<OutOfCoinsPopup>().Warn(
            "OutOfCoinsPopup OnHideComplete but no popupCompleteCondition found! Not executing any functionality...");
    }
}

// --- Appearing ---

void OutOfCoinsPopup::ChefRuloAppearStart() const {
    if (chefRuloRigAnimator)
        chefRuloRigAnimator->SetTrigger(APPEAR_TRIGGER);
}

void OutOfCoinsPopup::DoAllSaleLayoutRoutine() {
    // All three are stopped one by one, since the first ends as soon as it has started the other
    // two. Stopping it alone would let an earlier bonus or price routine run on beside the new
    // one.
    allSaleLayoutRoutine.Stop();
    bonusRoutine.Stop();
    strikePriceRoutine.Stop();
    allSaleLayoutRoutine = StartRoutine(AllOfferSaleLayoutRoutine());
}

// Starts both routines side by side and ends at once. The bonuses begin right away, the strike
// prices a second later.
Routine OutOfCoinsPopup::AllOfferSaleLayoutRoutine() {
    bonusRoutine = StartRoutine(BonusRoutine());
    strikePriceRoutine = StartRoutine(StrikePriceRoutine());
    co_return;
}

// The three layouts get their turn at about 0, 0.1 and 0.2 seconds. One without a bonus does
// nothing but still takes up its 0.1 seconds.
Routine OutOfCoinsPopup::BonusRoutine() const {
    for (OutOfCoinsSaleLayout *layout : SaleLayouts()) {
        layout->TweenBonusReward();
        co_await WaitForSeconds(0.1f);
    }
}

// A layout without a discount costs no time. If only the first and third have one, they play at
// about 1 and 1.5 seconds.
Routine OutOfCoinsPopup::StrikePriceRoutine() const {
    co_await WaitForSeconds(1);
    for (OutOfCoinsSaleLayout *layout : SaleLayouts()) {
        if (!layout->HasVisualDiscount())
            continue;
        layout->AnimateStrikePrice();
        co_await WaitForSeconds(0.5f);
    }
}

// --- For analytics ---

Value OutOfCoinsPopup::GetStoreItems() const {
    List items;
    for (const OutOfCoinsService::OutOfCoinsBundleData *bundle : Bundles())
        items.Add(Dictionary{{"sku", bundle->StorekitSku},
                             {"coins", ToText(PaymentLinkExtraCoins::DisplayedQuantity(bundle->RewardModel.Quantity))},
                             {"uiElement", "outOfCoinsSaleLayout"}});
    return items;
}

void OutOfCoinsPopupConfig::Describe(TypeDescription<OutOfCoinsPopupConfig> type) {
    using Self = OutOfCoinsPopupConfig;
    type.Base<PopupConfig>().Fields<&Self::AnchorBundleData, &Self::DynamicBundle2Data, &Self::DynamicBundle3Data>();
}
void OutOfCoinsPopup::Describe(TypeDescription<OutOfCoinsPopup> type) {
    using Self = OutOfCoinsPopup;
    type.Base<BasePopup>()
        .Fields<&Self::anchorBundleOutOfCoinsSaleLayout, &Self::dynamicBundle2OutOfCoinsSaleLayout,
                &Self::dynamicBundle3OutOfCoinsSaleLayout, &Self::chefRuloRigAnimator,
                &Self::storeScriptablePopupSequencer>()
        .Methods<&Self::OnExitButton, &Self::OnOpenStoreButton, &Self::ChefRuloAppearStart,
                 &Self::DoAllSaleLayoutRoutine>();
}
DESCRIBED_TYPE(OutOfCoinsPopupConfig, "Tarrowby.OutOfCoinsPopupConfig")
DESCRIBED_TYPE(OutOfCoinsPopup, "Tarrowby.OutOfCoinsPopup")

}
