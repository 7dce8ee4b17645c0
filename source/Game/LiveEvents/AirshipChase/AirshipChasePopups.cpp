/*
 * Fills and drives the popups of the day and night airship races: start, info, progress, prize and
 * the day race's end texts. Shared template bases set title, texts, pictures and theme on setup,
 * and the concrete classes add what differs through virtual functions. A progress popup follows
 * the second ticker from setup until it is hidden. The night popup asks the servers for the result
 * when the time is over, while the day popup reads it from its event layer. Claiming leads through
 * ShowPrize to OnPrizeShown, which closes the popup. The template members are defined here, so the
 * classes that use them must be instantiated here too.
 */
#include "Game/LiveEvents/AirshipChase/AirshipChasePopups.h"

#include "Game/EventKit/Gem/GemServiceWrapper.h"
#include "Game/EventKit/Pvp/StandardizedPvpEventLayer.h"
#include "Game/Flow/Greeting.h"
#include "Game/LiveEvents/AirshipChase/AirshipChaseGemPvpUiFlow.h"
#include "Game/Player/Records/PvpStates.h"
#include "Game/Player/User.h"
#include "Game/Rewards/RewardFormatter.h"
#include "Game/Rewards/RewardKeys.h"
#include "Game/Rewards/RewardTooltips.h"
#include "Game/Rewards/Tables/NestedPayoutUtil.h"
#include "Game/Themes/IThemeService.h"
#include "Game/UI/PopupConfigs.h"

#include "Engine/LiveEvents/IPvpStandardizedEventLayer.h"
#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/RewardStrategy.h"
#include "Engine/Services/AsyncService.h"
#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "GemSdk/FinalPlace.h"
#include "Hostside/Canvas/Image.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using namespace Norvex;
using enum PlayerFacingStates;
using NightStart = AirshipChaseGemPvpStartPopup;
using NightPopup = AirshipChaseGemPvpProgressPopup;
using DayStart = AirshipChaseStartPopup;
using DayPopup = AirshipChaseProgressPopup;
using ChestView = AirshipChaseChestView;

// Leaves the image as it is when either side is missing, so a sprite that hasn't loaded doesn't
// blank the picture.
static void ShowLoaded(const Ref<Image> &image, const Ref<Sprite> &sprite) {
    if (image && sprite)
        image->SetSprite(sprite.Get());
}
// A missing layer counts as END, so callers can compare with START, PROGRESS or CLAIM without a
// null check of their own.
static PlayerFacingStates StateOf(const IStandardizedEventLayer *layer) { return layer ? layer->CurrentState() : END; }

// --- All popups ---

template <typename TBase>
const AirshipChaseAssets *AirshipChasePopup<TBase>::Assets() const {
    // Model() depends on TBase, hence the template keyword before GetComponent. Callers must
    // expect null, which is the result once the model has gone.
    return this->Model() ? this->Model()->template GetComponent<AirshipChaseAssets>() : nullptr;
}

// The cast gives null both for a missing layer and for one without the PvP interface. In either
// case nothing is marked.
template <typename TBase>
void AirshipChasePopup<TBase>::MarkRaceAsKnown() const {
    if (auto *layer = dynamic_cast<IPvpStandardizedEventLayer *>(Layer()))
        layer->MarkAsKnown();
}

// IsNight() is also false when there is no race, so the first-win key is the fallback.
// ShowDescription chooses in the same way.
template <typename TBase>
void AirshipChasePopup<TBase>::ShowTitle() const {
    titleText->SetText(Services::Translation()->Translate(IsNight() ? titleAnyWinKey : titleFirstWinKey));
}
template <typename TBase>
void AirshipChasePopup<TBase>::ShowDescription() const {
    descriptionText->SetText(
        Services::Translation()->Translate(IsNight() ? descriptionAnyWinKey : descriptionFirstWinKey));
}

// The load can finish after the popup has closed or the event has gone, so the callback checks
// both before it calls the virtual BindTheme. Without a theme service or a theme, the popup keeps
// what its setup has shown.
template <typename TBase>
void AirshipChasePopup<TBase>::RequestTheme() {
    const ServiceRef<IThemeService> themes;
    if (themes)
        themes->LoadThemeDataContainer<AirshipChaseThemeData>({this, [this](AirshipChaseThemeData *theme) {
                                                                   if (theme && this->IsOpen() && Race())
                                                                       BindTheme(*theme);
                                                               }});
}

// Removes the earlier effect first, so a second call replaces it instead of adding another.
// Without a template or a parent no new effect is made, which is why passing null is the way to
// clear it.
template <typename TBase>
void AirshipChasePopup<TBase>::ShowThemedVfx(const Ref<SceneObject> &vfxTemplate) {
    if (themedVfx)
        Destroy(themedVfx.Get());
    themedVfx = vfxTemplate && themedVfxParent ? Instantiate(vfxTemplate.Get(), themedVfxParent.Get()) : nullptr;
}

