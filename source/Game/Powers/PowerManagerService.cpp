/*
 * Registers the power manager service and its installer with the type system, and feeds the
 * configured definition to the service. The installer passes its definition on as the
 * configuration object, which has the type that the service's constructor takes.
 */
#include "Game/Powers/PowerManagerService.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

using BoardPowers::PowerManagerDefinition;

void PowerManagerService::Describe(TypeDescription<PowerManagerService> type) {
    // The attribute names the same definition type as the constructor, so the two must change
    // together.
    type.Interface<IPowerManagerService>().Constructor<const PowerManagerDefinition &>().Mark(
        Norvex::ServiceConfigurationAttribute::Of<PowerManagerDefinition>());
}
void PowerManagerInstaller::SetConfigurationObject() {
    Services().SetServiceConfigurationObject<IPowerManagerService>(powerManagerDefinition.Get());
}
void PowerManagerInstaller::Describe(TypeDescription<PowerManagerInstaller> type) {
    type.Base<AbstractServiceInstaller<IPowerManagerService, PowerManagerService>>()
        .Fields<&PowerManagerInstaller::powerManagerDefinition>();
}
DESCRIBED_TYPE(PowerManagerService, "Tarrowby.PowerManagerService")
DESCRIBED_TYPE(PowerManagerInstaller, "Tarrowby.PowerManagerInstaller")

}
