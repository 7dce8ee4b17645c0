#pragma once

#include "Engine/Services/IGameEvent.h"
#include "GameServices/configuration/ConfigChangedArgs.h"

#include <memory>

namespace Norvex {

// The configuration has been built anew. The change names the top-level keys that it touched; without any, or without a
// change, which is so the first time, everything may be new.
struct ConfigChangeEvent : GameEvent<ConfigChangeEvent> {
    ConfigChangeEvent() = default;
    explicit ConfigChangeEvent(std::shared_ptr<gs::configuration::ConfigChangedArgs> args)
        : ConfigChangedArgs(std::move(args)) {}

    std::shared_ptr<gs::configuration::ConfigChangedArgs> ConfigChangedArgs;
};

}
