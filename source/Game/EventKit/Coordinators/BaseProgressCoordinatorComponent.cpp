/*
 * Gives progress coordinators access to the player and level services, and a default rule for
 * which wins count.
 */
#include "Game/EventKit/Coordinators/BaseProgressCoordinatorComponent.h"

#include "Game/EventKit/Coordinators/ProgressEligibilityConfig.h"
#include "Game/Levels/LevelDataPayload.h"
#include "Game/Player/ILevelProgression.h"
#include "Game/Player/User.h"

#include "Engine/Services/Services.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using Norvex::ServiceRef;

// Dereferenced without a check, so the service must be registered before a coordinator uses it.
// The same holds for User.
ILevelDataPayload &BaseProgressCoordinatorComponent::LevelDataPayload() { return *ServiceRef<ILevelDataPayload>(); }
Tarrowby::User &BaseProgressCoordinatorComponent::User() { return *ServiceRef<Tarrowby::User>(); }
ILevelProgressionManager *BaseProgressCoordinatorComponent::LevelProgressionManager() {
    return User().GetComponent<ILevelProgressionManager>();
}

// The rule comes from the two fields that designers set in the asset. A coordinator with other
// needs overrides it.
bool BaseProgressCoordinatorComponent::CanMakeProgressOnLevelWin() const {
    return CountsForProgress(_progressEligibilityConfig.Get(), latestDefaultProgressionOnly);
}

void BaseProgressCoordinatorComponent::Describe(TypeDescription<BaseProgressCoordinatorComponent> type) {
    // The event's settings aren't described here, since they arrive through SetData.
    type.Base<DataAsset>()
        .Interface<IProgressCoordinatorComponent>()
        .Fields<&BaseProgressCoordinatorComponent::_progressEligibilityConfig,
                &BaseProgressCoordinatorComponent::latestDefaultProgressionOnly>();
}
DESCRIBED_TYPE(BaseProgressCoordinatorComponent, "Tarrowby.BaseProgressCoordinatorComponent")

}
