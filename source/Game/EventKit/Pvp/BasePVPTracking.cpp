/*
 * Turns the state of a competition into the numbers and texts of analytics events. The getters
 * find the competition by casting the model and fall back to zero or empty values, so a model of
 * another kind does no harm. TrackStart and TrackProgress fill their events through these virtual
 * getters, and subclasses change what is reported by overriding them.
 */
#include "Game/EventKit/Pvp/BasePVPTracking.h"

#include "Game/EventKit/Pvp/BasePVPModel.h"
#include "Game/EventKit/Pvp/IBasicPVPModel.h"
#include "Game/Events/PvpTrackingEvents.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"
#include "Foundation/Math.h"

namespace Tarrowby {

using namespace Norvex;

template <typename T>
static T AskCompetition(IEventModel &model, T (BasePVPModel::*question)() const) {
    // Calls through the member pointer are still virtual, so a model's own override of the
    // question is the one that answers.
    const auto *competition = dynamic_cast<const BasePVPModel *>(&model);
    return competition ? (competition->*question)() : T();
}

int32_t BasePVPTracking::GetRequiredQuantity(IEventModel &model) const {
    return AskCompetition(model, &BasePVPModel::EventProgressTotal);
}
// Goes through the virtual GetScore, so an override there changes the current quantity too.
std::optional<int32_t> BasePVPTracking::GetCurrentQuantity(IEventModel &model) const { return GetScore(model); }
int32_t BasePVPTracking::GetScore(IEventModel &model) const {
    // This is the place counted from below, unless the model overrides EventProgress, and not the
    // number of points, which LocalPlayerProgress gives.
    return AskCompetition(model, &BasePVPModel::EventProgress);
}
int32_t BasePVPTracking::GetRoundsSinceStart(IEventModel &model) const {
    return AskCompetition(model, &BasePVPModel::RoundsSinceStart);
}

int32_t BasePVPTracking::GetCompletionRate(IEventModel &model) const {
    const int32_t progress = AskCompetition(model, &BasePVPModel::EventProgress);
    const int32_t total = AskCompetition(model, &BasePVPModel::EventProgressTotal);
    // Place 2 from below among 5 gives 40, and the leader gets 100. The test for a total below 1
    // also prevents a division by zero.
    return progress < 1 || total < 1 ? 0 : Math::RoundToInt(float(progress) / float(total) * 100);
}

static const IPVPGroup *GroupOf(IEventModel &model) {
    // Asks only for an IPVPModel, so team id and group info also work for competitions that aren't
    // a BasePVPModel.
    const auto *competition = dynamic_cast<const IPVPModel *>(&model);
    return competition ? competition->PvpGroup() : nullptr;
}

std::string BasePVPTracking::GetTeamId(IEventModel &model) const {
    const IPVPGroup *group = GroupOf(model);
    return group ? group->Id() : "";
}

int32_t BasePVPTracking::GetPosition(IEventModel &model) const {
    // Needs an IBasicPVPModel; for other competitions the place is 0, even if they have a ranking.
    auto *competition = dynamic_cast<IBasicPVPModel *>(&model);
    const IBasicPVPModel::ItemData *own = competition ? competition->LocalItem() : nullptr;
    return own ? own->curData.rank : 0;
}

int32_t BasePVPTracking::PositionOf(IEventModel &, const IPVPUser &member) const { return member.Position(); }
std::string BasePVPTracking::GetGroupScoreInfo(IEventModel &model) const {
    std::string info;
    // Members appear in the order of the group's users, which isn't sorted by place here.
    if (const IPVPGroup *group = GroupOf(model))
        for (const auto &[id, member] : group->Users())
            info += (info.empty() ? "" : ",") +
                    Format("pos_{0}_progress_{1}", PositionOf(model, *member), member->Progress());
    return info;
}

void BasePVPTracking::TrackStart(IEventModel &model) {
    PVPStartEvent start;
    start.EventId = GetEventId(model);
    start.SubEventId = GetSubEventId(model);
    start.CompletionRate = GetCompletionRate(model);
    start.TaskRequiredQuantity = GetRequiredQuantity(model);
    start.TeamId = GetTeamId(model);
    start.Score = GetScore(model);
    Services::Event()->Dispatch(start);
}

void BasePVPTracking::TrackProgress(IEventModel &model) {
    // Computed once, so the rate that passed the test is the one reported. With 1 of 300 it rounds
    // to 0 and nothing is sent, whereas TrackStart has no such limit.
    const int32_t rate = GetCompletionRate(model);
    if (rate < 1)
        return;
    PVPUpdateEvent update;
    update.EventId = GetEventId(model);
    update.SubEventId = GetSubEventId(model);
    update.CompletionRate = rate;
    update.TaskRequiredQuantity = GetRequiredQuantity(model);
    update.TaskCurrentQuantity = GetCurrentQuantity(model);
    update.TeamId = GetTeamId(model);
    update.Score = GetScore(model);
    update.RoundsSinceStart = GetRoundsSinceStart(model);
    update.Category = "pvp";
    update.State = GetStateString(model);
    update.Position = GetPosition(model);
    update.GroupInfo = GetGroupScoreInfo(model);
    Services::Event()->Dispatch(update);
}

// --- Competitions with a goal ---

std::optional<int32_t> CappedPVPTracking::GetCurrentQuantity(IEventModel &model) const {
    // The qualified call avoids recursion into this override. With a goal of 200, a score of 250
    // is reported as 200 and one of 50 as 50.
    return std::min(GetRequiredQuantity(model), BasePVPTracking::GetCurrentQuantity(model).value_or(0));
}

int32_t CappedPVPTracking::GetCompletionRate(IEventModel &model) const {
    const int32_t required = GetRequiredQuantity(model);
    const auto current = float(GetCurrentQuantity(model).value_or(0));
    // 50 of 200 gives 25. The quantity is already capped above; the second cap matters if a
    // subclass overrides GetCurrentQuantity without one.
    return required < 1 ? 0 : std::min(100, Math::RoundToInt(current / float(required) * 100));
}

void BasePVPTracking::Describe(TypeDescription<BasePVPTracking> type) { type.Base<BaseEventTracking>(); }
void CappedPVPTracking::Describe(TypeDescription<CappedPVPTracking> type) { type.Base<BasePVPTracking>(); }

}
