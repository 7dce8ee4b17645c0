#include "Game/Player/FreshState.h"

#include "GameServices/GS.h"
#include "GameServices/di/DefaultInjector.h"
#include "GameServices/state/AbstractStateManager.h"

namespace Tarrowby {

bool IsStateFresh() {
    const auto injector = gs::GS::GetInjector();
    const auto *state =
        injector
            ? dynamic_cast<const gs::state::AbstractStateManager *>(&injector->GetService<gs::state::StateManager>())
            : nullptr;
    return !state || !state->IsSocialConnected() || state->IsInformed();
}

}
