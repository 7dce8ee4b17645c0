#pragma once

#include "Engine/UI/Desktop/PexlarDataTable.h"
#include "LevelEditor/MoveAI/MoveAI.h"

// A table that shows what the move AI thinks of each move.
namespace LevelEditor::MoveQualityTable {

void SetupHeaders(Norvex::PexlarDataTable &table);
void Show(Norvex::PexlarDataTable &table, const std::vector<MoveAI::MoveQualityInfo> &qualities);

}
