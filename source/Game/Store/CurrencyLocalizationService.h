#pragma once

#include "Foundation/Target.h"
#include "Foundation/Types.h"

#include <string>

namespace Tarrowby {

// Converts dollars into the currency of the player's store. The exchange rate follows from the store's price for the
// product of 0.99 dollars.
class CurrencyLocalizationService final : public Target {
public:
    CurrencyLocalizationService();
    ~CurrencyLocalizationService() override { EndLife(); }
    static void Describe(TypeDescription<CurrencyLocalizationService> type);

    // The price in the currency of the player's store, such as "3,99 €".
    std::string LocaleCurrencyFormatter(double usdAmount) const;

    // "Debug" stands for the rate and country of the player's store, "Override" for those that developers have set
    // instead.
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
