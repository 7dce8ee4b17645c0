/*
 * Adds to the general event model what a sale needs: its total length, and a way to end it as soon
 * as the airship is bought.
 */
#include "Game/LiveEvents/Hangar/AirshipVaultGemModel.h"

#include "Game/EventKit/EventSettings.h"
#include "Game/LiveEvents/Hangar/AirshipVaultData.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

// An hour between start and end is 3600000 milliseconds, which gives 3600. The helper takes the 0
// for an open start or end as "never low on time".
int64_t AirshipVaultGemModel::TotalDuration() const {
    const UserEvent &event = GemUserEvent();
    return event->StartsAt && event->EndsAt
               ? (event->EndsAt->UnixMilliseconds() - event->StartsAt->UnixMilliseconds()) / 1000
               : 0;
}
void AirshipVaultGemModel::Complete() {
    MoveTo(GemUserEventState::Rewarded, "The servers don't know yet that the airship has been sold");
}

void AirshipVaultGemModel::Describe(TypeDescription<AirshipVaultGemModel> type) {
    // These keys and types must match what the constructor of AirshipVaultData reads.
    type.Base<AbstractGemModel>().Mark(EventSettings()
                                           .Reads<AirshipVaultData>()
                                           .Has<int32_t>("coins", "maxShown", "minLevel", "discountedCoins")
                                           .Has<std::string>("airshipKey")
                                           .Has<bool>("showNewLabel"));
}
DESCRIBED_TYPE(AirshipVaultGemModel, "Tarrowby.AirshipVaultGemModel")

}
