/*
 * Describes the references that the scene's root holds to its configuration, contexts and event
 * system.
 */
#include "LevelEditor/Workbench/PexlarConfigInjector.h"

namespace LevelEditor {

void PexlarConfigInjector::Describe(TypeDescription<PexlarConfigInjector> type) {
    // gameContextCamera is left out, as it is set at run time.
    type.Base<Component>()
        .Fields<&PexlarConfigInjector::config, &PexlarConfigInjector::gameContext,
                &PexlarConfigInjector::genericContext, &PexlarConfigInjector::gameContextEventSystem>();
}
DESCRIBED_TYPE(PexlarConfigInjector, "LevelEditor.PexlarConfigInjector")

}
