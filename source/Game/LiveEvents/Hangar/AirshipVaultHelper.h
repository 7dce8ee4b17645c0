#pragma once

#include "Game/LiveEvents/Hangar/AirshipVaultData.h"
#include "Game/LiveEvents/Hangar/IAirshipVaultHelper.h"

namespace Tarrowby {

class AirshipVaultGemModel;
class AirshipVaultPurchaseContext;

// Finds the running sale of an airship, and sells the airship.
class AirshipVaultHelper final : public IAirshipVaultHelper, public Target {
public:
    // A sale is low on time in its last fifteen minutes. If it takes less than an hour, the last quarter of its
    // duration counts instead.
    static constexpr int64_t fifteenMinutesInSeconds = 900;

    AirshipVaultHelper();

    int64_t TimeLeft() const override;
    bool IsOnLowTime() const override;
    int32_t GetCostInCoins() const { return eventData ? eventData->Coins : 0; }
    // -1 without a discount.
    int32_t DiscountedCostInCoins() const { return eventData ? eventData->DiscountedCoins : -1; }
    bool ContainsDiscountedCoins() const { return DiscountedCostInCoins() != -1; }
    int32_t GetFinalCostInCoins() const override {
        return ContainsDiscountedCoins() ? DiscountedCostInCoins() : GetCostInCoins();
    }
    bool GetShowNewLabel() const { return eventData && eventData->ShowNewLabel; }
    std::string AirshipKey() const override { return eventData ? eventData->AirshipKey : ""; }
    bool DoesUserOwnVaultAirship() const override;
    bool IsAirshipAvailable() const override;
    int32_t MaxPopupShown() const override { return eventData ? eventData->MaxShown : -1; }
    int32_t NumShown() const override;
    void SetNumShown(int32_t count);
    // Counts a showing of the popup, up to MaxPopupShown.
    void IncrementShown();

    // Calls back with false if nothing is for sale, or if the player has the airship already.
    void Purchase(const Delegate<void(bool)> &onComplete) override;

    static void Describe(TypeDescription<AirshipVaultHelper> type);

private:
    void FindEvent();
    // Raises AirshipVaultEnded once when the sale is over.
    void CheckEnd();
    void OnBought(bool success, const Delegate<void(bool)> &onComplete);

    Ref<AirshipVaultGemModel> eventModel;
    std::optional<AirshipVaultData> eventData;
    bool isSelling = false;
    std::shared_ptr<AirshipVaultPurchaseContext> purchase;
};

}
