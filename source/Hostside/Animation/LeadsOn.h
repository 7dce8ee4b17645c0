#pragma once

#include "Hostside/Animation/NameHash.h"

#include <optional>

namespace Hostside {

class Animator;

// Whether setting the trigger now would make the animator leave one of its current states. Returns nullopt if it is too
// early to tell: the animator hasn't begun, or a state ends by itself and the next one may react to the trigger.
std::optional<bool> LeadsOn(const Animator &animator, NameHash trigger);

}

using namespace Hostside;
