/*
 * Runs a wheel that a motor turns until the player stops it. Begin chooses between spinning, the
 * panel for buying spins and the connection panel; a watched advert or a completed purchase goes
 * straight to Spin. StopSpinner uses up the spin, has the manager grant a prize and picks an angle
 * in its wedge, and the Stop routine then eases the wheel there and shows the reward. currentState
 * and stopRoutine together tell whether a new spin may begin. ShowPrizes must have filled the slot
 * and fallback maps before a spin is stopped.
 */
#include "Game/DailySpinner/DailySpinnerWidget.h"

#include "Game/Adverts/IVideoAdService.h"
#include "Game/Configuration/Constants/StoreConstants.h"
#include "Game/Configuration/Constants/TimeboxNames.h"
#include "Game/Configuration/Economy/StoreItems.h"
#include "Game/DailySpinner/WheelAngle.h"
#include "Game/Debug/IDebugService.h"
#include "Game/Events/DailyEvents.h"
#include "Game/Events/StoreEvents.h"
#include "Game/Events/StorePopupEvents.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/User.h"
#include "Game/Rewards/RewardKeys.h"
#include "Game/Rewards/Strategies/BoosterRewards.h"
#include "Game/Store/IPurchaseService.h"
#include "Game/UI/Controls/ButtonStateController.h"

#include "Engine/Analytics/ClickEvents.h"
#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Rewards/IRewardService.h"
#include "Engine/Rewards/PayoutTable.h"
#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/UI/Screens/CanvasView.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Random.h"
#include "Foundation/Text.h"
#include "Hostside/Canvas/Selectable.h"
#include "Hostside/Frames/FrameTime.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// The coin button and the advert button both take their wording from this key.
static constexpr std::string_view extraSpinKey = "daily_spinner_spin_coin_button";

static ITimeboxService::Timebox SpinnersCooldown() {
    return ServiceRef<ITimeboxService>()->GetEvent(TimeboxEventType::DAILY_SPINNER_COOLDOWN);
}

void DailySpinnerWidget::OnCreated() {
    AbstractBindableComponent::OnCreated();
    HideRewardFlow = true;
    // Kept as the place to which OnLateUpdate returns the flapper each frame.
    initialFlapperPosition = flapper->LocalPosition();
}

// Physics may only turn the wheel and the flapper, not move them.
void DailySpinnerWidget::OnLateUpdate() {
    spinnerParent->SetLocalPosition(Vector3::Zero);
    flapper->SetLocalPosition(initialFlapperPosition);
}

// --- Binding ---

void DailySpinnerWidget::Bind() {
    ShowPrizes();
    // The flag is set only once the debug service is present and enabled, so repeated binding
    // makes one button, and a service enabled later still gets its own.
    if (const ServiceRef<IDebugService> debug; debug && debug->Enabled() && !std::exchange(hasResetButton, true))
        debug->CreateDebugButton(*resetButtonTransform, Delegate(this, &DailySpinnerWidget::ResetTimer), "Reset Timer");
    ShowWhatIsSold();
    // Each change reruns the choice of panel. Begin itself ignores the event while the wheel turns
    // or a reward is pending.
    handlers.Add<DailySpinnerChanged>(this, &DailySpinnerWidget::Begin);
    // After a visit to the store, which hides the wheel, the panel for buying spins may still be open.
    if (buyPopupView->IsShowing()) {
        SecondTicker::Follow({this, &DailySpinnerWidget::OnSecond});
        OnSecond();
    }
}

// Ends a running stop without showing the reward popup. The prize was already requested from the
// manager in StopSpinner, so only the display is cut short.
void DailySpinnerWidget::Unbind() {
    std::exchange(stopRoutine, {}).Stop();
    StopBackgroundSound();
    // Also makes a background sound that finishes loading after this point stop itself, since its
    // callback looks for the Spinning state.
    currentState = SpinnerState::Unknown;
    SetMotorOn(false);
    SecondTicker::Leave({this, &DailySpinnerWidget::OnSecond});
    prizeSlotDataMap.clear();
    handlers.Remove();
}

