#pragma once

#include "Engine/Services/Configuration/ConfigRoot.h"

namespace Tarrowby {

struct ApplePay {
    // Always false, since this build can't ask the device.
    static bool CanMakePayments();
};

// Paying on the web in place of the device's store.
class PaymentLinkConfig final : public Norvex::AbstractConfigRoot {
public:
    // The additional coins that the player gets when he pays on the web, in per cent.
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
