#include "Game/EventKit/Gem/ConfiguredGemModel.h"

#include "Game/Player/Stats.h"
#include "Game/Player/User.h"
#include "Game/UI/Templates/UITemplateComponent.h"

#include "Engine/Services/AsyncService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

void ConfiguredGemModel::Initialize(UserEvent userEvent) {
    BaseGemModel::Initialize(std::move(userEvent));
    featureServiceHelper = GetComponent<FeatureServiceHelper>();
}

Dictionary ConfiguredGemModel::ConfigTree() const {
    return GemUserEvent()->Event ? GemUserEvent()->Event->Data : nullptr;
}

void ConfiguredGemModel::SetStateData(std::string_view name, const Value &value) {
    if (!stateDataPayload)
        stateDataPayload = ObjectDataWrapper(GemUserEvent()->Data);
    // The servers know the members of enumerations by their numbers. What is written is the event's alone.
    stateDataPayload->SetData(name, value.Kind() == ValueKind::Enum ? Value(value.EnumNumber()) : value.Clone());
    ScheduleFlush();
}

void ConfiguredGemModel::FlushAtEndOfFrame(Action flush) {
    if (flushPayloadAtEndOfFrame.IsOver())
        flushPayloadAtEndOfFrame = Services::Async()->AtEndOfFrame(std::move(flush));
}

void ConfiguredGemModel::Dispose() {
    // The event may be another player's.
    flushPayloadAtEndOfFrame.Stop();
    BaseGemModel::Dispose();
}

bool ConfiguredGemModel::IsRunning() const {
    const GemUserEventState state = GemUserEvent()->State;
    return state == GemUserEventState::InProgress || state == GemUserEventState::Completed;
}

bool ConfiguredGemModel::FeatureServiceReady() const {
    return !featureServiceHelper || featureServiceHelper->FeatureServiceReady();
}

int32_t ConfiguredGemModel::TotalRoundsPlayed() {
    const auto *stats = ServiceRef<User>()->GetComponent<Stats>();
    return stats ? stats->TotalRoundsPlayed() : 0;
}

void ConfiguredGemModel::Describe(TypeDescription<ConfiguredGemModel> type) { type.Base<BaseGemModel>().Abstract(); }

}
