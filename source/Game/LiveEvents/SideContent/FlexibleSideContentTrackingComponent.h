#pragma once

#include "Game/EventKit/Gem/GemTrackingComponent.h"

namespace Tarrowby {

// Reports side content to analytics: its beginning, each stage, each claim and the end.
class FlexibleSideContentTrackingComponent final : public GemTrackingComponent {
public:
    // The event id that is reported if the model is no side content.
    static constexpr std::string_view EVENT_ID = "FSC";
    static constexpr std::string_view DEFAULT_STATE = "PROGRESS";

    // Sets the state that the next reports of progress contain.
    void SetTrackingState(std::string_view state) { currentTrackingState = state; }
    void ResetTrackingState() { currentTrackingState = DEFAULT_STATE; }

    std::string GetEventId(Norvex::IEventModel &model) const override;
    std::string GetSubEventId(Norvex::IEventModel &model) const override;
    int32_t GetCompletionRate(Norvex::IEventModel &model) const override;
    int32_t GetRequiredQuantity(Norvex::IEventModel &model) const override;
    std::optional<int32_t> GetCurrentQuantity(Norvex::IEventModel &model) const override;
    int32_t GetRoundsSinceStart(Norvex::IEventModel &model) const override;

    static void Describe(TypeDescription<FlexibleSideContentTrackingComponent> type);

protected:
    std::optional<Details> GetStartData(Norvex::IEventModel &model) const override { return Report(model, "START"); }
    std::optional<Details> GetData(Norvex::IEventModel &model) const override {
        return Report(model, currentTrackingState);
    }

private:
    static Details Report(Norvex::IEventModel &model, const std::string &state);

    std::string currentTrackingState{DEFAULT_STATE};
};

}
