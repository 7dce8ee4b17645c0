#include "Engine/Utilities/Extensions.h"

#include "CommonSdk/Utils/StringUtils.h"
#include "Foundation/Text.h"

namespace Norvex {

int32_t Extensions::DeterministicHash(std::string_view text) {
    const std::string digest = Kelvane::CommonSdk::StringUtils::MD5(text);
    uint32_t hash = 0;
    for (size_t i = 0; i < 4; ++i)
        hash |= uint32_t(digest[i]) << (8 * i);
    return int32_t(hash);
}

int32_t Extensions::RewardSeed(std::string_view eventUuid, std::string_view socialId,
                               std::initializer_list<std::string_view> parameters) {
    return DeterministicHash(Join(":", {eventUuid, socialId, Join(":", parameters)}));
}

}
