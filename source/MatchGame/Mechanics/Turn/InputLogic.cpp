/*
 * Ends a game once: ShouldApply lets the list run only while the GameOver flag is unset and the
 * input is true, and DoApply sets that flag.
 */
#include "MatchGame/Mechanics/Turn/InputLogic.h"

#include "MatchGame/Board/RandomBlockModelFactory.h"
#include "MatchGame/Simulator/Simulator.h"

#include "Foundation/Describe.h"

namespace MatchGame {

bool LevelEndLogic::ShouldApply() {
    // Replaces the test of InputBoolLogic, so an input of false stops this list whatever
    // mustBeTrue says. The null check must come before the dereference.
    return !simulator->GetBoolData(Simulator::DataKey::GameOver) && InputValue() && *InputValue();
}

void LevelEndLogic::DoApply() {
    // From here on ShouldApply refuses, even if the input stays true.
    simulator->SetBoolData(Simulator::DataKey::GameOver, true);
    // The cast gives null for other kinds of colour factory, whose weights are then left alone.
    auto *colors = dynamic_cast<RandomBlockModelFactory *>(Board().ColorFactory());
    if (settings.disableColorWeights && colors)
        colors->ResetWeights();
}

void InputBoolLogicSettings::Describe(TypeDescription<InputBoolLogicSettings> type) {
    type.Base<MechanicListSettings>().Fields<&InputBoolLogicSettings::mustBeTrue>();
}
void LevelEndLogicSettings::Describe(TypeDescription<LevelEndLogicSettings> type) {
    type.Base<InputBoolLogicSettings>().Fields<&LevelEndLogicSettings::disableColorWeights>();
}

DESCRIBED_TYPE(MechanicListDefinitionOf<InputBoolLogic>, "MatchGame.InputBoolLogicDefinition")
DESCRIBED_TYPE(MechanicListDefinitionOf<InputIntLogic>, "MatchGame.InputIntLogicDefinition")
DESCRIBED_TYPE(MechanicListDefinitionOf<InputDualVector2Logic>, "MatchGame.InputDualVector2LogicDefinition")
DESCRIBED_TYPE(MechanicListDefinitionOf<InputDualVector3Logic>, "MatchGame.InputDualVector3LogicDefinition")
DESCRIBED_TYPE(MechanicListDefinitionOf<InputVector2IntLogic>, "MatchGame.InputVector2IntLogicDefinition")
DESCRIBED_TYPE(MechanicListDefinitionOf<InputVector3IntLogic>, "MatchGame.InputVector3IntLogicDefinition")
DESCRIBED_TYPE(MechanicListDefinitionOf<LevelEndLogic>, "MatchGame.LevelEndLogicDefinition")

}
