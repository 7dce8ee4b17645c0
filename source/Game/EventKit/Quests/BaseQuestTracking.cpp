/*
 * Turns a quest's model into analytics events and dispatches them on the event service. A start is
 * sent whenever TrackStart is called, while TrackProgress sends an update only if the completion
 * rate is positive and differs from the one reported last. That last rate is kept in the quest's
 * own state data, so it belongs to the quest's record and not to this component. The getters
 * accept a general event model, cast it to the quest class they need, and fall back to a neutral
 * value if it is something else.
 */
#include "Game/EventKit/Quests/BaseQuestTracking.h"

#include "Game/EventKit/Quests/BaseTBQuestModel.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Numbers.h"

namespace Tarrowby {

using namespace Norvex;

int32_t BaseQuestTracking::GetCompletionRate(IEventModel &model) const {
    // The 0 for a model of another kind also keeps TrackProgress silent, since it reports positive
    // rates only.
    return dynamic_cast<const BaseQuestModel *>(&model) ? BaseEventTracking::GetCompletionRate(model) : 0;
}
std::optional<int32_t> BaseQuestTracking::GetCurrentQuantity(IEventModel &model) const {
    const auto *quest = dynamic_cast<const BaseQuestModel *>(&model);
    // An empty value, unlike 0, tells a model that isn't a quest from a quest without progress.
    return quest ? std::optional(Wrap<int32_t>(quest->Progress())) : std::nullopt;
}
int32_t BaseQuestTracking::GetRoundsSinceStart(IEventModel &model) const {
    const auto *quest = dynamic_cast<const BaseTBQuestModel *>(&model);
    return quest ? quest->RoundsSinceStart() : 0;
}
std::string BaseQuestTracking::GetStartDate(IEventModel &model) const {
    const auto *quest = dynamic_cast<const BaseTBQuestModel *>(&model);
    return quest ? quest->StartDate() : "";
}
std::string BaseQuestTracking::GetEndDate(IEventModel &model) const {
    const auto *quest = dynamic_cast<const BaseTBQuestModel *>(&model);
    return quest ? quest->EndDate() : "";
}

// The rate is a parameter because the callers differ: a start reports it as it is, an update caps
// it at 100.
void BaseQuestTracking::FillIn(BaseQuestEvent &event, IEventModel &model, int32_t compRate) const {
    event.EventId = GetEventId(model);
    event.SubEventId = GetSubEventId(model);
    event.CompletionRate = compRate;
    event.TaskRequiredQuantity = GetRequiredQuantity(model);
    event.TaskCurrentQuantity = GetCurrentQuantity(model);
    event.Data = GetData(model);
    event.StartDate = GetStartDate(model);
    event.EndDate = GetEndDate(model);
}

void BaseQuestTracking::TrackStart(IEventModel &model) {
    QuestStartEvent event;
    FillIn(event, model, GetCompletionRate(model));
    Services::Event()->Dispatch(event);
}

void BaseQuestTracking::TrackProgress(IEventModel &model) {
    const int32_t compRate = GetCompletionRate(model);
    const auto *quest = dynamic_cast<const BaseQuestModel *>(&model);
    // Activate resets the tracked rate to -1, so the first positive rate of a new run is reported.
    // After a report of 40, another 40 is skipped and 45 is sent; a fall to 30 would be sent too.
    if (compRate > 0 && quest && quest->LastCompletionTracked() != compRate)
        SendTaskProgressEvent(model, compRate);
}

void BaseQuestTracking::SendTaskProgressEvent(IEventModel &model, int32_t compRate) {
    QuestUpdateEvent event;
    FillIn(event, model, std::min(100, compRate));
    event.RoundsSinceStart = GetRoundsSinceStart(model);
    event.Category = EventCategory();
    event.State = GetStateString(model);
    event.Score = GetScore(model);
    event.LeaderboardScore = GetLeaderboardScore(model);
    event.LeaderboardPosition = GetLeaderboardPosition(model);
    event.DistanceFromTop = GetDistanceFromTop(model);
    event.DistanceFromNext = GetDistanceFromNext(model);
    event.LeaderboardId = GetLeaderboardId(model);
    event.LeaderboardDetail = GetLeaderboardDetail(model);
    Services::Event()->Dispatch(event);
    // Stores the rate uncapped, as TrackProgress compares it. With a rate of 120 the report says
    // 100, but 120 is stored; a stored 100 would differ from 120 at each call and repeat the
    // report.
    if (auto *quest = dynamic_cast<BaseQuestModel *>(&model))
        quest->SetLastCompletionTracked(compRate);
}

void BaseQuestTracking::Describe(TypeDescription<BaseQuestTracking> type) { type.Base<BaseEventTracking>(); }

std::string QuestTracking::GetEventId(IEventModel &model) const {
    const auto *quest = dynamic_cast<const IQuestModel *>(&model);
    return quest ? Lenient<std::string>(quest->Config(), "className").value_or("") : "";
}

void QuestTracking::Describe(TypeDescription<QuestTracking> type) { type.Base<BaseQuestTracking>(); }
DESCRIBED_TYPE(QuestTracking, "Tarrowby.QuestTracking")

}
