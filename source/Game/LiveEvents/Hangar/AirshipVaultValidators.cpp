/*
 * Decides whether the badge of the vault may appear and whether its popup may open by itself. Both
 * refuse if the vault service doesn't exist.
 */
#include "Game/EventKit/EventValidators.h"
#include "Game/LiveEvents/Hangar/IAirshipVaultHelper.h"

namespace Tarrowby {

using namespace Norvex;

RULE_VALIDATOR(AirshipVaultBadgeValidator, EventModelRule, ) {
    const auto vault = FindService<IAirshipVaultHelper>();
    return vault && !vault->DoesUserOwnVaultAirship();
}

// Lets the vault's popup open by itself, but only once until the app ends.
class AirshipVaultPopupSequencerValidator final : public AssetValidator {
public:
    bool IsValid() override {
        const auto vault = FindService<IAirshipVaultHelper>();
        // A limit of 3 refuses from the third counted showing on, a limit of 0 refuses at once,
        // and a negative one never does.
        if (alreadyRun || !vault || (vault->MaxPopupShown() >= 0 && vault->NumShown() >= vault->MaxPopupShown()))
            return false;
        // Stays false while nothing is for sale, so a sale that starts later still gets its popup.
        alreadyRun = vault->IsAirshipAvailable();
        return alreadyRun;
    }

    static void Describe(TypeDescription<AirshipVaultPopupSequencerValidator> type) { type.Base<AssetValidator>(); }

private:
    bool alreadyRun = false;
};
DESCRIBED_TYPE(AirshipVaultPopupSequencerValidator, "Tarrowby.AirshipVaultPopupSequencerValidator")

}