// Prizes, wedges and slot data are matched by index, so their order must agree. If the counts
// differ, the surplus on either side is ignored: with eight wedges and six prizes, the last two
// wedges keep what they showed.
void DailySpinnerWidget::ShowPrizes() {
    WeightedPayoutTable *table = manager->PayoutTable();
    // Without a table the list is empty, which leaves both maps empty and the wedges unchanged.
    const RewardModels prizes = table ? table->GetAllPossiblePayouts(true, false) : RewardModels{};
    rewardFallbackMap.clear();
    for (size_t i = 0; i < std::min(wedgeList.size(), prizes.size()); ++i) {
        if (auto *wedge = wedgeList[i]->GetComponent<DailySpinnerWedge>())
            ShowPrize(*wedge, prizes[i]);
    }
    prizeSlotDataMap.clear();
    // Keyed by reward and quantity, because StopSpinner has to find the wedge from the granted
    // prize alone. Of two equal prizes, the later slot replaces the earlier one.
    for (size_t i = 0; i < std::min(prizeSlotData.size(), prizes.size()); ++i)
        prizeSlotDataMap.insert_or_assign({prizes[i].Key, prizes[i].Quantity}, prizeSlotData[i]);
}

void DailySpinnerWidget::ShowPrize(DailySpinnerWedge &wedge, const RewardModel &prize) {
    wedge.amount->SetText(GetAmountText(prize));
    const ServiceRef<IRewardService> rewards;
    // The lookup with the flag set is preferred; the plain one is used only when that finds
    // nothing.
    IRewardStrategy *strategy = rewards->GetReward(prize.Key, true);
    if (!strategy)
        strategy = rewards->GetReward(prize.Key);
    // The amount is already set at this point, but the wedge keeps its old picture.
    if (!strategy)
        return;
    // A strategy with another key stands in for the prize. What it generates is remembered under
    // the prize's own key, and StopSpinner passes the map to GrantReward.
    if (strategy->Key() != prize.Key)
        rewardFallbackMap[prize.Key] = rewards->Generate(prize.Key, prize.Quantity, true);
    wedge.ShowIcon(strategy->GetAsset(RewardAssetKeys::ICON));
}

std::string DailySpinnerWidget::GetAmountText(const RewardModel &prize) {
    const ServiceRef<IRewardService> rewards;
    const std::shared_ptr<RewardModel> concrete = rewards->Generate(prize.Key, prize.Quantity, true);
    // Falls back to the prize as configured when nothing could be generated from it.
    const RewardModel &shown = concrete ? *concrete : prize;
    // Timed rewards show a duration instead of a count. For the others, a quantity of 5 reads x5
    // and a quantity of 1 shows nothing.
    if (const auto *timed = dynamic_cast<const TimedReward *>(rewards->GetReward(shown.Key)))
        return timed->GetTimeFromQuantity(shown);
    return shown.Quantity < 2 ? "" : "x" + ToText(shown.Quantity);
}

// --- Spinning ---

void DailySpinnerWidget::Begin() {
    // The state alone isn't enough: during the wait before the reward it is already Stopped, while
    // stopRoutine is still set.
    if (currentState == SpinnerState::Spinning || stopRoutine)
        return;
    if (manager->CanSpin())
        Spin();
    else if (manager->IsValid())
        ShowBuyPopup();
    else
        ShowConnectionPopup();
}

// Doesn't ask whether a spin is available. Begin has checked that, and the advert and purchase
// callbacks come here once they have succeeded.
void DailySpinnerWidget::Spin() {
    // Set before the sound starts, because the sound's callback stops it again in any other state.
    currentState = SpinnerState::Spinning;
    PlayBackgroundSound();
    SetStopButton(true);
    oddsDisclosure->SetActive(true);
    ShowPanels(nullptr);
    SecondTicker::Leave({this, &DailySpinnerWidget::OnSecond});
    SetMotorOn(true);
}

void DailySpinnerWidget::PlayBackgroundSound() {
    if (backgroundSoundController)
        return backgroundSoundController->Play(backgroundSoundVolume);
    if (!backgroundSound)
        return;
    Services::Sound()->PlaySound(backgroundSound.Get(), backgroundSoundVolume,
                                 {this, [this](const SoundService::SoundController &controller) {
                                      // Stored before the check below, since StopBackgroundSound
                                      // reaches the sound only through this field.
                                      backgroundSoundController = controller;
                                      // Stops a sound that was loaded only after the wheel had stopped.
                                      if (currentState != SpinnerState::Spinning)
                                          StopBackgroundSound();
                                  }});
}

