/*
 * Turns the state of the leagues model into analytics events and dispatches them through the event
 * service. The getters first narrow the general model to LeaguesModel and give an empty or zero
 * value for any other class. TrackStart reports the start, while the reports on a past season go
 * through TrackPastSeason and differ only in their task id.
 */
#include "Game/Leagues/TeamLeaguesTracking.h"

#include "Game/Leagues/LeaguesModel.h"
#include "Game/Leagues/Tab/LeaguesBindable.h"

#include "Engine/Services/EventService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

// The cast works on a pointer, so a model of another class gives null instead of an exception.
static const LeaguesModel *LeaguesOf(const IAchievementModel &model) {
    return dynamic_cast<const LeaguesModel *>(&model);
}

int32_t TeamLeaguesTracking::GetCompletionRate(const IAchievementModel &model) const {
    const LeaguesModel *leagues = LeaguesOf(model);
    const auto team = leagues ? leagues->GetMyLeaguesTeam() : nullptr;
    // The rank is a text: "12" gives 12, while a text that isn't a number gives 0, as does a
    // missing team. TrackPastSeason relies on 0 meaning that there is no rank.
    return team ? TryParse<int32_t>(team->Rank()).value_or(0) : 0;
}

std::string TeamLeaguesTracking::GetEventId(const IAchievementModel &model) const {
    return LeaguesOf(model) ? "League" : "";
}

std::optional<std::string> TeamLeaguesTracking::GetSubEventId(const IAchievementModel &model) const {
    const LeaguesModel *leagues = LeaguesOf(model);
    const LeaguesBindable *tab = leagues ? leagues->LeaguesBindable() : nullptr;
    // The name of the tier comes from the tab, so it is known only while the model has one.
    const std::optional<LeaguesBindable::TierInfo> tier =
        tab ? tab->CreateTierInfo(leagues->LeaguesTier()) : std::nullopt;
    // Without a tier the result is an empty text, not nullopt.
    return tier ? tier->tierName : "";
}

std::optional<int32_t> TeamLeaguesTracking::GetCurrentQuantity(const IAchievementModel &model) const {
    const LeaguesModel *leagues = LeaguesOf(model);
    return leagues ? leagues->CurrentSeasonProgress() : 0;
}

int32_t TeamLeaguesTracking::GetPreviousSeasonQuantity(const IAchievementModel &model) const {
    const LeaguesModel *leagues = LeaguesOf(model);
    return leagues ? leagues->PreviousSeasonProgress() : 0;
}

std::map<std::string, std::string> TeamLeaguesTracking::GetData(const IAchievementModel &model) const {
    const LeaguesModel *leagues = LeaguesOf(model);
    if (!leagues)
        return {};
    return {{"group_id", leagues->CurrentSeasonGroupId()},
            {"team_id", leagues->CurrentTeamId()},
            {"season_id", leagues->SeasonId()}};
}

void TeamLeaguesTracking::TrackStart(IAchievementModel &model) {
    AchievementStartEvent event;
    Fill(event, model);
    event.Data = GetData(model);
    Norvex::Services::Event()->Dispatch(event);
}

void TeamLeaguesTracking::TrackPastSeason(const IAchievementModel &model, std::string_view taskId) const {
    // Ranks start at 1, so a team without a readable rank sends no event.
    if (GetCompletionRate(model) < 1)
        return;
    AchievementUpdateEvent event;
    Fill(event, model);
    // Set after Fill, so that the past season's quantity stands in the event whatever Fill has put
    // there.
    event.TaskCurrentQuantity = GetPreviousSeasonQuantity(model);
    event.TaskId = taskId;
    event.Data = GetData(model);
    Norvex::Services::Event()->Dispatch(event);
}

void TeamLeaguesTracking::TrackEndSeasonProgress(const IAchievementModel &model) const {
    TrackPastSeason(model, GetEndTaskId);
}

void TeamLeaguesTracking::TrackMotionProgress(const IAchievementModel &model, int32_t motion) const {
    TrackPastSeason(model, motion == -1 ? GetDemotedTaskId : motion == 1 ? GetPromotedTaskId : GetMaintainTaskId);
}

void TeamLeaguesTracking::Describe(TypeDescription<TeamLeaguesTracking> type) { type.Base<BaseAchievementTracking>(); }
DESCRIBED_TYPE(TeamLeaguesTracking, "Tarrowby.TeamLeaguesTracking")

}
