#pragma once

#include <optional>
#include <string>

namespace Tarrowby {

// The account that the player is signed in with.
class IAuthService {
public:
    virtual ~IAuthService() = default;
    // None while nobody is signed in.
    virtual std::optional<std::string> PlayerId() const = 0;
};

}
