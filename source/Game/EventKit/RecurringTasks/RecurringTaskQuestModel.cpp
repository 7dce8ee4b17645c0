/*
 * Plays the current entry of an event's schedule as a quest, and decides when its guide, warning
 * and progress may be shown. The entry is read from the event on each use, so rewards and numbers
 * change when the event's index moves. Activate clears the data of the previous task first. The
 * bonus variant also carries unused attempts over into the next task and finds the sub-quest that
 * plays them.
 */
#include "Game/EventKit/RecurringTasks/RecurringTaskQuestModel.h"

#include "Game/EventKit/Quests/QuestGuides.h"
#include "Game/EventKit/RecurringTasks/RecurringTaskSteps.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/Levels.h"

#include "Engine/LiveEvents/Quests/QuestModelManager.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

// --- The task ---

RecurringTaskEventQuestModel *RecurringTaskQuestModel::MainQuest() const {
    // The event is looked up on first use and then kept. A failed lookup isn't remembered, so the
    // next call tries again.
    if (!mainQuest)
        mainQuest = dynamic_cast<RecurringTaskEventQuestModel *>(questModelManager().GetById(MainQuestId()));
    return mainQuest.Get();
}

Dictionary RecurringTaskQuestModel::CurrentTask() const {
    const RecurringTaskEventQuestModel *const event = MainQuest();
    return event ? event->currentTask() : nullptr;
}

int64_t RecurringTaskQuestModel::NumberInTask(std::string_view key) const {
    // Gives 0 if there is no event, no entry or no such number.
    return Lenient<int64_t>(CurrentTask(), key).value_or(0);
}

Norvex::RewardInfo RecurringTaskQuestModel::RewardInfo() const {
    Norvex::RewardInfo info;
    // Reads the event's own entry, so amounts that were raised during the task are included.
    if (const Dictionary task = CurrentTask())
        info.FromObject(task);
    return info;
}

void RecurringTaskQuestModel::Activate() {
    // Must come before the base class starts the quest, or the new task would begin with the old
    // one's data.
    ResetData();
    BaseTBQuestModel::Activate();
}

void RecurringTaskQuestModel::ResetData() {
    StateObject().Remove(DATA_PATH);
    const auto *const warning = GetComponent<QuestExpirationWarning>();
    // Tasks of one group share the warning's state, so it is reset only when a group begins.
    if (warning && IsFirstTaskOfGroup())
        warning->ResetState(MainQuest());
}

bool RecurringTaskQuestModel::IsWaitingOrComplete() const {
    return State() == QuestModelState::Completed || State() == QuestModelState::RewardsGranted;
}
bool RecurringTaskQuestModel::IsActive() const {
    // A finished task stays active while it waits for the next one, so that its popup can still be
    // opened.
    return BaseTBQuestModel::IsActive() || (IsWaitingOrComplete() && FeatureServiceReady());
}

// --- Conditions for popups ---

bool RecurringTaskQuestModel::ShouldShowFtue(bool incrementIfTrue) {
    // The guide is asked last, because asking may count a showing.
    return IsActive() && TimeLeft() > 0 && !levelProgressionManager->IsSideContentActive() && IsFirstTaskOfGroup() &&
           ftue && ftue->ShouldShow(this, incrementIfTrue);
}

bool RecurringTaskQuestModel::ShouldShowExpirationWarning(bool incrementIfTrue) const {
    // A finished task has nothing left to lose, so it gives no warning.
    if (!IsActive() || IsWaitingOrComplete() || TimeLeft() == 0 || levelProgressionManager->IsSideContentActive())
        return false;
    const auto *const warning = GetComponent<QuestExpirationWarning>();
    RecurringTaskEventQuestModel *const event = MainQuest();
    return warning && event && warning->ShouldShowWarningPopup(*this, *event, incrementIfTrue);
}

bool RecurringTaskQuestModel::ShouldShowExpirationWarningAfterLevel() const {
    // Asks with false, so that this check doesn't count as a showing. Replaying a level below the
    // newest unlocked one gives no warning.
    if (!ShouldShowExpirationWarning(false) || levelDataPayload->CurrentLevel() != levelDataPayload->UnlockedLevel())
        return false;
    const LevelData level = levelProgressionManager->Levels()[levelDataPayload->CurrentLevel()];
    // One failed attempt with a score of 500 qualifies; with a score of 0 it doesn't.
    return level.FailedAttemptsToWin() > 0 && level.Score() > 0;
}

bool RecurringTaskQuestModel::CanShowProgress() {
    return IsActive() && (ShouldShowExpirationWarning(false) || ShouldShowFtue(false) || HasProgressed());
}

// --- Levels ---

bool RecurringTaskQuestModel::CanMakeProgress(int32_t lossThreshold) const {
    if (IsWaitingOrComplete() || TimeLeft() == 0 || !BaseTBQuestModel::CanMakeProgressOnLevelWin())
        return false;
    const LevelData level = levelProgressionManager->Levels()[levelDataPayload->CurrentLevel()];
    // After one failed attempt, a threshold of 0 gives false and a threshold of 1 gives true.
    return level.FailedAttemptsToWin() <= lossThreshold;
}

// CanMakeProgress has to allow one loss, because the running attempt counts as lost until it is won.
bool RecurringTaskQuestModel::WillLoseProgressOnLoss() const {
    return levelProgressionManager->LevelAttempted() && CanMakeProgress(1);
}

// --- Attempts ---

void RecurringTaskBonusQuestModel::ResetData() {
    // Has to be read before the base class removes the data. With 5 attempts earned and 3 used, 2
    // are written back for the next task.
    const int64_t waiting = TaskAttempts() - totalAttempts();
    RecurringTaskQuestModel::ResetData();
    if (waiting > 0)
        SetTaskAttempts(waiting);
}

// Null if no sub-quest has this type. The loop doesn't stop at a match, so the last one counts; it
// is then kept for later calls.
RecurringTaskAttemptQuestModel *RecurringTaskBonusQuestModel::TaskAttemptQuestModel() const {
    if (!taskAttemptQuestModel)
        for (const std::string &id : SubQuestIds())
            if (auto *const step = dynamic_cast<RecurringTaskAttemptQuestModel *>(questModelManager().GetById(id)))
                taskAttemptQuestModel = step;
    return taskAttemptQuestModel.Get();
}

bool RecurringTaskBonusQuestModel::HasPendingAttempts() const {
    const RecurringTaskAttemptQuestModel *const step = TaskAttemptQuestModel();
    return step && step->IsActive();
}

void RecurringTaskBonusQuestModel::RefreshLastProgress() {
    RecurringTaskQuestModel::RefreshLastProgress();
    // Brings the remembered count level with the current one, as the base class does for its
    // progress.
    PreviousTaskAttempts = TaskAttempts();
}

void RecurringTaskQuestModel::Describe(TypeDescription<RecurringTaskQuestModel> type) {
    type.Base<BaseTBQuestModel>().Fields<&RecurringTaskQuestModel::ftue>();
}
DESCRIBED_TYPE(RecurringTaskQuestModel, "Tarrowby.RecurringTaskQuestModel")

void RecurringTaskBonusQuestModel::Describe(TypeDescription<RecurringTaskBonusQuestModel> type) {
    type.Base<RecurringTaskQuestModel>();
}
DESCRIBED_TYPE(RecurringTaskBonusQuestModel, "Tarrowby.RecurringTaskBonusQuestModel")

}
