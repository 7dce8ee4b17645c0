#pragma once

#include "Engine/Utilities/Future.h"
#include "GameServices/Client.h"

namespace Norvex {

// Bound from the start: gives the client of the game services once that is ready.
using ClientFuture = Future<gs::Client *>;

}