// Clears the effect before the base class's function runs, because that one may already bring up
// the next popup.
template <typename TBase>
void AirshipChasePopup<TBase>::OnHideComplete() {
    ShowThemedVfx(nullptr);
    TBase::OnHideComplete();
}

// --- Start and info ---

template <typename TBase>
void AirshipChaseAnyStartPopup<TBase>::PostComponentSetup() {
    // Done on setup, so the race counts as known even if the player closes the popup without
    // tapping continue.
    this->MarkRaceAsKnown();
    if (this->Assets())
        ShowLoaded(backgroundImage, this->Assets()->LoadedStartPopupBackgroundSprite);
    this->ShowTitle();
    this->ShowDescription();
    // Comes after the plain picture and the texts, so the popup is complete even if no theme
    // arrives.
    this->RequestTheme();
}

// Only the background differs between day and night; the effect and the airship are the same for
// both.
template <typename TBase>
void AirshipChaseAnyStartPopup<TBase>::BindTheme(const AirshipChaseThemeData &theme) {
    this->ShowThemedVfx(theme.startPopupVfxTemplate);
    themedAirshipImage.BindSprite(theme.startPopupAirshipSprite.Get());
    themedBackgroundImage.BindSprite(
        (this->IsNight() ? theme.startPopupNightBackgroundSprite : theme.startPopupDayBackgroundSprite).Get());
}

// Unlike the start and progress popups, this one doesn't mark the race as known.
template <typename TBase>
void AirshipChaseAnyInfoPopup<TBase>::PostComponentSetup() {
    this->ShowTitle();
    this->ShowDescription();
    if (this->Assets())
        ShowLoaded(firstImage, this->Assets()->InfoPopupFirstTipSprite);
    this->RequestTheme();
}

// The race has to be started before the flow adds the progress popup that shows it. Without a
// layer the button just closes the popup.
void NightStart::OnContinueButtonClick() {
    if (IStandardizedEventLayer *layer = Layer()) {
        layer->StartEvent();
        if (auto *flow = Model()->GetComponent<AirshipChaseGemPvpUiFlow>())
            flow->AddProgressPopupUiFlow();
    }
    Close();
}

// Clears the flag of an earlier showing, so an old tap on continue can't lead on when this popup
// is hidden without a new one.
void DayStart::PostComponentSetup() {
    AirshipChaseAnyStartPopup::PostComponentSetup();
    clickedOnContinue = false;
    // Starts the race only from START, so opening the popup in a later state doesn't start it a
    // second time.
    if (IStandardizedEventLayer *layer = Layer(); StateOf(layer) == START)
        layer->StartEvent();
}

// Only notes the choice. OnHideComplete acts on it once the popup is hidden, and a popup closed in
// another way leads nowhere.
void DayStart::OnContinueButtonClick() {
    clickedOnContinue = true;
    Close();
}

// The config carries just the event's id, by which the popup finds its race.
static std::shared_ptr<PopupConfig> DayRaceConfig(const std::string &id) {
    const auto race = std::make_shared<AirshipChaseProgressPopupConfig>();
    race->ID = id;
    return race;
}

// Opens the race's popup after an accepted invitation, once the servers have let the player in.
static Routine OpenRaceOnceLetIn(Ref<BasicPVPModel> race) {
    // The race is a parameter by value, so the routine's frame keeps its own copy of the reference
    // across the wait.
    auto *layer = race->GetComponent<StandardizedPvpEventLayer>();
    layer->StartEvent();
    // StartEvent has no result to check here. The routine waits until the layer no longer reports
    // that it is starting, and then reads the outcome from the state.
    co_await WaitWhile([layer] { return layer->IsStarting(); });
    // The player may be doing something else by now. If an answer isn't allowed any more, neither
    // the race nor the message is shown.
    if (!Greeting::MayAnswer())
        co_return;
    // PROGRESS means the player is in. Any other state, such as START after a failed attempt,
    // leads to the network message instead of the race.
    const bool isIn = layer->CurrentState() == PROGRESS;
    Services::Popup()->DisplayImmediate(isIn ? DayRaceConfig(race->Id())
                                             : BasicMessagePopupConfig::Trouble("network_unavailable_body"));
}

// Chooses by the state after a tap on continue. In PROGRESS the race's popup is queued before the
// base class runs; in START, where the player isn't in yet, a routine tries again and opens the
// popup later. In other states nothing follows. The exchange reads the flag and clears it in one
// step.
void DayStart::OnHideComplete() {
    const bool leadsOn = std::exchange(clickedOnContinue, false);
    // Fetched before the base class's function, so the code after it doesn't depend on what hiding
    // does to Model().
    const Ref<BasicPVPModel> race = dynamic_cast<BasicPVPModel *>(Model());
    // Must come before the base class's function, which may open the next popup at once.
    if (leadsOn && StateOf(Layer()) == PROGRESS)
        Services::Popup()->SetNextPopup(DayRaceConfig(EventId()));
    AirshipChaseAnyStartPopup::OnHideComplete();
    // The state is read anew through the saved race, because it was last checked before the base
    // class's function ran.
    if (leadsOn && race && StateOf(race->GetComponent<IStandardizedEventLayer>()) == START)
        Services::Async()->StartRoutine(OpenRaceOnceLetIn(race));
}

