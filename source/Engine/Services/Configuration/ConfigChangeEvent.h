#pragma once

#include "Engine/Services/IGameEvent.h"
#include "GameServices/configuration/ConfigChangedArgs.h"

#include <memory>

namespace Norvex {

// Sent whenever the configuration has been built, with the top-level keys that have changed. If there are none, or the
// arguments are null, everything may be new.
struct ConfigChangeEvent : GameEvent<ConfigChangeEvent> {
    ConfigChangeEvent() = default;
    explicit ConfigChangeEvent(std::shared_ptr<gs::configuration::ConfigChangedArgs> args)
        : ConfigChangedArgs(std::move(args)) {}

    std::shared_ptr<gs::configuration::ConfigChangedArgs> ConfigChangedArgs;
};

}
