/*
 * Runs one of the event's two climbs: joining, counting wins in a row, and ending an attempt by a
 * claim or a confirmed loss. The methods write the attempt into the saved state and then call
 * UpdateEventTaskSequencer; the sequencer reports the resulting task state back through callbacks,
 * which store it in currentModelTaskState and announce it. The saved values therefore have to be
 * complete before an update. While a level is being played, updates are locked until its result
 * arrives. The parent quest keeps the golden keys and the id of the climb last won.
 */
#include "Game/LiveEvents/BiscuitClimb/BiscaneClimbSubQuestModel.h"

#include "Game/EventKit/Components/SimpleWinStreakTrackerComponent.h"
#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Tasks/EventTaskSequencer.h"
#include "Game/EventKit/Tasks/EventTaskSequencerComponent.h"
#include "Game/Events/MapEvents.h"
#include "Game/LiveEvents/BiscuitClimb/BiscaneClimbQuestModel.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Runs.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"

#include "CommonSdk/Executor/ExecutorExtensions.h"
#include "CommonSdk/Injection/CommonInjector.h"
#include "Engine/LiveEvents/Quests/QuestModelManager.h"
#include "Engine/Rewards/IRewardFlowManager.h"
#include "Engine/Services/Connection/IConnectionService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Views/View.h"
#include "Engine/Utilities/DateTimeUtil.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"
#include "Foundation/TimeLeft.h"