// --- The race ---

void ChestView::Setup(bool isPendingClaim) const {
    // There are just two looks: with true the claim sprite and the button, with false the claimed
    // sprite and the green check. The button and the check are never shown together. The night
    // popup also uses false while a claim is under way.
    chestImage->SetSprite((isPendingClaim ? claimChestSprite : claimedChestSprite).Get());
    claimButtonObject->SetActive(isPendingClaim);
    claimedGreenCheckObject->SetActive(!isPendingClaim);
}

// Runs the steps that both races share and calls the virtual functions for the rest, so a derived
// class must set whatever MustClaim, FinalRewards, ShowStateDescription and OnSecond need before
// it calls this.
template <typename TBase>
void AirshipChaseAnyProgressPopup<TBase>::PostComponentSetup() {
    this->MarkRaceAsKnown();
    if (const AirshipChaseAssets *assets = this->Assets()) {
        ShowLoaded(backgroundTopImage, assets->LoadedMainPopupUpperSprite);
        ShowLoaded(backgroundInfoSeparatorImage, assets->LoadedMainPopupInfoSeparatorSprite);
        ShowLoaded(backgroundSkyImage, assets->LoadedMainPopupSkyBackgroundSprite);
    }
    // While a prize must be claimed, the popup can't be closed by its button. The claim leads out
    // instead.
    closeButtonObj->SetActive(!MustClaim());
    if (rewardTooltipText)
        rewardTooltipText->SetText(Services::Translation()->Translate("airship_chase_tooltip"));
    FillRewardTooltip();
    // Sets the objects both ways rather than just hiding them, so the result doesn't depend on
    // what an earlier setup left behind.
    for (const Ref<SceneObject> &object : nightOnlyObjects)
        object->SetActive(this->IsNight());
    this->ShowTitle();
    ShowStateDescription();
    ShowChest();
    this->RequestTheme();
    // Must come before OnSecond. When the night race is over, OnSecond stops following while it
    // asks the servers; in the opposite order this line would switch the ticks on again and the
    // request would be repeated every second.
    FollowSeconds(true);
    // Fills the timer at once instead of leaving it unset until the first tick.
    OnSecond();
}

// Stops the ticks first, so OnSecond isn't called for a hidden popup.
template <typename TBase>
void AirshipChaseAnyProgressPopup<TBase>::OnHideComplete() {
    FollowSeconds(false);
    AirshipChasePopup<TBase>::OnHideComplete();
}

template <typename TBase>
void AirshipChaseAnyProgressPopup<TBase>::BindTheme(const AirshipChaseThemeData &theme) {
    this->ShowThemedVfx(theme.progressPopupVfxTemplate);
    themedUpperBackgroundImage.BindSprite(
        (this->IsNight() ? theme.upperNightBackgroundSprite : theme.upperDayBackgroundSprite).Get());
    themedChestImage.BindSprite(theme.chestSprite.Get());
}

// Without a PvP layer no reward counts as pending, so the claim button stays hidden.
template <typename TBase>
void AirshipChaseAnyProgressPopup<TBase>::ShowChest() const {
    const auto *layer = dynamic_cast<const IPvpStandardizedEventLayer *>(this->Layer());
    airshipChaseChestView->Setup(layer && layer->HasFinalRewardPendingClaim());
}

template <typename TBase>
void AirshipChaseAnyProgressPopup<TBase>::ShowClaimText() const {
    this->descriptionText->SetText(Services::Translation()->Translate(descriptionClaimKey));
}
template <typename TBase>
void AirshipChaseAnyProgressPopup<TBase>::ShowLostText(std::string_view place) const {
    this->descriptionText->SetText(Services::Translation()->Translate(descriptionLostKey, place));
}

// --- The rewards ---

