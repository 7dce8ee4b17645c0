#pragma once

#include "MatchGame/Mechanics/Breaking/EffectRandom.h"

// Boosters that were chosen before the level reach the board as inputs: each has an input class of its own. The
// mechanic that receives the input decides which block lands on the board.
namespace Tarrowby {

using ReplaceRandomInput = MatchGame::InputOf<MatchGame::ReplaceContext>;

class ReplaceRandomWithBeeInput : public ReplaceRandomInput {};
class ReplaceRandomWithBombBreakerInput : public ReplaceRandomInput {};
class ReplaceRandomWithColumnBreakerInput : public ReplaceRandomInput {};
class ReplaceRandomWithCrossBreakerInput : public ReplaceRandomInput {};
class ReplaceRandomWithEpicPetTokenInput : public MatchGame::InputOf<int32_t> {};
class ReplaceRandomWithNewMechanicBombBreakerInput : public ReplaceRandomInput {};
class ReplaceRandomWithNewMechanicColumnBreakerInput : public ReplaceRandomInput {};
class ReplaceRandomWithNewMechanicRowBreakerInput : public ReplaceRandomInput {};
class ReplaceRandomWithRainbowCakeInput : public ReplaceRandomInput {};
class ReplaceRandomWithRowBreakerInput : public ReplaceRandomInput {};
class ReplaceRandomWithSuperRainbowCakeInput : public ReplaceRandomInput {};

}
