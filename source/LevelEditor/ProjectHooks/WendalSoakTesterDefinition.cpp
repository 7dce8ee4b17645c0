/*
 * Adds the three settings of this soak test to the base's described fields; the constants for
 * saving are not among them.
 */
#include "LevelEditor/ProjectHooks/WendalSoakTesterDefinition.h"

#include "Foundation/Describe.h"

namespace LevelEditor {

void WendalSoakTesterDefinition::Describe(TypeDescription<WendalSoakTesterDefinition> type) {
    using Self = WendalSoakTesterDefinition;
    type.Base<SoakTesterDefinition>().Fields<&Self::doAirshipFlow, &Self::unlockedLevel, &Self::tryLevelMapping>();
}
DESCRIBED_TYPE(WendalSoakTesterDefinition, "LevelEditor.WendalSoakTesterDefinition")

}
