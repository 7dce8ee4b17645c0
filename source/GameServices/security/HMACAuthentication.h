#pragma once

#include "GameServices/security/Authentication.h"

namespace gs::environment {
class Environment;
}
namespace gs::system {
class SystemServices;
}

namespace gs::security {

// Signs each request under a key made of the identifier, the game's id and the app's version, which the backend can
// make too.
class HMACAuthentication : public Authentication {
public:
    static constexpr std::string_view SECRET_KEY_SEPARATOR = "|";

    HMACAuthentication(const environment::Environment &env, system::SystemServices &sys);
    static void Describe(TypeDescription<HMACAuthentication> type);

    void UpdateIdentifier(const OptionalText &newIdentifier) override;
    // One without the text of its body, a content type or an encoding is an ArgumentMissingError.
    Dictionary SignRequest(const net::NetworkRequest &request) override;

private:
    std::string GenerateSecretKey() const;

    const system::SystemServices &sys;
    const std::string appVersion;
    const std::string gameId;
    std::string identifier;
    std::string secretKey = GenerateSecretKey();
};

}