void DailySpinnerWidget::StopBackgroundSound() {
    // Emptying the field makes a second call harmless, and the next spin requests the sound
    // afresh.
    if (const auto sound = std::exchange(backgroundSoundController, nullptr))
        sound->Stop();
}

// Switches the motor and the wheel's physics body together, so with both off the wheel stands
// still. Stop turns off the motor alone, because the body must stay simulated while the wheel
// slows.
void DailySpinnerWidget::SetMotorOn(bool isOn) {
    wheelHinge->SetUsesMotor(isOn);
    if (Body2D *wheel = wheelHinge->GetComponent<Body2D>())
        wheel->SetSimulated(isOn);
    if (!isOn)
        return;
    // Works on a copy and writes it back, which changes the speed and keeps the joint's other
    // motor settings. The minus sign makes the turn clockwise: 180 becomes -180.
    JointMotor motor = wheelHinge->Motor();
    motor.speed = -spinnerVelocity;
    wheelHinge->SetMotor(motor);
}

void DailySpinnerWidget::StopSpinner() {
    // Ignores a second press, as the state has moved on to Stopping by then.
    if (currentState != SpinnerState::Spinning)
        return;
    // Forgets the cached answer, so the buy panel shown after this spin asks the advert service
    // again.
    canPlayAd.reset();
    AppItemClickedEvent click;
    click.itemID = Name();
    click.Identifier = SPIN_BUTTON_NAME;
    Services::Event()->Dispatch(click);
    stopButton->SetInteractable(false);

    // The spin is used and the prize requested before the wheel slows down. The routine that
    // follows only displays the result, so it can be cancelled at any moment.
    manager->ConsumeSpin();
    const std::optional<RewardModel> prize = manager->GrantReward(rewardFallbackMap);
    const auto slot = prize ? prizeSlotDataMap.find({prize->Key, prize->Quantity}) : prizeSlotDataMap.end();
    const bool hasSlot = slot != prizeSlotDataMap.end();
    // A wedge that begins at 90 degrees gives a target between 90 and 116, which keeps the wheel
    // off the rest of the wedge. A prize without a wedge, or no prize, may stop anywhere.
    const float target = SharedRandom().NextFloat(hasSlot ? slot->second.Angle : 0,
                                                  hasSlot ? slot->second.Angle + prizeAngleRange : 360);
    stopAngle = WheelAngleOf(*spinnerParent);
    // Stop adds shares of this distance to stopAngle, so both stay fixed until the wheel rests.
    distanceToTarget = WheelWay(stopAngle, target, 1);
    currentState = SpinnerState::Stopping;
    Services::Event()->Dispatch<StorePurchaseBooster>();
    stopRoutine = StartRoutine(Stop());
}

Routine DailySpinnerWidget::Stop() {
    // Ends only the motor: the wheel still has to push the flapper.
    wheelHinge->SetUsesMotor(false);
    const float curveTime = stopRotationCurve.EndTime();
    for (float part = 0; part < 1;) {
        co_await NextFrame();
        part += FrameTime::Delta() / timeToStop;
        // The curve gives the share of the distance covered, so it has to end at 1 for the wheel
        // to rest on the target.
        TurnWheelTo(*spinnerParent, stopAngle + stopRotationCurve.Evaluate(part * curveTime) * distanceToTarget);
        // The volume falls in step with the time, to three quarters after a quarter of it. The
        // lower bound catches a last frame that takes part past 1.
        if (backgroundSoundController)
            backgroundSoundController->SetVolume(backgroundSoundVolume * std::max(0.0f, 1 - part));
    }
    currentState = SpinnerState::Reward;
    SetStopped();
    co_await WaitForSeconds(preRewardCooldownTime);
    CompleteAnimation();
    ShowBuyPopup();
}

void DailySpinnerWidget::SetStopped() {
    currentState = SpinnerState::Stopped;
    SetMotorOn(false);
    StopBackgroundSound();
}

void DailySpinnerWidget::CompleteAnimation() {
    // Cleared here for both the normal and the cancelled ending; until then Begin refuses to
    // start.
    stopRoutine = {};
    manager->ShowRewardPopup();
}

// Leaves the wheel at the angle it has reached and skips both the wait and the buy panel. Does
// nothing when no stop is under way.
void DailySpinnerWidget::CancelSpinnerAnimation() {
    if (!stopRoutine)
        return;
    stopRoutine.Stop();
    SetStopped();
    CompleteAnimation();
}

// --- Further spins ---

