/*
 * Builds the tracking records for the start and the progress of the event and sends them through
 * the event service. Both kinds share the fields filled by MakeRecord, in which progress means
 * elapsed time, not points; TrackProgress adds the score and the details from GetData. The values
 * are read from the model during the call, so a new rank or score has to be in the model before
 * TrackProgress runs. Models of another type are ignored.
 */
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemTracking.h"

#include "Game/EventKit/Coordinators/MultiplierWinStreakProgressCoordinator.h"
#include "Game/EventKit/Leaderboards/LeaderboardsServiceUtil.h"
#include "Game/Events/PvpTrackingEvents.h"
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemEliminationComponent.h"
#include "Game/LiveEvents/LastBaker/BattleLeaderboardGemModel.h"

#include "Engine/LiveEvents/EventLayers.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

// --- Progress of the event ---

static std::string TeamIdOf(const BattleLeaderboardGemModel &model) {
    // Holds the EventId of the leaderboard's run, or an empty text while there is no valid run.
    return LeaderboardsServiceUtil::IsValid(model.LeaderboardEvent()) ? model.LeaderboardEvent().EventId : "";
}

// The event reports its elapsed time as progress, so what it requires is its whole duration, in seconds.
static int32_t RequiredQuantityOf(const BattleLeaderboardGemModel &model) {
    // Each part of the definition may be absent; the duration then counts as 0, and so does the
    // completion rate.
    const auto &definition = model.GemUserEvent()->Event;
    return definition && definition->Timing && definition->Timing->Duration
               ? int32_t(definition->Timing->Duration->TotalSeconds())
               : 0;
}

static int32_t CurrentQuantityOf(const BattleLeaderboardGemModel &model) {
    const auto &event = *model.GemUserEvent();
    // The planned start takes precedence over the time at which the event was started for the
    // player. With neither, no time has elapsed.
    const std::optional<DateTime> start = event.StartsAt ? event.StartsAt : event.StartedAt;
    const int64_t seconds = start ? (ServersTime::Now().UnixMilliseconds() - start->UnixMilliseconds()) / 1000 : 0;
    // Capped before the conversion to 32 bits, so a long-finished event reports its full duration:
    // of 1000 seconds, 250.9 elapsed seconds give 250, and 1200 give 1000.
    return int32_t(std::min<int64_t>(seconds, RequiredQuantityOf(model)));
}

static int32_t CompletionRateOf(const BattleLeaderboardGemModel &model) {
    const int32_t required = RequiredQuantityOf(model);
    // Divides as double, since whole numbers would give 0 until the end. The result is cut, not
    // rounded: 259 of 1000 seconds give 25. Without a duration the division is skipped.
    return required > 0 ? int32_t(double(CurrentQuantityOf(model)) / required * 100) : 0;
}

static std::string DayOf(const std::optional<DateTime> &time) { return time ? ToText(*time, "yyyy-MM-dd") : ""; }

std::string BattleLeaderboardGemTracking::GetEventDay(const IBattleLeaderboardGemModel &model) const {
    // The current step may lie past the last one, and the cap then keeps the text in range: step 5
    // with a last step of 4 gives "4/4".
    return Format("{0}/{1}", std::min(model.CurrentStep(), model.LastStep()), model.LastStep());
}

// Makes a record with the values that both kinds of records have in common.
template <typename Event>
static Event MakeRecord(const BattleLeaderboardGemModel &model, std::string eventDay) {
    const auto &event = *model.GemUserEvent();
    Event record;
    record.EventId = event.Id;
    record.SubEventId = std::move(eventDay);
    record.TeamId = TeamIdOf(model);
    record.TaskRequiredQuantity = RequiredQuantityOf(model);
    record.CompletionRate = CompletionRateOf(model);
    record.StartDate = DayOf(event.StartsAt ? event.StartsAt : event.StartedAt);
    record.EndDate = DayOf(event.EndsAt);
    return record;
}

void BattleLeaderboardGemTracking::TrackStart(IEventModel &model) {
    // Unlike TrackProgress, this has no minimum for the completion rate, which is normally still 0
    // at the start.
    if (const auto *battle = dynamic_cast<const BattleLeaderboardGemModel *>(&model))
        Services::Event()->Dispatch(MakeRecord<GemPvpStartEvent>(*battle, GetEventDay(*battle)));
}

