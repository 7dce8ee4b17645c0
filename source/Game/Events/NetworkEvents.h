#pragma once

#include "Game/Events/FlowEvent.h"

#include <string>

namespace Tarrowby {

// A call has found the device offline.
struct NetworkOffline : FlowEvent<NetworkOffline> {
    // Where.
    std::string Source;
};
struct NetworkOnline : FlowEvent<NetworkOnline> {};

}
