#pragma once

#include "Game/EventKit/Coordinators/BaseProgressCoordinatorComponent.h"

#include <map>
#include <vector>

namespace Tarrowby {

// A component of an event that makes its coordinators by copying prototypes: one copy for each id and instance, so that
// an event can run several of a kind, such as one for each of its tasks. If several prototypes have the same id, the
// last one counts. The goals of boards need no prototype: each has a BlockersProgressCoordinator, whose id is the
// goal's name.
class ProgressCoordinatorFactoryComponent final : public DataAsset {
public:
    using ScoreUpdateCallback = IProgressCoordinatorComponent::ScoreUpdateCallback;

    // Null for an unknown id.
    BaseProgressCoordinatorComponent *TryGetProgressCoordinatorComponent(std::string_view id,
                                                                         std::string_view instanceId);
    // Does nothing for an unknown id.
    void SetProgressCoordinatorData(std::string_view id, std::string_view instanceId,
                                    const BaseProgressCoordinatorDataContext &context);
    // Replaces the previous subscriber. An unknown id is logged.
    void SubscribeToScoreUpdates(std::string_view id, std::string_view instanceId, int32_t currentScore,
                                 ScoreUpdateCallback callback);
    // Ends all subscriptions, whatever their id and instance.
    void UnsubscribeFromScoreUpdates();

    static void Describe(TypeDescription<ProgressCoordinatorFactoryComponent> type);

private:
    Owned<BaseProgressCoordinatorComponent> Make(std::string_view id) const;

    std::vector<Ref<BaseProgressCoordinatorComponent>> baseProgressCoordinatorComponentPrototypes;
    // Goals of boards that an event can count. Only the assets' names are used: as the ids of coordinators.
    std::vector<WeakReference> goals;
    // By the ids of the coordinator and the instance.
    std::map<std::pair<std::string, std::string>, Owned<BaseProgressCoordinatorComponent>> activeProgressCoordinators;
};

}
