/*
 * Runs the popup from opening to closing. Setup takes the daily quest model from whichever event's
 * model opened the popup, lets it determine its state and picks the trigger to open with;
 * ShowView, BindComponents and OnSecond then keep the season's panels, bars and price up to date.
 * Both tabs share this one model, and the popup caches the open tab, the task last shown and
 * whether taps are allowed, so that it can tell changes from repeats. The model stays null if
 * Setup finds none, which is why most entry points test it first.
 */
#include "Game/LiveEvents/DailySpecials/DailySpecialsV2Popup.h"

#include "Game/EventKit/Flow/IEventControllers.h"
#include "Game/EventKit/Quests/PaidSeasons.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialsV2Parts.h"
#include "Game/LiveEvents/DailySpecials/DailySpecialsV2QuestModels.h"
#include "Game/LiveEvents/DailySpecials/Season/SeasonalRewardsTab.h"
#include "Game/Store/IPurchaseService.h"
#include "Game/UI/Text/PriceText.h"

#include "Engine/LiveEvents/Quests/QuestStateController.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Foundation/AddOnce.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Animation/LeadsOn.h"
#include "Hostside/Canvas/CanvasGroup.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

// The check comes first, so that the report follows any change of state that the check makes.
void DailySpecialsV2MainPopup::CheckQuests() {
    ServiceRef<QuestStateController>()->Check();
    ServiceRef<IEventTrackingController>()->TrackProgress();
}

void DailySpecialsV2MainPopup::SetTrigger(std::string_view trigger) const {
    GetComponent<Animator>()->SetTrigger(trigger);
}

// --- Opening and closing ---

void DailySpecialsV2MainPopup::OnCreated() {
    Base::OnCreated();
    // Either one is null if its view has no animator, so the users of both test them.
    verticalAnimator = portraitCanvasView->GetComponent<Animator>();
    horizontalAnimator = landscapeCanvasView->GetComponent<Animator>();
}

bool DailySpecialsV2MainPopup::Setup() {
    if (!Base::Setup())
        return false;
    // The model is the season's or the day's, depending on which event opened the popup. A season
    // leads to its daily model; anything else must be the daily model itself, or Setup fails.
    const auto *const season = dynamic_cast<const SeasonalRewardsMainQuestModel *>(Model());
    mainQuest = dynamic_cast<DailySpecialsV2MainQuestModel *>(season ? season->DailyQuestModel() : Model());
    if (!mainQuest)
        return false;
    // Comes before the index is read below, since it can reset the day, and TrackTaskProgress can
    // run a check of the quests as well. Read earlier, the cached index could belong to the old
    // round.
    mainQuest->DetermineState();
    CurrentTaskIndexSet = false;
    TrackTaskProgress();
    cachedCurrentTaskIndex = mainQuest->CurrentTaskIndex();
    cachedTabIndex = mainQuest->TabIndex();
    // Lets a new opening start with taps allowed, even if a clip had switched them off when the
    // popup was last shown. ShowView applies it.
    cachedActiveCanvasIsActive = true;
    componentBinder.Setup(mainQuest.Get());
    // These components get the season's model, while those in the binder get the daily one.
    // Without a season they are left as they are.
    if (SeasonalRewardsMainQuestModel *const ofSeason = mainQuest->SeasonalQuestModel())
        for (auto *const relay : GetComponents<BindableModelComponent<IBaseQuestModel *>>())
            relay->Setup(ofSeason);
    if (animatorState)
        animatorState->Reset();
    if (mainQuest->ShouldShowFtue(true)) {
        // Replaces the state that DetermineState has just chosen, so it has to come after it.
        mainQuest->SetPlayerFacingState(DailySpecialsV2MainQuestModel::SeasonalQuestsState::FTUE);
        showTriggerHash = SHOW_FTUE;
    } else {
        showTriggerHash = cachedTabIndex == DailySpecialsV2MainQuestModel::SEASON_TAB ? SHOW_REWARD : SHOW_QUEST;
    }
    ShowHats();
    return true;
}

// If the day has ended before its task was done, updates all quests and reports their progress to analytics.
void DailySpecialsV2MainPopup::TrackTaskProgress() const {
    const WinLevelsQuestModel *const task = mainQuest->CurrentTask();
    if (task && task->State() == QuestModelState::InProgress && mainQuest->TimeLeft() < 1)
        CheckQuests();
}

