#pragma once

namespace Tarrowby {

// Marks purchases in the airship vault.
class IAirshipVaultPurchase {
public:
    virtual ~IAirshipVaultPurchase() = default;
};

}
