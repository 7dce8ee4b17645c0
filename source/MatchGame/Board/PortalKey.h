#pragma once

#include "MatchGame/Board/BlockModel.h"

#include <compare>

namespace MatchGame {

// The variant and the number of a portal's block; 0 if it has no number. An inlet leads to the outlet with the same
// key.
struct PortalKey {
    explicit PortalKey(const BlockModel &block)
        : variantIndex(block.VariantIndex()), id(block.GetDataField(BlockDataField::Key::PortalId, true)) {}
    auto operator<=>(const PortalKey &) const = default;

    int32_t variantIndex;
    int32_t id;
};

}