// A row is added when its icon has loaded, so a reward without an icon has no row.
template <typename TBase>
void AirshipChaseAnyProgressPopup<TBase>::FillRewardTooltip() {
    // A new loader for each setup, so icons asked for earlier aren't mixed with these. The rows
    // are shared because the callbacks below still need them after this function has returned.
    icons = std::make_unique<GenericBatchAssetLoader>();
    const auto rows = std::make_shared<GenericRewardTooltip::ViewData>();
    rows->TargetRect = genericRewardTooltipTarget;
    for (const RewardModel &reward : FinalRewards()) {
        const IRewardStrategy *strategy = FindRewardStrategy(reward.Key);
        // Copies the reward, since the list from FinalRewards() is gone by the time an icon
        // arrives. The rows stand in the order in which the icons load, which need not be the
        // order of the rewards.
        const auto add = [rows, reward](const Ref<Sprite> &icon) {
            const RewardHolderView::RewardType type = GenericRewardToolTipRewardTable::GetType(reward.Key);
            rows->Rewards.push_back(
                {type, icon, GenericRewardToolTipRewardTable::GetRewardValueTextFromRewardType(type, reward.Quantity)});
        };
        if (strategy)
            icons->AddWeakReferenceWithCallback<Sprite>(strategy->GetAssetFromModel(&reward, RewardAssetKeys::ICON),
                                                        add);
    }
    // Hands over the rows once the whole batch is done, so the tooltip is updated once and not for
    // each icon.
    icons->Load({this, [this, rows] { genericRewardTooltip->UpdateViewData(*rows); }});
}

// Shows what FillRewardTooltip has handed over so far. The tap itself loads nothing.
template <typename TBase>
void AirshipChaseAnyProgressPopup<TBase>::DisplayRewardToolTipButtonClick() const {
    genericRewardTooltip->Show();
}

// Opens the rewards screen above this popup, which stays open until OnPrizeShown is called back.
template <typename TBase>
void AirshipChaseAnyProgressPopup<TBase>::ShowPrize(int32_t place) {
    // Works on a copy, so the subtitle of this race isn't written into the popup's own
    // rewardSetData. If none is set, an empty one is used.
    const auto presentation =
        rewardSetData ? std::make_shared<RewardSetData>(*rewardSetData) : std::make_shared<RewardSetData>();
    // A place of 1 adds the subtitle with the argument 1. A place of 0 means unknown, and the
    // subtitle is left as the copied data has it.
    if (place > 0) {
        presentation->rewardsScreenSubtitleTextKey = "all_pvpSubtitle";
        presentation->RewardsScreenSubtitleArgs = {place};
    }
    ServiceRef<IRewardFlowManager>()->ShowPopup(
        {this->Model()->RewardSource()},
        {.rewardSetData = presentation, .onComplete = Delegate(this, &AirshipChaseAnyProgressPopup::OnPrizeShown)});
}

// The last step of a claim in both races. A gem model is told that its end has been shown; for
// other models that step is skipped.
template <typename TBase>
void AirshipChaseAnyProgressPopup<TBase>::OnPrizeShown() {
    airshipChaseChestView->Setup(false);
    if (auto *race = dynamic_cast<AbstractGemModel *>(this->Model()))
        race->EndOnceShown();
    // Skips the overrides of Close, which would still show the race's end.
    AbstractPopup::Close();
}

// --- Time ---

template <typename TBase>
void AirshipChaseAnyProgressPopup<TBase>::FollowSeconds(bool follows) {
    // The same object and function are named for starting and stopping, so the ticker can match
    // the two calls. OnSecond is virtual, so the night popup's version runs through this pointer.
    SecondTicker::Follow({this, &AirshipChaseAnyProgressPopup::OnSecond}, follows);
}

// Writes the remaining milliseconds as text and colours the timer. Without a race the last text
// stays. A missing layer counts as normal time.
template <typename TBase>
void AirshipChaseAnyProgressPopup<TBase>::ShowTime() const {
    const IAirshipChase *race = this->Race();
    if (!race)
        return;
    timerText->SetText(TimeFormat::MillisecondsToStdHumanReadableWithEnded(race->TimeLeft()));
    const bool isLow = this->Layer() && this->Layer()->IsOnLowTime();
    if (timerBackgroundImage)
        timerBackgroundImage->SetColor(isLow ? timerLowTimeBackgroundColor : timerNormalBackgroundColor);
}

// --- Night race ---

static TypedLogger &NightPopupLog() { return Services::GetLogger<NightPopup>(); }

// The tooltip and its flag are reset before the base class's setup, because that ends with
// OnSecond, which may already show the missing connection. Resetting them afterwards would hide
// that message at once.
void NightPopup::PostComponentSetup() {
    simpleTooltip->HideInstant();
    connectionTooltipShown = false;
    AirshipChaseAnyProgressPopup::PostComponentSetup();
}

// Takes the winner's rewards from the first entry of the event's reward map. Items of {a: 100, b:
// 2} become two rewards, which are then expanded with a seed made from the same entry's id. No
// entries, an empty id or no items all mean that nothing is added from the event.
RewardModels NightPopup::FinalRewards() const {
    const auto &event = NightRace()->GemUserEvent()->Event;
    if (!event || !event->Rewards || event->Rewards->empty())
        return {};
    const auto &[id, reward] = *event->Rewards->begin();
    RewardModels rewards;
    if (!id.empty() && reward.Items)
        for (const auto &[key, quantity] : *reward.Items)
            rewards.emplace_back(key, quantity);
    return NestedPayoutUtil::ExpandRewards(rewards, NightRace()->RewardSeed({id}));
}

