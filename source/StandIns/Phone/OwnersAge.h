#pragma once

#include <cstdint>
#include <optional>

namespace StandIns {

// What the phone tells apps of its owner's age: nothing, unless a test or a tour has it shared. The game doesn't ask a
// player for his age if the phone has told it.
struct OwnersAge {
    static constexpr int32_t Adult = 30;

    static void Share(std::optional<int32_t> years);
};

}
