/*
 * Checks the popup validator of the airship sale against a fake helper, bound as the service,
 * whose flags and numbers are facts that the case sets by text.
 */
#include "Game/ValidatorCases.h"

#include "Engine/Services/Services.h"
#include "Game/LiveEvents/Hangar/IAirshipVaultHelper.h"

namespace Tarrowby {
namespace {

struct FakeVault : IAirshipVaultHelper {
    // The case sets neither the key nor a purchase, so both are fixed stubs, and Purchase never
    // calls its delegate.
    std::string AirshipKey() const override { return ""; }
    void Purchase(const Delegate<void(bool)> &) override {}
    FACT(bool, DoesUserOwnVaultAirship)
    FACT(bool, IsAirshipAvailable)
    FACT(int32_t, GetFinalCostInCoins)
    FACT(int64_t, TimeLeft)
    FACT(bool, IsOnLowTime)
    FACT(int32_t, MaxPopupShown)
    FACT(int32_t, NumShown)
};

const ValidatorCases
    cases([] { Norvex::Services::Container().BindInstance<IAirshipVaultHelper>(std::make_shared<FakeVault>()); },
          {{"AirshipVaultPopupSequencerValidator", "MaxPopupShown=-1 NumShown=2 IsAirshipAvailable",
            "MaxPopupShown=2 IsAirshipAvailable=0", false}});

}
}
