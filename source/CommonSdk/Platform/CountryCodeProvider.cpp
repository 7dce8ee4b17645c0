/*
 * Finds the user's country code under a lock and keeps the first one found, so that later calls
 * ask neither source again.
 */
#include "CommonSdk/Platform/CountryCodeProvider.h"

#include "Hostside/Device/Device.h"

namespace Kelvane::CommonSdk {

std::optional<std::string> RuntimeCountryCode::CountryCode() { return Device::Region(); }

std::string CountryCodeProvider::CountryCode() {
    const std::lock_guard lock(mutex);
    if (!countryCode && nativeCountryCode)
        countryCode = nativeCountryCode->CountryCode();
    if (!countryCode)
        countryCode = RuntimeCountryCode().CountryCode();
    return *countryCode;
}

}
