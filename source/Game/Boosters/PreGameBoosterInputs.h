#pragma once

#include "MatchGame/Mechanics/Breaking/EffectRandom.h"

// The inputs of the board through which boosters land on it that were chosen before the level. They differ in nothing
// but their class, by which each booster finds its own; the rules that receive them say which block comes.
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
