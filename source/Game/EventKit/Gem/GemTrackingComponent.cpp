/*
 * Reports the start and the progress of a user event to analytics by building a record from the
 * model and dispatching it through the event service. A model that is no IGemModel yields no
 * record, so nothing is sent. Progress is sent only when it differs from the last update, which
 * the component keeps; the hook for completed tiers runs after each dispatch. The records are
 * filled through overridable getters, so a subclass can change one value without rebuilding the
 * rest.
 */
#include "Game/EventKit/Gem/GemTrackingComponent.h"

#include "Game/EventKit/Gem/LegacyGemModel.h"

#include "Engine/Services/EventService.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

void GemTrackingComponent::TrackStart(IEventModel &model) {
    if (std::optional<GemStartEvent> event = GetPooledEventStartEvent(model))
        Services::Event()->Dispatch(*event);
}

void GemTrackingComponent::TrackProgress(IEventModel &model) {
    std::optional<GemUpdateEvent> event = GetPooledUpdateEvent(model);
    // While lastUpdateEvt is empty there is nothing to compare with, so the first update, or the
    // first after a reset, goes out.
    if (!event || (lastUpdateEvt && lastUpdateEvt->HasSameData(*event)))
        return;
    // Noted before the dispatch, so progress with the same data that is tracked during it is
    // dropped.
    lastUpdateEvt = event;
    Services::Event()->Dispatch(*event);
    TryDispatchPreviousTierCompleted(model);
}

std::optional<GemStartEvent> GemTrackingComponent::GetPooledEventStartEvent(IEventModel &model) const {
    if (!dynamic_cast<IGemModel *>(&model))
        return std::nullopt;
    GemStartEvent event;
    event.EventId = GetEventId(model);
    event.SubEventId = GetSubEventId(model);
    event.TaskRequiredQuantity = GetRequiredQuantity(model);
    event.StartDate = GetStartDate(model);
    event.EndDate = GetEndDate(model);
    event.Data = GetStartData(model);
    return event;
}

std::optional<GemUpdateEvent> GemTrackingComponent::GetPooledUpdateEvent(IEventModel &model) const {
    if (!dynamic_cast<IGemModel *>(&model))
        return std::nullopt;
    GemUpdateEvent event;
    event.EventId = GetEventId(model);
    event.SubEventId = GetSubEventId(model);
    event.CompletionRate = GetCompletionRate(model);
    event.TaskRequiredQuantity = GetRequiredQuantity(model);
    event.TaskCurrentQuantity = GetCurrentQuantity(model);
    event.StartDate = GetStartDate(model);
    event.EndDate = GetEndDate(model);
    event.ScoreType = GetScoreType(model);
    event.RoundsSinceStart = GetRoundsSinceStart(model);
    event.Data = GetData(model);
    return event;
}

std::string GemTrackingComponent::GetSubEventId(IEventModel &model) const {
    // An event "abc" that began on 24 December 2026 gives "abc_2026-12-24". Without a start date
    // the result is "abc_".
    return GetEventId(model) + "_" + GetStartDate(model);
}

int32_t GemTrackingComponent::GetRoundsSinceStart(IEventModel &model) const {
    // Only a LegacyGemModel supplies a count here; other models report 0.
    const auto *legacy = dynamic_cast<const LegacyGemModel *>(&model);
    return legacy ? legacy->RoundsSinceStart() : 0;
}

// The member pointer chooses between StartsAt and EndsAt, so both dates share the same checks and
// format. A model of another kind and a time that isn't set both give an empty text.
static std::string DayOf(IEventModel &model, Kelvane::GemSdk::GemTime Kelvane::GemSdk::GemUserEvent::*time) {
    const auto *gem = dynamic_cast<const IGemModel *>(&model);
    const std::optional<DateTime> found = gem ? (*gem->GemUserEvent()).*time : std::nullopt;
    return found ? ToText(*found, "yyyy-MM-dd") : "";
}
std::string GemTrackingComponent::GetStartDate(IEventModel &model) const {
    return DayOf(model, &Kelvane::GemSdk::GemUserEvent::StartsAt);
}
std::string GemTrackingComponent::GetEndDate(IEventModel &model) const {
    return DayOf(model, &Kelvane::GemSdk::GemUserEvent::EndsAt);
}

void GemTrackingComponent::Describe(TypeDescription<GemTrackingComponent> type) { type.Base<BaseEventTracking>(); }

}
