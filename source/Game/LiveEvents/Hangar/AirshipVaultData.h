#pragma once

#include "Game/EventKit/Components/ScriptableStartGemModelValidator.h"

namespace Tarrowby {

// The sale of an airship as designers define it. A missing value without a default is an error.
struct AirshipVaultData {
    explicit AirshipVaultData(const Dictionary &data);

    int32_t Coins = 0;
    int32_t MaxShown = 0;
    // The level that the player must have unlocked.
    int32_t MinLevel = 0;
    std::string AirshipKey;
    bool ShowNewLabel = false;
    // -1 without a discount.
    int32_t DiscountedCoins = -1;
};

class ScriptableStartAirshipVaultGemModelValidator final : public ScriptableStartGemModelValidator {
public:
    bool IsDataValid(const StartGemModelContext &context) override;
    static void Describe(TypeDescription<ScriptableStartAirshipVaultGemModelValidator> type);
};

}
