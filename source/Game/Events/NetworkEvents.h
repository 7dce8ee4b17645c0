#pragma once

#include "Game/Events/FlowEvent.h"

#include <string>

namespace Tarrowby {

// A call has found the device offline.
struct NetworkOffline : FlowEvent<NetworkOffline> {
    // Where.
    std::string Source;
};
// What has failed for want of a connection can be asked for again.
struct NetworkOnline : FlowEvent<NetworkOnline> {};

}
