/*
 * Runs the challenge's screen from arrival to exit. DoTierChallengeFlow starts a visit:
 * OnDoTierChallengeFlow looks up the opt-in quest and its run, then shows either the progress of
 * the run or the way in, binds the parts and starts the timer. The view state of the run selects
 * the animation trigger and is then set back to Default, so a result is shown once. The member
 * state records which of the two sides is showing, and binding, ShowView and the character check
 * depend on it.
 */
#include "Game/LiveEvents/TallCake/TierChallengeCanvasView.h"

#include "Game/EventKit/Quests/GameActiveQuestHelper.h"
#include "Game/Events/ClickEvents.h"
#include "Game/Events/LiveEvents.h"
#include "Game/Events/PurchaseEvents.h"
#include "Game/Events/WorldEvents.h"
#include "Game/Flow/IGameController.h"
#include "Game/LiveEvents/TallCake/TierChallengeCake.h"
#include "Game/LiveEvents/TallCake/TierChallengeQuestModels.h"
#include "Game/Player/ILevelProgression.h"

#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Hostside/Animation/Animator.h"
#include "Hostside/Frames/Console.h"

namespace Tarrowby {

using namespace Norvex;
using ViewState = TierChallengeQuestModel::ViewStateType;

// --- Entry and run quests ---

TierChallengeOptInQuestModel *TierChallengeCanvasView::Entry() {
    // Looked up again on each call, so the pointer follows the quest that is active now. It can be
    // null, and then Run() is null too.
    return GameActiveQuestHelper::GetActiveQuestByType<TierChallengeOptInQuestModel>();
}
TierChallengeQuestModel *TierChallengeCanvasView::Run() {
    return Entry() ? Entry()->TierChallengeQuestModel() : nullptr;
}

bool TierChallengeCanvasView::IsOptInActive() { return Entry() && Entry()->IsActive(); }
bool TierChallengeCanvasView::IsMainActive() { return Run() && Run()->IsActive(); }
bool TierChallengeCanvasView::IsMainPreviouslyCompleted() { return Run() && Run()->PreviouslyCompleted(); }
bool TierChallengeCanvasView::IsMainPreviouslyExpired() { return Run() && Run()->PreviouslyExpired(); }
bool TierChallengeCanvasView::IsExpired() {
    if (!Entry() || IsMainPreviouslyExpired())
        return true;
    // A run that is still active and has time left keeps the challenge open after the entry's time
    // is up. With 0 left for the entry and 120 for the run, this is false.
    return Entry()->TimeLeft() <= 0 && !(IsMainActive() && Run()->TimeLeft() > 0);
}

// --- Arriving ---

void TierChallengeCanvasView::OnCreated() {
    CanvasView::OnCreated();
    const auto events = Services::Event();
    events->AddEventHandler<SoftPurchaseSuccess>(this, &TierChallengeCanvasView::OnSoftPurchaseSuccess);
    // Once a run becomes active, the parts that showed the opt-in quest have to be set up again
    // with the run.
    events->AddEventHandler<TierChallengeQuestActivatedEvent>(this, &TierChallengeCanvasView::RefreshComponentBindings);
    events->AddEventHandler<DoTierChallengeFlow>(this, &TierChallengeCanvasView::OnDoTierChallengeFlow);
}

void TierChallengeCanvasView::SetAnimatorTriggerAndUpdate(std::string_view name) {
    const auto animator = GetComponent<Animator>();
    animator->SetTrigger(name);
    // Advancing by zero lets the animator act on the trigger at once without moving time on.
    // LevelingUp sends several triggers in a row and needs each handled before the next.
    animator->Advance(0);
}

// Without both quests there is nothing to show, so the flow leaves the challenge at once. An
// expired run goes to ShowProgress even if the player is no longer opted in, so that its end is
// seen.
void TierChallengeCanvasView::OnDoTierChallengeFlow() {
    const TierChallengeOptInQuestModel *entry = Entry();
    TierChallengeQuestModel *run = Run();
    if (!entry || !run)
        return ExitChallenge();
    SetComponentsEnabledState(true);
    EnableDisableCharacters(true);
    // Acknowledges the completion of the run, if that hasn't been done yet.
    if (run->State() == QuestModelState::RewardsGranted &&
        (run->ViewState() == ViewState::IsLevelingUp || run->ViewState() == ViewState::Default))
        run->AcknowledgeQuestCompletion();
    if (entry->OptedIn() || run->PreviouslyExpired())
        ShowProgress(*run);
    else
        ShowEntry(*entry, *run);
    // Comes after the acknowledgement and the resets above, because SetupComponent chooses the
    // quest by whether the run is active at this moment.
    RefreshComponentBindings();
    canPlayAdSaved = false;
    // A run that has already expired or been completed has no end left to wait for.
    if (!run->PreviouslyExpired() && !run->PreviouslyCompleted())
        SecondTicker::Follow({this, &TierChallengeCanvasView::UpdateTimerOnSecond});
}

void TierChallengeCanvasView::ShowProgress(TierChallengeQuestModel &run) {
    state = BakingChallengePopupStateType::Progress;
    // The speech depends on the view state and the unlocked level, so it is chosen before the
    // cases below reset the run and the view state is cleared.
    HandleProgressSpeech(run);
    switch (run.ViewState()) {
    case ViewState::IsLevelingUp:
        LevelingUp();
        break;
    case ViewState::IsCompleted:
        LevelingUp();
        // Also sets state back to OptIn, so from here on the screen counts as the way in, although
        // it was entered as Progress.
        FlowReset();
        // For a bonus or perfect tier LevelingUp has already sent show_bonus or show_perfect,
        // unless the run expired, so the plain trigger is kept for the other tiers.
        if (!run.HasReachedBonusInCompletedTier() && !run.HasReachedPerfectInCompletedTier())
            SetAnimatorTriggerAndUpdate("show_getrewards");
        break;
    case ViewState::IsLevelLost:
        run.Reset();
        SetAnimatorTriggerAndUpdate("show_fail");
        break;
    default:
        // Nothing new was won, so the meter is set directly instead of being animated: 4 stars of
        // 8 give 0.5.
        StarFiller->SetFillAmount(float(run.TotalStars()) / float(run.BonusStarsTreshold1()));
        SetAnimatorTriggerAndUpdate(run.TimeLeft() < 1 ? "expired" : "Show");
    }
    // Marks the result as shown. Without this the next visit would play the same level-up or
    // failure again.
    run.SetViewState(ViewState::Default);
}

void TierChallengeCanvasView::ShowEntry(const TierChallengeOptInQuestModel &entry, const TierChallengeQuestModel &run) {
    state = BakingChallengePopupStateType::OptIn;
    if (entry.TimeLeft() <= 0) {
        Say("baking_challenge_rudo_timer_expire");
        return SetAnimatorTriggerAndUpdate("expired");
    }
    // A first attempt gets the introduction. Later ones get the retry buttons, and rewards still
    // waiting from an earlier run are shown on top; passing false means that the challenge isn't
    // left when there are none.
    if (run.AttemptCount() == 0)
        SetAnimatorTriggerAndUpdate("show_ftue_info");
    else {
        UpdateRetryButtons();
        SetAnimatorTriggerAndUpdate("show_tryagain");
        ShowUnifiedRewards(false);
    }
    SayHowTheLastRunWent(run);
}

// --- Leaving ---

void TierChallengeCanvasView::ExitChallenge() {
    // TierChallengeFeature::Open sets the same flag to true, so it has to be cleared here for the
    // next visit to start afresh.
    Animator &flow = ServiceRef<IGameController>()->StateAnimator();
    flow.SetBool(GameControllerState::IS_IN_TIER_CHALLENGE, false);
    flow.SetTrigger(GameControllerState::EXIT_TIER_CHALLENGE);
    ServiceRef<ILevelProgressionManager>()->Reset();
}

// Safe to call without a run: state goes back to OptIn either way.
void TierChallengeCanvasView::FlowReset() {
    if (Run())
        Run()->Reset();
    state = BakingChallengePopupStateType::OptIn;
}

void TierChallengeCanvasView::LoadTierChallengeWorld() {
    ServiceRef<ILevelProgressionManager>()->SwitchModel(WorldType::TIER_CHALLENGE, false, true);
}

void TierChallengeCanvasView::UpdateTimerOnSecond() {
    if (!IsExpired())
        return;
    // Stops following at the first tick that finds the challenge over, so the trigger is sent once
    // and not every second. A completed run keeps its own display.
    SecondTicker::Leave({this, &TierChallengeCanvasView::UpdateTimerOnSecond});
    if (!IsMainPreviouslyCompleted())
        SetAnimatorTriggerAndUpdate("expired");
}

// --- What the chef says ---

void TierChallengeCanvasView::Say(std::string_view key) {
    // A key whose translation comes back empty leaves the previous text in the bubble.
    if (const std::string text = Services::Translation()->Translate(key); speechBubble && !text.empty())
        speechBubble->SetText(text);
}

void TierChallengeCanvasView::SayHowTheLastRunWent(const TierChallengeQuestModel &run) {
    static constexpr std::string_view SpeechBubbleOptIn[] = {
        "baking_challenge_rudo_ftue", "baking_challenge_rudo_restart_win", "baking_challenge_rudo_restart_fail"};
    // The numeric value of LastResult is the index, so the order of the keys must match it: 0 is
    // the introduction, 1 a win, 2 a failure. A negative value turns into a huge size_t and, like
    // one above 2, says nothing.
    if (const auto result = size_t(run.LastResult()); result < std::size(SpeechBubbleOptIn))
        Say(SpeechBubbleOptIn[result]);
}

// Chooses the line from the most particular case to the most general: time run out, nothing won
// yet, last level ahead, all won, then a level just won. What remains falls to
// SwapProgressSpeechBubble.
void TierChallengeCanvasView::HandleProgressSpeech(const TierChallengeQuestModel &run) {
    // The values of UnlockedLevel at the last level and after it. They are only right for runs of five levels.
    constexpr int32_t lastLevel = 5, goal = 6;
    if (ExpirationCase())
        return SwapProgressSpeechBubble();
    if (run.UnlockedLevel() < 2) {
        // ShowProgress may set the fill again right after this. Otherwise AnimateStar starts from
        // empty.
        StarFiller->SetFillAmount(0);
        return SwapProgressSpeechBubble();
    }
    if (run.UnlockedLevel() == lastLevel)
        return Say("baking_challenge_rudo_winlevel_4");
    if (run.UnlockedLevel() == goal || run.PreviouslyCompleted())
        return Say("baking_challenge_rudo_congratulations");
    if (run.ViewState() != ViewState::IsLevelingUp)
        return SwapProgressSpeechBubble();
    // Counts the current tier among those left: with 5 levels and tier 2 the number is 4. The text
    // takes an argument, so it can't go through Say and needs its own check of the bubble.
    if (speechBubble)
        speechBubble->SetText(Services::Translation()->Translate("baking_challenge_rudo_more_tiers",
                                                                 run.LevelCount() - run.CurrentTier() + 1));
}

void TierChallengeCanvasView::SwapProgressSpeechBubble() {
    static constexpr std::string_view SpeechBubbleProgressTiers[] = {
        "baking_challenge_rudo_tier_1", "baking_challenge_rudo_tier_2", "baking_challenge_rudo_tier_3",
        "baking_challenge_rudo_tier_4", "baking_challenge_rudo_tier_5"};
    const TierChallengeQuestModel *run = Run();
    // A completed run may outlive its time and still gets its own lines; one that isn't completed
    // gets the line about the timer.
    if (!run || (run->TimeLeft() <= 0 && !run->PreviouslyCompleted()))
        return Say("baking_challenge_rudo_timer_expire");
    if (DisplayBonusDialog(*run))
        return;
    // Tier 1 is index 0. Tier 0 wraps around to a huge number and tier 6 gives index 5; both fall
    // back to the first line instead of reading past the array.
    const auto tier = size_t(run->CurrentTier() - 1);
    Say(SpeechBubbleProgressTiers[tier < std::size(SpeechBubbleProgressTiers) ? tier : 0]);
}

bool TierChallengeCanvasView::DisplayBonusDialog(const TierChallengeQuestModel &run) {
    if (run.HasReachedBonusInCompletedTier())
        Say("baking_challenge_rudo_bonus prize");
    else if (run.HasReachedPerfectInCompletedTier())
        Say("baking_challenge_rudo_perfect_score");
    else
        return false;
    return true;
}

void TierChallengeCanvasView::SwapSpeechBubbleOnExpiration() {
    Console::Log("Expiration swap");
    Say("baking_challenge_rudo_timer_expire");
}
void TierChallengeCanvasView::SwapSpeechBubbleOnMainReset() { Say("baking_challenge_rudo_tier_1a"); }

void TierChallengeCanvasView::EnableDisableCharacters(bool enable) {
    for (const Ref<SceneObject> &character : characters)
        character->SetActive(enable);
}
void TierChallengeCanvasView::EnableDisableCharactersOptInCheck(bool enable) {
    if (state == BakingChallengePopupStateType::OptIn)
        EnableDisableCharacters(enable);
}

// --- Parts that show a quest ---

void TierChallengeCanvasView::SetupComponent(IBindableComponent &component) const {
    // The opt-in quest stands in until the run is active, and it may be null, in which case Setup
    // receives null. A part is tried as a quest display first, then as an event display; parts of
    // other kinds are left alone.
    BaseTBQuestModel *quest = Entry();
    if (IsMainActive())
        quest = Run();
    if (auto *part = dynamic_cast<BindableModelComponent<IBaseQuestModel *> *>(&component))
        part->Setup(quest);
    else if (auto *timer = dynamic_cast<BindableModelComponent<IEventModel *> *>(&component))
        timer->Setup(quest);
}

void TierChallengeCanvasView::RefreshComponentBindings() {
    // Walks over a copy of the list, so that a part which registers others during its setup can't
    // invalidate the loop.
    for (IBindableComponent *component : std::vector(RegisteredComponents()))
        SetupComponent(*component);
}

void TierChallengeCanvasView::RegisterComponentToBind(IBindableComponent &component) {
    CanvasView::RegisterComponentToBind(component);
    // A part that arrives before its quest exists is not set up here; the next
    // RefreshComponentBindings picks it up.
    if (state == BakingChallengePopupStateType::OptIn ? Entry() != nullptr : Run() != nullptr)
        SetupComponent(component);
}

void TierChallengeCanvasView::BindComponents() {
    // The parts get their quest before the base class binds them.
    RefreshComponentBindings();
    CanvasView::BindComponents();
}

void TierChallengeCanvasView::ShowView() {
    if (IsShowing() || !IsActiveAndEnabled())
        return;
    CanvasView::ShowView();
    const bool isOptIn = state == BakingChallengePopupStateType::OptIn;
    // Retry buttons matter only while the entry is open and at least one attempt was made; a first
    // attempt sees the introduction instead.
    if (isOptIn && Entry() && Entry()->TimeLeft() > 0 && Run() && Run()->AttemptCount() > 0)
        UpdateRetryButtons();
    PopupSubViewDisplayedEvent shown;
    shown.itemID = isOptIn ? "BakingChallenge_OptIn" : "BakingChallenge_Progress";
    Services::Event()->Dispatch(shown);
}

void TierChallengeCanvasView::HideView() {
    // Leaves both timers, whichever of them was followed, so that no tick reaches a hidden screen.
    SecondTicker::Leave({this, &TierChallengeCanvasView::UpdateOptInTimerOnSecond});
    SecondTicker::Leave({this, &TierChallengeCanvasView::UpdateTimerOnSecond});
    CanvasView::HideView();
}

// Lists private fields as well, which works because this is a member. Working values such as
// state, currentItem and the flags about videos are left out.
void TierChallengeCanvasView::Describe(TypeDescription<TierChallengeCanvasView> type) {
    using Self = TierChallengeCanvasView;
    type.Base<CanvasView>()
        .Fields<&Self::speechBubble, &Self::StarFiller, &Self::MainOptInButton, &Self::MainPlayButton,
                &Self::RetryFreeButton, &Self::RetryBuyButton, &Self::RetryWatchAdButton, &Self::RetryCostPerEntryText,
                &Self::RetryFreeText, &Self::StarBonusGift, &Self::StarPerfectGift, &Self::SideBonusGift,
                &Self::SidePerfectGift, &Self::StarBonusBadge, &Self::StarPerfectBadge, &Self::cake, &Self::rewards,
                &Self::OptInStoreItem, &Self::characters>()
        .Methods<&Self::LoadTierChallengeWorld, &Self::SwapProgressSpeechBubble, &Self::SwapSpeechBubbleOnExpiration,
                 &Self::SwapSpeechBubbleOnMainReset, &Self::EnableDisableCharacters,
                 &Self::EnableDisableCharactersOptInCheck, &Self::LevelingUp, &Self::AnimateStar, &Self::SetBonusGift,
                 &Self::ResetBonusGift, &Self::UpdateRewards, &Self::UpdateNextTier, &Self::UpdateCake,
                 &Self::DeactivateCake, &Self::ShowUnifiedRewards, &Self::OnHideFail, &Self::OnInfo, &Self::OnInfoX,
                 &Self::OnInfoContinue, &Self::OnOptInX, &Self::OnOptIn, &Self::OnFreeOptIn, &Self::OnPurchase,
                 &Self::ShowVideo>();
}
DESCRIBED_TYPE(TierChallengeCanvasView, "Tarrowby.TierChallengeCanvasView")

}