bool DailySpinnerWidget::CanPlayVideoAd() {
    // Asks the service once and keeps the answer, whether yes or no, until StopSpinner resets it.
    if (!canPlayAd) {
        const ServiceRef<IVideoAdService> adverts;
        adverts->SetPlacement(WendalVideoAdsPlacements::EXS, true);
        canPlayAd = adverts->CanPlay();
    }
    return *canPlayAd;
}

void DailySpinnerWidget::ShowVideo() {
    const ServiceRef<IVideoAdService> adverts;
    adverts->SetPlacement(WendalVideoAdsPlacements::EXS, true);
    adverts->Play({this, [this](bool success) {
                       if (!success)
                           return;
                       // Starts and stops in one go, so the wheel goes straight into its final
                       // turn. Spin has to come first, because StopSpinner returns in any state
                       // but Spinning.
                       Spin();
                       StopSpinner();
                   }});
}

std::string DailySpinnerWidget::ProductId() const {
    const auto item = manager->StoreItem();
    return item ? item->ProductId : "";
}

// Goes ahead only at the price the player has seen. If it differs, the texts and shownCost are
// refreshed and nothing is bought, so another press accepts the new price.
void DailySpinnerWidget::BuySpin() {
    const auto item = manager->StoreItem();
    if (!item)
        return;
    // The configuration may have changed the price since it was shown.
    if (item->Cost != shownCost)
        return UpdateBuyTexts();
    const int32_t coins =
        ServiceRef<User>()->GetComponent<Inventory>()->GetCurrency(Store::Currencies::COINS)->Quantity();
    if (coins >= item->Cost)
        return ServiceRef<Tarrowby::IPurchaseService>()->Purchase(static_cast<IPurchaseContext &>(*this));
    RequestStoreOpen request;
    request.Type = Store::Type::MAIN;
    request.EntryPoint = Store::StoreEntryPoints::COINS;
    // Names the full price, not the shortfall: a player with 20 coins facing a price of 50 is sent
    // to the store with 50.
    request.TargetReward = std::make_shared<RewardModel>(std::string(Store::Currencies::COINS), item->Cost);
    Services::Event()->Dispatch(request);
}

void DailySpinnerWidget::OnComplete(bool success) {
    if (!success)
        return;
    // The purchase is counted and the change applied before the wheel starts.
    manager->SetExtraSpinsPurchased(manager->ExtraSpinsPurchased() + 1);
    ServiceRef<User>()->ApplyChanges();
    Spin();
}

void DailySpinnerWidget::ShowInsufficientFunds() { Services::Event()->Dispatch<InsufficientFundsEvent>(); }
void DailySpinnerWidget::OpenOddsDisclosure() { manager->OpenOddsDisclosure(); }

// --- The panels ---

void DailySpinnerWidget::ShowPanels(const CanvasView *shown) {
    for (const Ref<CanvasView> &panel : {commonPopupView, buyPopupView, overlayView, connectionPopupView}) {
        const bool isCommon = panel == commonPopupView || panel == overlayView;
        shown && (isCommon || panel.Get() == shown) ? panel->ShowView() : panel->HideView();
    }
}

void DailySpinnerWidget::SetStopButton(bool isThere) {
    stopButton->Host()->SetActive(isThere);
    stopButton->SetInteractable(isThere);
}

void DailySpinnerWidget::ShowWhatIsSold() {
    const bool isSold = manager->CanBuyExtraSpin();
    buyNowObject->SetActive(isSold);
    buyButton->SetActive(isSold);
}

// Reached from Begin when no spin is left and from Stop after each reward, so it sets up the whole
// resting state itself.
void DailySpinnerWidget::ShowBuyPopup() {
    SetStopped();
    UpdateBuyTexts();
    ShowPanels(buyPopupView.Get());
    const bool hasVideo = CanPlayVideoAd();
    videoButton->Host()->SetActive(hasVideo);
    // The showing is reported only while the widget is active, since the panel can be prepared
    // while it is hidden.
    if (hasVideo && IsActiveAndEnabled())
        ServiceRef<IVideoAdService>()->DispatchAdButtonShowed();
    SecondTicker::Follow({this, &DailySpinnerWidget::OnSecond});
    // Fills in the countdown at once instead of leaving the old text until the next tick.
    OnSecond();
    SetStopButton(false);
    ShowWhatIsSold();
}

