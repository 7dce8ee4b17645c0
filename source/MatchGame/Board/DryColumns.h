#pragma once

#include <string>

namespace MatchGame {

class BoardModel;

// What to tell designers of columns whose pieces no spawner follows up; empty if there are none. Boards with more than
// ground and pieces, or with a gravity of their own, have other ways to fill a column.
std::string FindDryColumns(const BoardModel &board);

}
