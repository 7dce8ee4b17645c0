/*
 * Turns the state of a climb into analytics records and dispatches them through the event service,
 * one kind for the start of an attempt and one for its progress. Both paths first narrow the
 * generic event model to a climb with a parent, and quietly send nothing if that fails. A shared
 * template then fills in the common fields, and a separate static method supplies the key/value
 * details. The records are snapshots of the climb at the time of the call. Only the progress path
 * writes back to the climb, noting the completion that was last reported.
 */
#include "Game/LiveEvents/BiscuitClimb/BiscaneClimbQuestModel.h"
#include "Game/LiveEvents/BiscuitClimb/BiscaneClimbSubQuestModel.h"

#include "Game/Events/QuestTrackingEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;
using Details = BiscaneClimbSubQuestModelCustomTracking::Details;

// Returns the model as a climb, or null if it isn't a climb or belongs to no event.
static BiscaneClimbSubQuestModel *TrackedClimb(IEventModel &model) {
    auto *climb = dynamic_cast<BiscaneClimbSubQuestModel *>(&model);
    return climb && climb->ParentQuestModel() ? climb : nullptr;
}

// Event can be any record type that has these fields. The climb must have passed TrackedClimb,
// because the parent is dereferenced without a check, and the cast to a reference throws if the
// parent is of another type.
template <typename Event>
static Event MakeClimbRecord(const BiscaneClimbSubQuestModel &climb) {
    const auto &parent = dynamic_cast<const BiscaneClimbQuestModel &>(*climb.ParentQuestModel());
    Event record;
    record.EventId = parent.Id();
    // The tier number counts from one, so tier index 0 gives an id ending in "_tier_1".
    record.SubEventId = Format("{0}_tier_{1}", climb.Id(), climb.CurrentTierNumber());
    record.TaskRequiredQuantity = climb.WinStreakGoal();
    record.TaskCurrentQuantity = climb.CurrentWinStreakCount();
    // Progress is a fraction and the record wants whole percent: 0.4 becomes 40.
    record.CompletionRate = Math::RoundToInt(climb.Progress() * 100);
    record.StartDate = parent.StartDate();
    record.EndDate = parent.EndDate();
    return record;
}

void BiscaneClimbSubQuestModelCustomTracking::TrackTaskStart(IEventModel &model, const std::string &dataBased,
                                                             const std::string &playerFacing, int64_t botSeed) {
    const BiscaneClimbSubQuestModel *climb = TrackedClimb(model);
    if (!climb)
        return;
    auto record = MakeClimbRecord<QuestStartEvent>(*climb);
    record.Data = GetStartData(model, dataBased, playerFacing, botSeed);
    Services::Event()->Dispatch(record);
}

void BiscaneClimbSubQuestModelCustomTracking::TrackTaskProgressEvent(IEventModel &model) {
    BiscaneClimbSubQuestModel *climb = TrackedClimb(model);
    if (!climb)
        return;
    auto record = MakeClimbRecord<QuestUpdateEvent>(*climb);
    record.RoundsSinceStart = climb->RoundsSinceStart();
    record.Category = "quest";
    record.State = NameOf(climb->CurrentModelTaskState());
    record.Data = GetProgressData(model);
    Services::Event()->Dispatch(record);
    // Stores the same rounded percentage that was just sent, so the climb's note matches the
    // record.
    climb->SetLastCompletionTracked(record.CompletionRate.value_or(0));
}

// Checks the type itself because it can be called without TrackTaskStart; unlike there, a climb
// without a parent still yields details. The attempt count is read as it stands now, so an
// increment meant to be included has to come before.
Details BiscaneClimbSubQuestModelCustomTracking::GetStartData(const IEventModel &model, const std::string &dataBased,
                                                              const std::string &playerFacing, int64_t botSeed) {
    const auto *climb = dynamic_cast<const BiscaneClimbSubQuestModel *>(&model);
    if (!climb)
        return {};
    return {{"attempt", ToText(climb->GetAttemptsAtCurrentTaskIndex())},
            {"data_based", dataBased},
            {"player_facing", playerFacing},
            {"generated_bot_seed", ToText(botSeed)}};
}

Details BiscaneClimbSubQuestModelCustomTracking::GetProgressData(IEventModel &model) {
    auto *climb = dynamic_cast<BiscaneClimbSubQuestModel *>(&model);
    if (!climb)
        return {};
    // Counts the player as well as the rivals still in at the current streak. With 5 left of a
    // total of 8, the text is "5/8". This query isn't const, which is why the model is taken by
    // mutable reference.
    const int32_t remaining = climb->GetNumCompetitorsCompeting(climb->CurrentWinStreakCount(), true);
    return {{"players_remaining", Format("{0}/{1}", remaining, climb->NumTotalCompetitors())},
            {"player_facing", climb->CompetitorsContainBots() ? "True" : "False"},
            {"attempt", ToText(climb->GetAttemptsAtCurrentTaskIndex())}};
}

void BiscaneClimbSubQuestModelCustomTracking::Describe(TypeDescription<BiscaneClimbSubQuestModelCustomTracking> type) {
    type.Base<DataAsset>();
}
DESCRIBED_TYPE(BiscaneClimbSubQuestModelCustomTracking, "Tarrowby.BiscaneClimbSubQuestModelCustomTracking")

}
