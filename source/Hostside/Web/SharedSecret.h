#pragma once

#include <string>

namespace Hostside {

// A secret that the game and its servers share. It has no built-in value, is never shown, and outlives a reset of the
// process-wide state.
template <typename Kind>
class HandedSecret {
public:
    // In Base64. Outside any scope it is that of the environment.
    static std::string Current();
    // Empty where the variable holds none.
    static std::string OfEnvironment();

    // Makes it the current one until the object ends. They end in reverse order.
    explicit HandedSecret(std::string secret);
    ~HandedSecret();
    HandedSecret(const HandedSecret &) = delete;
    HandedSecret &operator=(const HandedSecret &) = delete;

private:
    const std::string secret;
    const HandedSecret *const previous;
};

// With which the game signs for its servers' account service.
struct SharedSecret : HandedSecret<SharedSecret> {
    using HandedSecret::HandedSecret;
    static constexpr const char *Variable = "TARROWBY_SHARED_SECRET";
};

// With which the designers' workbench changes the live configuration.
struct AdministrationKey : HandedSecret<AdministrationKey> {
    using HandedSecret::HandedSecret;
    static constexpr const char *Variable = "TARROWBY_ADMINISTRATION_KEY";
};

extern template class HandedSecret<SharedSecret>;
extern template class HandedSecret<AdministrationKey>;

}

using namespace Hostside;
