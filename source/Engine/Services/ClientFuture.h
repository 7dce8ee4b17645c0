#pragma once

#include "Engine/Utilities/Future.h"
#include "GameServices/Client.h"

namespace Norvex {

// Gives the client of the game services once that is ready. Bound as a service from the start.
using ClientFuture = Future<gs::Client *>;

}
