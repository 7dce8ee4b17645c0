#pragma once

#include "Hostside/Animation/NameHash.h"

#include <optional>

namespace Hostside {

class Animator;

// Whether setting the trigger now would make the animator leave one of its current states. Returns nullopt if that
// can't be told: before the animator has begun, and while a state may end without a trigger, since the next state could
// then use it.
std::optional<bool> LeadsOn(const Animator &animator, NameHash trigger);

}

using namespace Hostside;
