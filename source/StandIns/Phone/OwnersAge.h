#pragma once

#include <cstdint>
#include <optional>

namespace StandIns {

// The age of the phone's owner, as the phone tells it to apps. It tells none unless a test or a tour shares one. The
// game doesn't ask a player for his age if the phone has told it.
struct OwnersAge {
    static constexpr int32_t Adult = 30;

    static void Share(std::optional<int32_t> years);
};

}
