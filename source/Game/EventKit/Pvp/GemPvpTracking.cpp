/*
 * Builds analytics events about contests and dispatches them through the event service. A Track
 * method first works out how much of the event's time has gone, then MakeGemPvpEvent fills the
 * common fields, and a leaderboard or airship helper adds the ids. Leaderboard progress takes its
 * Data from the virtual GetData, which is how the subclasses differ; leaderboard starts get no
 * Data, while airship reports have it in both cases. Score and ranking are looked up through the
 * model's IGemPvpContest, and a missing one gives empty, zero or -1 values. The model must already
 * have its user event.
 */
#include "Game/EventKit/Pvp/GemPvpTracking.h"

#include "Game/EventKit/Coordinators/MultiplierWinStreakProgressCoordinator.h"
#include "Game/EventKit/Pvp/GemPvpRanking.h"
#include "Game/Events/PvpTrackingEvents.h"

#include "Engine/LiveEvents/EventLayers.h"
#include "Engine/LiveEvents/ITimeboxService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

#include <set>

namespace Tarrowby {

using namespace Norvex;
using Kelvane::GemSdk::GemTime;
using Kelvane::GemSdk::GemUserEvent;
using Kelvane::GemSdk::GemUserEventPvp;

// --- Common tracking data ---

namespace {

// The seconds that an event takes in all, and those that have passed.
struct GemPvpCourse {
    int32_t required = 0;
    int32_t current = 0;

