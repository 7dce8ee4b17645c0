/*
 * Registers the conveyor mechanic and describes its settings, which are a block definition, a
 * trait and a list of directions.
 */
#include "SecondEngine/Falling/Conveyor.h"

#include "Foundation/Describe.h"

namespace PuzzleGame {

void Conveyor::ConveyorDirection::Describe(TypeDescription<ConveyorDirection> type) {
    type.Fields<&ConveyorDirection::direction>();
}

void Conveyor::Describe(TypeDescription<Conveyor> type) {
    type.Base<Mechanic>().Fields<&Conveyor::conveyorDef, &Conveyor::depth, &Conveyor::conveyorDirections>();
}
DESCRIBED_TYPE(Conveyor, "PuzzleGame.Conveyor")

}
