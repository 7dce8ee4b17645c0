#pragma once

#include "Foundation/Types.h"

#include <map>
#include <optional>
#include <string>
#include <vector>

// The ages from which players count as teens and adults, country by country.
namespace Kelvane::ComplianceSdk {

class IAges {
public:
    virtual ~IAges() = default;
    // Whether players are asked for their age at all.
    virtual bool AgeGate() const = 0;
    // The youngest age of the class. If it is missing, nobody is in the class.
    virtual std::optional<int32_t> Adult() const = 0;
    virtual std::optional<int32_t> Teen() const = 0;
};

// The age limits of one region. The region without countries is the default.
struct Ages final : IAges {
    bool AgeGate() const override { return ageGate; }
    std::optional<int32_t> Adult() const override { return adult; }
    std::optional<int32_t> Teen() const override { return teen; }
    void FillFromDefault(const Ages &defaults);

    static void Describe(TypeDescription<Ages> type);

    std::optional<std::vector<std::string>> countries;
    bool ageGate = true;
    std::optional<int32_t> adult;
    std::optional<int32_t> teen;
};

struct RegionRules {
    static void Describe(TypeDescription<RegionRules> type);

    std::vector<Ages> Regions;
};

class IAgeMapper {
public:
    virtual ~IAgeMapper() = default;
    virtual void Init() = 0;
    // Must be called after Init. Upper and lower case must be as in RegionRules: "US", not "us".
    virtual const IAges &ForCountry(std::string_view countryCode) = 0;
};

// Countries that aren't listed in any region belong to the default region. If there is none, their players are asked
// for their age, and count as children.
class BaseAgeMapper : public IAgeMapper {
public:
    // Reads the rules once. Rules that contradict themselves throw a FormatError, and are read again the next time.
    void Init() override;
    const IAges &ForCountry(std::string_view countryCode) override;
    std::vector<std::string> CountryCodes() const;

private:
    virtual RegionRules LoadCountyRules() = 0;

    bool isBuilt = false;
    std::map<std::string, Ages, std::less<>> countryMap;
    Ages defaultRegion;
};

// Reads the rules from content/kv-settings/age-map.json.
class HostsideAgeMapper final : public BaseAgeMapper {
    RegionRules LoadCountyRules() override;
};

}
