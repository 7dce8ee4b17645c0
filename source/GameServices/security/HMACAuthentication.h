#pragma once

#include "GameServices/security/Authentication.h"

namespace gs::environment {
class Environment;
}
namespace gs::system {
class SystemServices;
}

namespace gs::security {

// Signs each request with a key that is made of the identifier, the game's id and the app's version, so that the
// backend can make it, too.
class HMACAuthentication : public Authentication {
public:
    static constexpr std::string_view SECRET_KEY_SEPARATOR = "|";

    HMACAuthentication(const environment::Environment &env, system::SystemServices &sys);
    static void Describe(TypeDescription<HMACAuthentication> type);

    void UpdateIdentifier(const OptionalText &newIdentifier) override;
    // Throws an ArgumentMissingError if the request lacks the text of its body, a content type or an encoding.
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