// Empty once the time is over, because the result isn't known yet. OnGetUserEventSuccess writes
// the claim or lost text later.
void NightPopup::ShowStateDescription() {
    if (NightRace()->TimeLeft() > 0)
        ShowDescription();
    else
        descriptionText->SetText("");
}

// Plays the animation here only while the race runs. After its end OnGetUserEventSuccess plays it,
// when the final ranking is in place.
void NightPopup::OnShowComplete() {
    AirshipChaseAnyProgressPopup::OnShowComplete();
    if (NightRace() && NightRace()->TimeLeft() > 0)
        sequence.Play(*Driver(), {});
}
// Stops the animation while the popup's objects are still set up, before the base classes finish
// hiding it.
void NightPopup::OnHideComplete() {
    sequence.Stop();
    AirshipChaseAnyProgressPopup::OnHideComplete();
}

// The back button must not get round the hidden close button, so it does nothing while the prize
// has to be claimed.
void NightPopup::OnAndroidBackButton() {
    if (!MustClaim())
        AirshipChaseAnyProgressPopup::OnAndroidBackButton();
}

// Passes on the id of this event, so the info popup is about the same race.
void NightPopup::ShowInfoPopup() const {
    const auto info = std::make_shared<AirshipChaseGemPvpInfoPopupConfig>();
    info->ID = EventId();
    Services::Popup()->DisplayImmediate(info);
}

// A missing race, ranking or own entry gives 0, which ShowPrize and OnGetUserEventSuccess take as
// an unknown place.
int32_t NightPopup::OwnRank() const {
    const auto *leaderboard = NightRace() ? NightRace()->Leaderboard() : nullptr;
    const auto own = leaderboard ? leaderboard->GetLocalUserWrapperData() : std::nullopt;
    return own ? own->curData.rank : 0;
}

// While time is left this just updates the timer. Afterwards it replaces the text that ShowTime
// has written and asks for the result.
void NightPopup::OnSecond() {
    ShowTime();
    AirshipChaseGemPvpModel *race = NightRace();
    if (!race || race->TimeLeft() > 0)
        return;
    timerText->SetText(Services::Translation()->Translate("Badge_end"));
    // Leaves the ticks running, so the connection is checked again each second and the request
    // goes out as soon as it is back.
    if (!ServiceRef<IConnectionService>()->Connected())
        return ShowInternetTooltip();
    // Stops the ticks before asking, so there is one request at a time. If the result isn't ready,
    // OnGetUserEventSuccess starts them again.
    FollowSeconds(false);
    ServiceRef<GemServiceWrapper>()->GetUserEvent(*race, Delegate(this, &NightPopup::OnGetUserEventSuccess),
                                                  Delegate(this, &NightPopup::OnGetUserEventFail));
}

// Names the first part that is missing. The order matters, as the ranking can only be asked for
// once the race is known to exist. An empty result lets callers use the race, its layer and its
// ranking without further checks.
std::string_view NightPopup::MissingPart() const {
    return !NightRace()                  ? "airshipChaseGemPvpModel"
           : !Layer()                    ? "airshipChaseStandardizedEventLayer"
           : !NightRace()->Leaderboard() ? "airshipChaseGemPvpLeaderboardComponent"
                                         : "";
}

// Takes over the final event, rebuilds the ranking and shows the result. It can run several times
// for one race, since an answer without a final place leads to another request.
void NightPopup::OnGetUserEventSuccess(IGemModel &fetched) {
    // The answer may arrive after the player has closed the popup.
    if (!IsOpen())
        return;
    // The final place isn't there yet, so the ticks go on and the next one asks again. The tooltip
    // appears only if the connection is really gone.
    if (fetched.GemUserEvent()->Offline || Kelvane::GemSdk::AwaitsPlace(*fetched.GemUserEvent())) {
        FollowSeconds(true);
        return ShowInternetTooltip();
    }
    // Replaces the model only by the same event, compared by Uuid, so an answer about another race
    // can't take over this popup.
    if (dynamic_cast<AirshipChaseGemPvpModel *>(&fetched) && NightRace() &&
        fetched.GemUserEvent()->Uuid == NightRace()->GemUserEvent()->Uuid)
        SetModel(&fetched);
    // Checked after the model may have changed, because the lines below use the race, the layer
    // and the ranking of the current one.
    if (const std::string_view missing = MissingPart(); !missing.empty())
        return NightPopupLog().Warn("AirshipChaseGemPvpProgressPopup OnGetUserEventSuccess {0} failed", missing);
    // The ranking must be rebuilt before the binder shows it and before OwnRank reads the place
    // from it.
    NightRace()->Leaderboard()->GenerateAndSortNewLeaderboard();
    airshipChaseGemPvpLeaderboardStateBinder->Setup(Model());
    ShowChest();
    // With the result in, CLAIM means that a prize is waiting and END that there is none. In END a
    // rank of 4 is shown as "4" and a rank of 0 as an empty place. Other states are logged and
    // leave the text and the animation alone.
    const PlayerFacingStates state = StateOf(Layer());
    if (state == CLAIM)
        ShowClaimText();
    else if (state == END)
        ShowLostText(OwnRank() > 0 ? ToText(OwnRank()) : "");
    else
        return NightPopupLog().Warn("AirshipChaseGemPvpProgressPopup OnGetUserEventSuccess did not expect "
                                    "playerFacingState {0}. GemUserEvent Id: {1}, GemUserEventState {2}",
                                    NameOf(state), NightRace()->GemUserEvent()->Id,
                                    NameOf(NightRace()->GemUserEvent()->State));
    sequence.Play(*Driver(), {});
}