void DailySpinnerWidget::UpdateBuyTexts() {
    const std::string spin = Services::Translation()->Translate(extraSpinKey);
    const auto item = manager->StoreItem();
    // Must change together with the label, because BuySpin compares the current price with this
    // value.
    shownCost = item ? item->Cost : 0;
    const std::string cost = item ? ToText(shownCost) : "";
    buyButtonLabel->SetText(spin + "  <sprite name=\"coin\">" + cost);
    // The object's name carries the price too, such as BuyExtraSpinButton50.
    buyButton->SetName("BuyExtraSpinButton" + cost);
    videoButtonText->SetText(spin + " <sprite name=\"video\">");
}

void DailySpinnerWidget::ShowConnectionPopup() {
    Services::GetLogger<DailySpinnerWidget>().Info("[DailySpinnerLogs] Showing Connection Popup. SpinnerEnabled: {0} "
                                                   "IsValid: {1} ConnectionService: {2} Device Time: {3}",
                                                   manager->SpinnerEnabled(), manager->IsValid(),
                                                   ServiceRef<IConnectionService>()->Connected(),
                                                   DateTimeUtil::LocalTimestampSeconds());
    SetStopped();
    ShowPanels(connectionPopupView.Get());
    SecondTicker::Leave({this, &DailySpinnerWidget::OnSecond});
    SetStopButton(false);
    // Spin shows the odds button again.
    oddsDisclosure->SetActive(false);
}

void DailySpinnerWidget::OnSecond() {
    // Skips the work while the text is hidden. A cooldown that has already ended shows as zero,
    // not as a negative time.
    if (timerText->IsActiveAndEnabled())
        timerText->SetText(TimeFormat::SecondsToStandardizedHumanReadable(
            std::max<int64_t>(0, SpinnersCooldown()->EndTime() - DateTimeUtil::GetUnixTime())));
}

void DailySpinnerWidget::ResetTimer() {
    // The cooldown isn't touched while the wheel is coming to rest.
    if (currentState == SpinnerState::Stopping)
        return;
    ServiceRef<ITimeboxService>()->RemoveEvent(TimeboxEventType::DAILY_SPINNER_COOLDOWN);
    timerText->SetText(TimeFormat::SecondsToStandardizedHumanReadable(0));
}

void DailySpinnerWedge::Describe(TypeDescription<DailySpinnerWedge> type) {
    type.Base<Component>()
        .Fields<&DailySpinnerWedge::rewardImage, &DailySpinnerWedge::amount, &DailySpinnerWedge::wedgeBackground>();
}
void DailySpinnerWidget::PrizeSlotData::Describe(TypeDescription<PrizeSlotData> type) {
    using Self = PrizeSlotData;
    // The image is registered under a capitalised name, unlike its member, so renaming either side
    // needs care.
    type.Field<&Self::image>("Image").Fields<&Self::Text, &Self::Angle, &Self::usedFallback>();
}
void DailySpinnerWidget::Describe(TypeDescription<DailySpinnerWidget> type) {
    using Self = DailySpinnerWidget;
    // Lists the configurable fields and the methods callable by name. Running state such as
    // currentState and the prize maps is left out.
    type.Base<AbstractBindableComponent>()
        .Interface<IWendalPurchaseContextWithItem>()
        .Fields<&Self::wheelHinge, &Self::flapper, &Self::spinnerParent, &Self::spinnerVelocity, &Self::prizeSlotData,
                &Self::stopButton, &Self::timeToStop, &Self::preRewardCooldownTime, &Self::stopRotationCurve,
                &Self::commonPopupView, &Self::buyPopupView, &Self::overlayView, &Self::connectionPopupView,
                &Self::timerText, &Self::buyButtonLabel, &Self::oddsDisclosure, &Self::backgroundSound,
                &Self::backgroundSoundVolume, &Self::wedgeList, &Self::buyButton, &Self::buyNowObject,
                &Self::videoButton, &Self::videoButtonText, &Self::resetButtonTransform>()
        .Methods<&Self::StopSpinner, &Self::BuySpin, &Self::ShowVideo, &Self::OpenOddsDisclosure,
                 &Self::ShowInsufficientFunds>();
}
DESCRIBED_TYPE(DailySpinnerWedge, "Tarrowby.DailySpinnerWedge")
DESCRIBED_TYPE(DailySpinnerWidget, "Tarrowby.DailySpinnerWidget")

}
