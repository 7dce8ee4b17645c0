/*
 * Runs the out-of-moves popup from opening to closing and moves it between its screens. Setup
 * resets the opening, announces the player's coins to the manager and picks the first screen. The
 * close button then leads, where conditions allow, through a question or a view of what is at
 * stake before Close is reached, and the back button returns from there. Later screen changes go
 * through ChangePopupState, which keeps analytics, banner and placement id in step.
 */
#include "Game/OutOfMoves/DesperateBuyPopupV2.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/Adverts/IVideoAdService.h"
#include "Game/Cards/LevelGoalsBanner.h"
#include "Game/EventKit/Level/AbstractLossAversionEventComponent.h"
#include "Game/Events/AdEvents.h"
#include "Game/Events/MoveEvents.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Levels/LevelManager.h"
#include "Game/OutOfMoves/DesperateBuyAddXMoves.h"
#include "Game/OutOfMoves/DesperateBuyConfig.h"
#include "Game/OutOfMoves/DesperateBuyFtueModel.h"
#include "Game/OutOfMoves/TryAgainAdvert.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/Records/OutOfMovesRecords.h"
#include "Game/Player/User.h"
#include "MatchGame/Levels/BlockGoal.h"
#include "MatchGame/Presentation/BoardController.h"

#include "Engine/Assets/AssetService.h"
#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/Configuration/ConfigService.h"
#include "Engine/Services/EngineEvents.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/UI/Tutorials/CutoutScrimBinding.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Scene/SceneObject.h"

