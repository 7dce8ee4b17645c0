/*
 * Describes the converter settings by their base alone, since this class adds names but no fields
 * of its own.
 */
#include "LevelEditor/ProjectHooks/WendalLevelConverterDefinition.h"

#include "Foundation/Describe.h"

namespace LevelEditor {

void WendalLevelConverterDefinition::Describe(TypeDescription<WendalLevelConverterDefinition> type) {
    type.Base<LevelConverterDefinition>();
}
DESCRIBED_TYPE(WendalLevelConverterDefinition, "LevelEditor.WendalLevelConverterDefinition")

}
