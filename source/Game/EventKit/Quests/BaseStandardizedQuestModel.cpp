/*
 * Gives a standardized quest its time window and decides whether it is active. Start and end come
 * from the vars of the quest's record if they are set there, and otherwise from the base class.
 * TimeLeft and IsOnLowTime build on these two, so an override in the vars reaches them as well.
 */
#include "Game/EventKit/Quests/BaseStandardizedQuestModel.h"

#include "Game/EventKit/EventSettings.h"

#include "Foundation/Describe.h"
#include "Foundation/LastHeardTime.h"
#include "GameServices/quest/DefaultQuestManager.h"

namespace Tarrowby {

using namespace Norvex;

BaseStandardizedQuestModel::~BaseStandardizedQuestModel() = default;

bool BaseStandardizedQuestModel::IsActive() const {
    const QuestModelState state = State();
    // The range relies on the order of the enum's values. It includes RewardsGranted, so a
    // finished quest stays active until it is terminated.
    return state >= QuestModelState::InProgress && state <= QuestModelState::RewardsGranted && !IsTerminated() &&
           FeatureServiceReady();
}

int64_t BaseStandardizedQuestModel::StartTime() const {
    const auto start = GetVarsData<int64_t>(altStartTimeKey, defaultStartTime);
    // A stored 0 counts as not set.
    return start ? start : BaseTBQuestModel::StartTime();
}
int64_t BaseStandardizedQuestModel::EndTime() const {
    const auto end = GetVarsData<int64_t>(endAtKey, defaultEndTime);
    return end ? end : BaseTBQuestModel::EndTime();
}
int64_t BaseStandardizedQuestModel::TimeLeft() const {
    return std::max<int64_t>(0, LastHeardTime::MillisecondsLeft(EndTime()));
}

bool BaseStandardizedQuestModel::IsOnLowTime() const {
    const int64_t start = StartTime(), end = EndTime();
    // Without this check, a start of 0 would make the duration the whole Unix time of the end,
    // which is decades.
    return start && end && IsOnLowTime(TimeLeft(), end - start);
}
bool BaseStandardizedQuestModel::IsOnLowTime(int64_t timeLeft, int64_t totalDuration) {
    // Negative values become 0, as when the end lies before the start.
    return ILowTimeProvider::IsOnLowTime(std::max<int64_t>(0, timeLeft), std::max<int64_t>(0, totalDuration));
}

void BaseStandardizedQuestModel::CountRun() {
    if (auto *manager = dynamic_cast<gs::quest::DefaultQuestManager *>(&questManager()))
        manager->CountRun(Id());
}

// Also redraws the badge and the popup if the quest's saved state has been replaced.
void BaseStandardizedQuestModel::OnFinishUserStateChangeEvent() {
    // Must be asked first: BaseQuestModel's handler adopts the new record, after which
    // HasOtherRecord returns false.
    const bool isOther = HasOtherRecord();
    BaseTBQuestModel::OnFinishUserStateChangeEvent();
    if (isOther)
        RaiseStateChanged();
}

void BaseStandardizedQuestModel::Describe(TypeDescription<BaseStandardizedQuestModel> type) {
    type.Base<BaseTBQuestModel>().Abstract().Mark(StandardizedSettings().Has<bool>("autoPopOnTaskStart"));
}
DESCRIBED_TYPE(BaseStandardizedQuestModel, "Tarrowby.BaseStandardizedQuestModel")

}
