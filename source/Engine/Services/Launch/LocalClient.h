#pragma once

#include "GameServices/Client.h"

#include <memory>

namespace Norvex {

class EnvironmentData;

// Answers as the client of the game services without asking any backend: the configuration is the one that came with
// the app, and the player's state stays on this device.
std::shared_ptr<gs::Client> MakeLocalClient(const EnvironmentData &environment, const Dictionary &baseConfig,
                                            const Dictionary &baseState);

}
