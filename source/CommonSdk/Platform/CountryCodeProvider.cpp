#include "CommonSdk/Platform/CountryCodeProvider.h"

#include "Foundation/Culture.h"

#include <cstdlib>
#include <string_view>

namespace Kelvane::CommonSdk {

// "US" in "en_US.UTF-8" and "en-US".
static std::optional<std::string> RegionIn(std::string_view locale) {
    const size_t start = locale.find_first_of("_-");
    if (start == std::string_view::npos)
        return std::nullopt;
    const std::string_view region = locale.substr(start + 1, locale.find_first_of(".@") - start - 1);
    return region.size() == 2 ? std::optional(std::string(region)) : std::nullopt;
}

std::optional<std::string> RuntimeCountryCode::CountryCode() {
    for (const char *name : {"LC_ALL", "LC_CTYPE", "LANG"}) {
        const char *locale = std::getenv(name);
        if (std::optional<std::string> region = RegionIn(locale ? locale : ""))
            return region;
    }
    return RegionIn(cultureName);
}

std::string CountryCodeProvider::CountryCode() {
    const std::lock_guard lock(mutex);
    if (!countryCode && nativeCountryCode)
        countryCode = nativeCountryCode->CountryCode();
    if (!countryCode)
        countryCode = RuntimeCountryCode().CountryCode();
    return *countryCode;
}

}
