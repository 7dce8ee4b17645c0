/*
 * Runs the wheel's screen from opening to closing. SetupUI shows a price, a message about clock or
 * connection, or nothing when a free spin is about to begin. For each spin the manager draws the
 * prize first, and the wheel then turns to a result that is already settled. When it stops, the
 * player is offered another spin for an advert, or the prize is granted and the screen is set up
 * again. The countdown runs only between spins, and offlineMode holds the result of the last
 * validity check made by SetupUI.
 */
#include "Game/DailySpinner/DailySpinnerV2Popup.h"

#include "Game/Configuration/Constants/Currencies.h"
#include "Game/Configuration/Constants/StoreConstants.h"
#include "Game/DailySpinner/DailySpinnerV2SpinnerAnimator.h"
#include "Game/Events/DailyEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/Rewards/RewardHolderView.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/AnimationClip.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Animation/ClipPlayer.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

static constexpr std::string_view respinBottomTextDescriptionKey = "hourly_spinner_respin_promp";
static constexpr std::string_view bottomTextDescriptionKey = "daily_spinner_want_another_spin_text";
static constexpr std::string_view buyButtonTextKey = "spin_coin_value";
static constexpr std::string_view noConnectionTextKey = "daily_rewards_no_internet";
static constexpr std::string_view clockIssueTextKey = "daily_rewards_device_clock_issue";
static constexpr std::string_view adWatchFailTweenId = "DailySpinnerV2AdWatchFail";
static constexpr NameHash ShowMessageBoxHash = "Show";
// Used when the box belongs to a wheel at rest, for the price or a message. "Show" is for the
// offer that follows a spin.
static constexpr NameHash ShowInstantMessageBoxHash = "ShowInstant";
static constexpr NameHash HideMessageBoxHash = "Hide";
static constexpr NameHash HitMessageBoxHash = "Hit";

// Sets just the listed objects and leaves all others as they are, so each caller has to list what
// an earlier state may have left on.
static void ShowOnly(bool isShown, std::initializer_list<const Ref<SceneObject> *> objects) {
    for (const Ref<SceneObject> *object : objects)
        (*object)->SetActive(isShown);
}

DailySpinnerV2Manager &DailySpinnerV2Popup::Manager() { return *ServiceRef<DailySpinnerV2Manager>(); }

// --- Opening ---

bool DailySpinnerV2Popup::Setup() {
    // Holds back the countdown's free spin while the popup is still opening. OnShowComplete begins
    // a free spin itself and then lets the countdown do so.
    canTimerAutoSpin = false;
    SetupUI();
    skipButtonObject->SetActive(false);
    DisableAdWatchFailText();
    // Setup may run again: adding the same method again has no effect.
    handlers.Add<DailySpinnerV2Changed>(this, &DailySpinnerV2Popup::OnDailySpinnerV2Changed);
    return true;
}

// Brings the wheel and the box to their resting state. It doesn't begin a free spin: callers check
// for one afterwards, and must read offlineMode only after this call, which refreshes it.
void DailySpinnerV2Popup::SetupUI() {
    rewardTweenView->Dismiss();
    spinner->Setup(true);
    bool isClockIssue = false;
    // Validity comes before the question of a free spin, so that none is offered while clock or
    // connection forbids it. isClockIssue has a meaning only when IsValid returns false.
    offlineMode = !Manager().IsValid(isClockIssue);
    if (offlineMode)
        ShowTrouble(isClockIssue);
    else if (Manager().FreeSpinAvailable())
        SetInfoUIEnabled(InfoUIState::Invisible);
    else
        ShowPrice();
}

void DailySpinnerV2Popup::ShowPrice() {
    const auto texts = Services::Translation();
    // Remembers the price on the button. OnBuySpinButton compares it with the current one, so the
    // player never pays a price that wasn't shown.
    shownCost = Manager().SpinCostCoins();
    paidSpinButtonText->SetText(texts->Translate(buyButtonTextKey, shownCost));
    infoBottomDescriptionText->SetText(texts->Translate(bottomTextDescriptionKey));
    infoTopDescriptionText->Host()->SetActive(true);
    infoBottomDescriptionText->Host()->SetActive(true);
    fullDescriptionText->Host()->SetActive(false);
    ShowOnly(false, {&respinButtonObject, &keepButtonObject});
    SetInfoUIEnabled(InfoUIState::Active);
    ShowOnly(true, {&paidSpinButtonObject, &closeButtonObject, &infoTimerObject});
    infoUICanvasAnimator->SetTrigger(ShowInstantMessageBoxHash);
    SetupTimer();
}

