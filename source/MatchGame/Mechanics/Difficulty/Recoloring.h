#pragma once

#include "MatchGame/Mechanics/Matching/MatchMaker.h"

namespace MatchGame {

// Makes a variant of the block that of another colour. False where its kind has none of that colour.
bool SetColor(const BoardModel &board, BlockModel &block, Variant &variant, int32_t color);

// Gives the block another colour as long as it matches where it stands. When no colour is left, the last one stays.
void PreventMatch(BoardModel &board, MatchMaker &matchMaker, const MatchShapesDefinition &shapes, BlockModel &block);

}
