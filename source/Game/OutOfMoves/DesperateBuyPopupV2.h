#pragma once

#include "Game/Analytics/IPopUpDataSource.h"
#include "Game/OutOfMoves/DesperateBuyPopupViewSetter.h"
#include "Game/UI/BasePopup.h"

#include "Engine/Services/BusHandlers.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/Future.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Animation/TweenSequence.h"
#include "Hostside/Drawing/SortingLayerName.h"
#include "Hostside/Window/Screen.h"

namespace Norvex {
class CutoutScrimBinding;
}

namespace Norvex {
struct PurchaseSuccessEvent;
struct PurchaseFailureEvent;
struct PurchasePendingEvent;
struct UninitializedStorePurchaseEvent;
}

namespace Tarrowby {

class DesperateBuyAddXMoves;
class HardStoreItem;
class LevelGoalsBannerComponent;
struct HardPurchaseFailure;
struct UnawaitedItemGranted;

// Offers more moves to a player who has run out of them: for coins, for a video, or in a bundle for money. The close
// button may first ask whether he is sure, and show what he would lose in a live event.
//
// A purchase sets "Affirmative" in the game's flow, which puts the moves on the board. Every way out calls Close.
//
// More of the code is in …Purchases.cpp and …Animations.cpp.
class DesperateBuyPopupV2 final : public BasePopup<>, public IPopUpDataSource {
public:
    using PopupState = DesperateBuyPopupState;
    using LossAversionLoad = Tarrowby::LossAversionLoad;
    enum class PurchaseState : int32_t { None, Store, DespBuy, Bundle, VideoAd };

    static constexpr std::string_view BACK_BUTTON_HIDE_TRIGGER = "Hide";
    static constexpr std::string_view BACK_BUTTON_SHOW_TRIGGER = "Show";
    static constexpr std::string_view QUICK_HIDE_TRIGGER = "QuickHide";

    PopupState CurrentPopupState() const { return currentPopupState; }
    void OnShowComplete() override;
    void OnHideComplete() override;
    void Affirmative() override;
    void Close() override;
    std::string GetPopupCd(std::string_view value) const override;

    // --- Called by the buttons. OnCloseButton and OnBackButton act in the next frame. ---

    void OnDesperateBuyButtonClicked();
    void OnBundleClicked();
    void VideoAdButtonOnClick();
    void OnCloseButton();
    void OnBackButton();
    // Makes the popup small so that the board can be seen, or brings it back.
    void TogglePreview();
    void SkipOOMBannerFlow();

    // --- Called by the popup's clips and parts ---

    void ShowStartAnim();
    // Called when an area has come in: 0 is the centre, 1 the top, 2 the bottom.
    void OnAreaShown(int32_t area);
    void ShowBackButton() { TriggerBackButton(BACK_BUTTON_SHOW_TRIGGER); }
    void HideBackButton() { TriggerBackButton(BACK_BUTTON_HIDE_TRIGGER); }
    void DisableRaycastBlocker() { raycastBlocker->SetActive(false); }
    void SetSpotlightStatesMinimize() { SetSpotlightStates(true, true); }
    void SetSpotLightStatesMaximize() { SetSpotlightStates(true, false); }
    void BundleAnim();
    void OnShortDbAnimComplete();

    static void Describe(TypeDescription<DesperateBuyPopupV2> type);

protected:
    void OnCreated() override;
    void OnDisabled() override;
    bool Setup() override;
    void DispatchPopupDisplayedEvent() override;
    void OnAndroidBackButton() override;

private:
    using LossAversionFuture = std::shared_ptr<Norvex::Future<LossAversionLoad>>;

    // The state that is reset each time the popup opens.
    struct Opening {
        // The player's coins when the popup opened. The sale price depends on them, even if he has bought more since.
        int32_t coinsAtStart = 0;
        PurchaseState purchaseState = PurchaseState::None;
        bool canInteract = false;
        bool canPlayVideoAd = false;
        bool rewardedVideoWatched = false;
        bool seenPlusMovesAnimation = false;
        bool hasCountedUp = false;
        bool hasComeIn = false;
        bool isClosing = false;
        std::string lossAversionEventString;
        // The bundle that is being bought.
        std::string bundleProductId;
        std::string bundleLayoutId;
    };

    Animator &PopupAnimator() const { return *GetComponent<Animator>(); }
    bool FtueFreeMovesAvailable() const { return manager->FtueFreeMovesAvailable(); }
    bool CloseBlockedByFtue() const;
    bool AdBlockedByFtue() const { return FtueFreeMovesAvailable() && !manager->AdButtonOptional(); }
    static bool BackButtonEnabled();
    std::string LossAversionEventString() const;

    // --- Opening, closing and screens ---
    void CloseHelper();
    void StopWaiting();
    void ChangePopupState(PopupState state);
    void SetPlacementId() const;
    Routine CloseOneScreen();
    Routine GoBack();
    bool TryAskAreYouSure();
    bool GoalCompletionPercentReached() const;
    LossAversionFuture LoadLossAversion(PopupState screen) const;
    void ShowLossAversion(const LossAversionLoad &load);

