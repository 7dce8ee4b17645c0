#pragma once

#include "Game/EventKit/Coordinators/BaseProgressCoordinatorComponent.h"

#include <map>
#include <vector>

namespace Tarrowby {

// A component of an event that copies its coordinators from prototypes: one for each id and instance, which lasts as
// long as this. So one event may run several of a kind, such as one for each of its tasks. Of several prototypes with
// one id the last counts. The goals of boards need none: each has a BlockersProgressCoordinator of its name.
class ProgressCoordinatorFactoryComponent final : public DataAsset {
public:
    using ScoreUpdateCallback = IProgressCoordinatorComponent::ScoreUpdateCallback;

    // None for an unknown id.
    BaseProgressCoordinatorComponent *TryGetProgressCoordinatorComponent(std::string_view id,
                                                                         std::string_view instanceId);
    // For an unknown id nothing happens.
    void SetProgressCoordinatorData(std::string_view id, std::string_view instanceId,
                                    const BaseProgressCoordinatorDataContext &context);
    // In place of who was subscribed. An unknown id is logged.
    void SubscribeToScoreUpdates(std::string_view id, std::string_view instanceId, int32_t currentScore,
                                 ScoreUpdateCallback callback);
    // Of all copies.
    void UnsubscribeFromScoreUpdates();

    static void Describe(TypeDescription<ProgressCoordinatorFactoryComponent> type);

private:
    Owned<BaseProgressCoordinatorComponent> Make(std::string_view id) const;

    std::vector<Ref<BaseProgressCoordinatorComponent>> baseProgressCoordinatorComponentPrototypes;
    // Only their names are asked for.
    std::vector<WeakReference> goals;
    // By coordinator and instance.
    std::map<std::pair<std::string, std::string>, Owned<BaseProgressCoordinatorComponent>> activeProgressCoordinators;
};

}