void DailySpinnerV2Popup::ShowTrouble(bool isClockIssue) {
    fullDescriptionText->SetText(
        Services::Translation()->Translate(isClockIssue ? clockIssueTextKey : noConnectionTextKey));
    fullDescriptionText->Host()->SetActive(true);
    infoTopDescriptionText->Host()->SetActive(false);
    infoBottomDescriptionText->Host()->SetActive(false);
    ShowOnly(false, {&respinButtonObject, &keepButtonObject, &paidSpinButtonObject, &infoTimerObject});
    SetInfoUIEnabled(InfoUIState::Disabled);
    // Has to follow SetInfoUIEnabled, which hides the close button in every state but Active.
    // Before it, the player would have a message and no such button.
    closeButtonObject->SetActive(true);
    infoUICanvasAnimator->SetTrigger(ShowInstantMessageBoxHash);
    SetupTimer();
}

// Invisible hides the box, Disabled leaves it in view but deaf to input, and Active allows input.
// The first two also take away the close button and the prize, so a caller that wants either must
// show it afterwards. Active brings neither back.
void DailySpinnerV2Popup::SetInfoUIEnabled(InfoUIState state) {
    infoUICanvas->SetAlpha(state == InfoUIState::Invisible ? 0 : 1);
    infoUICanvas->SetInteractable(state == InfoUIState::Active);
    infoUICanvas->SetBlocksRaycasts(state == InfoUIState::Active);
    if (state == InfoUIState::Active)
        return;
    closeButtonObject->SetActive(false);
    rewardTweenView->Dismiss();
}

void DailySpinnerV2Popup::PlayHideInfoBoxAnimation() {
    // Disabled rather than Invisible: the alpha stays at 1, so the hiding animation can be seen,
    // while the buttons already ignore a second press.
    SetInfoUIEnabled(InfoUIState::Disabled);
    infoUICanvasAnimator->SetTrigger(HideMessageBoxHash);
}

void DailySpinnerV2Popup::OnShowComplete() {
    BasePopup::OnShowComplete();
    if (!offlineMode && Manager().FreeSpinAvailable())
        FreeSpin();
    canTimerAutoSpin = true;
}

void DailySpinnerV2Popup::OnDailySpinnerV2Changed() {
    // With the wheel in normal use, a change is ignored, since setting the screen up again could
    // disturb a running spin. It matters only when a message about clock or connection may now be
    // out of date.
    if (!offlineMode)
        return;
    SetupUI();
    if (!offlineMode && Manager().FreeSpinAvailable())
        FreeSpin();
}

// --- The countdown ---

void DailySpinnerV2Popup::SetupTimer() {
    // Leaves the ticker first, so that a repeated call starts from a clean state.
    CleanupTimer();
    // The store calls this when it is done, and the popup may have closed by then.
    if (!IsOpen())
        return;
    SecondTicker::Follow({this, &DailySpinnerV2Popup::OnSecond});
    // Fills in the time without waiting for the first tick. It must come after Follow, because it
    // may begin a free spin, which leaves the ticker. In the other order, the countdown would run
    // on during that spin.
    OnSecond();
}

void DailySpinnerV2Popup::CleanupTimer() { SecondTicker::Leave({this, &DailySpinnerV2Popup::OnSecond}); }

void DailySpinnerV2Popup::OnSecond() {
    bool isClockIssue = false;
    // While the check fails, the text stays as it was and no spin begins. The ticker is still
    // followed, so a later second can go on.
    if (!Manager().IsValid(isClockIssue))
        return;
    // With 5 seconds left, begins is false and the text shows 5 seconds. At 0, it shows 0 and the
    // spin starts, provided that the popup has finished opening.
    const bool begins = canTimerAutoSpin && Manager().FreeSpinAvailable();
    infoTimerText->SetText(
        TimeFormat::SecondsToStandardizedHumanReadable(begins ? 0 : Manager().SecondsUntilNextFreeSpin()));
    if (!begins)
        return;
    FreeSpin();
    PlayHideInfoBoxAnimation();
}

// --- Spins ---

void DailySpinnerV2Popup::FreeSpin() {
    Reward reward;
    // The draw is complete before the wheel moves, and the prize already waits in the player's
    // state. Closing the popup during the animation therefore doesn't lose it.
    const int32_t slot = Manager().Spin(true, reward);
    Spin(slot, reward);
}

