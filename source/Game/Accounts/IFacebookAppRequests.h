#pragma once

#include "Foundation/Signal.h"

#include <string>
#include <vector>

namespace Tarrowby {

// The social network's dialog in which the player picks friends to write to.
class IFacebookAppRequests {
public:
    struct Request {
        std::string message;
        std::string title;
        // Which friends are offered.
        std::vector<std::string> filters;
    };

    virtual ~IFacebookAppRequests() = default;
    virtual void AppRequest(const Request &request, Delegate<void(const std::string &rawResult)> callback) = 0;
};

}
