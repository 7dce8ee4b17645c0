/*
 * Turns an event's model into values for analytics. The subclass hooks provide ids and quantities,
 * and GetTrackingDataSummary gathers them with the completion rate into one record.
 */
#include "Game/EventKit/BaseEventTracking.h"

#include "Engine/LiveEvents/EventLayers.h"
#include "Engine/Utilities/Extensions.h"
#include "Foundation/Describe.h"

#include <cmath>

namespace Tarrowby {

using namespace Norvex;

std::string BaseEventTracking::GetStateString(IEventModel &model) const {
    const auto *provider = IPlayerFacingStateProvider::GetPlayerFacingStateProviderFromModel(&model);
    return provider ? NameOf(provider->CurrentState()) : "not_standardized";
}

int32_t BaseEventTracking::GetCompletionRate(IEventModel &model) const {
    const auto *quest = dynamic_cast<const IQuestModel *>(&model);
    // A NaN or infinite progress, such as from a division by zero, can't be converted to an
    // integer, so it is reported as 0.
    const float progress = quest ? quest->Progress() : 0;
    return std::isfinite(progress) ? DataExtension::ToPercent(progress) : 0;
}

Dictionary BaseEventTracking::GetTrackingDataSummary(IEventModel *model) const {
    if (!model)
        return nullptr;
    // The key stays in the record even without a quantity: a null value means unknown, which
    // differs from a known 0.
    const std::optional<int32_t> current = GetCurrentQuantity(*model);
    return {{"event_id", GetEventId(*model)},
            {"sub_event_id", GetSubEventId(*model)},
            {"task_req_qty", GetRequiredQuantity(*model)},
            {"task_current_qty", current ? Value(*current) : Value()},
            {"comp_rate", GetCompletionRate(*model)},
            {"rounds_since_start", GetRoundsSinceStart(*model)}};
}

void AbstractEventTracking::Describe(TypeDescription<AbstractEventTracking> type) { type.Base<DataAsset>(); }
void BaseEventTracking::Describe(TypeDescription<BaseEventTracking> type) { type.Base<AbstractEventTracking>(); }

}