void DailySpinnerV2Popup::OnBuySpinButton() {
    // A second press during a spin would pay again and replace the prize that is still waiting.
    if (spinner->Spinning())
        return;
    // The configuration may have changed the price since it was shown.
    if (Manager().SpinCostCoins() != shownCost)
        return ShowPrice();
    int32_t coinsNeeded = 0;
    // The manager requires this check before a spin that costs coins.
    if (Manager().CanAffordSpin(coinsNeeded)) {
        Reward reward;
        const int32_t slot = Manager().Spin(false, reward);
        Spin(slot, reward);
        return PlayHideInfoBoxAnimation();
    }
    // Stops the countdown so that no free spin begins behind the store. The complete action below
    // resumes it.
    CleanupTimer();
    RequestStoreOpen request;
    request.Type = Store::Type::MAIN;
    request.EntryPoint = Store::StoreEntryPoints::COINS;
    // Asks for the full price of a spin: at a price of 100, the target is 100 coins, however many
    // the player already has.
    request.TargetReward =
        std::make_shared<RewardModel>(std::string(Store::Currencies::COINS), Manager().SpinCostCoins());
    request.CompleteActions = {Delegate(this, &DailySpinnerV2Popup::SetupTimer)};
    Services::Event()->Dispatch(request);
}

void DailySpinnerV2Popup::Spin(int32_t slotIndex, const Reward &reward) {
    CleanupTimer();
    skipButtonObject->SetActive(true);
    // Gives the view its prize now, as OfferRespin and a failed advert only display it and rely on
    // this data.
    rewardTweenView->UpdateViewData(reward.get(), true);
    spinner->Spin(slotIndex, reward, Delegate(this, &DailySpinnerV2Popup::OnSpinComplete));
}

void DailySpinnerV2Popup::OnSpinComplete(RewardHolderView *view, const Reward &) {
    skipButtonObject->SetActive(false);
    // While the offer stands, the prize stays ungranted, so that another spin can replace it.
    // Without an offer there is nothing left to decide, and it is granted at once.
    if (Manager().EligibleForRespin())
        OfferRespin(view);
    else
        KeepReward();
}

void DailySpinnerV2Popup::OfferRespin(RewardHolderView *view) {
    // Without the close button, the box leaves the choice between keeping the prize and spinning
    // again.
    ShowOnly(false, {&closeButtonObject, &paidSpinButtonObject, &infoTimerObject});
    ShowOnly(true, {&respinButtonObject, &keepButtonObject});
    infoTopDescriptionText->Host()->SetActive(false);
    fullDescriptionText->Host()->SetActive(false);
    infoBottomDescriptionText->Host()->SetActive(true);
    infoBottomDescriptionText->SetText(Services::Translation()->Translate(respinBottomTextDescriptionKey));
    SetInfoUIEnabled(InfoUIState::Active);
    // The prize's own view takes over from the one on the wheel, so that the prize isn't seen
    // twice. There may be no view on the wheel.
    if (view)
        view->Dismiss();
    // Back to the start before it is displayed, since an earlier flight left it at its end target.
    rewardTweenView->GetTransform()->SetPosition(rewardTweenStartTarget->Position());
    rewardTweenView->Display();
    rewardAnimation->Play(rewardWonAnimation->Name());
    infoUICanvasAnimator->SetTrigger(ShowMessageBoxHash);
}

void DailySpinnerV2Popup::OnRespinButton() {
    // Prepares the wheel first, as TryRespin may call back at once.
    SetInfoUIEnabled(InfoUIState::Invisible);
    spinner->Setup(false);
    // When no advert can play, this takes the same way as an advert that failed. Slot and reward
    // aren't read then.
    if (!Manager().TryRespin(Delegate(this, &DailySpinnerV2Popup::OnAdWatchComplete)))
        OnAdWatchComplete(false, 0, nullptr);
}

void DailySpinnerV2Popup::OnAdWatchComplete(bool success, int32_t slot, const Reward &reward) {
    if (success) {
        SetInfoUIEnabled(InfoUIState::Invisible);
        return Spin(slot, reward);
    }
    // Returns to the offer. Its buttons were never switched off, only the box around them, but the
    // prize was dismissed and has to be displayed again. It is still the one from the last spin
    // and can be kept.
    SetInfoUIEnabled(InfoUIState::Active);
    rewardTweenView->Display();
    ShowAdWatchFailText();
    Services::GetLogger<DailySpinnerV2Popup>().Warn("Daily Spinner V2 Ad Watch Fail: OnAdWatchComplete");
}

// --- The prize ---

void DailySpinnerV2Popup::OnKeepButton() { KeepReward(); }

