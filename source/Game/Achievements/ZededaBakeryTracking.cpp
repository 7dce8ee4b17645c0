/*
 * Builds an AchievementUpdateEvent from a map of text entries, for a customer or for a recipe, and
 * dispatches it through the event service. Each entry that has a field of its own is taken out of
 * the caller's map as it is read. The remainder becomes the event's Data, so that copy has to come
 * after the last read.
 */
#include "Game/Achievements/ZededaBakeryTracking.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Conversion.h"
#include "Foundation/Describe.h"

#include <cmath>

namespace Tarrowby {

// Removes the entry from the data, and returns its text; empty if it is missing.
static std::string TakeEntry(ZededaBakeryTracking::TrackingData &data, const char *key) {
    // The extracted node owns the entry, so its text can be moved out. An empty node has no mapped
    // value, hence the test.
    auto entry = data.extract(key);
    return entry ? std::move(entry.mapped()) : std::string();
}
static int32_t TakeQuantity(ZededaBakeryTracking::TrackingData &data, const char *key) {
    return Convert<int32_t>(Value(TakeEntry(data, key)));
}

void ZededaBakeryTracking::TrackCustomerProgress(const IAchievementModel &model, TrackingData &data) const {
    AchievementUpdateEvent event;
    event.EventId = model.Id();
    event.TaskId = TakeEntry(data, CUSTOMER_ID);
    event.SubEventId = TakeEntry(data, QUEUE_ID);
    event.TaskRequiredQuantity = TakeQuantity(data, TASK_REQUIRED_QUANTITY);
    event.TaskCurrentQuantity = TakeQuantity(data, TASK_CURRENT_QUANTITY);
    // The zero case avoids 0/0, whose NaN has no defined conversion to an integer. By default,
    // halves round to even: 1 of 8 is 12.5 and gives 12, 3 of 8 is 37.5 and gives 38.
    event.CompletionRate =
        *event.TaskRequiredQuantity == 0
            ? 0
            : int32_t(std::nearbyint(float(*event.TaskCurrentQuantity) / float(*event.TaskRequiredQuantity) * 100));
    event.Data = data;
    Norvex::Services::Event()->Dispatch(event);
}

void ZededaBakeryTracking::TrackRecipeProgress(const IAchievementModel &model, TrackingData &data) const {
    AchievementUpdateEvent event;
    event.EventId = model.Id();
    event.TaskId = TakeEntry(data, TASK_RECIPE_PROGRESS);
    event.SubEventId = TakeEntry(data, QUEUE_ID);
    event.TaskCurrentQuantity = TakeQuantity(data, TASK_CURRENT_QUANTITY);
    // No required quantity is read for a recipe, so there is nothing to compute a rate from.
    event.CompletionRate = std::nullopt;
    event.Data = data;
    Norvex::Services::Event()->Dispatch(event);
}

void ZededaBakeryTracking::Describe(TypeDescription<ZededaBakeryTracking> type) {
    type.Base<BaseAchievementTracking>();
}
DESCRIBED_TYPE(ZededaBakeryTracking, "Tarrowby.ZededaBakeryTracking")

}