namespace Tarrowby {

using namespace Norvex;

// Returns the highest-ranked of the running events in which the player may lose something, or null.
static AbstractLossAversionEventComponent *MostAtStake() {
    const ServiceRef<IEventModelManager> events;
    std::vector<AbstractLossAversionEventComponent *> eligible;
    for (const IEventModel *model : events ? events->AllEvents() : IEventModelManager::Events()) {
        const auto component = model->IsActive() ? model->GetComponent<AbstractLossAversionEventComponent>() : nullptr;
        if (component && component->IsEligible())
            eligible.push_back(component);
    }
    const auto priority = [](const AbstractLossAversionEventComponent *component) {
        return ServiceRef<IDesperateBuyManager>()->LossAversion().GetPriority(component->LossAversionModel());
    };
    // ranges::max must not be called on an empty range, hence the check. On equal priorities the
    // event found first wins.
    return eligible.empty() ? nullptr : std::ranges::max(eligible, {}, priority);
}

// --- Opening and closing ---

void DesperateBuyPopupV2::OnCreated() {
    BasePopup::OnCreated();
    raycastBlocker->SetActive(true);
    Services::Event()->AddEventHandler<ScreenOrientationChangeEvent>(this, &DesperateBuyPopupV2::RefreshUICutouts);
    // This handler and the next are registered apart from the purchase handlers that StopWaiting
    // removes, so a payment or video that completes late is still heard.
    Services::Event()->AddEventHandler<UnawaitedItemGranted>(this, &DesperateBuyPopupV2::OnBundlePaidLate);
    Services::Event()->AddEventHandler<LateVideoRewardEvent>(this, &DesperateBuyPopupV2::TakeEarnedMoves);
}

bool DesperateBuyPopupV2::Setup() {
    // Without a price there is nothing to offer, and the level is lost.
    if (!manager->CurrentTier())
        return false;
    // Activated early, because the popup's parts start animations while they are filled in.
    Host()->SetActive(true);
    opening = {};
    hideTriggerHash = HIDE_TRIGGER;
    const ServiceRef<IVideoAdService> ads;
    ads->SetPlacement(WendalVideoAdsPlacements::OOM, true);
    ads->LoadInterstitial();
    opening.canPlayVideoAd = CanUseVideo() && ads->CanPlay();

    // The manager settles the sale for CurrentTierCosts on this event. The popup keeps the same
    // number, so both judge by the same coins.
    DesperateBuyCoinsAtStart coins;
    coins.Coins = opening.coinsAtStart =
        ServiceRef<User>()->GetComponent<Inventory>()->GetCurrency(Store::Currencies::COINS)->Quantity();
    Services::Event()->Dispatch(coins);

    // The popup has a scrim of its own, through which the board can be seen.
    Config().useOverlay = Config().useSnapshotBackground = false;
    SetSpotlightStates(true, false);
    // Released on closing by CloseHelper, or by OnDisabled if the popup goes away without it.
    Block(BlockadeType::Input);
    raycastOverlay->Host()->SetActive(false);
    raycastBlocker->SetActive(true);
    purchaseDisclaimer->SetActive(false);
    // OnShowComplete turns this off while free moves are available, so it has to be restored for
    // the next opening.
    childView->MainCanvasGroup().SetBlocksRaycasts(true);

    // Set directly, because ChangePopupState could report a displayed popup before it is shown.
    // The banner and the placement id below depend on this state.
    currentPopupState = FtueFreeMovesAvailable() ? PopupState::OutOfMoves_FTUE : PopupState::OutOfMoves;
    childView->Setup(opening.coinsAtStart, opening.canPlayVideoAd);
    childView->SetupDbLevelBanner(currentPopupState);
    SetPlacementId();
    return true;
}

void DesperateBuyPopupV2::DispatchPopupDisplayedEvent() {
    BasePopup::DispatchPopupDisplayedEvent();
    Services::Event()->Dispatch<DesperateBuyPopupDisplayed>();
    // ChangePopupState calls the base version of this method, so a new screen is reported without
    // starting this flow again.
    StartOOMFlow();
}

void DesperateBuyPopupV2::OnShowComplete() {
    opening.hasComeIn = opening.canInteract = true;
    BasePopup::OnShowComplete();
    // From here on, leaving counts as an ignored offer if the flag is still set when CloseHelper
    // runs.
    ServiceRef<User>()->GetComponent<DesperateBuyStats>()->SetIncrementIgnoresScheduled(true);
    const bool isFree = FtueFreeMovesAvailable();
    if (isFree)
        childView->MainCanvasGroup().SetBlocksRaycasts(false);
    TryPlayPlusMovesAnimation();
    TakeEarnedMoves();
    // A closing may have begun in the calls above, and the store must not open over it.
    if (!isFree && !opening.isClosing)
        TryForceStore();
}

void DesperateBuyPopupV2::Affirmative() {
    raycastBlocker->SetActive(true);
    BasePopup::Affirmative();
}

void DesperateBuyPopupV2::Close() {
    // The exchange lets one call through per opening, so a second tap cannot start the advert
    // again or run CloseHelper twice. IsOpen is tested first, because a call on a closed popup
    // would otherwise set isClosing.
    if (!IsOpen() || std::exchange(opening.isClosing, true))
        return;
    opening.canInteract = false;
    raycastBlocker->SetActive(true);
    StopWaiting();
    // A player who has watched a rewarded video is spared this advert. Otherwise the rest of the
    // closing is handed over as its continuation.
    if (opening.rewardedVideoWatched)
        CloseHelper();
    else
        TryAgainAdvert::PlayThen(Delegate(this, &DesperateBuyPopupV2::CloseHelper));
}

void DesperateBuyPopupV2::CloseHelper() {
    ReleaseBlockades();
    const DesperateBuyStats &stats = *ServiceRef<User>()->GetComponent<DesperateBuyStats>();
    // The flag is cleared along with the count, so one showing adds at most 1: 4 ignores become 5,
    // and a further call leaves them at 5.
    if (stats.IncrementIgnoresScheduled()) {
        stats.SetLifetimeDBIgnores(stats.LifetimeDBIgnores() + 1);
        stats.SetIncrementIgnoresScheduled(false);
    }
    childView->HideAndDestroyLossAversionView();
    BasePopup::Close();
}

// Runs in Close and again in OnDisabled, so it has to cope with routines that have already
// stopped.
void DesperateBuyPopupV2::StopWaiting() {
    for (const Routine *routine : {&screenRoutine, &forcedStoreRoutine, &OOMBannerRoutine, &bundleTargetRoutine})
        routine->Stop();
    for (const Routine &routine : areaDelayRoutines)
        routine.Stop();
    if (Services::Event())
        ListenToBundlePurchase(false);
}

void DesperateBuyPopupV2::OnHideComplete() {
    SetSpotlightStates(false, false);
    raycastBlocker->SetActive(false);
    childView->Cleanup();
    addXMovesEffect->Host()->SetActive(false);
    addXMovesEffectsBundle->Host()->SetActive(false);
    BasePopup::OnHideComplete();
}

// Cleans up here as well as after the hide animation, because the popup may be disabled without that animation.
void DesperateBuyPopupV2::OnDisabled() {
    StopWaiting();
    RemoveAllBlockadeTokens();
    if (cutoutScrimBinding && cutoutScrimBinding->HasInstance())
        SetSpotlightStates(false, false);
}

// Holds the player back only while free moves are available and the FTUE model keeps the close
// button off.
bool DesperateBuyPopupV2::CloseBlockedByFtue() const {
    const DesperateBuyFtueModel *model = DesperateBuyFtueModel::Find();
    return FtueFreeMovesAvailable() && model && !model->CloseButtonEnabled();
}

void DesperateBuyPopupV2::OnAndroidBackButton() {
    if (!CloseBlockedByFtue() && !opening.isClosing)
        BasePopup::OnAndroidBackButton();
}

// --- Screens ---

void DesperateBuyPopupV2::ChangePopupState(PopupState state) {
    // The exchange stores the new state and compares the old one, so choosing the current screen
    // again sends no event and leaves the banner alone.
    if (std::exchange(currentPopupState, state) != state) {
        // Analytics count each screen as a popup of its own.
        BasePopup::DispatchPopupDisplayedEvent();
        childView->SetupDbLevelBanner(state);
    }
    // Runs even if the screen stays the same, since the tier in the id may have changed.
    SetPlacementId();
}

void DesperateBuyPopupV2::OnCloseButton() {
    // A new tap replaces the pending one, even if that is still loading a loss-aversion view, so
    // two taps do not open two screens.
    screenRoutine.Stop();
    if (!opening.isClosing)
        screenRoutine = StartRoutine(CloseOneScreen());
}

void DesperateBuyPopupV2::OnBackButton() {
    screenRoutine.Stop();
    if (!opening.isClosing)
        screenRoutine = StartRoutine(GoBack());
}

// Goes one step towards the exit. If an event is at stake, its view comes first. Otherwise
// OutOfMoves may turn into AreYouSure, and the remaining cases close the popup.
Routine DesperateBuyPopupV2::CloseOneScreen() {
    co_await NextFrame();
    const PopupState screen = currentPopupState;
    if (screen == PopupState::OutOfMoves || screen == PopupState::AreYouSure) {
        const LossAversionFuture load = LoadLossAversion(screen);
        co_await load;
        // The event may have ended while its view was loading.
        if (load->Value().IsActive && load->Value().LossAversionEventComponent)
            co_return ShowLossAversion(load->Value());
    }
    if (screen != PopupState::OutOfMoves || !TryAskAreYouSure())
        Close();
}

Routine DesperateBuyPopupV2::GoBack() {
    co_await NextFrame();
    if (currentPopupState == PopupState::AreYouSure) {
        ChangePopupState(PopupState::OutOfMoves);
        PopupAnimator().SetTrigger("Back");
    } else if (currentPopupState == PopupState::LossAversion) {
        // When the question is required, the loss view can be reached from AreYouSure alone, so
        // that is where Back leads.
        const bool asksAgain = manager->LossAversion().RusRequired;
        childView->HideAndDestroyLossAversionView();
        // Cleared before the next screen is reported, because GetPopupCd appends this text on any
        // screen.
        opening.lossAversionEventString.clear();
        OnButtonClickedForTracking(*backButton);
        ChangePopupState(asksAgain ? PopupState::AreYouSure : PopupState::OutOfMoves);
        PopupAnimator().SetTrigger(asksAgain ? "Back" : "ShortcutLossAversionBack");
    }
}

bool DesperateBuyPopupV2::TryAskAreYouSure() {
    if (!GoalCompletionPercentReached() || !IAgeGateService::IsGranted(AgePermission::SocialNetworks))
        return false;
    ChangePopupState(PopupState::AreYouSure);
    PopupAnimator().SetTrigger("Quit");
    return true;
}

bool DesperateBuyPopupV2::GoalCompletionPercentReached() const {
    const auto &levels = dynamic_cast<const LevelManager &>(*ServiceRef<MatchGame::ILevelManager>());
    // A start count below 1 is turned away here, as it would make the division below meaningless.
    if (!levels.GetBoardController() || levels.GameStartGoalCount() < 1)
        return false;
    const int32_t left =
        levels.GetBoardController()->CurrentBoard()->GetSimulator().GetBlockGoalSet()->TotalGoalCount();
    // With 20 goals at the start and 4 left, the share is 0.2, which passes a limit of 0.25. The
    // limit is thus compared as a fraction, and a smaller one demands more progress.
    return float(left) / float(levels.GameStartGoalCount()) <= manager->MinRemainingPercent();
}

bool DesperateBuyPopupV2::BackButtonEnabled() {
    return ServiceRef<IDesperateBuyManager>()->LossAversion().BackButtonEnabled;
}

// The future gets an empty value at once when there is nothing to show, and otherwise its value
// when the load calls back, even without a view. A path that set no value would leave
// CloseOneScreen waiting and the popup open.
DesperateBuyPopupV2::LossAversionFuture DesperateBuyPopupV2::LoadLossAversion(PopupState screen) const {
    const auto load = std::make_shared<Future<LossAversionLoad>>();
    const LossAversionConfig &settings = manager->LossAversion();
    // On the first screen the view is held back if the question has to come before it.
    const bool mayShow = settings.Enabled && !IAgeGateService::IsKnownToBeUnderAge() &&
                         !(screen == PopupState::OutOfMoves && settings.RusRequired);
    const Ref<AbstractLossAversionEventComponent> component = mayShow ? MostAtStake() : nullptr;
    if (!component) {
        load->SetValue({});
        return load;
    }
    Services::Asset()->Load<SceneObject>(component->ViewTemplate())->WithValue([=](const Ref<SceneObject> &view) {
        if (!view)
            Services::GetLogger<DesperateBuyPopupV2>().Error(
                "DesperateBuyPopupV2 OnLossAversionPrefabLoaded null ctx or loadedPrefab!");
        load->SetValue(view && component ? LossAversionLoad{true, view, component} : LossAversionLoad());
    });
    return load;
}

void DesperateBuyPopupV2::ShowLossAversion(const LossAversionLoad &load) {
    // Stored before ChangePopupState, which puts it into the placement id.
    opening.lossAversionEventString = load.LossAversionEventComponent->AnalyticsId();
    ChangePopupState(PopupState::LossAversion);
    PopupAnimator().SetTrigger("LossAversionShow");
    childView->BuildLossAversionView(load, Delegate(this, &DesperateBuyPopupV2::OnBackButton));
}

// --- Analytics ---

std::string DesperateBuyPopupV2::LossAversionEventString() const {
    return opening.lossAversionEventString.empty() ? "" : "_" + opening.lossAversionEventString;
}

void DesperateBuyPopupV2::SetPlacementId() const {
    std::string suffix;
    if (currentPopupState == PopupState::LossAversion)
        suffix = "_LossAversion" + LossAversionEventString();
    else if (currentPopupState == PopupState::AreYouSure)
        suffix = "_AreYouSure";
    // With tier index 1 and an event whose id is X, the loss view gives
    // out_of_moves_popup_1_LossAversion_X.
    manager->SetPlacementId(Format("out_of_moves_popup_{0}{1}", manager->CurrentTierIndex(), suffix));
    if (IDesperateBuyBundle *bundle = childView->Bundle())
        bundle->SetAppendPlacementID(suffix);
}

std::string DesperateBuyPopupV2::GetPopupCd(std::string_view value) const {
    // Indexed by the number of the state, so the order has to match DesperateBuyPopupState.
    static constexpr std::string_view SCREENS[] = {"OutOfMoves", "_AreYouSure", "OutOfMoves_FTUE", "LossAversion"};
    const std::string_view price = FtueFreeMovesAvailable()                        ? "_FTUE"
                                   : manager->CanUseAutoSale(opening.coinsAtStart) ? "_Discount"
                                                                                   : "";
    // The tier counts from 1 here, but from 0 in the placement id. The value "buy" at index 1 with
    // the sale price gives buy_Discount_Tier2_AreYouSure while that question is shown.
    return Format("{0}{1}_Tier{2}{3}{4}", value, price, manager->CurrentTierIndex() + 1,
                  SCREENS[size_t(currentPopupState)], LossAversionEventString());
}

void DesperateBuyPopupV2::Describe(TypeDescription<DesperateBuyPopupV2> type) {
    using Self = DesperateBuyPopupV2;
    type.Base<BasePopup>()
        .Fields<&Self::childView, &Self::raycastBlocker, &Self::raycastOverlay, &Self::addXMovesEffect,
                &Self::addXMovesEffectsBundle, &Self::bundleAnimTargetDelay, &Self::purchaseDisclaimer,
                &Self::backButtonAnimator, &Self::backButton, &Self::levelGoalsBannerComponent,
                &Self::cutoutScrimBinding, &Self::boardSpotlightImage, &Self::scrimSortingLayerName, &Self::closeButton,
                &Self::popupAnimationClip, &Self::tweenDuration, &Self::scaleIntro, &Self::punchTiming>()
        .Methods<&Self::OnDesperateBuyButtonClicked, &Self::OnBundleClicked, &Self::VideoAdButtonOnClick,
                 &Self::OnCloseButton, &Self::OnBackButton, &Self::TogglePreview, &Self::SkipOOMBannerFlow,
                 &Self::ShowStartAnim, &Self::OnAreaShown, &Self::ShowBackButton, &Self::HideBackButton,
                 &Self::DisableRaycastBlocker, &Self::SetSpotlightStatesMinimize, &Self::SetSpotLightStatesMaximize,
                 &Self::BundleAnim, &Self::OnShortDbAnimComplete>();
}
DESCRIBED_TYPE(DesperateBuyPopupV2, "Tarrowby.DesperateBuyPopupV2")

}
