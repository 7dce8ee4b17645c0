/*
 * Holds the word event together: it owns the configuration, the saved state and the task, passes
 * guesses on to the task, and adds the bonus, the rewards and the change of day. Build creates
 * these objects and TakeUpTask prepares the task; both run on initialization and again after the
 * player's state has been replaced. Activate instead begins a new run and clears what the last one
 * saved. Views learn of changes through RaiseStateChanged.
 */
#include "Game/LiveEvents/HoneyWords/HintWordsQuestModel.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Quests/QuestConfigChangeListener.h"
#include "Game/Events/MapEvents.h"
#include "Game/Flow/Greeting.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/LiveEvents/HoneyWords/WordProvider.h"
#include "Game/Player/FreshState.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Levels.h"
#include "Game/Player/Runs.h"
#include "Game/Player/Stats.h"
#include "Game/Player/User.h"
#include "Game/Rewards/RewardKeys.h"
#include "MatchGame/Levels/LevelEvents.h"

#include "Engine/LiveEvents/Quests/QuestModelManager.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "GameServices/quest/DefaultQuestManager.h"

namespace Tarrowby {

using namespace Norvex;
using enum PlayerFacingStates;

// --- Beginning and end ---

void HintWordsQuestModel::Build() {
    // The new task must know if the last chance is being played.
    const bool isTryingLastChance = hintWordsTask && hintWordsTask->IsTryingLastChance();
    // Destroyed first, since the task refers to the objects below.
    hintWordsTask.reset();
    configData = std::make_unique<HintWordsQuestModelConfigData>(*this);
    stateData = std::make_unique<HintWordsQuestModelStateData>(*this, ServiceRef<User>()->Tutorials());
    hintWordsLocalization = std::make_unique<Tarrowby::HintWordsLocalization>(*this);
    // The task gets the base class's rule as a delegate, because this class overrides the method
    // to ask the task. Calling the override from there would go round in a circle.
    const Delegate<bool()> baseRule(this, [this] { return BaseStandardizedQuestModel::CanMakeProgressOnLevelWin(); });
    hintWordsTask = std::make_unique<HintWordsTask>(*this, *configData, *stateData, baseRule, isTryingLastChance);
}

void HintWordsQuestModel::TakeUpTask() {
    // Before the event begins there is no task to take up; Activate prepares the first one.
    if (State() <= QuestModelState::Available)
        return;
    hintWordsTask->CheckFtueSettings();
    hintWordsTask->Initialize();
}

void HintWordsQuestModel::Initialize(const std::string &id, gs::quest::QuestManager &questManager,
                                     QuestModelManager &questModelManager) {
    // Creates the task and its data, which the base class's Initialize already uses.
    Build();
    BaseStandardizedQuestModel::Initialize(id, questManager, questModelManager);
    TakeUpTask();
    // Guesses that the player already holds count as shown, so that only later gains fly into the
    // badge. Read after TakeUpTask, when the task is ready.
    lastAnimatedTryAmount = TryAmount();
    if (IsActive())
        OnActive();
}

void HintWordsQuestModel::Activate() {
    BaseStandardizedQuestModel::Activate();
    SetLastCompletionTracked(0);
    ResetStandardizedState();
    CountOccurrence();
    // Follows CountOccurrence, since the configuration data also gives out the recurrence count,
    // which goes into the choice of global words.
    configData->OnConfigChange();
    // -1 is below any bonus index, so no bonus counts as activated or announced. A 2 left over
    // from the last run would suppress the notices for bonuses 0 to 2.
    for (const std::string_view key : {bonusActivatedKey, timeLowSliderKey, endSliderKey})
        SetStateData(key, -1);
    SetCanActivateBonus(false);
    hintWordsTask->CheckFtueSettings();
    // Takes the task that the clock points to, since the event may begin late, or the first one if
    // the time gives none.
    hintWordsTask->PrepareNewTask(hintWordsTask->CheckTaskBasedOnTime().value_or(0));
    OnActive();
    RaiseStateChanged();
}

void HintWordsQuestModel::CountOccurrence() {
    // Does nothing with another kind of quest manager. The cached entry goes first, so that the
    // second call can't answer from it; that call's result isn't needed here.
    if (auto *client = dynamic_cast<gs::quest::DefaultQuestManager *>(&questManager())) {
        client->RemoveRecurrenceCacheEntry(Id());
        client->GetLocalDataForRecurrence(Config(), Id());
    }
}

void HintWordsQuestModel::AddEventListeners() {
    BaseStandardizedQuestModel::AddEventListeners();
    // Fixes the guesses for a win when the level has loaded, so a bonus that starts or ends during
    // the attempt doesn't change them.
    handlers.Add<MatchGame::LevelLoadComplete>(this, &HintWordsQuestModel::UpdateCurrentBonusValues);
    handlers.Add<MatchGame::LevelPreWinEvent>(this, &HintWordsQuestModel::OnLevelPreWin);
    handlers.Add<LoadWorld>(this, &HintWordsQuestModel::OnLoadWorld);
    // The present day depends on the server's time, so it is worked out again once that is known.
    ServersTime::BecameKnown().Add({this, [this](TimeSpan) { GoToPresentDay(); }});
    SecondTicker::Follow({this, &HintWordsQuestModel::OnSecond});
    if (auto *listener = GetComponent<IQuestConfigChangeListener>())
        listener->SubscribeToQuestConfigChange(*this, Action(this, &HintWordsQuestModel::OnConfigChange));
}

void HintWordsQuestModel::RemoveEventListeners() {
    BaseStandardizedQuestModel::RemoveEventListeners();
    SecondTicker::Leave({this, &HintWordsQuestModel::OnSecond});
    if (auto *listener = GetComponent<IQuestConfigChangeListener>())
        listener->UnsubscribeFromQuestConfigChange();
}

void HintWordsQuestModel::GoToPresentDay() {
    // Waits for a fresh player state. OnLoadWorld comes first, so that the badges and the greeting
    // see its result.
    WhenStateIsFresh({this, [this] {
                          OnLoadWorld();
                          RaiseStateChanged();
                          // Brings back the event's badge, which may have gone with the previous day's words.
                          Services::Event()->Dispatch<UpdateBadgeManagerEvent>();
                          Greeting::GoOn();
                      }});
}

// Goes to the next day if the current one ends while the player is on the map. If he has begun the day's words, he is
// told of the end before the next words come.
void HintWordsQuestModel::OnSecond() {
    // Exactly 0 seconds left still belongs to the day.
    const bool hasEnded = IsActive() && Task().TaskTimeLeftInSeconds() < 0;
    // isDayOver limits this to the tick on which the time first turns negative; otherwise it would
    // run each second until the next words come.
    if (hasEnded && !isDayOver)
        GoToPresentDay();
    isDayOver = hasEnded;
}

void HintWordsQuestModel::OnFinishUserStateChangeEvent() {
    // Nothing to do for an event without a configuration, which the quest manager will remove.
    if (!questManager().GetQuestConfig(Id()))
        return;
    // The state behind the old objects has been replaced, so they are all built anew. The base
    // class follows last, when the new task is ready.
    Build();
    TakeUpTask();
    if (IsActive())
        OnActive();
    BaseStandardizedQuestModel::OnFinishUserStateChangeEvent();
}

void HintWordsQuestModel::CheckCustomTermination() {
    if (IsTerminated())
        return;
    // Either all tasks are done with, or the whole event's time is over. In the second case the
    // event stays alive for an open last chance, and as long as the state isn't END, for instance
    // with a reward still to claim.
    if (hintWordsTask->AreAllTasksTerminated() || (TimeLeft() <= 0 && !HasLastChance() && CurrentState() == END))
        TerminateEvent();
}

void HintWordsQuestModel::TerminateEvent() {
    if (IsTerminated())
        return;
    // Set before the signal, so that listeners who ask for the state already get END and a
    // repeated call returns early.
    SetIsTerminated(true);
    RaiseTerminated();
}

// --- State and progress ---

PlayerFacingStates HintWordsQuestModel::GetPlayerFacingState() const {
    return State() == QuestModelState::Expired || IsTerminated() ? END : Task().CurrentState();
}
// Whether the event's popup opens by itself: at the start, or if won levels have brought progress before the player has
// opened any of the event's popups.
bool HintWordsQuestModel::MustPopOnActivate() const {
    const PlayerFacingStates state = CurrentState();
    // CanActivateBonus serves as the sign that a popup has been opened: Activate sets it to false
    // and the start popup to true.
    return AutoPopupOnActivate() && (state == START || (state == PROGRESS && !CanActivateBonus()));
}
// Whether to tell the player that the day is over, which is only done if he has played on it. State() is checked, too,
// because CurrentState() is also END before the event begins.
bool HintWordsQuestModel::MustPopOnDeactivate() const {
    return AutoPopupOnActivate() && State() > QuestModelState::Available && CurrentState() == END &&
           stateData->TaskPendingEndDisplay && !Task().IsUntouched();
}

void HintWordsQuestModel::StartEvent() {
    hintWordsTask->StartTask();
    RaiseStateChanged();
}

float HintWordsQuestModel::Progress() const {
    const int32_t rounds = hintWordsTask ? NumberOfRounds() : 0;
    // RoundIndex counts from 0, and the current word is included: the second of 5 words gives 2 /
    // 5 = 0.4. No rounds give 0, which avoids a division by zero.
    return rounds ? float(stateData->RoundIndex + 1) / float(rounds) : 0;
}

bool HintWordsQuestModel::CanMakeProgressOnLevelWin() const {
    return hintWordsTask && hintWordsTask->MatchListeners().CanMakeProgressOnLevelWin();
}

ISmallGame::Standing HintWordsQuestModel::CurrentStanding() const {
    Standing standing{.Held = "x" + ToText(TryAmount())};
    // PerWin stays unset if a win brings no progress.
    if (CanMakeProgressOnLevelWin())
        standing.PerWin = AttemptsAtUnlockedLevel() < 1 ? BonusFirstAttemptGuessAmount() : BonusAnyAttemptGuessAmount();
    if (const RoundInfo *const round = CurrentRoundInfo(); round && !HasCompletedAllWords())
        standing.NextPrize = round->Rewards;
    return standing;
}

// --- The words ---

std::vector<RewardModels> HintWordsQuestModel::GetCurrentTaskRewards() const {
    std::vector<RewardModels> rewards;
    for (const HintWordConfigData &word : Task().CurrentTaskData().DataList)
        rewards.push_back(word.Rewards);
    return rewards;
}

bool HintWordsQuestModel::TryLetter(char32_t letter) {
    const bool isRight = hintWordsTask->TryLetter(letter);
    // Follows the spent guess down. If it stayed at 4 while the amount fell to 3, the next guess
    // won would bring the amount back to 4 and nothing would fly into the badge.
    lastAnimatedTryAmount = TryAmount();
    if (isRight && hintWordsTask->IsTaskOver())
        RaiseStateChanged();
    RaiseStateChanged();
    return isRight;
}

void HintWordsQuestModel::ClaimCurrentRoundReward() {
    const RoundInfo *const round = CurrentRoundInfo();
    // Pays only for a word that has been solved.
    if (!round || !round->HasWonRound())
        return;
    BeginRun(*this);
    const int32_t seed = RewardSeed({ToText(round->RoundIndex)});
    SourceData().context = FallbackRewardContexts::HINT_WORDS;
    // The key consists of the task and the word, both counted from 0: the third word of the second
    // day gives 1/2. Each word thus has a key of its own.
    Pay(Format("{0}/{1}", Task().TaskIndex(), round->RoundIndex), round->Rewards, seed);
}

void HintWordsQuestModel::IncrementBuzzCountStat() { stats->SetHintWordCount(stats->HintWordCount() + 1); }

void HintWordsQuestModel::DisplayedBadgeOnStartStateOnce() {
    if (!stateData->TaskDisplayedBadgeOnStartStateOnce)
        stateData->TaskDisplayedBadgeOnStartStateOnce = true;
}
void HintWordsQuestModel::DisplayedEndPopup() {
    stateData->TaskPendingEndDisplay = false;
    // Lets the next tick go on to the following day, now that the player has been told of the end.
    isDayOver = false;
    RaiseStateChanged();
}

// --- The bonus ---

// Calls 'visit' with each bonus, its index and its start time, until 'visit' returns true.
template <typename F>
static void ForEachBonus(const List &bonuses, const F &visit) {
    for (size_t i = 0; bonuses && i < bonuses.Count(); ++i) {
        // Entries that are no dictionary or have no valid start are skipped but still counted, so
        // an index always means the place in the configured list. The saved index of the activated
        // bonus relies on this.
        const Dictionary bonus = bonuses[i].IsDictionary() ? bonuses[i].AsDictionary() : nullptr;
        const int64_t start = Lenient<int64_t>(bonus, "startTimeSeconds").value_or(-1);
        if (start >= 0 && visit(bonus, int32_t(i), start))
            return;
    }
}

// A missing duration gives 0, and such a bonus never counts as running.
static int64_t DurationOf(const Dictionary &bonus) { return Lenient<int32_t>(bonus, "durationSeconds").value_or(0); }

std::pair<Dictionary, int32_t> HintWordsQuestModel::TryGetActiveBonus() const {
    std::pair<Dictionary, int32_t> active{nullptr, -1};
    const int64_t now = TimeFormat::NowCached();
    ForEachBonus(ConfigData<List>("bonuses", nullptr), [&](const Dictionary &bonus, int32_t index, int64_t start) {
        // The start is included and the end isn't: a bonus that starts at 100 and lasts 50 runs
        // from 100 to 149. If two overlap, the one listed first wins.
        if (now < start || now >= start + DurationOf(bonus))
            return false;
        active = {bonus, index};
        return true;
    });
    return active;
}

std::optional<HintWordsQuestModel::UpcomingBonus> HintWordsQuestModel::TryGetUpcomingBonus() const {
    std::optional<UpcomingBonus> next;
    const int64_t now = TimeFormat::NowCached();
    ForEachBonus(ConfigData<List>("bonuses", nullptr), [&](const Dictionary &bonus, int32_t, int64_t start) {
        // Stops at the first entry that lies ahead, which is the next bonus as long as the list is
        // in order of start time.
        if (now < start)
            next = {start - now, DurationOf(bonus)};
        return next.has_value();
    });
    return next;
}

bool HintWordsQuestModel::BonusActivated() const {
    const int32_t active = TryGetActiveBonus().second;
    // The saved index must be that of the running bonus, so activating one bonus doesn't activate
    // a later one.
    return active >= 0 && ActivatedBonus() == active && CurrentState() != END;
}

void HintWordsQuestModel::SetBonusActivated(bool isActivated) {
    const int32_t active = TryGetActiveBonus().second;
    // Activation without a running bonus is ignored. It would write -1 over the index of the last
    // activated bonus, which CanShowBonusEndedSlider still needs.
    if (!isActivated || active >= 0)
        SetStateData(bonusActivatedKey, isActivated ? active : -1);
}

int64_t HintWordsQuestModel::BonusTimeLeftSeconds() const {
    const int64_t end = GetBonusData<int64_t>("startTimeSeconds", 0) + BonusDurationSeconds();
    // With a start of 1000, a duration of 300 and a present time of 1240, 60 seconds are left.
    // After the end it stays at 0.
    return std::max<int64_t>(0, end - TimeFormat::NowCached());
}

void HintWordsQuestModel::SetCanActivateBonus(bool can) {
    if (CanActivateBonus() != can)
        SetStateData("canActivateBonus", can);
}

bool HintWordsQuestModel::CanShowBonusTimeLowSlider() const {
    // IsOnLowTime takes milliseconds, hence the factor. The saved index must be below that of the
    // bonus; once it has caught up, the notice is no longer due.
    return BonusActivated() &&
           ILowTimeProvider::IsOnLowTime(BonusTimeLeftSeconds() * 1000, BonusDurationSeconds() * 1000) &&
           GetStateData<int32_t>(timeLowSliderKey, -1) < ActivatedBonus();
}
bool HintWordsQuestModel::CanShowBonusEndedSlider() const {
    const int32_t active = TryGetActiveBonus().second, activated = ActivatedBonus();
    // Due if the activated bonus is over, because none runs or a later one does. With bonus 0
    // activated, none running and -1 saved, it is due. With -1 as the activated index it never is,
    // since no saved index is below that.
    return (active < 0 || active > activated) && GetStateData<int32_t>(endSliderKey, -1) < activated;
}

int32_t HintWordsQuestModel::AttemptsAtUnlockedLevel() const {
    return levelProgressionManager->Levels()[levelProgressionManager->UnlockedLevel()].Attempts();
}

void HintWordsQuestModel::UpdateCurrentBonusValues() {
    // Compares with 2, while the functions for the time before an attempt compare with 1: here the
    // level has loaded and the attempt under way is already counted.
    const bool isFirst = AttemptsAtUnlockedLevel() < 2;
    const bool counts = isFirst || !OnlyProgressOnFirstWin();
    bonusActivatedForCurrentAttempt = counts && BonusActivated();
    // Without a bonus, both functions return 1.
    currentAttemptGuessAmount = !counts ? 0 : isFirst ? BonusFirstAttemptGuessAmount() : BonusAnyAttemptGuessAmount();
}

bool HintWordsQuestModel::BonusAppliesToCurrentLevel(bool isDuringAttempt) const {
    if (levelProgressionManager->IsSideContentActive())
        return false;
    // During an attempt the values fixed at loading decide. Before it, the running bonus and the
    // number of attempts so far do.
    if (isDuringAttempt)
        return bonusActivatedForCurrentAttempt && currentAttemptGuessAmount > 1;
    if (!BonusActivated())
        return false;
    return AttemptsAtUnlockedLevel() < 1 ? BonusFirstAttemptGuessAmount() > 1
                                         : !OnlyProgressOnFirstWin() && BonusAnyAttemptGuessAmount() > 1;
}

// --- Analytics ---

std::string HintWordsQuestModel::TrackingEventId() const { return Format("{0}_day{1}", Id(), Task().TaskIndex() + 1); }

std::string HintWordsQuestModel::TrackingSubEventId() const {
    // The order matters: without round data there is no word to name, and the beginner's round has
    // a name of its own. The second word of a last chance gives lastchance_word2.
    if (!stateData->TaskHasRoundData)
        return "EventStart";
    if (stateData->IsFtueRound())
        return "FTUE";
    return Format("{0}word{1}", Task().LastChanceTried() ? "lastchance_" : "", stateData->RoundIndex + 1);
}

void HintWordsQuestModel::TrackRoundStart() {
    // Tracking is optional; without the component nothing is recorded.
    if (auto *tracking = GetComponent<HintWordsQuestTracking>())
        tracking->Activate(*this);
}
void HintWordsQuestModel::TrackProgress() {
    if (auto *tracking = GetComponent<HintWordsQuestTracking>())
        tracking->Progress(*this);
}

// --- For testers ---

void HintWordsQuestModel::DebugSetMissingLastLetterOfLastRound() {
    // The round is chosen first, since the second call works on the current one.
    DebugSetRoundIndex(NumberOfRounds() - 1);
    DebugSetMissingLastLetter();
}
void HintWordsQuestModel::DebugResetForFirstWordOfTheTask() {
    CountRun();
    stateData->SetIsFtueRound(true);
    hintWordsTask->Reset();
}
std::vector<std::vector<std::string>> HintWordsQuestModel::DebugGlobalWordList() const {
    std::vector<std::vector<std::string>> list;
    // Runs on across the tasks, so that no slot is used twice: after a first task with 5 words,
    // the second begins at slot 5.
    int32_t slot = 0;
    for (const HintWordConfigTaskData &task : configData->HintWordsConfigTaskDatas()) {
        std::vector<std::string> &words = list.emplace_back();
        for (int32_t i = 0; i < task.WordCount(); ++i)
            words.push_back(ServiceRef<WordProvider>()
                                ->GetGlobalWord(configData->WordLengths(), slot++, configData->WordProviderSeed(),
                                                configData->RecurrenceCount())
                                .word);
    }
    return list;
}

void HintWordsQuestModel::Describe(TypeDescription<HintWordsQuestModel> type) {
    // Declares the settings by name and type, with nested lists for the tasks, their words and the
    // bonuses. The names must match the strings by which the code reads them, such as those in
    // ForEachBonus and DurationOf.
    type.Base<BaseStandardizedQuestModel>().Mark(
        EventSettings()
            .Has<bool>("onlyFirstWin", "useDefaultHint", "useGlobalWordProvider", "bonusDBBannerEnabled")
            .Has<int32_t>("taskDurationInSeconds", "wordProviderSeed")
            .Has<List>("tasks", EventSettings().Has<List>("hintWords", EventSettings()
                                                                           .Has<std::string>("word", "customHintKey")
                                                                           .Has<int32_t>("wordLength")
                                                                           .Has<List>("rewards")))
            .Has<List>("bonuses", EventSettings()
                                      .Has<int64_t>("startTimeSeconds", "durationSeconds")
                                      .Has<int32_t>("firstWinGuessAmount", "anyWinGuessAmount"))
            .Has<std::string>("ftueWord", "ftueCustomHintKey"));
}
DESCRIBED_TYPE(HintWordsQuestModel, "Tarrowby.HintWordsQuestModel")

}