    // Cuts off the fraction: 1799 of 3600 seconds gives 49, and 35 of 3600 gives 0, which
    // TrackProgress does not report. An unknown length of 0 also gives 0 and avoids a division by
    // zero.
    int32_t Percent() const { return required > 0 ? int32_t(float(current) / float(required) * 100) : 0; }
};

// Fills in the fields that GemPvpStartEvent and GemPvpUpdateEvent both have, though they have no common base.
template <typename Event>
Event MakeGemPvpEvent(AbstractGemModel &model, const GemPvpCourse &course, int32_t score) {
    Event event;
    const auto &pvp = model.GemUserEvent()->Pvp;
    event.TeamId = pvp ? pvp->GroupId : "";
    event.Score = score;
    event.TaskRequiredQuantity = course.required;
    event.CompletionRate = course.Percent();
    if constexpr (std::same_as<Event, GemPvpUpdateEvent>) {
        event.TaskCurrentQuantity = course.current;
        event.RoundsSinceStart = model.RoundsSinceStart();
        event.Category = "pvp";
        // Reading the state is not passive: a GemPvpStandardizedEventLayer recalculates it and may
        // announce a change while the report is being built.
        const auto *layer = IPlayerFacingStateProvider::GetPlayerFacingStateProviderFromModel(&model);
        event.State = layer ? NameOf(layer->CurrentState()) : "not_standardized";
    }
    return event;
}

int32_t SecondsBetween(const DateTime &from, const DateTime &to) {
    return int32_t(to.UnixSeconds() - from.UnixSeconds());
}
std::string DayOfGemPvp(const GemTime &time) { return time ? ToText(*time, "yyyy-MM-dd") : ""; }

// nullopt if the player has no score.
std::optional<int32_t> GemPvpScoreOf(AbstractGemModel &model) {
    // A score needs the contest, a non-empty id and an entry under that id. A missing entry is
    // kept apart from a score of 0, so that each caller can choose its own fallback.
    const auto *contest = model.Find<IGemPvpContest>();
    const std::string id = contest ? contest->ProgressCoordinatorId() : "";
    const auto &scores = model.GemUserEvent()->Scores;
    const int32_t *score = scores && !id.empty() ? scores->Find(id) : nullptr;
    return score ? std::optional(*score) : std::nullopt;
}

const GemPvpRanking *GemPvpRankingOf(AbstractGemModel &model) {
    const auto *contest = model.Find<IGemPvpContest>();
    return contest ? contest->Ranking() : nullptr;
}

// The member pointer picks rank or score, so one function serves both. Without a row for the local
// player the result is an empty Value, not "0".
Value LocalStandingOf(const GemPvpRanking &ranking, int32_t GemPvpRanking::Standing::*what) {
    const GemPvpRanking::Member *own = ranking.LocalMember();
    return own ? Value(ToText(own->current.*what)) : Value();
}

}

// --- Leaderboards ---

static GemPvpCourse CourseByTime(const AbstractGemModel &model) {
    const GemUserEvent &event = *model.GemUserEvent();
    GemPvpCourse course;
    // Without a duration, required stays 0, the rate is 0 and TrackProgress sends no update.
    if (event.Event && event.Event->Timing && event.Event->Timing->Duration)
        course.required = int32_t(event.Event->Timing->Duration->TotalSeconds());
    // Counts from StartsAt, or from StartedAt if that is missing. The cap keeps the rate at 100 or
    // less: 9000 seconds into a 7200-second event count as 7200.
    if (const GemTime &start = event.StartsAt ? event.StartsAt : event.StartedAt)
        course.current = std::min(SecondsBetween(*start, ServersTime::Now()), course.required);
    return course;
}

template <typename Event>
static Event MakeLeaderboardEvent(AbstractGemModel &model, int32_t score) {
    const GemUserEvent &userEvent = *model.GemUserEvent();
    Event event = MakeGemPvpEvent<Event>(model, CourseByTime(model), score);
    event.EventId = userEvent.Id;
    event.StartDate = DayOfGemPvp(userEvent.StartsAt ? userEvent.StartsAt : userEvent.StartedAt);
    event.EndDate = DayOfGemPvp(userEvent.EndsAt);
    return event;
}

void LeaderboardEventGemPvpTracking::TrackStart(AbstractGemModel &model, int32_t activatedScore) const {
    auto start = MakeLeaderboardEvent<GemPvpStartEvent>(model, activatedScore);
    Services::Event()->Dispatch(start);
}

void LeaderboardEventGemPvpTracking::TrackProgress(AbstractGemModel &model, int32_t scoreDelta,
                                                   std::string_view actionContext) const {
    auto update = MakeLeaderboardEvent<GemPvpUpdateEvent>(model, GemPvpScoreOf(model).value_or(0));
    // The rate is a whole percent, so for an event of 7200 seconds the first 71 seconds are not
    // reported. Leaving here also spares the work of GetData.
    if (update.CompletionRate < 1)
        return;
    update.Data = GetData(model, scoreDelta, actionContext);
    Services::Event()->Dispatch(update);
}

Dictionary LeaderboardEventGemPvpTracking::GetData(AbstractGemModel &model, int32_t scoreDelta,
                                                   std::string_view actionContext) const {
    // Every key is set from the beginning, so a report without a group or ranking has the same
    // keys, with empty texts.
    Dictionary data{{"leaderboard_rank", ""},
                    {"groupID", ""},
                    {"bucketID", ""},
                    {"points_collected", ToText(scoreDelta)},
                    {"first_win_multiplier", ""},
                    {"action", actionContext}};
    const auto &pvp = model.GemUserEvent()->Pvp;
    const GemPvpRanking *ranking = GemPvpRankingOf(model);
    if (!pvp || !ranking)
        return data;
    const auto &contest = *model.Find<IGemPvpContest>();
    // Each of these two actions asks its own function; any other, such as "round_end", gives "0".
    const bool isActive = (actionContext == "round_start" && contest.AnalyticsPrerequisiteFirstWinMultiplierActive()) ||
                          (actionContext == "score_update" && contest.AnalyticsFirstWinMultiplierActive());
    data.Set("leaderboard_rank", LocalStandingOf(*ranking, &GemPvpRanking::Standing::rank));
    data.Set("groupID", pvp->GroupId);
    data.Set("bucketID", pvp->BucketId);
    data.Set("first_win_multiplier", isActive ? "1" : "0");
    return data;
}

Dictionary LeaderboardMultiplierGemPvpTracking::GetData(AbstractGemModel &model, int32_t scoreDelta,
                                                        std::string_view actionContext) const {
    // The base's fields come first and the streak's are added. Without a streak coordinator the
    // added keys are absent, not empty.
    Dictionary data = LeaderboardEventGemPvpTracking::GetData(model, scoreDelta, actionContext);
    const auto *contest = model.Find<IGemPvpContest>();
    const auto *streak = dynamic_cast<const MultiplierWinStreakProgressCoordinator *>(
        contest ? contest->ProgressCoordinator() : nullptr);
    if (!streak)
        return data;
    const auto set = [&data](std::string_view name, const std::optional<std::string> &text) {
        data.Set(name, text ? Value(*text) : Value());
    };
    set("multiplier_tier", streak->GetMultiplierTier());
    set("multiplier_value", streak->GetMultiplierValue());
    set("current_wins", streak->GetCurrentWins());
    set("tier_requirement", streak->GetTierRequirement());
    set("current_win_streak", streak->GetCurrentWinStreakString());
    return data;
}

// GetData returns this summary too, so this tracker's progress reports have the rclb_ keys instead
// of the base's groupID, bucketID and others. The model must be both a cake contest and a gem
// model to give a summary.
Dictionary RainbowCakeLeaderboardGemPvpTracking::GetTrackingDataSummary(IEventModel *model) const {
    const auto *cakes = dynamic_cast<const IRainbowCakeContest *>(model);
    auto *gem = dynamic_cast<AbstractGemModel *>(model);
    if (!cakes || !gem)
        return nullptr;
    const std::optional<RewardModel> lent = cakes->StartReward();
    const auto timebox = lent ? ServiceRef<ITimeboxService>()->GetEvent(lent->Key) : nullptr;
    const GemPvpRanking *ranking = GemPvpRankingOf(*gem);
    const GemPvpRanking::Member *own = ranking ? ranking->LocalMember() : nullptr;
    // A rank of -1 means that the player has no row. The score is taken from the user event, then
    // from the ranking's row, then 0: with no entry and a row of 120 it is 120.
    return {{"rclb_pgb_type", lent ? Value(lent->Key) : Value()},
            {"rclb_pgb_timeleft", timebox ? int32_t(timebox->TimeLeft()) : 0},
            {"rclb_rank", own ? own->current.rank : -1},
            {"rclb_point_cumulative", GemPvpScoreOf(*gem).value_or(own ? own->current.score : 0)},
            {"rclb_timeleft", gem->TimeLeft()},
            {"rclb_round", cakes->RoundsPlayed()},
            {"rclb_win", cakes->RoundsWon()},
            {"rclb_src_round", cakes->SrcRoundsPlayed()},
            {"rclb_src_win", cakes->SrcRoundsWon()}};
}

// --- Airships ---

// Returns the place and score of each player in the group, such as
// "pos_1_progress_50,pos_1_progress_50,pos_2_progress_40". Equal scores share a place.
static std::string GroupOfAirships(AbstractGemModel &model, const GemPvpRanking &ranking) {
    // Each score is held once, the highest first, so its index plus 1 is the place: 80, 80, 60 and
    // 10 become {80, 60, 10}, and 10 gets place 3, not 4.
    std::set<int32_t, std::greater<>> scores;
    for (const GemPvpRanking::Member &member : ranking.Members())
        scores.insert(member.current.score);
    // The caller has checked Pvp and got the ranking from the contest, so neither is null here.
    const std::string scoreId = model.Find<IGemPvpContest>()->ProgressCoordinatorId();
    std::string info;
    const auto *group = model.GemUserEvent()->Pvp->GetUserGroup();
    if (!group)
        return info;
    for (const auto &[id, user] : group->Users) {
        const int32_t *score = user.Scores ? user.Scores->Find(scoreId) : nullptr;
        if (!score)
            continue;
        // Places come from the ranking but scores from the group. A score that the ranking lacks
        // gets place 0: 45 against {50, 40} is written as pos_0_progress_45.
        const auto place = scores.find(*score);
        const auto position = place == scores.end() ? 0 : std::distance(scores.begin(), place) + 1;
        info += (info.empty() ? "" : ",") + Format("pos_{0}_progress_{1}", int32_t(position), *score);
    }
    return info;
}

template <typename Event>
static Event MakeAirshipEvent(AbstractGemModel &model) {
    const GemUserEvent &userEvent = *model.GemUserEvent();
    GemPvpCourse course;
    // Unlike CourseByTime, this counts from StartedAt to EndsAt and has no cap, so 5400 seconds
    // after the start of a 3600-second event the rate is 150. Without EndsAt it is 0.
    if (userEvent.StartedAt)
        course.current = SecondsBetween(*userEvent.StartedAt, ServersTime::Now());
    if (userEvent.StartedAt && userEvent.EndsAt)
        course.required = SecondsBetween(*userEvent.StartedAt, *userEvent.EndsAt);
    Event event = MakeGemPvpEvent<Event>(model, course, GemPvpScoreOf(model).value_or(0));
    event.EventId = "AirshipChaseGemPvp";
    event.SubEventId = userEvent.Id;

    Dictionary data{
        {"groupID", ""}, {"bucketID", ""}, {"leaderboard_rank", ""}, {"leaderboard_score", ""}, {"group_info", ""}};
    if (userEvent.Pvp) {
        data.Set("groupID", userEvent.Pvp->GroupId);
        data.Set("bucketID", userEvent.Pvp->BucketId);
        if (const GemPvpRanking *ranking = GemPvpRankingOf(model)) {
            data.Set("leaderboard_rank", LocalStandingOf(*ranking, &GemPvpRanking::Standing::rank));
            data.Set("leaderboard_score", LocalStandingOf(*ranking, &GemPvpRanking::Standing::score));
            data.Set("group_info", GroupOfAirships(model, *ranking));
        }
    }
    event.Data = data;
    return event;
}

void AirshipChaseGemPvpTracking::TrackStart(AbstractGemModel &model) const {
    auto start = MakeAirshipEvent<GemPvpStartEvent>(model);
    Services::Event()->Dispatch(start);
}

void AirshipChaseGemPvpTracking::TrackProgress(AbstractGemModel &model) const {
    // The event is built whole before the check, since the rate is one of its fields.
    if (auto update = MakeAirshipEvent<GemPvpUpdateEvent>(model); update.CompletionRate >= 1)
        Services::Event()->Dispatch(update);
}

void LeaderboardEventGemPvpTracking::Describe(TypeDescription<LeaderboardEventGemPvpTracking> type) {
    type.Base<DataAsset>();
}
void LeaderboardMultiplierGemPvpTracking::Describe(TypeDescription<LeaderboardMultiplierGemPvpTracking> type) {
    type.Base<LeaderboardEventGemPvpTracking>();
}
void RainbowCakeLeaderboardGemPvpTracking::Describe(TypeDescription<RainbowCakeLeaderboardGemPvpTracking> type) {
    type.Base<LeaderboardEventGemPvpTracking>();
}
void AirshipChaseGemPvpTracking::Describe(TypeDescription<AirshipChaseGemPvpTracking> type) { type.Base<DataAsset>(); }
DESCRIBED_TYPE(LeaderboardEventGemPvpTracking, "Tarrowby.LeaderboardEventGemPvpTracking")
DESCRIBED_TYPE(LeaderboardMultiplierGemPvpTracking, "Tarrowby.LeaderboardMultiplierGemPvpTracking")
DESCRIBED_TYPE(RainbowCakeLeaderboardGemPvpTracking, "Tarrowby.RainbowCakeLeaderboardGemPvpTracking")
DESCRIBED_TYPE(AirshipChaseGemPvpTracking, "Tarrowby.AirshipChaseGemPvpTracking")

}
