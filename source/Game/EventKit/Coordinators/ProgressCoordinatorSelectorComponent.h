#pragma once

#include "Game/EventKit/Coordinators/BaseProgressCoordinatorComponent.h"

#include <vector>

namespace Tarrowby {

// A component of an event that finds its coordinators by their ids. It uses the assets as they are, so two events that
// list the same one take each other's subscription: give each its own, or a ProgressCoordinatorFactoryComponent. Of
// several with one id the first counts.
class ProgressCoordinatorSelectorComponent final : public DataAsset {
public:
    using ScoreUpdateCallback = IProgressCoordinatorComponent::ScoreUpdateCallback;

    // None for an unknown id.
    BaseProgressCoordinatorComponent *TryGetProgressCoordinatorComponent(std::string_view id) const;
    // For an unknown id nothing happens.
    void SetProgressCoordinatorData(std::string_view id, const BaseProgressCoordinatorDataContext &context);
    // In place of who was subscribed. An unknown id is logged.
    void SubscribeToScoreUpdates(std::string_view id, int32_t currentScore, ScoreUpdateCallback callback);
    // Of all.
    void UnsubscribeFromScoreUpdates();

    static void Describe(TypeDescription<ProgressCoordinatorSelectorComponent> type);

private:
    std::vector<Ref<BaseProgressCoordinatorComponent>> baseProgressCoordinatorComponents;
};

}
