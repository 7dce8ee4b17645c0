#pragma once

#include "GameServices/bootstrap/Bootstrap.h"
#include "GameServices/di/Service.h"
#include "GameServices/log/Logger.h"

namespace gs::bootstrap {

class AbstractBootstrap : public di::Service, public Bootstrap {
protected:
    // Starts all BootstrapDependency services side by side. After the last one is done, the callback hears whether all
    // have succeeded.
    void BootstrapDependencies(di::Injector &injector, const Delegate<void(bool success)> &callback);

    const log::DefaultLogger logger = LoggerFactory::GetLogger("gs.bootstrap.AbstractBootstrap");
};

// Asks the backend nothing, so the client also starts without a backend.
class NullBootstrap final : public AbstractBootstrap {
public:
    static void Describe(TypeDescription<NullBootstrap> type);

    void Start(di::Injector &injector) override;
};

}
