#pragma once

#include "Game/EventKit/Coordinators/BaseProgressCoordinatorComponent.h"

#include <vector>

namespace Tarrowby {

// Finds an event's progress coordinators by their ids. If several have the same id, the first one counts. Give each
// event assets of its own, or a ProgressCoordinatorFactoryComponent: events that share an asset replace each other's
// subscription.
class ProgressCoordinatorSelectorComponent final : public DataAsset {
public:
    using ScoreUpdateCallback = IProgressCoordinatorComponent::ScoreUpdateCallback;

    // Null for an unknown id.
    BaseProgressCoordinatorComponent *TryGetProgressCoordinatorComponent(std::string_view id) const;
    // Passes the context to the coordinator with this id, if there is one.
    void SetProgressCoordinatorData(std::string_view id, const BaseProgressCoordinatorDataContext &context);
    // Subscribes to the coordinator with this id, in place of its previous subscriber. An unknown id is logged.
    void SubscribeToScoreUpdates(std::string_view id, int32_t currentScore, ScoreUpdateCallback callback);
    // Unsubscribes from all coordinators.
    void UnsubscribeFromScoreUpdates();

    static void Describe(TypeDescription<ProgressCoordinatorSelectorComponent> type);

private:
    std::vector<Ref<BaseProgressCoordinatorComponent>> baseProgressCoordinatorComponents;
};

}