// Shows the hats of the cached task and only then moves the cache on. If the cache holds 0 and the
// model is already at task 1, the labels show the hats of task 0, which was just finished, and the
// next call shows those of task 1. Without task data or a visible season the text is cleared and
// the cache stays.
void DailySpecialsV2MainPopup::ShowHats() {
    if (!animatedHatTextV || !animatedHatTextH)
        return;
    std::string hats;
    if (const Dictionary task = mainQuest->GetTaskData(cachedCurrentTaskIndex);
        !task.IsEmpty() && mainQuest->SeasonVisible()) {
        hats = ToText(DailySpecialsV2QuestElement::HatsOf(task));
        cachedCurrentTaskIndex = mainQuest->CurrentTaskIndex();
    }
    animatedHatTextV->SetText(hats);
    animatedHatTextH->SetText(hats);
}

void DailySpecialsV2MainPopup::Display() {
    Base::Display();
    // The popup's own animator and those of both views get the same values, so that a rotation
    // finds them already set. Missing animators are skipped.
    for (Animator *const animator : {GetComponent<Animator>(), verticalAnimator.Get(), horizontalAnimator.Get()}) {
        if (!animator || !mainQuest)
            continue;
        animator->SetBool(SEASON_VISIBLE, mainQuest->SeasonVisible());
        animator->SetBool(SEASON_INPROGRESS, mainQuest->SeasonInProgress());
    }
    OfferWaitingTreat();
}

void DailySpecialsV2MainPopup::OfferWaitingTreat() const {
    // A trigger stays set until a transition uses it. Without the reset, one left from before
    // could lead to the choice when no treat is waiting.
    if (mainQuest && mainQuest->MilestoneReached())
        SetTrigger(CHOOSE_TREAT);
    else
        GetComponent<Animator>()->ResetTrigger(CHOOSE_TREAT);
}

// Leaves the popup's own animator alone. Close switches the two views off, and ShowView and a
// rotation switch them on again.
void DailySpecialsV2MainPopup::SwitchViewAnimators(bool isOn) const {
    for (const Ref<Animator> &animator : {verticalAnimator, horizontalAnimator})
        if (animator)
            animator->SetEnabled(isOn);
}

void DailySpecialsV2MainPopup::ShowView() {
    // False if the view was only hidden by a reward popup. The season's bar then fills later, when the won hats have
    // flown to it.
    const bool isOpening = !IsShowing();
    Base::ShowView();
    SwitchViewAnimators(true);
    // Applies the last value given by a clip instead of plain true, so that coming back from a
    // reward popup doesn't allow taps too early.
    SetActiveCanvasEnabled(cachedActiveCanvasIsActive);
    if (!mainQuest)
        return;
    // SetTabIndex fills the season's panels only when the tab changes. If the popup opens on this
    // tab, Setup has already cached it, so they are filled here.
    if (mainQuest->TabIndex() == DailySpecialsV2MainQuestModel::SEASON_TAB)
        EnterSeason();
    const SeasonalRewardsMainQuestModel *const season = mainQuest->SeasonalQuestModel();
    if (isOpening && season && mainQuest->SeasonInProgress() && season->GrantedSeasonalQuestItems() > 0)
        AnimateSeasonalQuestItemProgressBar();
    if (season && priceText)
        PriceText::Show(*priceText, season->ProductId(),
                        ServiceRef<IStoreItemProvider>()->GetLocalizedPriceStringForSKU(season->ProductId()));
}

void DailySpecialsV2MainPopup::Close() {
    Base::Close();
    // Lets the next opening store the task that it shows.
    CurrentTaskIndexSet = false;
    SwitchViewAnimators(false);
    // The cache and the model go back to the first tab together, since Setup copies the tab from
    // the model.
    cachedTabIndex = DailySpecialsV2MainQuestModel::DAILY_TAB;
    if (!mainQuest)
        return;
    mainQuest->SetTabIndex(DailySpecialsV2MainQuestModel::DAILY_TAB);
    // The day may have ended while the popup was open, so this repeats the test made in Setup.
    TrackTaskProgress();
}

