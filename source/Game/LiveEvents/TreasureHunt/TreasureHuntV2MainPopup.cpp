/*
 * Leads the player through the hunt's popup: start, progress, claim and loss. SetupUI chooses the
 * first picture by the model's state, and lastPresentedState remembers what is on the screen,
 * which can lag behind the model. The stage's animations call back into steps such as
 * OnSinkComplete; Expect and HasCome make sure that the popup goes on even if such a call stays
 * away. The event can vanish in between, so callbacks fetch the model anew and close the popup if
 * it is gone. OnHideComplete ends the routines and the ticker.
 */
#include "Game/LiveEvents/TreasureHunt/TreasureHuntV2MainPopup.h"

#include "Game/Accounts/IAgeGateService.h"
#include "Game/Configuration/Constants/StoreConstants.h"
#include "Game/EventKit/Popups/SmallGameStandingView.h"
#include "Game/EventKit/Utilities/WaitForContent.h"
#include "Game/Events/StoreEvents.h"
#include "Game/Flow/RequestPlayLevelPopupComponent.h"
#include "Game/LiveEvents/TreasureHunt/TreasureHuntV2PurchaseContext.h"
#include "Game/LiveEvents/TreasureHunt/TreasureHuntV2ScrollerChest.h"
#include "Game/LiveEvents/TreasureHunt/TreasureHuntV2SharedAssets.h"
#include "Game/Map/Pan/PanToMapViewComponent.h"
#include "Game/Map/Scenery/AmbientSounds.h"
#include "Game/Player/Inventory.h"
#include "Game/Player/User.h"
#include "Game/Rewards/RewardTooltips.h"
#include "Game/Store/IPurchaseService.h"
#include "Game/UI/Motion/ClipControls.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Format.h"
#include "Hostside/Scene/Instantiate.h"

