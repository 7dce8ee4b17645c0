/*
 * Turns a list of regions into a lookup from country code to age limits. Init has to run first and
 * fills the map and the default region; ForCountry then reads both and completes the region it
 * finds from the default on the spot.
 */
#include "ComplianceSdk/AgeMapper.h"

#include "CommonSdk/Settings/Prefs.h"
#include "Foundation/Format.h"

namespace Kelvane::ComplianceSdk {

void Ages::FillFromDefault(const Ages &defaults) {
    // Without an age gate the region's own limits are dropped too: ageGate false with adult 18
    // ends with neither limit.
    if (!ageGate) {
        adult = teen = std::nullopt;
        return;
    }
    if (!adult)
        adult = defaults.adult;
    if (!teen)
        teen = defaults.teen;
}

void BaseAgeMapper::Init() {
    if (isBuilt)
        return;
    const RegionRules rules = LoadCountyRules();
    decltype(countryMap) built;
    const Ages *found = nullptr;
    for (const Ages &region : rules.Regions) {
        if (!region.countries || region.countries->empty()) {
            // The exchange returns the default found before, so the second region without
            // countries throws. An empty list counts as no countries.
            if (std::exchange(found, &region))
                throw FormatError(
                    "More than one default section detected (no countries specified) in age-mapper.json!");
            continue;
        }
        for (const std::string &code : *region.countries) {
            if (!built.emplace(code, region).second)
                throw FormatError(
                    Format("Country code '{0}' is defined in two or more regions in the age-mapper.json file.", code));
        }
    }
    // The members change only after all regions have passed, so a throw leaves the mapper as it
    // was.
    countryMap = std::move(built);
    if (found)
        defaultRegion = *found;
    isBuilt = true;
}

const IAges &BaseAgeMapper::ForCountry(std::string_view countryCode) {
    const auto found = countryMap.find(countryCode);
    if (found == countryMap.end())
        return defaultRegion;
    // Changes the entry in the map itself; doing it again on the next call gives the same values.
    found->second.FillFromDefault(defaultRegion);
    return found->second;
}

std::vector<std::string> BaseAgeMapper::CountryCodes() const {
    std::vector<std::string> codes;
    for (const auto &[code, region] : countryMap)
        codes.push_back(code);
    return codes;
}

RegionRules HostsideAgeMapper::LoadCountyRules() { return CommonSdk::KelvanePrefs::Get<RegionRules>("age-map"); }

void Ages::Describe(TypeDescription<Ages> type) {
    type.Field<&Ages::countries>("countries")
        .Field<&Ages::ageGate>("ageGate")
        .Field<&Ages::adult>("adult")
        .Field<&Ages::teen>("teen");
}

void RegionRules::Describe(TypeDescription<RegionRules> type) { type.Field<&RegionRules::Regions>("regions"); }

}
