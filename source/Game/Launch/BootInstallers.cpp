/*
 * Ties the high-priority installer to the announcement that the built-in services are resolved,
 * and registers both installers with their base types, so that they can be found under their full
 * names.
 */
#include "Game/Launch/BootInstallers.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

Norvex::RootProjectContext::Announcement &HighPriorityBootstrapInstaller::Occasion() const {
    return Norvex::RootProjectContext::OnBuiltInServicesResolved();
}

void HighPriorityBootstrapInstaller::Describe(TypeDescription<HighPriorityBootstrapInstaller> type) {
    type.Base<BootstrapInstaller>();
}
DESCRIBED_TYPE(HighPriorityBootstrapInstaller, "Tarrowby.HighPriorityBootstrapInstaller")

void InitializableScriptablesInstaller::Describe(TypeDescription<InitializableScriptablesInstaller> type) {
    type.Base<AssetInstaller>();
}
DESCRIBED_TYPE(InitializableScriptablesInstaller, "Tarrowby.InitializableScriptablesInstaller")

}
