/*
 * Decides whether a quest's guide or expiry warning may be shown, by comparing counts and times in
 * the quest's state with limits. Most limits can come from the quest's definition, with the
 * asset's fields as the fallback. The methods don't change the assets themselves: what they record
 * goes into the quest that is passed in. A guide that can be put off checks its snooze first and
 * then uses the count of the plain guide.
 */
#include "Game/EventKit/Quests/QuestGuides.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/EventKit/Quests/BaseQuestModel.h"

#include "Engine/Utilities/TimeFormat.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::TimeFormat;

// --- Guides ---

int32_t QuestFtue::MaxShowCount(const BaseQuestModel &quest) const {
    return quest.ConfigData<int32_t>(showCountConfigOverride, showCount);
}
int32_t QuestFtue::GetShownCount(const BaseQuestModel &quest) const {
    return quest.GetStateData<int32_t>(stateDataId, 0);
}
void QuestFtue::SetShownCount(BaseQuestModel &quest, int32_t count) const { quest.SetStateData(stateDataId, count); }
void QuestFtue::IncrementShown(BaseQuestModel &quest) const { SetShownCount(quest, GetShownCount(quest) + 1); }

bool QuestFtue::ShouldShow(BaseQuestModel *quest, bool incrementIfTrue) const {
    // Decided before the count goes up, so the last permitted showing still returns true. With a
    // limit of 1, a count of 0 gives true and becomes 1, and the next call gives false. A caller
    // that passes incrementIfTrue uses up a showing even if it then shows nothing.
    const bool should = quest && GetShownCount(*quest) < MaxShowCount(*quest);
    if (should && incrementIfTrue)
        IncrementShown(*quest);
    return should;
}

// --- Guides that can be put off ---

int64_t SnoozableQuestFtue::SnoozeTime(const BaseQuestModel &quest) const {
    return quest.ConfigData<int64_t>(snoozeTimeConfigOverride, snoozeTimeSeconds);
}
int32_t SnoozableQuestFtue::MaxSnoozeCount(const BaseQuestModel &quest) const {
    return quest.ConfigData<int32_t>(maxSnoozeCountConfigOverride, maxSnoozeCount);
}
int32_t SnoozableQuestFtue::SnoozeCount(const BaseQuestModel &quest) const {
    return quest.GetStateData<int32_t>(snoozeCountStateId, 0);
}

bool SnoozableQuestFtue::IsCompleted(const BaseQuestModel *quest) const {
    // A limit of 0 counts as completed from the start.
    return quest && GetShownCount(*quest) >= MaxShowCount(*quest);
}
bool SnoozableQuestFtue::CanSnooze(const BaseQuestModel *quest) const {
    return quest && SnoozeCount(*quest) < MaxSnoozeCount(*quest);
}
bool SnoozableQuestFtue::IsSnoozed(const BaseQuestModel *quest) const {
    if (!quest)
        return false;
    // Without a snooze the stored time is 0, which makes this far below zero. Right after a snooze
    // of 86000 seconds it is 86000, the most that is accepted once the servers' time is known. At
    // exactly 0 the guide is still snoozed.
    const int64_t left = quest->GetStateData<int64_t>(snoozeTimestampStateId, 0) - TimeFormat::NowCached();
    // If more than the SnoozeTime is left, the snooze was started by a clock that was ahead, so it doesn't count.
    return left >= 0 && (left <= SnoozeTime(*quest) || !ServersTime::IsKnown());
}

void SnoozableQuestFtue::Snooze(BaseQuestModel *quest) const {
    // With a maximum of 3, the fourth call changes nothing, so the guide can no longer be put off.
    // A call during a snooze isn't refused: it starts the time anew and costs one more of the
    // count.
    if (!CanSnooze(quest))
        return;
    quest->SetStateData(snoozeCountStateId, SnoozeCount(*quest) + 1);
    quest->SetStateData(snoozeTimestampStateId, TimeFormat::NowCached() + SnoozeTime(*quest));
}

