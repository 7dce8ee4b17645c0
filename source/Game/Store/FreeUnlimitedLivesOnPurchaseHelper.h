#pragma once

#include "Foundation/Types.h"

#include <cstdint>
#include <optional>

namespace Tarrowby {

class HardStoreItem;

// Adds some time of unlimited lives to purchases for money, at most once within a cooldown.
class FreeUnlimitedLivesOnPurchaseHelper {
public:
    // The minutes that a purchase of the item would add; 0 for none, as in the cooldown after the last free lives. The
    // cooldown doesn't end while a store is open.
    int32_t GetFreeUnlimitedLives(const HardStoreItem &item) const;

    // Turns the free time on or off, whatever the configuration says.
    void OverrideFreeUnlimitedLivesEnabled(bool value) { isEnabledOverride = value; }
    void ResetOverride() { isEnabledOverride.reset(); }

    static void Describe(TypeDescription<FreeUnlimitedLivesOnPurchaseHelper> type);

private:
    std::optional<bool> isEnabledOverride;
};

}