// The failure is logged in any case, but the tooltip needs an open popup.
void NightPopup::OnGetUserEventFail() {
    NightPopupLog().Warn("AirshipChaseGemPvpProgressPopup OnGetUserEventFail failed");
    if (IsOpen())
        ShowTooltip("all_error_server");
}

// Shows the tooltip if there is no connection, but not if the servers are just slow.
void NightPopup::ShowInternetTooltip() {
    // The flag is exchanged only when there is no connection, so a slow server doesn't use up the
    // one showing. OnSecond comes here every second while offline, and the flag keeps the tooltip
    // from being shown again and again until the next setup.
    if (!ServiceRef<IConnectionService>()->Connected() && !std::exchange(connectionTooltipShown, true))
        ShowTooltip("all_error_internet");
}
// Expects a translation key, not finished text.
void NightPopup::ShowTooltip(std::string_view textKey) const {
    simpleTooltipLabel->SetText(Services::Translation()->Translate(textKey));
    simpleTooltip->Show(true, true, 5);
}

void NightPopup::ClaimFinalRewardsButtonClick() {
    // The event may have gone while the popup was open, and then there is nothing left to claim.
    if (!NightRace())
        return Close();
    // Hides the claim button until the answer has come.
    airshipChaseChestView->Setup(false);
    // The claim is answered later. Success goes on to the prize, and failure brings the buttons
    // back.
    NightRace()->ClaimFinalRewards(Delegate(this, &NightPopup::OnClaimRewardsSuccess),
                                   Delegate(this, &NightPopup::OnClaimRewardsFail));
}

// Doesn't close the popup on the normal path, as OnPrizeShown does that after the prize. If a part
// is missing there is no place to show, and the popup closes at once.
void NightPopup::OnClaimRewardsSuccess() {
    if (const std::string_view missing = MissingPart(); !missing.empty()) {
        NightPopupLog().Warn("AirshipChaseGemPvpProgressPopup OnClaimRewardsSuccess {0} failed, Closing", missing);
        return Close();
    }
    ShowPrize(OwnRank());
}

void NightPopup::OnClaimRewardsFail() {
    // Shown even if setup had hidden it, so a player whose claim has failed can still leave.
    closeButtonObj->SetActive(true);
    // Asks the layer again, so the claim button returns if the reward is still pending.
    ShowChest();
    // The event may have gone before the answer came, and its details can be logged only if it is
    // still there.
    if (NightRace())
        NightPopupLog().Warn("AirshipChaseGemPvpProgressPopup OnClaimRewardsFail, claiming rewards failed for event "
                             "{0} {1} {2}",
                             NightRace()->GemUserEvent()->Id, NightRace()->GemUserEvent()->Uuid,
                             NameOf(NightRace()->GemUserEvent()->State));
    else
        NightPopupLog().Warn("AirshipChaseGemPvpProgressPopup OnClaimRewardsFail, claiming rewards failed");
}

// --- Day race ---

void DayPopup::PostComponentSetup() {
    auto *record = dynamic_cast<StandardizedBasePvpState *>(DayRace()->State());
    // Must be set before the base class's setup and kept until closing. If it is true, MustShowEnd
    // returns false, so the player who has just read the result isn't told of the end once more.
    tellsEnd = StateOf(Layer()) == END;
    if (record && tellsEnd) {
        // The player is looking at the result now, so the record no longer needs to open a popup
        // for it. The change is then applied to the user's data.
        record->SetPendingAutoPopOnEndState(false);
        ServiceRef<User>()->ApplyChanges();
    }
    AirshipChaseAnyProgressPopup::PostComponentSetup();
}

// Follows the layer's state alone. A missing layer reads as END and so forces no claim.
bool DayPopup::MustClaim() const { return StateOf(Layer()) == CLAIM; }

