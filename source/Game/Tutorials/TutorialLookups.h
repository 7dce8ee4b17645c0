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

// Finds things in the level that is played, for tutorials. Between levels, all return nothing.
namespace Tarrowby {

MatchGame::IBoardController *PlayedLevel();
MatchGame::BoardController *PlayedBoard();
// The tile at this position of the played board. Null between levels, outside the board, and in its holes.
MatchGame::TileView *PlayedTile(const Vector2Int &gridKey);

BoardPowers::IPowerManager *PlayedPowers();
std::vector<BoardPowers::IActionablePower *> ActivePowersOfPet(const Foundation::DataAsset *petDefinition);

}