void DailySpecialsV2MainPopup::BindComponents() {
    Base::BindComponents();
    componentBinder.Bind();
    SecondTicker::Follow({this, &DailySpecialsV2MainPopup::OnSecond});
    // Brings the season's parts up to date at once instead of after the first tick.
    OnSecond();
    if (!mainQuest || !mainQuest->SeasonVisible())
        return;
    AddOnce(mainQuest->SeasonalQuestModel()->onPurchaseComplete, {this, &DailySpecialsV2MainPopup::OnPurchaseComplete});
}
void DailySpecialsV2MainPopup::UnbindComponents() {
    Base::UnbindComponents();
    componentBinder.Unbind();
    SecondTicker::Leave({this, &DailySpecialsV2MainPopup::OnSecond});
    // Asks only whether the season exists, not whether it is visible as BindComponents does. The
    // handler is thus also removed if the season has stopped being visible in the meantime.
    if (SeasonalRewardsMainQuestModel *const season = mainQuest ? mainQuest->SeasonalQuestModel() : nullptr)
        season->onPurchaseComplete.Remove({this, &DailySpecialsV2MainPopup::OnPurchaseComplete});
}

// --- The paid track ---

void DailySpecialsV2MainPopup::ContinuePurchase() {
    // A visible season implies that its model exists, so the pointer needs no test of its own.
    if (mainQuest && mainQuest->SeasonVisible())
        mainQuest->SeasonalQuestModel()->Purchase();
}
void DailySpecialsV2MainPopup::OnPurchaseComplete(bool success) {
    const SeasonalRewardsMainQuestModel &season = *mainQuest->SeasonalQuestModel();
    // The page stays open after a failure, so that the player can try again.
    if (!success && season.IsForSale() && !PaidSeasons::IsWaiting(season.Id()))
        return;
    // Reached after a success, but also after a failure if the season is no longer for sale or its
    // payment is still waiting. Trying again makes no sense then, so the page closes.
    SetTrigger("hide_unlock_deluxe");
    EnterSeason();
}
// Updates the popup when the season ends. If the season is removed, closes its offer, even during a payment.
void DailySpecialsV2MainPopup::OnSecond() {
    SeasonalRewardsMainQuestModel *const season = mainQuest ? mainQuest->SeasonalQuestModel() : nullptr;
    // No answer from LeadsOn counts as false. Without this question the trigger would be set again
    // every second for as long as there is no season.
    if (!season && LeadsOn(*GetComponent<Animator>(), NameHash("hide_unlock_deluxe")).value_or(false))
        SetTrigger("hide_unlock_deluxe");
    if (seasonReward)
        seasonReward->SetActive(season && mainQuest->SeasonVisible() && season->HasRewardToClaim());
    const bool hasTime = season && season->TimeLeft() > 0;
    // The exchange stores the new value and returns the old one, so the steps below run only when
    // the season gains or loses its time. If the time left goes from 1 to 0, they run once and are
    // skipped on the following ticks.
    if (std::exchange(hasSeasonTime, hasTime) == hasTime)
        return;
    for (SeasonalRewardsTopContainer *const bar : componentBinder.GetComponentBinder<SeasonalRewardsTopContainer>())
        bar->Setup(mainQuest.Get());
    for (const Ref<SeasonalRewardsPanel> &panel : seasonalRewardsPanels)
        panel->ShowPurchase();
}

// --- Tabs ---

void DailySpecialsV2MainPopup::EnterSeason() const {
    for (const Ref<SeasonalRewardsPanel> &panel : seasonalRewardsPanels)
        panel->EnterTab("");
}
void DailySpecialsV2MainPopup::SetTabIndex(int32_t index) {
    if (!mainQuest)
        return;
    // The model is told even if the tab stays the same, since ShowView and GetPopupCd ask the
    // model and not the cache.
    mainQuest->SetTabIndex(index);
    if (std::exchange(cachedTabIndex, index) == index)
        return;
    // Any index other than the daily tab's counts as the season's.
    index == DailySpecialsV2MainQuestModel::DAILY_TAB ? RefreshSeasonalQuests() : EnterSeason();
}
void DailySpecialsV2MainPopup::RefreshSeasonalQuests() {
    if (!mainQuest)
        return;
    // Comes first because it can restart the day, which changes the tasks that the panels below
    // read.
    mainQuest->DetermineState();
    ShowHats();
    for (const Ref<DailySpecialsV2QuestPanel> &panel : dailySpecialsV2QuestPanels)
        panel->EnterTab(mainQuest.Get());
    // Sets up these panels again, since another reward may be waiting to be chosen.
    for (DailySpecialsV2RewardClaimPanel *const choice :
         componentBinder.GetComponentBinder<DailySpecialsV2RewardClaimPanel>())
        choice->Setup(mainQuest.Get());
}

