#pragma once

#include "Hostside/Animation/NameHash.h"

#include <optional>

namespace Hostside {

class Animator;

// Whether the trigger has a way out of a present state of the animator, as bools and numbers stand. None before it has
// begun, and while a state passes by itself: who can tell where the next one leads?
std::optional<bool> LeadsOn(const Animator &animator, NameHash trigger);

}

using namespace Hostside;
