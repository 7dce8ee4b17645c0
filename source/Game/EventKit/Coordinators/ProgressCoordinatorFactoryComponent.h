#pragma once

#include "Game/EventKit/Coordinators/BaseProgressCoordinatorComponent.h"

#include <map>
#include <vector>

namespace Tarrowby {

// Makes an event's progress coordinators by copying prototypes. Each instanceId gets its own copy, so that several
// tasks can count the same thing. Of prototypes with the same id, the last one counts.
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
