/*
 * Turns a pass's progress into analytics events for each tier and reward track. TrackStart
 * announces the opening tiers; TrackProgress then compares the tier before a win with the tier
 * after it and reports the steps between them. Both go through TellForEachTrack, which calls the
 * chosen teller once for each track, and the teller dispatches the event. lastProgressTracked
 * keeps the same progress from being reported twice in a row.
 */
#include "Game/LiveEvents/IslandPass/BattlePassQuestTracking.h"

#include "Game/LiveEvents/IslandPass/BattlePassMainQuestModel.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

using Teller = void (*)(const std::string &eventId, const std::string &trackId, int32_t tier, int32_t current,
                        int32_t required, const std::string &trackType);

// A tier that requires nothing counts as 100, which also avoids dividing by zero. The fraction is
// cut off, not rounded: 1 of 150 gives 0, so TierTrackProgress stays silent until 2 of 150.
static int32_t CompletionRate(int32_t current, int32_t required) {
    return required < 1 ? 100 : int32_t(float(current) / float(required) * 100);
}
template <typename Event>
static void Tell(const std::string &eventId, const std::string &trackId, int32_t tier, int32_t current,
                 int32_t required, const std::string &trackType) {
    Event event;
    event.EventId = eventId;
    event.SubEventId = Format("{0}_{1}_{2}", trackId, trackType, tier);
    event.TaskCurrentQuantity = current;
    event.TaskRequiredQuantity = required;
    event.CompletionRate = CompletionRate(current, required);
    Services::Event()->Dispatch(event);
}
void BattlePassQuestTracking::TierTrackStart(const std::string &eventId, const std::string &trackId, int32_t tier,
                                             int32_t current, int32_t required, const std::string &trackType) {
    Tell<QuestStartEvent>(eventId, trackId, tier, current, required, trackType);
}
void BattlePassQuestTracking::TierTrackProgress(const std::string &eventId, const std::string &trackId, int32_t tier,
                                                int32_t current, int32_t required, const std::string &trackType) {
    if (CompletionRate(current, required) >= 1)
        Tell<QuestUpdateEvent>(eventId, trackId, tier, current, required, trackType);
}

static void TellForEachTrack(const BattlePassMainQuestModel &pass, Teller teller, int32_t tier, int32_t current,
                             int32_t required) {
    const int32_t count = int32_t(pass.RewardTrackId().Count());
    for (int32_t track = 0; track < count; ++track)
        teller(pass.Id(), pass.GetRewardTrackId(track), tier, current, required, pass.AnalyticsTrackType());
}

void BattlePassQuestTracking::StartTrackingTier(const BattlePassMainQuestModel &pass) const {
    // Tiers up to the one held at zero progress start with nothing required and so with a rate of
    // 100; only the tier after them gets a real goal.
    const auto [first, progress, goal] = pass.GetCurrentTier(0, true);
    for (int32_t tier = 0; tier <= first; ++tier)
        TellForEachTrack(pass, &TierTrackStart, tier, 0, 0);
    TellForEachTrack(pass, &TierTrackStart, first + 1, 0, goal);
}

// With tier 2 before the win and tier 4 after it, the calls are: progress 3 in full, start 4,
// progress 4 in full, start 5, then progress 5 with its present count.
void BattlePassQuestTracking::TrackingTier(const BattlePassMainQuestModel &pass) const {
    const int32_t granted = pass.GrantedSeasonalQuestItems();
    if (granted == 0)
        return;
    const auto [reached, progress, goal] = pass.GetCurrentTier(true);
    const int32_t before = pass.GetTierFromProgress(pass.SafeProgress() - granted, true);
    for (int32_t tier = before; tier < reached; ++tier) {
        const int32_t passed = pass.GetCurrentTier(pass.GetGoalFromTier(tier), true).goal;
        // The start of the first tier passed is told when the tier below it becomes the current
        // one, so it isn't repeated here.
        if (tier > before)
            TellForEachTrack(pass, &TierTrackStart, tier + 1, 0, passed);
        TellForEachTrack(pass, &TierTrackProgress, tier + 1, passed, passed);
    }
    if (before < reached)
        TellForEachTrack(pass, &TierTrackStart, reached + 1, 0, goal);
    TellForEachTrack(pass, &TierTrackProgress, reached + 1, progress, goal);
}

void BattlePassQuestTracking::TrackStart(IEventModel &model) {
    if (const auto *pass = dynamic_cast<const BattlePassMainQuestModel *>(&model))
        StartTrackingTier(*pass);
}
void BattlePassQuestTracking::TrackProgress(IEventModel &model) {
    const auto *pass = dynamic_cast<const BattlePassMainQuestModel *>(&model);
    if (!pass || pass->SafeProgress() == lastProgressTracked)
        return;
    // Stored before TrackingTier runs, so this progress counts as handled even when that returns
    // early because nothing was granted.
    lastProgressTracked = pass->SafeProgress();
    TrackingTier(*pass);
}

void BattlePassQuestTracking::Describe(TypeDescription<BattlePassQuestTracking> type) {
    type.Base<BaseQuestTracking>();
}
DESCRIBED_TYPE(BattlePassQuestTracking, "Tarrowby.BattlePassQuestTracking")

}
