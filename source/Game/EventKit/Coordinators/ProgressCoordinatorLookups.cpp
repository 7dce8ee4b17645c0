/*
 * Finds coordinators by id for two kinds of assets, and passes data and subscriptions on to them.
 * The selector hands out the very objects its asset refers to, while the factory makes a
 * coordinator at the first request for a pair of id and instanceId and keeps it in
 * activeProgressCoordinators. Since the factory's setters go through the same lookup, data set
 * before a subscription reaches the same coordinator. Both subscribe through SubscribeAnew, which
 * drops the previous subscriber first.
 */
#include "Game/EventKit/Coordinators/InLevelProgressCoordinators.h"
#include "Game/EventKit/Coordinators/ProgressCoordinatorFactoryComponent.h"
#include "Game/EventKit/Coordinators/ProgressCoordinatorSelectorComponent.h"

#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

#include <algorithm>

namespace Tarrowby {

using Norvex::Services;

namespace {

// Component only chooses the logger, so that the message shows which of the two lookups failed.
// With a null coordinator, the callback is dropped.
template <typename Component>
void SubscribeAnew(BaseProgressCoordinatorComponent *coordinator, std::string_view id, int32_t currentScore,
                   IProgressCoordinatorComponent::ScoreUpdateCallback callback) {
    if (!coordinator) {
        Services::GetLogger<Component>().Error("ProgressCoordinatorId {0} is unavailable!", id);
        return;
    }
    // Has to come first: in the other order, the new subscriber would be removed at once.
    coordinator->UnsubscribeFromScoreUpdates();
    coordinator->SubscribeToScoreUpdates(currentScore, std::move(callback));
}

}

// --- The selector ---

BaseProgressCoordinatorComponent *
ProgressCoordinatorSelectorComponent::TryGetProgressCoordinatorComponent(std::string_view id) const {
    // Empty entries in the asset's list are skipped, as they can't be asked for an id.
    const auto found = std::ranges::find_if(baseProgressCoordinatorComponents, [id](const auto &coordinator) {
        return coordinator && coordinator->Id() == id;
    });
    return found == baseProgressCoordinatorComponents.end() ? nullptr : found->Get();
}

void ProgressCoordinatorSelectorComponent::SetProgressCoordinatorData(
    std::string_view id, const BaseProgressCoordinatorDataContext &context) {
    if (auto *coordinator = TryGetProgressCoordinatorComponent(id))
        coordinator->SetData(context);
}

void ProgressCoordinatorSelectorComponent::SubscribeToScoreUpdates(std::string_view id, int32_t currentScore,
                                                                   ScoreUpdateCallback callback) {
    SubscribeAnew<ProgressCoordinatorSelectorComponent>(TryGetProgressCoordinatorComponent(id), id, currentScore,
                                                        std::move(callback));
}

void ProgressCoordinatorSelectorComponent::UnsubscribeFromScoreUpdates() {
    for (const auto &coordinator : baseProgressCoordinatorComponents)
        if (coordinator)
            coordinator->UnsubscribeFromScoreUpdates();
}

void ProgressCoordinatorSelectorComponent::Describe(TypeDescription<ProgressCoordinatorSelectorComponent> type) {
    type.Base<DataAsset>().Fields<&ProgressCoordinatorSelectorComponent::baseProgressCoordinatorComponents>();
}
DESCRIBED_TYPE(ProgressCoordinatorSelectorComponent, "Tarrowby.ProgressCoordinatorSelectorComponent")

// --- The factory ---

BaseProgressCoordinatorComponent *
ProgressCoordinatorFactoryComponent::TryGetProgressCoordinatorComponent(std::string_view id,
                                                                        std::string_view instanceId) {
    // The map keeps its keys as strings, because the views passed in may not outlive the call.
    const std::pair key{std::string(id), std::string(instanceId)};
    if (const auto made = activeProgressCoordinators.find(key); made != activeProgressCoordinators.end())
        return made->second.get();
    // A null result isn't stored, so an unknown id is searched for anew at each call and the map
    // holds no null pointers. UnsubscribeFromScoreUpdates relies on that.
    Owned<BaseProgressCoordinatorComponent> made = Make(id);
    return made ? activeProgressCoordinators.emplace(key, std::move(made)).first->second.get() : nullptr;
}

Owned<BaseProgressCoordinatorComponent> ProgressCoordinatorFactoryComponent::Make(std::string_view id) const {
    const auto &prototypes = baseProgressCoordinatorComponentPrototypes;
    // Searches from the back, so that the last prototype wins: of three with the ids a, b and a, a
    // request for a copies the third.
    const auto prototype = std::find_if(prototypes.rbegin(), prototypes.rend(),
                                        [id](const auto &candidate) { return candidate && candidate->Id() == id; });
    if (prototype != prototypes.rend())
        return CopyOf(**prototype);
    // Goals are tried only if no prototype has the id. The name is what follows the last slash:
    // for "Goals/Box", rfind gives 5 and substr(6) is "Box". Without a slash, rfind gives npos,
    // npos + 1 wraps to 0 and the whole string is compared.
    const bool isGoal = std::ranges::any_of(goals, [id](const WeakReference &goal) {
        return std::string_view(goal.GUID()).substr(goal.GUID().rfind('/') + 1) == id;
    });
    return isGoal ? BlockersProgressCoordinator::For(std::string(id)) : nullptr;
}

void ProgressCoordinatorFactoryComponent::SetProgressCoordinatorData(
    std::string_view id, std::string_view instanceId, const BaseProgressCoordinatorDataContext &context) {
    if (auto *coordinator = TryGetProgressCoordinatorComponent(id, instanceId))
        coordinator->SetData(context);
}

void ProgressCoordinatorFactoryComponent::SubscribeToScoreUpdates(std::string_view id, std::string_view instanceId,
                                                                  int32_t currentScore, ScoreUpdateCallback callback) {
    SubscribeAnew<ProgressCoordinatorFactoryComponent>(TryGetProgressCoordinatorComponent(id, instanceId), id,
                                                       currentScore, std::move(callback));
}

void ProgressCoordinatorFactoryComponent::UnsubscribeFromScoreUpdates() {
    // The coordinators stay in the map, so a later request with the same ids returns the same
    // object.
    for (const auto &[key, coordinator] : activeProgressCoordinators)
        coordinator->UnsubscribeFromScoreUpdates();
}

void ProgressCoordinatorFactoryComponent::Describe(TypeDescription<ProgressCoordinatorFactoryComponent> type) {
    using Self = ProgressCoordinatorFactoryComponent;
    type.Base<DataAsset>().Fields<&Self::baseProgressCoordinatorComponentPrototypes, &Self::goals>();
}
DESCRIBED_TYPE(ProgressCoordinatorFactoryComponent, "Tarrowby.ProgressCoordinatorFactoryComponent")

}
