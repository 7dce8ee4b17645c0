/*
 * Runs the chip drops as a loop between the player's taps, the animator and the board. Setup picks
 * the opening state from the two quests. A tap fixes the prize and raises dropChip; the board
 * answers through OnChipDropComplete, which counts the attempt and triggers the matching clip.
 * ResultDisplayOver then starts the next chip or, when none is left, shows the rewards and closes.
 * cachedRewardIndex carries the prize along this path, and waitingForTap keeps out further taps
 * while a chip falls. The milestone bar at the end follows the popup's signals.
 */
#include "Game/LiveEvents/SugarDrop/PegfallPopup.h"

#include "Game/EventKit/Flow/IEventControllers.h"
#include "Game/EventKit/RecurringTasks/RecurringTaskSteps.h"
#include "Game/Flow/RequestPlayLevelPopupComponent.h"
#include "Game/LiveEvents/SugarDrop/PegfallQuestModels.h"

#include "Engine/LiveEvents/Quests/QuestModelManager.h"
#include "Engine/LiveEvents/Quests/QuestStateController.h"
#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Rewards/RewardFlowData.h"
#include "Engine/Services/Services.h"
#include "Engine/Sound/SoundService.h"
#include "Engine/UI/Text/ITranslationService.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Hostside/Text/Label.h"

