#pragma once

#include "GameServices/bootstrap/Bootstrap.h"
#include "GameServices/di/Service.h"
#include "GameServices/log/Logger.h"

namespace gs::bootstrap {

class AbstractBootstrap : public di::Service, public Bootstrap {
protected:
    // Starts all that there are side by side, and tells after the last report whether all have succeeded.
    void BootstrapDependencies(di::Injector &injector, const Delegate<void(bool success)> &callback);

    const log::DefaultLogger logger = LoggerFactory::GetLogger("gs.bootstrap.AbstractBootstrap");
};

// Asks the backend nothing, so the client also comes up without one.
class NullBootstrap final : public AbstractBootstrap {
public:
    static void Describe(TypeDescription<NullBootstrap> type);

    void Start(di::Injector &injector) override;
};

}
