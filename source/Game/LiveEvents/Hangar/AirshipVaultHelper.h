#pragma once

#include "Game/LiveEvents/Hangar/AirshipVaultData.h"
#include "Game/LiveEvents/Hangar/IAirshipVaultHelper.h"

namespace Tarrowby {

class AirshipVaultGemModel;
class AirshipVaultPurchaseContext;

// Follows the sale that runs, and sells.
class AirshipVaultHelper final : public IAirshipVaultHelper, public Target {
public:
    // In seconds. A short sale is low on time in its last quarter.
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
    // No further than the limit.
    void IncrementShown();

    // Fails where there is nothing for sale, and for who has it.
    void Purchase(const Delegate<void(bool)> &onComplete) override;

    static void Describe(TypeDescription<AirshipVaultHelper> type);

private:
    void FindEvent();
    // Tells once that what was for sale no longer is.
    void CheckEnd();
    void OnBought(bool success, const Delegate<void(bool)> &onComplete);

    Ref<AirshipVaultGemModel> eventModel;
    std::optional<AirshipVaultData> eventData;
    bool isSelling = false;
    std::shared_ptr<AirshipVaultPurchaseContext> purchase;
};

}
