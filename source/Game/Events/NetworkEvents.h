#pragma once

#include "Game/Events/FlowEvent.h"

#include <string>

namespace Tarrowby {

// A request has failed because the device is offline.
struct NetworkOffline : FlowEvent<NetworkOffline> {
    // The place in the code that has reported this.
    std::string Source;
};
// The device is online again, so requests that have failed can be repeated.
struct NetworkOnline : FlowEvent<NetworkOnline> {};

}