void DailySpinnerV2Popup::KeepReward() {
    // Normally, the end of the reward popup brings the buttons back. Without one, that is done at once.
    if (!TryGrantSavedReward(Delegate(this, &DailySpinnerV2Popup::OnRewardFlowComplete)))
        OnRewardFlowComplete();
}

// Returns true only if a reward popup was opened, and only then is the callback handed on. False
// doesn't mean that nothing was granted: the prize may have been granted with nothing to show. The
// caller then has to carry on by itself.
bool DailySpinnerV2Popup::TryGrantSavedReward(const Action &onRewardPopupComplete) {
    const auto source = Manager().GrantSavedReward(false);
    const ServiceRef<IRewardFlowManager> flow;
    if (!source || !flow->HasRewards({source.get()}))
        return false;
    flow->ShowPopup({source.get()}, {.onComplete = onRewardPopupComplete});
    return true;
}

void DailySpinnerV2Popup::OnRewardFlowComplete() {
    // The wheel may have been closed while the reward popup was up.
    if (!IsOpen())
        return;
    SetupUI();
    if (!offlineMode && Manager().FreeSpinAvailable())
        FreeSpin();
}

void DailySpinnerV2Popup::DoRewardTween() {
    // The legs are flown one after another. With the default durations, the flight takes 0.12 + 4
    // * 0.03 + 0.23 = 0.47 seconds.
    const Leg legs[] = {{rewardTweenJumpTarget1, rewardTweenJumpCurve1, rewardTweenTarget1Duration},
                        {rewardTweenJumpTarget2, rewardTweenJumpCurve2, rewardTweenTarget2Duration},
                        {rewardTweenJumpTarget3, rewardTweenJumpCurve3, rewardTweenTarget3Duration},
                        {rewardTweenJumpTarget4, rewardTweenJumpCurve4, rewardTweenTarget4Duration},
                        {rewardTweenJumpTarget5, rewardTweenJumpCurve5, rewardTweenTarget5Duration},
                        {rewardTweenEndTarget, rewardTweenEndTargetCurve, rewardTweenTargetEndDuration}};
    // Ends a flight that is still under way, so that two sequences don't move the same view.
    rewardFlight.Kill();
    rewardFlight = TweenSequence();
    // The path is relative to where the prize lands, so that it arrives even if the screen is turned meanwhile.
    Transform &prize = *rewardTweenView->GetTransform();
    for (const Leg &leg : legs)
        rewardFlight.Append(
            TweenStep::MoveLocal(&prize, prize.Parent()->InverseTransformPoint(leg.target->Position()), leg.duration)
                .SetEase(leg.curve));
    rewardFlight.LinkTo(rewardTweenView->Host());
    infoUICanvasAnimator->SetTrigger(HitMessageBoxHash);
}

// --- Adverts that don't play, and the odds ---

void DailySpinnerV2Popup::ShowAdWatchFailText() {
    // A further failure restarts the message instead of running two sequences on one text.
    KillTweens(adWatchFailTweenId);
    Transform &words = *adWatchFailText->GetTransform();
    const Vector3 start = adWatchFailTextStart->Position();
    words.SetPosition(start);
    // The last run faded the text to alpha 0, so it needs its full colour again.
    adWatchFailText->SetColor(Color::White);
    adWatchFailText->Host()->SetActive(true);
    // Only the height changes; x and z stay at the start. The move takes 0.5 seconds, the pause 2
    // and the fade 0.25, so the text is gone after 2.75 seconds.
    TweenSequence()
        .SetId(adWatchFailTweenId)
        .Append(TweenStep::Move(&words, {start.x, adWatchFailTextEnd->Position().y, start.z}, 0.5f)
                    .SetEase(EaseKind::OutCirc))
        .AppendInterval(2)
        .Append(TweenStep::Change(adWatchFailText.Get(), "color", Color(1, 1, 1, 0), 0.25f))
        .OnComplete(Delegate(this, &DailySpinnerV2Popup::DisableAdWatchFailText));
}

void DailySpinnerV2Popup::DisableAdWatchFailText() {
    KillTweens(adWatchFailTweenId);
    adWatchFailText->Host()->SetActive(false);
}

void DailySpinnerV2Popup::OnOddsDisclosureButton() {
    if (Manager().UseOddsDisclosureLink())
        return Manager().OpenOddsDisclosureURL();
    const auto odds = std::make_shared<PopupConfig>();
    odds->type = CanvasViewType::DAILY_SPINNER_V2_ODDS;
    odds->usePooling = false;
    Services::Popup()->DisplayImmediate(odds);
}

