#pragma once

#include <map>
#include <string>

namespace Norvex {

// Starts the client libraries in their order, as the game needs them.
class ICommonSDKInitializationStrategy {
public:
    virtual ~ICommonSDKInitializationStrategy() = default;
    // With "appID", "gameID" and "locale".
    virtual void Initialize(const std::map<std::string, std::string> &parameters) = 0;
};

}
