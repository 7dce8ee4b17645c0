#pragma once

#include "Hostside/Animation/NameHash.h"

#include <optional>

namespace Hostside {

class Animator;

// Whether setting the trigger would make the animator leave a state that it is in, with its bools and numbers as they
// are. Returns nullopt before the animator has begun, and while a state may end without a trigger: the next state could
// then use it.
std::optional<bool> LeadsOn(const Animator &animator, NameHash trigger);

}

using namespace Hostside;
