/*
 * Extends the stage for tests of engine code with the logging, event, blockade and async services,
 * which such code looks up in the container.
 */
#pragma once

#include "Engine/Services/AsyncService.h"
#include "Engine/Services/BlockadeService.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/LoggingService.h"
#include "Engine/Services/Services.h"
#include "Hostside/StageFixture.h"

namespace Norvex {

// A stage with the basic services in the container.
class EngineTest : public StageTest {
protected:
    EngineTest() {
        services.BindInstance(std::make_shared<LoggingService>());
        services.BindInstance(std::make_shared<EventService>());
        services.BindInstance(std::make_shared<BlockadeService>());
        services.BindInstance(std::make_shared<AsyncService>());
    }

    // A reference to the shared container: what a test binds here is also found by lookups such as
    // Services::Event().
    Services &services = Services::Container();
};

}