bool SnoozableQuestFtue::ShouldShow(BaseQuestModel *quest, bool incrementIfTrue) const {
    // The snooze is checked first, so that a call during it doesn't count as a showing. Null isn't
    // snoozed, but the base method returns false for it.
    return !IsSnoozed(quest) && QuestFtue::ShouldShow(quest, incrementIfTrue);
}

// --- Warnings ---

int64_t QuestExpirationWarning::GetExpireWarningSeconds(const BaseQuestModel &quest) const {
    return quest.ConfigData<int64_t>(configId, defaultWarningSeconds);
}
bool QuestExpirationWarning::ShouldShowWarning(const BaseQuestModel &quest) const {
    // TimeLeft is in milliseconds, the limit in seconds. With a limit of 3600, the warning begins
    // at 3,600,000 ms. It also holds when no time is left, so callers that want running quests
    // only must check that themselves.
    return GetExpireWarningSeconds(quest) >= quest.TimeLeft() / 1000;
}

bool QuestExpirationWarning::ShouldShowWarningPopup(const BaseQuestModel &timeQuest, BaseQuestModel &storageQuest,
                                                    bool incrementIfTrue) const {
    // The time comes from one quest and the count from the other, so several timed quests can
    // share one count of popups. The maximum is the asset's own; unlike the warning time, it isn't
    // looked up in the definition.
    const bool should =
        ShouldShowWarning(timeQuest) && storageQuest.GetStateData<int32_t>(popupDisplayId, 0) < popupDisplayMax;
    if (should && incrementIfTrue)
        IncrementWarningPopupShown(storageQuest);
    return should;
}

void QuestExpirationWarning::IncrementWarningPopupShown(BaseQuestModel &quest) const {
    quest.SetStateData(popupDisplayId, quest.GetStateData<int32_t>(popupDisplayId, 0) + 1);
}
void QuestExpirationWarning::ResetState(BaseQuestModel *quest) const {
    if (quest)
        quest->SetStateData(popupDisplayId, 0);
}

// The marked key repeats the default of showCountConfigOverride, so the two have to be changed
// together. The same goes for the keys marked in the two descriptions below.
void QuestFtue::Describe(TypeDescription<QuestFtue> type) {
    type.Base<DataAsset>()
        .Fields<&QuestFtue::stateDataId, &QuestFtue::showCountConfigOverride, &QuestFtue::showCount>()
        .Mark(EventSettings().Has<int32_t>("ftue_show_count"));
}
DESCRIBED_TYPE(QuestFtue, "Tarrowby.QuestFtue")

void SnoozableQuestFtue::Describe(TypeDescription<SnoozableQuestFtue> type) {
    type.Base<QuestFtue>()
        .Fields<&SnoozableQuestFtue::snoozeCountStateId, &SnoozableQuestFtue::snoozeTimestampStateId,
                &SnoozableQuestFtue::snoozeTimeConfigOverride, &SnoozableQuestFtue::maxSnoozeCountConfigOverride,
                &SnoozableQuestFtue::maxSnoozeCount, &SnoozableQuestFtue::snoozeTimeSeconds>()
        .Mark(EventSettings().Has<int64_t>("ftueSnoozeTimeSeconds").Has<int32_t>("ftueMaxSnoozeCount"));
}
DESCRIBED_TYPE(SnoozableQuestFtue, "Tarrowby.SnoozableQuestFtue")

void QuestExpirationWarning::Describe(TypeDescription<QuestExpirationWarning> type) {
    type.Base<DataAsset>()
        .Fields<&QuestExpirationWarning::configId, &QuestExpirationWarning::defaultWarningSeconds,
                &QuestExpirationWarning::popupDisplayId, &QuestExpirationWarning::popupDisplayMax>()
        .Mark(EventSettings().Has<int64_t>("expireWarning"));
}
DESCRIBED_TYPE(QuestExpirationWarning, "Tarrowby.QuestExpirationWarning")

}
