#pragma once

#include <string>

namespace Hostside {

// A secret that the game and its servers share. It has no built-in value, is never shown, and outlives a reset of the
// process-wide state.
template <typename Kind>
class HandedSecret {
public:
    // The secret in Base64: the one that was set, otherwise that of the environment variable.
    static std::string Current();
    // Empty if the environment variable holds no secret.
    static std::string OfEnvironment();

    // Makes the secret the current one until the object is destroyed, which restores the previous secret. Such objects
    // must be destroyed in reverse order.
    explicit HandedSecret(std::string secret);
    ~HandedSecret();
    HandedSecret(const HandedSecret &) = delete;
    HandedSecret &operator=(const HandedSecret &) = delete;

private:
    const std::string secret;
    const HandedSecret *const previous;
};

// The secret with which the game signs requests to its servers' account service.
struct SharedSecret : HandedSecret<SharedSecret> {
    using HandedSecret::HandedSecret;
    static constexpr const char *Variable = "TARROWBY_SHARED_SECRET";
};

// The key with which the designers' workbench changes the live configuration.
struct AdministrationKey : HandedSecret<AdministrationKey> {
    using HandedSecret::HandedSecret;
    static constexpr const char *Variable = "TARROWBY_ADMINISTRATION_KEY";
};

extern template class HandedSecret<SharedSecret>;
extern template class HandedSecret<AdministrationKey>;

}

using namespace Hostside;
