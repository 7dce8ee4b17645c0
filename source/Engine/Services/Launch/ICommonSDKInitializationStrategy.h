#pragma once

#include <map>
#include <string>

namespace Norvex {

// Starts the client libraries in the order that the game needs.
class ICommonSDKInitializationStrategy {
public:
    virtual ~ICommonSDKInitializationStrategy() = default;
    // The parameters are "appID", "gameID" and "locale".
    virtual void Initialize(const std::map<std::string, std::string> &parameters) = 0;
};

}
