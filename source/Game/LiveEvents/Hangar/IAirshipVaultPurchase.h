#pragma once

namespace Tarrowby {

// Marks what is bought in the airship vault.
class IAirshipVaultPurchase {
public:
    virtual ~IAirshipVaultPurchase() = default;
};

}