namespace Tarrowby {

using namespace Norvex;

static constexpr std::string_view hostCameoTrigger = "show_host";

// Null if there is no main quest or it has another type, so code that can run late in the popup's
// life tests the result.
PegfallEventQuestModel *PegfallPopup::PegfallQuest() const {
    return dynamic_cast<PegfallEventQuestModel *>(MainQuest());
}
PegfallTaskQuestModel *PegfallPopup::PegfallTask() const { return dynamic_cast<PegfallTaskQuestModel *>(SubQuest()); }

// Called before decisions that depend on the quests, and again after a drop has changed them, so
// that their states and the tracked progress keep up.
static void CheckQuests() {
    ServiceRef<QuestStateController>()->Check();
    ServiceRef<IEventTrackingController>()->TrackProgress();
}

// --- Opening ---

bool PegfallPopup::Setup() {
    // Checks the quests first, since a day may have ended since the player came to the map.
    CheckQuests();
    // The quests are looked up only after the base has been set up. Everything below relies on
    // both being there.
    if (!Base::Setup() || !PegfallTask() || !PegfallQuest())
        return false;
    PegfallEventQuestModel &event = *PegfallQuest();
    PegfallTaskQuestModel &task = *PegfallTask();
    const ServiceRef<IQuestModelManager> quests;
    taskAction = dynamic_cast<RecurringTaskAttemptQuestModel *>(quests->GetById(task.ActionQuestId()));
    rewardQuests.clear();
    for (const std::string &id : event.SubQuestIds())
        if (auto *const milestone = dynamic_cast<IMilestoneRewardRewardQuest *>(quests->GetById(id)))
            rewardQuests.emplace_back(milestone);
    // Needs the filled rewardQuests. CloseOrShowMilestone compares with this value, which stays as
    // it was at opening.
    cachedUnlockedMilestone = GetCurrentTicketMilestone();
    waitingForTap = false;
    closesAfterInfo = false;
    // Comes before DetermineState, which reads the task's attempts and progress.
    if (event.State() == QuestModelState::InProgress && !event.FreeCoinGranted())
        task.IncrementFreeChip();
    DetermineState();
    ITranslationService &texts = *Services::Translation();
    ftueText->SetText(texts.Translate(event.SweepstakesActive() ? "GamePegfallFTUE" : "GamePegfallFTUENoSweepstakes"));
    endFtueText->SetText(texts.Translate("GamePegfallEventOverSweepstakesInactive", event.PegfallTickets()));
    // The binders come last, so the parts they set up find the popup's state already chosen.
    componentBinder.Setup(&task);
    mainQuestComponentBinder.Setup(&event);
    return true;
}

// Returns the index of the last milestone reached, or -1 if there is none. rewardQuests has to be
// in rising order of threshold: with thresholds 10, 20 and 30 and 20 tickets, the first one ahead
// is index 2, so the result is 1. When all are reached, find_if gives the end and the result is
// the last index.
int32_t PegfallPopup::GetCurrentTicketMilestone() const {
    const int32_t tickets = PegfallQuest()->MilestoneRewardCurrency();
    const auto isAhead = [&](const Ref<IMilestoneRewardRewardQuest> &milestone) {
        return milestone->CurrencyThreshold() > tickets;
    };
    return int32_t(std::ranges::find_if(rewardQuests, isAhead) - rewardQuests.begin()) - 1;
}

// totalAttempts counts the chips already used and TaskAttempts those granted, so a chip is left
// while the first is smaller.
bool PegfallPopup::HasChips() const {
    const PegfallTaskQuestModel *const task = PegfallTask();
    return task && task->totalAttempts() < task->TaskAttempts();
}

// The first case that fits wins, so the order matters: a finished event hides everything else, and
// an unused free coin comes before the chips that are left.
void PegfallPopup::DetermineState() {
    const PegfallEventQuestModel &event = *PegfallQuest();
    PegfallTaskQuestModel &task = *PegfallTask();
    const QuestModelState state = event.State();
    pegfallState = PegfallState::Default;
    // Relies on the order of QuestModelState: every state before InProgress counts as over here.
    if (state < QuestModelState::InProgress || state == QuestModelState::Expired) {
        pegfallState = PegfallState::EventOver;
    } else if (state == QuestModelState::InProgress && !event.FreeCoinConsumed()) {
        pegfallState = PegfallState::FreeCoin;
    } else if (task.HasProgressed()) {
        // With 5 attempts granted and 2 used, 3 chips are left, which gives PlayTwoCoin. With none
        // left the state stays Default.
        const int64_t chips = task.TaskAttempts() - task.totalAttempts();
        pegfallState = chips > 1    ? PegfallState::PlayTwoCoin
                       : chips == 1 ? PegfallState::PlayOneCoin
                                    : PegfallState::Default;
    } else if (task.ShouldShowExpirationWarning(true)) {
        // The state stays Default here. The flag makes the next click on the info's continue
        // button close the popup.
        showTriggerHash = SHOW_TIME_IS_RUNNING_OUT;
        closesAfterInfo = true;
    } else if (state == QuestModelState::RewardsGranted) {
        pegfallState = PegfallState::ShowRewards;
    }
}

void PegfallPopup::UpdateUIState() {
    switch (pegfallState) {
    case PegfallState::Default:
        return SetTriggerId("show_progress");
    case PegfallState::FreeCoin:
        if (PegfallQuest() && !PegfallQuest()->FreeCoinConsumed())
            SetTriggerId("show_free");
        return;
    case PegfallState::PlayOneCoin:
        return SetTriggerId("show_chip1");
    case PegfallState::PlayTwoCoin:
        return SetTriggerId("show_chip2");
    case PegfallState::ShowRewards:
    // No trigger is set for these two states.
    case PegfallState::EventOver:
        return;
    }
}

// In the other states this does nothing, so a clip may call it without knowing how the popup was
// opened.
void PegfallPopup::OpenExitEarly() {
    if (pegfallState == PegfallState::Default)
        UpdateUIState();
}

void PegfallPopup::BindComponents() {
    Base::BindComponents();
    componentBinder.Bind();
    mainQuestComponentBinder.Bind();
}

void PegfallPopup::UnbindComponents() {
    Base::UnbindComponents();
    componentBinder.Unbind();
    mainQuestComponentBinder.Unbind();
}

// --- A drop ---

void PegfallPopup::StartPegfallGame() {
    startPegfallBoard.Raise();
    waitingForTap = true;
}

void PegfallPopup::OnBoardTapped() {
    if (!waitingForTap)
        return;
    // Starts the quest that grants the chip's prize, if it isn't running. HasChips is also false if the event has been
    // taken out of the calendar.
    CheckQuests();
    // Without chips a tap moves on to the rewards instead of doing nothing, so the player isn't
    // stuck on the board.
    if (!HasChips())
        return ResultDisplayOver();
    // The free coin is gone but the task has no progress yet. The tap is dropped while
    // waitingForTap stays true, so a later tap tries again.
    if (PegfallQuest()->FreeCoinConsumed() && !PegfallTask()->HasProgressed())
        return;
    // Cleared before the drop, so that a second tap can't release another chip until the board is
    // ready again.
    waitingForTap = false;
    SetTriggerId("hide_chips");
    DropChip();
}

void PegfallPopup::DropChip() {
    PegfallEventQuestModel &event = *PegfallQuest();
    // The prize is settled here, before the chip moves. The same index goes to the quest's data,
    // to the board and later to OnChipDropComplete.
    cachedRewardIndex = event.LetChipGo();
    if (!event.FreeCoinConsumed()) {
        event.IncrementFreeCoin();
        CheckQuests();
    }
    // taskAction is null if Setup found no quest of that type; the drop goes on without the
    // record.
    if (taskAction)
        taskAction->SetVarsData("rewardWon", cachedRewardIndex);
    dropChip.Raise(cachedRewardIndex);
}

// The prize comes from cachedRewardIndex, not from the slot, which is only passed on to the
// listeners. If the event's quest or its prizes are gone by now, the popup closes.
void PegfallPopup::OnChipDropComplete(int32_t slot) {
    const auto prizes = PegfallQuest() ? PegfallQuest()->BoardRewards() : std::nullopt;
    if (!prizes || !PegfallTask())
        return Close();
    // The cast turns a negative index into a huge number, so this one comparison rejects both ends
    // of the range.
    const bool isThere = size_t(cachedRewardIndex) < prizes->size();
    const RewardModel prize = isThere ? (*prizes)[size_t(cachedRewardIndex)] : RewardModel();
    PegfallQuest()->ChipHasLanded();
    // The attempt counts only on landing. The test keeps the count from passing the limit: with 3
    // attempts and 2 used it becomes 3, and HasChips is false from then on.
    if (HasChips())
        PegfallTask()->SetTotalAttempts(PegfallTask()->totalAttempts() + 1);
    // The listeners get the prize before the trigger starts a clip, since clips such as the
    // prize's glow use what they have stored.
    dropChipComplete.Raise(slot, prize);
    const bool isTicket = prize.Key == PegfallEventQuestModel::ticketReward;
    SetTriggerId(prize.Quantity < 1 ? "reward_no_glow" : isTicket ? "ticket_tween" : "reward_glow");
    CheckQuests();
}

// After a cameo trigger nothing here goes on to the next chip; ResultDisplayOver still has to be
// called for that.
void PegfallPopup::MaybeShowHostCameo() {
    const auto flares = PegfallQuest() ? PegfallQuest()->FlareIndices() : std::nullopt;
    if (flares && std::ranges::count(*flares, cachedRewardIndex))
        SetTriggerId(hostCameoTrigger);
    else
        ResultDisplayOver();
}

void PegfallPopup::ResultDisplayOver() {
    const ServiceRef<IRewardFlowManager> rewards;
    const IRewardFlowManager::Sources sources{taskAction.Get()};
    // Tickets are shown on the bar, not in the reward popup.
    for (const auto &granted : rewards->GetRewards(sources))
        if (granted->Reward && granted->Reward->Key == PegfallEventQuestModel::ticketReward)
            rewards->RemoveReward(*granted);
    // While chips are left, the rewards are not shown yet. They wait until the last chip has been
    // dropped.
    if (HasChips()) {
        SetTriggerId("show_drop");
        return StartPegfallGame();
    }
    // Tickets have been removed above, so a round that won nothing else skips the reward popup.
    if (rewards->HasRewards(sources))
        rewards->ShowPopup(sources, {.onComplete = Delegate(this, &PegfallPopup::CloseOrShowMilestone)});
    else
        CloseOrShowMilestone();
}

// --- Closing ---

void PegfallPopup::CloseOrShowMilestone() {
    // True if the tickets won since opening reached a new milestone. From -1 at opening, passing
    // the first threshold gives 0, and the progress is shown instead of closing.
    if (PegfallQuest() && GetCurrentTicketMilestone() > cachedUnlockedMilestone)
        SetTriggerId("show_progress");
    else
        AutoCloseIfNoMilestone();
}

// Doesn't look at milestones itself; callers decide that first. If the play component is set, the
// player goes on to a level.
void PegfallPopup::AutoCloseIfNoMilestone() {
    Close();
    if (playLevelPopupComponent)
        playLevelPopupComponent->GameControllerPlayLevel();
}

void PegfallPopup::OnInfoContinueClicked() {
    onInfoContinueClicked.Raise();
    // The exchange clears the flag, so the popup closes for one click only.
    if (std::exchange(closesAfterInfo, false))
        AutoCloseIfNoMilestone();
}

// With rewards for the event's end, the popup stays open and the animator shows them.
void PegfallPopup::FinalClose() {
    if (PegfallQuest() && PegfallQuest()->HasEventEndRewards())
        SetTriggerId("show_rewardearned");
    else
        Close();
}

void PegfallPopup::Close() {
    Base::Close();
    // Music restarts only if StopTBMusic stopped it, and only once even if Close is called again.
    if (std::exchange(hasStoppedMusic, false))
        Services::Sound()->RestartMusic();
}

void PegfallPopup::StopTBMusic() {
    hasStoppedMusic = true;
    Services::Sound()->StopMusic();
}

void PegfallPopup::OnAndroidBackButton() {
    // The state is the one chosen in Setup, so the back button can stay blocked after the chips
    // have been dropped.
    const bool isChoosing = pegfallState == PegfallState::FreeCoin || pegfallState == PegfallState::PlayOneCoin ||
                            pegfallState == PegfallState::PlayTwoCoin;
    if (!isChoosing || !PegfallQuest() || !PegfallQuest()->DisableBackOnChoices())
        Base::OnAndroidBackButton();
}

void PegfallPopup::SetTriggerHash(NameHash hash) { GetComponent<Animator>()->SetTrigger(hash); }

// Ignores the trigger unless the board waits for a tap, so it can't disturb a chip that is
// falling.
void PegfallPopup::SafeSetTriggerId(std::string_view id) {
    if (waitingForTap)
        SetTriggerId(id);
}

void PegfallPopup::Describe(TypeDescription<PegfallPopup> type) {
    using Self = PegfallPopup;
    // The members not listed get their values at run time.
    type.Base<BaseRecurringEventPopup<PegfallPopupConfig>>()
        .Fields<&Self::componentBinder, &Self::mainQuestComponentBinder, &Self::playLevelPopupComponent,
                &Self::ftueText, &Self::endFtueText>()
        .Methods<&Self::OpeningComplete, &Self::OpenExitEarly, &Self::StartPegfallGame, &Self::StartPegfallBoard,
                 &Self::OnBoardTapped, &Self::TweenEarnedTickets, &Self::MaybeShowHostCameo, &Self::ResultDisplayOver,
                 &Self::OnInfoContinueClicked, &Self::SetTriggerId, &Self::SafeSetTriggerId, &Self::StopTBMusic,
                 &Self::FinalClose>();
}
DESCRIBED_TYPE(PegfallPopup, "Tarrowby.PegfallPopup")
DESCRIBED_EVENT_POPUP(PegfallPopupConfig)

// --- The bar of milestones ---

void PegfallMainProgressControl::Bind() {
    // The bar shows the current tickets first; the signals then keep it up to date.
    RecurringTaskMilestoneControl::Bind();
    SetTicketProgress();
    popup->tweenEarnedTickets.Add(Delegate(this, &PegfallMainProgressControl::OnTicketsEarned));
    popup->dropChipComplete.Add(Delegate(this, &PegfallMainProgressControl::SetTicketLocation));
}

void PegfallMainProgressControl::Unbind() {
    // Each delegate has to name the same object and function as in Bind, or the signal would keep
    // it.
    popup->tweenEarnedTickets.Remove(Delegate(this, &PegfallMainProgressControl::OnTicketsEarned));
    popup->dropChipComplete.Remove(Delegate(this, &PegfallMainProgressControl::SetTicketLocation));
}

// Other prizes don't change the tickets, so the bar stays as it is.
void PegfallMainProgressControl::SetTicketLocation(int32_t, const RewardModel &prize) {
    if (prize.Key == PegfallEventQuestModel::ticketReward)
        SetTicketProgress();
}

void PegfallMainProgressControl::Describe(TypeDescription<PegfallMainProgressControl> type) {
    type.Base<RecurringTaskMilestoneControl>().Fields<&PegfallMainProgressControl::popup>();
}
DESCRIBED_TYPE(PegfallMainProgressControl, "Tarrowby.PegfallMainProgressControl")

}
