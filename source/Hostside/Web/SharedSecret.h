#pragma once

#include <string>

namespace Hostside {

// The setting with which the game signs for its servers' account service. It has no built-in value, is never shown, and
// outlives a reset of the process-wide state.
class SharedSecret {
public:
    static constexpr const char *Variable = "TARROWBY_SHARED_SECRET";

    // In Base64. Outside any scope it is that of the environment.
    static std::string Current();
    // Empty where the variable holds none.
    static std::string OfEnvironment();

    // Makes it the current one until the object ends. They end in reverse order.
    explicit SharedSecret(std::string secret);
    ~SharedSecret();
    SharedSecret(const SharedSecret &) = delete;
    SharedSecret &operator=(const SharedSecret &) = delete;

private:
    const std::string secret;
    const SharedSecret *const previous;
};

}

using namespace Hostside;