namespace Tarrowby {

using namespace Norvex;
using enum PlayerFacingStates;
using Transition = TreasureHuntV2ScrollerChest::ChestTransitionClip;

void TreasureHuntV2StreakRepairScreen::Refresh(const TreasureHuntV2GemModel &model) {
    chest->SetSprite(sharedAsset->CurrentChestSprite(model));
    // TryPurchase compares this with the current price, so that the player pays only what he has
    // seen.
    shownCost = model.StreakRepairCost();
    coinCostText->SetText(Format("<sprite name=\"coin\">{0}", shownCost));
    chestTimerText->SetText(model.DurationText());
}

// --- Opening ---

void TreasureHuntV2MainPopup::Initialize() {
    TreasureHuntV2GemModel &hunt = *EventModel();
    isUnderage = IAgeGateService::IsKnownToBeUnderAge();
    showPlayLevelPopup = false;
    // SetupUI below may queue steps and call Expect, so whatever is left of an earlier showing
    // must be gone before it.
    resetCallback.clear();
    expected = nullptr;
    purchase = nullptr;
    stageAnimator->Rebind();
    infoScreen->Setup();
    streakRepairScreen->Setup();
    bannerText->SetText(Services::Translation()->Translate(titleKey));
    SetupRow(hunt);
    RefreshIsland(hunt);
    SetupUI(hunt);
    hunt.PopupShown();
    SetupLossTexts(hunt);
    StartTimer();
    SecondTicker::Follow({this, &Self::OnSecond});
    // Brings the current chest up to date at once, without waiting a second for the ticker.
    OnSecond();
}

void TreasureHuntV2MainPopup::Display() {
    PopupOfModel::Display();
    if (!EventModel())
        return;
    if (fadeOceanWaves && fadeOceanWaves->Host()->IsActiveInHierarchy()) {
        fadeOceanWaves->FadeInAudio();
        if (seagullsRandomSounds)
            seagullsRandomSounds->StartRandomSounds();
    }
    row = StartRoutine(SetProgressToChest(EventModel()->TaskIndex()));
    if (expected)
        waiting = StartRoutine(GoOnAnyway());
}

TreasureHuntV2ScrollerChest &TreasureHuntV2MainPopup::ChestView(int32_t taskIndex) {
    // A new view always goes to the end of the list, whatever index is asked for. So the indices
    // must be asked for in rising order without gaps, as SetupRow does.
    if (taskIndex < std::ssize(instantiatedScrollerChests))
        return *instantiatedScrollerChests[size_t(taskIndex)];
    TreasureHuntV2ScrollerChest &chest =
        *instantiatedScrollerChests.emplace_back(Instantiate(scrollerChestTemplate, chestContainer.Get()));
    chest.Host()->SetActive(true);
    chest.Init(taskIndex);
    chest.OnChestClick.Add(Delegate(this, &Self::OnChestClick));
    return chest;
}

void TreasureHuntV2MainPopup::SetupRow(const TreasureHuntV2GemModel &hunt) {
    scrollerChests.clear();
    const int32_t tasks = hunt.NumTasks();
    // Views are kept and used again. With 7 views and 5 tasks, the loop runs to 7 and hides the
    // last two, and scrollerChests gets only the first 5. A position in scrollerChests is
    // therefore always a task index.
    for (int32_t task = 0; task < std::max(tasks, int32_t(instantiatedScrollerChests.size())); ++task) {
        TreasureHuntV2ScrollerChest &chest = ChestView(task);
        chest.Host()->SetActive(task < tasks);
        if (task < tasks)
            scrollerChests.push_back(&chest);
    }
    // New chests are added at the container's end, so the end cap has to move behind them again.
    endCapObject->GetTransform()->SetAsLastSibling();

    const bool repeats = hunt.FinalTaskRepeat();
    endCapImage->Host()->SetActive(!repeats);
    infiniteEndCapImage->Host()->SetActive(repeats);
    infiniteEndCapButton->SetInteractable(repeats);
    if (repeats) {
        infiniteToolTip->SetTargetRectPosition(infiniteToolTipTarget.Get());
        infiniteToolTip->SetTitle(Services::Translation()->Translate(infiniteToolTipKey));
    }
    progressScrollRect->SetNormalizedPosition(RectTransform::Axis::Horizontal, 0);
}

void TreasureHuntV2MainPopup::SetupLossTexts(const TreasureHuntV2GemModel &hunt) const {
    // The type of loss selects the variant of both texts; a loss of the whole row has no suffix of
    // its own.
    const std::string loss = hunt.StreakLossType();
    const bool ends = loss == TreasureHuntV2ConfigData::END_EVENT;
    const std::string_view kind =
        ends                                                                                            ? "_instantend"
        : loss == TreasureHuntV2ConfigData::LOSE_X || loss == TreasureHuntV2ConfigData::LOSE_CHEST_TIER ? "_partial"
                                                                                                        : "";
    ITranslationService &texts = *Services::Translation();
    // For a minor, LOSE_X gives the key with "_partial" and then underAgeKey. If a loss ends the
    // event, the suffix for minors is left out.
    infoPopupText4->SetText(texts.Translate(
        Format("treasure_hunt_v2_info_desc_4{0}{1}", kind, isUnderage && !ends ? underAgeKey : std::string_view())));
    buyPopupText->SetText(texts.Translate(Format("treasure_hunt_v2_savestreak_body{0}", kind)));
}

// Tasks of one chest share an island, so it is built anew only if the chest index has changed. The
// old island is removed before the new template is looked up; a chest without a template thus
// shows no island rather than a wrong one.
void TreasureHuntV2MainPopup::RefreshIsland(const TreasureHuntV2GemModel &hunt) {
    const int32_t chest = hunt.ChestIndex();
    const auto *present = currentIsland ? currentIsland->GetComponent<TreasureHuntV2StageIsland>() : nullptr;
    if (present && present->IslandIndex() == chest)
        return;
    if (currentIsland)
        Destroy(currentIsland.Get());
    currentIsland = nullptr;
    const SceneObject *islandTemplate = sharedAssets->IslandTemplate(chest);
    if (!islandTemplate)
        return;
    currentIsland = Instantiate(islandTemplate, islandContent.Get());
    currentIsland->SetName("TreasureIsland");
    currentIsland->SetActive(true);
    currentIsland->GetTransform()->SetAsFirstSibling();
    if (auto *island = currentIsland->GetComponent<TreasureHuntV2StageIsland>())
        island->Setup(hunt, chest);
}

// --- What the popup shows in each state ---

void TreasureHuntV2MainPopup::SetupUI(TreasureHuntV2GemModel &hunt) {
    for (const auto &chest : scrollerChests)
        chest->Refresh(hunt, *sharedAssets);
    panner->Setup();
    // Must come before the setup of the state, since SetupProgress chooses the button's text by
    // this flag.
    ArmStartAnimation(hunt);
    // Both are hidden first, and the setups show what they need: the timer at start, progress and
    // claim, this button only at the start.
    maybeLaterButton->Host()->SetActive(false);
    timerObject->SetActive(false);
    switch (hunt.CurrentState()) {
    case START:
        return SetupStart(hunt, false);
    case PROGRESS:
        return SetupProgress(hunt, false);
    case CLAIM:
        return SetupClaim(hunt);
    case END:
        return SetupEnd(hunt);
    case LOCKED:
        return;
    }
}

void TreasureHuntV2MainPopup::ArmStartAnimation(TreasureHuntV2GemModel &hunt) {
    // Moves the flag from the model to the popup. The model no longer asks for the animation
    // afterwards, so it plays only once for each started task.
    inStartAnimationSequence = hunt.ShowStartTaskAnimation();
    hunt.SetShowStartTaskAnimation(false);
}

// An empty key leaves its text unchanged. SetupProgress uses this, since it has already set the
// main text with a number in it.
void TreasureHuntV2MainPopup::Say(std::string_view text, std::string_view button) const {
    if (!text.empty())
        mainText->SetText(Services::Translation()->Translate(text));
    if (!button.empty())
        playButtonText->SetText(Services::Translation()->Translate(button));
}

// Also ends the fast-forward and hides the invitation to skip, since no animation is left to skip.
void TreasureHuntV2MainPopup::ShowPlayButton() {
    playButton->Host()->SetActive(true);
    stageAnimator->SetSpeed(1);
    tapToSkipCanvasGroup->SetAlpha(0);
    tapToSkipCanvasGroup->SetBlocksRaycasts(false);
    tapToSkipCanvasGroup->SetInteractable(false);
}

void TreasureHuntV2MainPopup::TranstitionTapToSkip(bool show) {
    tapToSkipCanvasGroup->SetBlocksRaycasts(show);
    tapToSkipCanvasGroup->SetInteractable(show);
    // A fade in the other direction may still be running and would work against the new one. Input
    // is switched at once, while the alpha takes half a second.
    KillTweens(tapToSkipCanvasGroup.Get());
    TweenSequence().Append(TweenStep::Change(tapToSkipCanvasGroup.Get(), "alpha", show ? 1 : 0, 0.5f));
}

// After a claim or a sinking, willReset is true: the stage is cleared first, and the texts and
// buttons wait in resetCallback until OnCloudsResetComplete runs them. Otherwise they appear at
// once.
void TreasureHuntV2MainPopup::SetupStart(TreasureHuntV2GemModel &hunt, bool willReset) {
    lastPresentedState = START;
    hunt.OptInShown();
    TriggerStageAnimState(state0Hash);
    if (!willReset)
        return SetupStartUI();
    resetCallback.push_back(&Self::SetupStartUI);
    Expect(&Self::OnCloudsResetComplete, "the stage's call OnCloudsResetComplete");
}

void TreasureHuntV2MainPopup::SetupStartUI() {
    const TreasureHuntV2GemModel &hunt = *EventModel();
    // The text for a repeated chest needs at least one completed round of the last task; the first
    // time, it is a new chest like the others.
    Say(hunt.IsFinalTask() && hunt.FinalTaskCompletedCount() > 0 ? huntNewChestRepeatKey : huntNewChestKey, yesKey);
    timerObject->SetActive(true);
    maybeLaterButton->Host()->SetActive(true);
    ShowPlayButton();
}

void TreasureHuntV2MainPopup::SetupProgress(const TreasureHuntV2GemModel &hunt, bool fromStreakRepair) {
    lastPresentedState = PROGRESS;
    // Less than half of the goal shows the first stage: 2 of 5 is 0.4 and stays there, 3 of 5 is
    // 0.6 and shows the second. A goal of 0 is treated as 1, to avoid a division by zero.
    TriggerStageAnimState(float(hunt.Score()) / float(std::max(1, hunt.Goal())) < 0.5f ? state0Hash : state1Hash);
    const int32_t levels = hunt.LevelsLeft();
    // The key is joined from parts. After a repair with 2 wins and 3 levels left, it is
    // progressPrefixKey, streakRepairKey, pluralKey and moreKey, and the 3 goes into the text.
    mainText->SetText(Services::Translation()->Translate(
        Format("{0}{1}{2}{3}", progressPrefixKey, fromStreakRepair ? streakRepairKey : "",
               levels > 1 ? pluralKey : singularKey, hunt.Score() >= 1 ? moreKey : ""),
        levels));
    // While the start animation is still due, a tap leads to the map first and not straight to the
    // level, hence the other word on the button.
    Say({}, inStartAnimationSequence ? continueKey : playKey);
    timerObject->SetActive(true);
    if (!fromStreakRepair)
        return ShowPlayButton();
    resetCallback.push_back(&Self::ShowPlayButton);
    Expect(&Self::OnCloudsResetComplete, "the stage's call OnCloudsResetComplete");
}

void TreasureHuntV2MainPopup::SetupClaim(const TreasureHuntV2GemModel &hunt) {
    lastPresentedState = CLAIM;
    TriggerStageAnimState(winHash);
    Say(hunt.IsFinalTask() ? claimFinalKey : claimStandardKey, claimKey);
    timerObject->SetActive(true);
    ShowPlayButton();
}

void TreasureHuntV2MainPopup::SetupEnd(TreasureHuntV2GemModel &hunt) {
    lastPresentedState = END;
    TriggerStageAnimState(loseHash);
    Expect(&Self::OnRepairOrNot, "the stage's call OnRepairOrNot");
    maybeLaterButton->Host()->SetActive(false);
    playButton->Host()->SetActive(false);
    // Both values are taken before CompleteTask, which moves the hunt to another task. The row of
    // chests later needs the old index to know where to roll back from.
    cachedCanStreakRepair = hunt.CanStreakRepair();
    previousTaskIndex = hunt.TaskIndex();
    // If no repair can be offered, the loss is settled right here, while the animation has only
    // begun. If one can, the task stays as it is until the player pays or declines.
    if (!hunt.EventComplete() && !cachedCanStreakRepair) {
        // Refreshes the lost chest one last time while the index still points at it.
        // lastPresentedState is already END, so OnSecond can't call SetupEnd again.
        OnSecond();
        hunt.CompleteTask();
    }
    // Read after CompleteTask, since the loss itself may have ended the event.
    cachedEventComplete = hunt.EventComplete();
    if (cachedEventComplete)
        SetupEventCompleteText(hunt);
    else
        Say(std::string(loseKey) + std::string(isUnderage ? underAgeKey : ""), {});
}

void TreasureHuntV2MainPopup::SetupEventCompleteText(const TreasureHuntV2GemModel &hunt) const {
    const bool endsWithLoss = hunt.StreakLossType() == TreasureHuntV2ConfigData::END_EVENT;
    Say(endsWithLoss ? eventOverEndEventKey : eventOverKey, continueKey);
}

void TreasureHuntV2MainPopup::OnSecond() {
    TreasureHuntV2GemModel *hunt = EventModel();
    if (!hunt)
        return;
    // The time has run out before the player has set out for the next chest.
    if (lastPresentedState == START && hunt->CurrentState() == END)
        return SetupEnd(*hunt);
    const int32_t task = hunt->TaskIndex();
    if (task >= 0 && task < std::ssize(scrollerChests))
        return scrollerChests[size_t(task)]->OnSecond(*hunt);
    Services::GetLogger<TreasureHuntV2MainPopup>().Warn(
        "TreasureHuntV2MainPopup OnSecond TaskIndex:{0} scrollerChests count:{1} numTasks:{2}", task,
        scrollerChests.size(), hunt->NumTasks());
}

// --- Stage animations ---

void TreasureHuntV2MainPopup::TriggerStageAnimState(NameHash trigger) const {
    if (!stageAnimator)
        return;
    stageAnimator->Host()->SetActive(true);
    stageAnimator->SetTrigger(trigger);
    const char *const mood = trigger == winHash    ? "happy"
                             : trigger == loseHash ? "anxious"
                             : trigger == sinkHash ? "sink"
                                                   : nullptr;
    // Only the triggers for winning, losing and sinking concern the sailors; with all others they
    // stay as they are.
    if (!mood)
        return;
    for (const Ref<Animator> &sailor : {captainAnimator, jrAnimator})
        sailor->SetTrigger(mood);
}

// Waits for a call that an animation is to make. If it doesn't come, GoOnAnyway takes the step
// itself, so the player isn't left without a button. Only one step can be awaited, and a new one
// replaces the old together with its routine.
void TreasureHuntV2MainPopup::Expect(Step step, const char *what) {
    waiting.Stop();
    expected = step;
    expectedCall = what;
    // If the popup isn't active yet, Display starts the waiting.
    if (IsActiveAndEnabled())
        waiting = StartRoutine(GoOnAnyway());
}

void TreasureHuntV2MainPopup::HasCome(Step step) {
    // The comparison matters when a call comes late: a step that is no longer awaited must not end
    // the wait for the current one.
    if (expected == step)
        expected = nullptr;
}

Routine TreasureHuntV2MainPopup::GoOnAnyway() {
    const Delegate<bool()> hasCome(this, &Self::ExpectsNothing);
    co_await WaitForContent(hasCome, expectedCall);
    // A step that is still set has not been called. It is cleared before it runs, because the step
    // may itself call Expect, and its new entry must survive.
    if (const Step missing = std::exchange(expected, nullptr))
        (this->*missing)();
}

void TreasureHuntV2MainPopup::OnCloudsResetComplete() {
    HasCome(&Self::OnCloudsResetComplete);
    // The list is emptied before its steps run, so a second call from the animation finds nothing
    // to repeat.
    const std::vector<Step> steps = std::exchange(resetCallback, {});
    if (!EventModel())
        return Close();
    for (const Step step : steps)
        (this->*step)();
    if (standing)
        standing->Refresh();
}

void TreasureHuntV2MainPopup::OnRefreshIsland() {
    if (const TreasureHuntV2GemModel *hunt = EventModel())
        RefreshIsland(*hunt);
    else
        Close();
}

// --- Losses ---

void TreasureHuntV2MainPopup::OnRepairOrNot() {
    HasCome(&Self::OnRepairOrNot);
    const TreasureHuntV2GemModel *hunt = EventModel();
    if (!hunt)
        return Close();
    // Uses the answer that SetupEnd acted on, not a new one. If time had made the model change its
    // mind, the loss would be shown as final without ever having been settled by CompleteTask.
    if (!hunt->EventComplete() && cachedCanStreakRepair) {
        streakRepairScreen->Refresh(*hunt);
        return TriggerStageAnimState(showStreakRepairHash);
    }
    SinkShip(*hunt);
}

void TreasureHuntV2MainPopup::ShowStreakRepair() {
    // The flag is cleared once the offer is declined or paid, so a late call from the animation
    // doesn't bring the screen back.
    if (cachedCanStreakRepair)
        streakRepairScreen->Show();
}

void TreasureHuntV2MainPopup::OnStreakRepairClick() {
    TreasureHuntV2GemModel *hunt = EventModel();
    if (!hunt)
        return Close();
    // Ignores taps while the repair is being paid, and afterwards, while the screen moves out.
    if (!cachedCanStreakRepair || purchase)
        return;
    if (!hunt->EventComplete())
        return TryPurchase(*hunt);
    // The event ended while the offer was on the screen. The tap then costs nothing, and the ship
    // sinks as if the player had declined.
    cachedCanStreakRepair = false;
    streakRepairScreen->Hide();
    SinkShip(*hunt);
}

void TreasureHuntV2MainPopup::TryPurchase(TreasureHuntV2GemModel &hunt) {
    const int32_t cost = hunt.StreakRepairCost();
    // The configuration may have changed the price while it was shown.
    if (cost != streakRepairScreen->ShownCost())
        return streakRepairScreen->Refresh(hunt);
    // With too few coins the store opens instead. Nothing is charged and the offer stays, so the
    // player can tap again afterwards.
    if (ServiceRef<User>()->GetComponent<Inventory>()->GetCurrency(Store::Currencies::COINS)->Quantity() >= cost)
        return Purchase(hunt);
    RequestStoreOpen request;
    request.Type = Store::Type::MAIN;
    request.EntryPoint = Store::StoreEntryPoints::COINS;
    // Names the whole price, not the missing part: with 4 coins in hand and a price of 10, the
    // request says 10.
    request.TargetReward = std::make_shared<RewardModel>(std::string(Store::Currencies::COINS), cost);
    Services::Event()->Dispatch(request);
}

void TreasureHuntV2MainPopup::Purchase(TreasureHuntV2GemModel &hunt) {
    // While this is set, a payment is under way, and taps on both repair and decline are ignored.
    purchase = std::make_shared<TreasureHuntV2PurchaseContext>();
    purchase->Model = &hunt;
    purchase->Cost = hunt.StreakRepairCost();
    purchase->onComplete = Delegate(this, &Self::OnPurchaseComplete);
    // A second owner for the length of the call. If the service reports back before it returns,
    // OnPurchaseComplete clears the member, and the context would otherwise be destroyed while
    // still in use.
    const auto lasting = purchase;
    ServiceRef<IPurchaseService>()->Purchase(*lasting);
}

void TreasureHuntV2MainPopup::OnPurchaseComplete(bool success) {
    purchase = nullptr;
    // The offer remains open after a failure, since cachedCanStreakRepair is still set, and the
    // cleared purchase allows another try.
    if (!success)
        return;
    TreasureHuntV2GemModel *hunt = EventModel();
    if (!hunt) {
        Services::GetLogger<TreasureHuntV2MainPopup>().Error(
            "Purchase Treasure Hunt V2 Streak Repair Error: Model is not TreasureHuntV2GemModel in OnPurchaseComplete");
        return Close();
    }
    // The new window must begin before SetupProgress, which presents the hunt as running again.
    hunt->OnStreakRepair();
    cachedCanStreakRepair = false;
    streakRepairScreen->Hide();
    SetupProgress(*hunt, true);
}

void TreasureHuntV2MainPopup::OnDeclineStreakRepairClick() {
    TreasureHuntV2GemModel *hunt = EventModel();
    if (!hunt)
        return Close();
    if (!cachedCanStreakRepair || purchase)
        return;
    // Cleared before anything else, so that a second tap stops at the check above.
    cachedCanStreakRepair = false;
    // Settles the loss that SetupEnd had put off. Only now does the task index fall back, and
    // SinkShip compares it with previousTaskIndex.
    if (!hunt->EventComplete())
        hunt->CompleteTask();
    streakRepairScreen->Hide();
    SinkShip(*hunt);
}

// Shows how the ship sinks. The hunt is then over, or goes back to the chest that the loss leads to.
void TreasureHuntV2MainPopup::SinkShip(const TreasureHuntV2GemModel &hunt) {
    // Asked again, because a declined repair may have ended the event since SetupEnd.
    cachedEventComplete = hunt.EventComplete();
    if (cachedEventComplete) {
        SetupEventCompleteText(hunt);
        Sink();
    } else {
        row = StartRoutine(SinkThenRevertProgressBar(previousTaskIndex, hunt.TaskIndex()));
    }
}

void TreasureHuntV2MainPopup::Sink() {
    TriggerStageAnimState(sinkHash);
    Expect(&Self::OnSinkComplete, "the stage's call OnSinkComplete");
}

Routine TreasureHuntV2MainPopup::SinkThenRevertProgressBar(int32_t previous, int32_t current) {
    Sink();
    WaitForAnimatorToFinish sunk(*stageAnimator, "Sink");
    co_await sunk;
    // One second for each lost task: from task 5 back to 2 takes 3 seconds. If the same task
    // begins again, the row jumps at once.
    TweenRow(ChestPosition(current), float(previous - current));
    // Goes backwards, one chest after the other. From 5 to 2, chest 5 is deactivated, 4 and 3 lose
    // their claimed look, and 2 is to be won again. If both are the same, that single chest
    // restarts. The limits keep the loop within the row.
    for (int32_t task = std::min(previous, int32_t(scrollerChests.size()) - 1); task >= std::max(0, current); --task)
        co_await scrollerChests[size_t(task)]->PlayChestTransition(previous == current ? Transition::Restart
                                                                   : task == current   ? Transition::Unclaim
                                                                   : task == previous  ? Transition::Deactivate
                                                                                       : Transition::DeactivateClaimed,
                                                                   0);
}

void TreasureHuntV2MainPopup::EvaluateSinkComplete() {
    const TreasureHuntV2GemModel *hunt = EventModel();
    // A loss that ends the event leaves the ship sunk; all other types bring the stage back for
    // the next start.
    if (hunt && hunt->StreakLossType() != TreasureHuntV2ConfigData::END_EVENT)
        TriggerStageAnimState(continueResetHash);
}

void TreasureHuntV2MainPopup::OnSinkComplete() {
    HasCome(&Self::OnSinkComplete);
    TreasureHuntV2GemModel *hunt = EventModel();
    if (!hunt)
        return Close();
    // A completed event needs only the button, which then ends it through EndOrClose. Otherwise
    // the start is prepared, and shown once the clouds have reset the stage.
    if (hunt->EventComplete())
        ShowPlayButton();
    else
        SetupStart(*hunt, true);
}

// --- Buttons ---

void TreasureHuntV2MainPopup::OnPlayButton() {
    TreasureHuntV2GemModel *hunt = EventModel();
    if (!hunt)
        return Close();
    switch (hunt->CurrentState()) {
    case START:
        hunt->StartTask();
        // StartTask has just set the model's flag again. It is taken over here, so that TryClose
        // minimizes the popup and pans the map instead of closing at once.
        ArmStartAnimation(*hunt);
        return CloseWithPlayLevel();
    case PROGRESS:
    case LOCKED:
        return CloseWithPlayLevel();
    case CLAIM:
        return Claim(*hunt);
    case END:
        // The window can run out while progress is still on the screen. The first tap then
        // presents the loss, and only the next one closes.
        if (lastPresentedState != END)
            return SetupEnd(*hunt);
        return EndOrClose();
    }
}

void TreasureHuntV2MainPopup::OnXButton() {
    const TreasureHuntV2GemModel *hunt = EventModel();
    // A loss that the player hasn't been shown yet is not ended here; it is presented when the
    // popup opens again.
    if (hunt && hunt->CurrentState() == END && lastPresentedState == END)
        EndOrClose();
    else
        TryClose();
}

void TreasureHuntV2MainPopup::EndOrClose() {
    if (TreasureHuntV2GemModel *hunt = EventModel(); hunt && hunt->EventComplete())
        hunt->TerminateEvent();
    Close();
}

void TreasureHuntV2MainPopup::OnInfoClicked() {
    // The second condition covers the time in which the repair offer is about to come but isn't
    // visible yet.
    if (!streakRepairScreen->Showing() && !(lastPresentedState == END && cachedCanStreakRepair))
        infoScreen->Show();
}

void TreasureHuntV2MainPopup::OnAndroidBackButton() {
    // Only the popup on top reacts. The info screen is closed before the popup itself, and if it
    // can't be closed by a tap, nothing happens and no event is sent.
    if (Services::Popup()->CurrentPopup() != this)
        return;
    if (!infoScreen->Showing())
        OnXButton();
    else if (infoScreen->CanCloseOnClick)
        infoScreen->Hide();
    else
        return;
    DispatchAndroidBackButtonEvent();
}

// --- A chest that was found ---

void TreasureHuntV2MainPopup::Claim(TreasureHuntV2GemModel &hunt) {
    // These three are read before CompleteTask, which moves the hunt on to the next task.
    const int32_t task = hunt.TaskIndex();
    const bool isFinal = hunt.IsFinalTask();
    const int32_t chest = hunt.ChestIndexFromTaskIndex(task);
    claimed = hunt.CompleteTask();
    // The state is still the same, so the claim hasn't gone through, and no rewards are shown.
    if (hunt.CurrentState() == CLAIM)
        return Close();
    playButton->Host()->SetActive(false);
    if (!claimed)
        return DisplayPostClaimPopups();
    // Works on a copy, since the template would otherwise keep the sprites of this chest for later
    // claims.
    const auto look = templateRewardSetData ? std::make_shared<RewardSetData>(*templateRewardSetData)
                                            : std::make_shared<RewardSetData>();
    look->containerClosedSprite = sharedAssets->ChestSprite(chest, false);
    look->containerOpenSprite = sharedAssets->ChestSprite(chest, true);
    if (task < std::ssize(scrollerChests)) {
        look->useContainerTween = true;
        look->containerTweenReferenceTransform = scrollerChests[size_t(task)]->ChestRectTrans();
    }
    // The last task gets the large effect whatever its index; of the others, tasks 0 and 1 get the
    // small one, and those from 2 on the medium one.
    look->vfxOverride = isFinal     ? RewardSetData::VFXLevel::Large
                        : task >= 2 ? RewardSetData::VFXLevel::Medium
                                    : RewardSetData::VFXLevel::Small;
    // The reward popup gets a bare pointer, so the rewards stay in a member and not in a local
    // variable, which would end with this method.
    ServiceRef<IRewardFlowManager>()->ShowPopup(
        {claimed.get()}, {.rewardSetData = look, .onComplete = Delegate(this, &Self::DisplayPostClaimPopups)});
}

void TreasureHuntV2MainPopup::DisplayPostClaimPopups() {
    TreasureHuntV2GemModel *hunt = EventModel();
    if (!hunt)
        return Close();
    // The count is 1 only after the first claim of the last task. Later repetitions therefore go
    // on without another congratulation.
    const bool isFirstOfMany = hunt->IsFinalTask() && hunt->FinalTaskCompletedCount() == 1;
    if (hunt->TaskSequenceCompleted() || (isFirstOfMany && hunt->EventComplete()))
        return ShowFinalCongrats(*hunt);
    if (isFirstOfMany) {
        const auto congrats = Congrats();
        // Both ways out of the congratulation lead to the same step, so the stage goes on however
        // it is closed.
        congrats->closeActions = congrats->affirmativeActions = {Action(this, &Self::ResetClaimAnimation)};
        Services::Popup()->DisplayImmediate(congrats);
    } else if (!hunt->EventComplete()) {
        ResetClaimAnimation();
    } else {
        // The event ran out during the claim. With END noted as presented, the next tap closes the
        // popup instead of playing a loss.
        lastPresentedState = END;
        row = StartRoutine(CheckMarkChest(false));
        Say(eventOverAfterClaimKey, continueKey);
        ShowPlayButton();
    }
}

std::shared_ptr<TreasureHuntV2CongratsPopupConfig> TreasureHuntV2MainPopup::Congrats() const {
    auto config = std::make_shared<TreasureHuntV2CongratsPopupConfig>();
    config->ID = EventId();
    return config;
}

void TreasureHuntV2MainPopup::ShowFinalCongrats(TreasureHuntV2GemModel &hunt) {
    hunt.TerminateEvent();
    // Set before the popup closes, so that the congratulation can follow it.
    Services::Popup()->SetNextPopup(Congrats());
    Close();
}

void TreasureHuntV2MainPopup::ResetClaimAnimation() {
    TreasureHuntV2GemModel *hunt = EventModel();
    if (!hunt)
        return Close();
    SetupStart(*hunt, true);
    row = StartRoutine(CheckMarkChest(true));
}

Routine TreasureHuntV2MainPopup::CheckMarkChest(bool reset) {
    if (reset) {
        WaitForAnimatorToFinish isReady(*stageAnimator, "Reset_Claim");
        co_await isReady;
    }
    // Fetched only after the wait, during which the event may have disappeared.
    const TreasureHuntV2GemModel *hunt = EventModel();
    if (!hunt || scrollerChests.empty())
        co_return;
    const int32_t last = int32_t(scrollerChests.size()) - 1, task = std::clamp(hunt->TaskIndex(), 0, last);
    // Once the last task has been completed, its chest stays the current one and just shows the
    // new count; there is no next chest to scroll to.
    if (const int32_t count = hunt->FinalTaskCompletedCount()) {
        co_await scrollerChests[size_t(task)]->PlayChestTransition(Transition::ClaimInfinite, count);
        co_return;
    }
    // CompleteTask has already raised the index, so the opened chest is the one before: with index
    // 3, chest 2 opens, and chest 3 is activated after the scrolling.
    TreasureHuntV2ScrollerChest &opened = *scrollerChests[size_t(std::clamp(hunt->TaskIndex() - 1, 0, last))];
    co_await opened.PlayChestTransition(Transition::Open, 0);
    // An event that is over has no next chest, so the row stops at the opened one.
    if (!EventModel() || EventModel()->EventComplete())
        co_return;
    co_await opened.PlayChestTransition(Transition::Claim, 0);
    co_await WaitForSeconds(0.5f);
    co_await ScrollProgressToChest(task, scrollToDuration);
    co_await scrollerChests[size_t(task)]->PlayChestTransition(Transition::Activate, 0);
    if (!EventModel())
        co_return;
    for (const auto &chest : scrollerChests)
        chest->Refresh(*EventModel(), *sharedAssets);
}

// --- Row of chests ---

float TreasureHuntV2MainPopup::ChestPosition(int32_t taskIndex) const {
    // The part of the row that doesn't fit into view. With a container of 1500 and a viewport of
    // 500, 1000 are hidden: a chest 300 to the right of the first gives 0.3, one at 1200 is
    // limited to 1. A row that fits gives 0, which also avoids a division by zero.
    const float hidden = chestContainer->Width() - progressScrollRect->Viewport()->Width();
    if (taskIndex < 0 || taskIndex >= std::ssize(scrollerChests) || hidden <= 0)
        return 0;
    const float way = scrollerChests[size_t(taskIndex)]->RectTrans()->AnchoredPosition().x -
                      scrollerChests.front()->RectTrans()->AnchoredPosition().x;
    return std::min(1.0f, way / hidden);
}

void TreasureHuntV2MainPopup::TweenRow(float position, float seconds, Action onComplete) {
    // Ends a scroll that is still running; two of them would pull the row to different places.
    // StopMovement below does the same for the momentum of a swipe.
    scrolling.Kill();
    scrolling = TweenSequence();
    // The callback holds its own reference to the view, and so doesn't depend on the popup's
    // member.
    const Ref<ScrollView> view = progressScrollRect;
    view->StopMovement();
    scrolling
        .Append(TweenStep::Number(
            view->HorizontalNormalizedPosition(), position, seconds,
            {view.Get(), [view](float place) { view->SetNormalizedPosition(RectTransform::Axis::Horizontal, place); }}))
        .LinkTo(Host())
        .OnComplete(std::move(onComplete));
}

Routine TreasureHuntV2MainPopup::SetProgressToChest(int32_t taskIndex) {
    // ChestPosition reads widths and places that the layout sets only by the end of the frame.
    co_await WaitForEndOfFrame();
    progressScrollRect->SetNormalizedPosition(RectTransform::Axis::Horizontal, ChestPosition(taskIndex));
}

Routine TreasureHuntV2MainPopup::ScrollProgressToChest(int32_t taskIndex, float seconds) {
    co_await WaitForEndOfFrame();
    if (nextChestSFX)
        Services::Sound()->PlaySound(nextChestSFX.Get(), 0.5f);
    TweenRow(ChestPosition(taskIndex), seconds);
    co_await scrolling;
}

void TreasureHuntV2MainPopup::OnChestClick(const int32_t &taskIndex) {
    StartRoutine(ScrollProgressToChest(taskIndex, 0.5f));
}

void TreasureHuntV2MainPopup::OnShowInfiniteToolTip() {
    // A short row is in view as a whole, and doesn't scroll.
    const bool scrolls = chestContainer->Width() > progressScrollRect->Viewport()->Width();
    // The time equals the way that is left: from 0.25 it takes 0.75 seconds. The tooltip waits for
    // the end, when its target is in view.
    TweenRow(1, scrolls ? std::max(0.0f, 1 - progressScrollRect->HorizontalNormalizedPosition()) : 0,
             {this, [this] { infiniteToolTip->Show(); }});
}

// --- Closing ---

void TreasureHuntV2MainPopup::CloseWithPlayLevel() {
    showPlayLevelPopup = true;
    TryClose();
}

void TreasureHuntV2MainPopup::TryClose() {
    // Reached twice when a task has just been started: first to minimize the popup, then again
    // from OnMapPanAnimationComplete to really close it. showPlayLevelPopup survives in between,
    // so the level popup still opens at the end.
    if (inStartAnimationSequence)
        return Minimize();
    Close();
    if (showPlayLevelPopup)
        playLevelPopupComponent->GameControllerPlayLevel();
}

void TreasureHuntV2MainPopup::Minimize() {
    GetComponent<Animator>()->SetTrigger(minimizeHash);
    if (fadeOceanWaves)
        fadeOceanWaves->FadeOutAudio();
    Expect(&Self::OnMinimizeComplete, "the popup's call OnMinimizeComplete");
}

void TreasureHuntV2MainPopup::OnMinimizeComplete() {
    HasCome(&Self::OnMinimizeComplete);
    TreasureHuntV2GemModel *hunt = EventModel();
    // Without a hunt there is no chest to pan to, but the popup must still close, so the animation
    // is treated as done.
    if (!hunt)
        return OnMapPanAnimationComplete();
    if (pannerChest)
        pannerChest->SetSprite(sharedAssets->CurrentChestSprite(*hunt));
    mapPan = panner->Play(*hunt, Delegate(this, &Self::OnMapPanAnimationComplete));
}

void TreasureHuntV2MainPopup::OnMapPanAnimationComplete() {
    // Must be cleared before TryClose, which would otherwise minimize the popup again and never
    // close it.
    inStartAnimationSequence = false;
    TryClose();
}

void TreasureHuntV2MainPopup::OnHideComplete() {
    if (fadeOceanWaves && fadeOceanWaves->IsActiveAndEnabled())
        fadeOceanWaves->FadeOutAudio();
    // Everything that could call into the hidden popup ends here. A wait left running would take
    // its step by itself, and the ticker would go on calling OnSecond.
    waiting.Stop();
    row.Stop();
    expected = nullptr;
    SecondTicker::Leave({this, &Self::OnSecond});
    panner->Cleanup();
    PopupOfModel::OnHideComplete();
}

void TreasureHuntV2StreakRepairScreen::Describe(TypeDescription<TreasureHuntV2StreakRepairScreen> type) {
    using Self = TreasureHuntV2StreakRepairScreen;
    type.Base<GenericOverlayScreen>()
        .Fields<&Self::sharedAsset, &Self::chest, &Self::coinCostText, &Self::chestTimerText>();
}
void TreasureHuntV2MainPopup::Describe(TypeDescription<TreasureHuntV2MainPopup> type) {
    // The scene and its animations reach the listed fields and methods by name, so a renamed
    // member must be changed there as well.
    type.Base<PopupOfModel>()
        .Fields<&Self::titleKey, &Self::bannerText, &Self::mainText, &Self::playButtonText, &Self::infoPopupText4,
                &Self::buyPopupText, &Self::timerObject, &Self::playButton, &Self::maybeLaterButton, &Self::infoScreen,
                &Self::streakRepairScreen, &Self::standing, &Self::playLevelPopupComponent, &Self::panner,
                &Self::pannerChest, &Self::stageAnimator, &Self::captainAnimator, &Self::jrAnimator,
                &Self::shipAnimator, &Self::islandContent, &Self::tapToSkipCanvasGroup, &Self::progressScrollRect,
                &Self::scrollToDuration, &Self::chestContainer, &Self::scrollerChestTemplate, &Self::endCapObject,
                &Self::endCapImage, &Self::infiniteEndCapImage, &Self::infiniteEndCapButton, &Self::infiniteToolTip,
                &Self::infiniteToolTipTarget, &Self::fadeOceanWaves, &Self::seagullsRandomSounds, &Self::nextChestSFX,
                &Self::sharedAssets, &Self::templateRewardSetData>()
        .Methods<&Self::OnPlayButton, &Self::OnXButton, &Self::OnMaybeLaterButton, &Self::OnInfoClicked,
                 &Self::OnStreakRepairClick, &Self::OnDeclineStreakRepairClick, &Self::OnShowInfiniteToolTip,
                 &Self::OnTapToSkip, &Self::OnRepairOrNot, &Self::ShowStreakRepair, &Self::EvaluateSinkComplete,
                 &Self::OnSinkComplete, &Self::OnCloudsResetComplete, &Self::OnRefreshIsland, &Self::OnMinimizeComplete,
                 &Self::SharksEnter, &Self::SharksLeave, &Self::TranstitionTapToSkip, &Self::CloseWithPlayLevel>();
}
DESCRIBED_TYPE(TreasureHuntV2StreakRepairScreen, "Tarrowby.TreasureHuntV2StreakRepairScreen")
DESCRIBED_TYPE(TreasureHuntV2MainPopup, "Tarrowby.TreasureHuntV2MainPopup")

}