// --- Closing ---

void DailySpinnerV2Popup::Close() {
    // Close can be called again by the reward popup after the wheel has closed or while it is
    // hiding. Such a call must not grant or close a second time.
    if (!IsOpen() || Hiding())
        return;
    // Comes before the grant, so that a change announced meanwhile can't set the wheel up again or
    // begin a free spin during closing.
    handlers.Remove();
    CleanupTimer();
    const bool isRewardShown = TryGrantSavedReward(Delegate(this, &DailySpinnerV2Popup::Close));
    // Closes at once if there is no reward popup to wait for, or if the wheel is at rest. Only a
    // wheel that is still turning beneath a reward popup takes the longer way below.
    if (!isRewardShown || !spinner->Spinning())
        return BasePopup::Close();
    // Stops the wheel, but stays open until the reward popup ends, which calls Close again.
    spinner->CancelSpinnerAnimation();
    skipButtonObject->SetActive(false);
}

void DailySpinnerV2Popup::OnHideComplete() {
    BasePopup::OnHideComplete();
    // Waits until the popup is hidden, so that the wheel stays intact while it can still be seen.
    spinner->Cleanup();
    // The message about a failed advert may have up to 2.75 seconds left and would otherwise go on
    // after closing.
    KillTweens(adWatchFailTweenId);
}

// --- The introduction ---

bool DailySpinnerV2FTUEPopup::Setup() {
    // The introduction counts as seen once it is set up, even if the player leaves it without
    // pressing the button.
    ServiceRef<DailySpinnerV2Manager>()->SetFTUECompleted(true);
    // The action captures nothing, so it doesn't depend on this popup still being there when it
    // runs.
    Config().affirmativeActions.push_back(
        [] { Services::Popup()->SetNextPopup(std::make_shared<DailySpinnerV2PopupConfig>()); });
    return true;
}

void DailySpinnerV2Popup::Describe(TypeDescription<DailySpinnerV2Popup> type) {
    using Self = DailySpinnerV2Popup;
    // Lists the scene references and the values that tune the prize's flight. State that belongs
    // to a single run, such as shownCost, canTimerAutoSpin and offlineMode, is left out. The
    // methods are those for the buttons and for the clip that starts the flight.
    type.Base<BasePopup>()
        .Fields<&Self::spinner, &Self::infoUICanvas, &Self::infoUICanvasAnimator, &Self::infoTimerText,
                &Self::infoTimerObject, &Self::infoTopDescriptionText, &Self::infoBottomDescriptionText,
                &Self::fullDescriptionText, &Self::respinButtonObject, &Self::keepButtonObject,
                &Self::paidSpinButtonObject, &Self::paidSpinButtonText, &Self::closeButtonObject,
                &Self::skipButtonObject, &Self::adWatchFailText, &Self::adWatchFailTextStart, &Self::adWatchFailTextEnd,
                &Self::rewardAnimation, &Self::rewardWonAnimation, &Self::rewardTweenView,
                &Self::rewardTweenStartTarget, &Self::rewardTweenJumpTarget1, &Self::rewardTweenJumpTarget2,
                &Self::rewardTweenJumpTarget3, &Self::rewardTweenJumpTarget4, &Self::rewardTweenJumpTarget5,
                &Self::rewardTweenEndTarget, &Self::rewardTweenJumpCurve1, &Self::rewardTweenJumpCurve2,
                &Self::rewardTweenJumpCurve3, &Self::rewardTweenJumpCurve4, &Self::rewardTweenJumpCurve5,
                &Self::rewardTweenEndTargetCurve, &Self::rewardTweenTarget1Duration, &Self::rewardTweenTarget2Duration,
                &Self::rewardTweenTarget3Duration, &Self::rewardTweenTarget4Duration, &Self::rewardTweenTarget5Duration,
                &Self::rewardTweenTargetEndDuration>()
        .Methods<&Self::OnBuySpinButton, &Self::OnRespinButton, &Self::OnKeepButton, &Self::OnOddsDisclosureButton,
                 &Self::DoRewardTween>();
}
void DailySpinnerV2FTUEPopup::Describe(TypeDescription<DailySpinnerV2FTUEPopup> type) { type.Base<BasePopup>(); }
DESCRIBED_TYPE(DailySpinnerV2Popup, "Tarrowby.DailySpinnerV2Popup")
DESCRIBED_TYPE(DailySpinnerV2FTUEPopup, "Tarrowby.DailySpinnerV2FTUEPopup")

}
