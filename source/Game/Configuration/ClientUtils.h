#pragma once

#include <cstdint>

namespace Tarrowby {

struct ClientUtils {
    // A number that stands for the player, to seed what should differ between players. The first answer stays, even if
    // the player had no id by then.
    static uint32_t UserHash();
};

}
