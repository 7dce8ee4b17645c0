#pragma once

#include "MatchGame/Mechanics/Breaking/EffectRandom.h"

// Inputs for the boosters that were chosen before the level. The mechanic that receives an input decides which block
// lands on the board.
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
