#pragma once

#include "MatchGame/Mechanics/Breaking/EffectRandom.h"

// The inputs of the board for boosters that were chosen before the level. Each booster has an input class of its own.
// The rules that receive an input decide which block lands on the board.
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