namespace Tarrowby {

using namespace Norvex;
using enum BiscaneClimbSubQuestType;
using Helper = OptInEventTaskSequencerDataHelper;

static int64_t NowMs() { return DateTimeUtil::GetUnixTimeInMilliseconds(); }

// --- Type and parent ---

BiscaneClimbSubQuestType BiscaneClimbSubQuestModel::SubQuestModelType() const {
    // Accepts the name in any case, or the text 1. Other values, and a missing setting, mean the
    // tiers.
    const std::string name = ToLower(ConfigData<std::string>("subQuestType", ""));
    return name == "champion" || name == "1" ? Champion : Tiers;
}

BiscaneClimbQuestModel *BiscaneClimbSubQuestModel::Parent() const {
    const std::string id = MainQuestId();
    return id.empty() ? nullptr : questModelManager().GetQuestById<BiscaneClimbQuestModel>(id);
}
IBiscaneClimbQuestModel *BiscaneClimbSubQuestModel::ParentQuestModel() const { return Parent(); }

std::string BiscaneClimbSubQuestModel::GetTitleKey() const {
    return SubQuestModelType() == Champion ? "bclimb_tier4Title" : "bclimb_regTitle";
}

void BiscaneClimbSubQuestModel::Activate() {
    BaseSequencedEventSTaskQuestModel::Activate();
    // The times and the window number are cleared as 64-bit values and the counts below as 32-bit
    // ones, which is why there are two lists.
    for (const std::string_view time : {"oiewtms", "ctstms", "clstms", "oiin"})
        AtStake::Settle(*this, time, int64_t(0));
    for (const std::string_view number : {"cwsc", "oils", "oiti"})
        AtStake::Settle(*this, number, 0);
    for (const std::string_view flag : {"pu", "trc", "tlc", "mgs", "apss", "apssoir"})
        SetStateData(flag, false);
    if (AnalyticsAttemptsDict())
        SetStateData("aad", Dictionary());
    SetStateData("lr", "");
}

// --- Time ---

int64_t BiscaneClimbSubQuestModel::StartTime() const {
    // The two offsets shrink the parent's time: a parent from 1,000 to 9,000 with offsets of 500
    // and 2,000 gives 1,500 to 7,000. Without a parent both times are 0.
    const BiscaneClimbQuestModel *parent = Parent();
    return parent ? parent->StartTime() + ConfigData<int64_t>("startTimeOffsetMs", 0) : 0;
}
int64_t BiscaneClimbSubQuestModel::EndTime() const {
    const BiscaneClimbQuestModel *parent = Parent();
    return parent ? parent->EndTime() - ConfigData<int64_t>("endTimeOffsetMs", 0) : 0;
}

// Entries that aren't dictionaries, or in which both bounds are missing or 0, are skipped. One
// bound is enough: an entry with only an end of 500 becomes the range from 0 to 500.
std::vector<BiscaneClimbSubQuestModel::Range> BiscaneClimbSubQuestModel::SuppressionRanges() const {
    std::vector<Range> ranges;
    const auto configured = ConfigData<List>("suppressionRanges", nullptr);
    for (size_t i = 0; configured && i < configured.Count(); ++i) {
        if (!configured[i].IsDictionary())
            continue;
        const Dictionary range = configured[i].AsDictionary();
        const auto start = UntypedDictionaryHelper::Get<int64_t>(range, "start", 0);
        const auto end = UntypedDictionaryHelper::Get<int64_t>(range, "end", 0);
        if (start != 0 || end != 0)
            ranges.emplace_back(start, end);
    }
    return ranges;
}

bool BiscaneClimbSubQuestModel::TimeIsActive() const {
    const int64_t now = NowMs();
    return !Helper::ActiveSuppression(SuppressionRanges(), now) && StartTimeMs() <= now && now <= EndTimeMs();
}

// Windows are counted from 0: with windows of 3,600,000 ms, a time 9,000,000 ms after the start
// lies in window 2. A window length of 0 gives number 0 for any time.
int64_t BiscaneClimbSubQuestModel::GetOptInIterationNumber(int64_t timeMs) const {
    return OptInVal() == 0 ? 0 : (timeMs - StartTimeMs()) / OptInVal();
}
int64_t BiscaneClimbSubQuestModel::GetCurrentOptInIterationNumber() const { return GetOptInIterationNumber(NowMs()); }
int64_t BiscaneClimbSubQuestModel::CurrentOptInStartedVal() const {
    return TimeIsActive() ? OptInIterationStartTimeMs(GetCurrentOptInIterationNumber()) : 0;
}

// Compares what is left of the current window with what is left of the pause after a loss. With 10
// minutes of the window and 30 minutes of the pause left, the pause outlasts the window and this
// is true; equal times give false.
bool BiscaneClimbSubQuestModel::InsufficientOptInRemaining() const {
    const int64_t now = NowMs();
    return Helper::GetRemaining(CurrentOptInStartedVal(), OptInVal(), now) <
           Helper::GetRemaining(CurrentLockedStartedVal(), LockedVal(), now);
}

// --- Progress and state ---

bool BiscaneClimbSubQuestModel::Unlocked() const {
    // The tiers are open from the start. The champions' climb opens with enough keys and stays
    // open through pu after joining has consumed them, when the count alone could lock it again.
    if (SubQuestModelType() != Champion || GetStateData<bool>("pu", false))
        return true;
    const BiscaneClimbQuestModel *parent = Parent();
    return parent && parent->ChampionTierCurrencyUnlocked();
}

// A lost attempt stays open until the loss is confirmed, because EndAttempt clears the start of
// the task but sets the start of the pause. Confirming or claiming closes it through tlc or trc.
bool BiscaneClimbSubQuestModel::HasOpenAttempt() const {
    const bool hasTried = CurrentTaskStartedVal() != 0 || CurrentLockedStartedVal() != 0;
    return hasTried && !GetStateData<bool>("tlc", false) && !GetStateData<bool>("trc", false);
}

Dictionary BiscaneClimbSubQuestModel::SequencerData() const {
    return {{"unlocked", Unlocked()},
            {"loss_confirmed", GetStateData<bool>("tlc", false)},
            {"rewards_claimed", GetStateData<bool>("trc", false)},
            {"attempt_open", HasOpenAttempt()},
            {"insufficient_opt_in_remaining", InsufficientOptInRemaining()}};
}

void BiscaneClimbSubQuestModel::AddEventListeners() {
    BaseSequencedEventSTaskQuestModel::AddEventListeners();
    cachedCompetitors.reset();
    eventTaskSequencerUpdatesLocked = shouldPlayMapPanAnimation = false;
    for (const std::string_view name : {"clstms", "ctstms", "cwsc"})
        AtStake::GiveUp(*this, name);
    // If the device's clock was ahead, the pause after a loss seems to begin in the future. It begins now instead, or
    // it would outlast the event.
    WhenTimeIsKnown({this, [this](TimeSpan) {
                         if (CurrentLockedStartedVal() > NowMs())
                             AtStake::Settle(*this, "clstms", NowMs());
                     }});
    auto *sequencer = GetComponent<BiscaneClimbEventTaskSequencerComponent>();
    if (!sequencer)
        return;
    sequencer->InitializeSequencer(this,
                                   Delegate(this, &BiscaneClimbSubQuestModel::OnBiscaneClimbTaskEventStateChanged),
                                   Delegate(this, &BiscaneClimbSubQuestModel::OnBiscaneClimbSequencerAbort));
    // Also updates at each check of the quests, since time alone can change the state.
    handlers.Add<QuestStateControllerCheckComplete>(this, &BiscaneClimbSubQuestModel::UpdateEventTaskSequencer);
}

void BiscaneClimbSubQuestModel::RemoveEventListeners() {
    BaseSequencedEventSTaskQuestModel::RemoveEventListeners();
    if (auto *sequencer = GetComponent<BiscaneClimbEventTaskSequencerComponent>())
        sequencer->CleanupSequencer();
    StopFollowingWinStreak();
}

// While a level is being played, the checks of the quests must not move the sequencer on;
// OnWinStreakUpdated holds the lock from the start of the level to its result.
void BiscaneClimbSubQuestModel::UpdateEventTaskSequencer() {
    auto *sequencer = GetComponent<BiscaneClimbEventTaskSequencerComponent>();
    if (sequencer && !eventTaskSequencerUpdatesLocked)
        sequencer->UpdateSequencer(this);
}

// The state is stored before the events go out, so that listeners who ask the model already get
// the new one.
void BiscaneClimbSubQuestModel::TellTaskState(EventTaskState newState) {
    currentModelTaskState = newState;
    EventTaskSequencerStateChangeEvent changed;
    changed.Id = Id();
    changed.NewTaskState = newState;
    Services::Event()->Dispatch(changed);
    Services::Event()->Dispatch<UpdateBadgeManagerEvent>();
}

void BiscaneClimbSubQuestModel::OnBiscaneClimbTaskEventStateChanged(EventTaskState newState) {
    TellTaskState(newState);
    if (newState == EventTaskState::InProgress) {
        if (auto *tracking = GetComponent<BiscaneClimbSubQuestModelCustomTracking>())
            tracking->TrackTaskProgressEvent(*this);
        // Follows the streak from the saved count, so that an attempt already in progress goes on
        // where it stood when the sequencer is set up again.
        FollowWinStreak(CurrentWinStreakCount());
    }
    // Updates again, since the next state may follow at once.
    UpdateEventTaskSequencer();
}

void BiscaneClimbSubQuestModel::OnBiscaneClimbSequencerAbort() {
    TellTaskState(EventTaskState::Invalid);
    RemoveEventListeners();
}

float BiscaneClimbSubQuestModel::Progress() const {
    const int32_t goal = WinStreakGoal();
    return !IsActive() || goal < 1 ? 0 : std::clamp(float(CurrentWinStreakCount()) / float(goal), 0.f, 1.f);
}
// Rounds, because the fraction times the goal may land just below the whole number: 3 of 7 has to
// come back as 3, not be cut to 2.
int32_t BiscaneClimbSubQuestModel::CurrentProgressInt() const {
    return Math::RoundToInt(Progress() * float(WinStreakGoal()));
}
int32_t BiscaneClimbSubQuestModel::LastProgressInt() const {
    return isAttemptUnseen ? -1 : Math::RoundToInt(LastProgress() * float(WinStreakGoal()));
}
// After a loss the old progress stays until the player confirms the loss, so that he is shown falling from his old
// place.
void BiscaneClimbSubQuestModel::RefreshLastProgress() {
    if (currentModelTaskState == EventTaskState::Lost)
        return;
    isAttemptUnseen = false;
    BaseSequencedEventSTaskQuestModel::RefreshLastProgress();
}

bool BiscaneClimbSubQuestModel::CanShowPostGamePopup() {
    return currentModelTaskState == EventTaskState::InProgress || currentModelTaskState == EventTaskState::Won ||
           currentModelTaskState == EventTaskState::Lost;
}
bool BiscaneClimbSubQuestModel::CanShowRewardsPopup() const {
    return currentModelTaskState == EventTaskState::Won && !GetStateData<bool>("trc", false);
}

bool BiscaneClimbSubQuestModel::CanShowForLevel(int32_t level, bool) const {
    return level == TargetLevelId() && currentModelTaskState == EventTaskState::InProgress;
}

// --- Joining ---

Kelvane::CommonSdk::FuturePtr<bool> BiscaneClimbSubQuestModel::OptIn() {
    // The future resolves to false without a connection or while the climb is locked, and to true
    // for an attempt already in progress, which isn't started again. Otherwise the competitors are
    // generated first and the attempt isn't saved until FinalizeOptIn gets them, so an error in
    // generating them is passed on without a new attempt.
    const auto joined = Kelvane::CommonSdk::CommonInjector::Create()->Executor()->CreateSettableFuture();
    if (!ServiceRef<IConnectionService>()->Connected() || !Unlocked()) {
        joined->SetValue(false);
        return joined;
    }
    if (currentModelTaskState == EventTaskState::InProgress) {
        joined->SetValue(true);
        return joined;
    }
    const LevelStreakAttributes request = GenerateLevelStreakAttributes();
    GenerateBotCompetitors(request)
        ->Then([self = Ref(this), joined, request](const Competitors &competitors) {
            joined->SetValue(self && self->FinalizeOptIn(competitors, request));
        })
        ->Catch([joined](const std::exception_ptr &error) { joined->SetException(error); });
    return joined;
}

bool BiscaneClimbSubQuestModel::FinalizeOptIn(Competitors competitors, const LevelStreakAttributes &request) {
    // Takes the text of the list before the filter can change it, since the tracking reports the
    // list from before and after filtering. A failed filter returns before anything of the attempt
    // is saved.
    const std::string dataBased = GetDataStringForCompetitors(competitors);
    if (!FilterCompetitors(request, competitors))
        return false;
    const std::string playerFacing = GetDataStringForCompetitors(competitors);
    SetCachedCompetitors(std::move(competitors));

    // From here on the new attempt replaces the old one: no wins, the task starts now, and the
    // pause after a loss is cleared. ClaimRewards later uses the window number in oiin to name the
    // payment and to find the next window.
    AtStake::Settle(*this, "cwsc", 0);
    FollowWinStreak(0);
    AtStake::Settle(*this, "ctstms", NowMs());
    AtStake::Settle(*this, "clstms", int64_t(0));
    SetStateData("oiin", GetCurrentOptInIterationNumber());
    SetStateData("oils", request.LevelNumber);
    SetStateData("oiti", TaskIndex());
    for (const std::string_view flag : {"trc", "tlc", "mgs"})
        SetStateData(flag, false);
    isAttemptUnseen = true;
    SetStateData("lr", "");
    shouldPlayMapPanAnimation = true;

    if (BiscaneClimbQuestModel *parent = Parent()) {
        parent->SetParticipated();
        // The golden keys are taken only once: after that the champions' climb stays open.
        if (SubQuestModelType() == Champion && !GetStateData<bool>("pu", false)) {
            parent->ConsumeAllGoldenKeys();
            SetStateData("pu", true);
        }
    }
    IncrementAttempt(TaskIndex());
    if (auto *tracking = GetComponent<BiscaneClimbSubQuestModelCustomTracking>())
        tracking->TrackTaskStart(*this, dataBased, playerFacing, request.BotSeed);
    // The sequencer is updated only now, when the flags, the times and the unlocking are all
    // saved; it would otherwise judge a half-written attempt.
    UpdateEventTaskSequencer();
    Services::Event()->Dispatch<MapProgressionRefresh>();
    return true;
}

// --- Winning in a row ---

void BiscaneClimbSubQuestModel::FollowWinStreak(int32_t winStreak) {
    auto *tracker = GetComponent<SimpleWinStreakTrackerComponent>();
    if (!tracker)
        return;
    // Drops the old subscription first, since this runs at joining and again at a change to
    // InProgress.
    tracker->UnsubscribeFromWinStreakUpdates();
    tracker->SubscribeToWinStreakUpdates(winStreak, Delegate(this, &BiscaneClimbSubQuestModel::OnWinStreakUpdated));
}
void BiscaneClimbSubQuestModel::StopFollowingWinStreak() {
    if (auto *tracker = GetComponent<SimpleWinStreakTrackerComponent>())
        tracker->UnsubscribeFromWinStreakUpdates();
}

// Starts the pause after a loss and stops the task's time. It leaves tlc alone, so the player
// still has to confirm the loss.
void BiscaneClimbSubQuestModel::EndAttempt() {
    StopFollowingWinStreak();
    AtStake::Settle(*this, "clstms", NowMs());
    AtStake::Settle(*this, "ctstms", int64_t(0));
    AtStake::Settle(*this, "cwsc", 0);
}

// Handles both the start of a level and its result. If a level begins at a count of 3, a count of
// 0 is stored; a final 4 is above the stored 0, so 4 is saved and the task gets its old start
// back. A final 0 ends the attempt instead.
void BiscaneClimbSubQuestModel::OnWinStreakUpdated(int32_t newWinStreak, bool isFinal) {
    if (newWinStreak <= 0 && !isFinal) {
        // A level has begun. It already counts as lost, in case the player leaves the game.
        cachedTaskStartedVal = CurrentTaskStartedVal();
        AtStake::Put(*this, "clstms", NowMs());
        AtStake::Put(*this, "ctstms", int64_t(0));
        AtStake::Put(*this, "cwsc", newWinStreak);
        SetStateData("lr", "streakBroken");
        // Updates before it locks, as the lock would turn this update into nothing.
        UpdateEventTaskSequencer();
        eventTaskSequencerUpdatesLocked = true;
        return;
    }
    // Releases the lock first, so that the updates below take effect, and remembers whether a
    // level had begun.
    const bool hasBegun = std::exchange(eventTaskSequencerUpdatesLocked, false);
    // Changes nothing if the player has gone on with the climb on another device.
    if (hasBegun && !AtStake::IsHere(*this, "cwsc"))
        return UpdateEventTaskSequencer();
    if (newWinStreak <= 0) {
        EndAttempt();
        SetStateData("lr", "streakBroken");
    } else if (isFinal && newWinStreak > CurrentWinStreakCount()) {
        AtStake::Settle(*this, "clstms", int64_t(0));
        AtStake::Settle(*this, "ctstms", cachedTaskStartedVal);
        AtStake::Settle(*this, "cwsc", newWinStreak);
        SetStateData("lr", "");
        // Ends the attempt if its time ran out during the level. This needs the servers' time, as the device's clock
        // may be wrong.
        if (ServersTime::IsKnown() && Helper::GetRemaining(cachedTaskStartedVal, TaskVal(), NowMs()) <= 0)
            EndAttempt();
    }
    UpdateEventTaskSequencer();
}

// --- The end of an attempt ---

void BiscaneClimbSubQuestModel::ClaimRewards() {
    if (currentModelTaskState != EventTaskState::Won) {
        Services::GetLogger<BiscaneClimbSubQuestModel>().Error("Could not claim rewards, task state = {0}",
                                                               NameOf(currentModelTaskState));
        return;
    }
    // Determines the rewards, then saves that the tier is won, and pays last, so that an interrupted claim isn't paid
    // again.
    const RewardModels rewards = GetRewardSplit(WinStreakGoal());
    // Names the payment by window and tier, for example 2/1 for window 2 and task index 1. It is
    // built before IncrementTier, after which it would name the next tier.
    const std::string part = Format("{0}/{1}", GetStateData<int64_t>("oiin", 0), TaskIndex());
    BeginRun(*this);
    SetStateData("trc", true);
    SetStateData("oiewtms", OptInIterationStartTimeMs(GetStateData<int64_t>("oiin", 0) + 1));
    AtStake::Settle(*this, "ctstms", int64_t(0));
    IncrementTier();
    AtStake::Settle(*this, "cwsc", 0);
    SetStateData("apss", false);
    SetStateData("apssoir", false);
    BiscaneClimbQuestModel *parent = Parent();
    if (parent)
        parent->SetPreviouslyWonSubQuestModelId(Id());
    StopFollowingWinStreak();
    if (SubQuestModelType() == Champion) {
        stats->SetBiscaneClimbChampionWins(stats->BiscaneClimbChampionWins() + 1);
    } else {
        // Runs while the state is still Won, so this climb still counts as current when
        // GoldenKeysEnabled looks for it. If the event has no champions' part, no key is added.
        if (parent)
            parent->IncrementGoldenKeysCount(1, false);
        stats->SetBiscaneClimbTiersWins(stats->BiscaneClimbTiersWins() + 1);
    }

    Pay(part, rewards);
    // The popup has already shown the rewards, so they aren't shown again.
    if (const ServiceRef<IRewardFlowManager> shown; shown)
        shown->RemoveRewards(*RewardSource());
    Services::Event()->Dispatch<MapProgressionRefresh>();
    UpdateEventTaskSequencer();
}

// With resetOnMaxTier the last tier leads back to the first: if the highest index is 4, 3 leads to
// 4 and 4 to 0. Without it, 4 leads to 5.
void BiscaneClimbSubQuestModel::IncrementTier() {
    const bool startsOver = TaskIndex() >= MaxTaskIndex() && ConfigData<bool>("resetOnMaxTier", false);
    SetTaskIndex(startsOver ? 0 : TaskIndex() + 1);
}

void BiscaneClimbSubQuestModel::ConfirmLoss() {
    if (currentModelTaskState != EventTaskState::Lost) {
        Services::GetLogger<BiscaneClimbSubQuestModel>().Error("Could not confirm loss, task state = {0}",
                                                               NameOf(currentModelTaskState));
        return;
    }
    // Closes the attempt but leaves the start of the pause untouched, so confirming early doesn't
    // shorten the wait.
    SetStateData("tlc", true);
    SetStateData("apss", false);
    SetStateData("apssoir", false);
    SetStateData("lr", "");
    StopFollowingWinStreak();
    UpdateEventTaskSequencer();
    Services::Event()->Dispatch<MapProgressionRefresh>();
}

// --- Attempts ---

void BiscaneClimbSubQuestModel::IncrementAttempt(int32_t tierIndex) {
    // Works on a clone, so that the stored dictionary isn't changed in place but replaced through
    // SetStateData. Attempts are counted per tier, with the index as text for the key: a count of
    // 2 under "0" becomes 3 when tier 0 is joined again.
    const Dictionary stored = AnalyticsAttemptsDict();
    const Dictionary attempts = stored ? Value(stored).Clone().AsDictionary() : Dictionary();
    const std::string key = ToText(tierIndex);
    attempts.Set(key, UntypedDictionaryHelper::Get<int32_t>(attempts, key, 0) + 1);
    SetStateData("aad", attempts);
}

int32_t BiscaneClimbSubQuestModel::GetAttemptsAtCurrentTaskIndex() const {
    return UntypedDictionaryHelper::Get<int32_t>(AnalyticsAttemptsDict(), ToText(TaskIndex()), 0);
}

void BiscaneClimbSubQuestModel::Describe(TypeDescription<BiscaneClimbSubQuestModel> type) {
    // The names and types have to match what ConfigData reads above, such as subQuestType and
    // resetOnMaxTier.
    type.Base<BaseSequencedEventSTaskQuestModel>().Fields<&BiscaneClimbSubQuestModel::mapView>().Mark(
        EventSettings()
            .Has<int32_t>("botSeed")
            .Has<bool>("useBots", "padWithBots", "filterRealCompetitors", "resetOnMaxTier")
            .Has<std::string>("levelStreakAttributesContext", "subQuestType")
            .Has<int64_t>("startTimeOffsetMs", "endTimeOffsetMs", "optInTimeDurationMs", "optInRemindTimeMs",
                          "taskTimeDurationMs", "lossCooldownDurationMs")
            .Has<List>("tasks", EventSettings()
                                    .Has<int32_t>("numLevels", "numOtherCompetitors")
                                    .Has<List>("totalRewards")
                                    .Has<List>("tierDropoffCount", EventSettings().Has<int32_t>("min", "max")))
            .Has<List>("suppressionRanges", EventSettings().Has<int64_t>("start", "end"))
            .Has<float>("mapBadgeSliderThreshold"));
}
DESCRIBED_TYPE(BiscaneClimbSubQuestModel, "Tarrowby.BiscaneClimbSubQuestModel")

}
