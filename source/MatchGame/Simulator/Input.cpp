/*
 * Turns input values into text for reports and registers the asset types of the inputs that every
 * game has. InputOf::GetState picks the InputText overload by the value's type and puts the
 * input's type name in front.
 */
#include "MatchGame/Simulator/Input.h"

#include "MatchGame/Board/Cells.h"
#include "MatchGame/Mechanics/MechanicMap.h"

#include "Foundation/Describe.h"

namespace MatchGame {

// GetState returns early for a false value, so its reports contain only "True" from here.
std::string InputText(bool value) { return value ? "True" : "False"; }
std::string InputText(int32_t value) { return std::to_string(value); }
std::string InputText(const Vector2Int &value) { return CellText(value); }
std::string InputText(const Vector3Int &value) { return CellText(value); }
// The cells are separated by a space, as DescribeState uses commas between the parts of a report.
std::string InputText(const DualVector2 &value) { return CellText(value.vector0) + " " + CellText(value.vector1); }
std::string InputText(const DualVector3 &value) { return CellText(value.vector0) + " " + CellText(value.vector1); }

void InputDefinition::Describe(TypeDescription<InputDefinition> type) {
    // The definitions registered below inherit this field through their base class.
    type.Base<NamedAsset>().Fields<&InputDefinition::subscribers>();
}

DESCRIBED_TYPE(InputDefinitionOf<ConsumeMovesInput>, "MatchGame.ConsumeMovesInputDefinition")
DESCRIBED_TYPE(InputDefinitionOf<DoubleTapInput>, "MatchGame.DoubleTapInputDefinition")
DESCRIBED_TYPE(InputDefinitionOf<GameEntranceInput>, "MatchGame.GameEntranceInputDefinition")
DESCRIBED_TYPE(InputDefinitionOf<LevelEndInput>, "MatchGame.LevelEndInputDefinition")
DESCRIBED_TYPE(InputDefinitionOf<ReEnterGameInput>, "MatchGame.ReEnterGameInputDefinition")
DESCRIBED_TYPE(InputDefinitionOf<ShuffleInput>, "MatchGame.ShuffleInputDefinition")
DESCRIBED_TYPE(InputDefinitionOf<SingleTapInput>, "MatchGame.SingleTapInputDefinition")
DESCRIBED_TYPE(InputDefinitionOf<SwapInput>, "MatchGame.SwapInputDefinition")

}
