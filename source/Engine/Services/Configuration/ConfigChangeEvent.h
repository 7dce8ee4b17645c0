#pragma once

#include "Engine/Services/IGameEvent.h"
#include "GameServices/configuration/ConfigChangedArgs.h"

#include <memory>

namespace Norvex {

// Sent when the configuration has been built again. The change names the top-level keys that it has touched. If it
// names none or is null, as the first time, everything may be new.
struct ConfigChangeEvent : GameEvent<ConfigChangeEvent> {
    ConfigChangeEvent() = default;
    explicit ConfigChangeEvent(std::shared_ptr<gs::configuration::ConfigChangedArgs> args)
        : ConfigChangedArgs(std::move(args)) {}

    std::shared_ptr<gs::configuration::ConfigChangedArgs> ConfigChangedArgs;
};

}
