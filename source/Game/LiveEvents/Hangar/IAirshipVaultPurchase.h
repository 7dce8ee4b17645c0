#pragma once

namespace Tarrowby {

// Implemented by purchases in the airship vault, to tell them from other sources of rewards.
class IAirshipVaultPurchase {
public:
    virtual ~IAirshipVaultPurchase() = default;
};

}
