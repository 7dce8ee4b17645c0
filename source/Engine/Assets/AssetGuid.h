#pragma once

#include "Foundation/Bytes.h"

#include <bit>

namespace Norvex {

// An asset's guid as a value of 16 bytes. The asset service takes guids as text.
struct AssetGuid {
    static const AssetGuid Zero;

    int32_t guidPart1 = 0;
    int32_t guidPart2 = 0;
    int32_t guidPart3 = 0;
    int32_t guidPart4 = 0;

    static AssetGuid From(const Uuid &guid) { return std::bit_cast<AssetGuid>(guid); }
    Uuid Guid() const { return std::bit_cast<Uuid>(*this); }
    std::string ToString() const { return ToText(Guid()); }
    bool operator==(const AssetGuid &) const = default;
};
inline constexpr AssetGuid AssetGuid::Zero{};

}