// The first condition must come before the plain PROGRESS case, which would otherwise hide it.
// With 0 milliseconds left and no connection the player sees the connection text, but with a
// connection the usual description stays until the state changes. States other than PROGRESS and
// CLAIM show the lost text with the current position.
void DayPopup::ShowStateDescription() {
    // Without a connection nobody knows the result.
    if (StateOf(Layer()) == PROGRESS && DayRace()->TimeLeft() < 1 && !ServiceRef<IConnectionService>()->Connected())
        descriptionText->SetText(Services::Translation()->Translate("all_error_internet_tooltip"));
    else if (StateOf(Layer()) == PROGRESS)
        ShowDescription();
    else if (MustClaim())
        ShowClaimText();
    else
        ShowLostText(ToText(DayRace()->CurrentAirshipChasePosition()));
}

// Here the layer answers the claim at once, so no callbacks are needed as in the night race. A
// refused claim just closes the popup.
void DayPopup::ClaimFinalRewardsButtonClick() {
    auto *layer = dynamic_cast<IPvpStandardizedEventLayer *>(Layer());
    if (!layer || !layer->ClaimFinalReward())
        return Close();
    airshipChaseChestView->Setup(false);
    // The place is fixed, because the chest is for the winner.
    ShowPrize(1);
}

void AirshipChaseEndPopupBinder::Bind() {
    auto *race = ModelAs<BasicPVPModel>();
    const IBasicPVPModel::ItemData *own = race ? race->LocalItem() : nullptr;
    // Without a race or an own entry the rank is -1, which can't be mistaken for a win.
    const int32_t rank = own ? own->curData.rank : -1;
    ITranslationService &texts = *Services::Translation();
    // Rank 1 gives the win text. Rank 3 gives the lose text with 3 as its argument.
    descriptionBox->SetText(rank == 1 ? texts.Translate(winKey) : texts.Translate(loseKey, rank));
    // The button only says "claim" until the prize has been claimed: the badge can open this popup once more after
    // that.
    const auto state = race ? IPlayerFacingStateProvider::GetPlayerFacingStateProviderFromModel(race) : nullptr;
    // Needs both the first place and the CLAIM state, so a winner who has already claimed sees
    // "continue".
    const bool claims = rank == 1 && state && state->CurrentState() == CLAIM;
    buttonText->SetText(texts.Translate(claims ? "claim" : "continue"));
}

// --- Descriptions ---

