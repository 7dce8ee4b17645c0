#pragma once

#include "Foundation/Target.h"
#include "Foundation/Types.h"

#include <string>

namespace Tarrowby {

// Turns dollars into the money of the player's store, by what that asks for the product of 0.99 dollars.
class CurrencyLocalizationService final : public Target {
public:
    CurrencyLocalizationService();
    ~CurrencyLocalizationService() override { EndLife(); }
    static void Describe(TypeDescription<CurrencyLocalizationService> type);

    // "3,99 €"
    std::string LocaleCurrencyFormatter(double usdAmount) const;

    // As the store has them, and as developers want them to be.
    double DebugExchangeRate() const { return debugExchangeRate; }
    const std::string &DebugCountry() const { return debugCountry; }
    double OverrideExchangeRate() const { return overrideExchangeRate; }
    const std::string &OverrideCountry() const { return overrideCountry; }
    void SetOverrideExchangeRate(double rate) { overrideExchangeRate = rate; }
    void SetOverrideCountry(std::string code) { overrideCountry = std::move(code); }
    void ResetCurrencyValues();

private:
    void OnStorePrices();

    double debugExchangeRate = 1;
    std::string debugCountry = "US";
    double overrideExchangeRate = 1;
    std::string overrideCountry = "US";
};

}
