/*
 * Reads the values that analytics reports from a side content event. The base class hands over a
 * general event model, which the functions cast with AsSideContent, and a model of another kind
 * leads to a fallback instead of an error. The header's GetStartData and GetData both go through
 * Report and differ only in the state they pass.
 */
#include "Game/LiveEvents/SideContent/FlexibleSideContentTrackingComponent.h"

#include "Game/LiveEvents/SideContent/FlexibleSideContentGemModel.h"

#include "Engine/Utilities/Extensions.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::IEventModel;

static const FlexibleSideContentGemModel *AsSideContent(IEventModel &model) {
    return dynamic_cast<const FlexibleSideContentGemModel *>(&model);
}

std::string FlexibleSideContentTrackingComponent::GetEventId(IEventModel &model) const {
    const auto *event = AsSideContent(model);
    return event ? event->GemUserEvent()->Id : std::string(EVENT_ID);
}

std::string FlexibleSideContentTrackingComponent::GetSubEventId(IEventModel &model) const {
    const auto *event = AsSideContent(model);
    // A missing key and an empty value both come out as an empty text here, so either one leads to
    // the base class's id.
    const std::string bundle =
        event ? event->ConfigData<std::string>(FlexibleSideContentConstants::THEME_BUNDLE, "") : "";
    return bundle.empty() ? GemTrackingComponent::GetSubEventId(model) : bundle;
}

int32_t FlexibleSideContentTrackingComponent::GetCompletionRate(IEventModel &model) const {
    // This is 0 for a model that is no side content, so the test of stages also protects the
    // unchecked cast below, besides the division. With 3 wins of 12 stages, ToPercent receives
    // 0.25; without the casts to float the integer division would give 0.
    const int32_t stages = GetRequiredQuantity(model);
    return stages ? Norvex::DataExtension::ToPercent(float(AsSideContent(model)->CurrentWinCount()) / float(stages))
                  : 0;
}

int32_t FlexibleSideContentTrackingComponent::GetRequiredQuantity(IEventModel &model) const {
    const auto *event = AsSideContent(model);
    return event ? event->MaxAvailableTiers() : 0;
}

std::optional<int32_t> FlexibleSideContentTrackingComponent::GetCurrentQuantity(IEventModel &model) const {
    const auto *event = AsSideContent(model);
    // The optional is filled in either case: another model reports 0, not an absent value.
    return event ? event->CurrentWinCount() : 0;
}

int32_t FlexibleSideContentTrackingComponent::GetRoundsSinceStart(IEventModel &model) const {
    const auto *event = AsSideContent(model);
    return event ? event->RoundsSinceStart() : 0;
}

FlexibleSideContentTrackingComponent::Details FlexibleSideContentTrackingComponent::Report(IEventModel &model,
                                                                                           const std::string &state) {
    Details report{{"category", "quest"}, {"state", state}};
    if (const auto *event = AsSideContent(model)) {
        // The event's times are in milliseconds, and the integer division drops the fraction of a
        // second: 1999 becomes 1.
        const auto time = [](int64_t milliseconds) {
            return ToText(DateTime::FromUnixSeconds(milliseconds / 1000), "O");
        };
        report["start_datetime"] = time(event->StartTime());
        report["end_datetime"] = time(event->EndTime());
    }
    return report;
}

void FlexibleSideContentTrackingComponent::Describe(TypeDescription<FlexibleSideContentTrackingComponent> type) {
    type.Base<GemTrackingComponent>();
}
DESCRIBED_TYPE(FlexibleSideContentTrackingComponent, "Tarrowby.FlexibleSideContentTrackingComponent")

}
