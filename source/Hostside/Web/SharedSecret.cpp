#include "Hostside/Web/SharedSecret.h"

#include "Foundation/Bytes.h"
#include "Foundation/Errors.h"
#include "Hostside/Frames/Console.h"

#include <atomic>
#include <cstdlib>

namespace Hostside {

static constinit std::atomic<const SharedSecret *> currentSecret = nullptr;

std::string SharedSecret::Current() {
    const SharedSecret *scope = currentSecret;
    return scope ? scope->secret : OfEnvironment();
}

std::string SharedSecret::OfEnvironment() {
    const char *setting = std::getenv(Variable);
    try {
        return ToBase64(FromBase64(setting ? setting : ""));
    } catch (const FormatError &) {
        Console::Error(std::string(Variable) + " is not in Base64");
        return "";
    }
}

SharedSecret::SharedSecret(std::string secret) : secret(std::move(secret)), previous(currentSecret.exchange(this)) {}

SharedSecret::~SharedSecret() { currentSecret = previous; }

}
