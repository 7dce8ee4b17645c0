/*
 * Turns the player's social id, or else his client id, into a 32-bit number, and keeps it in
 * cachedUserHash for later calls.
 */
#include "Game/Configuration/ClientUtils.h"

#include "Engine/Services/Services.h"
#include "Foundation/ProcessState.h"
#include "Foundation/Text.h"
#include "GameServices/Client.h"

namespace Tarrowby {

static constinit ProcessWide<std::optional<uint32_t>> cachedUserHash;

static std::string IdToHash() {
    const auto client = Norvex::Services::Client();
    return client ? client->SocialId().value_or(client->ClientId().value_or("")) : "";
}

// Hashes the player's id with FNV-1a.
uint32_t ClientUtils::UserHash() {
    // A reference, so the steps below write straight into the cache. Products wrap modulo 2^32.
    std::optional<uint32_t> &hash = cachedUserHash.Get();
    if (!hash) {
        hash = 2166136261u;
        for (const char16_t unit : ToUtf16(IdToHash()))
            hash = (*hash ^ unit) * 16777619u;
    }
    return *hash;
}

}
