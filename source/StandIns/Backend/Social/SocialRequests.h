#pragma once

#include "StandIns/Backend/Http/Exchange.h"

#include <vector>

// What the services for profiles, friends and links have in common.
namespace StandIns {

// A refusal whose JSON body has the form that the clients of these services read.
Refusal SocialRefusal(int status, std::string_view detail);

// The JSON object of a request. More than a player may store is refused.
Dictionary BoundedBody(const Request &request);
// The "ids" in the body, each once.
std::vector<std::string> IdsInBody(const Request &request);

}
