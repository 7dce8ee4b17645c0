/*
 * Starts the services that have a start-up of their own and joins their reports into one call of
 * the callback.
 */
#include "GameServices/bootstrap/AbstractBootstrap.h"

#include "Foundation/Describe.h"
#include "GameServices/di/Injector.h"

namespace gs::bootstrap {

void AbstractBootstrap::BootstrapDependencies(di::Injector &injector, const Delegate<void(bool)> &callback) {
    const std::vector<BootstrapDependency *> dependencies = injector.IterateServices<BootstrapDependency>();
    // Without dependencies no report would ever arrive, so the callback is called here.
    if (dependencies.empty())
        return callback(true);

    struct Reports {
        size_t missing;
        bool areGood = true;
    };
    // The count starts at the full number, so a dependency that reports at once can't end the wait
    // early. Three reports of true, false and true take it from 3 to 0, and the callback then gets
    // false, once.
    const auto reports = std::make_shared<Reports>(Reports{dependencies.size()});
    for (BootstrapDependency *dependency : dependencies) {
        const auto onReport = [this, dependency, reports, callback](bool success) {
            if (!success)
                logger.Error("Service {0} failed to bootstrap", Type::OfObject(*dependency).Name());
            reports->areGood &= success;
            if (--reports->missing == 0)
                callback(reports->areGood);
        };
        dependency->Bootstrap({this, onReport});
    }
}

void NullBootstrap::Start(di::Injector &injector) {
    BootstrapDependencies(injector, {this, [this](bool success) { OnCompleted(success); }});
}

void NullBootstrap::Describe(TypeDescription<NullBootstrap> type) { type.Interface<Bootstrap>(); }
DESCRIBED_TYPE(NullBootstrap, "gs.bootstrap.NullBootstrap")

}
