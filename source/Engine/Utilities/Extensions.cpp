/*
 * Turns texts into repeatable numbers: seeds packed from an MD5 digest, strictly parsed integers
 * and a CRC checksum, none of which depend on stored state.
 */
#include "Engine/Utilities/Extensions.h"

#include "CommonSdk/Utils/StringUtils.h"
#include "Foundation/Format.h"
#include "Foundation/Text.h"

#include <limits>

namespace Norvex {

int32_t Extensions::DeterministicHash(std::string_view text) {
    const std::string digest = Kelvane::CommonSdk::StringUtils::MD5(text);
    uint32_t hash = 0;
    // Packs the digest's first four characters, lowest byte first: a digest starting with "0a1b"
    // gives 0x62316130.
    for (size_t i = 0; i < 4; ++i)
        hash |= uint32_t(digest[i]) << (8 * i);
    return int32_t(hash);
}

int32_t Extensions::RewardSeed(std::string_view eventUuid, std::string_view socialId,
                               std::initializer_list<std::string_view> parameters) {
    return DeterministicHash(Join(":", {eventUuid, socialId, Join(":", parameters)}));
}

int32_t DataExtension::ParsePositiveInt(std::string_view text) {
    int64_t number = 0;
    for (const char digit : text) {
        number = number * 10 + (digit - '0');
        // Checking after each digit keeps the 64-bit number from overflowing: 2147483647 passes,
        // 2147483648 gives -1.
        if (digit < '0' || digit > '9' || number > std::numeric_limits<int32_t>::max())
            return -1;
    }
    return int32_t(number);
}

std::string CRC16Util::Generate(std::string_view text) {
    uint16_t sum = 0xFFFF;
    for (const char unit : text) {
        const auto byte = uint8_t(unit);
        // UTF-8 continuation bytes are skipped, so a multi-byte character counts as one question
        // mark.
        const bool continuesCharacter = (byte & 0xC0) == 0x80;
        if (continuesCharacter)
            continue;
        sum ^= uint16_t((byte < 0x80 ? byte : '?') << 8);
        for (int bit = 0; bit < 8; ++bit)
            sum = uint16_t((sum << 1) ^ (sum & 0x8000 ? 0x1021 : 0));
    }
    return Format("{0:x4}", sum);
}

}
