/*
 * Describes the common base of module definitions, which adds no fields.
 */
#include "BoardPowers/Modules/PowerModule.h"

#include "Foundation/Describe.h"

namespace BoardPowers {

void PowerModuleDefinition::Describe(TypeDescription<PowerModuleDefinition> type) { type.Base<DataId>(); }

}
