#pragma once

#include <string>

namespace MatchGame {

class BoardModel;

// Returns a message for designers about columns with pieces but no spawner; empty if there are none. Ignores boards
// with more than ground and pieces, or with a gravity of their own, which have other ways to fill a column.
std::string FindDryColumns(const BoardModel &board);

}