    // --- Purchases ---
    bool CanUseVideo() const;
    int32_t CostForNextTier() const;
    void BeginPurchase();
    void OnTransaction(int32_t softCurrencyCost);
    void PayWithCoins(int32_t cost);
    void TakeBundle();
    void TakeBundledMoves();
    void TakeVideoReward();
    void PlayOn();
    void OnAfterVideo(bool success);
    void TakeEarnedMoves();

    void TryForceStore();
    Routine ForceStore(float delay);
    void DoRequestStoreOpen(bool forcedPopup);
    void OnRequestStoreOpenComplete() { EnableInputAfterStoreFlow(); }
    void OnRequestStorePurchaseAndRewardsSuccess();
    void EnableInputAfterStoreFlow();
    void CoverForStore(bool covers) const;
    void ReleaseBlockades();
    void HideChildViewBundles() const;

    void ListenToBundlePurchase(bool listens);
    void OnBundleBought(Norvex::PurchaseSuccessEvent &event);
    void OnBundlePending(Norvex::PurchasePendingEvent &event);
    void OnBundleFailed(Norvex::PurchaseFailureEvent &event);
    void OnBundleRefused(HardPurchaseFailure &event);
    void OnStoreMissing(Norvex::UninitializedStorePurchaseEvent &event);
    void GiveUpBundle(const std::string &sku);
    void OnBundleRewardsShown();
    void OnBundlePaidLate(UnawaitedItemGranted &event);
    static std::shared_ptr<HardStoreItem> FindBundleItem(const std::string &productId);

    // --- Animations ---
    void StartOOMFlow();
    Routine StartOOMBannerRoutine(int32_t milliseconds, std::string_view endTrigger);
    Routine RevealArea(size_t area, float delay);
    void BringInCloseButton();
    void TriggerBackButton(std::string_view trigger) const;
    void TryPlayPlusMovesAnimation();
    void RunDBAdditionsPlusXMovesAnimation();
    void RunBundlePluXMovesAnimation();
    Routine FlyToBundle(Ref<DesperateBuyUIGamePiece> piece, int32_t moves);
    void OnPlusMovesShown();
    void TryPlayFtueFreeMovesAnimation();
    void SetSpotlightStates(bool overlay, bool spotlight);
    void RefreshUICutouts();

    Ref<DesperateBuyPopupViewSetter> childView;
    // Both block taps: raycastBlocker during animations, raycastOverlay while the store is open.
    Ref<SceneObject> raycastBlocker;
    Ref<Image> raycastOverlay;
    Ref<DesperateBuyAddXMoves> addXMovesEffect;
    Ref<DesperateBuyAddXMoves> addXMovesEffectsBundle;
    float bundleAnimTargetDelay = 0.05f;
    Ref<SceneObject> purchaseDisclaimer;
    Ref<Animator> backButtonAnimator;
    Ref<Button> backButton;
    Ref<LevelGoalsBannerComponent> levelGoalsBannerComponent;
    Ref<Norvex::CutoutScrimBinding> cutoutScrimBinding;
    Ref<Image> boardSpotlightImage;
    SortingLayerName scrimSortingLayerName;
    // The close button can be delayed until popupAnimationClip is over. It then grows to scaleIntro in punchTiming *
    // tweenDuration seconds, and settles at its usual size.
    Ref<Transform> closeButton;
    Ref<AnimationClip> popupAnimationClip;
    float tweenDuration = 0;
    float scaleIntro = 1;
    float punchTiming = 0;

    Norvex::ServiceRef<IDesperateBuyManager> manager;
    Opening opening;
    PopupState currentPopupState = PopupState::OutOfMoves;

    Routine screenRoutine;
    Routine forcedStoreRoutine;
    Routine OOMBannerRoutine;
    Routine bundleTargetRoutine;
    std::array<Routine, 3> areaDelayRoutines;
    TweenSequence closeButtonTween;

    bool isScrimVisible = false;
    bool spotLightIsShown = false;
    Ref<Transform> spotlightHolder;
    std::vector<Ref<Image>> cutoutImages;
    Norvex::BusHandlers bundleHandlers;
};

// A tap on this component skips the banner before the offer, once for each Setup.
class DesperateBuyPopupV2TapToSkip final : public Component, public IPointerClickHandler {
public:
    void Setup() { SetEnabled(true); }
    void OnPointerClick(PointerEvent &event) override;

    static void Describe(TypeDescription<DesperateBuyPopupV2TapToSkip> type);

private:
    EventList onTapToSkip;
};

// Resets the three areas of the offer when the animator leaves the state with this behaviour, so that they can come in
// again.
class DesperateBuyPopupV2ShowStateBehavior final : public AnimatorBehaviour {
public:
    static void Describe(TypeDescription<DesperateBuyPopupV2ShowStateBehavior> type);

private:
    void OnStateExited(Animator &animator, const AnimatorStateInfo &state) override;
};

}
