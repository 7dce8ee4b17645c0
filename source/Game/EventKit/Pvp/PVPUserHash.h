#pragma once

#include "Foundation/Text.h"

#include <cstdint>

namespace Tarrowby {

// Stands for a player in one competition, always the same: FNV-1a over the letters of both ids, each letter at once.
inline uint32_t CalculatePvpUserHash(std::string_view eventId, std::string_view userId) {
    uint32_t hash = 2166136261;
    for (const std::string_view id : {eventId, userId})
        for (const char16_t letter : ToUtf16(id))
            hash = (hash ^ letter) * 16777619;
    return hash;
}

}
