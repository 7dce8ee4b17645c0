#pragma once

#include "Foundation/Geometry.h"

#include <vector>

namespace Foundation {
class DataAsset;
}

namespace BoardPowers {
class IActionablePower;
class IPowerManager;
}

namespace MatchGame {
class BoardController;
class IBoardController;
class TileView;
}

// What tutorials look at in the level that is played. Each answers with nothing between levels.
namespace Tarrowby {

MatchGame::IBoardController *PlayedLevel();
MatchGame::BoardController *PlayedBoard();
// None also outside the board, and where it has a hole.
MatchGame::TileView *PlayedTile(const Vector2Int &gridKey);

BoardPowers::IPowerManager *PlayedPowers();
std::vector<BoardPowers::IActionablePower *> ActivePowersOfPet(const Foundation::DataAsset *petDefinition);

}