void DailySpecialsV2MainPopup::SetActiveCanvasEnabled(int32_t value) {
    cachedActiveCanvasIsActive = value == 1;
    // The active one comes last, since both may be the same view.
    for (const Ref<CanvasView> &view : {inactiveCanvas, activeCanvas}) {
        auto *const group = view->GetComponent<CanvasGroup>();
        if (!group)
            continue;
        // With 1 only the active view takes taps; with 0 neither does. The inactive view is
        // switched off in both cases, so that it can't catch taps meant for the other one.
        const bool isUsable = view == activeCanvas && cachedActiveCanvasIsActive;
        group->SetInteractable(isUsable);
        group->SetBlocksRaycasts(isUsable);
    }
}
void DailySpecialsV2MainPopup::OnScreenOrientationChange(ScreenOrientationChangeEvent &event) {
    // The base goes first, so that the flags below are given to the view that is active after the
    // rotation.
    Base::OnScreenOrientationChange(event);
    if (!GetComponent<Animator>()->IsEnabled())
        return;
    SwitchViewAnimators(true);
    SetActiveCanvasEnabled(cachedActiveCanvasIsActive);
}

// --- The season's bar ---

void DailySpecialsV2MainPopup::AnimateSeasonalQuestItemProgressBar() {
    const SeasonalRewardsMainQuestModel *const season = mainQuest ? mainQuest->SeasonalQuestModel() : nullptr;
    // Skips a bar that is past its end with nothing new to add. With a maximum of 50, 60 items and
    // none granted do nothing, while 60 items with 5 granted still animate.
    if (!season || (season->SeasonalQuestItems() > season->MaxProgress() && season->GrantedSeasonalQuestItems() < 1))
        return;
    for (SeasonalRewardsTopContainer *const bar : componentBinder.GetComponentBinder<SeasonalRewardsTopContainer>())
        bar->AnimateProgress(GetComponent<Animator>());
}
void DailySpecialsV2MainPopup::SetPipDestination() {
    for (SeasonalRewardsTopContainer *const bar : componentBinder.GetComponentBinder<SeasonalRewardsTopContainer>())
        bar->SetPipTarget();
}

// --- Analytics ---

std::string DailySpecialsV2MainPopup::GetPopupCd(std::string_view value) const {
    // On the daily tab, "SeasonalQuest_Main" in the state "Tasks" becomes
    // "DailySpecials_Main_Tasks"; on the season's tab the name is kept. Only the first match is
    // replaced, and without a known state the name ends in "None".
    std::string name(value);
    const size_t found = name.find(SEASONAL_TRACKING_NAME);
    if (found != name.npos && mainQuest && mainQuest->TabIndex() == DailySpecialsV2MainQuestModel::DAILY_TAB)
        name.replace(found, SEASONAL_TRACKING_NAME.size(), DAILY_TRACKING_NAME);
    const DataId *const state = animatorState ? animatorState->CurrentState() : nullptr;
    return Format("{0}_{1}", name, state ? state->Name() : "None");
}

void DailySpecialsV2MainPopup::Describe(TypeDescription<DailySpecialsV2MainPopup> type) {
    using Self = DailySpecialsV2MainPopup;
    // The methods listed are those that buttons and clips call, so a new one for them has to be
    // added here too.
    type.Base<Base>()
        .Fields<&Self::animatorState, &Self::animatedHatTextV, &Self::animatedHatTextH, &Self::priceText,
                &Self::seasonReward, &Self::seasonalRewardsPanels, &Self::dailySpecialsV2QuestPanels,
                &Self::componentBinder>()
        .Methods<&Self::SetTabIndex, &Self::RefreshSeasonalQuests, &Self::OnPressUnlockPremiumButton,
                 &Self::ContinuePurchase, &Self::SetActiveCanvasEnabled, &Self::AnimateSeasonalQuestItemProgressBar,
                 &Self::SetPipDestination>();
}
DESCRIBED_TYPE(DailySpecialsV2MainPopup, "Tarrowby.DailySpecialsV2MainPopup")

}
