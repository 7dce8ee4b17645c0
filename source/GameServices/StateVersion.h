#pragma once

#include <cstdint>

namespace gs {

// The protocol by which the player's state is kept in step with the backend.
enum class StateVersion : int32_t { Undefined = -1, v1 = 1, v2 = 2 };

}
