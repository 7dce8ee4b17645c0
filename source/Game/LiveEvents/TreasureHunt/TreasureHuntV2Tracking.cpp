/*
 * Turns the hunt's model into the values that analytics reports. Each getter receives a general
 * event model and casts it through AsSecondHunt. For a model of another type the getters fall back
 * to neutral values, such as the model's own ID, "EventStart" or 0.
 */
#include "Game/LiveEvents/TreasureHunt/TreasureHuntV2Tracking.h"

#include "Game/LiveEvents/TreasureHunt/TreasureHuntV2GemModel.h"

#include "Foundation/Describe.h"
#include "Foundation/Format.h"

#include <cmath>

namespace Tarrowby {

using namespace Norvex;

// Returns null for another type of model, so callers must check the result.
static const TreasureHuntV2GemModel *AsSecondHunt(const IEventModel &model) {
    return dynamic_cast<const TreasureHuntV2GemModel *>(&model);
}

std::string TreasureHuntV2Tracking::GetEventId(IEventModel &model) const {
    const auto *hunt = AsSecondHunt(model);
    return hunt ? hunt->AnalyticsEventId() : model.Id();
}
std::string TreasureHuntV2Tracking::GetSubEventId(IEventModel &model) const {
    using enum EventTaskState;
    const auto *hunt = AsSecondHunt(model);
    const EventTaskState state = hunt ? hunt->TaskState() : Invalid;
    // The hunt can't be null in the first branch, since a missing hunt gives Invalid. Task 3 with
    // chest 2 gives "Task3_Chest2".
    return state == InProgress || state == Won || state == Lost
               ? Format("Task{0}_Chest{1}", hunt->DisplayTaskNumber(), hunt->DisplayChestNumber())
               : "EventStart";
}
// A percentage: 2 of 3 levels give 67. A goal of 0 gives 0 instead of a division by zero.
int32_t TreasureHuntV2Tracking::GetCompletionRate(IEventModel &model) const {
    const auto *hunt = AsSecondHunt(model);
    // Rounds ties to the even number.
    return hunt && hunt->Goal() != 0 ? int32_t(std::lrint(float(hunt->Score()) / float(hunt->Goal()) * 100)) : 0;
}
std::optional<int32_t> TreasureHuntV2Tracking::GetCurrentQuantity(IEventModel &model) const {
    const auto *hunt = AsSecondHunt(model);
    return hunt ? hunt->Score() : 0;
}
int32_t TreasureHuntV2Tracking::GetRequiredQuantity(IEventModel &model) const {
    const auto *hunt = AsSecondHunt(model);
    return hunt ? hunt->Goal() : 0;
}
std::optional<TreasureHuntV2Tracking::Details> TreasureHuntV2Tracking::GetData(IEventModel &model) const {
    const auto *hunt = AsSecondHunt(model);
    if (!hunt)
        return std::nullopt;
    // Converts milliseconds to seconds, so 90,000 is reported as "90".
    return Details{{"th_timer_remaining", ToText(hunt->GoalWindowTimeLeft() / 1000)}};
}

void TreasureHuntV2Tracking::Describe(TypeDescription<TreasureHuntV2Tracking> type) {
    type.Base<GemTrackingComponent>();
}
DESCRIBED_TYPE(TreasureHuntV2Tracking, "Tarrowby.TreasureHuntV2Tracking")

}
