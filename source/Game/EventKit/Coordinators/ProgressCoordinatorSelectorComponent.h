#pragma once

#include "Game/EventKit/Coordinators/BaseProgressCoordinatorComponent.h"

#include <vector>

namespace Tarrowby {

// A component of an event that finds its coordinators by their ids. It uses the assets themselves, so two events that
// list the same asset replace each other's subscription: give each event its own, or a
// ProgressCoordinatorFactoryComponent. If several assets have the same id, the first one counts.
class ProgressCoordinatorSelectorComponent final : public DataAsset {
public:
    using ScoreUpdateCallback = IProgressCoordinatorComponent::ScoreUpdateCallback;

    // Null for an unknown id.
    BaseProgressCoordinatorComponent *TryGetProgressCoordinatorComponent(std::string_view id) const;
    // Does nothing for an unknown id.
    void SetProgressCoordinatorData(std::string_view id, const BaseProgressCoordinatorDataContext &context);
    // Replaces the previous subscriber. An unknown id is logged.
    void SubscribeToScoreUpdates(std::string_view id, int32_t currentScore, ScoreUpdateCallback callback);
    // Unsubscribes from all coordinators.
    void UnsubscribeFromScoreUpdates();

    static void Describe(TypeDescription<ProgressCoordinatorSelectorComponent> type);

private:
    std::vector<Ref<BaseProgressCoordinatorComponent>> baseProgressCoordinatorComponents;
};

}