void BattleLeaderboardGemTracking::TrackProgress(IEventModel &model, int32_t scoreGain, std::string_view action) {
    auto *battle = dynamic_cast<BattleLeaderboardGemModel *>(&model);
    // Sends nothing during the first percent of the event, so with a duration of 1000 seconds a
    // call after 9 seconds is dropped. An event without a duration has the rate 0 and thus sends
    // no progress at all.
    if (!battle || CompletionRateOf(*battle) < 1)
        return;
    auto record = MakeRecord<GemPvpUpdateEvent>(*battle, GetEventDay(*battle));
    const IStandardizedEventLayer *layer = IStandardizedEventLayer::GetLayerFromModel(battle);
    record.Score = int32_t(battle->LastObservedScore());
    record.TaskCurrentQuantity = CurrentQuantityOf(*battle);
    record.Category = pvpEventCategory;
    // The event may have no standardized layer, and then a fixed text takes the place of the
    // state.
    record.State = layer ? NameOf(layer->CurrentState()) : "not_standardized";
    record.Data = GetData(*battle, scoreGain, action);
    Services::Event()->Dispatch(record);
}

// --- The player's rank and score ---

static std::string_view ZoneOf(const BattleLeaderboardGemModel &model) {
    const auto *elimination = model.GetComponent<BattleLeaderboardGemEliminationComponent>();
    int32_t delta = 0;
    // IsAtRiskOfElimination needs a variable for its delta, which isn't used here. Without an
    // elimination component the player counts as being in the promotion zone.
    const bool isAtRisk = elimination && elimination->IsAtRiskOfElimination(delta);
    return isAtRisk ? BattleLeaderboardGemTracking::ELIMINATION : BattleLeaderboardGemTracking::PROMOTION;
}

Dictionary BattleLeaderboardGemTracking::GetData(const BattleLeaderboardGemModel &model, int32_t scoreGain,
                                                 std::string_view action) {
    const Dictionary data;
    // The rank is sent as it is stored, counted from 0 and -1 while unknown, not as the ordinal
    // that players see.
    data.Set(LEADERBOARD_RANK, model.LastObservedRank());
    data.Set(POINTS_COLLECTED, ToText(scoreGain));
    data.Set(ACTION, action);
    // Gives these keys an empty text first, so that they are present even if there is no
    // coordinator or no threshold.
    for (const std::string_view key : {MULTIPLIER_TIER, MULTIPLIER_VALUE, CURRENT_WINS, CURRENT_WIN_STREAK,
                                       TIER_REQUIREMENT, NEXT_ELIMINATION_DATETIME, NEXT_ELIMINATION_RANK_THRESHOLD})
        data.Set(key, "");
    data.Set(BATTLE_LEADERBOARD_ZONE, ZoneOf(model));

    if (const MultiplierWinStreakProgressCoordinator *coordinator = model.Coordinator()) {
        data.Set(MULTIPLIER_TIER, coordinator->GetMultiplierTier().value_or(""));
        data.Set(MULTIPLIER_VALUE, coordinator->GetMultiplierValue());
        data.Set(CURRENT_WINS, coordinator->GetCurrentWins().value_or(""));
        data.Set(CURRENT_WIN_STREAK, coordinator->GetCurrentWinStreakString());
        data.Set(TIER_REQUIREMENT, coordinator->GetTierRequirement().value_or(""));
    }

    const int64_t stepTimeLeft = model.CurrentStepTimeLeft();
    // The time left is in milliseconds, as it is added to the server's time: 1500 left at 10000
    // gives 11500. Once less than 1 is left, the end of the whole event is sent instead.
    const Kelvane::GemSdk::GemTime stepEnd =
        stepTimeLeft < 1 ? model.GemUserEvent()->EndsAt
                         : Kelvane::GemSdk::GemTime(
                               DateTime::FromUnixMilliseconds(ServersTime::Now().UnixMilliseconds() + stepTimeLeft));
    data.Set(NEXT_ELIMINATION_DATETIME, stepEnd.ToValue());

    const auto *elimination = model.GetComponent<BattleLeaderboardGemEliminationComponent>();
    int32_t threshold = 0;
    // The threshold is set only if there is one. Otherwise the empty text stays, as a 0 would look
    // like a real rank.
    if (elimination && elimination->TryGetCurrentEliminationThresholdRank(threshold))
        data.Set(NEXT_ELIMINATION_RANK_THRESHOLD, threshold);
    return data;
}

Dictionary BattleLeaderboardGemTracking::GetTrackingDataSummary(IEventModel *model) const {
    const auto *battle = dynamic_cast<const BattleLeaderboardGemModel *>(model);
    // A null model fails the cast too. A player without a submitted score gets a null dictionary,
    // not an empty one.
    if (!battle || !battle->SubmittedScore())
        return nullptr;
    return {{BATTLE_LEADERBOARD_ZONE, ZoneOf(*battle)}, {"battle_leaderboard_event_day", GetEventDay(*battle)}};
}

void BattleLeaderboardGemTracking::Describe(TypeDescription<BattleLeaderboardGemTracking> type) {
    type.Base<DataAsset>();
}
DESCRIBED_TYPE(BattleLeaderboardGemTracking, "Tarrowby.BattleLeaderboardGemTracking")

}
