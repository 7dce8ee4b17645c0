#pragma once

#include <string>

namespace Tarrowby {

// The screen that tells a player who arrives what is going on.
class IWelcomeService {
public:
    virtual ~IWelcomeService() = default;
    virtual bool HasActiveEvents() const = 0;
};

// The component of an event that says how its tile looks.
class IWelcomeScreenEventConfig {
public:
    virtual ~IWelcomeScreenEventConfig() = default;
    virtual std::string EventBackgroundImageKey() const = 0;
};

}
