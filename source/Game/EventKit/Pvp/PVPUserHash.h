#pragma once

#include "Foundation/Text.h"

#include <cstdint>

namespace Tarrowby {

// Returns a number that is always the same for a player in one competition: FNV-1a over the UTF-16 letters of both ids.
inline uint32_t CalculatePvpUserHash(std::string_view eventId, std::string_view userId) {
    uint32_t hash = 2166136261;
    for (const std::string_view id : {eventId, userId})
        for (const char16_t letter : ToUtf16(id))
            hash = (hash ^ letter) * 16777619;
    return hash;
}

}
