#pragma once

#include "MatchGame/Board/BlockModel.h"

#include <compare>

namespace MatchGame {

// The sign and the number of a portal's block. An inlet leads to the outlet that has the same ones; without a number
// that is 0.
struct PortalKey {
    explicit PortalKey(const BlockModel &block)
        : variantIndex(block.VariantIndex()), id(block.GetDataField(BlockDataField::Key::PortalId, true)) {}
    auto operator<=>(const PortalKey &) const = default;

    int32_t variantIndex;
    int32_t id;
};

}