template <typename TBase>
void AirshipChasePopup<TBase>::Describe(TypeDescription<AirshipChasePopup> type) {
    // The created effect, themedVfx, isn't listed, as it exists only while the popup is shown. The
    // strings are the names by which the fields are described, so renaming a member must not
    // change them by accident.
    type.template Base<TBase>()
        .template Field<&AirshipChasePopup::titleText>("titleText")
        .template Field<&AirshipChasePopup::descriptionText>("descriptionText")
        .template Field<&AirshipChasePopup::titleAnyWinKey>("titleAnyWinKey")
        .template Field<&AirshipChasePopup::titleFirstWinKey>("titleFirstWinKey")
        .template Field<&AirshipChasePopup::descriptionAnyWinKey>("descriptionAnyWinKey")
        .template Field<&AirshipChasePopup::descriptionFirstWinKey>("descriptionFirstWinKey")
        .template Field<&AirshipChasePopup::themedVfxParent>("themedVfxParent");
}
template <typename TBase>
void AirshipChaseAnyStartPopup<TBase>::Describe(TypeDescription<AirshipChaseAnyStartPopup> type) {
    using Self = AirshipChaseAnyStartPopup;
    // Names the shared popup class as its base, not TBase, so the title, text and effect fields
    // come along.
    type.template Base<AirshipChasePopup<TBase>>()
        .template Field<&Self::backgroundImage>("backgroundImage")
        .template Field<&Self::themedAirshipImage>("themedAirshipImage")
        .template Field<&Self::themedBackgroundImage>("themedBackgroundImage");
}
template <typename TBase>
void AirshipChaseAnyInfoPopup<TBase>::Describe(TypeDescription<AirshipChaseAnyInfoPopup> type) {
    using Self = AirshipChaseAnyInfoPopup;
    type.template Base<AirshipChasePopup<TBase>>()
        .template Field<&Self::firstImage>("firstImage")
        .template Field<&Self::airshipThemedImage>("airshipThemedImage");
}
template <typename TBase>
void AirshipChaseAnyProgressPopup<TBase>::Describe(TypeDescription<AirshipChaseAnyProgressPopup> type) {
    using Self = AirshipChaseAnyProgressPopup;
    // The icon loader is left out because each setup makes a new one. The method is listed because
    // a tap calls it by way of this description.
    type.template Base<AirshipChasePopup<TBase>>()
        .template Field<&Self::timerText>("timerText")
        .template Field<&Self::timerBackgroundImage>("timerBackgroundImage")
        .template Field<&Self::timerNormalBackgroundColor>("timerNormalBackgroundColor")
        .template Field<&Self::timerLowTimeBackgroundColor>("timerLowTimeBackgroundColor")
        .template Field<&Self::backgroundTopImage>("backgroundTopImage")
        .template Field<&Self::backgroundInfoSeparatorImage>("backgroundInfoSeparatorImage")
        .template Field<&Self::backgroundSkyImage>("backgroundSkyImage")
        .template Field<&Self::genericRewardTooltipTarget>("genericRewardTooltipTarget")
        .template Field<&Self::genericRewardTooltip>("genericRewardTooltip")
        .template Field<&Self::rewardTooltipText>("rewardTooltipText")
        .template Field<&Self::descriptionClaimKey>("descriptionClaimKey")
        .template Field<&Self::descriptionLostKey>("descriptionLostKey")
        .template Field<&Self::airshipChaseChestView>("airshipChaseChestView")
        .template Field<&Self::nightOnlyObjects>("nightOnlyObjects")
        .template Field<&Self::closeButtonObj>("closeButtonObj")
        .template Field<&Self::themedUpperBackgroundImage>("themedUpperBackgroundImage")
        .template Field<&Self::themedChestImage>("themedChestImage")
        .template Field<&Self::rewardSetData>("rewardSetData")
        .template Method<&Self::DisplayRewardToolTipButtonClick>("DisplayRewardToolTipButtonClick");
}
void ChestView::Describe(TypeDescription<AirshipChaseChestView> type) {
    // Fields without a name argument, unlike the templates above, which pass each name as a
    // string.
    type.Base<Component>()
        .Fields<&ChestView::chestImage, &ChestView::claimChestSprite, &ChestView::claimedChestSprite,
                &ChestView::claimButtonObject, &ChestView::claimedGreenCheckObject>();
}
void NightStart::Describe(TypeDescription<AirshipChaseGemPvpStartPopup> type) {
    type.Base<AirshipChaseAnyStartPopup>().Methods<&NightStart::OnContinueButtonClick>();
}
void AirshipChaseGemPvpInfoPopup::Describe(TypeDescription<AirshipChaseGemPvpInfoPopup> type) {
    type.Base<AirshipChaseAnyInfoPopup>();
}
// The animation sequence and the tooltip flag are run-time state and stay out of the description.
void NightPopup::Describe(TypeDescription<AirshipChaseGemPvpProgressPopup> type) {
    type.Base<AirshipChaseAnyProgressPopup>()
        .Fields<&NightPopup::airshipChaseGemPvpLeaderboardStateBinder, &NightPopup::simpleTooltip,
                &NightPopup::simpleTooltipLabel>()
        .Methods<&NightPopup::ShowInfoPopup, &NightPopup::ClaimFinalRewardsButtonClick>();
}
void DayStart::Describe(TypeDescription<AirshipChaseStartPopup> type) {
    type.Base<AirshipChaseAnyStartPopup>().Methods<&DayStart::OnContinueButtonClick>();
}
void AirshipChaseStandaloneInfoPopup::Describe(TypeDescription<AirshipChaseStandaloneInfoPopup> type) {
    type.Base<AirshipChaseAnyInfoPopup>();
}
void DayPopup::Describe(TypeDescription<AirshipChaseProgressPopup> type) {
    type.Base<AirshipChaseAnyProgressPopup>().Methods<&DayPopup::ClaimFinalRewardsButtonClick>();
}
void AirshipChaseEndPopupBinder::Describe(TypeDescription<AirshipChaseEndPopupBinder> type) {
    using Self = AirshipChaseEndPopupBinder;
    type.Base<PVPPopupComponent>().Fields<&Self::winKey, &Self::loseKey, &Self::descriptionBox, &Self::buttonText>();
}
// Registers the concrete classes by their full names. The template bases have no entry of their
// own here and are reached through Describe of the classes that use them.
DESCRIBED_TYPE(AirshipChaseChestView, "Tarrowby.AirshipChaseChestView")
DESCRIBED_TYPE(AirshipChaseGemPvpStartPopup, "Tarrowby.AirshipChaseGemPvpStartPopup")
DESCRIBED_TYPE(AirshipChaseGemPvpInfoPopup, "Tarrowby.AirshipChaseGemPvpInfoPopup")
DESCRIBED_TYPE(AirshipChaseGemPvpProgressPopup, "Tarrowby.AirshipChaseGemPvpProgressPopup")
DESCRIBED_TYPE(AirshipChaseStartPopup, "Tarrowby.AirshipChaseStartPopup")
DESCRIBED_TYPE(AirshipChaseStandaloneInfoPopup, "Tarrowby.AirshipChaseStandaloneInfoPopup")
DESCRIBED_TYPE(AirshipChaseProgressPopup, "Tarrowby.AirshipChaseProgressPopup")
DESCRIBED_TYPE(AirshipChaseEndPopupBinder, "Tarrowby.AirshipChaseEndPopupBinder")

}
