/*
 * Passes the request on to the state manager, and does nothing while there is no injector.
 */
#include "Game/Player/InsistOnState.h"

#include "GameServices/GS.h"
#include "GameServices/di/DefaultInjector.h"
#include "GameServices/state/StateManager.h"

namespace Tarrowby {

void InsistOnState() {
    if (const auto injector = gs::GS::GetInjector())
        injector->GetService<gs::state::StateManager>().InsistOnTree();
}

}
