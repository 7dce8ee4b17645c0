/*
 * Decides whether paying on the web can be offered, from two switches in the configuration and the
 * answer of ApplePay. That answer is always false here, so a configuration with onlyWithApplePay
 * set makes the payment link unavailable.
 */
#include "Game/Configuration/Economy/PaymentLinkConfig.h"

#include "Engine/Services/Configuration/ConfigRootHandler.h"
#include "Engine/Services/Logging/TypedLogger.h"
#include "Engine/Services/Services.h"
#include "Foundation/Format.h"

namespace Tarrowby {

using namespace Norvex;

bool ApplePay::CanMakePayments() {
    Services::GetLogger<ApplePay>().Info(
        "[ApplePay] canMakePayments=false. Apple Pay is only checked on an iOS device build.");
    return false;
}

bool PaymentLinkConfig::IsAvailableOnThisDevice() const {
    // Asked even if onlyWithApplePay is off, so that the log below can always show the answer.
    const bool canMakePayments = ApplePay::CanMakePayments();
    // With enable on and onlyWithApplePay off the result is true, whatever ApplePay says. With
    // enable off it is false in any case.
    const bool available = enable && (!onlyWithApplePay || canMakePayments);
    Services::GetLogger<PaymentLinkConfig>().Info("[ApplePay] IsAvailableOnThisDevice enable={0} onlyWithApplePay={1} "
                                                  "toggleDefault={2} canMakePayments={3} available={4}",
                                                  enable, onlyWithApplePay, ToggleDefault, canMakePayments, available);
    return available;
}

void PaymentLinkConfig::FromObject(const Value &value) {
    // A fresh object supplies the defaults, so the initialisers in the header are the one place to
    // change them, and a key that is gone doesn't keep its earlier value.
    const PaymentLinkConfig defaults;
    ConfigReader(value)
        .ReadDefaulted("enable", enable, defaults.enable)
        .ReadDefaulted("extraCoinsPercentage", ExtraCoinsPercentage, defaults.ExtraCoinsPercentage)
        .ReadDefaulted("toggleDefault", ToggleDefault, defaults.ToggleDefault)
        .ReadDefaulted("onlyWithApplePay", onlyWithApplePay, defaults.onlyWithApplePay);
}

void PaymentLinkConfig::Describe(TypeDescription<PaymentLinkConfig> type) {
    type.Mark(ConfigRootAttribute{"paymentLink"});
}
DESCRIBED_TYPE(PaymentLinkConfig, "Tarrowby.PaymentLinkConfig")
DESCRIBED_TYPE(ConfigRootHandler<PaymentLinkConfig>, "Tarrowby.PaymentLinkConfigHandler")

}
