#pragma once

#include <memory>
#include <mutex>
#include <optional>
#include <string>

namespace Kelvane::CommonSdk {

class ICountryCodeProvider {
public:
    virtual ~ICountryCodeProvider() = default;
    // Two letters, as in ISO 3166.
    virtual std::string CountryCode() = 0;
};

class INativeCountryCode {
public:
    virtual ~INativeCountryCode() = default;
    virtual std::optional<std::string> CountryCode() = 0;
};

// The region in the user's language settings.
class RuntimeCountryCode : public INativeCountryCode {
public:
    std::optional<std::string> CountryCode() override;
};

// Asks the device for its country once. If the device doesn't know it, the region of RuntimeCountryCode is used.
class CountryCodeProvider : public ICountryCodeProvider {
public:
    explicit CountryCodeProvider(std::shared_ptr<INativeCountryCode> nativeCountryCode = nullptr)
        : nativeCountryCode(std::move(nativeCountryCode)) {}

    std::string CountryCode() override;

private:
    std::shared_ptr<INativeCountryCode> nativeCountryCode;
    std::mutex mutex;
    std::optional<std::string> countryCode;
};

}
