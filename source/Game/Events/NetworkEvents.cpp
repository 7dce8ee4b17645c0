/*
 * Describes the events for losing and regaining the connection.
 */
#include "Game/Events/NetworkEvents.h"

#include "Foundation/Describe.h"

namespace Tarrowby {

DESCRIBED_TYPE(NetworkOffline, "Tarrowby.NetworkOffline")
DESCRIBED_TYPE(NetworkOnline, "Tarrowby.NetworkOnline")

}
