#pragma once

#include "MatchGame/Mechanics/Matching/MatchMaker.h"

namespace MatchGame {

// Changes the colour of one of the block's variants. Returns false if the block's kind has no variant of that colour.
bool SetColor(const BoardModel &board, BlockModel &block, Variant &variant, int32_t color);

// Changes the block's colour until it no longer matches where it stands. If every colour matches, the last one stays.
void PreventMatch(BoardModel &board, MatchMaker &matchMaker, const MatchShapesDefinition &shapes, BlockModel &block);

}
