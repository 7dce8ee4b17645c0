/*
 * Keeps track of the current airship sale and carries out its purchase. FindEvent runs at
 * construction and whenever the event models are updated, and loads the model and its settings.
 * CheckEnd runs every second and notices when the sale stops. Purchase hands a context to the
 * purchase service, and OnBought then completes the event and raises AirshipVaultEnded itself.
 */
#include "Game/LiveEvents/Hangar/AirshipVaultHelper.h"

#include "Game/Airships/AirshipClaimPopupConfig.h"
#include "Game/Airships/IAirshipService.h"
#include "Game/Events/MapEvents.h"
#include "Game/LiveEvents/Hangar/AirshipVaultGemModel.h"
#include "Game/LiveEvents/Hangar/AirshipVaultPurchaseContext.h"
#include "Game/Store/IPurchaseService.h"

#include "Engine/LiveEvents/GemEvents.h"
#include "Engine/LiveEvents/IEventModelManager.h"
#include "Engine/Services/EventService.h"
#include "Engine/Services/Logging/CaughtExceptionLogger.h"
#include "Engine/Services/SecondTicker.h"
#include "Engine/Services/Services.h"
#include "Engine/UI/Screens/IPopupService.h"
#include "Foundation/Describe.h"

namespace Tarrowby {

using namespace Norvex;

AirshipVaultHelper::AirshipVaultHelper() {
    Services::Event()->AddEventHandler<GemModelsUpdatedEvent>(this, &AirshipVaultHelper::FindEvent);
    SecondTicker::Follow({this, &AirshipVaultHelper::CheckEnd});
    FindEvent();
}

void AirshipVaultHelper::FindEvent() {
    const ServiceRef<IEventModelManager> events;
    eventModel = events ? events->GetFirstEventByType<AirshipVaultGemModel>() : nullptr;
    // Drops the old settings first, so that a failed read below can't leave the price of an
    // earlier sale. Without settings the getters return their defaults, such as a price of 0 and
    // an empty key.
    eventData.reset();
    if (!eventModel)
        return;
    try {
        eventData.emplace(eventModel->ConfigTree());
    } catch (const std::exception &) {
        CaughtExceptionLogger::Error<AirshipVaultHelper>();
    }
}
void AirshipVaultHelper::CheckEnd() {
    // Raises the signal only on the change from selling to not selling. Since isSelling starts as
    // false, a sale that was never seen running raises nothing.
    const bool wasSelling = std::exchange(isSelling, IsAirshipAvailable());
    if (wasSelling && !isSelling)
        RaiseAirshipVaultEnded();
}

// The model counts in milliseconds. The division rounds down, so 1999 becomes 1, and the last 999
// milliseconds count as 0.
int64_t AirshipVaultHelper::TimeLeft() const { return eventModel ? eventModel->TimeLeft() / 1000 : 0; }
bool AirshipVaultHelper::IsOnLowTime() const {
    const int64_t total = eventModel ? eventModel->TotalDuration() : 0;
    // A sale of two hours has 7200 seconds, a quarter is 1800, so the limit is 900. A sale of 20
    // minutes has 1200 seconds, so it is low on time from 300 seconds on.
    return total > 0 && std::min(fifteenMinutesInSeconds, total / 4) >= TimeLeft();
}

bool AirshipVaultHelper::DoesUserOwnVaultAirship() const {
    const ServiceRef<IAirshipService> airships;
    return airships && airships->DoesUserOwnAirship(AirshipKey());
}
bool AirshipVaultHelper::IsAirshipAvailable() const {
    return eventModel && eventModel->IsActive() && !DoesUserOwnVaultAirship();
}

int32_t AirshipVaultHelper::NumShown() const { return eventModel ? eventModel->NumShown() : 0; }
void AirshipVaultHelper::SetNumShown(int32_t count) {
    if (eventModel)
        eventModel->SetNumShown(count);
}
void AirshipVaultHelper::IncrementShown() {
    // With a MaxShown of 3 the count stops at 3, however often the popup is shown afterwards.
    if (eventData && NumShown() < eventData->MaxShown)
        SetNumShown(NumShown() + 1);
}

void AirshipVaultHelper::Purchase(const Delegate<void(bool)> &onComplete) {
    // The settings are checked separately, because a model can be active although its settings
    // couldn't be read.
    if (!IsAirshipAvailable() || !eventData)
        return onComplete(false);
    // Held in a member, because OnBought still needs the context after this method has returned.
    purchase = std::make_shared<AirshipVaultPurchaseContext>();
    purchase->productId = "item_airship_vault";
    purchase->CostInCoins = GetFinalCostInCoins();
    purchase->AirshipKey = AirshipKey();
    purchase->HideRewardFlow = true;
    purchase->onComplete = {this, [this, onComplete](bool success) { OnBought(success, onComplete); }};
    ServiceRef<IPurchaseService>()->Purchase(*purchase);
}
void AirshipVaultHelper::OnBought(bool success, const Delegate<void(bool)> &onComplete) {
    if (success) {
        // Takes the key from the purchase, since the event and its settings may have been replaced
        // while the purchase was running.
        Services::Popup()->SetNextPopup(std::make_shared<AirshipClaimPopupConfig>(purchase->AirshipKey));
        if (eventModel)
            eventModel->Complete();
        // Without this, the next CheckEnd would see the sale stop and raise the signal a second
        // time.
        isSelling = false;
        RaiseAirshipVaultEnded();
        Services::Event()->Dispatch<UpdateBadgeManagerEvent>();
    }
    onComplete(success);
}

void AirshipVaultHelper::Describe(TypeDescription<AirshipVaultHelper> type) {
    type.Interface<IAirshipVaultHelper>().Constructor<>();
}
DESCRIBED_TYPE(AirshipVaultHelper, "Tarrowby.AirshipVaultHelper")

}
