/*
 * Describes the start check for events and its one setting, autoStart, which decides the answer
 * whenever the context has a model.
 */
#include "Game/EventKit/Components/ScriptableStartGemModelValidator.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

void ScriptableStartGemModelValidator::Describe(TypeDescription<ScriptableStartGemModelValidator> type) {
    type.Base<Norvex::DataAssetValidator<StartGemModelContext>>()
        .Fields<&ScriptableStartGemModelValidator::autoStart>();
}
DESCRIBED_TYPE(ScriptableStartGemModelValidator, "Tarrowby.ScriptableStartGemModelValidator")

}
