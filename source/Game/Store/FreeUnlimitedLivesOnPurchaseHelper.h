#pragma once

#include "Foundation/Types.h"

#include <cstdint>
#include <optional>

namespace Tarrowby {

class HardStoreItem;

// Who buys for money gets some time of unlimited lives on top, once in a while.
class FreeUnlimitedLivesOnPurchaseHelper {
public:
    // The minutes that a purchase of the item would bring; 0 for none. While a store is open, as of its opening.
    int32_t GetFreeUnlimitedLives(const HardStoreItem &item) const;

    // On or off, whatever the configuration says.
    void OverrideFreeUnlimitedLivesEnabled(bool value) { isEnabledOverride = value; }
    void ResetOverride() { isEnabledOverride.reset(); }

    static void Describe(TypeDescription<FreeUnlimitedLivesOnPurchaseHelper> type);

private:
    std::optional<bool> isEnabledOverride;
};

}
