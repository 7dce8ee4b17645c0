#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

struct ApplePay {
    // Always false on this kind of device.
    static bool CanMakePayments();
};

// Paying on the web in place of the device's store.
class PaymentLinkConfig final : public Norvex::AbstractConfigRoot {
public:
    // How many more coins the player gets when he pays on the web.
    int32_t ExtraCoinsPercentage = 0;
    // Whether paying on the web is selected for a player who hasn't chosen yet.
    bool ToggleDefault = false;

    bool IsAvailableOnThisDevice() const;

    void FromObject(const Value &value) override;
    static void Describe(TypeDescription<PaymentLinkConfig> type);

private:
    bool enable = false;
    bool onlyWithApplePay = false;
};

}
